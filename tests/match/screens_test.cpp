#include "match/services/screens.h"

#include <gtest/gtest.h>

#include "match/catalogue/player_prefs.h"
#include "runtime/app.h"

namespace {

using setting::PickMode;
using Entries = std::vector<std::pair<const char*, const char*>>;

class Screens : public testing::Test {
 protected:
  Screens() {
    for (int i = 0; i <= int(Screen::MenuMultiplayer2); ++i)
      app.addScene(std::string(nameOf(Screen(i))), [](runtime::App&) {});
  }
  void open(Screen screen) {
    app.loadScene(nameOf(screen));
    app.frame(0.02);
  }
  runtime::App app;
};

TEST_F(Screens, EachFindsWhatItLooksFor) {
  struct Case {
    Screen from, to;
    Entries before, after;
  };
  const Case cases[] = {
      {Screen::ModeSelect,
       Screen::CharacterSelect,
       {{"TutorialMode", "true"}, {"Odyssey", "true"}},
       {{"TutorialMode", "true"}, {"Odyssey", "false"}, {"Singleplayer", "true"}, {"CharacterSelect", "Local"}}},
      {Screen::ModeSelect,
       Screen::Odyssey,
       {{"CharacterSelect", "Tutorial"}, {"Multiplayer", "true"}},
       {{"CharacterSelect", "Tutorial"}, {"Odyssey", "true"}, {"Singleplayer", "true"}, {"Multiplayer", "false"}}},
      {Screen::CharacterSelect,
       Screen::MenuMultiplayer,
       {{"StartServer", "Started"}},
       {{"StartServer", "Start"}, {"LoadingCanvas", "Play"}}},
      {Screen::SelectPlayers,  // for its list of rooms
       Screen::MenuMultiplayer,
       {{"Multiplayer", "true"}, {"GetRoomList", "Get"}},
       {{"StartServer", ""}, {"GetRoomList", "Get"}}},
      {Screen::CharacterSelect,
       Screen::MainMenu,
       {{"CharacterSelect", "ChooseGodDraft"}, {"IDidLogMatchPressed", "True"}},
       {{"ShowCompanionMenu", "true"},
        {"DoRandomization", "True"},
        {"IDidLogMatchPressed", "False"},
        {"DoLoadSelectGodsPressed", ""}}},
      {Screen::CharacterSelect,
       Screen::MainMenu,
       {{"CharacterSelect", "ChooseGodChoose2"}},
       {{"ShowCompanionMenu", "true"}, {"DoRandomization", ""}, {"DoLoadSelectGodsPressed", "True"}}},
      {Screen::CharacterSelect,
       Screen::MainMenu,
       {{"CharacterSelect", "Standard"}},
       {{"ShowCompanionMenu", ""}, {"DoLoadSelectGodsPressed", ""}}},
      {Screen::CompanionLog,
       Screen::MainMenu,
       {{"IDidLogMatchPressed", "True"}},
       {{"ShowCompanionMenu", "true"}, {"IDidLogMatchPressed", "False"}}},
      {Screen::MainMenu,
       Screen::CompanionLog,
       {},
       {{"IDidLogMatchPressed", "True"}, {"CharacterSelect", "ChooseGodChoose"}}},
      {Screen::CompanionVersus, Screen::CompanionLog, {}, {{"IDidLogMatchPressed", ""}}},
      {Screen::MultiplayerLobby,
       Screen::Kelvarion,
       {{"Odyssey", "true"}, {"TutorialMode", "true"}},
       {{"Multiplayer", "true"}, {"Odyssey", "false"}, {"TutorialMode", "false"}, {"OnlineNumberofPlayers", "2"}}},
      {Screen::MainMenu, Screen::MenuMultiplayer2, {}, {{"StartServer", "Start"}}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(std::string(nameOf(c.from)) + " to " + std::string(nameOf(c.to)));
    PlayerPrefs::DeleteAll();
    open(c.from);
    for (const auto& [key, text] : c.before) PlayerPrefs::SetString(key, text);
    app.clock.scale = 0;  // a pause menu was open
    goTo(c.to);
    app.frame(0.02);
    EXPECT_EQ(app.sceneName(), nameOf(c.to));
    EXPECT_EQ(app.clock.scale, 1);
    for (const auto& [key, text] : c.after) EXPECT_EQ(PlayerPrefs::GetString(key), text) << key;
  }
}

TEST_F(Screens, OneThatDoesNotExistLeavesEverythingAsItWas) {
  runtime::App bare;
  EXPECT_FALSE(exists(Screen::Odyssey));
  EXPECT_THROW(goTo(Screen::Odyssey), std::out_of_range);
  EXPECT_THROW(selectGods(PickMode::Odyssey), std::out_of_range);
  EXPECT_FALSE(setting::odyssey.isStored() || setting::pickMode.isStored());
}

TEST_F(Screens, ACampaignMatchIsHandedOver) {
  setting::tutorialMode = true;
  handOverCampaignMatch(God::CastorPollux, God::Zeus, 4);
  const Entries stored = {{"Player1GodName", "CASTOR & POLLUX"},
                          {"Player2GodName", "ZEUS"},
                          {"Player1CPU", "Human"},
                          {"Player2CPU", "CPU4"},
                          {"Odyssey", "true"},
                          {"TutorialMode", "false"},
                          {"Player2Color", "255174136"},
                          {"CharacterSelect", "Odyssey"}};
  for (const auto& [key, text] : stored) EXPECT_EQ(PlayerPrefs::GetString(key), text) << key;
}

}  // namespace
