// The god list and the rules engine keep their own tables of gods. Here they must agree.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/rules/powers.h"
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

}  // namespace
