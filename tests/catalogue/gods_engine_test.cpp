// The god list and the rules engine keep their own tables of gods. Here they must agree.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/rules/powers.h"
#include "engine/rules/selection/power_selection.h"
#include "engine/rules/selection/power_stats.h"
#include "match/catalogue/gods.h"
#include "match/catalogue/gods_list.h"
#include "runtime/app.h"

namespace {

class GodsAndEngineTest : public testing::Test {
 protected:
  runtime::App app{runtime::AppOptions{.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 1}};
};

TEST_F(GodsAndEngineTest, EveryGodIsAPowerAndEveryOfferedPowerAGod) {
  std::set<std::string_view> known;
  for (const auto& god : GodList().data) {
    const GodNames& names = namesOf(findGod(&GodNames::list, god.name).value());
    if (names.enginePower.empty()) continue;  // the pick at random
    const auto power = std::ranges::find(kelvarion::POWER_TABLE, names.enginePower, &kelvarion::KelvarionPowers::name);
    ASSERT_NE(power, kelvarion::POWER_TABLE.end()) << god.name;
    known.insert(power->name);
    EXPECT_EQ(std::string_view(power->displayName), names.engineDisplay);
    EXPECT_EQ(god.isavailable, !(power->powerFlags & kelvarion::PF_UNIMPLEMENTED)) << god.name;
    EXPECT_EQ(god.ishero, (power->flags & kelvarion::F_HERO) != 0) << god.name;
    EXPECT_FALSE(power->flags & kelvarion::F_BAN_EXPERIMENTAL) << god.name;
  }
  const std::set<std::string_view> engineOnly{"GAIA", "OLDHERA", "PERSEUS"};
  for (const auto& power : kelvarion::POWER_TABLE) {
    if (power.flags & kelvarion::F_BAN_EXPERIMENTAL) continue;
    EXPECT_EQ(known.contains(power.name), !engineOnly.contains(power.name)) << power.name;
  }
}

// Screens read the bans of the list, the engine refuses by its own.
TEST_F(GodsAndEngineTest, BothBanTheSamePairs) {
  const auto bans = [](const CharacterSelectData& god, const CharacterSelectData& other) {
    return std::ranges::find(god.banNames, other.name) != god.banNames.end();
  };
  const auto powerOf = [](const CharacterSelectData& god) {
    return namesOf(findGod(&GodNames::list, god.name).value()).enginePower;
  };
  for (const auto& first : GodList().data) {
    for (const auto& second : GodList().data) {
      if (powerOf(first).empty() || powerOf(second).empty()) continue;
      const std::vector<std::string> pair{powerOf(first), powerOf(second)};
      const std::string reason = kelvarion::KelvarionPowerSelection::validateCombination(pair);
      EXPECT_EQ(bans(first, second), !reason.empty()) << first.name << ", " << second.name << ": " << reason;
    }
  }
}

TEST_F(GodsAndEngineTest, SetsAndStatisticsNameTheSameGods) {
  std::map<std::string, std::set<std::string>> sets;
  for (const auto& god : GodList().data) {
    const GodNames& names = namesOf(findGod(&GodNames::list, god.name).value());
    if (names.statistics.empty()) continue;
    sets[god.BoardGamePack].insert(names.engineDisplay);
    EXPECT_NE(std::ranges::find(kelvarion::KelvarionPowerStats::indexNames, names.statistics),
              kelvarion::KelvarionPowerStats::indexNames.end())
        << names.statistics;
  }
  for (const auto& [set, word] : {std::pair("Base", "BASE_SET"), {"Promo", "PROMO"}, {"Veltharn", "VELTHARN"}}) {
    const auto powers = kelvarion::KelvarionPowerSelection::powerList(word);
    EXPECT_EQ(sets[set], std::set<std::string>(powers.begin(), powers.end())) << set;
  }
}

}  // namespace
