// Challenges: which positions meet them, who may earn them, and what is kept.
#include <gtest/gtest.h>

#include "match/catalogue/player_prefs.h"
#include "match/services/challenges.h"
#include "match/turn/match_end.h"
#include "match_table.h"
#include "tap_player.h"

namespace {

std::string keyOf(God god) { return "achievement_" + namesOf(god).achievement + "_challenge"; }
bool earned(God god) { return PlayerPrefs::GetString(keyOf(god)) == "UNLOCKED"; }

// Two people in a match of the campaign, with workers on a1, b2 and d4, e5.
struct Campaign : testing::Test {
  Campaign() {
    gm.Odyssey = true;
    for (const char* cell : {"a1", "b2", "d4", "e5"}) TapPlayer(table).play(cell), table.rest();
    gm.activeplayer = 0;
  }
  // Rows from the far side to the near one, as one sees the board: 5 to 1.
  void build(const std::string& rows) {
    for (std::size_t row = 0; row < 5; ++row)
      for (std::size_t x = 0; x < 5; ++x) gm.Buildings[{int(x) - 2, 2 - int(row)}] = rows[6 * row + x] - '0';
  }
  bool meets(God god) {
    PlayerPrefs::DeleteKey(keyOf(god));
    gm.m_Players[0].GodName = god;
    gm.challenges().step();
    return earned(god);
  }

  MatchTable table;
  GameManager& gm = *table.gm;
};

TEST_F(Campaign, TheBoardMeetsChallenges) {
  struct Case {
    God god;
    const char *almost, *met;
  };
  const Case cases[] = {
      {God::Ares, "10000 01000 00200 00010 00001", "00002 00020 00200 02000 20000"},
      {God::Hera, "00000 04440 04340 04440 00000", "00000 04440 04440 04440 00000"},
      {God::Hypnus, "00001 00000 00000 00000 00000", "00002 00000 00000 00000 00000"},
      // A square beside both workers counts twice.
      {God::Pan, "00000 00000 13100 12300 21100", "00000 00000 11000 32100 21100"},
      {God::Pegasus, "00000 00000 00000 03000 20000", "00000 00000 00000 03000 30000"},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(namesOf(c.god).card);
    build(c.almost);
    EXPECT_FALSE(meets(c.god));
    build(c.met);
    EXPECT_TRUE(meets(c.god));
  }
}

// What was done in the match decides, but only for the winner.
TEST_F(Campaign, VictoriesMeetChallenges) {
  struct Case {
    God god;
    void (*spoil)(GameManager&);
    void (*mend)(GameManager&);
  };
  const Case cases[] = {
      {God::Aeolus,
       [](GameManager& m) {
         m.AeolusWindPlaced = {2, 0};
       },
       [](GameManager& m) {
         m.AeolusWindPlaced = {1, 9};
       }},
      {God::Clio,
       [](GameManager& m) {
         m.InspirationTokenPosition[0] = {{0, 0}};
       },
       [](GameManager& m) { m.InspirationTokenPosition[0].clear(); }},
      {God::EuropaTalus,
       [](GameManager& m) {
         m.TalusTokenPosition = {{{0, 0}, 1}};
       },  // never placed, but the other's is
       [](GameManager& m) {
         m.TalusTokenPosition = {{{0, 0}, 0}};
       }},
      {God::Hermes,
       [](GameManager& m) {
         m.HermesMovedFromInitialPosition[0] = {true, true};
       },
       [](GameManager& m) {
         m.HermesMovedFromInitialPosition[0] = {true, false};
       }},
      {God::Limus,
       [](GameManager& m) {
         m.DidIBuildLevel3OrDome = {false, true};
       },
       [](GameManager& m) {
         m.DidIBuildLevel3OrDome = {true, false};
       }},
      {God::Morpheus, [](GameManager& m) { m.GodMorpheusNumberofNectarTokens[0] = 5; },
       [](GameManager& m) { m.GodMorpheusNumberofNectarTokens[0] = 6; }},
  };
  build("11111 11111 11311 11111 11111");
  for (const Case& c : cases) {
    SCOPED_TRACE(namesOf(c.god).card);
    gm.GameEnd = gm.m_Players[0].isWinner = true;
    c.spoil(gm);
    EXPECT_FALSE(meets(c.god));
    c.mend(gm);
    gm.GameEnd = false;
    EXPECT_FALSE(meets(c.god));
    gm.GameEnd = true;
    gm.m_Players[0].isWinner = false;
    EXPECT_FALSE(meets(c.god));
    gm.m_Players[0].isWinner = true;
    EXPECT_TRUE(meets(c.god));
  }
  // The same board, from both sides.
  EXPECT_TRUE(meets(God::Demeter));
  EXPECT_FALSE(meets(God::Persephone));
  gm.Buildings[squareOf("e5")] = 0;
  EXPECT_TRUE(meets(God::Persephone));
  EXPECT_FALSE(meets(God::Heracles));
  for (const char* cell : {"a2", "b1"}) gm.Buildings[squareOf(cell)] = 4;
  gm.Buildings[squareOf("b2")] = 4;
  EXPECT_TRUE(meets(God::Heracles));  // a corner has three neighbours only
}

TEST_F(Campaign, OnceASeatHoweverOftenOneMeetsIt) {
  build("00000 04440 04440 04440 00000");
  ASSERT_TRUE(meets(God::Hera));
  EXPECT_FALSE(meets(God::Hera));  // not even reported again
  gm.challenges().ResetAchievementsVariables(true);
  EXPECT_FALSE(meets(God::Hera));
  gm.activeplayer = 1;
  gm.m_Players[1].GodName = God::Hera;
  gm.challenges().step();
  EXPECT_TRUE(earned(God::Hera));
}

TEST_F(Campaign, WhoMayEarnThem) {
  const Challenges& challenges = gm.challenges();
  gm.m_Players[1].isCPUOriginal = true;
  EXPECT_TRUE(challenges.CanISubmitAnAchievement(0));
  EXPECT_FALSE(challenges.CanISubmitAnAchievement(1));
  EXPECT_FALSE(challenges.CanISubmitAnAchievement(-1));
  gm.Odyssey = false;
  EXPECT_FALSE(challenges.CanISubmitAnAchievement(0));

  // Online each device watches its own player, also while he controls the other one.
  gm.Multiplayer = true;
  gm.OriginalLocalPlayerId = 1;
  gm.LocalPlayerId = 0;
  EXPECT_FALSE(challenges.CanISubmitAnAchievement(0));
  EXPECT_TRUE(challenges.CanISubmitAnAchievement(1));
  PlayerPrefs::SetString("PrivateRoom", "True");
  EXPECT_FALSE(challenges.CanISubmitAnAchievement(1));
}

// What lasts a turn goes when its god moves again. What Medea did is noted under the worker's own player.
TEST_F(Campaign, TurnsBeginWithoutTheLastOnesFeats) {
  gm.AchievementInitialLevel = gm.StartTurn.AchievementFinalLevel = 3;
  gm.MedeaRemovedBlockPawn = gm.StartTurn.MedeaRemovedBlockPawn = {0, 1};
  gm.AeolusWindPlaced = {2, 2};
  gm.m_Players[0].GodName = God::Medea;
  gm.challenges().ResetAchievementsVariables(false);
  EXPECT_EQ(gm.AchievementInitialLevel, -1);
  EXPECT_EQ(gm.StartTurn.AchievementFinalLevel, -1);
  EXPECT_EQ(gm.MedeaRemovedBlockPawn, (PerSeat<int>{0, -1}));
  EXPECT_EQ(gm.StartTurn.MedeaRemovedBlockPawn, (PerSeat<int>{0, -1}));
  EXPECT_EQ(gm.AeolusWindPlaced, (PerSeat<int>{2, 2}));
}

// Gaea wins without help, one move after she could have had a third worker.
TEST(Challenges, AreEarnedInPlay) {
  MatchTable table({God::Gaea});
  table.gm->Odyssey = true;
  for (const char* action :
       {"d3",      "a3",      "d5",      "c4",      "a3->b3",  "Tile-a2", "c4->b4",  "Tile-c5", "b3->a3",
        "Tile-b2", "b4->c4",  "Tile-b5", "a3->b3",  "Tile-b2", "c4->b4",  "Tile-b5", "b3->a3",  "Tile-b3",
        "b4->c4",  "Tile-b4", "a3->a2",  "Tile-b2", "c4->c5",  "Tile-b4", "d3->c2",  "Tile-b3", "c5->b5",
        "Tile-b4", "a2->b3",  "Dome-b4", "Pass",    "b5->c4",  "Tile-c3", "b3->b2"}) {
    EXPECT_FALSE(earned(God::Gaea));
    TapPlayer(table).play(action);
    ASSERT_TRUE(table.rest()) << action;
    ASSERT_EQ(table.gm->lastAction(), action);
  }
  EXPECT_TRUE(table.gm->GameEnd && earned(God::Gaea));
}

// Three gods' feat is to leave the opponent without a turn.
TEST(Challenges, AreEarnedByHoldingTheOpponent) {
  struct Case {
    God god;
    std::vector<const char*> played;
  };
  const Case cases[] = {
      {God::Hippolyta, {"e1", "e3", "d4", "d2"}},
      {God::Aphrodite, {"e5", "c4", "e3", "d1", "c4->d5", "Tile-d4", "e3->e4", "Tile-d4"}},
      {God::Hades,
       {"d2", "d1", "e3", "c1", "d1->e1", "Tile-d1", "e3->e2", "Tile-d3", "d2->d1", "Tile-d2", "c1->d2", "Tile-d3"}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(namesOf(c.god).card);
    MatchTable table({}, {c.god});
    table.gm->Odyssey = true;
    for (const char* action : c.played) {
      ASSERT_FALSE(table.gm->GameEnd || earned(c.god));
      TapPlayer(table).play(action);
      ASSERT_TRUE(table.rest()) << action;
    }
    EXPECT_TRUE(table.gm->GameEnd && earned(c.god));
  }
}

// Who can't finish his turn is beaten, with his workers where they were. Who gives up makes a present.
TEST(Challenges, AreEarnedAgainstWhoCannotGoOn) {
  struct Case {
    God god;
    Ending why;
    bool isEarned;
  };
  for (const auto& [god, why, isEarned] :
       {Case{God::Limus, Ending::NoMove, true}, Case{God::Limus, Ending::GaveUp, false},
        Case{God::Medusa, Ending::NoMove, false}, Case{God::Persephone, Ending::NoMove, true}}) {
    MatchTable table({}, {god});
    table.gm->Odyssey = true;
    for (const char* place : {"a1", "b2", "d4", "e5"}) TapPlayer(table).play(place), table.rest();
    ASSERT_EQ(table.gm->activeplayer, 0);
    table.gm->ending().resignActivePlayer(why);
    table.rest();
    EXPECT_TRUE(table.gm->GameEnd);
    EXPECT_EQ(earned(god), isEarned) << namesOf(god).card;
  }
}

}  // namespace
