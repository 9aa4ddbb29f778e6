// Player: the record of one player of a match.
#pragma once

#include <string>
#include <vector>

#include "match/catalogue/gods.h"
#include "runtime/math.h"
#include "runtime/ref.h"

class PawnManager;

struct Player {
  std::vector<runtime::Ref<PawnManager>> m_Pawns;  // worker id = index; null while a worker isn't placed
  bool isWinner = false;
  bool isKilled = false;  // out of the match, without workers

  // The power in force changes while gods borrow, swap or impersonate; the chosen god stays. Random: not dealt yet. A
  // player whose turn is played by an opponent is a Mortal for as long.
  God GodName = God::Random;
  God StaticGodName = God::Random;

  std::string PlayerName;
  runtime::Color PlayerColor{0, 0, 0, 0};
  bool isCPU = false;          // played by the computer now
  bool isCPUOriginal = false;  // as the match began: what isCPU returns to after an impersonation
  int ELO = 0;                 // online rating
};
