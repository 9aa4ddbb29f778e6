// Indicators: the marks on the squares and workers that a worker's step may aim at.
//
// PawnManager::ManageSliders starts them. Each lives in a sequence on the worker until the worker leaves the step, and
// then takes away the marks of its kind.
#pragma once

#include "match/model/square.h"
#include "match/room.h"
#include "runtime/sequence.h"

class PawnManager;

class Indicators : public Room {
 public:
  using Room::Room;

  enum Kind {
    Move,
    FastMove,
    Select,
    SelectCorner,
    SelectProteus,
    Lure,
    Swap,
    Corner,
    PlacePawn,
    Adonis,
    Talus,
    Whirpool,
    Wind,
    Destroy,
    RemoveBlock,
    Eliminate,
  };
  void show(PawnManager&);  // all targets of its step
  runtime::Sequence indicator(runtime::Ref<PawnManager> worker, Kind kind, Square target,
                              runtime::Ref<PawnManager> other = nullptr);
};
