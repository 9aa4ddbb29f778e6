#include "match/turn/move_flow.h"

#include <algorithm>
#include <vector>

#include "match/game_manager.h"
#include "match/services/challenges.h"
#include "match/services/panel.h"
#include "match/table/choosing.h"
#include "match/table/god_dealer.h"
#include "match/turn/match_end.h"
#include "match/turn/power_behind.h"
#include "match/turn/turn_change.h"
#include "presentation/board_effects.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"

using Show = PawnAnimationController;

void MoveFlow::FinishMove(const Stepped& step) {
  Busy moving(gm.busy);
  PawnManager* worker = gm.worker(step.playerid, step.pawnid);
  if (!worker) return gm.endTurn();
  note(step);

  for (PawnManager* w : gm.m_Players[std::size_t(step.playerid)].m_Pawns)
    if (w) gm.done(*w);
  gm.choose(*worker);
  gm.offer(*worker, Step::Move);
  if (gm.active().GodName == God::Hermes)
    gm.eachWorker([](PawnManager& w) { w.HasNoMoves = false; });  // he has made room for the other one

  if (step.to == 3 && step.from != 3) tellWinningPath(*worker);
  if (gm.legal().winner != -1) return win(*worker);
  if (gm.opponent().GodName == God::Hera && worker->square().onEdge() && wouldWin(step)) {
    gm.effects().SetGlowingTabHera(gm.activeplayer, true);
    gm.choosing().tellWhyNot(worker->square(), PowerBehindVictory(gm));
  }
  if (gm.isHarpiesActing) gm.effects().SetGlowingTabHarpies(gm.activeplayer, false);
  if (isOpenPath(*worker)) return goOnWithPath(*worker);
  goOn(step.pawnid);
}

// --- What is remembered of a step

void MoveFlow::note(const Stepped& step) {
  const int climbed = step.onto - step.from;
  const auto p = std::size_t(step.playerid);
  const bool first = gm.GodArtemisNumberofMovement == 0;
  if (first) gm.GodArtemisInitialx = step.start.x, gm.GodArtemisInitialz = step.start.z;
  switch (gm.m_Players[p].GodName) {
    case God::Bellerophon:
      if (climbed == 2) gm.HeroBellerophonSteppedUp2Levels[p] = true;
      [[fallthrough]];
    case God::Artemis:
    case God::Atalanta:
    case God::Triton:
      if (first) gm.AchievementInitialLevel = step.from;
      if (!first || climbed == 2) gm.AchievementFinalLevel = step.to;
      break;
    case God::Athena:
      if (climbed == 1) athenaClimbs(step);
      break;
    case God::Terpsichore:
      gm.GodTerpsichoreMovedTwice = gm.GodTerpsichoreMovedOnce;
      gm.GodTerpsichoreMovedOnce = true;
      break;
    default:
      break;
  }
  ++gm.GodArtemisNumberofMovement;
  if (gm.HeroOdysseusCorneringEnemy[p]) gm.HeroOdysseusCorneredEnemy[p] = true;
  gm.GodPrometheusBuildBeforeMove = gm.HeroAchillesBuildBeforeMoveNow[p] = false;
  gm.hideButton(PowerButton::BuildBefore);
  gm.gods().ShowGodCard();
}

// Her challenge: to climb when an opponent was about to win.
void MoveFlow::athenaClimbs(const Stepped& step) {
  gm.GodAthenaSteppedUp[std::size_t(step.playerid)] = true;
  for (PawnManager* w : gm.opponent().m_Pawns) {
    if (!w || !w->square().onBoard() || gm.Buildings[w->square()] != 2) continue;
    const bool couldWin = std::ranges::any_of(kAround, [&](Square delta) {
      const Square s = w->square() + delta;
      return s.onBoard() && gm.Buildings[s] == 3 && !gm.workerAt(s);
    });
    if (couldWin) return gm.challenges().unlock(God::Athena, step.playerid);
  }
}

// --- Victory

// But for Hera, who lets nobody win at the edge.
bool MoveFlow::wouldWin(const Stepped& step) const {
  if (gm.GodDionysusEndImpersonate) return false;
  const Player& player = gm.m_Players[std::size_t(step.playerid)];
  const auto& workers = player.m_Pawns;
  switch (player.GodName) {
    case God::Pan:
      if (step.from - step.onto >= 2) return true;
      break;
    case God::Eros:
      if (workers.size() == 2 && workers[0]->square().touches(workers[1]->square()) &&
          gm.Buildings[workers[0]->square()] == 1 && gm.Buildings[workers[1]->square()] == 1)
        return true;
      break;
    case God::Pegasus:
      return step.to == 3 && step.from == 2;
    default:
      break;
  }
  return step.to == 3 && step.from != 3;
}

void MoveFlow::win(PawnManager& worker) {
  const int winner = gm.legal().winner, moerae = gm.CheckIfGodisPlaying(God::Moerae);
  const Square at = worker.square();
  const Square fate[] = {gm.GodMoeraeWin1, gm.GodMoeraeWin2, gm.GodMoeraeWin3, gm.GodMoeraeWin4};
  if (moerae != -1 && std::ranges::find(fate, at) != std::end(fate))
    return gm.ending().declareWinner(moerae, Ending::Prophecy);

  const Player& player = gm.m_Players[std::size_t(winner)];
  const bool pair = player.GodName == God::Eros && gm.Buildings[at] < 3;
  gm.done(worker);
  const Ending why = pair ? Ending::Neighbours : gm.Buildings[at] == 3 ? Ending::ThirdLevel : Ending::MovedDown;
  gm.ending().declareWinner(winner, why, pair ? nullptr : &worker);
  const auto inCorner = [](const auto& w) { return w && w->square().onCorner(); };
  if (pair && std::ranges::any_of(player.m_Pawns, inCorner)) gm.challenges().unlock(God::Eros, winner);
}

// --- What comes next

void MoveFlow::goOn(int pawnid) {
  const LegalActions& legal = gm.legal();
  PawnManager* worker = gm.worker(gm.activeplayer, pawnid);
  const auto moves = [](const Action& a) { return a.moves(); };
  if (gm.isPlayingGod(God::Athena) && !legal.first(moves)) marks::fade({Mark::Athena});

  if (legal.onlyResign() && gm.active().GodName == God::Terpsichore)
    return gm.ending().deadEnd(gm.ending().cannotFinish(), "");
  const bool asked = worker && legal.mover == gm.controller(), both = gm.GodCastorPolluxBothMove;
  const bool builds = legal.any(ActionKind::Block) || legal.any(ActionKind::Dome);
  if (asked && legal.first(moves) && (both || !builds)) return openMove(*worker);
  const bool alone = both && gm.active().m_Pawns.size() == 1;
  if (asked && !alone) return openBuild(*worker);

  // Castor and Pollux have moved, and build nothing.
  if (worker) gm.done(*worker);
  gm.letGo();
  gm.endTurn();
}

// The other worker moves too: Terpsichore, Castor and Pollux.
void MoveFlow::openMove(PawnManager& moved) {
  PawnManager* second = gm.otherWorker(gm.activeplayer, moved.pawnid);
  if (!second) second = &moved;
  gm.done(moved);
  gm.choose(*second, Step::Move);
  if (gm.active().GodName == God::Hermes && !gm.active().isCPU) offerEndMove(gm.legal().contains("Pass"));
}

namespace {

// What may be chosen before building.
struct Choice {
  God god;
  PowerButton button;
  bool (*open)(const GameManager&);
};
constexpr Choice kChoices[] = {
    {God::Atlas, PowerButton::DomeToggle, [](const GameManager&) { return true; }},
    {God::Heracles, PowerButton::BuildDome,
     [](const GameManager& gm) { return gm.legal().any(ActionKind::HeroicBuild); }},
    {God::Selene, PowerButton::BuildDome,
     [](const GameManager& gm) {  // the woman builds it. Once she is gone, the man has her place
       const int place = gm.GodSeleneFemaleWorker[std::size_t(gm.activeplayer)];
       const PawnManager* woman = gm.worker(gm.activeplayer, place);
       return woman && gm.legal().first(
                           [&](const Action& a) { return a.is(ActionKind::Dome) && a.to.touches(woman->square()); });
     }},
    {God::Morpheus, PowerButton::SkipBuild,
     [](const GameManager& gm) { return gm.legal().contains("Pass") && !gm.legal().onlyPass(); }},
};

}  // namespace

void MoveFlow::openBuild(PawnManager& moved) {
  for (PowerButton button : {PowerButton::EndMove, PowerButton::RunOn, PowerButton::MoveFast}) gm.hideButton(button);
  if (gm.active().GodName == God::Atlas) {
    // Where Limus forbids blocks there are only domes on low towers.
    const bool others = gm.legal().first([&](const Action& a) {
      return a.is(ActionKind::Block) || (a.is(ActionKind::Dome) && gm.Buildings[a.to] == 3);
    });
    if (runtime::Toggle* toggle = gm.atlasToggle()) toggle->setWithoutNotify(!others);
    gm.panel().onAtlasChanged();
  }
  for (const Choice& choice : kChoices)
    if (choice.god == gm.active().GodName && choice.open(gm)) gm.showButton(choice.button);

  // As a rule who moved builds. Some gods may choose, or must take another worker.
  std::vector<PawnManager*> builders;
  for (PawnManager* w : gm.active().m_Pawns)
    if (w && gm.legal().first([&](const Action& a) { return a.builder == w->square(); })) builders.push_back(w);
  if (builders.empty()) builders.push_back(&moved);
  PawnManager* first = std::ranges::find(builders, &moved) != builders.end() ? &moved : builders.back();
  for (PawnManager* w : gm.active().m_Pawns)
    if (w && std::ranges::find(builders, w) == builders.end()) gm.done(*w);  // Hermes may not have moved them
  for (PawnManager* w : builders) {
    w->HasNoMoves = false;
    gm.offer(*w, Step::Build);
  }
  gm.choose(*first, Step::Build);
  gm.turn().inviteWorkers();
}
