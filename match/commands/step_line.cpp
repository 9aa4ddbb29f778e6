#include "match/commands/step_line.h"

#include "match/game_manager.h"
#include "match/services/online.h"
#include "match/services/panel.h"
#include "match/table/indicators.h"

namespace {

template <class C, class... Kinds>
constexpr bool isOneOf = (std::is_same_v<C, Kinds> || ...);

template <class C>
constexpr Way way() {
  using namespace command;
  constexpr bool aside =
      isOneOf<C, SetRolesPrivateRoom, RollingDie, Player1Finished, AssignGodToGame, StartGameKelvarion, UpdatePlayerId,
              AlignNameandColorsELO, AssignGod, UpdateGodName, TakeGod, InitializeChaosDeck, ShuffleChaosDeck,
              ChangeChaosCard, CreateGrid, StartGame, GodMoeraeSetDone, GodTartarusSetDone, UpdateTurn, UpdateTimerLeft,
              StopServer, PlaySound>;
  constexpr bool withStep = isOneOf<C, EliminateAll, NextChaosCard, InitializeTycheDeck, NewTycheDeck, ShuffleTycheDeck,
                                    ChangePlayer, PlacePawnDone, ChangeToggle>;
  constexpr bool step =
      isOneOf<C, FirstSirenToken, Spawn, ChangePlayerandDestroyGrid, CallAi, UndoPressed, ResetGame, Resign, Move,
              Build, PlaceNewPawn, LurePawn, RemoveBlock, Swap, Whirpool, Destroy, Eliminate, Wind, Collision, Corner,
              Adonis, Ferry, Talus, HeroOdysseusSelectCorneredPlayer, SkipMove, SkipBuild, SkipPlacePawn, SkipDestroy,
              SkipLure, SkipSwap, SkipWhirpool, SkipImpersonate, AeolusPass, AeolusLull, MedusaDoneEliminatingPawn,
              PlacePawn, BuildDome, BuildBeforeMove, BothMove, BuildAfterAll, BothBuild, AtalantaMoveFast,
              GodHermesUsePower, WalkOn, ManageImpersonate, StopAllFlames, ClearIndicators, ManageSliders,
              ChangeTerpsichorePawn, Scylla, Proteus>;
  static_assert(aside + withStep + step == 1, "say how this command travels");
  return aside ? Way::Aside : withStep ? Way::WithStep : Way::Step;
}

}  // namespace

Way wayOf(const Command& command) {
  return std::visit([](const auto& one) { return way<std::decay_t<decltype(one)>>(); }, command);
}

bool StepLine::isQuiet() const { return isBetweenSteps() && (waiting_.empty() || gm.MayActHere()); }

void StepLine::perform(std::vector<Command> step) {
  if (!gm.Multiplayer) {
    for (Command& command : step) gm.start(carryOut(gm, std::move(command)));
    return;
  }
  CommandSender* sender = gm.online().GetPS();
  if (!sender || (wayOf(step.front()) == Way::Step && !isBetweenSteps())) return;
  for (Command& command : step) {
    const bool comesBack = wayOf(command) != Way::Aside;
    const bool aims = std::holds_alternative<command::Move>(command) || std::holds_alternative<command::Build>(command);
    if (!sender->send(std::move(command))) return;  // what follows belongs to it
    if (aims) {  // it is shown a moment later; until then nothing invites to tap another target
      gm.indicators().clearAll();
      gm.panel().StopAllFlames();
    }
    if (!comesBack) continue;
    if (unanswered() == 0) sentAt_ = gm.app().clock.realTime;
    ++sent_;
  }
}

double StepLine::unanswered() const {
  const auto isBack = [&](const Waiting& w) { return !w.allowed && w.seat == gm.OriginalLocalPlayerId; };
  return sent_ > std::ranges::count_if(waiting_, isBack) ? gm.app().clock.realTime - sentAt_ : 0;
}

void StepLine::arrived(Command command, int seat) {
  if (wayOf(command) == Way::Aside)
    gm.start(carryOut(gm, std::move(command)));
  else
    waiting_.push_back({std::move(command), seat});
}

void StepLine::frameStep() {
  while (!waiting_.empty() && isFree()) {
    Waiting& first = waiting_.front();
    if (!first.allowed) {
      if (first.seat == gm.OriginalLocalPlayerId && sent_ > 0) --sent_;
      first.allowed = !allows || allows(first.command, first.seat);
      if (!first.allowed) {
        gm.indicators().breakPromise();
        waiting_.pop_front();
        continue;
      }
    }
    if (lacksItsAction()) return;
    Waiting next = std::move(first);
    waiting_.pop_front();
    removesBlock_ = std::holds_alternative<command::RemoveBlock>(next.command);
    const bool takesBack = std::holds_alternative<command::UndoPressed>(next.command) ||
                           std::holds_alternative<command::ResetGame>(next.command);
    gm.start(run(std::move(next.command)));
    if (takesBack) return;  // it takes long, and a changed program could send a thousand at once
  }
}

// What the engine is told is shown in the same frame: else the board would look stuck, as its worker has no more moves.
bool StepLine::lacksItsAction() const {
  return waiting_.size() == 1 && gm.activeplayer != -1 &&
         std::holds_alternative<command::CallAi>(waiting_.front().command);
}

// The blocks of a tower start together: they wait for each other.
bool StepLine::isFree() const {
  return running_ == 0 || (removesBlock_ && std::holds_alternative<command::RemoveBlock>(waiting_.front().command));
}

// Counts also when it is stopped: an undo does so.
runtime::Sequence StepLine::run(Command command) {
  struct Running {
    int& count;
    explicit Running(int& c) : count(c) { ++count; }
    ~Running() { --count; }
  } const running(running_);
  runtime::Sequence step = carryOut(gm, std::move(command));
  co_await std::move(step);
}

void StepLine::clear() {
  waiting_.clear();
  sent_ = 0;
}
