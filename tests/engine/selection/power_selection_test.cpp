#include "engine/rules/selection/power_selection.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <set>

#include "engine/rules/selection/power_names.h"
#include "engine/rules/selection/power_stats.h"

namespace kelvarion {
namespace {

using namespace KelvarionPowerSelection;
using Names = std::vector<std::string>;

TEST(PowerNames, FindEitherNameExactly) {
  const std::pair<const char*, const KelvarionPowers*> names[] = {
      {"APOLLO", &power(Powers::APOLLO)},
      {"Apollo", &power(Powers::APOLLO)},
      {"CASTOR_POLLUX", &power(Powers::CASTOR_POLLUX)},
      {"Castor_pollux", &power(Powers::CASTOR_POLLUX)},
      {"Caryatids2", &power(Powers::CARYATIDS2)},
      {"apollo", nullptr},
      {"APOLLO ", nullptr},
      {"CastorPollux", nullptr},
      {"MORTAL", nullptr},
      {"", nullptr},
  };
  for (const auto& [name, row] : names) EXPECT_EQ(toPower(name), row) << name;
  EXPECT_EQ(GetEnumByName("Europa_talus"), Powers::EUROPA_TALUS);
  EXPECT_THROW(GetEnumByName("Mortal"), std::out_of_range);
  EXPECT_THROW(GetByName("APOLLO"), std::out_of_range);
}

TEST(PowerFilter, LetsPassWhatFits) {
  using Row = KelvarionPowers;
  const auto all = [](const Row&) { return true; };
  const auto none = [](const Row&) { return false; };
  const auto hero = [](const Row& p) { return (p.flags & F_HERO) != 0; };
  const auto playable = [](const Row& p) { return !(p.powerFlags & PF_UNIMPLEMENTED); };
  const auto experimental = [](const Row& p) { return (p.flags & F_BAN_EXPERIMENTAL) != 0; };
  const std::pair<const char*, std::function<bool(const Row&)>> filters[] = {
      {"", all},
      {" () ", all},
      {"SHOWABLE", [&](const Row& p) { return playable(p) && !experimental(p); }},
      {"PLAYABLE", playable},
      {"PLAYABLE-Experimental", [&](const Row& p) { return playable(p) && !experimental(p); }},
      {"PLAYABLE 3P", [&](const Row& p) { return playable(p) && !hero(p) && !(p.flags & F_BAN3P); }},
      {"Man", [](const Row& p) { return p.enumValue == Powers::MAN; }},
      {"MAN", none},
      {"Hero", hero},
      {"Hero|-Hero", all},
      {"Hero|", all},
      {"- (Hero | Experimental)", [&](const Row& p) { return !hero(p) && !experimental(p); }},
      {"--Hero", hero},
      {"Hero)", none},
  };
  for (const auto& [filter, fits] : filters) {
    Names expected;
    for (const Row& row : POWER_TABLE)
      if (fits(row)) expected.emplace_back(row.displayName);
    std::ranges::sort(expected);
    EXPECT_EQ(powerList(filter), expected) << filter;
  }
  EXPECT_EQ(powerList("BASE_SET").size(), 30u);
  EXPECT_EQ(powerList("BASE_SET -Unimplemented").size(), 28u);
  EXPECT_EQ(powerList("SHOWABLE").front(), "Achilles");
  EXPECT_EQ(powerList("SHOWABLE").back(), "Zeus");
  EXPECT_EQ(powerList("Jason|Limus|Apollo"), (Names{"Apollo", "Jason", "Limus"}));
}

TEST(PowerFilter, SaysWhereItIsMalformed) {
  const std::pair<std::string, const char*> filters[] = {
      {"(Hero", "Unmatched parens"},
      {"Hero ) x", "Invalid character at ) x"},
      {"Hero & Man", "Invalid character at & Man"},
      {std::string(1000000, '('), "Nested too deeply"},
      {std::string(1000000, '-') + "Hero", "Nested too deeply"},
  };
  for (const auto& [filter, message] : filters) {
    try {
      parse(filter);
      ADD_FAILURE() << message;
    } catch (const ParseException& e) {
      EXPECT_STREQ(e.what(), message);
    }
  }
}

TEST(PowerBans, GiveTheirReasonsOnce) {
  const std::pair<Names, const char*> combinations[] = {
      {{"MAN", "man"}, ""},
      {{"DAEDALUS", "MAN"}, ""},
      {{"DAEDALUS", "DAEDALUS"}, "* Only one master of the Labyrinth.  (Incompatible.)\n"},
      {{"DAEDALUS", "ARIADNE"}, "* Only one master of the Labyrinth.  (Incompatible.)\n"},
      {{"AEOLUS", "AEOLUS_TURN"}, "* Only use one Aeolus at a time.\n"},
      {{"CLIO", "NEMESIS"}, "* Clio is invulnerable to Nemesis when on her spaces.\n"},
      {{"CHRONUS", "CHRONUS"}, "* Both players would win at the same time.\n"},
      {{"GAIA", "CIRCE"}, "* Circe's opponent can't have extra workers.  (Incompatible.)\n"},
      {{"BELLEROPHON", "MAN", "MAN"}, "* It is too easy to force hero powers to be used in 3p games.\n"},
  };
  for (const auto& [names, reasons] : combinations) {
    EXPECT_EQ(validateCombination(names), reasons) << names[0] << " " << names[1];
  }
  EXPECT_THROW(validateCombination(Names{"MAN", "MORTAL"}), std::out_of_range);
}

TEST(RandomPowers, AreValidAndRepeatable) {
  EXPECT_EQ(randomPowers(2, Names{}, 1), (Names{"Man", "Man"}));
  EXPECT_EQ(randomPowers(2, "Daedalus|Ariadne", 1), (Names{"Man", "Man"})) << "nothing but banned pairs";
  EXPECT_EQ(randomPowers(4, "Aphrodite", 1), (Names(4, "Man"))) << "not for four players";

  std::set<Names> drawn;
  const Names threes = powerList("3P (PLAYABLE)");
  for (int seed = 0; seed < 100; ++seed) {
    const Names names = randomPowers(3, "PLAYABLE", seed);
    EXPECT_EQ(names, randomPowers(3, "PLAYABLE", seed));
    EXPECT_EQ(validateCombination(names), "");
    for (const std::string& name : names) EXPECT_TRUE(std::binary_search(threes.begin(), threes.end(), name)) << name;
    drawn.insert(names);
  }
  EXPECT_GT(drawn.size(), 90u);
}

TEST(PowerStats, AreConsistent) {
  using namespace KelvarionPowerStats;
  for (int r = 0; r < SIZE; ++r) {
    for (int c = 0; c < SIZE; ++c) {
      const float share = statMatrix(r, c);
      EXPECT_EQ(std::isnan(share), std::isnan(statMatrix(c, r))) << indexNames[r] << " " << indexNames[c];
      if (r == c || !powerAt(r) || !powerAt(c)) {
        EXPECT_TRUE(std::isnan(share));
      } else if (!std::isnan(share)) {
        EXPECT_TRUE(0 <= share && share <= 1);
      }
    }
  }
  for (const std::string& name : powerList("BASE_SET|PROMO|VELTHARN"))
    EXPECT_GE(indexOf(GetEnumByName(name)), 0) << name;
}

TEST(BalancedPairs, LieWithinTheBand) {
  EXPECT_EQ(chooseFromStats("Apollo", 0, 0.5, 1), Names{});
  EXPECT_EQ(chooseFromStats("Harpies|Maenads", 0, 0.5, 1), Names{}) << "banned";
  EXPECT_EQ(chooseFromStats("((", 0, 0.5, 1), Names{});

  // Achilles wins 0.45 when he moves first, Adonis 0.7.
  for (int seed = 0; seed < 20; ++seed) {
    EXPECT_EQ(chooseFromStats("Achilles|Adonis", 0, 0.15, seed), (Names{"Achilles", "Adonis", "Adonis"}));
    EXPECT_EQ(chooseFromStats("Achilles|Adonis", 0.15, 0.5, seed), (Names{"Adonis", "Achilles", "Adonis"}));
  }

  std::map<std::string, int> firsts;
  for (int seed = 0; seed < 2000; ++seed) {
    const Names pair = chooseFromStats("(BASE_SET|PROMO|VELTHARN)", 0, 0.15, seed);
    ASSERT_EQ(pair.size(), 3u);
    EXPECT_TRUE(pair[2] == pair[0] || pair[2] == pair[1]);
    ++firsts[pair[0]];
  }
  EXPECT_TRUE(firsts.contains("CastorPollux") && firsts.contains("EuropaTalus"));
  EXPECT_FALSE(firsts.contains("Chaos")) << "can't be played";
}

}  // namespace
}  // namespace kelvarion
