// What gods do where the recorded games don't show it: victories that depend on others, debts, and powers that meet.
#include <algorithm>

#include "engine/rules/generator.h"
#include "engine/rules/oracle.h"
#include "tests/engine/rules/table.h"

namespace kelvarion {
namespace {

const Texts PLACED{"c3", "a1", "e5", "e1"};

Texts only(const Texts& texts, std::string_view part) {
  Texts found;
  std::copy_if(texts.begin(), texts.end(), std::back_inserter(found),
               [&](const std::string& text) { return text.find(part) != std::string::npos; });
  return found;
}

TEST(Gods, WhoMayNotStepDownStillMayWhereItCannotWin) {
  KelvarionGame game = newGame({"MAN", "HADES"}, PLACED);
  setHeights(game, {{"c3", 1}, {"b4", 1}, {"c4", 2}, {"d4", 1}, {"d3", 1}, {"d2", 1}, {"b2", 1}, {"b3", 1}});
  const int down = cellOf("c2"), man = cellOf("c3");
  EXPECT_EQ(game.actionIndex("c3->c2"), -1);
  game.setCell(man, game.board[man] | BF_TRAGIC << S_FLAGS);
  EXPECT_EQ(Steps(game, 1).stepDest(man, down), down);

  KelvarionGame pan = newGame({"PAN", "HADES"}, PLACED);
  setHeights(pan, {{"c3", 2}, {"c4", 1}});
  EXPECT_EQ(only(legal(pan), "c3->"), (Texts{"c3->b4", "c3->d4", "c3->d3", "c3->d2", "c3->c2", "c3->b2", "c3->b3"}));
  pan.applyAction("c3->b4");
  EXPECT_EQ(pan.winner, 1);
}

TEST(Gods, ChronusWinsInAnyWind) {
  KelvarionGame game = newGame({"AEOLUS", "CHRONUS"}, PLACED);
  setHeights(game, {{"b5", 7}, {"a4", 7}, {"a5", 7}, {"a3", 7}, {"d3", 3}});
  game.playerStateFlags[0] = 3u << S_WIND;
  for (const char* text : {"c3->c2", "Dome-d3"}) game.applyAction(text);
  EXPECT_EQ(game.winner, 2);
}

TEST(Gods, GerasDelaysVictories) {
  KelvarionGame game = newGame({"CHRONUS", "GERAS"}, PLACED);
  setHeights(game, {{"b5", 7}, {"a4", 7}, {"a5", 7}, {"a3", 7}, {"d3", 3}});
  for (const char* text : {"c3->c2", "Dome-d3"}) game.applyAction(text);
  EXPECT_EQ(game.winner, 0);
  EXPECT_EQ(game.inspectState(2), "Passes Remaining=1");
  for (const char* text : {"e5->d5", "Tile-e5"}) game.applyAction(text);
  game.applyAction("Pass due to Geras");
  EXPECT_EQ(game.winner, 1);
}

TEST(Gods, ResigningAfterAVictoryKeepsIt) {
  KelvarionGame game = newGame({"MAENADS", "MAN"}, {"b2", "d3", "c2", "e5"});
  for (const char* text : {"d3->d2", "Tile-d1"}) game.applyAction(text);
  EXPECT_EQ(game.winner, 1);
  game.applyAction("Resign");
  EXPECT_EQ(game.winner, 1);

  // And resigning isn't a victory, though an opponent stands between the workers.
  KelvarionGame stuck = newGame({"MAENADS", "MAN"}, {"a1", "c1", "b1", "e5"});
  setHeights(stuck, {{"a2", 4}, {"b2", 4}, {"c2", 4}, {"d1", 4}, {"d2", 4}});
  EXPECT_EQ(legal(stuck), Texts{"Resign"});
  stuck.applyAction("Resign");
  EXPECT_EQ(stuck.winner, 2);
}

TEST(Gods, PersephoneCountsTheWayUpThatATwinLeavesFree) {
  KelvarionGame game = newGame({"CASTOR_POLLUX", "PERSEPHONE"}, {"b2", "c3", "e5", "e1"});
  setHeights(game, {{"c3", 1}});
  const Texts steps = legal(game);
  EXPECT_EQ(only(steps, "c3->"), steps);  // the higher one goes first …
  EXPECT_EQ(game.last, -1);
  game.applyAction("c3->d4");
  EXPECT_EQ(game.state, States::MOVE_BUILDER_UP);  // … and the other one follows into his square
  EXPECT_EQ(legal(game), Texts{"b2->c3"});
}

TEST(Gods, LosersLeaveAGameOfThree) {
  KelvarionGame game = newGame({"HADES", "AEOLUS_OLD", "MAN"}, {"a1", "b1", "c3", "c4", "e5", "e4"});
  for (const char* text : {"a1->a2", "Tile-a1", "c3->d3", "Tile-c3", "N"}) game.applyAction(text);
  EXPECT_EQ(game.mover, 3);
  EXPECT_EQ(game.inspectState(2), "Wind Direction=N");
  for (const char* text : {"e5->d4", "Tile-e5", "a2->a1", "Tile-a2"}) game.applyAction(text);

  setHeights(
      game,
      {{"b5", 4}, {"c5", 4}, {"d5", 4}, {"b4", 4}, {"b3", 4}, {"c3", 4}, {"c2", 4}, {"d2", 4}, {"e2", 4}, {"e3", 4}});
  EXPECT_EQ(legal(game), Texts{"Resign"});
  game.applyAction("Resign");
  EXPECT_EQ(game.winner, 0);
  EXPECT_EQ(game.mover, 3);
  EXPECT_EQ(game.inspectState(2), "Lost");
  EXPECT_EQ(game.wind(), static_cast<int>(WIND_LULL));
  EXPECT_EQ(game.ownerAt(cellOf("d3")), 0);
  for (int i = 0; i < 2; ++i) game.applyNthAction(0);
  EXPECT_EQ(game.mover, 1);
}

TEST(Gods, AdonisBindsOnlyWhereItIsPossible) {
  KelvarionGame game = newGame({"ADONIS", "MAN"}, {"c3", "a1", "e5", "e1"});
  for (const char* text : {"c3->c4", "Tile-b5", "Select c4", "Select e5"}) game.applyAction(text);
  EXPECT_EQ(game.inspectState(1), "Hero Power=Used,Lure=e5 to c4");
  EXPECT_EQ(legal(game), (Texts{"e5->d4", "e5->d5"}));

  KelvarionGame far = newGame({"ADONIS", "MAN"}, {"c3", "a1", "e5", "e1"});
  for (const char* text : {"a1->a2", "Tile-a1", "Select a2", "Select e5"}) far.applyAction(text);
  EXPECT_EQ(far.inspectState(1), "Hero Power=Used");
  EXPECT_EQ(far.numActions(), 6);
}

// The quick answers for Hermes must be those of the whole search.
class ThoroughAdonisOracle : public AdonisOracle {
 public:
  using AdonisOracle::AdonisOracle;
  std::optional<OracleResult> answerAtOnce(const Position&, OracleDepth) const override { return std::nullopt; }
};

TEST(Gods, AdonisAnswersHermesQuicklyAndRightly) {
  orvu::Random random(4);
  int bound = 0;
  for (int i = 0; i < 60; ++i) {
    KelvarionGame game = newGame({"HERMES", "ADONIS"});
    while (!game.isTerminal()) {
      if ((game.playerStateFlags[1] & F_ADONIS) && game.state == States::MOVE_BUILDER_HERMES) {
        ++bound;
        ASSERT_EQ(AdonisOracle(game, 1).runOracle(), ThoroughAdonisOracle(game, 1).runOracle());
        Position whole = game;
        whole.turnNotes |= TN_FILTERING;  // lists what isn't pruned yet
        ActionList quick, thorough;
        Generator(whole, quick).generate();
        Generator(whole, thorough).generate();
        AdonisOracle(game, 1).pruneActions(quick, false);
        ThoroughAdonisOracle(game, 1).pruneActions(thorough, false);
        ASSERT_EQ(quick.size(), thorough.size());
      }
      game.applyNthAction(random.next(game.numActions()));
    }
  }
  EXPECT_GT(bound, 20);
}

TEST(Gods, TellWhoMustLoseThisTurn) {
  KelvarionGame game = newGame({"MAN", "MAENADS"}, {"a1", "e1", "a5", "b5"});
  EXPECT_EQ(NotLoseOracle(game, 1).runOracle(), OracleResult::YES);
  setHeights(game, {{"a2", 4}, {"b2", 4}, {"b1", 4}, {"d1", 4}, {"d2", 4}, {"e2", 4}});
  EXPECT_EQ(NotLoseOracle(game, 1).runOracle(), OracleResult::NO);
}

// Heracles has more ways to set his domes than a frame has time for.
class CountingOracle : public NotLoseOracle {
 public:
  using NotLoseOracle::NotLoseOracle;
  bool goalAchieved(const Position& position) const override {
    ++tried;
    return NotLoseOracle::goalAchieved(position);
  }
  mutable int tried = 0;
};

TEST(Gods, HeraclesSoonFindsHisWayToAdonis) {
  KelvarionGame game = newGame({"HERACLES", "ADONIS"}, {"c2", "b4", "b1", "b2"});
  for (const char* text : {"c2->d2", "Tile-e3", "b1->a2", "Tile-a3", "Select b2", "Select b4"}) game.applyAction(text);
  CountingOracle oracle(game, 1);
  EXPECT_EQ(oracle.runOracle(), OracleResult::YES);
  EXPECT_LT(oracle.tried, 100);
}

TEST(Gods, ShowWhatTheyLeaveOnTheBoard) {
  KelvarionGame clio = newGame({"CLIO", "SELENE"}, PLACED);
  for (const char* text : {"c3->c4", "Tile-c3"}) clio.applyAction(text);
  EXPECT_EQ(clio.cellTokens(cellOf("c3")), "1=ALL_BLOCKS");
  EXPECT_EQ(clio.workerTraits(cellOf("e5")), "Female");
  EXPECT_EQ(clio.workerTraits(-1), "");

  KelvarionGame maze = newGame({"DAEDALUS", "HIPPOLYTA"}, PLACED);
  EXPECT_EQ(maze.stateDescription(), "Black (Daedalus) to place labryinth marker");
  maze.applyAction("Token(Orthogonal)-b2");
  EXPECT_EQ(maze.cellTokens(cellOf("b2")), "Maze=Ortho");
  EXPECT_EQ(maze.workerTraits(cellOf("c3")), "Mad");

  KelvarionGame morpheus = newGame({"MORPHEUS", "SIREN"}, {"Pass", "SE", "c3", "a1", "e5", "e1"});
  EXPECT_EQ(morpheus.stateDescription(), "Black (Morpheus)  to move (1 coin left)");
}

TEST(Gods, ListTheWaysOnFromAHalfEnteredWalk) {
  KelvarionGame game = newGame({"ARTEMIS", "MAN"}, PLACED);
  const std::array path{cellOf("c3"), cellOf("c4")};
  const ActionList& walks = game.walksAlong(1, path);
  Texts texts;
  for (const Action& walk : walks) texts.push_back(walks.notation(walk));
  EXPECT_EQ(texts, (Texts{"c3->c4", "c3->c4->b5", "c3->c4->c5", "c3->c4->d5", "c3->c4->d4", "c3->c4->d3", "c3->c4->b3",
                          "c3->c4->b4"}));
  game.invalidateActions();
  EXPECT_GT(game.numActions(), 20);
}

}  // namespace
}  // namespace kelvarion
