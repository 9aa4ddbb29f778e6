// Paths: moves of several steps. Each is shown at once; the engine hears of the whole path when it ends.
#include <algorithm>
#include <utility>

#include "engine/api/java_api_impl.h"
#include "match/game_manager.h"
#include "match/services/panel.h"
#include "match/table/god_dealer.h"
#include "match/table/undo.h"
#include "match/turn/hourglass.h"
#include "match/turn/match_end.h"
#include "match/turn/move_flow.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/words.h"

using Show = PawnAnimationController;

namespace {

// The steps so far: "a1->b2". Empty when none is open.
const std::string& pathOf(const GameManager& gm) {
  return gm.active().GodName == God::Artemis ? gm.GodArtemisMovePath : gm.GodHermesMovePath;
}

}  // namespace

// The worker doesn't stand there yet, as far as the engine knows; or Artemis has been driven back to where she began.
bool MoveFlow::isOpenPath(const PawnManager& worker) const {
  const bool mayBeHome = gm.active().GodName == God::Artemis && gm.legal().awaiting(awaits::kMove);
  return !gm.GodHermesMovePath.empty() || mayBeHome || gm.ownerInEngine(worker.square()) != gm.activeplayer;
}

// The engine lists one way to each square; the player may have taken another. Empty when the path can't end here.
std::string MoveFlow::wayListed(const PawnManager& worker) const {
  const std::string& path = pathOf(gm);
  if (gm.legal().contains(path)) return path;
  std::string way;
  for (const Action& a : gm.legal())
    if (a.moves() && a.from == squareOf(path) && a.end == worker.square()) way = a.text;
  return way;
}

// One who reaches the third level has won, and need not say that his move ends.
void MoveFlow::tellWinningPath(const PawnManager& worker) {
  if (!isOpenPath(worker)) return;
  const std::string way = wayListed(worker);
  if (way.empty()) return;
  const auto trial = gm.api().clone();
  if (trial->applyMove(way).winner == 0) return;
  gm.GodHermesMovePath.clear();
  if (gm.active().isCPU)
    gm.recordComputerStep("Move", way);
  else
    gm.recordHumanStep("Move", way);
}

bool MoveFlow::handsOnTo(const PawnManager& other) const {
  const bool may = walkEnd_ == WalkEnd::HandsOn || walkEnd_ == WalkEnd::OtherMayStay;
  return gm.active().GodName == God::Hermes && gm.activepawn != -1 && !gm.GodHermesMovePath.empty() && may &&
         &other == gm.otherWorker(gm.activeplayer, gm.activepawn);
}

bool MoveFlow::handsBackTo(const PawnManager& first) const {
  const PawnManager* second = gm.activeWorker();
  const bool onlyLooked = second && (second->Status == Step::Move || second->Status == Step::FastMove) &&
                          gm.GodHermesMovePath.empty() && gm.GodArtemisNumberofMovement > 0;
  if (gm.active().GodName != God::Hermes || !onlyLooked || &first != gm.otherWorker(gm.activeplayer, gm.activepawn))
    return false;
  const Action walk = parseAction(gm.lastAction());
  if (!walk.moves() || walk.end != first.square()) return false;
  const auto trial = gm.api().clone();
  trial->undo();
  const auto next = trial->getIncrementalMoves(gm.mover() + 1, gm.LastWalk);
  return !next.internalMoves.empty() || !next.terminalMoves.empty();
}

void MoveFlow::walkOn() {
  PawnManager *second = gm.activeWorker(), *first = gm.otherWorker(gm.activeplayer, gm.activepawn);
  if (!first || !second || !handsBackTo(*first)) return;
  gm.GodHermesMovePath = gm.LastWalk;
  gm.undo().takeBackStep();
  marks::clear({Mark::Movement, Mark::Persephone});
  gm.done(*second);
  gm.choose(*first);
  goOnWithPath(*first);
}

// Hermes's workers go in turn until one of them stays; then he builds. Aphrodite and Adonis may call one back first.
MoveFlow::WalkEnd MoveFlow::endOfWalk() const {
  const PawnManager* worker = gm.activeWorker();
  const bool walked = worker && !gm.GodHermesMovePath.empty();
  const std::string way = walked ? wayListed(*worker) : gm.legal().contains("Pass") ? "Pass" : "";
  if (way.empty()) return WalkEnd::None;
  if (!walked) return WalkEnd::Builds;
  const auto trial = gm.api().clone();
  trial->applyMove(way);
  const LegalActions after(*trial);
  if (!after.first([](const Action& a) { return a.moves(); })) return WalkEnd::Builds;
  return after.contains("Pass") ? WalkEnd::OtherMayStay : WalkEnd::HandsOn;
}

// Hermes builds as soon as he may. Who wants the other one to walk, too, taps that one.
void MoveFlow::endMove() {
  std::vector<Command> steps{command::SkipMove{}};
  if (gm.active().GodName == God::Hermes && walkEnd_ == WalkEnd::OtherMayStay) steps.push_back(command::SkipMove{});
  gm.performTogether(std::move(steps));
}

// It says what comes of it.
void MoveFlow::offerEndMove(bool offered) {
  constexpr auto kBuild = runtime::Words("BUILD\nNOW"), kOther = runtime::Words("OTHER\nWORKER");
  const bool hermes = gm.active().GodName == God::Hermes;
  walkEnd_ = hermes ? endOfWalk() : WalkEnd::None;
  gm.panel().setCaption(PowerButton::EndMove, !hermes     ? rowOf(PowerButton::EndMove).caption
                                              : handsOn() ? kOther
                                                          : kBuild);
  gm.showButton(PowerButton::EndMove, hermes ? walkEnd_ != WalkEnd::None : offered);
}

void MoveFlow::goOnWithPath(PawnManager& worker) {
  if (gm.active().isCPU) return;  // it knows its way
  const God god = gm.active().GodName;
  // Triton may go round the board for ever.
  constexpr std::size_t kLongest = 66;  // characters: 16 steps
  const std::string& path = gm.GodHermesMovePath;
  if (path.size() >= kLongest && worker.square() == squareOf(path)) gm.GodHermesMovePath.clear();
  if (gm.checks().CheckifNumber(gm.activeplayer, Step::Move, worker.square()) == 0) {
    gm.Logger(god == God::Artemis ? "Skip Move 6b" : "Skip Move 6a");
    return SkipMove();
  }
  gm.CTC->Glow();
  offerEndMove(!wayListed(worker).empty());
  gm.choose(worker, Step::Move);
  const PawnManager* other = gm.otherWorker(gm.activeplayer, worker.pawnid);
  marks::clear({Mark::Arrow});
  if (!other || !handsOnTo(*other) || !gm.MayActHere()) return;
  Show::PlaySelectIndicator(other->object());
}

std::string MoveFlow::whyNotThere(Square s) const {
  const std::string& path = pathOf(gm);
  if (!path.empty() && squareOf(path) == s) return runtime::say("The move began here: UNDO leads back");
  const PawnManager* other = gm.otherWorker(gm.activeplayer, gm.activepawn);
  const bool handedOn = gm.active().GodName == God::Hermes && path.empty() && gm.GodArtemisNumberofMovement > 0;
  const bool walks = gm.activeWorker() && gm.activeWorker()->Status == Step::FastMove;
  if (!handedOn || !walks || !other || other->square() != s) return "";
  return runtime::say("This worker has moved: move the other one, or build now");
}

// --- The end of a path

// False: it can't end here, and the turn must be taken back.
bool MoveFlow::tellPath(const PawnManager* worker) {
  const bool stepped = worker && isOpenPath(*worker);
  std::string way = stepped ? wayListed(*worker) : "";
  if (way.empty() && gm.active().GodName == God::Hermes) way = "Pass";  // they may stay where they are
  if (!way.empty()) {
    gm.recordHumanStep("Move", way);
    return true;
  }
  if (!stepped) return true;
  gm.ending().offerUndo(gm.ending().cannotFinish(), "Reset Invoked - Point 7");
  gm.letGo();
  return false;
}

void MoveFlow::SkipMove() {
  const bool stays = gm.active().GodName == God::Hermes && !gm.active().isCPU && gm.GodHermesMovePath.empty();
  if (stays && !gm.legal().contains("Pass")) return;  // Aphrodite or Adonis calls him back: he goes on
  marks::fade({Mark::Athena});
  marks::clear({Mark::Movement, Mark::Persephone, Mark::Arrow});
  gm.hideButton(PowerButton::EndMove);
  PawnManager* worker = gm.activeWorker();
  if (!gm.active().isCPU && !tellPath(worker)) return;
  gm.LastWalk = std::exchange(gm.GodHermesMovePath, "");

  const auto p = std::size_t(gm.activeplayer);
  if (gm.HeroAtalantaWantsToMoveFast[p]) {  // who has only got as far as a single step leads hasn't spent it
    gm.HeroAtalantaMovedFast[p] = parseAction(gm.lastAction()).is(ActionKind::Path);
    gm.HeroAtalantaWantsToMoveFast[p] = false;
    gm.gods().ShowGodCard();
  }
  if (gm.active().GodName == God::Hermes) return goOnAsHermes(stays);
  if (!worker) return;
  if (gm.legal().onlyResign() && !gm.active().isCPU)
    return gm.ending().deadEnd(runtime::say("After this move your Worker cannot build."), "Reset Invoked - Point 2");
  goOn(worker->pawnid);
}

// --- Hermes: both workers in turn, as far as they like on their level, until one of them stays where it is.

void MoveFlow::goOnAsHermes(bool stayed) {
  const auto mayPass = [&] { return gm.legal().mover == gm.controller() && gm.legal().contains("Pass"); };
  const int moved = std::max(gm.activepawn, 0);
  PawnManager *before = gm.worker(gm.activeplayer, moved), *next = gm.otherWorker(gm.activeplayer, moved);
  if (!gm.active().isCPU && mayPass() && (!next || gm.legal().onlyPass())) gm.recordHumanStep("Move", "Pass");
  const bool otherWalked = stayed && next && gm.GodArtemisNumberofMovement > 0;
  if (!mayPass() || !next) return goOn(otherWalked ? next->pawnid : moved);  // who has walked last builds

  gm.done(*before);
  gm.choose(*next, Step::FastMove);
  offerEndMove(true);
}

void MoveFlow::GodHermesUsePower() {
  gm.hideButton(PowerButton::RunOn);
  offerEndMove(gm.legal().contains("Pass"));
  gm.GodHermesUsingPower = true;
  if (PawnManager* worker = gm.activeWorker()) {
    gm.offer(*worker, Step::FastMove);
    ClearPawnMovementandReplay(gm.activeplayer, gm.activepawn);
  }
}

void MoveFlow::ClearPawnMovementandReplay(int playerid, int pawnid) {
  marks::clear({Mark::Movement, Mark::Persephone});
  if (PawnManager* worker = gm.worker(playerid, pawnid)) worker->ManageSliders();
}

// --- Powers that are asked for

void MoveFlow::AtalantaMoveFast() {
  gm.CTC->Glow();
  gm.hideButton(PowerButton::MoveFast);
  gm.hideButton(PowerButton::EndMove);
  gm.HeroAtalantaWantsToMoveFast[std::size_t(gm.activeplayer)] = true;
  if (PawnManager* worker = gm.activeWorker()) worker->ManageSliders();
}

void MoveFlow::CastorPolluxBothMove() {
  gm.hideButton(PowerButton::AllMove);
  gm.hideButton(PowerButton::AllBuild);
  gm.GodCastorPolluxBothMove = true;
  gm.CTC->Glow();
  if (PawnManager* worker = gm.activeWorker(); worker && worker->Status == Step::Build) {  // he has moved already
    const auto p = std::size_t(gm.activeplayer);
    gm.CastorPolluxDidntUseBoth[p] = gm.StartTurn.CastorPolluxDidntUseBoth[p];
    gm.panel().StopAllFlames();
    marks::clear({Mark::Arrow});
    if (PawnManager* second = gm.otherWorker(gm.activeplayer, worker->pawnid)) second->HasNoMoves = false;  // made room
    return goOn(worker->pawnid);
  }
  if (PawnManager* worker = gm.activeWorker(); worker && gm.isPlayingGod(God::Persephone)) worker->ManageSliders();
}

bool MoveFlow::mayBuildAfterAll() const {
  const PawnManager* second = gm.activeWorker();
  return gm.GodCastorPolluxBothMove && gm.GodArtemisNumberofMovement == 1 && second && second->Status == Step::Move &&
         gm.legal().first([](const Action& a) { return a.builds(); });
}

void MoveFlow::CastorPolluxBuildAfterAll() {
  PawnManager* second = gm.activeWorker();
  if (!second) return;
  gm.GodCastorPolluxBothMove = false;
  gm.CastorPolluxDidntUseBoth[std::size_t(gm.activeplayer)] = true;
  marks::clear({Mark::Movement, Mark::Persephone, Mark::Arrow, Mark::CastorPollux});
  gm.done(*second);
  const PawnManager* first = gm.otherWorker(gm.activeplayer, second->pawnid);
  goOn(first ? first->pawnid : second->pawnid);
}
