// EndMenus: victory and defeat, and another match on the same board.
#pragma once

#include <string>

#include "match/room.h"
#include "runtime/sequence.h"

class EndMenus : public Room {
 public:
  using Room::Room;

  runtime::Sequence PlayEndGameMenu(std::string menuname);
  void PlayVictoryJingle();
  void PlayDefeatJingle();

  // Once: until the new board stands, nobody plays and nothing is taken back.
  void RestartWithSameGods(bool swapgods);
  bool isPending() const { return pending_; }
  void RestartWithSwapGods() { RestartWithSameGods(true); }

 private:
  runtime::Sequence rematch(bool swapgods);  // waits until nothing moves
  void resetView();
  void hideExtrasFromHades();
  void swapSeats();
  void clearBoard();

  bool pending_ = false;
};
