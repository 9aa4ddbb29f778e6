#include "match/turn/placement.h"

#include <algorithm>

#include "match/game_manager.h"
#include "match/turn/hourglass.h"
#include "match/turn/turn_change.h"
#include "presentation/pawn_animation_controller.h"

using Show = PawnAnimationController;

// --- Whose turn it is to place

// Bia places first and begins, Tartarus comes next, Hecate last. Each of them has two workers.
int Placement::CalculatePlayerToPlacePawn() {
  constexpr int kTheirs = 2;
  const int bia = gm.CheckIfGodisPlaying(God::Bia), tartarus = gm.CheckIfGodisPlaying(God::Tartarus);
  const int hecate = gm.CheckIfGodisPlaying(God::Hecate);
  const bool none = gm.NumPawns == 0;
  int placed = gm.NumPawns;

  if (bia != -1) {
    if (none) gm.whostartsfirst = bia - 1;
    if (placed < kTheirs) return bia;
    placed -= kTheirs;
  }
  if (tartarus != -1) {
    if (none) gm.whostartsfirst = tartarus - 1;
    if (placed < kTheirs) return tartarus;
    placed -= kTheirs;
  }
  if (hecate != -1 && gm.NumPawns >= gm.TotalNumberofPawn - kTheirs) {
    if (hecate == 0 && gm.whostartsfirst == -1) gm.whostartsfirst = 0;
    return gm.NumPawns < gm.TotalNumberofPawn ? hecate : -1;
  }
  for (int p = 0; p < int(gm.m_Players.size()); ++p) {
    if (p == bia || p == tartarus || p == hecate) continue;
    const int workers = int(gm.m_Players[std::size_t(p)].m_Pawns.size());
    if (placed < workers) return p;
    placed -= workers;
  }
  return -1;
}

int Placement::CalculatePawnIdToPlace() {
  const int placer = CalculatePlayerToPlacePawn();
  if (placer == -1) return -1;
  const auto& workers = gm.m_Players[std::size_t(placer)].m_Pawns;
  const auto free = std::ranges::find_if(workers, [](const auto& w) { return !w; });
  return free == workers.end() ? -1 : int(free - workers.begin());
}

// --- From one to the next

void Placement::PlacePawnDone() {
  gm.currentState = HandOver::inactive;
  gm.CountDownStarted = false;
  gm.activeplayerCanPlacePawn = gm.OrvuUndoDone = true;
  gm.activeplayerplacingpawn = CalculatePlayerToPlacePawn();
  gm.fillClocks();
  showPlaces();
}

void Placement::showPlaces() {
  const int placer = gm.mover();
  if (placer == -1 || gm.m_Players[std::size_t(placer)].isCPU) return;
  if (gm.Multiplayer && placer != gm.OriginalLocalPlayerId) return;  // they would invite the one who waits
  for (const Action& a : gm.legal())
    if (a.is(ActionKind::Place)) Show::PlayPlaceIndicator(gm.pointOn(a.to, 0.2f), placer);
}

void Placement::ChangePlayerandDestroyGrid() {
  if (gm.activeplayer != -1) return;  // asked for until it has happened
  gm.DestroyGrid();
  gm.CreateGrid();
  gm.turn().ChangePlayer(TurnChange::kEnds);
}

// --- More workers

void Placement::giveThreeWorkers(int playerid) {
  Player& player = gm.m_Players[std::size_t(playerid)];
  player.m_Pawns.assign(3, nullptr);
  gm.TotalNumberofPawn += 3 - gm.m_NumberOfPawns;
}

void Placement::giveOneMoreWorker(int playerid) {
  Player& player = gm.m_Players[std::size_t(playerid)];
  player.m_Pawns.emplace_back();
  ++gm.TotalNumberofPawn;
}

// --- Gaea

namespace {
constexpr std::size_t kMostWorkers = 4;

// Hers is the power too while Dionysus or Eris plays her workers.
bool isControlledGaea(const GameManager& gm, const Player& player) {
  return player.StaticGodName == God::Gaea && gm.GodDionysusEndImpersonate;
}
}  // namespace

void Placement::FillGaeaPlayerToPlacePawn() {
  const auto add = [&](int playerid) {
    const Player& player = gm.m_Players[std::size_t(playerid)];
    if ((player.GodName == God::Gaea && player.m_Pawns.size() < kMostWorkers) || isControlledGaea(gm, player))
      gm.GaeaPlayerToPlacePawn.push_back(playerid);
  };
  add(gm.activeplayer);
  for (int p = 0; p < int(gm.m_Players.size()); ++p)
    if (p != gm.activeplayer) add(p);
}
