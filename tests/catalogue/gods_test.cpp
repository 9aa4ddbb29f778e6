#include "match/catalogue/gods.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>

#include "match/catalogue/cards.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/texts.h"
#include "match/catalogue/weekly_god.h"
#include "runtime/app.h"

namespace {

runtime::AppOptions withAssets() { return {.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 1}; }

std::string shippedFile() {
  std::ostringstream text;
  text << std::ifstream(PROJECT_FOLDER "/assets/gods.txt", std::ios::binary).rdbuf();
  return text.str();
}

std::string replaced(std::string text, std::string_view what, std::string_view by) {
  const auto at = text.find(what);
  if (at == std::string::npos) throw std::logic_error("not in the text: " + std::string(what));
  return text.replace(at, what.size(), by);
}

TEST(Gods, IrregularSpellings) {
  const GodNames& twins = namesOf(God::CastorPollux);
  EXPECT_EQ(twins.handOff, "CASTOR & POLLUX");
  EXPECT_EQ(twins.card, "Castor and Pollux");
  EXPECT_EQ(twins.enginePower, "CASTOR_POLLUX");
  EXPECT_EQ(twins.engineDisplay, "Castor_pollux");
  EXPECT_EQ(twins.statistics, "CastorPollux");
  EXPECT_EQ(twins.menu, "Castor_and_Pollux");
  EXPECT_EQ(twins.achievement, "castor_and_pollux");
  const GodNames& mortal = namesOf(God::Mortal);
  EXPECT_EQ(mortal.list, "Mortal");
  EXPECT_EQ(mortal.card, "Human");
  EXPECT_EQ(mortal.menu, "Human");
  EXPECT_EQ(mortal.playedAs, "MAN");
  EXPECT_EQ(namesOf(God::Hecate).playedAs, "MAN");
  EXPECT_EQ(namesOf(God::Chaos).playedAs, "");
  EXPECT_EQ(findGod(&GodNames::card, ""), std::nullopt);  // Hydra and Nyx have no card
  EXPECT_EQ(findGod(&GodNames::card, "apollo"), std::nullopt);
}

TEST(Gods, EverySpellingLeadsBackToItsGod) {
  for (auto place :
       {&GodNames::list, &GodNames::handOff, &GodNames::card, &GodNames::enginePower, &GodNames::engineDisplay,
        &GodNames::statistics, &GodNames::menu, &GodNames::campaignNode, &GodNames::achievement}) {
    for (int i = 0; i < kGods; ++i) {
      const God god = static_cast<God>(i);
      const std::string& name = namesOf(god).*place;
      EXPECT_TRUE(name.empty() || findGod(place, name) == god) << name;
    }
  }
}

class GodListTest : public testing::Test {
 protected:
  runtime::App app{withAssets()};
  CharacterSelectRecord& list = GodList();
  const CharacterSelectData& entry(std::string_view name) { return list.data.at(list.getID(name)); }
};

TEST_F(GodListTest, HoldsWhatTheScreensCountOn) {
  std::map<std::string, int> packs;
  std::set<std::string> english, italian;
  for (const auto& god : list.data) {
    ++packs[god.Pack];
    english.insert(god.nameENG);
    italian.insert(god.nameITA);
    EXPECT_EQ(god.visible, god.isavailable);
    const GodNames& names = namesOf(findGod(&GodNames::list, god.name).value());
    EXPECT_TRUE(god.isavailable || names.campaignNode.empty()) << god.name << " has an island";
  }
  EXPECT_GE(packs["Base"], 2);  // a draft opens with two of them
  // Screens find gods by the name they show.
  EXPECT_EQ(english.size(), list.data.size());
  EXPECT_EQ(italian.size(), list.data.size());
}

TEST_F(GodListTest, BansStandOnBothSides) {
  for (const auto& god : list.data) {
    for (const std::string& name : god.banNames) {
      const auto& back = entry(name).banNames;
      EXPECT_NE(std::find(back.begin(), back.end(), god.name), back.end()) << name << " must ban " << god.name;
    }
  }
}

// The marks of a text must open and close in order; everything else is left to the eye.
std::string faultIn(const std::string& text) {
  if (text.find("\xEF\xBF\xBD") != std::string::npos) return "a lost letter";
  if (text.find_first_of("'`\"") != std::string::npos) return "a typewriter's apostrophe or quotation mark";
  if (text.find("  ") != std::string::npos) return "two blanks";
  if (text.back() != '.') return "no full stop";
  std::vector<std::string> open;
  for (std::size_t at = 0; (at = text.find('<', at)) != std::string::npos;) {
    const auto end = text.find_first_of("=>", at);
    const std::string mark = text.substr(at + 1, end - at - 1);
    if (mark[0] != '/') {
      open.push_back("/" + mark);
    } else if (open.empty() || open.back() != mark) {
      return "<" + mark + "> closes nothing";
    } else {
      open.pop_back();
    }
    at = end;
  }
  return open.empty() ? "" : "<" + open.back() + "> is missing";
}

TEST_F(GodListTest, EveryGodHasSoundTextsInBothLanguages) {
  for (const auto& god : list.data) {
    const bool plain = god.name == "Mortal" || god.name == "Random";
    for (const auto& text : {god.descriptionENG, god.descriptionITA}) {
      EXPECT_EQ(faultIn(text), "") << text;
      EXPECT_EQ(text.starts_with("<size=110><b>"), !plain) << text;
    }
    EXPECT_NE(god.descriptionENG, god.descriptionITA);
    const bool earnable = !namesOf(findGod(&GodNames::list, god.name).value()).achievement.empty();
    EXPECT_EQ(god.SilverAchievementENG.empty(), !earnable && god.name != "Circe") << god.name;
    if (god.SilverAchievementENG.empty()) continue;
    EXPECT_EQ(faultIn(god.SilverAchievementENG), "") << god.SilverAchievementENG;
    EXPECT_EQ(faultIn(god.SilverAchievementITA), "") << god.SilverAchievementITA;
  }
}

TEST_F(GodListTest, CurrentTextsFollowTheLanguage) {
  const auto& atlas = entry("Atlas");
  EXPECT_EQ(atlas.description, "<size=110><b>Your Build:</b></size>\r\nYour Worker may build a dome at any level.");
  app.setLanguage("Italian");
  for (const auto& god : list.data) {
    EXPECT_EQ(god.description, god.descriptionITA);
    EXPECT_EQ(god.SilverAchievement, god.SilverAchievementITA);
  }
  app.setLanguage("Latin");
  EXPECT_EQ(atlas.description, atlas.descriptionITA);
  ChangeLanguage("English");
  EXPECT_EQ(atlas.description, atlas.descriptionENG);
}

TEST_F(GodListTest, ToolsPutTextsBack) {
  CharacterSelectData stranger;
  stranger.name = "Hades & Sons";
  stranger.SilverAchievement = stranger.PackENG = "x";
  list.data.push_back(stranger);
  auto& maenads = list.data.at(list.getID("maenads"));
  maenads.SilverAchievement = maenads.PackENG = maenads.nameENG = "x";
  for (auto tool : {"SetSilverAchievement", "SetGodPackENG", "SetGodNameENG"}) RunGodTextTool(tool, list);
  EXPECT_EQ(maenads.SilverAchievement, "Win with your power.");
  EXPECT_EQ(maenads.PackENG, "Odyssey");
  EXPECT_EQ(maenads.nameENG, "Maenads");
  EXPECT_EQ(list.data.back().SilverAchievement, "");  // no goal is known
  EXPECT_EQ(list.data.back().PackENG, "x");           // left alone
  EXPECT_EQ(list.data.back().nameENG, "Hades & Sons");
}

TEST_F(GodListTest, SortsAndFinds) {
  list.SortByID();
  EXPECT_EQ(list.data.front().name, "Mortal");
  EXPECT_EQ(list.data.back().name, "Random");
  EXPECT_EQ(list.getID("castor & pollux"), 59);
  EXPECT_EQ(list.getID("Castor and Pollux"), -1);
  list.RemoveAt(0);
  EXPECT_EQ(list.data.front().name, "Ares");
  EXPECT_THROW(list.RemoveAt(100), std::out_of_range);
}

// An edited file says where it went wrong.
TEST(GodFile, FaultsAreNamedWithTheirLine) {
  const std::string file = shippedFile();
  const struct {
    const char *what, *by, *fault;
  } cases[] = {
      {"[Ares]", "[Aries]", "there is no god \"Aries\""},
      {"[Ares]", "[Apollo]", "a second entry for Apollo"},
      {"[Ares]", "[Ares", "] is missing"},
      {"id = 2\n", "id = 3\n", "id must be"},
      {"id = 2\n", "id = two\n", "id must be"},
      {"italian = Ares\n", "", "Ares needs an Italian name"},
      {"pack = Sky", "pack = Sly", "unknown pack \"Sly\""},
      {"hero = yes", "hero = true", "yes or no"},
      {"when = Your Move", "when = Your Mood", "unknown heading \"Your Mood\""},
      {"bans = Nemesis", "bans = Nemesys", "there is no god \"Nemesys\""},
      {"  it = Nessun potere.\n", "", "Mortal needs its texts in both languages"},
      {"  it = Nessun Lavoratore può muoversi direttamente controvento.\n", "",
       "Aeolus needs a text under each heading"},
      {"italian = Ares", "italiano = Ares", "unknown key \"italiano\""},
      {"[Random]", "# [Random]", "Zeus has \"italian\" twice"},
  };
  for (const auto& c : cases) {
    try {
      ReadGodList(replaced(file, c.what, c.by), "gods.txt");
      ADD_FAILURE() << "accepted: " << c.by;
    } catch (const std::runtime_error& error) {
      EXPECT_NE(std::string(error.what()).find(c.fault), std::string::npos) << error.what();
      const std::string start = file.substr(0, file.find(c.what));
      const auto line = std::count(start.begin(), start.end(), '\n') + 1;
      const int named = std::stoi(std::string(error.what()).substr(sizeof("gods.txt:") - 1));
      EXPECT_NEAR(named, line, 20) << error.what();
    }
  }
  EXPECT_THROW(ReadGodList("", "gods.txt"), std::runtime_error);  // no god at all
}

class CardsTest : public GodListTest {
 protected:
  CardsTest() {
    cards = &app.create("GameManager").add<Cards>();
    cards->begin();
  }
  Cards* cards;
};

TEST_F(CardsTest, LiesOutEveryCardAtItsPlace) {
  for (const std::string& name : cards->Names) EXPECT_NE(name, "") << "ids of gods without a card come last";
  for (const auto& [place, name] : std::map<int, std::string>{{0, "Human"}, {26, "Charybdis"}, {65, "Pegasus"}}) {
    EXPECT_EQ(cards->GodCards[place]->name(), name);
    EXPECT_EQ(cards->GodCards[place]->tag(), "Card");
    EXPECT_FALSE(cards->GodCards[place]->active());
  }
  EXPECT_EQ(cards->Descriptions[0], "No power.");
  EXPECT_EQ(cards->Descriptions[4], "Your Build: Your Worker may build a dome at any level.");
  int unsupported = 0;
  for (const auto& text : cards->Descriptions) unsupported += text.starts_with("NOT SUPPORTED BY ORVU - ");
  EXPECT_EQ(unsupported, 6);
  const int size = cards->size;
  cards->DeploySetofCards(5, 4);
  EXPECT_EQ(cards->size, size);
  cards->DeploySetofCards(size, size + 1);  // no card has the last number
  EXPECT_EQ(cards->Names.back() + cards->Descriptions.back(), "");
}

TEST_F(CardsTest, FindsAndPairsGodsHoweverTheyAreWritten) {
  EXPECT_EQ(cards->FindIdByName("castor & pollux"), "Castor and Pollux");
  EXPECT_EQ(cards->FindIdByName("HUMAN"), "Human");
  EXPECT_EQ(cards->FindIdByName("MORTAL"), "");  // callers know it as the human
  EXPECT_EQ(cards->FindIdByName("Nyx"), "");
  EXPECT_TRUE(Cards::CheckGodCompatible("Human", "APOLLO"));
  EXPECT_TRUE(Cards::CheckGodCompatible("Mortal", "Castor and Pollux"));
  EXPECT_FALSE(Cards::CheckGodCompatible("Harpies", "MAENADS"));
  EXPECT_FALSE(Cards::CheckGodCompatible("Bia", "Bia"));
  EXPECT_TRUE(Cards::CheckGodCompatible("Pan", "Pan"));
  EXPECT_FALSE(Cards::CheckGodCompatible("Apollo", "Nobody"));
  EXPECT_TRUE(Cards::CheckIfHero("Achilles"));
  EXPECT_FALSE(Cards::CheckIfHero("achilles"));
  EXPECT_TRUE(Cards::CheckIfVeltharn("Castor & Pollux"));
  EXPECT_FALSE(Cards::CheckIfVeltharn("Castor and Pollux"));
  EXPECT_TRUE(Cards::CheckIfChaosDeck("Minotaur"));
  EXPECT_FALSE(Cards::CheckIfChaosDeck("Zeus"));
}

TEST(WeeklyGod, TakesTurnsWithTheOthers) {
  CharacterSelectRecord gods;
  for (const auto& [name, pack, available] : {std::tuple{"Zeus", "Base", true},
                                              {"Mortal", "", true},
                                              {"Eros", "Heroes", true},
                                              {"Bia", "", true},
                                              {"Clio", "Odyssey", true},
                                              {"Chaos", "Heroes", false},
                                              {"Adonis", "Heroes", true}}) {
    auto& god = gods.data.emplace_back();
    god.name = name, god.Pack = pack, god.isavailable = available;
  }
  const char* turns[] = {"Eros", "Adonis", "Bia", "Eros", "Adonis"};
  for (int week = 0; week < 5; ++week) EXPECT_EQ(weekly_god::in(week, gods), turns[week]) << week;
  EXPECT_EQ(weekly_god::in(3, {}), "");
  EXPECT_EQ(weekly_god::dayOfYear({2026, 1, 1, 0, 0, 0, 0}), 1);
  EXPECT_EQ(weekly_god::dayOfYear({2028, 12, 31, 0, 0, 0, 0}), 366);
}

}  // namespace
