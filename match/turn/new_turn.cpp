// A turn is prepared: what the last one left behind goes, and the powers that may be used at its start are offered.
#include <algorithm>

#include "engine/api/java_api_impl.h"
#include "match/game_manager.h"
#include "match/services/panel.h"
#include "match/table/god_dealer.h"
#include "match/turn/power_buttons.h"
#include "match/turn/turn_change.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/app.h"

using Show = PawnAnimationController;

namespace {

// --- What lasts one turn

constexpr bool GodPowers::*kTurnFlags[] = {&GodPowers::GaeaPlacedPawn,
                                           &GodPowers::SkipImpersonateClicked,
                                           &GodPowers::SirenIsLuring,
                                           &GodPowers::GodHermesUsingPower,
                                           &GodPowers::AsteriaBuildDome,
                                           &GodPowers::GodGaeaCanPlacePawn,
                                           &GodPowers::GodTerpsichoreMovedOnce,
                                           &GodPowers::GodTerpsichoreMovedTwice,
                                           &GodPowers::GodCastorPolluxBothMove,
                                           &GodPowers::GodCastorPolluxBothBuild,
                                           &GodPowers::GodPrometheusBuildBeforeMove,
                                           &GodPowers::GodDionysusSelectPlayer,
                                           &GodPowers::GodSeleneBuildDome,
                                           &GodPowers::GodCharonJumped,
                                           &GodPowers::GodMedusaDone,
                                           &GodPowers::isHarpiesActing,
                                           &GodPowers::isLimusActing};
constexpr int GodPowers::*kTurnCounters[] = {
    &GodPowers::GodArtemisNumberofMovement, &GodPowers::GodHephaestusNumberofBuild, &GodPowers::GodDemeterNumberofBuild,
    &GodPowers::GodPoseidonNumberofBuild, &GodPowers::GodHestiaNumberofBuild};
constexpr int GodPowers::*kTurnSquares[] = {&GodPowers::GodArtemisInitialx,  &GodPowers::GodArtemisInitialz,
                                            &GodPowers::GodDemeterBuiltx,    &GodPowers::GodDemeterBuiltz,
                                            &GodPowers::GodHephaestusBuiltx, &GodPowers::GodHephaestusBuiltz};
constexpr int GodPowers::*kTurnWorkers[] = {&GodPowers::GodScyllaPlayerId, &GodPowers::GodScyllaPawnId,
                                            &GodPowers::GodProteusPlayerId, &GodPowers::GodProteusPawnId};

// --- What may be done at the start of a turn

bool owns(const GameManager& gm, int playerid, Square s) { return gm.WhoIsThisPawnOwner(s) == playerid; }

// Both workers can move, one after the other.
bool bothCanMove(const GameManager& gm) {
  const auto& workers = gm.active().m_Pawns;
  const auto moves = [&](const LegalActions& legal, std::size_t i) {
    return legal.first([&](const Action& a) { return a.moves() && a.from == workers[i]->square(); }) != nullptr;
  };
  std::array<bool, 2> can{};
  for (std::size_t i : {0, 1}) can[i] = moves(gm.legal(), i);
  if (!can[0] && !can[1]) return false;
  // Who stands in the way may go first.
  for (const Action& a : gm.legal()) {
    if (can[0] && can[1]) return true;
    if (!a.moves()) continue;
    const auto trial = gm.api().clone();
    trial->applyMove(a.text);
    const LegalActions after(*trial);
    for (std::size_t i : {0, 1}) can[i] = can[i] || moves(after, i);
  }
  return can[0] && can[1];
}

// With one worker, the power still lets him move and not build, or build and not move.
bool mayAllMove(const GameManager& gm) {
  const auto& workers = gm.active().m_Pawns;
  if (workers.size() == 2) return bothCanMove(gm);
  return !workers.empty() &&
         gm.legal().first([&](const Action& a) { return a.moves() && a.from == workers[0]->square(); });
}

// After some first build the other worker can still build.
bool mayAllBuild(const GameManager& gm) {
  const auto builds = [](const Action& a) { return a.builder.set(); };
  if (gm.active().m_Pawns.size() < 2) return gm.legal().first(builds);
  for (const Action& a : gm.legal()) {
    if (!builds(a)) continue;
    const auto trial = gm.api().clone();
    trial->applyMove(a.text);
    if (LegalActions(*trial).awaiting(awaits::kGaeaWorker)) trial->applyMove("Pass");  // a dome asks her first
    if (LegalActions(*trial).first([&](const Action& next) { return builds(next) && next.builder != a.builder; }))
      return true;
  }
  return false;
}

// Castor and Pollux, neither of whom can move.
bool twinsStand(const GameManager& gm) {
  return gm.active().GodName == God::CastorPollux && !gm.legal().first([](const Action& a) { return a.moves(); });
}

bool controls(const GameManager& gm) {
  return gm.legal().first([&](const Action& a) { return owns(gm, Match::other(gm.activeplayer), a.from); });
}

// Dionysus has taken control, and may still leave it.
bool mayLeaveControl(const GameManager& gm) {
  return gm.GodDionysusEndImpersonate && gm.legal().awaiting(awaits::kDionysusMove) && gm.legal().contains("Pass");
}

// The two whom Adonis has chosen must end side by side, if they can.
bool attracts(const GameManager& gm) {
  const auto adonis = std::size_t(Match::other(gm.AdonisPlayerId));
  return gm.api().getState().powerStates[adonis + 1].find("Lure=") != std::string::npos;
}

struct Offer {
  God god;
  PowerButton button;
  bool (*open)(const GameManager&);
};
constexpr Offer kOffers[] = {
    {God::Atalanta, PowerButton::MoveFast,
     [](const GameManager& gm) { return !gm.HeroAtalantaMovedFast[std::size_t(gm.activeplayer)]; }},
    {God::CastorPollux, PowerButton::AllMove, mayAllMove},
    {God::CastorPollux, PowerButton::AllBuild, mayAllBuild},
    {God::Eris, PowerButton::Control, controls},
    {God::Mortal, PowerButton::SkipControl, mayLeaveControl},  // a controlled player has no power
    {God::Jason, PowerButton::PlaceWorker, [](const GameManager& gm) { return gm.legal().any(ActionKind::Place); }},
};

// These don't belong to a turn. Whatever else the last one has offered goes.
constexpr PowerButton kLasting[] = {PowerButton::FateIsSet, PowerButton::AbyssIsSet, PowerButton::ShowFate,
                                    PowerButton::Resign};

}  // namespace

void TurnChange::PrepareNewTurn() {
  clearTurn();
  takePower();
  gm.gods().ShowGodCard();
  offerPowers();
  showHiddenSquares();

  const auto p = std::size_t(gm.activeplayer);
  const God god = gm.active().GodName;
  if (gm.AdonisPlayerId != -1 && !attracts(gm)) {
    marks::fade({Mark::Adonis});
    gm.AdonisPlayerId = gm.AdonisPawnId = -1;
  }
  if (god == God::Athena) gm.GodAthenaSteppedUp[p] = false;
  if (god == God::Morpheus)
    gm.start(Show::UpdateMorpheusIndicator(++gm.GodMorpheusNumberofNectarTokens[p], gm.activeplayer));

  for (std::size_t i = 0; i < gm.m_Players.size(); ++i) {
    const bool plays = i == p;
    for (PawnManager* w : gm.m_Players[i].m_Pawns) {
      if (!w) continue;
      if (plays)
        gm.offer(*w, Step::Move);
      else
        gm.done(*w, Step::None);
    }
  }
  gm.panel().StopAllFlames();
}

void TurnChange::clearTurn() {
  gm.InitialLevel = gm.FinalLevel = -1;
  for (auto flag : kTurnFlags) gm.*flag = false;
  for (auto counter : kTurnCounters) gm.*counter = 0;
  for (auto coordinate : kTurnSquares) gm.*coordinate = -10;
  for (auto worker : kTurnWorkers) gm.*worker = -1;
  gm.GodNemesisFrom = gm.GodNemesisTo = gm.GodHermesMovePath = "";
  gm.GaeaPlayerToPlacePawn.clear();

  gm.HeroAchillesBuildBeforeMoveThisTurn = false;
  gm.HeroAtalantaWantsToMoveFast = {};
  gm.HeroJasonThirdPawnTakenThisTurn = {};
  gm.OdysseusCorneredEnemiesDown2Levels = gm.PoseidonNumberOfDomes = gm.TerpsichoreNumberOfDomes = 0;
  gm.PrometheusLevel2BuildBefore = kNoSquare;
  gm.UraniaUsedPower = false;
  Show::StopSirenWindAnimation();
}

// Some gods play with a power that isn't their own.
void TurnChange::takePower() {
  Player& player = gm.active();
  if (player.StaticGodName == God::Circe)
    player.GodName = gm.GodCirceGetPower ? gm.GodCircePowerName : God::Circe;
  else if (gm.GodCirceGetPower && gm.GodCircePowerId == gm.activeplayer)
    player.GodName = God::Mortal;
  else if (player.StaticGodName == God::Chaos)
    player.GodName = gm.tokens().currentChaosPower();
  else if (!gm.GodDionysusEndImpersonate)
    player.GodName = player.StaticGodName;
}

void TurnChange::offerPowers() {
  for (const PowerButtonRow& row : powerButtons())
    if (std::ranges::find(kLasting, row.button) == std::end(kLasting)) gm.hideButton(row.button);
  const God god = gm.active().GodName;  // nobody's during a controlled turn
  for (const Offer& offer : kOffers) {
    const bool shown = offer.god == god && offer.open(gm);
    gm.showButton(offer.button, shown);
  }
}

// Twins who can't move build, without being asked.
void TurnChange::buildWhereNobodyMoves() {
  if (!gm.active().isCPU && !gm.active().m_Pawns.empty() && twinsStand(gm) && mayAllBuild(gm)) gm.powers().bothBuild();
}

// One twin could still build, but without a step both have to.
bool TurnChange::hasNothingToTry() const { return twinsStand(gm) && !mayAllBuild(gm); }

// Hecate's workers and the square of the Moerae are seen by their player only.
void TurnChange::showHiddenSquares() {
  const auto seenBy = [&](God god, int playerid) {
    const bool own = gm.Singleplayer && gm.active().StaticGodName == god && !gm.active().isCPU;
    return own || (gm.Multiplayer && playerid == gm.LocalPlayerId);
  };
  if (gm.GodHecatePlayerId != -1)
    for (PawnManager* w : gm.m_Players[std::size_t(gm.GodHecatePlayerId)].m_Pawns)
      if (w) w->object().setActive(seenBy(God::Hecate, gm.GodHecatePlayerId));
  if (gm.GodMoeraePlayerId != -1) {
    if (gm.m_MoeraeSquareInstance) gm.m_MoeraeSquareInstance->setActive(false);
    gm.panel().setCaption(PowerButton::ShowFate, rowOf(PowerButton::ShowFate).caption);
    gm.showButton(PowerButton::ShowFate, seenBy(God::Moerae, gm.GodMoeraePlayerId));
  }
}
