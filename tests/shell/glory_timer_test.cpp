#include "app/shell/glory_timer.h"

#include <gtest/gtest.h>

#include "match/catalogue/glory.h"
#include "match/catalogue/settings.h"
#include "match/services/account.h"
#include "runtime/driver.h"
#include "runtime/notices.h"

namespace {

struct SignedIn : Account {
  bool signedIn() const override { return true; }
  void saveProgress() override { ++saved; }
  int saved = 0;
};

TEST(GloryTimer, GivesPointsBackAndTellsWhenAllAreThere) {
  runtime::Driver game;
  runtime::App& app = game.app();
  std::int64_t now = 1798075643000;
  app.clock.utcMilliseconds = [&] { return now; };
  const auto account = std::make_shared<SignedIn>();
  Account::use(account);
  std::vector<std::string> told;
  auto& notices = app.create("Notices").add<runtime::Notices>();
  notices.show = [&](const std::string& title, const std::string&) { told.push_back(title); };
  setting::notifications = true;
  auto pass = [&](int minutes) {
    now += minutes * 60'000;
    game.frames(2);
  };

  app.create("GloryTimer").add<ExManager>();
  pass(0);
  EXPECT_EQ(setting::gloryPoints(), 10);
  pass(15);
  EXPECT_EQ(setting::gloryPoints(), 11);
  EXPECT_EQ(account->saved, 1);
  SpendGlory(1);  // full a quarter of an hour later
  pass(0);
  EXPECT_EQ(account->saved, 2);
  pass(60);
  EXPECT_TRUE(told.empty());
  pass(15);
  EXPECT_EQ(setting::gloryPoints(), 15);
  EXPECT_EQ(told.size(), 1u);

  SpendGlory(2);
  pass(0);
  setting::gloryPoints = 15;  // earned: there is nothing left to tell
  pass(0);
  pass(45);
  EXPECT_EQ(told.size(), 1u);
}

}  // namespace
