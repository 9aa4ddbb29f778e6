#include "match/catalogue/settings.h"

#include <gtest/gtest.h>

#include "match/catalogue/player_prefs.h"
#include "runtime/app.h"

namespace {

class Settings : public testing::Test {
 protected:
  runtime::App app;
};

TEST_F(Settings, StoredFormsStayAsTheyLieOnThePlayersDevices) {
  setting::multiplayer = true;
  setting::privateRoom = true;
  setting::heroes = false;
  setting::pickMode = setting::PickMode::ChooseGodChoose2;
  setting::stopServer = setting::Stop::StopIt;
  setting::seat(1).cpu = setting::Controller::CPU4;
  setting::onlineRating = 1480;
  setting::room(9).name = "Ann";
  setting::room(20).size = 2;
  setting::godWon("Castor & Pollux") = true;
  const std::string_view stored[][2] = {{"Multiplayer", "true"},      {"PrivateRoom", "True"},
                                        {"Check_Hero", "N"},          {"CharacterSelect", "ChooseGodChoose2"},
                                        {"StopServer", "StopIt"},     {"Player2CPU", "CPU4"},
                                        {"OnlinePlayer1ELO", "1480"}, {"Room9Name", "Ann"},
                                        {"Room20Size", "2"},          {"ODYSSEYCastor & Pollux", "UNLOCKED"}};
  for (const auto& [key, text] : stored) EXPECT_EQ(PlayerPrefs::GetString(key), text) << key;
}

TEST_F(Settings, WhatIsMissingOrCannotBeReadHasItsDefault) {
  EXPECT_TRUE(setting::singleplayer() && setting::heroes() && !setting::companion());
  EXPECT_EQ(setting::seat(1).color(), "255174136");
  for (const char* text : {"", "TRUE", "yes"}) {
    PlayerPrefs::SetString("Multiplayer", text);
    PlayerPrefs::SetString("Singleplayer", text);
    EXPECT_TRUE(!setting::multiplayer() && setting::singleplayer()) << text;
  }
  for (const char* text : {"", "12x", "99999999999"}) {
    PlayerPrefs::SetString("OnlinePlayer1ELO", text);
    EXPECT_EQ(setting::onlineRating(), 1500) << text;
  }
  PlayerPrefs::SetString("Player1CPU", "CPU9");
  EXPECT_EQ(setting::seat(0).cpu(), setting::Controller::Human);
}

}  // namespace
