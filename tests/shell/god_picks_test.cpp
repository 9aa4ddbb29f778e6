// Who may be offered and drawn, over the shipped god list.
#include "app/godselect/god_picks.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "match/catalogue/letters.h"
#include "runtime/app.h"
#include "runtime/words.h"

namespace {

using setting::PickMode;

class GodPicksTest : public testing::Test {
 protected:
  runtime::App app{{.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 1}};
  CharacterSelectRecord gods = GodList();

  int id(std::string_view name) const { return gods.getID(name); }
  const CharacterSelectData& god(int i) const { return gods.data.at(std::size_t(i)); }
  std::set<std::string> shown() const {
    std::set<std::string> names;
    for (const auto& g : gods.data)
      if (g.visible) names.insert(g.name);
    return names;
  }
};

constexpr SetFilter kOnlyHeroes{false, false, false, true}, kOnlyPromo{false, false, true, false},
    kNoHeroes{true, true, true, false}, kNone{false, false, false, false};

TEST_F(GodPicksTest, DrawnPairsAreNeverForbiddenNorEmpty) {
  const PickRules cases[] = {
      {.mode = PickMode::Local},
      {.mode = PickMode::Local, .sets = kOnlyHeroes},
      {.mode = PickMode::ChooseGodRandom},
      {.mode = PickMode::ChooseGodRandom, .sets = kOnlyPromo},
      {.mode = PickMode::ChooseGodRandom, .sets = kOnlyHeroes},
      {.mode = PickMode::MultiplayerLobby, .privateRoom = true},
  };
  for (const PickRules& rules : cases) {
    GodPicks picks(gods, rules);
    for (unsigned seed = 0; seed < 3000; ++seed) {
      app.randomSource.seed(seed);
      if (seed % 100 == 0) picks.ChooseVisible(true);
      // Both draws of a screen: at its start, and with both players on the random tile.
      const int first = picks.randomOf(picks.GetRandomGods(id("Random")));
      const std::array<int, 2> drawn = picks.RandomPair();
      ASSERT_NE(drawn[0], drawn[1]) << god(drawn[0]).name << " against himself, seed " << seed;
      for (const auto& [one, other] : {drawn, std::array{picks.randomOf(picks.GetRandomGods(first)), first}}) {
        const std::string pair = god(one).name + " and " + god(other).name + ", seed " + std::to_string(seed);
        ASSERT_TRUE(picks.mayMeet(one, other)) << pair;
        for (const int i : {one, other}) {
          ASSERT_TRUE(god(i).name != "Mortal" && god(i).name != "Random") << pair;
          ASSERT_TRUE(god(i).isavailable || rules.mode == PickMode::ChooseGodRandom) << pair;
          ASSERT_TRUE(rules.mode == PickMode::Local || picks.passesSets(god(i))) << pair;
        }
      }
    }
  }
}

TEST_F(GodPicksTest, AtTheTableChanceDealsWhoeverCanBeChosen) {
  for (const SetFilter& sets : {SetFilter{}, kOnlyPromo, kOnlyHeroes, kNoHeroes}) {
    const GodPicks choice(gods, {.mode = PickMode::ChooseGodChoose, .sets = sets});
    std::set<int> offered, dealt;
    for (int i = 0; i < int(gods.data.size()); ++i)
      if (god(i).name != "Mortal" && choice.isOffered(i)) offered.insert(i);
    GodPicks chance(gods, {.mode = PickMode::ChooseGodRandom, .sets = sets});
    for (int draw = 0; draw < 2000; ++draw)
      for (const int i : chance.RandomPair()) dealt.insert(i);
    EXPECT_EQ(dealt, offered);
  }
}

TEST_F(GodPicksTest, BalancedPairsComeFromTheCheckedSets) {
  for (const SetFilter& sets : {SetFilter{}, kOnlyPromo, kOnlyHeroes, kNoHeroes}) {
    GodPicks picks(gods, {.mode = PickMode::ChooseGodRandom, .sets = sets});
    for (unsigned seed = 0; seed < 300; ++seed) {
      app.randomSource.seed(seed);
      const auto [first, second] = picks.BalancedPair();
      ASSERT_TRUE(first >= 0 && second >= 0) << "seed " << seed;
      ASSERT_TRUE(picks.mayMeet(first, second) && picks.passesSets(god(first)) && picks.passesSets(god(second)))
          << god(first).name << " and " << god(second).name;
      ASSERT_EQ(FavouriteLine(god(first), god(second)), "EVEN MATCH");
    }
  }
  GodPicks none(gods, {.mode = PickMode::ChooseGodRandom, .sets = kNone});
  EXPECT_EQ(none.BalancedPair(), (std::array{id("Mortal"), id("Mortal")}));
}

TEST_F(GodPicksTest, SetsAndHeroes) {
  struct Case {
    const char* god;
    SetFilter sets;
    bool passes, isOffered;  // a hero may be held back although his set is checked
  };
  CharacterSelectData& atlas = gods.data[std::size_t(id("Atlas"))];
  atlas.ishero = true;
  for (const Case& c : {Case{"Apollo", kNoHeroes, true, true},
                        {"Apollo", kOnlyPromo, false, false},
                        {"Achilles", kNoHeroes, false, false},
                        {"Achilles", kOnlyHeroes, true, true},
                        {"Atlas", kNoHeroes, true, false},
                        {"Atlas", kOnlyHeroes, true, true},
                        {"Random", {}, false, false}}) {
    const GodPicks picks(gods, {.mode = PickMode::ChooseGodChoose, .sets = c.sets});
    EXPECT_EQ(picks.isOffered(id(c.god)), c.isOffered) << c.god;
    if (god(id(c.god)).name != "Random") {
      EXPECT_EQ(picks.passesSets(god(id(c.god))), c.passes) << c.god;
    }
  }
}

TEST_F(GodPicksTest, CampaignGodsAreClosedInTheCampaignOnly) {
  const auto won = [](const CharacterSelectData& g) { return g.name == "Castor & Pollux"; };
  for (int mode = 0; mode <= int(PickMode::ChooseGodChoose2); ++mode) {
    const GodPicks picks(gods, {.mode = PickMode(mode), .won = won});
    const bool closes = mode == int(PickMode::Odyssey) || mode == int(PickMode::Standard);
    EXPECT_EQ(picks.IsPackLocked(id("Achilles")), closes) << mode;
    EXPECT_FALSE(picks.IsPackLocked(id("Castor & Pollux")) || picks.IsPackLocked(id("Apollo"))) << mode;
  }
  // They stand at the end of the list.
  GodPicks picks(gods, {.mode = PickMode::Odyssey, .won = won});
  app.setLanguage("Italian");
  picks.SortForGrid();
  EXPECT_EQ(god(0).name, "Mortal");
  EXPECT_LT(id("Zeus"), id("Achilles"));
  EXPECT_LT(id("Castor & Pollux"), id("Zeus"));
  EXPECT_LT(id("Hades"), id("Apollo")) << "Ade comes before Apollo";
}

TEST_F(GodPicksTest, Drafts) {
  for (unsigned seed = 0; seed < 300; ++seed) {
    app.randomSource.seed(seed);
    for (const bool privateRoom : {false, true}) {
      GodPicks lobby(gods, {.mode = PickMode::MultiplayerLobby, .privateRoom = privateRoom});
      lobby.ChooseVisible(true);
      ASSERT_EQ(shown().size(), 12u);
      ASSERT_EQ(shown().contains("Mortal"), privateRoom);
    }
    GodPicks companion(gods, {.mode = PickMode::ChooseGodDraft, .sets = kNoHeroes});
    companion.ChooseVisible(true);
    ASSERT_EQ(shown().size(), 12u);
    ASSERT_FALSE(shown().contains("Mortal") || shown().contains("Random") || shown().contains("Achilles"));
  }
  // Who comes back finds the same gods, unless a new draft was asked for.
  GodPicks picks(gods, {.mode = PickMode::ChooseGodDraft});
  const auto before = shown();
  picks.ChooseVisible(false);
  EXPECT_EQ(shown(), before);
  picks.ChooseVisible(true);
  EXPECT_NE(shown(), before);

  GodPicks heroes(gods, {.mode = PickMode::ChooseGodDraft, .sets = kOnlyHeroes});
  heroes.ChooseVisible(true);
  EXPECT_EQ(shown().size(), std::size_t(std::ranges::count_if(gods.data, &CharacterSelectData::ishero)));
  // Too few gods make a smaller draft instead of an endless one.
  std::erase_if(gods.data, [](const auto& g) { return g.ishero && g.name != "Jason"; });
  heroes.ChooseVisible(true);
  EXPECT_EQ(shown(), std::set<std::string>{"Jason"});
}

TEST_F(GodPicksTest, TellsWhoIsFavoured) {
  const auto line = [&](const CharacterSelectData& first, const CharacterSelectData& second, const char* language) {
    app.setLanguage(language);
    return FavouriteLine(first, second);
  };
  EXPECT_EQ(line(god(id("Apollo")), god(id("Random")), "English"), "");
  EXPECT_EQ(line(god(id("Mortal")), god(id("Apollo")), "English"), "") << "nobody has counted these";
  int favourites = 0;
  for (const auto& first : gods.data)
    for (const auto& second : gods.data) {
      const std::string english = line(first, second, "English"), italian = line(first, second, "Italian");
      ASSERT_EQ(english.empty(), italian.empty());
      if (english.empty() || english == "EVEN MATCH") continue;
      const auto& favourite = italian.ends_with(" " + runtime::upper(first.nameITA)) ? first : second;
      ASSERT_TRUE((" " + english).find(" " + runtime::upper(favourite.nameENG) + " ") != english.npos)
          << english << ", " << italian;
      ++favourites;
    }
  EXPECT_GT(favourites, 0);
}

TEST(Letters, AreComparedAsPeopleTypeThem) {
  EXPECT_EQ(PlainLetters("Può l’altro"), PlainLetters("PUO L'ALTRO"));
  EXPECT_EQ(WithoutMarks("<size=110><b>Your Move:</b></size>\nx"), "Your Move:\nx");
}

}  // namespace
