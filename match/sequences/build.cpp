#include "match/sequences/action_sequences.h"
#include "match/sequences/construction.h"
#include "match/services/challenges.h"
#include "match/services/panel.h"
#include "match/turn/build_flow.h"
#include "match/turn/match_end.h"
#include "match/turn/placement.h"
#include "presentation/board_effects.h"
#include "presentation/marks.h"

namespace {

void clearMarkers(GameManager& gm) {
  hideButtons(gm, {PowerButton::BuildDome, PowerButton::DomeToggle, PowerButton::SkipBuild});
  marks::fade({Mark::Athena});
  marks::clear({Mark::Arrow});
  gm.panel().StopAllFlames();
}

// Gaea may answer a dome with another worker; the turn waits for her.
void offerGaeaWorker(GameManager& gm) {
  if (!gm.legal().awaiting(awaits::kGaeaWorker)) return;
  gm.GodGaeaCanPlacePawn = true;
  // For each dome: the other player may take one back, and build it again.
  gm.TimeLeft2 = gm.OnlineTimeLeft = gm.TimerLimit;
  gm.placement().FillGaeaPlayerToPlacePawn();
}

// The fifth complete tower is his victory, whoever builds it.
void checkChronus(GameManager& gm) {
  const int winner = gm.legal().winner;
  if (winner == -1 || winner != gm.CheckIfGodisPlaying(God::Chronus)) return;
  gm.ending().declareWinner(winner, Ending::FiveTowers);
  if (winner != gm.activeplayer) gm.challenges().unlock(God::Chronus, winner);
}

void domeStands(const Construction& c) {
  GameManager& gm = c.gm;
  gm.tokens().AddDome(c.at);
  if (c.completesTower()) {
    ++gm.GodChronusNumberofDomes;
    if (gm.isPlayingGod(God::Chaos)) gm.perform(command::NextChaosCard{gm.ChaosCardsIndex + 1});
    checkChronus(gm);
  }
  offerGaeaWorker(gm);
}

// After each of her builds Tyche draws a card. -1: a blank one, or none.
int drawTycheCard(GameManager& gm) {
  if (gm.active().StaticGodName != God::Tyche || !gm.TycheCardsDeck) return -1;
  const auto next = std::size_t(gm.TycheCardsIndex + 1);
  if (next >= gm.TycheCardsDeck->size()) return -1;
  ++gm.TycheCardsIndex;
  return (*gm.TycheCardsDeck)[next].GodId;
}

}  // namespace

Sequence ActionSequences::build(int playerid, int pawnid, Square offset) {
  Busy busy(gm.busy), building(gm.building);
  clearMarkers(gm);

  Construction c(gm, playerid, pawnid, offset);
  c.builder->Status = Step::Building;
  c.lay();
  rememberBuild(c);
  if (c.dome) domeStands(c);

  playBuildSound(c);
  const Shown animation(gm, showBuild(c));
  co_await animation.over();
  touchGround();
  if (c.completesTower() && gm.isPlayingGod(God::Chronus)) {
    playEffect("event:/SFX/Hazardous/Chronus");
    const Shown fifth(gm, ShowPiece::SpawnChronosAbility(gm.pointOn(c.at, 0.1f), 1));
    co_await fifth.over();
  }
  c.settle();
  if (const int id = drawTycheCard(gm); id != -1) {
    Sequence card = gm.effects().ShowCardDrawn(id);
    co_await std::move(card);
  }
  gm.builds().FinishBuild(playerid, pawnid, c.at);
}
