#include "ribbon_check.h"

#include <algorithm>

#include "match/loop/ribbon.h"

namespace {

// The marks, read with the engine's list.
struct Seen {
  const GameManager& gm;
  const std::vector<Square>& marked;
  const PawnManager* worker = gm.activeWorker();

  template <class Test>
  bool takes(Test test) const {
    return gm.legal().first(
        [&](const Action& a) { return std::ranges::find(marked, a.to) != marked.end() && test(a); });
  }
  bool his(const Action& a) const { return !a.builder.set() || (worker && a.builder == worker->square()); }
  bool blocks() const {
    return takes([&](const Action& a) {
      return (a.is(ActionKind::Block) || a.is(ActionKind::DoubleBlock)) && his(a) && !wantsDome();
    });
  }
  bool wantsDome() const { return gm.GodSeleneBuildDome || (gm.active().GodName == God::Atlas && gm.AtlasWantsDome()); }
  // A square that takes either gets a block, unless its player has asked for a dome.
  bool domes() const {
    return takes([&](const Action& a) {
      const bool either = gm.legal().first(
          [&](const Action& b) { return b.is(ActionKind::Block) && b.to == a.to && b.builder == a.builder; });
      return a.is(ActionKind::Dome) && his(a) && (!either || wantsDome());
    });
  }
  bool steps() const {
    return worker && std::ranges::any_of(marked, [&](Square s) {
             return gm.checks().CheckIfMovementValid(gm.activeplayer, worker->pawnid, worker->square(),
                                                     s - worker->square());
           });
  }
  bool otherMoves() const {
    if (worker && worker->Status == Step::FastMove) return steps();  // he is the other one
    return worker && gm.legal().first([&](const Action& a) { return a.moves() && a.from != worker->square(); });
  }
  bool otherBuilds() const {
    return worker && gm.legal().first([&](const Action& a) { return a.builds() && !his(a); });
  }
  bool builds() const { return blocks() || domes(); }
};

// What the line says, and what has to be marked then.
struct Claim {
  const char* words;
  bool (Seen::*holds)() const;
};
constexpr Claim kClaims[] = {
    {"BUILD A BLOCK", &Seen::blocks},
    {"BUILD A DOME", &Seen::domes},
    {"OR A DOME", &Seen::domes},
    {"BUILD AGAIN", &Seen::builds},
    {"BUILD, ", &Seen::builds},
    {"BUILD WITH", &Seen::builds},
    {"MOVE THE OTHER", &Seen::otherMoves},
    {"WITH EITHER WORKER", &Seen::otherBuilds},
    {"MOVE, ", &Seen::steps},
    {"MOVE AGAIN", &Seen::steps},
    {"MOVE THIS ONE", &Seen::steps},
    {"MOVE AS", &Seen::steps},
};

}  // namespace

std::string untrueWords(const GameManager& gm, const std::vector<Square>& marked) {
  if (gm.activeplayer == -1 || gm.GameEnd || !gm.MayActHere()) return "";
  const std::string line = RibbonWords(gm);
  for (const char* other : {"SELECT", "USE YOUR POWER"})  // of no square
    if (line.find(other) != line.npos) return "";
  const Seen seen{gm, marked};
  if (line == "MOVE" && !seen.steps()) return "\"MOVE\", and nowhere to go";
  for (const Claim& claim : kClaims)
    if (line.find(claim.words) != line.npos && !(seen.*claim.holds)()) return "\"" + line + "\" isn't so";
  return "";
}
