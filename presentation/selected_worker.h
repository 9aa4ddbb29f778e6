// The selected worker hops: a quick double hop, a rest, and again. Only what is seen of it moves, so that its own moves
// aren't disturbed.
#pragma once

#include "match/model/pawn_manager.h"
#include "runtime/object.h"

class PawnSelectedMovement : public runtime::Component {
 public:
  void Dispose() { _readyDispose = true; }  // it settles first
  void begin() override { start(hop()); }

 private:
  runtime::Sequence hop();
  runtime::Sequence settle(float rest);
  bool _readyDispose = false;
};

// Lies around the feet of the worker who was chosen, for as long as the match waits for where he goes or what he does.
// Odysseus chooses an opponent's.
class SelectedRing : public runtime::Component {
 public:
  runtime::Ref<PawnManager> awaited;  // he will be chosen as soon as the other device has answered
  void lateFrameStep() override;
};
