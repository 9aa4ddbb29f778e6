// Power card: whose god it is and what he can do. It lies over the match until the next tap.
#pragma once

#include "runtime/object.h"
#include "runtime/widgets.h"

class PowerCard : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Picture> panel, medal;
    runtime::Given<runtime::Text> whose, name, words;
  };
  explicit PowerCard(Parts parts) : p(std::move(parts)) {}

  void open(int player);
  void close();
  void lateFrameStep() override;

 private:
  Parts p;
  bool ended_ = false;  // the match, when it was opened
};
