// OlderRoom: lies over a board at which one waits for his opponent: what is going on, and the way out.
#pragma once

#include <string>

#include "runtime/widgets.h"

class OlderRoom : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::CanvasGroup> all;  // seen while one is alone
    runtime::Given<runtime::Text> words;
    runtime::Given<runtime::Button> cancel;
  };
  explicit OlderRoom(Parts parts) : p(std::move(parts)) {}
  void begin() override;
  void frameStep() override;

 private:
  std::string words() const;
  Parts p;
};
