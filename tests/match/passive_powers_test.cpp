// Powers that act in the opponent's turn: the board shows where, and the frame of their god shines.
#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "engine/api/java_api_impl.h"
#include "match/loop/ribbon.h"
#include "presentation/afflictions.h"
#include "presentation/god_frames.h"
#include "runtime/widgets.h"
#include "tap_player.h"
#include "tests/engine/rules/table.h"

namespace {

struct Passive : testing::Test {
  // The first player's workers stand on b3 and d2, the god's on b4 and d1. The first player begins.
  static void place(MatchTable& table) {
    for (const char* cell : {"b3", "d2", "b4", "d1"}) {
      TapPlayer(table).play(cell);
      ASSERT_TRUE(table.rest()) << cell;
    }
    table.frames(20);
  }
  static std::string marked(const MatchTable& table, const char* tag) {
    std::set<std::string> cells;
    const auto place = [&](float at) { return int(std::lround(at / table.gm->gridSize)); };
    for (const runtime::Object* mark : table.app.allByTag(tag))
      EXPECT_TRUE(cells.insert(cellOf({place(mark->position().x), place(mark->position().z)})).second) << "twice";
    std::string all;
    for (const std::string& cell : cells) all += cell + " ";
    return all;
  }
  static float shine(int player) { return GodFrameController::of(player)->m_podiumPowerActiveGlow->opacity; }
};

TEST_F(Passive, LimusMarksWhereNobodyMayBuild) {
  MatchTable table({God::Mortal}, {God::Limus});
  place(table);
  EXPECT_EQ(marked(table, "LimusEffect"), "");
  table.gm->Buildings[squareOf("c3")] = 2;  // a third block isn't allowed, either,
  table.gm->Buildings[squareOf("c5")] = 3;  // but a dome is
  TapPlayer(table).play("b3->a2");
  ASSERT_TRUE(table.rest());
  table.frames(5);
  EXPECT_EQ(marked(table, "LimusEffect"), "a3 a4 a5 b3 b5 c1 c2 c3 c4 e1 e2 ");
}

TEST_F(Passive, LimusForbidsNoDomes) {
  MatchTable table({God::Heracles}, {God::Limus});
  place(table);
  TapPlayer(table).play("b3->a2");
  ASSERT_TRUE(table.rest());
  table.frames(5);
  ASSERT_NE(marked(table, "LimusEffect"), "");
  const auto corners =
      table.app.find("Canvas")->child("ControlPanel/HeroHeraclesBuildDome")->get<runtime::Box>()->corners();
  table.touch((corners[0] + corners[2]) * 0.5f);
  table.frames(40);
  ASSERT_TRUE(table.gm->HeroHeraclesBuildDomeNow[0]);
  EXPECT_EQ(marked(table, "LimusEffect"), "");
}

// He may only go diagonally.
TEST_F(Passive, HippolytaMarksWhatAWorkerCannotReach) {
  MatchTable table({God::Mortal}, {God::Hippolyta});
  place(table);
  EXPECT_FLOAT_EQ(shine(1), 1);
  EXPECT_FLOAT_EQ(shine(0), 0);
  table.tap(squareOf("b3"));
  table.frames(5);
  EXPECT_EQ(marked(table, "HippolytaEffect"), "a3 b2 c3 ");
  TapPlayer(table).play("b3->a2");
  ASSERT_TRUE(table.rest());
  table.frames(40);
  EXPECT_EQ(marked(table, "HippolytaEffect"), "");
}

std::string signAfterTapOn(MatchTable& table, const char* cell) {
  table.tap(squareOf(cell));
  table.frames(5);
  const runtime::Object* sign = table.app.find("NoMovesNotification(Clone)");
  return sign ? sign->child("Why/Text")->get<runtime::Text>()->text : "";
}

TEST_F(Passive, AForbiddenNeighbourSaysWhy) {
  MatchTable table({God::Mortal}, {God::Limus});
  place(table);
  TapPlayer(table).play("b3->a2");
  ASSERT_TRUE(table.rest());
  EXPECT_EQ(signAfterTapOn(table, "e5"), "") << "nobody could build there";
  EXPECT_EQ(signAfterTapOn(table, "a3"), "LIMUS: BESIDE HER WORKERS ONLY DOMES MAY BE BUILT");
}

TEST_F(Passive, AReasonOnTheLineBelowNeedsNoSignOverTheBoard) {
  MatchTable table({God::Mortal}, {God::Hippolyta});
  place(table);
  signAfterTapOn(table, "b3");
  EXPECT_EQ(RibbonWords(*table.gm), "HIPPOLYTA: WORKERS MAY ONLY MOVE DIAGONALLY");
  const runtime::Object* line = table.app.find("Prompt");
  EXPECT_EQ(line->localScale().x, 1);
  EXPECT_EQ(signAfterTapOn(table, "a3"), "");
  EXPECT_GT(line->localScale().x, 1) << "it draws the eye";
}

TEST_F(Passive, HeraTellsWhoDoesNotWin) {
  MatchTable table({God::Mortal}, {God::Hera});
  for (const char* place : {"b1", "e1", "d4", "e5"}) {
    kelvarion::setHeights(*table.gm->api().currentState, {{"b1", 2}, {"a1", 3}});
    TapPlayer(table).play(place);
    ASSERT_TRUE(table.rest());
  }
  table.gm->Buildings[squareOf("b1")] = 2;
  table.gm->Buildings[squareOf("a1")] = 3;
  TapPlayer(table).play("b1->a1");
  ASSERT_FALSE(table.gm->GameEnd);
  const runtime::Object* bubble = table.app.find("NoMovesNotification(Clone)");
  ASSERT_TRUE(bubble);
  EXPECT_EQ(bubble->child("Why/Text")->get<runtime::Text>()->text, "HERA: NO WORKER WINS AT THE EDGE");
}

// The Harpies carry her down again, and still nobody else may move up.
TEST_F(Passive, AthenaHoldsEverybodyBelowWhereverHerStepEnds) {
  MatchTable table({God::Athena}, {God::Harpies});
  place(table);
  for (const char* action : {"d2->e2", "Tile-d2", "b4->b5", "Tile-a5", "e2->d2,d2=>a2", "Tile-a1"}) {
    EXPECT_FLOAT_EQ(shine(0), 0) << action;
    TapPlayer(table).play(action);
    ASSERT_TRUE(table.rest());
  }
  table.frames(20);
  EXPECT_FLOAT_EQ(shine(0), 1);
}

TEST_F(Passive, AdonisAttractsOnlyWhoCanReachHim) {
  for (const bool canReach : {false, true}) {
    MatchTable table({God::Adonis});
    place(table);
    for (const char* action : {"b3->a3", "Tile-a2", "Select a3", canReach ? "Select b4" : "Select d1"}) {
      TapPlayer(table).play(action);
      ASSERT_TRUE(table.rest());
    }
    table.frames(40);
    EXPECT_EQ(table.app.allByTag("AdonisEffect").size(), canReach ? 2u : 0u);
    EXPECT_FLOAT_EQ(shine(0), canReach);
  }
}

TEST_F(Passive, TheMedalShinesForWhoeverIsHeld) {
  struct Held {
    God god, by;
    std::vector<const char*> played;
  };
  const Held cases[] = {
      {God::Apollo,  // he could only climb in somebody's place
       God::Persephone,
       {"a1", "e5", "b1", "d4", "a1->b2", "Tile-c3", "d4->c3", "Tile-d4", "e5->d4", "Tile-e4", "b1->c2", "Tile-d1"}},
      {God::Clio,  // she stands on her own token
       God::Aphrodite,
       {"b3", "d3", "b5", "e5", "b3->b4", "Tile-c4", "e5->e4", "Tile-e5", "b4->c4", "Tile-d5", "e4->e3", "Tile-e4"}}};
  for (const Held& c : cases) {
    MatchTable table({c.god}, {c.by});
    for (const char* action : c.played) {
      TapPlayer(table).play(action);
      ASSERT_TRUE(table.rest()) << action;
    }
    table.frames(20);
    EXPECT_FLOAT_EQ(shine(1), 1) << namesOf(c.god).card;
  }
}

TEST_F(Passive, HypnusPutsTheHighestOfThreeToSleep) {
  MatchTable table({God::Graeae}, {God::Hypnus});
  const auto asleep = [&](std::initializer_list<const char*> actions) {
    for (const char* action : actions) {
      TapPlayer(table).play(action);
      EXPECT_TRUE(table.rest()) << action;
    }
    table.frames(20);
    EXPECT_FLOAT_EQ(shine(1), float(table.app.allComponents<HypnusEffect>().size()));
    return shine(1) == 1;
  };
  EXPECT_FALSE(asleep({"b3", "d3", "e5", "a5", "b5", "b3->b2", "Tile-c3 using d3", "a5->a4", "Tile-a5"}));
  EXPECT_TRUE(asleep({"b2->c3", "Tile-d4 using d3", "a4->a3", "Tile-a4"}));
  EXPECT_FALSE(asleep({"d3->d4", "Tile-e4 using e5", "a3->a2", "Tile-a3"})) << "two stand on the same level";
}

TEST_F(Passive, AphroditeHoldsWhoeverStandsNextToHer) {
  MatchTable table({God::Mortal}, {God::Aphrodite});
  place(table);
  EXPECT_FLOAT_EQ(shine(1), 1);
  const auto rings = [&] { return table.app.allByTag("AphroditeEffect").size(); };
  EXPECT_EQ(rings(), 4u);  // two pairs
  for (const char* action : {"b3->c3", "Tile-b3"}) TapPlayer(table).play(action);
  ASSERT_TRUE(table.rest());
  table.frames(100);
  EXPECT_EQ(rings(), 0u) << "she moves as she likes";
}

}  // namespace
