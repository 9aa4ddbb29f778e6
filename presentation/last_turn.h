// The last turn of the computer: where a worker came to stand and what was built is ringed faintly until the next tap,
// so that nobody needs to watch it play.
#pragma once

#include "runtime/object.h"

class Match;

void MarkLastTurn(const Match&);  // at the end of that turn

class LastTurnMark : public runtime::Component {
 public:
  void frameStep() override;
};
