#include "match/catalogue/glory.h"

#include <gtest/gtest.h>

#include "match/catalogue/player_prefs.h"
#include "runtime/app.h"

namespace {

constexpr std::int64_t kNow = 1798075643;  // 2026-12-24 01:27:23 UTC
constexpr std::int64_t kMinute = 60;

class Glory : public testing::Test {
 protected:
  Glory() {
    app.clock.utcMilliseconds = [this] { return time * 1000; };
  }
  static int points() { return PlayerPrefs::GetInt("GloryPoints"); }
  static std::string stamp() { return PlayerPrefs::GetString("GloryLastUpdate"); }
  void begin(int balance) {
    time = kNow;
    for (const char* key : {"GloryPoints", "GloryLastUpdate"}) PlayerPrefs::DeleteKey(key);
    BeginGlory();
    PlayerPrefs::SetInt("GloryPoints", balance);
  }
  runtime::App app;
  std::int64_t time = kNow;
};

TEST_F(Glory, ComesBackWithTime) {
  BeginGlory();
  EXPECT_EQ(points(), 10);
  EXPECT_EQ(stamp(), "2026-12-24 01:27:23");

  struct Case {
    int had;
    std::int64_t later;
    int has;
    std::int64_t toFull;
  };
  for (const auto& [had, later, has, toFull] :
       {Case{10, 40 * kMinute, 12, 45 * kMinute},  // odd minutes are dropped
        Case{13, 899, 13, 901}, Case{13, 900, 14, 900}, Case{3, 5 * 60 * kMinute, 15, 0},
        Case{20, 60 * kMinute, 20, 0},  // more than full stays
        Case{10, -120 * kMinute, 10, 75 * kMinute}}) {
    begin(had);
    time += later;
    RefillGlory();
    EXPECT_EQ(points(), has) << had << " after " << later;
    EXPECT_EQ(SecondsToFullGlory(), toFull) << had << " after " << later;
  }
}

TEST_F(Glory, IsSpentOnlyByThoseWhoHaveIt) {
  begin(15);
  time += 3 * 60 * kMinute;  // a full balance has no clock: it starts when points are spent
  EXPECT_TRUE(SpendGlory(3));
  RefillGlory();
  EXPECT_EQ(points(), 12);
  EXPECT_EQ(SecondsToFullGlory(), 45 * kMinute);
  time += 10 * kMinute;
  EXPECT_TRUE(SpendGlory(2));
  EXPECT_EQ(SecondsSinceGlory(), 10 * kMinute) << "and goes on from then on";
  EXPECT_FALSE(SpendGlory(11));
  EXPECT_FALSE(SpendGlory(-1));
  EXPECT_EQ(points(), 10);
}

TEST_F(Glory, AStampThatCannotBeReadFillsIt) {
  for (const char* text : {"", "12/23/2026 1:27:23 AM", "2026-02-30 01:27:23", "2026-12-23 01:27:23 x"}) {
    begin(3);
    PlayerPrefs::SetString("GloryLastUpdate", text);
    RefillGlory();
    EXPECT_EQ(points(), 15) << text;
    EXPECT_EQ(stamp(), "2026-12-24 01:27:23");
  }
}

}  // namespace
