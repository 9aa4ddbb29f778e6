// Random matches: whatever the engine allows can be played by taps and buttons, and then the board is the engine's.
#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <tuple>

#include "engine/api/java_api_impl.h"
#include "match/services/power_button.h"
#include "match/table/indicators.h"
#include "match/turn/move_flow.h"
#include "match/turn/turn_change.h"
#include "presentation/power_card.h"
#include "tap_player.h"
#include "tests/offered_gods.h"
#include "tests/sanitized.h"

namespace {

// Somebody who thinks: he chooses workers, looks what a power could do, opens the card, taps where nothing is marked.
class Looks {
 public:
  Looks(MatchTable& table, std::mt19937& chance) : match(table), chance_(chance) {}

  // Empty when nothing comes of it. Between marks a tap may go through somebody to what is marked behind him.
  std::string lookAround() {
    std::string seen;
    for (int looks = int(chance_() % 4); looks > 0; --looks) {
      const bool marked = gm.activeplayer != -1 && gm.activepawn != -1;
      const std::uint64_t before = gm.changes();
      const auto begun = halfAction();
      seen += look();
      match.frames(6);  // the board shakes its head
      do match.frames();
      while (gm.stepUnderWay());
      const bool walksOn = !gm.GodHermesMovePath.empty();  // the engine has forgotten the walk
      if (gm.changes() != before && !walksOn) return marked ? "" : seen + "played " + gm.lastAction();
      if (halfAction() != begun) {
        gm.ResetGame();
        match.rest();
        return "";
      }
    }
    return "";
  }

 private:
  // What the engine hasn't heard of yet: control of somebody, a path, the first of two blocks, half a swap.
  std::tuple<int, int, int, std::string, std::string> halfAction() const {
    return {gm.activeplayer, gm.GodArtemisNumberofMovement, gm.GodHephaestusNumberofBuild, gm.GodNemesisFrom,
            gm.GodHermesMovePath};
  }

  std::string look() {
    if (chance_() % 6 == 0) return readCard();
    std::vector<Square> places;
    eachSquare([&](Square s) {
      if (isLookedAt(s) && match.visiblePoint(s)) places.push_back(s);
    });
    if (places.empty()) return "";
    const Square s = places[chance_() % places.size()];
    match.tap(s);
    return "(" + cellOf(s) + ")";
  }

  bool isLookedAt(Square s) const {
    if (gm.activeplayer == -1) return false;
    const PawnManager* there = gm.workerAt(s);
    if (there && gm.moves().handsOnTo(*there)) return false;  // Hermes's other worker: the first one has walked enough
    if (!gm.indicators().markedSince(s)) return there || chance_() % 8 == 0;
    // These first say who is meant, and then what for.
    const God god = gm.active().GodName;
    const bool steps = gm.activeWorker() && gm.activeWorker()->Status == Step::Move;
    return there && steps && (god == God::Odysseus || god == God::Proteus || god == God::Scylla);
  }

  std::string readCard() {
    match.app.findHidden("PowerCard")->get<PowerCard>()->open(int(chance_() % 2));
    match.frames(12);
    match.app.find("PowerCard")->get<PowerCard>()->close();
    match.frames(12);
    return "(card)";
  }

  MatchTable& match;
  GameManager& gm = *match.gm;
  std::mt19937& chance_;
};

std::string lookAround(MatchTable& match, std::mt19937& chance) { return Looks(match, chance).lookAround(); }

// --- Who is invited to begin a turn

bool canFinishAfter(const api::JavaApiImpl& engine, const Action& a) {
  const auto trial = engine.clone();
  const int player = LegalActions(engine).mover;
  trial->applyMove(a.text);
  const LegalActions after(*trial);
  if (after.winner != -1 || after.mover != player) return after.winner != Match::other(player);
  return !after.onlyResign() && !trial->mustLoseThisTurn();
}

// An arrow stands over those, and those only, who can begin a turn that can be finished; the same with BUILD FIRST, and
// with the hands over whom Charon could carry.
std::string misleads(MatchTable& match, std::mt19937&) {
  const GameManager& gm = *match.gm;
  if (gm.activeplayer == -1 || gm.activepawn != -1 || !gm.OrvuUndoDone || gm.ICanOnlyResign) return "";
  const auto leadsOn = [&](auto test) {
    return gm.legal().first([&](const Action& a) { return test(a) && canFinishAfter(gm.api(), a); }) != nullptr;
  };
  const bool nobodyWalks = !gm.legal().first([](const Action& a) { return a.moves(); });
  std::vector<Square> invited;
  for (const PawnManager* w : gm.active().m_Pawns) {
    const Square at = w->square();
    const bool can =
        leadsOn([&](const Action& a) { return a.doer() == at || (nobodyWalks && a.is(ActionKind::Pass)); });
    if (gm.turn().mayBeChosen(*w) != can) return cellOf(at) + (can ? " isn't invited" : " is invited in vain");
    if (can) invited.push_back(at);
  }
  for (const Square at : invited) {
    match.tap(at);
    match.frames(20);  // he hops
    const bool mayBuild = leadsOn([&](const Action& a) { return a.builds() && a.doer() == at; });
    if (match.offers(rowOf(PowerButton::BuildBefore).name) != mayBuild) return cellOf(at) + ": BUILD FIRST";
    for (const PawnManager* other : gm.opponent().m_Pawns) {
      const Square s = other->square();
      const auto carries = [&](const Action& a) { return a.is(ActionKind::Force) && a.from == s && a.doer() == at; };
      if (gm.indicators().markedSince(s).has_value() != leadsOn(carries)) return cellOf(at) + ": carrying " + cellOf(s);
    }
  }
  return "";
}

// What the match has no step for it passes, and the turn ends. Nobody would notice that a power is missing: empty, or
// what could have been done instead of the pass after so many actions.
std::string passedOver(const GameManager& gm, std::size_t actions, int player) {
  const std::vector<std::string>& history = gm.api().getHistory();
  if (history.size() <= actions || history[actions] != "Pass") return "";
  const auto before = gm.api().clone();
  for (std::size_t i = history.size(); i > actions; --i) before->undo();
  const LegalActions left(*before);
  return left.mover != player || left.onlyPass() ? "" : "has no step for " + left.description;
}

// Plays one match to its end. Empty when all went well. Chance would run into the same dead end for ever: who has taken
// one turn back gives up at the second.
using Between = std::string (*)(MatchTable&, std::mt19937&);  // empty when all is well
std::string playRandomly(Chair first, Chair second, unsigned seed, Between between = nullptr) {
  MatchTable match(first, second, int(seed));
  match.hurryComputers();
  GameManager& gm = *match.gm;
  TapPlayer player(match);
  std::mt19937 chance(seed);
  std::string played;
  int deadEnds = 0, mover = -1;
  std::size_t done = 0;
  for (int actions = 0; actions < 1000; ++actions) {
    if (!match.rest()) return played + "never comes to rest";
    if (const std::string power = passedOver(gm, done, mover); !power.empty()) return played + power;
    if (gm.GameEnd) return "";
    if (const std::string difference = gm.differenceFromEngine(); !difference.empty()) return played + difference;
    const LegalActions& legal = gm.legal();
    if (legal.onlyResign()) {  // a dead end: the popup offers to take the turn back
      if (gm.PopupMessage.empty()) return played + "nobody is told of the dead end";
      if (++deadEnds > 1)
        gm.perform(command::Resign{});
      else
        gm.ResetGame();
      continue;
    }
    const auto canPlay = [&](const Action& a) { return !a.is(ActionKind::Resign) && player.canPlay(a); };
    if (!legal.first(canPlay)) {
      if (!match.press("Resign")) return played + "nothing can be played: " + legal.description;
      continue;
    }
    const Action a = *(legal.begin() + chance() % legal.size());
    if (!canPlay(a)) continue;
    const std::uint64_t position = gm.changes();
    if (const std::string trouble = between ? between(match, chance) : ""; !trouble.empty()) return played + trouble;
    if (gm.changes() != position) continue;
    const auto before = std::size_t(legal.histCount);
    done = before + 1, mover = legal.mover;
    try {
      played += a.text + " ";
      player.play(a);
    } catch (const std::exception& e) {
      return played + ": " + e.what();
    }
    const std::vector<std::string>& history = gm.api().getHistory();
    if (history.size() <= before || history[before] != a.text)
      return played + "wasn't played, but " + gm.lastAction() + ": " + gm.legal().description;
  }
  return played + "never ends: " + gm.legal().description;
}

TEST(PlainMatch, ByTaps) {
  for (unsigned seed = 1; seed <= 20; ++seed) EXPECT_EQ(playRandomly({}, {}, seed), "") << seed;
}

// These can begin with what makes every step impossible.
TEST(Turns, BeginWithNobodyInVain) {
  const unsigned matches = getenv("N") ? unsigned(atoi(getenv("N"))) : 2;
  for (const God god : {God::Hermes, God::Prometheus, God::Charon})
    for (const God opponent : {God::Hypnus, God::Persephone, God::Hippolyta, God::Mortal})
      for (unsigned seed = 1; seed <= matches; ++seed)
        EXPECT_EQ(playRandomly({god}, {opponent}, seed, misleads), "")
            << namesOf(god).card << " against " << namesOf(opponent).card << ", " << seed;
}

// Some gods' powers begin with a choice, or hang on who is asked.
TEST(LooksBetweenTheTaps, CostNothing) {
  struct Pair {
    God first, second;
    unsigned matches;
  };
  constexpr Pair kPairs[] = {{God::CastorPollux, God::Gaea, 8},
                             {God::Hermes, God::Hypnus, 4},
                             {God::Odysseus, God::Mortal, 16},
                             {God::Siren, God::Terpsichore, 6}};
  for (const auto& [first, second, matches] : kPairs)
    for (unsigned seed = 1; seed <= matches; ++seed)
      EXPECT_EQ(playRandomly({first}, {second}, seed, lookAround), "") << namesOf(first).card << ", " << seed;
}

// Computers choose for themselves. What they choose is shown on the board like a person's action.
std::string watchComputers(God first, God second, unsigned seed) {
  const std::size_t longest = getenv("LONG") ? 1000 : 40;
  MatchTable match({first, "CPU1"}, {second, "CPU2"}, int(seed));
  match.hurryComputers();
  GameManager& gm = *match.gm;
  const auto history = [&] {
    std::string played;
    for (const std::string& action : gm.api().history) played += action + " ";
    return played + "(" + gm.legal().description + ")";
  };
  std::size_t size = 0;
  int still = 0, turn = 0;
  while (!gm.GameEnd && size < longest) {
    match.frames();
    if (gm.isRealComputer(gm.mover())) match.letThink();
    still = std::exchange(size, gm.api().history.size()) == size ? still + 1 : 0;
    if (still > 2000) return history() + " stands still";
    if (gm.CoroutineRunning() || std::exchange(turn, gm.TurnNumber) == gm.TurnNumber || gm.GameEnd) continue;
    if (const std::string difference = gm.differenceFromEngine(); !difference.empty()) return history() + difference;
  }
  return "";
}

// Each god against others, in both seats. In parts, which can run side by side. Under the sanitizers every fourth match
// has to do.
constexpr int kParts = 8;
class RandomMatch : public testing::TestWithParam<int> {
 protected:
  void withGods(std::string (*play)(God, God, unsigned), unsigned matches) {
    runtime::App app({.assetsFolder = PROJECT_FOLDER "/assets"});  // has the list
    const std::vector<God> gods = offeredGods();
    std::mt19937 chance{unsigned(GetParam())};
    const char* only = getenv("GOD");
    ASSERT_TRUE(!only || std::ranges::count(gods, only, [](God g) { return namesOf(g).card; })) << "no god " << only;
    if (getenv("N")) matches = unsigned(atoi(getenv("N")));
    const bool all = !kSanitized || only || getenv("N");
    unsigned number = unsigned(GetParam());
    for (std::size_t i = std::size_t(GetParam()); i < gods.size(); i += kParts)
      for (unsigned seed = 1; seed <= matches; ++seed) {
        const God other = opponentFor(gods[i], chance);
        const God first = seed % 2 ? gods[i] : other, second = seed % 2 ? other : gods[i];
        if (only && namesOf(gods[i]).card != only) continue;
        if (++number % 4 != 0 && !all) continue;
        const std::string trouble = play(first, second, seed);
        if (trouble.empty()) continue;
        ADD_FAILURE();
        std::cout << "BAD " << namesOf(first).card << " - " << namesOf(second).card << ", seed " << seed << ": "
                  << (getenv("FULL") ? trouble : trouble.substr(trouble.size() > 250 ? trouble.size() - 250 : 0))
                  << "\n";
      }
  }
};
INSTANTIATE_TEST_SUITE_P(OfEveryGod, RandomMatch, testing::Range(0, kParts));

TEST_P(RandomMatch, ByTaps) {
  withGods([](God first, God second, unsigned seed) { return playRandomly({first}, {second}, seed); }, 4);
}
// Whoever has looked around can still do what he could before, without an undo.
TEST_P(RandomMatch, WithLooksBetweenTheTaps) {
  withGods([](God first, God second, unsigned seed) { return playRandomly({first}, {second}, seed, lookAround); }, 2);
}
TEST_P(RandomMatch, AgainstComputers) {
  withGods([](God first, God second, unsigned seed) { return playRandomly({first}, {second, "CPU1"}, seed); }, 1);
}
TEST_P(RandomMatch, ByComputers) { withGods(watchComputers, 2); }

}  // namespace
