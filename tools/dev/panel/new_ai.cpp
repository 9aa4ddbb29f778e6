#include "tools/dev/panel/new_ai.h"

#include <algorithm>

#include "runtime/app.h"

using namespace legacy;

namespace {

// Its squares count from 0, and a dome is a dome.
Kelvarion plainBoard(const KelvarionGame2& game) {
  Kelvarion plain;
  plain.activeplayer = game.activeplayer;
  eachSquare([&](Square s) { plain.Board[s.x + 2][s.z + 2] = std::min(game.m_Board[s], kDome); });
  for (const Side& side : game.m_Players) {
    Players& player = plain.Player.emplace_back();
    for (const Worker& w : side.m_Pawns) {
      player.Pawn.push_back({w.at.x + 2, w.at.z + 2});
      plain.Occupied[w.at.x + 2][w.at.z + 2] = true;
    }
  }
  return plain;
}

}  // namespace

void NewAI::awaken() {
  search_.onProgress = [this](float percent) {
    if (PB) PB->value = percent / 100;
  };
  search_.onLog = [this](const std::string& line) { app().log(line); };
}

void NewAI::CalculateMove(const KelvarionGame2& game) {
  Kelvarion plain = plainBoard(game);
  ScoredResult = search_.Think(plain);
  BestActionMove = search_.BestAction;
  BestActionBuild.reset();
  if (!BestActionMove || plain.Board[BestActionMove->x][BestActionMove->z] == kTop) return;
  search_.ApplyAction(plain, *BestActionMove);
  search_.Think(plain);
  BestActionBuild = search_.BestAction;
}
