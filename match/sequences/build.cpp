#include "match/sequences/action_sequences.h"
#include "match/sequences/construction.h"
#include "match/sequences/pieces.h"
#include "match/services/challenges.h"
#include "match/services/panel.h"
#include "match/table/god_dealer.h"
#include "match/turn/build_flow.h"
#include "match/turn/match_end.h"
#include "match/turn/placement.h"
#include "presentation/board_effects.h"

namespace {

void clearMarkers(GameManager& gm) {
  hideButtons(gm, {"HeroHeraclesBuildDome", "GodAtlasBuildDome", "GodDemeterPoseidonSkipBuild"});
  gm.start(Show::ClearAthenaEffects(false));
  gm.start(Show::ClearArrowSelectIndicators());
  gm.panel().StopAllFlames();
}

// Far below, until its animation brings it.
void createPiece(const Construction& c) {
  constexpr float kOutOfSight = 50;
  const int kind = c.dome ? kDome : c.floor;
  runtime::Object& made = c.gm.app().createFrom(c.gm.*kPieces[kind].source, c.gm.app().find("Board"));
  made.setName(pieceName(kind, c.at));
  made.setLocalPosition({c.top.x, c.top.y - kOutOfSight, c.top.z});
  c.gm.NewBase = made;
}

// Gaea may answer a dome with another worker; the turn waits for her.
void offerGaeaWorker(GameManager& gm, Square dome) {
  if (!gm.legal().awaiting(awaits::kGaeaWorker)) return;
  gm.GodGaeaCanPlacePawn = true;
  gm.GodGaeaDomex = dome.x, gm.GodGaeaDomez = dome.z;
  gm.placement().FillGaeaPlayerToPlacePawn();
}

// The fifth complete tower is his victory, whoever builds it.
void checkChronus(GameManager& gm) {
  const int winner = gm.legal().winner;
  if (winner == -1 || winner != gm.CheckIfGodisPlaying(God::Chronus)) return;
  gm.ending().declareWinner(winner);
  if (winner != gm.activeplayer) gm.challenges().unlock(God::Chronus, winner);
}

}  // namespace

Sequence ActionSequences::build(int playerid, int pawnid, Square offset, bool playanimation) {
  Busy busy(gm.CoroutineBuildRunning), shown(gm.inFirst);
  gm.activepawnbuild = pawnid;
  clearMarkers(gm);

  Construction c(gm, playerid, pawnid, offset);
  if (c.builder->Status != Step::Eliminating) c.builder->Status = Step::Building;
  createPiece(c);
  noteBuild(c);
  if (c.dome) gm.tokens().AddDome(c.at);
  if (c.completesTower()) {
    ++gm.GodChronusNumberofDomes;
    if (gm.isPlayingGod(God::Chaos)) gm.gods().NextChaosCard(-1, false);
    checkChronus(gm);
  }
  if (c.dome) offerGaeaWorker(gm, c.at);

  playBuildSound(c);
  if (playanimation) {  // otherwise whoever asked for it shows it
    if (c.floor == 0) gm.Rotations[c.at] = 90 * gm.app().chance(4);
    c.rotation = float(gm.Rotations[c.at]);
    play(gm, ShowPiece::finihed, showBuild(c));
    co_await raised(ShowPiece::finihed);
  }
  if (c.completesTower() && gm.isPlayingGod(God::Chronus)) {
    playEffect("event:/SFX/Hazardous/Chronus");
    play(gm, ShowPiece::finihed, ShowPiece::SpawnChronosAbility(gm.pointOn(c.at, 0.1f), 1));
    co_await raised(ShowPiece::finihed);
  }
  ++gm.Buildings[c.at];
  raiseTappable(gm, c.at);

  if (gm.active().StaticGodName == God::Tyche) {
    ++gm.TycheCardsIndex;
    Sequence card = gm.effects().ShowCardDrawn(gm.TycheCardsDeck->at(std::size_t(gm.TycheCardsIndex)).GodId);
    co_await std::move(card);
  }
  const Square by = c.at - c.start;
  gm.builds().FinishBuild(playerid, pawnid, c.start.x, c.start.z, by.x, by.z, true);
  gm.clickReset();
}
