#include "match/loop/action_dispatch.h"

#include <string>

#include "match/game_manager.h"
#include "match/sequences/action_sequences.h"

// --- What a tap means

bool ActionDispatch::play(Square target) {
  const PawnManager* worker = gm.activeWorker();
  if (!worker && !gm.active().m_Pawns.empty()) return false;
  if (!worker && gm.active().GodName == God::Siren) return playOnWorker(target);  // she sings on
  const auto direction = [&](const Action& a) {
    return a.is(ActionKind::Wind) && a.direction == target - worker->square();
  };
  const auto corner = [&](const Action& a) {
    return a.is(ActionKind::Force) && a.from == Square{gm.Odysseusx, gm.Odysseusz} && a.to == target;
  };
  // Jason may bring a worker when he has none.
  switch (worker ? worker->Status : Step::PlacePawn) {
    case Step::Move:
    case Step::FastMove:
    case Step::LureSelected:
      return runsIntoHecate(target) || playOnWorker(target) || playMove(target);
    case Step::Build:
      return runsIntoHecate(target) || playBuild(target);
    case Step::Corner:
      return tellAndShow("Corner", gm.legal().first(corner));
    case Step::Wind:
      return tellAndShow("OrientWind", gm.legal().first(direction));
    case Step::Swap:
    case Step::Adonis:
    case Step::Adonis2:
      return playOnWorker(target);
    case Step::Collision:
      gm.start(gm.sequences().collision(gm.activeplayer, gm.activepawn));
      return true;
    default:
      return playPower(worker ? worker->Status : Step::PlacePawn, target);
  }
}

// Most powers do one thing to one square.
bool ActionDispatch::playPower(Step step, Square target) {
  struct Power {
    Step step;
    ActionKind action;
    const char* label;
  };
  static constexpr Power kPowers[] = {
      {Step::Destroy, ActionKind::Remove, "Destroy"},    {Step::Eliminate, ActionKind::Kill, "Eliminate"},
      {Step::PlacePawn, ActionKind::Place, "PlacePawn"}, {Step::RemoveBlock, ActionKind::Remove, "RemoveBlock"},
      {Step::Talus, ActionKind::Talus, "TalusToken"},    {Step::Talus, ActionKind::Exchange, "TalusToken"},
      {Step::Whirpool, ActionKind::Token, "Token"},
  };
  for (const Power& p : kPowers)
    if (p.step == step && gm.legal().has(p.action, target))
      return tellAndShow(p.label, gm.legal().first([&](const Action& a) { return a.is(p.action) && a.to == target; }));
  return false;
}

bool ActionDispatch::tellAndShow(std::string_view label, const Action* meant) {
  if (!meant) return false;
  const Action action = *meant;  // the list changes now
  std::vector<Command> step = gm.tell(label, action.text);
  for (Command& command : commandsFor(action)) step.push_back(std::move(command));
  gm.performTogether(std::move(step));
  return true;
}

// Whoever comes upon a hidden worker has ended his turn; his next tap shows it.
bool ActionDispatch::runsIntoHecate(Square target) {
  const PawnManager& worker = *gm.activeWorker();
  if (gm.active().GodName == God::Hecate || gm.WhoIsThere(target) != God::Hecate) return false;
  const Square here = worker.square(), delta = target - here;
  const bool possible = worker.Status == Step::Build
                            ? gm.checks().CheckIfBuildValid(gm.activeplayer, worker.pawnid, here, delta)
                            : gm.checks().CheckIfMovementValid(gm.activeplayer, worker.pawnid, here, delta);
  if (!possible) return false;
  gm.perform(command::Collision{gm.activeplayer, worker.pawnid, target, delta});
  return true;
}

// --- Moves

// Some gods move other workers, or choose them. What is one of two choices is told to the engine by its sequence.
bool ActionDispatch::playOnWorker(Square target) {
  const PawnManager* there = gm.workerAt(target);
  if (!there) return false;
  const PawnManager* worker = gm.activeWorker();
  const int owner = gm.WhoIsThisPawnOwner(target), pawnid = there->pawnid;
  const Action* forced = gm.legal().first([&](const Action& a) { return a.is(ActionKind::Force) && a.from == target; });
  switch (gm.active().GodName) {
    case God::Siren:
      if (!forced || there->Status == Step::Lured) return false;
      gm.perform(command::LurePawn{owner, pawnid, forced->to - target});
      return true;
    case God::Odysseus:
      if (!forced) return false;
      gm.perform(command::HeroOdysseusSelectCorneredPlayer{gm.activeplayer, gm.activepawn, target});
      return true;
    case God::Charon: {  // over his own head
      const Square here = worker->square();
      return !gm.GodCharonJumped && tellAndShow("Ferry", gm.legal().first([&](const Action& a) {
        return a.is(ActionKind::Force) && a.from == target && a.to - here == here - target;
      }));
    }
    case God::Nemesis:
      if (worker->Status != Step::Swap || !worker->NemesisPawnSelected ||
          !gm.checks().CheckIfSwapValid(gm.activeplayer, target))
        return false;
      swapWith(target);
      return true;
    case God::Adonis:
      if (!gm.legal().has(ActionKind::Select, target)) return false;
      gm.perform(command::Adonis{owner, pawnid, target});
      return true;
    default:
      return false;
  }
}

bool ActionDispatch::playMove(Square target) {
  const PawnManager& worker = *gm.activeWorker();
  const Square delta = target - worker.square();
  if (worker.Status == Step::LureSelected ||
      !gm.checks().CheckIfMovementValid(gm.activeplayer, gm.activepawn, worker.square(), delta))
    return false;
  const bool artemis = gm.active().GodName == God::Artemis;
  if (artemis && gm.GodArtemisNumberofMovement == 1 && tellAndShow("Move", artemisTo(target))) return true;
  if (!artemis && !entersPath(target)) return tellAndShow("Move", stepTo(target));
  walk(target);
  return true;
}

// The steps of these are collected until the player ends the move.
bool ActionDispatch::entersPath(Square target) const {
  const auto player = std::size_t(gm.activeplayer);
  switch (gm.active().GodName) {
    case God::Triton:
      return true;
    case God::Atalanta:
      return gm.HeroAtalantaWantsToMoveFast[player] && !gm.HeroAtalantaMovedFast[player];
    case God::Hermes:
      return gm.GodHermesUsingPower && gm.Buildings[target] == gm.Buildings[gm.activeWorker()->square()];
    default:
      return false;
  }
}

// Scylla and Proteus take the worker along that was chosen before.
const Action* ActionDispatch::stepTo(Square target) const {
  const God god = gm.active().GodName;
  const PawnManager* taken = nullptr;
  if (god == God::Scylla) taken = gm.worker(gm.GodScyllaPlayerId, gm.GodScyllaPawnId);
  if (god == God::Proteus) taken = gm.worker(gm.GodProteusPlayerId, gm.GodProteusPawnId);
  const bool chooses = god == God::Scylla || god == God::Proteus;
  const Square here = gm.activeWorker()->square(), along = taken ? taken->square() : kNoSquare;
  return gm.legal().first([&](const Action& a) {
    const bool steps = a.is(ActionKind::Step) || a.is(ActionKind::Push) || a.is(ActionKind::Exchange);
    return steps && a.from == here && a.to == target && (!chooses || a.otherFrom == along);
  });
}

// Her second step: the engine hears of both. It lists one way to each square; none if she goes there by another one.
const Action* ActionDispatch::artemisTo(Square target) const {
  const std::string& path = gm.GodArtemisMovePath;
  for (const std::vector<Hop>& hops : gm.checks().continuations(path).terminalMoves)
    if (!hops.empty() && hops.front().to == target) return gm.legal().find(path + writeHops(hops));
  return nullptr;
}

// --- Builds

bool ActionDispatch::playBuild(Square target) {
  PawnManager& builder = *gm.activeWorker();
  const Action* build = buildOf(builder, target);
  if (!build) return false;
  gm.choose(builder);
  // Hephaestus may put a second block onto his first.
  const bool first = gm.active().GodName == God::Hephaestus && gm.GodHephaestusNumberofBuild == 0;
  if (!first || !gm.legal().has(ActionKind::DoubleBlock, target))
    return tellAndShow(buildsDome() ? "Dome" : "Build", build);
  buildOn(target);
  return true;
}

const Action* ActionDispatch::buildOf(const PawnManager& builder, Square target) const {
  const Square here = builder.square();
  if (!gm.checks().CheckIfBuildValid(gm.activeplayer, builder.pawnid, here, target - here)) return nullptr;
  const auto find = [&](ActionKind kind) {
    return gm.legal().first(
        [&](const Action& a) { return a.is(kind) && a.to == target && (!a.builder.set() || a.builder == here); });
  };
  const God god = gm.active().GodName;
  if (god == God::Hephaestus && gm.GodHephaestusNumberofBuild == 1) return find(ActionKind::DoubleBlock);
  const bool wantsDome = gm.GodSeleneBuildDome || (god == God::Atlas && gm.AtlasWantsDome());
  const Action* block = wantsDome ? nullptr : find(ActionKind::Block);
  return block ? block : find(ActionKind::Dome);
}

bool ActionDispatch::buildsDome() const {
  const auto player = std::size_t(gm.activeplayer);
  return gm.GodSeleneBuildDome || gm.AsteriaBuildDome || gm.HeroHeraclesBuildDomeNow[player] ||
         (gm.HeroPolyphemusBuildDome[player] && !gm.HeroPolyphemusBuildDomeOver[player]);
}

// --- On the board

void ActionDispatch::show(const Action& a) { gm.performTogether(commandsFor(a)); }

std::vector<Command> ActionDispatch::commandsFor(const Action& a) const {
  const int player = gm.activeplayer, pawn = gm.activepawn;
  const God god = gm.active().GodName;
  switch (a.kind) {
    case ActionKind::Step:
    case ActionKind::Push:
      return {moveTo(a.to)};
    case ActionKind::Path: {  // what came before its last step has been shown
      Square last;
      for (const Hop& hop : a.hops)
        if (!hop.forced) last = hop.to;
      return {moveTo(last)};
    }
    case ActionKind::Exchange:
      if (god != God::EuropaTalus) return {moveTo(a.to)};
      [[fallthrough]];
    case ActionKind::Talus:
      return {command::Talus{player, pawn, a.to}};
    case ActionKind::Force:
      return {force(a)};
    case ActionKind::Block:
    case ActionKind::Dome:
    case ActionKind::DoubleBlock:
      return {command::Build{player, pawn, offsetTo(a.to)}};
    case ActionKind::Remove:
      if (god == God::Medea) return removeTower(a.to);
      return {command::Destroy{player, pawn, offsetTo(a.to)}};
    case ActionKind::Kill:
      return {command::Eliminate{player, pawn, a.to}};
    case ActionKind::Token:
      return {command::Whirpool{player, pawn, offsetTo(a.to)}};
    case ActionKind::Select:
      return {command::Adonis{gm.WhoIsThisPawnOwner(a.to), gm.WhoIsThisPawnId(a.to), a.to}};
    case ActionKind::Wind:
      return {command::Wind{player, pawn, a.direction}};
    case ActionKind::Place:
      return {placeWorker(a.to)};
    default:
      return {};
  }
}

void ActionDispatch::walk(Square target) {
  std::string path = gm.GodHermesMovePath;
  if (gm.active().GodName != God::Artemis) {
    if (path.empty()) path = cellOf(gm.activeWorker()->square());
    path += "->" + cellOf(target);
  }
  gm.perform(command::Move{gm.activeplayer, gm.activepawn, offsetTo(target), path});
}

void ActionDispatch::buildOn(Square target) {
  gm.perform(command::Build{gm.activeplayer, gm.activepawn, offsetTo(target)});
}

void ActionDispatch::swapWith(Square target) { gm.perform(command::Swap{gm.activeplayer, gm.activepawn, target}); }

Command ActionDispatch::moveTo(Square target) const {
  return command::Move{gm.activeplayer, gm.activepawn, offsetTo(target), gm.GodHermesMovePath};
}

Command ActionDispatch::force(const Action& a) const {
  const int owner = gm.WhoIsThisPawnOwner(a.from), pawnid = gm.WhoIsThisPawnId(a.from);
  switch (gm.active().GodName) {
    case God::Charon:
      return command::Ferry{gm.activeplayer, gm.activepawn, offsetTo(a.from)};
    case God::Siren:
      return command::LurePawn{owner, pawnid, a.to - a.from};
    default:
      return command::Corner{owner, pawnid, a.to};
  }
}

// Block by block, one after the other.
std::vector<Command> ActionDispatch::removeTower(Square target) const {
  std::vector<Command> blocks;
  for (int left = gm.Buildings[target]; left > 0; --left)
    blocks.push_back(command::RemoveBlock{gm.activeplayer, gm.activepawn, offsetTo(target), left == 1});
  return blocks;
}

Command ActionDispatch::placeWorker(Square target) const {
  if (gm.GaeaPlayerToPlacePawn.empty()) return command::PlaceNewPawn{gm.activeplayer, gm.activepawn, target, true};
  const int gaea = gm.GaeaPlayerToPlacePawn.front();
  return command::PlaceNewPawn{gaea, int(gm.m_Players[std::size_t(gaea)].m_Pawns.size()), target, false};
}

// Urania steps across the edge: she goes on from there, and not back over the board.
Square ActionDispatch::offsetTo(Square target) const {
  Square offset = target - gm.activeWorker()->square();
  if (gm.active().GodName != God::Urania) return offset;
  for (int* d : {&offset.x, &offset.z})
    if (std::abs(*d) > 1) *d += *d > 0 ? -5 : 5;
  return offset;
}
