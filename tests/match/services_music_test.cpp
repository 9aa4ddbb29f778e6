// Music: the board's theme follows the match.
#include <gtest/gtest.h>

#include <algorithm>

#include "match/services/music.h"
#include "match_table.h"
#include "runtime/sound.h"
#include "runtime/store.h"
#include "tap_player.h"

namespace {

struct Theme : testing::Test {
  Theme() {
    table.app.store().setText("FMODLoad", "True");
    for (const char* action : {"a1", "b1", "d5", "e5"}) TapPlayer(table).play(action), table.rest();
  }
  // Until the engine has made up its mind about this turn, and the log says so.
  bool listen() {
    const std::string evaluation = "State at move " + std::to_string(gm.TurnNumber) + "(";
    for (int i = 0; i < 20'000; ++i) {
      const std::vector<std::string>& log = table.app.logLines();
      const auto at = std::ranges::find_if(log, [&](const std::string& l) { return l.starts_with(evaluation); });
      const std::string line = "Music Level = " + std::to_string(gm.MusicLevel) + " -- ";
      if (std::any_of(at, log.end(), [&](const std::string& l) { return l.starts_with(line); })) return true;
      table.frames();
      table.letThink();
    }
    return false;
  }
  float layer(const char* name) { return table.app.find("Board")->get<runtime::Emitter>()->parameter(name); }

  MatchTable table;
  GameManager& gm = *table.gm;
};

TEST_F(Theme, FollowsTheMatch) {
  struct Turn {
    const char *move, *build;
    int level;
  };
  const Turn turns[] = {{"b1->b2", "Tile-b1", 1}, {"d5->d4", "Tile-d5", 1}, {"b2->b1", "Tile-b2", 1},
                        {"d4->d5", "Tile-d4", 1}, {"a1->a2", "Tile-b2", 1}, {"e5->e4", "Tile-e3", 1},
                        {"b1->b2", "Tile-b1", 2},  // she can climb to the top from there
                        {"e4->e5", "Tile-e4", 3},  // and nobody can keep her from it
                        {"a2->a1", "Tile-a2", 2}, {"e5->e4", "Tile-e5", 3}, {"a1->a2", "Tile-b1", 3},
                        {"e4->e5", "Tile-e4", 3}};
  for (const Turn& turn : turns) {
    SCOPED_TRACE(turn.move);
    for (const char* action : {turn.move, turn.build}) TapPlayer(table).play(action), table.rest();
    ASSERT_TRUE(listen());
    EXPECT_EQ(gm.MusicLevel, turn.level);
  }
  EXPECT_FLOAT_EQ(layer("MusicForward"), 0.8f);

  // A computer who has planned ahead climbs to the top before the music has thought.
  gm.start(gm.music().UpdateMusicTheme());
  gm.applyAction("b2->b1");
  ASSERT_NE(gm.legal().winner, -1);
  for (int i = 0; i < 5; ++i) table.frames(), table.letThink();
  EXPECT_EQ(gm.MusicLevel, 3);
}

TEST_F(Theme, EveryLevelIsReachedFromEveryOther) {
  struct Case {
    int from, to;
    float forward, backward;
    const char* text;
  };
  const Case cases[] = {{1, 2, 0.4f, 0, "Level2 - MusicForward=0.4,MusicBackward=0"},
                        {1, 3, 1, 0, "Level3 - MusicForward=1,MusicBackward=0"},
                        {2, 3, 0.8f, 0, "Level3 - MusicForward=0.8,MusicBackward=0"},
                        {3, 2, 0, 0.8f, "Level2 - MusicForward=0,MusicBackward=0.8"},
                        {3, 1, 0, 0.5f, "Level1 - MusicForward=0,MusicBackward=0.5"}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.text);
    gm.MusicLevel = c.from;
    gm.music().turnTo(c.to);
    EXPECT_EQ(gm.MusicLevel, c.to);
    EXPECT_EQ(table.app.logLines().back(), c.text);
    EXPECT_FLOAT_EQ(layer("MusicForward"), c.forward);
    EXPECT_FLOAT_EQ(layer("MusicBackward"), c.backward);
  }
}

}  // namespace
