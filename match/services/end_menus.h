// EndMenus: victory and defeat, and another match on the same board.
#pragma once

#include <string>

#include "match/room.h"
#include "runtime/sequence.h"

class EndMenus : public Room {
 public:
  using Room::Room;

  runtime::Sequence PlayEndGameMenu(std::string menuname, bool localPvp);
  void PlayVictoryJingle();
  void PlayDefeatJingle();

  void RestartWithSameGods(bool swapgods);
  void RestartWithSwapGods() { RestartWithSameGods(true); }

 private:
  runtime::Sequence rematch(bool swapgods);  // waits until nothing moves
  void clearEffects();
  void resetView();
  void hideExtrasFromHades();
  void swapSeats();
  void clearBoard();
};
