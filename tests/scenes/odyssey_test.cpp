// The campaign as its players use it: from the first island into a match, and back to what was won there.
#include "scenes/odyssey.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <set>

#include "app/godselect/versus_panels.h"
#include "app/shell/glory_pips.h"
#include "app/title/lasting_objects.h"
#include "match/catalogue/achievements.h"
#include "match/catalogue/campaign.h"
#include "match/catalogue/developer.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/player_prefs.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/challenges.h"
#include "match/services/leaving.h"
#include "match/services/reports.h"
#include "runtime/driver.h"
#include "runtime/store.h"
#include "runtime/widgets.h"
#include "scenes/god_selection.h"
#include "scenes/main_menu.h"
#include "scenes/match_scene.h"

using namespace runtime;
using enum OdysseyLevelNodeState;

namespace {

class Odyssey : public testing::Test {
 protected:
  Odyssey() : game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3}) {
    WriteStartDefaults();
    setting::rulesRead = true;
    WriteMatchDefaults();
    scenes::addMatchScene(app);
    scenes::addGodSelection(app);
    scenes::addOdyssey(app);
    scenes::addMainMenu(app);
    app.addScene("ModeSelect", [](App&) {});
    CreateLastingObjects(app);
  }
  static const CampaignNode& node(God god) { return *campaign::nodeOf(god); }
  static std::string island(God god) { return campaign::nameOf(node(god)); }

  void open(double wait = 2) {
    game.open("Odyssey");
    game.run(wait);  // the cover is gone
  }
  void openMatches(God god) {
    ASSERT_TRUE(game.tap(island(god)));
    game.run(1.2);
    ASSERT_TRUE(game.shown(island(god) + "_MENU"));
  }
  // As the match tells it, without playing.
  void win(God god, int match) {
    setting::odysseyLevelNode = campaign::nodeKey(node(god));
    setting::odysseyLevel = campaign::matchKey(node(god), match);
    campaign::recordWin();
  }
  bool isOpen(God god) { return game.object(island(god)).child("PodiumImageParent")->get<CanvasGroup>()->opacity > 0; }

  Driver game;
  App& app = game.app();
};

TEST_F(Odyssey, LeadsIntoAMatchAndBackToTheNextIslands) {
  open();
  game.tap(island(God::Atlas));
  game.run(1);
  EXPECT_FALSE(game.shown(island(God::Atlas) + "_MENU")) << "it is locked";
  openMatches(God::Minotaur);
  EXPECT_EQ(game.text("Match0/Versus"), "ATLAS");
  EXPECT_EQ(game.text("Match1/Badge"), "MODEST");
  game.run(0.3);
  EXPECT_TRUE(game.shown("HelpBtn")) << "it answers here, too";
  game.tap("Match1");
  game.run(0.5);
  EXPECT_EQ(setting::odysseyLevel(), "") << "only after the first one";

  game.tap("Match0");
  game.key("Escape");  // too late
  ASSERT_TRUE(game.runUntil([] { return GameManager::current() != nullptr; }, 10));
  game.run(4);
  GameManager& gm = *GameManager::current();
  EXPECT_TRUE(gm.Odyssey);
  EXPECT_EQ(gm.m_Players[0].GodName, God::Minotaur);
  EXPECT_EQ(gm.m_Players[1].GodName, God::Atlas);
  EXPECT_EQ(setting::seat(1).cpu(), setting::Controller::CPU1);

  campaign::recordWin();
  LeaveMatch(gm);
  ASSERT_TRUE(game.runUntil([&] { return app.sceneName() == "Odyssey"; }, 10));
  game.run(1);
  EXPECT_FALSE(isOpen(God::Atlas)) << "its path is drawn when the player can see it";
  game.run(8);
  EXPECT_TRUE(isOpen(God::Atlas) && isOpen(God::Artemis));
  EXPECT_FALSE(isOpen(God::Apollo));
  openMatches(God::Artemis);
  game.key("Escape");
  game.run(2);
  EXPECT_FALSE(game.shown(island(God::Artemis) + "_MENU"));
  game.key("Escape");
  game.run(0.1);
  EXPECT_EQ(app.sceneName(), "ModeSelect");
}

TEST_F(Odyssey, WhoHasNeverPlayedReadsTheRulesFirst) {
  setting::rulesRead = false;
  for (const bool first : {true, false}) {
    open();
    openMatches(God::Minotaur);
    game.tap("Match0");
    ASSERT_TRUE(game.runUntil([] { return GameManager::current() != nullptr; }, 10));
    game.run(6);
    EXPECT_EQ(game.shown("RulesCard(Clone)"), first);
    if (first) {
      EXPECT_FALSE(GameManager::current()->GridCreated) << "the match waits";
      game.tap("RulesCard(Clone)/Card/Start");
      game.run(0.35);
      game.tap("RulesCard(Clone)/Card/Start");  // it still fades
      game.run(3);
      EXPECT_FALSE(game.shown("RulesCard(Clone)"));
      EXPECT_FALSE(app.findComponent<CharacterSelectVersusPanels>()->done) << "now the gods' powers are read";
      game.run(9);
    }
    EXPECT_TRUE(GameManager::current()->GridCreated);
  }
}

// What was won is kept from the first moment on, however the player leaves, and celebrated once.
TEST_F(Odyssey, RewardsAreGivenOnce) {
  win(God::Minotaur, 0);
  win(God::Artemis, 0);
  win(God::Hephaestus, 0);
  game.open("Odyssey");
  game.frames(2);
  EXPECT_TRUE(setting::godWon("Hephaestus")());
  EXPECT_EQ(campaign::stateOf(node(God::Charon)), AVAILABLE);

  win(God::Hephaestus, 1);
  open(3);
  EXPECT_TRUE(game.shown("TrophyVictoryPrefab(Clone)"));
  EXPECT_TRUE(campaign::hasTrophy(node(God::Hephaestus)));
  open(3);
  EXPECT_FALSE(game.shown("TrophyVictoryPrefab(Clone)"));

  win(God::Urania, 0);
  win(God::Urania, 1);
  open(3.5);
  EXPECT_EQ(game.text("GodUnlockPopupPrefab(Clone)/Panel/Title/Text"), "GOD\nUNLOCKED!");
  game.key("Escape");
  game.run(2);
  EXPECT_FALSE(game.shown("GodUnlockPopupPrefab(Clone)"));
  EXPECT_EQ(app.sceneName(), "Odyssey");

  // A match that was started and lost gives nothing.
  setting::odysseyLevelNode = campaign::nodeKey(node(God::Dionysus));
  setting::odysseyLevel = campaign::matchKey(node(God::Dionysus), 1);
  open();
  EXPECT_FALSE(setting::godWon("Dionysus")());
}

// After the last victory there are still feats to be met.
TEST_F(Odyssey, AWonMatchCanBePlayedAgainAndItsFeatIsToldOnce) {
  for (const CampaignNode& each : campaign::nodes())
    for (int match = 0; match < int(each.matches.size()); ++match) win(each.god, match);
  open(4);
  setting::newOdysseyCompleted = 0;
  setting::lastOdysseyChallengeNode = island(God::Pan);
  open(4);
  Reports::news->clear();
  for (const bool first : {true, false}) {
    openMatches(God::Pan);
    EXPECT_EQ(game.text("Match0/Play"), "PLAY AGAIN");
    game.tap("Match0");
    ASSERT_TRUE(game.runUntil([] { return GameManager::current() != nullptr; }, 10));
    game.run(4);
    GameManager& gm = *GameManager::current();
    EXPECT_EQ(campaign::hasChallenge(node(God::Pan)), !first);
    gm.challenges().unlock(God::Pan, 0);
    EXPECT_TRUE(campaign::hasChallenge(node(God::Pan)));
    game.run(0.5);
    EXPECT_EQ(game.shown("TrophyNotice(Clone)/Plate"), first);
    if (first) EXPECT_EQ(game.text("TrophyNotice(Clone)/Plate"), "SILVER TROPHY: PAN");
    campaign::recordWin();
    LeaveMatch(gm);
    ASSERT_TRUE(game.runUntil([&] { return app.sceneName() == "Odyssey"; }, 10));
    game.run(3);
    EXPECT_FALSE(game.shown("TrophyVictoryPrefab(Clone)") || game.shown("GodUnlockPopupPrefab(Clone)"));
  }
}

TEST_F(Odyssey, ATrophyIsToldInOneLine) {
  open();
  Object& notice = app.createFrom("TrophyNotice");
  auto& line = *notice.getInChildren<Text>();
  for (const char* language : {"English", "Italian"}) {
    app.setLanguage(language);
    for (const CampaignNode& each : campaign::nodes())
      for (const char* cup : {"_odyssey", "_challenge"}) {
        line.text = newsOf("achievement_" + namesOf(each.god).achievement + cup);
        EXPECT_LT(line.extent().y, 1.5f * line.shownSize()) << line.text;
        EXPECT_LE(line.extent().x, line.object().get<Box>()->wholeSize().x + 1) << line.text;
      }
  }
}

TEST_F(Odyssey, ATouchBringsATrophyToItsIslandAtOnce) {
  win(God::Minotaur, 0);
  open(9);
  win(God::Minotaur, 1);
  open(2.5);
  EXPECT_TRUE(game.shown("TrophyVictoryPrefab(Clone)"));
  EXPECT_FALSE(game.shown(island(God::Minotaur) + "/PodiumImageParent/TrophyImage"));
  EXPECT_FALSE(game.shown("TrophyNotice(Clone)/Plate")) << "first one looks at the trophy";
  game.tapAt({960, 300});
  game.run(0.5);
  EXPECT_FALSE(game.shown("TrophyVictoryPrefab(Clone)"));
  EXPECT_TRUE(game.shown(island(God::Minotaur) + "/PodiumImageParent/TrophyImage"));
  EXPECT_EQ(game.text("TrophyNotice(Clone)/Plate"), "GOLDEN TROPHY: MINOTAUR");
  openMatches(God::Minotaur);
}

// Land and name take the tap as the round plate does; where two islands overlap the nearer one is meant.
TEST_F(Odyssey, AnIslandIsMoreThanItsPlate) {
  win(God::Minotaur, 0);
  open(9);
  const auto at = [&](God god, Vec2 off) {
    const Vec3 p = game.object(island(god)).position();
    return Vec2{p.x, p.y} + off;
  };
  for (const Vec2 off : {Vec2{-120, 40}, {120, 60}, {0, -88}}) {
    game.tapAt(at(God::Atlas, off));
    game.run(1.2);
    EXPECT_TRUE(game.shown(island(God::Atlas) + "_MENU")) << off.x << " " << off.y;
    game.key("Escape");
    game.run(2);
  }
  const float before = game.object("MapContent").get<Box>()->anchored().y;
  game.drag(at(God::Atlas, {-100, 40}), at(God::Atlas, {-100, 240}));
  game.run(1.2);
  EXPECT_GT(game.object("MapContent").get<Box>()->anchored().y, before + 100);
  EXPECT_FALSE(game.shown(island(God::Atlas) + "_MENU"));
}

// While the camera is still on its way back from one island the next one can be chosen already.
TEST_F(Odyssey, TheMapCanBeUsedAsSoonAsItIsSeen) {
  win(God::Minotaur, 0);
  open(9);
  const Vec3 place = game.object(island(God::Atlas)).position();
  for (const double after : {0.3, 0.7, 1.1, 1.7})
    for (const God next : {God::Minotaur, God::Atlas}) {
      openMatches(God::Minotaur);
      game.tap("Back");
      game.run(after);
      openMatches(next);
      game.run(1);
      EXPECT_EQ(game.object("ZoomCover").get<CanvasGroup>()->opacity, 1) << after;
      game.tap("Back");
      game.run(2);
      const Vec3 now = game.object(island(God::Atlas)).position();
      EXPECT_NEAR(now.x, place.x, 0.1) << after;
      EXPECT_NEAR(now.y, place.y, 0.1) << after;
    }
  for (const double after : {0.1, 0.7}) {
    openMatches(God::Minotaur);
    game.tap("Back");
    game.run(after);
    game.tap("HelpBtn");
    game.run(0.5);
    EXPECT_TRUE(game.shown("OdysseyRewardPopupPrefab(Clone)")) << after;
    game.key("Escape");
    game.run(2);
  }
  openMatches(God::Minotaur);
  for (int taps = 0; taps < 3; ++taps) {
    game.tap("Back");
    game.run(0.2);
  }
  EXPECT_EQ(app.sceneName(), "Odyssey") << "he only meant to close the challenge";
  game.run(0.5);
  game.tap("Back");
  game.run(0.1);
  EXPECT_EQ(app.sceneName(), "ModeSelect");
}

TEST_F(Odyssey, AnIslandTappedWhileTheMapFadesInIsOpened) {
  open(0.5 + 0.6);
  game.tap(island(God::Minotaur));
  game.run(2.5);
  EXPECT_TRUE(game.shown(island(God::Minotaur) + "_MENU"));
}

TEST_F(Odyssey, AMatchCanBeStartedAsSoonAsItIsSeen) {
  for (const bool onTheIsland : {true, false}) {
    open();
    setting::odysseyLevel = "";
    const Vec3 at = game.object(island(God::Minotaur)).position();
    game.tap(island(God::Minotaur));
    game.run(0.7);
    if (onTheIsland)
      game.tapAt({at.x, at.y});
    else
      game.tap("Match0");
    game.run(0.1);
    EXPECT_EQ(setting::odysseyLevel() == "", onTheIsland) << "a second tap on the island starts no match";
  }
}

TEST_F(Odyssey, AClosedIslandShakesItsLock) {
  open();
  for (const God god : {God::Atlas, God::Hephaestus}) {
    ASSERT_TRUE(game.tap(island(god)));
    game.run(0.1);
    EXPECT_GT(std::abs(game.object(island(god)).child("Lock")->localAngles().z), 1) << island(god);
  }
}

// The settings' file may lose lines.
TEST_F(Odyssey, WhatIsWonComesBackWhenItsEntryIsLost) {
  for (const CampaignNode& each : campaign::nodes())
    for (int match = 0; match < int(each.matches.size()); ++match) win(each.god, match);
  open();
  const auto entries = {"ODYSSEYCastor & Pollux", "achievement_theseus_odyssey", "achievement_heroic",
                        "achievement_descension"};
  for (const std::string entry : entries) {
    EXPECT_EQ(PlayerPrefs::GetString(entry), "UNLOCKED");
    app.store().remove(entry + "_encryption_check");
  }
  Reports::news->clear();
  open();
  for (const char* entry : entries) EXPECT_EQ(PlayerPrefs::GetString(entry), "UNLOCKED") << entry;
  EXPECT_TRUE(Reports::news->empty() && !app.find("TrophyNotice(Clone)")) << "it was told when it was won";
}

TEST_F(Odyssey, WhereNoPathLeadsOnNoneIsPromised) {
  for (const God god : {God::Clio, God::Pegasus}) {
    setting::Whole{{campaign::nodeKey(node(god))}} = int(AVAILABLE);
    setting::lastOdysseyChallengeNode = island(god);
    open();
    openMatches(god);
    EXPECT_EQ(game.object("Reward0").get<Picture>()->visible, god == God::Clio);
  }
}

TEST_F(Odyssey, SomeMatchesLetThePlayerChoose) {
  win(God::Minotaur, 0);
  win(God::Atlas, 0);
  open(9);
  openMatches(God::Atlas);
  EXPECT_EQ(game.text("Match0/Player") + " " + game.text("Match0/Versus"), "YOU PLAY ATLAS AGAINST HEPHAESTUS");
  EXPECT_EQ(game.text("Match1/Player") + " " + game.text("Match1/Versus"), "PICK YOUR GOD AGAINST ATLAS");
  game.tap("Match2/Portrait");
  EXPECT_EQ(game.text("PowerCard/Panel/Name"), "Artemis") << "of a match that is still closed, too";
  game.tap("PowerCard");
  game.tap("Reward2");
  game.run(0.5);
  EXPECT_EQ(game.text("OdysseyRewardPopupPrefab(Clone)/Panel/Message"),
            "WIN THIS CHALLENGE TO EARN <size=140><color=#FFCC00>ATLAS</color></size>' TROPHY!");
  game.key("Escape");
  game.run(0.5);
  EXPECT_TRUE(game.shown(island(God::Atlas) + "_MENU"));
  game.tap("Match1");
  game.run(0.1);
  EXPECT_EQ(app.sceneName(), "CharacterSelect");
  EXPECT_EQ(setting::odysseyFirstGod(), "Atlas");
}

TEST_F(Odyssey, SentencesGiveNamesTheirArticle) {
  for (const CampaignNode& each : campaign::nodes()) win(each.god, 0);
  setting::newOdysseyCompleted = 0;
  setting::lastOdysseyChallengeNode = island(God::Harpies);
  const auto promise = [&](const char* reward) {
    game.tap(reward);
    game.run(0.5);
    const std::string words = game.text("OdysseyRewardPopupPrefab(Clone)/Panel/Message");
    game.key("Escape");
    game.run(0.5);
    return words;
  };
  struct Case {
    const char *language, *opponent, *god, *trophy;
  };
  const std::string gold = "<size=140><color=#FFCC00>", end = "</color></size>";
  for (const Case& c : {Case{"English", "PICK YOUR GOD AGAINST THE HARPIES", "UNLOCK *THE\u00A0HARPIES*!",
                             "EARN *THE\u00A0HARPIES*' TROPHY!"},
                        Case{"Italian", "SCEGLI UNA DIVINITÀ CONTRO LE ARPIE", "SBLOCCARE *LE\u00A0ARPIE*!",
                             "IL TROFEO *DELLE\u00A0ARPIE*!"}}) {
    app.setLanguage(c.language);
    open(5);
    openMatches(God::Harpies);
    EXPECT_EQ(game.text("Match1/Player") + " " + game.text("Match1/Versus"), c.opponent);
    for (const auto& [reward, words] : {std::pair{"Reward1", c.god}, std::pair{"Reward2", c.trophy}}) {
      std::string marked = promise(reward);
      for (const std::string& mark : {gold, end})
        if (const auto at = marked.find(mark); at != marked.npos) marked.replace(at, mark.size(), "*");
      EXPECT_TRUE(marked.ends_with(words)) << marked;
    }
  }
}

TEST_F(Odyssey, TheMapScrollsAsFarAsThePlayerHasCome) {
  open();
  const auto scroll = [&] { return game.object("MapContent").get<Box>()->anchored().y; };
  const float before = scroll();
  game.drag({500, 400}, {500, 700});
  EXPECT_GT(scroll(), before + 200) << "by the open sea";
  for (int i = 0; i < 12; ++i) game.drag({500, 200}, {500, 1000});
  game.run(2);
  EXPECT_EQ(scroll(), -8910 + 160) << "one section beyond his own";
}

TEST_F(Odyssey, ItOpensWithTheNextIslandsInSight) {
  for (const float aspect : {4 / 3.f, 16 / 9.f, 844 / 390.f}) {
    app.setAspect(aspect);
    open();
    for (const CampaignNode& near : campaign::nodes()) {
      if (near.section != 1 || near.god == God::Urania) continue;
      for (const Vec2 corner : game.object(campaign::nameOf(near)).get<Box>()->corners())
        EXPECT_TRUE(corner.y >= 0 && corner.y <= app.screenHeight()) << campaign::nameOf(near) << " at " << aspect;
    }
  }
}

// Each earned point counts once, whether the player waits for it or not.
TEST_F(Odyssey, EarnedGloryIsNeverLost) {
  const auto earn = [&](int points) {
    setting::gloryPoints = 5;
    open();
    app.createFrom("OnlineGloryRewardMessagePrefab", app.find("Canvas"))
        .get<OnlineGloryRewardMessagePopup>()
        ->Init(points);
    game.run(1);
  };
  earn(6);
  EXPECT_EQ(setting::gloryPoints(), 11) << "stored before he reads of it";
  EXPECT_EQ(game.text("GloryMeterBack/Points"), "5");
  game.tap("OnlineGloryRewardMessagePrefab(Clone)/Panel/Continue");
  game.run(0.3);
  EXPECT_FALSE(game.shown("OnlineGloryRewardMessagePrefab(Clone)/Panel")) << "it would cover the meter";
  game.run(1.4);
  const int shown = std::stoi(game.text("GloryMeterBack/Points"));
  EXPECT_TRUE(shown > 5 && shown < 11) << "the meter fills as the points land";
  game.run(4);
  EXPECT_EQ(game.text("GloryMeterBack/Points"), "11");
  EXPECT_FALSE(game.shown("OnlineGloryRewardMessagePrefab(Clone)"));
  earn(3);
  game.tap("OnlineGloryRewardMessagePrefab(Clone)/Panel/Continue");
  game.run(1.4);
  open();
  EXPECT_EQ(game.text("GloryMeterBack/Points"), "8");
}

TEST_F(Odyssey, ItsButtonsTravelDownTheMap) {
  win(God::Minotaur, 0);
  open(9);
  const auto scroll = [&] { return game.object("MapContent").get<Box>()->anchored().y; };
  const float before = scroll();
  game.tap("Downwards");
  game.run(1);
  EXPECT_GT(scroll(), before + 500);
  game.tap("Downwards");
  game.run(1);
  EXPECT_FALSE(game.shown("Downwards")) << "further than that nobody has come";
  for (int i = 0; i < 2; ++i) game.tap("Upwards"), game.run(1);
  EXPECT_LT(scroll(), before + 100);
}

TEST_F(Odyssey, ItsButtonsLeaveNoIslandOut) {
  for (const CampaignNode& each : campaign::nodes()) setting::Whole{{campaign::nodeKey(each)}} = int(COMPLETE);
  setting::lastOdysseyChallengeNode = island(God::Minotaur);
  for (const float aspect : {4 / 3.f, 16 / 9.f, 2.25f}) {
    app.setAspect(aspect);
    open(3);
    std::set<God> seen;
    for (int stop = 0; stop < 60; ++stop) {
      for (const CampaignNode& each : campaign::nodes())
        if (const float y = game.object(campaign::nameOf(each)).position().y; y > 90 && y < app.screenHeight() - 90)
          seen.insert(each.god);
      if (!game.shown("Downwards")) break;
      game.tap("Downwards");
      game.run(1.2);
    }
    EXPECT_FALSE(game.shown("Downwards"));
    EXPECT_EQ(seen.size(), campaign::nodes().size()) << aspect;
  }
}

TEST_F(Odyssey, OnlyWhatIsNearIsKeptAsPixels) {
  for (const CampaignNode& island : campaign::nodes()) setting::Whole{{campaign::nodeKey(island)}} = int(COMPLETE);
  setting::lastOdysseyChallengeNode = island(God::Minotaur);
  open(3);
  const auto isKept = [&](const char* region) { return game.object(region).get<Picture>()->visible; };
  EXPECT_TRUE(isKept("Region23") && !isKept("Region1"));
  for (int i = 0; i < 16 && game.shown("Downwards"); ++i) game.tap("Downwards"), game.run(1.2);
  EXPECT_TRUE(!isKept("Region23") && isKept("Region1"));
}

// Developers try out what a win does.
TEST_F(Odyssey, AMatchCanBeWonWithoutPlayingByDevelopersOnly) {
  setting::simulateOdysseyMatch = true;
  for (const bool developer : {true, false}) {
    withDeveloperTools = developer;
    open(4);
    if (!developer) game.run(9);
    openMatches(developer ? God::Minotaur : God::Atlas);
    game.tap("Match0");
    game.run(0.5);
    EXPECT_EQ(campaign::stateOf(node(developer ? God::Minotaur : God::Atlas), 0), developer ? COMPLETE : AVAILABLE);
  }
}

TEST(CampaignHelp, CanBeAFilm) {
  const std::filesystem::path folder = testing::TempDir() + "help" + std::to_string(getpid());
  std::filesystem::create_directories(folder);
  std::ofstream(folder / "services.cfg") << "page.campaign = film:Rules\n";
  {
    Driver game({.dataFolder = folder.string(), .assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3});
    WriteStartDefaults();
    scenes::addMatchScene(game.app());
    scenes::addOdyssey(game.app());
    CreateLastingObjects(game.app());
    game.open("Odyssey");
    game.run(3);
    game.tap("HelpBtn");
    game.run(0.6);
    EXPECT_EQ(game.text("Fullscreen Player/Title"), "BASIC RULES");
    EXPECT_FALSE(game.shown("HelpBtn"));
    game.key("Escape");
    game.run(0.6);
    EXPECT_FALSE(game.shown("Fullscreen Player/Title"));
    EXPECT_TRUE(game.shown("HelpBtn"));
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
