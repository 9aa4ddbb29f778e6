// Does the match say what the engine says? For every god that can be chosen, over games played at random.
#include <gtest/gtest.h>

#include <map>
#include <random>
#include <set>

#include "fixture.h"
#include "tests/offered_gods.h"

namespace {

using Squares = std::set<std::string>;

template <class Test>
Squares squaresWhere(Test test) {
  Squares found;
  eachSquare([&](Square s) {
    if (test(s)) found.insert(cellOf(s));
  });
  return found;
}

class Comparison {
 public:
  explicit Comparison(MatchInApp& match) : match_(match), gm_(*match.gm), may_(gm_.checks()) {}

  void everything() {
    const God god = gm_.active().GodName;
    for (PawnManager* w : std::vector<PawnManager*>(gm_.active().m_Pawns.begin(), gm_.active().m_Pawns.end())) {
      if (god != God::Artemis && god != God::Triton && god != God::Hermes) moves(*w);
      builds(*w);
    }
    squares();
  }

  // Enters an action step by step, as a player does: each step must be allowed when its turn comes.
  void enterPath(const Action& path) {
    const God god = gm_.active().GodName;
    gm_.GodHermesUsingPower = true;
    gm_.HeroAtalantaWantsToMoveFast = {path.is(ActionKind::Path), path.is(ActionKind::Path)};
    if (god != God::Artemis && god != God::Triton && god != God::Hermes && !path.is(ActionKind::Path)) return;
    Square here = path.from;
    std::string entered = cellOf(here);
    for (std::size_t i = 0; i < path.hops.size(); ++i) {
      const Square to = path.hops[i].to;
      std::string forced;
      PawnManager& w = *gm_.workerAt(path.from);
      const Square home = w.square();
      EXPECT_TRUE(may_.CheckIfMovementValid(gm_.activeplayer, w.pawnid, here, to - here)) << path.text << " at " << i;
      entered += "->" + cellOf(to);
      here = to;
      while (i + 1 < path.hops.size() && path.hops[i + 1].forced) {
        here = path.hops[++i].to;
        entered += "=>" + cellOf(here);
      }
      if (god == God::Artemis) {
        ++gm_.GodArtemisNumberofMovement;
        gm_.GodArtemisInitialx = path.from.x, gm_.GodArtemisInitialz = path.from.z;
        gm_.GodArtemisMovePath = entered;
      } else {
        gm_.GodHermesMovePath = entered;
      }
      w.setSquare(home);
    }
    gm_.GodArtemisNumberofMovement = 0;
    gm_.GodHermesMovePath.clear();
    gm_.HeroAtalantaWantsToMoveFast = {};
  }

 private:
  void moves(PawnManager& w) {
    gm_.GodCastorPolluxBothMove = true;  // with one worker alone they may have to climb
    const Square here = w.square();
    Squares engine;
    for (const Action& a : gm_.legal())
      if (a.from == here && ((a.moves() && !a.is(ActionKind::Path)) ||
                             (a.is(ActionKind::Exchange) && gm_.active().GodName == God::Apollo)))
        engine.insert(cellOf(a.to));
    const auto allowed = [&] {
      return squaresWhere(
          [&](Square s) { return may_.CheckIfMovementValid(gm_.activeplayer, w.pawnid, here, s - here); });
    };
    Squares match = allowed();
    if (gm_.active().GodName == God::Scylla) {
      // With each worker that she may drag.
      for (const auto& dragged : gm_.opponent().m_Pawns) {
        gm_.GodScyllaPlayerId = Match::other(gm_.activeplayer);
        gm_.GodScyllaPawnId = dragged->pawnid;
        match.merge(allowed());
      }
      gm_.GodScyllaPlayerId = gm_.GodScyllaPawnId = -1;
    }
    EXPECT_EQ(match, engine) << where() << " moves of " << cellOf(here);
    const bool counted = may_.CheckifNumber(gm_.activeplayer, Step::Move, here) > 0;
    const bool may = !engine.empty() || runs(here);
    if (may || !helped()) {
      EXPECT_EQ(counted, may) << where();
    }
  }
  // Some powers count for both workers.
  bool helped() const {
    return gm_.legal().any(ActionKind::Force) || gm_.legal().any(ActionKind::Push) ||
           gm_.legal().first([](const Action& a) { return a.builder.set(); });
  }

  // Along a path that begins with no step of its own.
  bool runs(Square from) const {
    return gm_.legal().first([=](const Action& a) { return a.is(ActionKind::Path) && a.from == from; });
  }

  void builds(PawnManager& w) {
    const Square here = w.square();
    Squares engine;
    for (const Action& a : gm_.legal())
      if (a.builds() && (!a.builder.set() || a.builder == here) &&
          (a.is(ActionKind::Dome) || gm_.active().GodName != God::Selene))
        engine.insert(cellOf(a.to));
    gm_.GodSeleneBuildDome = gm_.HeroHeraclesBuildDomeNow[0] = gm_.HeroHeraclesBuildDomeNow[1] = true;
    if (gm_.active().GodName == God::Atlas)  // his button isn't in this scene: only what is no low dome
      std::erase_if(engine, [&](const std::string& cell) {
        return gm_.Buildings[squareOf(cell)] < 3 && !gm_.legal().has(ActionKind::Block, squareOf(cell));
      });
    const Squares match =
        squaresWhere([&](Square s) { return may_.CheckIfBuildValid(gm_.activeplayer, w.pawnid, here, s - here); });
    EXPECT_EQ(match, engine) << where() << " builds of " << cellOf(here);
  }

  void squares() {
    const auto engine = [&](auto test) {
      Squares found;
      for (const Action& a : gm_.legal())
        if (const Square s = test(a); s.set()) found.insert(cellOf(s));
      return found;
    };
    const auto ofKind = [&](ActionKind kind, Square Action::*where) {
      return engine([=](const Action& a) { return a.is(kind) ? a.*where : kNoSquare; });
    };
    EXPECT_EQ(squaresWhere([&](Square s) { return may_.CheckIfICanBeLuredSouth(s); }),
              ofKind(ActionKind::Force, &Action::from));
    EXPECT_EQ(squaresWhere([&](Square s) { return may_.CheckIfCanBePushedBack(s); }),
              ofKind(ActionKind::Push, &Action::otherFrom));
    EXPECT_EQ(squaresWhere([&](Square s) { return may_.CheckIfDestroyValid(s); }),
              ofKind(ActionKind::Remove, &Action::to));
    EXPECT_EQ(squaresWhere([&](Square s) { return may_.CheckIfJasonCanPlacePawn(s); }),
              ofKind(ActionKind::Place, &Action::to));

    if (gm_.active().GodName != God::Theseus || !gm_.legal().any(ActionKind::Kill)) return;
    Squares victims;
    for (const auto& w : gm_.active().m_Pawns)
      for (const Square delta : kAround)
        if (may_.CheckIfEliminateValid(gm_.activeplayer, w->square(), delta))
          victims.insert(cellOf(w->square() + delta));
    EXPECT_EQ(victims, ofKind(ActionKind::Kill, &Action::to)) << where();
  }

  std::string where() const {
    std::string history = gm_.legal().description + " after";
    for (const std::string& a : gm_.api().history) history += " " + a;
    return history;
  }

  MatchInApp& match_;
  PlainMatch& gm_;
  const RuleChecks& may_;
};

// Any legal action, but towers grow: most powers act on high ones.
Action choose(const Match& gm, std::mt19937& chance) {
  const LegalActions& legal = gm.legal();
  const Action* highest = nullptr;
  for (const Action& a : legal)
    if (a.builds() && (!highest || gm.Buildings[a.to] > gm.Buildings[highest->to])) highest = &a;
  return highest && chance() % 2 ? *highest : *(legal.begin() + std::ptrdiff_t(chance() % legal.size()));
}

constexpr std::string_view kPhases[] = {awaits::kMove,         awaits::kBuild,        awaits::kBuildOrMoveAnother,
                                        awaits::kGaeaWorker,   awaits::kDionysusMove, awaits::kPrometheusBuild,
                                        awaits::kAsteriaDome,  awaits::kHeraclesDome, awaits::kPoseidonBuild,
                                        awaits::kDemeterBuild, awaits::kAresRemoval,  awaits::kCharybdisToken};

TEST(RuleChecks, SayWhatTheEngineSaysForEveryGod) {
  MatchInApp match;
  std::mt19937 chance(7);
  const std::vector<God> gods = offeredGods();
  ASSERT_GE(gods.size(), 55u);
  std::map<God, int> positions;
  std::set<std::string_view> seen;
  for (const God god : gods) {
    for (int game = 0; game < 8; ++game) {
      const God opponent = opponentFor(god, chance);
      const bool first = game % 2 == 0;
      match.deal(first ? god : opponent, first ? opponent : god);
      SCOPED_TRACE(namesOf(match.gm->m_Players[0].GodName).card + " against " +
                   namesOf(match.gm->m_Players[1].GodName).card);
      Comparison compare(match);
      for (int i = 0; i < 60 && match.gm->legal().winner == -1; ++i) {
        const LegalActions& legal = match.gm->legal();
        const Action next = choose(*match.gm, chance);
        for (const std::string_view phase : kPhases)
          if (legal.awaiting(phase)) seen.insert(phase);
        if (match.gm->active().m_Pawns.size() > 0 && !legal.any(ActionKind::Place)) compare.everything();
        if (next.moves()) compare.enterPath(next);
        ++positions[match.gm->active().GodName];
        // Losing on purpose teaches nothing.
        if (next.is(ActionKind::Resign) && legal.size() > 1) continue;
        match.play(next.text);
        if (HasFailure()) return;
      }
    }
  }
  for (const std::string_view phase : kPhases) EXPECT_TRUE(seen.contains(phase)) << phase;
  for (const God god : gods) EXPECT_GT(positions[god], 20) << namesOf(god).card;
}

}  // namespace
