#include "match/loop/prompts.h"

#include "match/game_manager.h"
#include "match/loop/action_dispatch.h"
#include "match/services/panel.h"
#include "match/turn/hourglass.h"
#include "match/turn/placement.h"
#include "presentation/board_effects.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/app.h"

using Show = PawnAnimationController;

namespace {

bool isAt(const PawnManager* worker, Step step) { return worker && worker->Status == step; }

}  // namespace

// --- The instruction line

void Prompts::write(int playerid, std::string_view text) {
  if (gm.m_TextMessage) gm.m_TextMessage->text = gm.panel().MessageString(playerid, -1) + std::string(text);
}

void Prompts::setUpLine() {
  if (!gm.GodMoeraeDone) {
    const int next = gm.placement().CalculatePlayerToPlacePawn() + 1;
    if (gm.m_TextMessage)
      gm.m_TextMessage->text = gm.panel().MessageString(gm.CheckIfGodisPlaying(God::Moerae), next) +
                               " select the position for Moerae Square.";
  } else if (!gm.GodTartarusDone && gm.NumPawns == gm.TotalNumberofPawn && gm.activeplayer != -1) {
    write(gm.CheckIfGodisPlaying(God::Tartarus), "select where to place the Abyss token.");
  } else if (gm.activeplayer != -1) {
    return;
  } else if (gm.CountDownStarted) {
    write(gm.activeplayerplacingpawn, "confirm or rollback your turn.");
  } else if (gm.NumPawns == gm.TotalNumberofPawn) {
    if (gm.m_TextMessage) gm.m_TextMessage->text.clear();
  } else {
    write(gm.placement().CalculatePlayerToPlacePawn(),
          "select the position for the pawn number " + std::to_string(gm.placement().CalculatePawnIdToPlace() + 1));
  }
}

void Prompts::winnerLine() { write(gm.activeplayer, "is the winner!"); }

void Prompts::instructionLine() {
  struct Line {
    Step step;
    std::string_view text;
  };
  static constexpr Line kLines[] = {
      {Step::Talus, "select where you want to place the Talus Token."},
      {Step::Adonis, "select the pawn you want to attract."},
      {Step::Corner, "select where you want to corner the pawn."},
      {Step::RemoveBlock, "select the block to remove."},
      {Step::Swap, "select the pawn to swap your position with."},
      {Step::Collision, "you have collided with Hecate. Your turn ends here."},
      {Step::Wind, "select the wind direction or pass"},
      {Step::WindLull, "lull or pass"},
      {Step::Eliminate, "select the pawn to eliminate"},
      {Step::Destroy, "select where to destroy"},
      {Step::Impersonate, "select the God to impersonate"},
      {Step::Whirpool, "select where to place the Whirpool Token"},
      {Step::Build, "select where to build"},
  };
  const PawnManager* worker = gm.activeWorker();
  if (!worker)
    return write(gm.activeplayer, gm.CountDownStarted ? "confirm or rollback your turn." : "select the pawn");
  if (worker->Status == Step::PlacePawn) return writePlacePawn();
  if (worker->Status == Step::Move || worker->Status == Step::FastMove)
    return write(gm.activeplayer, "move the pawn number " + std::to_string(gm.activepawn + 1));
  for (const Line& line : kLines)
    if (line.step == worker->Status) return write(gm.activeplayer, line.text);
}

void Prompts::writePlacePawn() {
  int player = gm.activeplayer;
  std::size_t workers = 2;
  if (gm.GodGaeaCanPlacePawn && gm.isPlayingGod(God::Gaea) && !gm.GaeaPlayerToPlacePawn.empty()) {
    player = gm.GaeaPlayerToPlacePawn.front();
    workers = gm.m_Players[std::size_t(player)].m_Pawns.size();
  }
  if (workers == 2) write(player, "select where you want to place your third pawn.");
  if (workers == 3) write(player, "select where you want to place your forth pawn.");
}

// --- Passive powers: their marks stand for as long as the power may act

namespace {

bool atStartOfMove(const GameManager& gm) {
  if (gm.activeplayer == -1) return false;
  const auto& workers = gm.active().m_Pawns;
  return !workers.empty() && isAt(workers[0], Step::Move) && (workers.size() == 1 || isAt(workers[1], Step::Move));
}
bool mayBuild(const GameManager& gm) { return gm.activeplayer != -1 && isAt(gm.activeWorker(), Step::Build); }
bool mayBuildBlock(const GameManager& gm) {
  if (!mayBuild(gm) || gm.dispatch().buildsDome()) return false;
  return gm.active().GodName != God::Atlas || !gm.AtlasWantsDome();
}
bool mayMove(const GameManager& gm) {
  const bool buildsFirst = gm.Multiplayer && (gm.legal().empty() || gm.legal().front().builds());
  return gm.activeplayer != -1 && isAt(gm.activeWorker(), Step::Move) && !buildsFirst;
}
bool mayWinAtHeras(const GameManager& gm) { return atStartOfMove(gm) && gm.opponent().GodName == God::Hera; }

void markLimus(GameManager& gm) { gm.effects().PlayLimusEffect(gm.activeplayer); }
void markHera(GameManager& gm) { gm.effects().PlayHeraEffect(); }
void markPan(GameManager& gm) {
  for (const int player : {gm.activeplayer, Match::other(gm.activeplayer)}) gm.effects().PlayPanEffect(player);
}
void markHippolyta(GameManager& gm) { gm.effects().PlayHippolytaEffect(gm.activeplayer); }

struct PassivePower {
  God god;
  const char* mark;  // the name of an object that stands while it is marked
  bool (*acts)(const GameManager&);
  void (*show)(GameManager&);
  Mark kind;
};
const PassivePower kPassive[] = {
    {God::Limus, "LimusEffectParticleSystem(Clone)", mayBuildBlock, markLimus, Mark::Limus},
    {God::Hera, "HeraParticleSystem(Clone)", mayWinAtHeras, markHera, Mark::Hera},
    {God::Pan, "PanEffectParticleSystem(Clone)", atStartOfMove, markPan, Mark::Pan},
    {God::Hippolyta, "HippolytaActivateParticleEffect(Clone)", mayMove, markHippolyta, Mark::Hippolyta}};

}  // namespace

void Prompts::passiveEffects() {
  static_assert(std::size(kPassive) == kPassivePowers);
  if (gm.activeplayer != -1)
    for (std::size_t p = 0; p < gm.m_Players.size(); ++p)
      for (const PawnManager* w : gm.m_Players[p].m_Pawns)
        if (w && gm.m_Players[p].GodName == God::Hestia && !w->square().onEdge()) gm.HestiaMovedInTheCenter[p] = true;

  const std::uint64_t position = 8 * gm.changes() + std::uint64_t(gm.activepawn + 1) + 1;
  for (std::size_t i = 0; i < kPassivePowers; ++i) {
    const PassivePower& power = kPassive[i];
    if (!gm.isPlayingGod(power.god)) continue;
    const bool acts = power.acts(gm), marked = gm.app().find(power.mark);
    if (acts && !marked && nothingAt_[i] != position) {
      power.show(gm);
      if (!gm.app().find(power.mark)) nothingAt_[i] = position;
    }
    if (!acts && marked && !fading_[i]) marks::fade({power.kind});
    fading_[i] = !acts && marked;
  }
}
