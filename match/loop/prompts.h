// Prompts: the marks of passive powers, the end of the match on screen, and an instruction line that only tests read.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "match/room.h"

class Prompts : public Room {
 public:
  using Room::Room;

  void instructionLine();  // of the active worker's step
  void setUpLine();
  void winnerLine();
  void passiveEffects();
  void resignPopups();
  void endOfMatch();

 private:
  void write(int playerid, std::string_view text);
  void writePlacePawn();

  void quietBoard();
  void showEndMenu(int winner, int loser);
  void revealBoard();

  // Of each passive power: the position in which it had nothing to mark, and whether its marks are going.
  static constexpr std::size_t kPassivePowers = 4;
  std::array<std::uint64_t, kPassivePowers> nothingAt_{};
  std::array<bool, kPassivePowers> fading_{};
};
