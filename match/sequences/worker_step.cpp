#include "match/sequences/worker_step.h"

namespace {

// The step within a longer action, with the forced hops that follow from it. Empty when it isn't there.
std::vector<Hop> stepWithin(Square from, const std::vector<Hop>& hops, Square start, Square target) {
  for (std::size_t i = 0; i < hops.size(); from = hops[i++].to) {
    if (from != start || hops[i] != Hop{target, false}) continue;
    std::vector<Hop> found{hops[i]};
    while (++i < hops.size() && hops[i].forced) found.push_back(hops[i]);
    return found;
  }
  return {};
}

std::vector<Hop> nextStep(const RuleChecks::Continuations& next, Square start, Square target) {
  for (const auto* moves : {&next.internalMoves, &next.terminalMoves})
    for (const std::vector<Hop>& hops : *moves)
      if (std::vector<Hop> found = stepWithin(start, hops, start, target); !found.empty()) return found;
  return {};
}

}  // namespace

WorkerStep::WorkerStep(GameManager& match, int player, int pawn, Square by)
    : gm(match),
      playerid(player),
      pawnid(pawn),
      worker(match.worker(player, pawn)),
      god(match.m_Players[std::size_t(player)].GodName),
      start(worker->square()),
      offset(by),
      target(wrapped(start + by)),
      hops(readHops()) {
  readOthers();
  initialfloor = gm.Buildings[start];
  targetfloor = gm.Buildings[target];
  finalfloor = gm.Buildings[end()];
  startPoint = worker->object().localPosition();
  targetPoint = gm.pointOn(target);
}

std::vector<Hop> WorkerStep::readHops() const {
  const RuleChecks& checks = gm.checks();
  std::vector<Hop> found;
  if (!gm.GodHermesMovePath.empty())  // the path ends with this step
    found = nextStep(checks.continuations(beforeLastStep(gm.GodHermesMovePath)), start, target);
  if (found.empty()) {
    const Action told = parseAction(gm.lastAction());
    found = stepWithin(told.from, told.hops, start, target);
  }
  if (found.empty() && god == God::Artemis)
    found = nextStep(checks.continuations(gm.GodArtemisMovePath), start, target);
  if (found.empty()) found = {{target, false}};
  return found;
}

void WorkerStep::readOthers() {
  const Action told = parseAction(gm.lastAction());
  if (told.from == start && told.to == target) {
    if (told.is(ActionKind::Exchange)) secondFrom = target, secondTo = start;
    if (told.is(ActionKind::Push)) secondFrom = told.otherFrom, secondTo = told.otherTo;
    if (secondFrom.set()) second = gm.workerAt(secondFrom);
  }
  if (god == God::Bia) {
    const Square behind = target + offset;
    const int owner = gm.WhoIsThisPawnOwner(behind);
    if (owner != -1 && owner != playerid && gm.ownerInEngine(behind) != owner) victim = gm.workerAt(behind);
  }
}

void WorkerStep::take() {
  worker->setSquare(end());
  if (second) second->setSquare(secondTo);
}
