// The engine's door: playing and taking back, saving and restoring, half-entered paths, and how the computer players
// are set.
#include <gtest/gtest.h>

#include <algorithm>
#include <limits>

#include "engine/api/json_api_impl.h"
#include "engine/foundation/errors.h"
#include "engine/foundation/random.h"

namespace api {
namespace {

using Moves = std::vector<std::string>;

JavaApiImpl newGame(std::string_view power1 = {}, std::string_view power2 = {}, const Moves& moves = {}) {
  JavaApiImpl api;
  api.init(SearchType::MOBILE, SearchStrength::NOVICE, -1, -1, power1, power2);
  api.applyHistory(moves);
  return api;
}

// All that the match can see of a game.
std::string seen(const JavaApiImpl& api) {
  std::string text = api.getState().stateDescription + " " + std::to_string(api.currentState->Hash()) + "\n";
  for (const std::string& move : api.history) text += move + " ";
  text += "\n";
  for (const MoveDescriptor& move : api.getAvailableMoves()) text += move.move + " ";
  return text;
}

// Steps of the first player's own workers.
Moves ownPaths(const JavaApiImpl& api, const std::vector<MoveDescriptor>& legal) {
  Moves paths;
  if (api.currentState->mover != 1 || !kelvarion::phase(api.currentState->state).isMove()) return paths;
  for (const MoveDescriptor& move : legal) {
    if (move.move.find("->") == 2 && move.move.find_first_of("&,") == move.move.npos) paths.push_back(move.move);
  }
  return paths;
}

const Moves OPENING = {"b2", "a5", "d2", "e5", "b2->b1", "Tile-c2", "e5->e4", "Tile-e5", "b1->b2", "Tile-b1"};

TEST(Facade, TakesBackAndPutsForward) {
  JavaApiImpl api = newGame({}, {}, OPENING);
  const std::string played = seen(api);

  api.undo();
  EXPECT_EQ(seen(api), seen(newGame({}, {}, Moves(OPENING.begin(), OPENING.end() - 1))));
  api.redo();
  EXPECT_EQ(seen(api), played);
  api.redo();  // nothing left to put forward
  EXPECT_EQ(seen(api), played);
  EXPECT_EQ(api.applyMove("E4->D4").turnNumber, api.getState().turnNumber);  // any letter case, kept as given
  EXPECT_EQ(api.history.back(), "E4->D4");

  api.applyHistory({});
  api.undo();  // nothing to take back
  EXPECT_EQ(seen(api), seen(newGame()));
}

TEST(Facade, FindsBalancedPairs) {
  const auto pair = [](std::string_view filter, double least, double most) {
    return JavaApiImpl::getBalancedPowerCombination(filter, least, most, 0);
  };
  EXPECT_EQ(pair("Apollo|Artemis", 0, 0.1), (Moves{"Apollo", "Artemis", "Apollo"}));  // the last one has the edge
  EXPECT_EQ(pair("Apollo|Artemis", 0.2, 0.5), Moves{});
  EXPECT_EQ(pair("Jason|Limus", 0, 0.2), (Moves{"Limus", "Jason", "Jason"}));
}

TEST(Facade, PlaysAgainstItselfToTheEnd) {
  JavaApiImpl api;
  api.init(SearchType::DESKTOP, nullptr, -1, 6, "MAN", "MAN");
  while (api.getState().winner == 0) {
    const std::optional<std::string> best = api.getBestMove();
    ASSERT_TRUE(best);
    api.applyMove(*best);
  }
  EXPECT_GT(api.getState().winner, 0);
}

TEST(Facade, TakesBackToTheBeginningOfTheTurn) {
  struct Case {
    size_t played, left;
  };
  // The first take-back decides which turn is meant; each player's placement is a turn of its own.
  for (auto [played, left] : {Case{10, 8}, {9, 8}, {8, 6}, {7, 6}, {6, 4}, {4, 2}, {3, 2}, {2, 0}, {1, 0}, {0, 0}}) {
    JavaApiImpl api = newGame({}, {}, Moves(OPENING.begin(), OPENING.begin() + played));
    api.undoWholeTurn();
    EXPECT_EQ(seen(api), seen(newGame({}, {}, Moves(OPENING.begin(), OPENING.begin() + left)))) << played;
  }
}

TEST(Facade, RefusesWhatIsNotLegalAndStaysAsItWas) {
  JavaApiImpl api = newGame("APOLLO", "PAN", OPENING);
  const std::string before = seen(api);
  for (const char* move : {"", "b2->b5", "Tile-c3", "nonsense"}) {
    EXPECT_THROW(api.applyMove(move), orvu::NotSupportedException) << move;
    EXPECT_THROW(api.getPositionAfterMove(move), orvu::NotSupportedException) << move;
  }
  try {
    api.applyMove("b2->b5");
  } catch (const orvu::NotSupportedException& e) {
    EXPECT_NE(std::string(e.what()).find("\n\nPowers: APOLLO PAN\n\nHistory:\n\nb2\na5\n"), std::string::npos);
  }
  api.getPositionAfterMove("e4->d4");  // only looks
  EXPECT_EQ(seen(api), before);
  EXPECT_THROW(api.init(nullptr, nullptr, -1, -1), std::invalid_argument);
  EXPECT_ANY_THROW(api.init(SearchType::MOBILE, nullptr, -1, -1, "NOBODY"));
  EXPECT_EQ(seen(api), before);
  EXPECT_TRUE(JavaApiImpl().getAvailableMoves().empty());
}

TEST(Facade, CloneGoesItsOwnWay) {
  JavaApiImpl api = newGame("APOLLO", "PAN", OPENING);
  const std::string before = seen(api);
  const auto clone = api.clone();
  EXPECT_EQ(seen(*clone), before);
  EXPECT_EQ(clone->getBackupData(), api.getBackupData());
  clone->applyMove(clone->getAvailableMoves()[0].move);
  clone->undo();
  EXPECT_EQ(seen(*clone), before);
  clone->undoWholeTurn();
  EXPECT_EQ(seen(api), before);
}

TEST(Facade, LongGamesAreTakenBackMoveByMove) {
  JavaApiImpl api = newGame("ARTEMIS", "MINOTAUR");
  orvu::Random random(7);
  std::vector<std::string> pictures;
  while (api.getState().winner == 0) {
    pictures.push_back(seen(api));
    const auto moves = api.getAvailableMoves();
    api.applyMove(moves[random.next(static_cast<int>(moves.size()))].move);
  }
  while (!pictures.empty()) {
    api.undo();
    ASSERT_EQ(seen(api), pictures.back());
    pictures.pop_back();
  }
}

// --- Settings of the computer players

TEST(Facade, TimeFollowsTheSpeedOfTheDevice) {
  constexpr double NONE = std::numeric_limits<double>::quiet_NaN(), ENDLESS = std::numeric_limits<double>::infinity();
  struct Case {
    const SearchStrength* strength;
    double speed, secs;
  };
  for (auto [strength, speed, secs] : {Case{SearchStrength::MASTER, 300, 0.5},
                                       {SearchStrength::MASTER, 150, 1.0},
                                       {SearchStrength::EXPERT, -1, 3.0},
                                       {SearchStrength::EXPERT, 0, 3.0},        // measured badly
                                       {SearchStrength::EXPERT, NONE, 3.0},     // likewise
                                       {SearchStrength::EXPERT, ENDLESS, 3.0},  // likewise
                                       {SearchStrength::EXPERT, 1e9, 0.01},     // never without time
                                       {SearchStrength::COMPETENT, 150, -1},
                                       {nullptr, 150, 7}}) {
    JavaApiImpl api;
    api.init(SearchType::MOBILE, strength, speed, 7, 5, 0);
    EXPECT_DOUBLE_EQ(api.secs, secs) << speed;
    EXPECT_EQ(api.depth, strength ? strength->depth : 5);
  }
}

// --- Saving

TEST(Facade, SavesAsTextAndReadsItBack) {
  JavaApiImpl api;
  api.init(SearchType::MOBILE, nullptr, 150, 0.5, 8, 0, "APOLLO", "");
  api.applyMove("b2");
  api.applyMove("a5");
  api.unlock("a \"word\"");
  const std::string text = api.getBackupData();
  EXPECT_EQ(text, R"(
{
	"searchType":"mobile",
	"maxSearchDuration":0.5,
	"itersPerSec":150,
	"maxSearchDepth":8,
	"moveDropPercentage":0,
	"powerSelections":
	[
	"APOLLO",
	"MAN"
	],
	"moveHistory":
	[
	"b2",
	"a5"
	],
	"apiVersion":"v.119",
	"unlockTokens":
	[
	"a \"word\""
	]
})");

  JavaApiImpl other;
  other.restore(text);
  EXPECT_EQ(seen(other), seen(api));
  EXPECT_EQ(other.getBackupData(), text);

  api.init(SearchType::DESKTOP, SearchStrength::MASTER, 150, -1, -1, 0);  // without gods, with a strength
  other.restore(api.getBackupData());
  EXPECT_EQ(other.getBackupData(), api.getBackupData());
  EXPECT_EQ(other.searchStrength, SearchStrength::MASTER);
}

TEST(Facade, UnreadableTextChangesNothing) {
  JavaApiImpl api = newGame("APOLLO", "PAN", OPENING);
  const std::string before = seen(api);
  for (const char* text :
       {"", "{", "[]", R"({"searchType":"MOBILE","powerSelections":[],"moveHistory":[]})",
        R"({"searchType":"mobile","searchStrength":"less careless","powerSelections":[],"moveHistory":[]})",
        R"({"searchType":"mobile","moveHistory":[]})",
        R"({"searchType":"mobile","powerSelections":[],"moveHistory":[],"unlockTokens":[1]})"}) {
    EXPECT_ANY_THROW(api.restore(text)) << text;
    EXPECT_EQ(seen(api), before) << text;
  }
}

// --- Paths of several steps

TEST(Facade, TellsHowAPathGoesOn) {
  const JavaApiImpl artemis = newGame("ARTEMIS", "MAN", {"a1", "e1", "e5", "a5"});
  auto next = artemis.getIncrementalMoves(1, "a1");
  const Moves around = {"->a2", "->b2", "->b1"};
  EXPECT_EQ(next.terminalMoves, around);
  EXPECT_EQ(next.internalMoves, around);  // she may take a second step
  next = artemis.getIncrementalMoves(1, "a1->b2");
  EXPECT_EQ(next.terminalMoves, (Moves{"->a3", "->b3", "->c3", "->c2", "->c1", "->b1", "->a2"}));
  EXPECT_TRUE(next.internalMoves.empty());
  for (const char* path : {"", "a", "z9", "a1->"}) EXPECT_ANY_THROW(artemis.getIncrementalMoves(1, path)) << path;

  // The match's cache is asked first, and told.
  JavaApiImpl api = newGame("ARTEMIS", "MAN", {"a1", "e1", "e5", "a5"});
  std::optional<bool> kept;
  api.mustLoseCache = {[&] { return kept; }, [&](bool answer) { kept = answer; }};
  EXPECT_FALSE(api.mustLoseThisTurn());
  EXPECT_EQ(kept, false);
  kept = true;
  EXPECT_TRUE(api.mustLoseThisTurn());
}

// Whoever enters a legal path square by square is offered each next one, and the last one as an end.
TEST(Facade, EveryLegalPathCanBeEnteredSquareBySquare) {
  KelvarionGame::SetLog(false);
  orvu::Random random(3);
  for (const char* walker : {"ARTEMIS", "HERMES", "TRITON", "ATALANTA", "PERSEUS", "ARIADNE"}) {
    for (const char* opponent : {"MAN", "HARPIES", "CHARYBDIS", "PERSEPHONE"}) {
      JavaApiImpl api = newGame(walker, opponent);
      while (api.getState().winner == 0) {
        const auto legal = api.getAvailableMoves();
        for (const std::string& path : ownPaths(api, legal)) {
          for (size_t end = path.find("->"); end != path.npos;) {
            const std::string entered = path.substr(0, end);
            end = path.find("->", end + 2);
            const std::string next = path.substr(entered.size(), end - entered.size());
            const auto [ends, goOn] = api.getIncrementalMoves(1, entered);
            const bool offered = std::ranges::count(ends, next) || (end != path.npos && std::ranges::count(goOn, next));
            ASSERT_TRUE(offered) << walker << "-" << opponent << " " << path << " after " << entered;
          }
        }
        api.applyMove(legal[random.next(static_cast<int>(legal.size()))].move);
      }
    }
  }
}

// --- Requests as text

TEST(JsonFacade, CarriesOutCommands) {
  json::JsonApiImpl api;
  EXPECT_EQ(api.execute(R"({"command": "getVersion"})"), "v.119");
  EXPECT_THROW(api.execute("{}"), std::out_of_range);
  // These do their work, but a state has no text.
  EXPECT_THROW(api.execute(R"({"command": "init", "searchType": "MOBILE", "powerSelections": ["PAN"]})"),
               orvu::NotSupportedException);
  EXPECT_THROW(api.execute(R"({"command": "applyMove", "moveDescription": "b2"})"), orvu::NotSupportedException);
  EXPECT_EQ(api.execute(R"({"command": "getHistory"})"), "\n[\n\"b2\"\n]");
  EXPECT_NE(api.execute(R"({"command": "getBackupData"})").find("\"PAN\""), std::string::npos);
  EXPECT_EQ(api.execute(R"({"command": "validatePowerCombination", "powerSelections": ["PAN", "PAN", "PAN"]})"),
            "Only two player games are supported\n");
  for (const char* misspelt : {R"("searchType": "MOBILE", "searchStrength": "novice")", R"("searchType": "PHONE")"})
    EXPECT_THROW(api.execute(R"({"command": "init", )" + std::string(misspelt) + "}"), std::out_of_range) << misspelt;
  EXPECT_EQ(api.history, Moves{"b2"});
}

}  // namespace
}  // namespace api
