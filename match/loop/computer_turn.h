// ComputerTurn: plays on the board what the computer has thought of.
//
// The answer waits in `gm.m_ORVU`, a legal action. It is told to the engine and shown by ActionDispatch like anybody
// else's. An action of several steps is played one by one, and told with the last.
#pragma once

#include <string>
#include <string_view>

#include "match/model/actions.h"
#include "match/room.h"
#include "runtime/sequence.h"

class PawnManager;

class ComputerTurn : public Room {
 public:
  using Room::Room;

  void step();

  runtime::Sequence AIImpersonate();  // will Dionysus or Eris take control?

 private:
  void play(const Action&);
  void tell(std::string_view label, const Action&);
  void tellAndShow(const Action&);

  PawnManager* actor(const Action&) const;
  void choose(PawnManager&);
  void usePowerFor(const Action&);
  std::string_view labelOf(const Action&) const;

  void decline(const Action&);
  bool isPath(const Action&) const;
  void walkPath(const Action&);
  void endPath(const Action&);
  void buildTwice(const Action&);
  void swapTwice(const Action&);

  bool hasBegun() const;  // a part of it is on the board
  void begin();
};
