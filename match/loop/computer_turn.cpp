#include "match/loop/computer_turn.h"

#include <vector>

#include "match/game_manager.h"
#include "match/loop/action_dispatch.h"
#include "match/services/panel.h"
#include "match/turn/build_flow.h"
#include "match/turn/power_buttons.h"

void ComputerTurn::step() {
  if (gm.CoroutineRunning() || gm.CountDownStarted) return;
  if (!hasBegun() && gm.m_ORVU.OrvuStatus != OrvuIntegration::DONE) return;
  const Action action = parseAction(gm.m_ORVU.result);
  // Eris moves a worker of the opponent: first the turn becomes his.
  if (gm.active().GodName == God::Eris && gm.WhoIsThisPawnOwner(action.from) == Match::other(gm.activeplayer)) {
    gm.Logger(
        gm.logLine(gm.computerName(), "Impersonate", "Player" + std::to_string(Match::other(gm.activeplayer) + 1)));
    return gm.powers().ImpersonatePlayer();
  }
  if (PawnManager* worker = actor(action)) choose(*worker);
  play(action);
}

void ComputerTurn::play(const Action& a) {
  switch (a.kind) {
    case ActionKind::Resign:
      return gm.perform(command::Resign{});
    case ActionKind::Pass:
    case ActionKind::Lull:
      return decline(a);
    case ActionKind::HeroicBuild:
      tell("Dome", a);
      return gm.perform(command::BuildDome{});
    case ActionKind::DoubleBlock:
      return buildTwice(a);
    case ActionKind::Swap:
      return swapTwice(a);
    default:
      return isPath(a) ? walkPath(a) : tellAndShow(a);
  }
}

void ComputerTurn::tell(std::string_view label, const Action& a) { gm.recordComputerStep(label, a.text); }

void ComputerTurn::tellAndShow(const Action& a) {
  const std::string_view label = labelOf(a);
  usePowerFor(a);
  tell(label, a);
  gm.dispatch().show(a);
}

// --- Who does it

PawnManager* ComputerTurn::actor(const Action& a) const {
  Square at = a.builder.set() ? a.builder : a.from;
  if (a.is(ActionKind::Force) && gm.active().GodName == God::Charon)  // he stands between
    at = {(a.from.x + a.to.x) / 2, (a.from.z + a.to.z) / 2};
  if (gm.WhoIsThisPawnOwner(at) == gm.activeplayer) return gm.workerAt(at);
  return gm.activepawn == -1 ? gm.worker(gm.activeplayer, 0) : gm.activeWorker();
}

void ComputerTurn::choose(PawnManager& worker) {
  PawnManager* before = gm.activeWorker();
  if (before && before != &worker) {
    gm.done(*before);
    gm.panel().StopAllFlames();
  }
  gm.choose(worker);
}

// What a person would press before this action.
void ComputerTurn::usePowerFor(const Action& a) {
  const auto player = std::size_t(gm.activeplayer);
  const bool lowDome = a.is(ActionKind::Dome) && gm.Buildings[a.to] < 3;
  switch (gm.active().GodName) {
    case God::Achilles:
    case God::Prometheus:
      if (a.builder.set()) gm.perform(command::BuildBeforeMove{});
      break;
    case God::Atlas:
      if (runtime::Toggle* toggle = gm.atlasToggle(); toggle && a.builds()) toggle->setWithoutNotify(lowDome);
      break;
    case God::CastorPollux:  // both do the same
      if (a.builds() && gm.OrvuUndoDone) gm.GodCastorPolluxBothBuild = true;
      if (a.moves() && !gm.OrvuUndoDone) gm.GodCastorPolluxBothMove = true;
      break;
    case God::Odysseus:
      if (a.is(ActionKind::Force))
        gm.perform(command::HeroOdysseusSelectCorneredPlayer{gm.activeplayer, gm.activepawn, a.from});
      break;
    case God::Polyphemus:
      if (a.is(ActionKind::Dome) && !gm.HeroPolyphemusBuildDome[player] && gm.legal().contains("Pass"))
        gm.perform(command::BuildDome{});
      break;
    case God::Proteus:
      gm.GodProteusPlayerId = gm.WhoIsThisPawnOwner(a.otherFrom);
      gm.GodProteusPawnId = gm.WhoIsThisPawnId(a.otherFrom);
      break;
    case God::Scylla:
      gm.GodScyllaPlayerId = gm.WhoIsThisPawnOwner(a.otherFrom);
      gm.GodScyllaPawnId = gm.WhoIsThisPawnId(a.otherFrom);
      break;
    case God::Selene:
      if (lowDome) gm.perform(command::BuildDome{});
      break;
    case God::Siren:
      if (a.builds() && gm.SirenIsLuring) gm.perform(command::SkipLure{});
      break;
    default:
      break;
  }
}

// As the log calls it.
std::string_view ComputerTurn::labelOf(const Action& a) const {
  const God god = gm.active().GodName;
  switch (a.kind) {
    case ActionKind::Exchange:
      return god == God::EuropaTalus ? "TalusToken" : "Move";
    case ActionKind::Force:
      return god == God::Charon ? "Ferry" : god == God::Siren ? "Lure" : "Corner";
    case ActionKind::DoubleBlock:
      return "Build";
    case ActionKind::Block:
      return god == God::Achilles && a.builder.set() ? "HeroicBuild" : "Build";
    case ActionKind::Dome:
      if (god == God::Selene && gm.Buildings[a.to] < 3) return "Dome";
      return god == God::Achilles && a.builder.set() ? "HeroicBuild" : "Build";
    case ActionKind::Remove:
      return god == God::Medea ? "RemoveBlock" : "Destroy";
    case ActionKind::Kill:
      return "Eliminate";
    case ActionKind::Token:
      return "Token";
    case ActionKind::Talus:
      return "TalusToken";
    case ActionKind::Select:
      return "Adonis";
    case ActionKind::Wind:
      return "OrientWind";
    case ActionKind::Place:
      return "PlacePawn";
    default:
      return "Move";
  }
}

// --- An optional step that it doesn't want

void ComputerTurn::decline(const Action& a) {
  struct Decline {
    Step step;
    const char* label;
    Command command;
  };
  static const Decline kDeclines[] = {
      {Step::Adonis, "Adonis", command::SkipImpersonate{}},
      {Step::Build, "Build", command::SkipBuild{}},
      {Step::BuildDome, "Build", command::SkipBuild{}},
      {Step::Destroy, "Destroy", command::SkipDestroy{}},
      {Step::Eliminate, "Eliminate", command::MedusaDoneEliminatingPawn{}},
      {Step::RemoveBlock, "RemoveBlock", command::SkipSwap{}},
      {Step::Swap, "Swap", command::SkipSwap{}},
      {Step::Talus, "TalusToken", command::SkipBuild{}},
      {Step::Whirpool, "Token", command::SkipWhirpool{}},
      {Step::Wind, "OrientWind", command::AeolusPass{}},
      {Step::WindLull, "OrientWind", command::AeolusPass{}},
  };
  if (gm.legal().awaiting(awaits::kGaeaWorker)) return gm.perform(command::SkipPlacePawn{});  // tells the engine, too
  const God god = gm.active().GodName;
  const Step step = gm.activeWorker() ? gm.activeWorker()->Status : Step::None;
  if (god == God::Hermes && (step == Step::Move || step == Step::FastMove)) {
    tell("Move", a);
    gm.Logger("Skip Move 5");
    return gm.perform(command::SkipMove{});
  }
  for (const Decline& d : kDeclines) {
    if (d.step != step) continue;
    tell(god == God::Asteria ? "BuildDome" : d.label, a);
    return gm.perform(a.is(ActionKind::Lull) ? command::AeolusLull{} : d.command);
  }
  tell("Move", a);
  gm.builds().goOn(gm.activepawn);
}

// --- Actions of several steps

bool ComputerTurn::hasBegun() const { return gm.m_ORVU.OrvuStatus == OrvuIntegration::BEGUN; }
void ComputerTurn::begin() { gm.m_ORVU.OrvuStatus = OrvuIntegration::BEGUN; }

bool ComputerTurn::isPath(const Action& a) const {
  if (a.is(ActionKind::Path)) return true;
  if (!a.is(ActionKind::Step)) return false;
  const God god = gm.active().GodName;
  return god == God::Triton ||
         (god == God::Hermes && gm.GodHermesUsingPower && gm.Buildings[a.from] == gm.Buildings[a.to]);
}

void ComputerTurn::walkPath(const Action& a) {
  const bool artemis = gm.active().GodName == God::Artemis;
  const auto stepsOf = [](const Action& path) {
    std::vector<Square> steps;
    for (const Hop& hop : path.hops)
      if (!hop.forced) steps.push_back(hop.to);
    return steps;
  };
  const std::vector<Square> steps = stepsOf(a);
  const std::size_t made =
      artemis ? std::size_t(gm.GodArtemisNumberofMovement) : stepsOf(parseAction(gm.GodHermesMovePath)).size();
  if (made == steps.size()) return endPath(a);
  if (artemis && made + 1 == steps.size()) return tellAndShow(a);
  if (gm.active().GodName == God::Atalanta && made == 0) gm.perform(command::AtalantaMoveFast{});
  begin();
  gm.dispatch().walk(steps[made]);
}

void ComputerTurn::endPath(const Action& a) {
  tell("Move", a);
  gm.Logger("Skip Move 4");
  gm.perform(command::SkipMove{});
  // A single worker has no other one to go on with.
  if (gm.active().GodName != God::Hermes || gm.active().m_Pawns.size() != 1 || !gm.legal().front().is(ActionKind::Pass))
    return;
  gm.applyAction("Pass");
  gm.Logger(gm.logLine(gm.computerName(), "Move", "Forced Pass"));
  gm.perform(command::SkipMove{});
}

// Hephaestus
void ComputerTurn::buildTwice(const Action& a) {
  if (hasBegun()) return tellAndShow(a);
  begin();
  gm.dispatch().buildOn(a.to);
}

// Nemesis: one pair after the other.
void ComputerTurn::swapTwice(const Action& a) {
  const bool second = hasBegun();
  PawnManager* worker = gm.workerAt(second ? a.otherFrom : a.from);
  if (!worker) return;
  choose(*worker);
  if (second)
    tell("Swap", a);
  else
    begin();
  gm.dispatch().swapWith(second ? a.otherTo : a.to);
}
