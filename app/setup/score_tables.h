// The two boards on the older set-up screen: the best ratings, then the gods with whom most matches were won.
#pragma once

#include "match/services/leader_board.h"
#include "runtime/widgets.h"

class ScoreTables : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<LeaderBoard> board;  // asked for one after the other
    runtime::Given<runtime::Text> ratings, gods;
  };
  explicit ScoreTables(Parts parts) : p(std::move(parts)) {}
  void begin() override;
  void frameStep() override;

 private:
  Parts p;
  bool both_ = false;  // are asked for
};
