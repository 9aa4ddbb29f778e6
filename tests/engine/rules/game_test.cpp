// A game from outside: settings, actions by text, copies, the end.
#include <stdexcept>

#include "engine/foundation/errors.h"
#include "engine/foundation/json.h"
#include "tests/engine/rules/table.h"

namespace kelvarion {
namespace {

int64_t countSequences(KelvarionGame& game, int depth) {
  if (game.winner != 0) return 0;
  if (depth == 0) return 1;
  int64_t sum = 0;
  for (int i = 0; i < game.numActions(); ++i) {
    KelvarionGame child(game, i);
    sum += countSequences(child, depth - 1);
  }
  return sum;
}

TEST(Game, PlainSequencesAreCounted) {
  KelvarionGame game = newGame({"MAN", "MAN"}, {"c3", "a1", "e5", "e1"});
  const int64_t counts[] = {11, 78, 454, 2570, 28112};
  for (int depth = 1; depth <= 5; ++depth) EXPECT_EQ(countSequences(game, depth), counts[depth - 1]) << depth;
}

TEST(Game, StartsFromSettings) {
  KelvarionGame::SetLog(false);
  KelvarionGame plain;
  plain.init(orvu::JSONUtilities::stringToJSON(R"({"world": {"topology": {"size": 5}}, "randomSeed": 7})"));
  EXPECT_EQ(plain.gettheSeed(), "0x7");
  EXPECT_EQ(plain.stateDescription(), "Black (Man)  to add a Worker");
  EXPECT_EQ(legal(plain).front(), "a1");
  EXPECT_EQ(legal(plain).back(), "e5");
  EXPECT_EQ(plain.hash, 0);

  const orvu::Map skin = orvu::map();
  KelvarionGame drawn;
  drawn.init(orvu::map({{"gods", true}, {"namedGods", orvu::list({"APOLLO", "RandomHero"})}, {"skin", skin}}));
  EXPECT_EQ(*skin->find("godsName#1")->as<std::string>(), "Apollo");
  EXPECT_TRUE(power(drawn.powers[2]).flags & F_HERO);
  EXPECT_EQ(*skin->find("godsName#2")->as<std::string>(), std::string_view(power(drawn.powers[2]).displayName));
}

TEST(Game, RefusesSettingsThatMakeNoGame) {
  auto list = [](std::initializer_list<orvu::Value> names) { return orvu::list(names); };
  const orvu::Map settings[] = {
      orvu::map({{"gods", true}, {"namedGods", list({"APOLLO", "MORTAL"})}}),
      orvu::map({{"gods", true}, {"namedGods", list({"APOLLO", "PAN", "ZEUS"})}}),
      orvu::map({{"gods", true}, {"namedGods", list({"CHRONUS", "RandomChronus"})}}),  // may never meet
      orvu::map({{"numPlayers", 4}}),
      orvu::map({{"topology", orvu::map({{"size", 8}})}}),
      orvu::map({{"skin", "marble"}}),
  };
  KelvarionGame game = newGame({"PAN", "ZEUS"}, {"c3"});
  for (const orvu::Map& bad : settings) {
    EXPECT_THROW(game.init(bad), std::invalid_argument);
    EXPECT_EQ(game.getInitialStateDescription(), "Pan-Zeus");
    EXPECT_EQ(game.histCount, 1);
  }
}

TEST(Game, PairsThatCannotMeetAreOverBeforeTheyBegin) {
  for (const Texts& pair : {Texts{"HADES", "ASTERIA"}, Texts{"MAENADS", "HARPIES"}}) {
    KelvarionGame game = newGame(pair);
    EXPECT_TRUE(game.isTerminal());
    EXPECT_EQ(game.stateDescription(), "Draw");
  }
  KelvarionGame odd = newGame({"TRITON", "HARPIES"});  // only warned of
  EXPECT_FALSE(odd.isTerminal());
}

TEST(Game, TakesActionsByText) {
  KelvarionGame game = newGame({"MAN", "MAN"}, {"C3", "a1", "E5", "e1"});
  const int64_t before = game.hash;
  EXPECT_FALSE(game.tryAction("c3->c5"));
  try {
    game.applyAction("c3->c5");
    FAIL();
  } catch (const orvu::NotSupportedException& error) {
    const std::string text = error.what();
    EXPECT_TRUE(text.starts_with("c3->c5 cannot be applied to the current state: \nMoves {c3->b4,c3->c4,")) << text;
    EXPECT_TRUE(text.ends_with("}\nHistory {12,0,22,3,}")) << text;
  }
  EXPECT_EQ(game.histCount, 4);
  EXPECT_EQ(game.hash, before);
  EXPECT_EQ(game.actionDescription(-1), "error - index -1 out of range");
  EXPECT_EQ(game.actionDescription(11), "error - index 11 out of range");
  EXPECT_THROW(game.applyNthAction(11), std::out_of_range);

  game.applyAction("C3->D4");
  EXPECT_EQ(game.stateDescription(), "Black (Man)  to build a block or dome");
  game.applyAction("tile-d5");
  EXPECT_EQ(game.getOwnerName(), "Red (Man)");
}

TEST(Game, HashesNameThePositionNotTheWay) {
  const Texts ways[] = {{"c3->d4", "Tile-e5", "a1->b1", "Tile-a1", "e1->e2", "Tile-e1", "a5->a4", "Tile-a5"},
                        {"e1->e2", "Tile-e1", "a5->a4", "Tile-a5", "c3->d4", "Tile-e5", "a1->b1", "Tile-a1"}};
  KelvarionGame games[] = {newGame({"MAN", "MAN"}, {"c3", "e1", "a1", "a5"}),
                           newGame({"MAN", "MAN"}, {"c3", "e1", "a1", "a5"})};
  for (int i : {0, 1}) {
    for (const std::string& text : ways[i]) games[i].applyAction(text);
  }
  EXPECT_EQ(games[0].hash, games[1].hash);
  games[1].applyNthAction(0);
  EXPECT_NE(games[0].hash, games[1].hash);
}

TEST(Game, CopiesGoTheirOwnWay) {
  KelvarionGame game = newGame({"ARTEMIS", "SIREN"}, {"Pass", "N", "c3", "a1", "e5", "e1"});
  KelvarionGame copy = game;
  EXPECT_EQ(legal(copy), legal(game));
  EXPECT_EQ(copy.actionHistory(), game.actionHistory());
  for (int i = 0; i < game.numActions(); ++i) {
    KelvarionGame child(game, i), played = copy;
    played.applyNthAction(i);
    EXPECT_EQ(legal(child), legal(played));
    EXPECT_EQ(child.hash, game.actionHash(i));
    EXPECT_EQ(played.hash, game.actionHash(i));
  }
  EXPECT_EQ(legal(copy), legal(game));
}

TEST(Game, EndsAsAbandonedAfterExactlyThreeHundredActions) {
  KelvarionGame game = newGame({"MAN", "MAN"}, {"c3", "a1", "e5", "e1"});
  game.histCount = KelvarionGame::MAX_MOVES + 1;
  EXPECT_FALSE(game.isTerminal());
  game.histCount = KelvarionGame::MAX_MOVES;
  EXPECT_TRUE(game.isTerminal());
  EXPECT_EQ(game.stateDescription(), "Game abandoned");
  EXPECT_EQ(game.mcScore(1), 0);
}

// The match asks what Athena forbids, and what an opponent's power takes away, by changing a position for a moment.
TEST(Game, AnswersWhatIfQuestions) {
  KelvarionGame game = newGame({"ATHENA", "MAN"}, {"c3", "a1", "e5", "e1"});
  setHeights(game, {{"c4", 1}, {"d5", 1}});
  for (const char* text : {"c3->c4", "Tile-b5"}) game.applyAction(text);
  EXPECT_EQ(game.inspectState(1), "Moved up last turn");
  EXPECT_EQ(game.actionIndex("e5->d5"), -1);
  game.invalidateActions();
  game.stepNotUpForced = true;
  EXPECT_GE(game.actionIndex("e5->d5"), 0);

  KelvarionGame free = game;
  EXPECT_EQ(free.actionIndex("e5->d5"), -1);
  free.powers[1] = Powers::MAN;
  free.playerStateFlags[0] &= ~M_ATHENA_LOCK;
  free.invalidateActions();
  EXPECT_GE(free.actionIndex("e5->d5"), 0);
}

}  // namespace
}  // namespace kelvarion
