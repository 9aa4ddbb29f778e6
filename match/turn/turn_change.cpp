#include "match/turn/turn_change.h"

#include <utility>

#include "engine/api/java_api_impl.h"
#include "match/game_manager.h"
#include "match/sequences/action_sequences.h"
#include "match/services/challenges.h"
#include "match/services/music.h"
#include "match/table/choosing.h"
#include "match/table/indicators.h"
#include "match/table/undo.h"
#include "match/turn/control.h"
#include "match/turn/hourglass.h"
#include "match/turn/match_end.h"
#include "match/turn/move_flow.h"
#include "match/turn/placement.h"
#include "match/turn/power_behind.h"
#include "presentation/board_effects.h"
#include "presentation/last_turn.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "runtime/app.h"

using Show = PawnAnimationController;

namespace {
bool erisControls(const GameManager& gm) { return gm.GodDionysusEndImpersonate && gm.opponent().GodName == God::Eris; }
}  // namespace

// --- Who may still think again

void TurnChange::ChangePlayer(Wish wish, int next) {
  if (gm.GameEnd) {
    gm.CountDownStarted = false;
    return;
  }
  if (wish == kEnds && next == -1) passWhatIsLeft();
  const bool human = gm.activeplayer != -1 && (!gm.active().isCPU || gm.m_AI.AIEnableUndo());
  if (wish != kEnds || !human) return changeNow(next, wish == kBegins);

  gm.playertochange = next;
  if (std::exchange(gm.CountDownStarted, true)) return;
  // A Gaea worker may have turned the hourglass over.
  gm.alignHourglass(gm.controller());
  gm.CTC->MadeMove();
  if (gm.active().GodName == God::Terpsichore) playEffect("event:/SFX/Musical/Terpsichore");
}

// The engine waits for an optional step that the match has no use for: without a word it would wait for ever.
void TurnChange::passWhatIsLeft() {
  if (gm.activeplayer == -1 || gm.GodDionysusStartImpersonate) return;
  if (gm.mover() != gm.controller() || !gm.legal().contains("Pass")) return;
  // To Dionysus's question the engine counts the answer as a turn.
  if (gm.legal().awaiting(awaits::kDionysusMove)) gm.SkipImpersonateClicked = true;
  gm.applyAction("Pass");
  gm.Logger(gm.logLine(gm.active().isCPU ? gm.computerName() : "Human", "Pass", ""));
}

void TurnChange::ChangePlayerDone() {
  gm.currentState = HandOver::inactive;
  const bool setUp = gm.activeplayer == -1;
  const int player = !setUp ? gm.controller() : gm.GodSirenDone ? gm.activeplayerplacingpawn : gm.CTC->player;
  if (gm.Multiplayer && player != gm.OriginalLocalPlayerId) return;
  gm.perform(setUp ? Command(command::PlacePawnDone{}) : Command(command::ChangePlayer{}));
}

runtime::Sequence TurnChange::handOverWhenStill() {
  co_await runtime::until([this] { return !gm.CoroutineRunning(true); });
  if (gm.CountDownStarted) handOver();  // the turn may have been taken back
}

void TurnChange::handOver() {
  for (int side : {0, 1}) gm.CTC->countdown(side).StopCountdown();
  gm.CTC->UpdatePlayerState();
  if (gm.activeplayer != -1) return ChangePlayer(kChanges, gm.playertochange);
  if (gm.GodSirenDone) return gm.placement().PlacePawnDone();
  setUpDone();
}

// The Siren's arrow, and the other player's answer to it, are turns of their own before the placement.
void TurnChange::setUpDone() {
  gm.fillClocks();
  gm.CountDownStarted = false;
  gm.GodSirenDone = gm.legal().any(ActionKind::Place);
  if (gm.GodSirenDone)
    marks::clear({Mark::SirenArrow});
  else
    gm.SirenIndicatorsPlayed = false;
  if (gm.CTC->player != gm.mover()) gm.CTC->TogglePlayerCPU(false, false);  // the device stays with who goes on
}

// --- The change

void TurnChange::changeNow(int next, bool again) {
  Busy busy(gm.changing);
  closeTurn(again);
  settleCirce();
  Control control(gm);
  if (!again) control.end();
  gm.activeplayer = next != -1 ? next : nextPlayer();
  control.begin();
  openTurn();
}

void TurnChange::closeTurn(bool again) {
  gm.CanIReset = true;
  marks::clear({Mark::CastorPollux, Mark::Graeae});
  gm.indicators().clearAll();
  marks::clear({Mark::Movement, Mark::Hand});
  if (gm.activeplayer != -1) {
    gm.HeroHeraclesBuildDomeNow[std::size_t(gm.activeplayer)] = false;
    if (gm.active().isCPU) gm.CTC->TogglePlayerCPU(true, false);
  }
  ++gm.TurnNumber;
  gm.OrvuUndoDone = true;
  gm.CountDownStarted = false;
  gm.m_AI.begin(gm.app().options().dataFolder);

  const bool isSeen = !gm.RecoveringBoardGameState;  // the guided game begins after some turns
  if (isSeen && gm.activeplayer != -1 && gm.isRealComputer(gm.controller()) && !gm.isRealComputer(gm.mover()))
    MarkLastTurn(gm);

  // Eris takes control before she has done anything: an undo goes back to her own turn. Dionysus has built.
  const God controls = gm.activeplayer != -1 && gm.GodDionysusStartImpersonate ? gm.active().GodName : God::Mortal;
  if (!again) gm.undo().turnEnds(controls == God::Dionysus);
  gm.GetCurrentBoard();
  if (controls != God::Eris) gm.SaveStart();

  if (gm.AdonisPlayerId == -1) marks::clear({Mark::Adonis, Mark::Hera});
  if (!again) gm.fillClocks();
  gm.letGo();
}

// The first turn goes where the placement said.
int TurnChange::nextPlayer() const {
  return ((gm.activeplayer == -1 ? gm.whostartsfirst : gm.activeplayer) + 1) % int(gm.m_Players.size());
}

void TurnChange::openTurn() {
  PrepareNewTurn();
  gm.challenges().ResetAchievementsVariables(false);
  const bool passed = gm.ending().letGoWhoCannotPlay();
  if (!gm.GameEnd) {
    if (!gm.GodDionysusEndImpersonate) gm.startService(gm.music().UpdateMusicTheme());
    gm.effects().SetGlowingTab();
    // Who waits for a computer or another device may look away.
    if (gm.isPlayedHere(gm.activeplayer) && !gm.isPlayedHere(Match::other(gm.activeplayer)))
      playEffect("event:/SFX/Generic/Your Turn");
  }
  if (gm.active().GodName == God::Hermes) gm.moves().GodHermesUsePower();
  const bool human = !gm.active().isCPU;
  if (gm.active().GodName == God::Siren || (gm.active().GodName == God::Odysseus && human)) gm.indicators().showLures();
  if (gm.active().GodName == God::Eris && human) gm.indicators().showControllable();

  marks::clear({Mark::Hypnus});
  gm.eachWorker([](PawnManager& w) { w.HasNoMoves = false; });
  if (!gm.GameEnd) buildWhereNobodyMoves();
  if (!gm.GameEnd && gm.speaksFor(gm.activeplayer)) markWorkers();

  gm.computer().turnBegins();
  gm.CTC->restart();
  const bool mayThinkAgain = erisControls(gm) || gm.undo().leadsOutOfControl();
  if (mayThinkAgain && !gm.GameEnd && gm.MayActHere()) gm.offerUndo();
  if (passed) gm.moves().goOn(0);
  if (passed && gm.CountDownStarted) handOver();  // without workers: there is nothing to think over
  if (const std::string difference = gm.differenceFromEngine(); !gm.GameEnd && !difference.empty())
    gm.app().log("The board differs from the engine's: " + difference);
}

// Circe has the power of an opponent whose workers stand apart.
void TurnChange::settleCirce() {
  if (!gm.isPlayingGod(God::Circe)) return;
  const int outgoing = gm.activeplayer == -1 ? int(gm.m_Players.size()) - 1 : gm.activeplayer;
  const God god = gm.m_Players[std::size_t(outgoing)].StaticGodName;
  if (god == God::Circe) return;
  gm.GodCirceGetPower = !gm.PawnAreNeighbouring(outgoing);
  gm.GodCircePowerName = gm.GodCirceGetPower ? god : God::Mortal;
  gm.GodCircePowerId = gm.GodCirceGetPower ? outgoing : -1;
}

// --- Who can do something

bool TurnChange::hasAction(const PawnManager& worker) const {
  const God god = gm.active().GodName;
  return gm.legal().first([&](const Action& a) {
    if (god == God::Odysseus && a.is(ActionKind::Force)) return true;  // from afar
    if (god == God::Hermes && a.is(ActionKind::Pass)) return true;
    const bool leftOut = god == God::CastorPollux && a.builds() && !gm.GodCastorPolluxBothBuild;
    return a.doer() == worker.square() && !leftOut;
  });
}

bool TurnChange::mayBeginWithoutStep(God god) {
  return god == God::Charon || god == God::Prometheus || god == God::Achilles;
}

// After some of them nobody can move any more. Who has lost anyway may try them.
bool TurnChange::canFinishAfter(const Action& first) const {
  if (gm.ICanOnlyResign) return true;
  const auto trial = gm.api().clone();
  trial->applyMove(first.text);
  const LegalActions after(*trial);
  return after.mover != gm.mover() || after.winner != -1 || !(after.onlyResign() || trial->mustLoseThisTurn());
}

// Whoever can't step may begin otherwise only if the turn can be finished after it.
bool TurnChange::leadsOn(const PawnManager& worker) const {
  const God god = gm.active().GodName;
  const auto isHis = [&](const Action& a) { return a.doer() == worker.square(); };
  const auto steps = [](const Action& a) { return a.moves(); };
  if (gm.legal().first([&](const Action& a) { return steps(a) && isHis(a); })) return true;
  if (god == God::Hermes) return !gm.legal().first(steps);  // his tap would end the other one's walk
  return !mayBeginWithoutStep(god) || gm.legal().first([&](const Action& a) { return isHis(a) && canFinishAfter(a); });
}

void TurnChange::markWorkers() {
  const Player& player = gm.active();
  for (PawnManager* w : player.m_Pawns) {
    if (w && !(hasAction(*w) && leadsOn(*w))) markStuck(*w);
  }
  inviteWorkers();
}

void TurnChange::inviteWorkers() {
  marks::clear({Mark::Arrow});
  if (gm.GameEnd || gm.active().isCPU || !gm.speaksFor(gm.activeplayer)) return;
  for (const PawnManager* w : gm.active().m_Pawns)
    if (w && mayBeChosen(*w) && gm.choosing().scriptAllows(w->square(), true)) Show::PlaySelectIndicator(w->object());
}

bool TurnChange::mayBeChosen(const PawnManager& worker) const {
  const PawnManager* chosen = gm.activeWorker();
  if (!chosen) return worker.isPlaying && !worker.HasNoMoves && hasAction(worker);
  if (chosen == &worker || chosen->Status != Step::Build) return false;
  const Square at = worker.square();
  const bool mayMove = gm.legal().awaiting(awaits::kBuildOrMoveAnother) && !gm.GodCastorPolluxBothBuild;
  return gm.legal().first(
      [&](const Action& a) { return a.builder == at ? worker.isPlaying : mayMove && a.moves() && a.from == at; });
}

void TurnChange::markStuck(PawnManager& w) {
  const int opponent = Match::other(gm.activeplayer);
  const auto p = std::size_t(gm.activeplayer), o = std::size_t(opponent);
  const God god = gm.opponent().GodName;
  if (!gm.active().isCPU) {
    w.HasNoMoves = true;
    const std::string reason = PowerBehindWorker(gm, w);
    // She has just chosen the other one: a reason that nobody asked for would look like a refusal.
    if (!erisControls(gm)) Show::PlayNoMovesNotification(w.object(), reason);
    if (god == God::Hypnus && !reason.empty()) {
      Show::SpawnHypnusAbility(w.object());
      playEffect("event:/SFX/Musical/Hypnus");
    }
  }
  // It was the opponent's power that brought the worker here.
  const std::pair<God, int> brought[] = {{God::Apollo, gm.ApolloSwappedPawn[o]},
                                         {God::Charon, gm.CharonFerriedPawn[o]},
                                         {God::Dionysus, gm.DionysusControlledPawn[o]},
                                         {God::Medea, gm.MedeaRemovedBlockPawn[p]}};
  for (const auto& [power, pawnid] : brought)
    if (power == god && pawnid == w.pawnid) gm.challenges().unlock(god, opponent);
}

// --- Popups

void TurnChange::drawOverlay() {
  if (!gm.PopupActive || gm.CoroutineRunning()) return;
  if (!gm.app().find("PopupMessagePrefab(Clone)"))
    Show::CreateGenericPopupMessage(gm.PopupMessage, false, gm.PopupReset, gm.PopupResetMessage);
  gm.PopupActive = gm.PopupReset = false;
  gm.PopupResetMessage.clear();
}
