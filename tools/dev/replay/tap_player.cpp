#include "tools/dev/replay/tap_player.h"

#include <stdexcept>

#include "match/loop/action_dispatch.h"
#include "match/turn/decline_buttons.h"
#include "match/turn/move_flow.h"
#include "match/turn/turn_change.h"
#include "runtime/app.h"
#include "runtime/widgets.h"
#include "runtime/words.h"

namespace replay {

using runtime::Sequence;

Sequence TapPlayer::settle() {
  do co_await runtime::nextFrame();
  while (gm.stepUnderWay());
}

Sequence TapPlayer::rest() {
  for (int quiet = 0; quiet < 3; ++quiet) {
    co_await runtime::nextFrame();
    if (gm.stepUnderWay() || gm.CountDownStarted) quiet = 0;
  }
}

Sequence TapPlayer::tap(Square s) {
  co_await finger.tap(s);
  co_await settle();
}

bool TapPlayer::offers(std::string_view button) const {
  const runtime::Object* o = gm.app().find("Canvas")->child("ControlPanel/" + std::string(button));
  return o && o->active();
}

Sequence TapPlayer::press(std::string_view button) {
  while (somebodyReads(gm)) co_await runtime::nextFrame();
  if (!offers(button)) throw std::runtime_error(runtime::say("{} isn't offered", {button}));
  gm.app().find("Canvas")->child("ControlPanel/" + std::string(button))->get<runtime::Button>()->pressed();
  co_await settle();
  co_await runtime::realSeconds(0.4);  // another press right after it would count as a double tap
}

Sequence TapPlayer::select(Square at) {
  // Of the opponent: Dionysus and Eris take control of him first.
  const bool controlled = gm.WhoIsThisPawnOwner(at) != gm.activeplayer || gm.GodDionysusSelectPlayer;
  if (controlled && offers("GodDionysusSelect")) {
    co_await press("GodDionysusSelect");
    co_await rest();
  }
  const PawnManager* worker = gm.workerAt(at);
  if (!worker) throw std::runtime_error(runtime::say("nobody stands on {}", {cellOf(at)}));
  if (gm.activeWorker() != worker) co_await tap(at);
  if (gm.activeWorker() != worker)
    throw std::runtime_error(runtime::say("the Worker on {} can't be chosen", {cellOf(at)}));
}

bool TapPlayer::canPlay(const Action& a) const {
  if (gm.activeplayer == -1 || gm.legal().awaiting(awaits::kGaeaWorker)) return true;
  // Who has taken control of the opponent plays on.
  if (a.is(ActionKind::Pass) && gm.GodDionysusEndImpersonate && !gm.GodDionysusSelectPlayer) return false;
  if (gm.turn().mayBeginWithoutStep(gm.active().GodName) && !a.moves() && a.doer().set()) {
    // Offered when the turn can be finished after it. Whoever may build first, may do so anywhere.
    return gm.legal().first([&](const Action& b) {
      return (a.builds() ? b.builds() && b.doer() == a.doer() : b.text == a.text) && gm.turn().canFinishAfter(b);
    });
  }
  switch (gm.active().GodName) {
    case God::Heracles:
      return !a.is(ActionKind::Pass) || !gm.decline().mayGiveUpDomes();
    case God::Triton:
      return a.end != a.from;  // round for nothing
    case God::CastorPollux:
      // Nobody may begin with a build after which the other one can't.
      if (gm.OrvuUndoDone && a.builds()) return offers("CastorPolluxBothBuild") || gm.GodCastorPolluxBothBuild;
      // Whoever wants to pass the build has said so before the step, and then the match passes by itself.
      return gm.OrvuUndoDone || a.moves() ||
             (a.builds() && (!gm.GodCastorPolluxBothMove || gm.moves().mayBuildAfterAll()));
    default:
      return true;
  }
}

// Somebody has looked what else he could do.
Sequence TapPlayer::comeBack(const Action& a) {
  const PawnManager* worker = gm.activeWorker();
  if (!worker) co_return;
  const God god = gm.active().GodName;
  const bool bringsNobody = worker->Status == Step::PlacePawn && god == God::Jason && !a.is(ActionKind::Place);
  const bool banishesAnother = worker->Status == Step::Corner && a.from != Square{gm.Odysseusx, gm.Odysseusz};
  const bool anotherMoves = worker->Status == Step::Move && god == God::Proteus && a.from != worker->square();
  if (bringsNobody || banishesAnother || anotherMoves) co_await tap(worker->square());
  if (a.builds() && gm.moves().mayBuildAfterAll())
    co_await tap(gm.otherWorker(gm.activeplayer, gm.activepawn)->square());
}

// The helpers below refer to this copy: it lives until they have ended.
Sequence TapPlayer::play(const Action a) {
  co_await comeBack(a);
  switch (a.kind) {
    case ActionKind::Step:
    case ActionKind::Path:
    case ActionKind::Push:
      co_return co_await move(a);
    case ActionKind::Exchange:
      co_return co_await exchange(a);
    case ActionKind::Block:
    case ActionKind::Dome:
      co_return co_await build(a);
    case ActionKind::DoubleBlock:
      co_await tap(a.to);
      co_return co_await tap(a.to);
    case ActionKind::Place:
      co_return co_await place(a);
    case ActionKind::Force:
      co_return co_await force(a);
    case ActionKind::Swap:
      co_return co_await swap(a);
    case ActionKind::Wind:
      co_return co_await tap(windTarget(a));
    case ActionKind::Lull:
      co_return co_await press("GodAeolusLull");
    case ActionKind::HeroicBuild:
      co_return co_await press("HeroHeraclesBuildDome");
    case ActionKind::Resign:
      co_return co_await press("Resign");
    case ActionKind::Pass:
      co_return co_await pass();
    default:
      co_await tap(a.to);
      if (!entered(a)) co_await tap(a.to);  // the first tap has chosen the worker who stands there
  }
}

// The Siren's arrow is shown in the middle, Aeolus's round his worker.
Square TapPlayer::windTarget(const Action& a) const {
  if (gm.activeplayer == -1) return {-a.direction.x, -a.direction.z};
  const PawnManager* worker = gm.activeWorker();
  if (!worker) throw std::runtime_error(runtime::say("nobody is chosen who could send the wind"));
  return worker->square() + a.direction;
}

Sequence TapPlayer::exchange(const Action& a) {
  if (gm.active().GodName == God::Apollo) co_await select(a.from);
  co_await tap(a.to);
}

Sequence TapPlayer::place(const Action& a) {
  const bool jason = gm.activeplayer != -1 && gm.active().GodName == God::Jason;
  if (jason && offers("HeroJasonPlacePawn")) co_await press("HeroJasonPlacePawn");
  co_await tap(a.to);
}

Sequence TapPlayer::force(const Action& a) {
  const God god = gm.active().GodName;
  if (god == God::Charon) co_await select(a.doer());
  if (god == God::Odysseus && gm.activepawn == -1) co_await select(gm.worker(gm.activeplayer, 0)->square());
  if (!gm.activeWorker() || gm.activeWorker()->Status != Step::Corner) co_await tap(a.from);
  if (god == God::Odysseus) co_await tap(a.to);
}

Sequence TapPlayer::swap(const Action& a) {
  co_await tap(a.from);
  co_await tap(a.to);
  co_await select(a.otherFrom);
  co_await tap(a.otherTo);
}

// Who has just arrived may still lean over the point: then nothing comes of the tap.
Sequence TapPlayer::walk(Square to) {
  const int steps = gm.GodArtemisNumberofMovement;
  const std::uint64_t position = gm.changes();
  co_await tap(to);
  const PawnManager* worker = gm.activeWorker();
  const bool waits = worker && worker->Status == Step::Move && gm.GodArtemisNumberofMovement == steps;
  if (waits && gm.changes() == position) co_await tap(to);
}

// Some gods' steps are entered one by one, and end with a button.
Sequence TapPlayer::move(const Action& a) {
  const God god = gm.active().GodName;
  // One of the two alone would have to climb.
  if (gm.opponent().GodName == God::Persephone && offers("CastorPolluxBothMove"))
    co_await press("CastorPolluxBothMove");
  co_await select(a.from);
  if (god == God::Atalanta && a.is(ActionKind::Path)) co_await press("HeroAtalantaMoveFast");
  const PawnManager* dragged = gm.worker(gm.GodScyllaPlayerId, gm.GodScyllaPawnId);
  const Square taken = dragged ? dragged->square() : kNoSquare;
  if ((god == God::Scylla || god == God::Proteus) && a.otherFrom != taken)
    co_await tap(a.otherFrom.set() ? a.otherFrom : taken);  // another tap lets go of him
  for (const Hop& hop : a.hops)
    if (!hop.forced) co_await walk(hop.to);
  // Hermes's other worker may go on.
  const PawnManager* other = god == God::Hermes ? gm.otherWorker(gm.activeplayer, gm.activepawn) : nullptr;
  if (!entered(a) && other && gm.moves().handsOnTo(*other)) co_await tap(other->square());
  if (!entered(a) && offers("GodArtemisSkipMove")) co_await press("GodArtemisSkipMove");
}

Sequence TapPlayer::build(const Action& a) {
  const God god = gm.active().GodName;
  const bool lowDome = a.is(ActionKind::Dome) && gm.Buildings[a.to] < 3;
  if (god == God::CastorPollux && offers("CastorPolluxBothBuild")) co_await press("CastorPolluxBothBuild");
  if (offers("GodSirenSkipLure")) co_await press("GodSirenSkipLure");
  if (a.builder.set()) co_await select(a.builder);
  if (a.builder.set() && offers("HeroAchillesBuildBeforeMove")) co_await press("HeroAchillesBuildBeforeMove");
  if (god == God::Polyphemus && offers("HeroHeraclesBuildDome")) co_await press("HeroHeraclesBuildDome");
  if (god == God::Selene && lowDome) co_await press("HeroHeraclesBuildDome");
  if (god == God::Atlas && gm.AtlasWantsDome() != lowDome) gm.atlasToggle()->set(lowDome);
  // Either of two may build: the one who reaches it.
  const PawnManager* builder = gm.activeWorker();
  const PawnManager* other = builder ? gm.otherWorker(gm.activeplayer, builder->pawnid) : nullptr;
  if (other && other->isPlaying && !gm.dispatch().buildOf(*builder, a.to) && gm.dispatch().buildOf(*other, a.to))
    co_await select(other->square());
  co_await tap(a.to);
  // Hephaestus leaves it at one block.
  if (!entered(a) && offers("GodDemeterPoseidonSkipBuild")) co_await press("GodDemeterPoseidonSkipBuild");
}

Sequence TapPlayer::pass() {
  static constexpr std::string_view kButtons[] = {
      "GodArtemisSkipMove",     "GodDemeterPoseidonSkipBuild",  "GodAresSkipDestroy", "GodDionysusSkipSelect",
      "GodMedusaEliminatePawn", "GodCharybdisSkipWhirpool",     "GodNemesisSkipSwap", "HeroMedeaRemoveBlock",
      "HeroJasonSkipPlacePawn", "GodEuropaTalusSkipPlaceToken", "GodAeolusPass"};
  for (const std::string_view button : kButtons)
    if (offers(button)) co_return co_await press(button);
  throw std::runtime_error(runtime::say("there is nothing to pass with"));
}

}  // namespace replay
