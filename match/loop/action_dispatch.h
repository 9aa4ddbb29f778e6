// ActionDispatch: one entry for every action on the board, whoever plays it.
//
// A person taps a square: the selected worker's step and the engine's legal actions say what is meant by it. The action
// is told to the engine and logged, then the command that shows it is performed. The computer has chosen an action and
// told the engine; the same commands show it.
//
// Paths are entered step by step, and so are Hephaestus's two blocks: the engine hears of the whole at its end.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "match/commands/commands.h"
#include "match/model/actions.h"
#include "match/model/square.h"
#include "match/room.h"

class PawnManager;
enum class Step : std::uint8_t;

class ActionDispatch : public Room {
 public:
  using Room::Room;

  bool play(Square target);  // a person has tapped it. False: that means nothing

  // Shows an action that the engine knows already, with the selected worker.
  void show(const Action&);
  // Shows a part of an action that it will hear of at the end.
  void walk(Square);     // a step of a path
  void buildOn(Square);  // the first of two blocks
  void swapWith(Square);
  bool entersPath(Square target) const;  // would this step be such a part?
  // What a tap there builds; null: nothing.
  const Action* buildOf(const PawnManager& builder, Square target) const;
  bool buildsDome() const;  // that only a power allows

 private:
  bool playMove(Square target);
  bool playOnWorker(Square target);
  bool playBuild(Square target);
  bool playPower(Step, Square target);
  bool runsIntoHecate(Square target);
  bool tellAndShow(std::string_view label, const Action*);  // false: there is none

  const Action* stepTo(Square target) const;
  const Action* artemisTo(Square target) const;
  Square offsetTo(Square target) const;

  std::vector<Command> commandsFor(const Action&) const;
  Command moveTo(Square) const;
  Command force(const Action&) const;
  std::vector<Command> removeTower(Square) const;
  Command placeWorker(Square) const;
};
