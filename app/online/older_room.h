// OlderRoom: over the board of a match that begins with one player, as long as the other one is missing: what is waited
// for, and the way out.
#pragma once

#include <string>

#include "runtime/widgets.h"

class OlderRoom : public runtime::Component {
 public:
  struct Parts {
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
