// Power card: whose god it is and what he can do. It lies over the match, or the campaign's map, until the next tap.
#pragma once

#include <string>
#include <string_view>

#include "runtime/object.h"
#include "runtime/widgets.h"

class PowerCard : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Picture> panel, medal;
    runtime::Given<runtime::Text> whose, name, words;
  };
  explicit PowerCard(Parts parts) : p(std::move(parts)) {}

  void open(int player);                                   // the god that he has in the match
  void open(std::string_view god, int player, bool mine);  // the one that he is going to have
  void close();
  void lateFrameStep() override;

 private:
  void show(std::string_view god, int player, std::string whose);
  Parts p;
  bool ended_ = false;  // the match, when it was opened
};
