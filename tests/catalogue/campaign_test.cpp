#include "match/catalogue/campaign.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>
#include <string>

#include "match/catalogue/gods_list.h"
#include "match/catalogue/player_prefs.h"
#include "runtime/app.h"

namespace {

using enum OdysseyLevelNodeState;

class CampaignTest : public testing::Test {
 protected:
  runtime::App app{runtime::AppOptions{.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 1}};

  void play(const CampaignNode& node, int match, bool won) {
    PlayerPrefs::SetString("OdysseyLevelNode", campaign::nodeKey(node));
    PlayerPrefs::SetString("OdysseyLevel", campaign::matchKey(node, match));
    if (won) campaign::recordWin();
  }
};

TEST_F(CampaignTest, TheWholeMapCanBePlayedFromTheFirstIsland) {
  campaign::openFirstNode();
  std::set<const CampaignNode*> reached;
  for (bool more = true; more;) {
    more = false;
    for (const CampaignNode& node : campaign::nodes()) {
      if (campaign::stateOf(node) != AVAILABLE) continue;
      EXPECT_TRUE(campaign::openConnected(node).empty()) << "not before a match is won";
      play(node, 0, true);
      for (const CampaignNode* next : campaign::openConnected(node)) EXPECT_TRUE(reached.insert(next).second);
      for (const God next : node.opens) EXPECT_TRUE(reached.contains(campaign::nodeOf(next)));
      EXPECT_TRUE(campaign::openConnected(node).empty()) << "only once";
      more = true;
    }
  }
  EXPECT_EQ(reached.size(), campaign::nodes().size() - 1) << "all but the first";
}

TEST_F(CampaignTest, MatchesKeepToTheRulesOfTheGodList) {
  std::map<God, int> first, trophy;
  for (const CampaignNode& node : campaign::nodes()) {
    const auto& list = GodList();
    const CharacterSelectData& god = list.data[std::size_t(list.getID(namesOf(node.god).list))];
    EXPECT_EQ(god.Pack == "Odyssey", node.wonHere) << god.name;
    for (const CampaignMatch& match : node.matches) {
      if (match.playerChooses()) continue;
      EXPECT_NE(match.versus, node.god);
      const std::string& other = namesOf(match.versus).list;
      EXPECT_EQ(std::ranges::count(god.banNames, other), 0) << god.name << " may not face " << other;
      EXPECT_EQ(std::ranges::count(list.data[std::size_t(list.getID(other))].banNames, god.name), 0) << god.name;
    }
    ++first[node.matches.front().versus];
    ++trophy[node.matches.back().versus];
    EXPECT_TRUE(std::ranges::is_sorted(node.matches, {}, &CampaignMatch::level)) << god.name;
  }
  for (const auto& opponents : {first, trophy}) {
    EXPECT_EQ(opponents.size(), campaign::nodes().size());
    EXPECT_TRUE(std::ranges::all_of(opponents, [](const auto& entry) { return entry.second == 1; }));
  }
}

TEST_F(CampaignTest, AWinIsRecordedUnderTheKeysOfTheMatchThatWasStarted) {
  const CampaignNode& twins = *campaign::nodeOf(God::CastorPollux);
  play(twins, 1, false);
  EXPECT_EQ(campaign::stateOf(twins), LOCKED) << "a lost match changes nothing";
  EXPECT_EQ(campaign::lastStarted()->match, 1);

  play(twins, 1, true);
  EXPECT_EQ(PlayerPrefs::GetInt("OdysseyLevel_07_B_Castor&Pollux_STATE"), 2);
  EXPECT_EQ(PlayerPrefs::GetInt("OdysseyLevel_07_B_Castor&Pollux_MENU_STATE_1"), 2);
  EXPECT_EQ(PlayerPrefs::GetInt("NewOdysseyCompleted"), 1);
  PlayerPrefs::SetInt("NewOdysseyCompleted", 0);
  play(twins, 1, true);
  EXPECT_EQ(PlayerPrefs::GetInt("NewOdysseyCompleted"), 0) << "only the first time";
  play(twins, 0, true);
  EXPECT_EQ(PlayerPrefs::GetInt("NewOdysseyCompleted"), 1);

  campaign::unlockGod(twins);
  campaign::earnTrophy(twins);
  EXPECT_EQ(PlayerPrefs::GetString("ODYSSEYCastor & Pollux"), "UNLOCKED");
  EXPECT_EQ(PlayerPrefs::GetString("achievement_castor_and_pollux_odyssey"), "UNLOCKED");
  EXPECT_FALSE(campaign::hasChallenge(twins));
}

TEST_F(CampaignTest, WithoutAStartedMatchNothingIsRecorded) {
  const auto changes = [&] { return PlayerPrefs::HasKey("NewOdysseyCompleted") || PlayerPrefs::HasKey(""); };
  campaign::recordWin();
  EXPECT_FALSE(changes());
  PlayerPrefs::SetString("OdysseyLevel", "OdysseyLevel_04_A_Medusa_MENU_STATE_2");
  campaign::recordWin();
  EXPECT_FALSE(changes());
}

}  // namespace
