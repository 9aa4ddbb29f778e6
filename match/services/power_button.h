// The buttons of the gods' powers, one row each: its name in the scene, what it says, what it does.
//
// When one is offered is for the turn to say: `gm.showButton(PowerButton::SkipLure)`.
#pragma once

#include <span>

#include "runtime/words.h"

class GameManager;

// In the order in which visible ones stand below each other.
enum class PowerButton {
  EndMove,
  DomeToggle,  // Atlas: what he builds next is a dome
  SkipBuild,
  SkipDestroy,
  Control,  // Dionysus, Eris
  SkipControl,
  SkipEliminate,
  BuildBefore,
  BuildDome,
  SkipWhirlpool,
  RunOn,  // Hermes
  SkipSwap,
  SkipRemoveBlock,
  SkipLure,
  FateIsSet,
  SkipPlaceWorker,
  SkipToken,  // Europa's Talus
  AbyssIsSet,
  PlaceWorker,  // Jason
  MoveFast,     // Atalanta
  ShowFate,
  AllMove,
  AllBuild,
  Lull,
  LeaveWind,
  Resign
};

struct PowerButtonRow {
  PowerButton button;
  const char* name;
  runtime::Words caption;       // one word a line
  void (*press)(GameManager&);  // null: a toggle, which is only read
  // True while it would decline what another button has just begun. It stands one place lower then: whoever presses
  // that one twice loses nothing.
  bool (*standsLower)(const GameManager&) = nullptr;
};
std::span<const PowerButtonRow> powerButtons();
const PowerButtonRow& rowOf(PowerButton);
