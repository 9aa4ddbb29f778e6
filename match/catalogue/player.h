// Player: the record of one player of a match.
#pragma once

#include <string>
#include <vector>

#include "runtime/math.h"
#include "runtime/ref.h"

class PawnManager;

struct Player {
  std::vector<runtime::Ref<PawnManager>> m_Pawns;  // worker id = index; null while a worker isn't placed
  int NumberofPawns = 0;
  bool isWinner = false;
  bool isKilled = false;  // out of the match, without workers

  // Both written as on the cards, "Human" for no power. The power in force changes while gods borrow, swap or
  // impersonate; the chosen god stays.
  std::string GodName;
  std::string StaticGodName;

  std::string PlayerName;
  runtime::Color PlayerColor{0, 0, 0, 0};
  bool isCPU = false;          // played by the computer now
  bool isCPUOriginal = false;  // as the match began: what isCPU returns to after an impersonation
  int ELO = 0;                 // online rating
};
