// What developers ask of positions.
#include "engine/rules/inspection.h"

#include "tests/engine/rules/table.h"

namespace kelvarion {
namespace {

TEST(Inspection, TellsHowPositionsDiffer) {
  const KelvarionGame start = newGame({"MAN", "MAN"}, {"c3", "e1", "a1", "a5"});
  const Texts ways[] = {{"c3->d4", "Tile-e5", "a1->b1", "Tile-a1", "e1->e2", "Tile-e1", "a5->a4", "Tile-a5"},
                        {"e1->e2", "Tile-e1", "a5->a4", "Tile-a5", "c3->d4", "Tile-e5", "a1->b1", "Tile-a1"}};
  KelvarionGame games[] = {start, start};
  for (int i : {0, 1}) {
    for (const std::string& text : ways[i]) games[i].applyAction(text);
  }
  EXPECT_EQ(reportPositionDifferences(games[0], games[1]), "");
  EXPECT_TRUE(isSamePosition(games[0], games[1]));

  setHeights(games[1], {{"c3", 2}});
  EXPECT_EQ(reportPositionDifferences(games[0], games[1]), "Action count mismatch\nBoard mismatch index 12, 0 vs 2\n");
  EXPECT_FALSE(isSamePosition(games[0], games[1]));

  games[1] = games[0];
  games[1].applyAction("d4->e4");
  const std::string text = reportPositionDifferences(games[0], games[1]);
  for (const char* line :
       {"Action description mismatch: Tile-", "pieces mismatch index [1][0], 18 vs 19\n", "state mismatch\n"})
    EXPECT_NE(text.find(line), text.npos) << line << text;
}

TEST(Inspection, PlaysByLotToTheEnd) {
  for (const Texts& pair : {Texts{"MAN", "MAN"}, Texts{"HERMES", "MEDUSA"}, Texts{"CHARYBDIS", "PAN"}}) {
    KelvarionGame game = newGame(pair);
    const int player = game.mover;
    EXPECT_FALSE(canSwap(game));
    const int score = randomPlayout(game);
    EXPECT_TRUE(game.isTerminal());
    EXPECT_EQ(score, game.mcScore(player));
    EXPECT_GT(game.histCount, 4);
  }
}

}  // namespace
}  // namespace kelvarion
