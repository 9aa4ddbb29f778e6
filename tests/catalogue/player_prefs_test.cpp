#include "match/catalogue/player_prefs.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <limits>
#include <optional>

#include "match/catalogue/campaign.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/md5.h"
#include "runtime/app.h"
#include "runtime/store.h"

using runtime::App;
namespace fs = std::filesystem;

namespace {

class PlayerPrefsTest : public testing::Test {
 protected:
  PlayerPrefsTest() {
    fs::remove_all(folder);
    restart();
  }
  ~PlayerPrefsTest() override {
    app.reset();
    fs::remove_all(folder);
  }
  void restart() {
    app.reset();
    app.emplace(
        runtime::AppOptions{.dataFolder = folder.string(), .assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 1});
  }
  runtime::Store& raw() { return app->store(); }

  const fs::path folder = fs::path(testing::TempDir()) / ("prefs." + std::to_string(::getpid()));
  std::optional<App> app;
};

TEST(Md5, KnownDigests) {
  const std::pair<std::string, const char*> cases[] = {
      {"", "d41d8cd98f00b204e9800998ecf8427e"},
      {"abc", "900150983cd24fb0d6963f7d28e17f72"},
      {std::string(55, 'a'), "ef1772b6dff9a122358552954ad0df65"},  // the length just fits, or needs a second block
      {std::string(56, 'a'), "3b0c8ac703f828b04c6c197006d17218"},
      {std::string(64, 'a'), "014842d480b571495a4a0363793f7367"},
      {"può", "0febb4fc9ebfda51fcc1abe2e5c58606"},
  };
  for (const auto& [text, digest] : cases) EXPECT_EQ(Md5(text), digest) << text;
}

TEST_F(PlayerPrefsTest, ValuesReadBackAlsoAfterARestart) {
  const int wholes[] = {0, -1, 1500, std::numeric_limits<int>::min()};
  const float numbers[] = {0, -0.f, 0.7351f, -0.0001f, 0.29f, 12345.678f, 1e6f, 1e30f};
  for (int i = 0; i < 4; ++i) PlayerPrefs::SetInt("whole" + std::to_string(i), wholes[i]);
  for (int i = 0; i < 8; ++i) PlayerPrefs::SetFloat("number" + std::to_string(i), numbers[i]);
  PlayerPrefs::SetString("Player1GodName", "CASTOR & POLLUX");
  PlayerPrefs::SetFloat("toAndFro", 0);
  PlayerPrefs::SetFloat("toAndFro", -0.f);

  for (int run = 0; run < 2; ++run) {
    for (int i = 0; i < 4; ++i) EXPECT_EQ(PlayerPrefs::GetInt("whole" + std::to_string(i), 7), wholes[i]);
    for (int i = 0; i < 8; ++i) EXPECT_EQ(PlayerPrefs::GetFloat("number" + std::to_string(i), 7), numbers[i]);
    EXPECT_EQ(PlayerPrefs::GetString("Player1GodName"), "CASTOR & POLLUX");
    EXPECT_EQ(PlayerPrefs::GetFloat("toAndFro", 7), 0);
    restart();
  }
}

TEST_F(PlayerPrefsTest, WhatWasChangedFromOutsideReadsAsItsDefault) {
  PlayerPrefs::SetFloat("MXVolume", 0.7351f);
  raw().setNumber("MXVolume", 0.7359f);
  EXPECT_EQ(PlayerPrefs::GetFloat("MXVolume", 1), 0.7359f) << "only whole thousandths are checked";
  raw().setNumber("MXVolume", 0.7361f);
  EXPECT_EQ(PlayerPrefs::GetFloat("MXVolume", 1), 1);

  PlayerPrefs::SetString("Check_Hero", "Y");
  std::string check = raw().text("Check_Hero_encryption_check");
  EXPECT_EQ(check.size(), 32u);
  check[5] = check[5] == '0' ? '1' : '0';
  raw().setText("Check_Hero_encryption_check", check);
  EXPECT_EQ(PlayerPrefs::GetString("Check_Hero"), "");
  EXPECT_EQ(PlayerPrefs::GetString("Check_Hero", "N"), "N");

  PlayerPrefs::SetInt("Glory", 3);
  EXPECT_EQ(PlayerPrefs::GetString("Glory", "other type"), "other type");
  EXPECT_EQ(PlayerPrefs::GetInt("Glory"), 3);
  for (const int salt : {-1, 5, std::numeric_limits<int>::max()}) {
    raw().setWhole("Glory_used_key", salt);
    EXPECT_EQ(PlayerPrefs::GetInt("Glory", -7), -7) << salt;
  }

  raw().setText("FMODLoad", "True");
  EXPECT_TRUE(PlayerPrefs::HasKey("FMODLoad"));
  EXPECT_EQ(PlayerPrefs::GetString("FMODLoad"), "") << "written without a check value";
}

TEST_F(PlayerPrefsTest, DeletingLeavesNothingBehind) {
  PlayerPrefs::SetInt("Glory", 3);
  PlayerPrefs::SetInt("Score", 4);
  PlayerPrefs::DeleteKey("Glory");
  for (const char* entry : {"Glory", "Glory_encryption_check", "Glory_used_key"}) EXPECT_FALSE(raw().has(entry));
  EXPECT_EQ(PlayerPrefs::GetInt("Glory", 9), 9);
  EXPECT_EQ(PlayerPrefs::GetInt("Score"), 4);
  raw().setText("FMODLoad", "True");
  PlayerPrefs::DeleteAll();
  EXPECT_FALSE(raw().has("FMODLoad"));
  EXPECT_EQ(PlayerPrefs::GetInt("Score", 9), 9);
}

TEST_F(PlayerPrefsTest, EverySaltIsUsed) {
  int uses[5] = {};
  for (int i = 0; i < 500; ++i) {
    PlayerPrefs::SetInt("Turn", i);
    const int salt = raw().whole("Turn_used_key", -1);
    ASSERT_TRUE(salt >= 0 && salt < 5);
    ++uses[salt];
    ASSERT_EQ(PlayerPrefs::GetInt("Turn", -1), i);
  }
  for (const int count : uses) EXPECT_GT(count, 50);
}

// An installation without its keys must stop instead of reading all progress as lost and writing over it.
TEST_F(PlayerPrefsTest, MissingKeysStopTheGameAndChangeNothing) {
  PlayerPrefs::SetInt("Glory", 3);
  app.reset();
  app.emplace(runtime::AppOptions{.dataFolder = folder.string(), .assetsFolder = folder.string(), .randomSeed = 1});
  EXPECT_THROW(PlayerPrefs::GetInt("Glory"), std::runtime_error);
  EXPECT_THROW(PlayerPrefs::SetInt("Glory", 1), std::runtime_error);
  restart();
  EXPECT_EQ(PlayerPrefs::GetInt("Glory"), 3);
}

TEST_F(PlayerPrefsTest, TheSameValueAgainWritesNothing) {
  const auto writeAll = [] {
    PlayerPrefs::SetInt("Glory", 3);
    PlayerPrefs::SetFloat("MXVolume", 0.7f);
    PlayerPrefs::SetString("TutorialMode", "false");
  };
  writeAll();
  const auto before = raw().changes();
  writeAll();
  EXPECT_EQ(raw().changes(), before);
  raw().setText("TutorialMode_encryption_check", "damaged");
  writeAll();
  EXPECT_EQ(PlayerPrefs::GetString("TutorialMode"), "false") << "the check is mended";
}

// The file's own repair may lose a line. A switch must not stay on for ever, and what was earned isn't written over.
TEST_F(PlayerPrefsTest, ALostLineIsMendedButProgressIsLeftAlone) {
  for (const char* line : {"", "_encryption_check", "_used_key"})
    for (const char* mode : {"Multiplayer", "Companion", "Player1CPU"}) {
      SCOPED_TRACE(std::string(mode) + line);
      WriteMatchDefaults();
      const std::string usual = PlayerPrefs::GetString(mode);
      raw().setWhole(std::string(mode) + "_used_key", 7);  // else salt 0 would be right by chance
      raw().remove(std::string(mode) + line);
      ASSERT_EQ(PlayerPrefs::GetString(mode), "");
      WriteMatchDefaults();
      EXPECT_EQ(PlayerPrefs::GetString(mode), usual);
    }

  constexpr const char* kFirst = "OdysseyLevel_01_Minotaur_STATE";
  WriteStartDefaults();
  PlayerPrefs::SetInt(kFirst, 2);
  PlayerPrefs::SetFloat("MXVolume", 0.25f);
  raw().remove(std::string(kFirst) + "_encryption_check");
  WriteStartDefaults();
  EXPECT_EQ(raw().whole(kFirst), 2);
  EXPECT_EQ(PlayerPrefs::GetFloat("MXVolume"), 0.25f);
  EXPECT_EQ(campaign::stateOf(campaign::nodes().front()), OdysseyLevelNodeState::AVAILABLE);
}

TEST_F(PlayerPrefsTest, FirstRunWritesOnlyWhatIsMissing) {
  PlayerPrefs::SetString("Player2CPU", "CPU3");
  PlayerPrefs::SetFloat("MXVolume", 0.25f);
  WriteStartDefaults();
  WriteMatchDefaults();
  EXPECT_EQ(PlayerPrefs::GetFloat("MXVolume"), 1) << "a first run starts loud";
  EXPECT_EQ(PlayerPrefs::GetString("Companion"), "false");
  EXPECT_EQ(PlayerPrefs::GetString("Player1CPU"), "Human");
  EXPECT_EQ(PlayerPrefs::GetString("Player2CPU"), "CPU3");

  PlayerPrefs::SetFloat("MXVolume", 0.25f);
  PlayerPrefs::SetInt("OdysseyLevel_01_Minotaur_STATE", 2);
  WriteStartDefaults();
  EXPECT_EQ(PlayerPrefs::GetFloat("MXVolume"), 0.25f);
  EXPECT_EQ(PlayerPrefs::GetInt("OdysseyLevel_01_Minotaur_STATE"), 2);
}

}  // namespace
