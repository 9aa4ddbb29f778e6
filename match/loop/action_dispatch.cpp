#include "match/loop/action_dispatch.h"

#include <string>

#include "match/game_manager.h"
#include "match/sequences/action_sequences.h"
#include "match/turn/power_buttons.h"

void ActionDispatch::step() {
  const PawnManager* worker = gm.activeWorker();
  if (worker && worker->Status == Step::Collision && gm.input.set())  // online both devices find out at once
    return gm.start(gm.sequences().collision(gm.activeplayer, gm.activepawn));
  const Square tapped = gm.tappedSquare();
  gm.tap(kNoSquare);  // a tap counts in its frame or not at all
  if (tapped.set() && !gm.CoroutineRunning() && !gm.CountDownStarted && !gm.isWinner()) play(tapped);
}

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

// Online the other device hears of it now, and both show it when the command comes back.
bool ActionDispatch::tellAndShow(std::string_view label, const Action* meant) {
  if (!meant) return false;
  const Action action = *meant;  // the list changes now
  if (gm.Multiplayer) {
    gm.applyAction(action.text);
    gm.online().send(Cmd::CallAi, {action.text, "Human - " + std::string(label) + "=" + action.text,
                                   gm.OriginalLocalPlayerId, false, true});
  } else {
    gm.recordHumanStep(label, action.text);
  }
  show(action);
  return true;
}

// Whoever comes upon a hidden worker has ended his turn; his next tap shows it.
bool ActionDispatch::runsIntoHecate(Square target) {
  PawnManager& worker = *gm.activeWorker();
  if (gm.active().GodName == God::Hecate || gm.WhoIsThere(target) != God::Hecate) return false;
  const Square here = worker.square(), delta = target - here;
  const bool possible = worker.Status == Step::Build
                            ? gm.checks().CheckIfBuildValid(gm.activeplayer, worker.pawnid, here, delta)
                            : gm.checks().CheckIfMovementValid(gm.activeplayer, worker.pawnid, here, delta);
  if (!possible) return false;
  if (gm.Multiplayer) {
    gm.CMDStarted = true;
    gm.online().send(Cmd::Collision, {gm.activeplayer, worker.pawnid, target.x, target.z, delta.x, delta.z});
  } else {
    worker.Status = Step::Collision;
    gm.Hecatex = target.x, gm.Hecatez = target.z;
  }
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
      start(Cmd::LurePawn, gm.sequences().lurepawn(owner, pawnid, forced->to - target), owner, pawnid,
            forced->to - target);
      return true;
    case God::Odysseus:
      if (!forced) return false;
      gm.powers().HeroOdysseusSelectCorneredPlayer(gm.activeplayer, gm.activepawn, target.x, target.z, false);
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
      start(Cmd::Adonis, gm.sequences().adonis(owner, pawnid), owner, pawnid, target);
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
  if (artemis && gm.GodArtemisNumberofMovement == 1) return tellAndShow("Move", artemisTo(target));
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
    const bool steps = a.moves() || a.is(ActionKind::Exchange);
    return steps && a.from == here && a.to == target && (!chooses || a.otherFrom == along);
  });
}

// Her second step: the engine hears of both. It lists one way to each square, perhaps over another one.
const Action* ActionDispatch::artemisTo(Square target) const {
  const std::string& path = gm.GodArtemisMovePath;
  for (const std::vector<Hop>& hops : gm.checks().continuations(path).terminalMoves) {
    if (hops.empty() || hops.front().to != target) continue;
    if (const Action* entered = gm.legal().find(path + writeHops(hops))) return entered;
    return gm.legal().first(
        [&](const Action& a) { return a.moves() && a.from == squareOf(path) && a.end == hops.back().to; });
  }
  return nullptr;
}

// --- Builds

bool ActionDispatch::playBuild(Square target) {
  const PawnManager* builder = builderFor(target);
  if (!builder) return false;
  gm.activepawn = builder->pawnid;
  // Hephaestus may put a second block onto his first.
  const bool first = gm.active().GodName == God::Hephaestus && gm.GodHephaestusNumberofBuild == 0;
  if (!first || !gm.legal().has(ActionKind::DoubleBlock, target))
    return tellAndShow(buildsDome() ? "Dome" : "Build", buildOf(*builder, target));
  buildOn(target);
  return true;
}

// Hermes and the Siren may build with either worker.
PawnManager* ActionDispatch::builderFor(Square target) const {
  PawnManager* selected = gm.activeWorker();
  if (buildOf(*selected, target)) return selected;
  const God god = gm.active().GodName;
  PawnManager* second = gm.otherWorker(gm.activeplayer, gm.activepawn);
  const bool either = god == God::Hermes || god == God::Siren;
  return either && second && buildOf(*second, target) ? second : nullptr;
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

// A dome that only a power allows.
bool ActionDispatch::buildsDome() const {
  const auto player = std::size_t(gm.activeplayer);
  return gm.GodSeleneBuildDome || gm.AsteriaBuildDome || gm.HeroHeraclesBuildDomeNow[player] ||
         (gm.HeroPolyphemusBuildDome[player] && !gm.HeroPolyphemusBuildDomeOver[player]);
}

// --- On the board

void ActionDispatch::show(const Action& a) {
  ActionSequences& sequences = gm.sequences();
  const int player = gm.activeplayer, pawn = gm.activepawn;
  const God god = gm.active().GodName;
  switch (a.kind) {
    case ActionKind::Step:
    case ActionKind::Push:
      return moveTo(a.to);
    case ActionKind::Path: {  // what came before its last step has been shown
      Square last;
      for (const Hop& hop : a.hops)
        if (!hop.forced) last = hop.to;
      return moveTo(last);
    }
    case ActionKind::Exchange:
      if (god != God::EuropaTalus) return moveTo(a.to);
      [[fallthrough]];
    case ActionKind::Talus:
      return start(Cmd::Talus, sequences.talus(player, pawn, a.to), player, pawn, a.to);
    case ActionKind::Force:
      return force(a);
    case ActionKind::Block:
    case ActionKind::Dome:
    case ActionKind::DoubleBlock:
      return buildOn(a.to);
    case ActionKind::Remove:
      if (god == God::Medea) return removeTower(a.to);
      return start(Cmd::Destroy, sequences.destroy(player, pawn, offsetTo(a.to)), player, pawn, offsetTo(a.to));
    case ActionKind::Kill:
      return start(Cmd::Eliminate, sequences.eliminate(player, pawn, a.to), player, pawn, a.to, {true});
    case ActionKind::Token:
      if (!gm.Multiplayer) --gm.GodCharybdisWhirpools[std::size_t(player)];
      return start(Cmd::Whirpool, sequences.whirpool(player, pawn, offsetTo(a.to)), player, pawn, offsetTo(a.to));
    case ActionKind::Select: {
      const int owner = gm.WhoIsThisPawnOwner(a.to), chosen = gm.WhoIsThisPawnId(a.to);
      return start(Cmd::Adonis, sequences.adonis(owner, chosen), owner, chosen, a.to);
    }
    case ActionKind::Wind:
      return start(Cmd::Wind, sequences.wind(player, pawn, a.direction), player, pawn, a.direction);
    case ActionKind::Place:
      return placeWorker(a.to);
    default:
      return;
  }
}

void ActionDispatch::walk(Square target) {
  if (gm.active().GodName != God::Artemis) {
    if (gm.GodHermesMovePath.empty()) gm.GodHermesMovePath = cellOf(gm.activeWorker()->square());
    gm.GodHermesMovePath += "->" + cellOf(target);
  }
  moveTo(target);
}

void ActionDispatch::moveTo(Square target) {
  const Square offset = offsetTo(target);
  start(Cmd::Move, gm.sequences().move(gm.activeplayer, gm.activepawn, offset), gm.activeplayer, gm.activepawn, offset,
        {gm.GodHermesMovePath});
}

void ActionDispatch::buildOn(Square target) {
  const Square offset = offsetTo(target);
  start(Cmd::Build, gm.sequences().build(gm.activeplayer, gm.activepawn, offset), gm.activeplayer, gm.activepawn,
        offset);
}

void ActionDispatch::swapWith(Square target) {
  start(Cmd::Swap, gm.sequences().swap(gm.activeplayer, gm.activepawn, target), gm.activeplayer, gm.activepawn, target);
}

void ActionDispatch::force(const Action& a) {
  const int owner = gm.WhoIsThisPawnOwner(a.from), pawnid = gm.WhoIsThisPawnId(a.from);
  switch (gm.active().GodName) {
    case God::Charon: {
      const Square offset = offsetTo(a.from);
      return start(Cmd::Ferry, gm.sequences().ferry(gm.activeplayer, gm.activepawn, offset), gm.activeplayer,
                   gm.activepawn, offset);
    }
    case God::Siren:
      return start(Cmd::LurePawn, gm.sequences().lurepawn(owner, pawnid, a.to - a.from), owner, pawnid, a.to - a.from);
    default:
      return start(Cmd::Corner, gm.sequences().corner(owner, pawnid, a.to), owner, pawnid, a.to);
  }
}

// Block by block, one after the other.
void ActionDispatch::removeTower(Square target) {
  const Square offset = offsetTo(target);
  for (int left = gm.Buildings[target]; left > 0; --left)
    start(Cmd::RemoveBlock, gm.sequences().removeblock(gm.activeplayer, gm.activepawn, offset, left == 1),
          gm.activeplayer, gm.activepawn, offset, {left == 1});
}

void ActionDispatch::placeWorker(Square target) {
  const bool gaea = !gm.GaeaPlayerToPlacePawn.empty();
  const int player = gaea ? gm.GaeaPlayerToPlacePawn.front() : gm.activeplayer;
  const int pawn = gaea ? int(gm.m_Players[std::size_t(player)].m_Pawns.size()) : gm.activepawn;
  if (!gaea) gm.hideButton("HeroJasonPlacePawn");
  start(Cmd::PlaceNewPawn, gm.sequences().placenewpawn(player, target, !gaea), player, pawn, target, {!gaea});
}

void ActionDispatch::start(Cmd command, runtime::Sequence sequence, int playerid, int pawnid, Square square,
                           std::vector<CmdValue> more) {
  if (!gm.Multiplayer) return gm.start(std::move(sequence));
  std::vector<CmdValue> arguments{playerid, pawnid, square.x, square.z};
  arguments.insert(arguments.end(), more.begin(), more.end());
  gm.CMDStarted = true;
  gm.online().send(command, std::move(arguments));
}

// Urania steps across the edge: she goes on from there, and not back over the board.
Square ActionDispatch::offsetTo(Square target) const {
  Square offset = target - gm.activeWorker()->square();
  if (gm.active().GodName != God::Urania) return offset;
  for (int* d : {&offset.x, &offset.z})
    if (std::abs(*d) > 1) *d += *d > 0 ? -5 : 5;
  return offset;
}
