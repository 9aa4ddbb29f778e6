// A position of the rules engine on the earlier computer player's board, and what it can become in one turn.
#pragma once

#include <memory>
#include <random>
#include <set>
#include <string>

#include "engine/api/java_api_impl.h"
#include "legacy/ai/board/game.h"
#include "match/model/actions.h"

struct EnginePosition {
  // So many turns into a match in which both play anything.
  EnginePosition(God first, God second, int turns, std::mt19937&);

  // On, until the engine offers something of this kind: some of it comes only in the middle of a turn.
  void playUntil(ActionKind, std::mt19937&);

  std::set<std::string> afterOneTurn() const;  // boards, as `written` writes them

  ::api::JavaApiImpl engine;
  LegalActions legal;
  legacy::KelvarionGame2 game;

 private:
  void start();
  void playAnything(std::mt19937&);
  void follow();  // the engine
  God gods_[2];
};

// Every square's height and worker; a dome is a dome on any tower.
std::string written(const legacy::KelvarionGame2&);
