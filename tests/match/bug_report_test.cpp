// A report of a fault, from the button to the mail's arrival at a real server on this machine.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <thread>

#include "match/catalogue/settings.h"
#include "presentation/popups.h"
#include "runtime/input.h"
#include "tests/match/match_table.h"
#include "tests/test_server.h"

namespace fs = std::filesystem;

namespace {

struct BugReportTest : testing::Test {
  fs::path folder = fs::path(testing::TempDir()) / ("report" + std::to_string(getpid()));
  fs::path data = folder / "Log-data.txt";  // a folder that is called like a log
  std::unique_ptr<runtime::TestMailServer> server;
  std::unique_ptr<MatchTable> match;

  BugReportTest() {
    fs::create_directories(data);
    server = std::make_unique<runtime::TestMailServer>(folder);
  }
  ~BugReportTest() override {
    match.reset();
    fs::remove_all(folder);
  }
  void configure(const std::string& password) const {
    std::ofstream(data / "services.cfg")
        << "mail.host = localhost\nmail.port = " << server->port()
        << "\nmail.account = kelvarion\nmail.sender = game@example.org\nmail.password = " << password
        << "\nmail.recipients = team@example.org\nmail.authority = " << server->authority().string() << "\n";
  }
  void start() {
    match = std::make_unique<MatchTable>(Chair{God::Apollo}, Chair{God::Pan}, 1, data.string());
    match->app.web.network = [] { return true; };
    match->rest();
  }
  GenericPopupMessage* form() {
    const runtime::Object* found = match->app.find("GameLogBugPrefab(Clone)");
    return found ? found->get<GenericPopupMessage>() : nullptr;
  }
  void tapOn(const char* button) {
    const runtime::Object* found = match->app.find(button);
    ASSERT_TRUE(found) << button;
    const auto corners = found->get<runtime::Box>()->corners();
    match->touch((corners[0] + corners[2]) * 0.5f);
  }
  void press() { tapOn("SendEmail"); }
  void beginAnew() {
    for (const char* button : {"PauseButton", "btnRestart", "Confirm"}) tapOn(button), match->frames(30);
    match->rest();
    match->frames(20);
  }
  bool canReport() { return match->app.find("SendEmail")->get<runtime::Button>()->interactable; }
  void waitUntilOver() {  // the player is told how it went
    for (int i = 0; i < 3000 && !GenericPopupMessage::shown(); ++i) {
      match->frames();
      std::this_thread::sleep_for(std::chrono::milliseconds(20));  // the match's clock gives the mail 600 frames
    }
  }
};

TEST_F(BugReportTest, ArrivesWithPictureAndLog) {
  configure("secret");
  start();
  press();
  match->frames(90);
  ASSERT_TRUE(form());
  EXPECT_FALSE(canReport());
  form()->Message->set("The dome is green.");
  form()->Email->set("nobody");
  form()->SendEmail();  // where one can't be answered, nothing is sent
  match->frames(2);
  EXPECT_EQ(form()->object().child(1)->get<runtime::Text>()->text, "Where can we answer you?");
  form()->Email->set(" player@example.org ");
  match->app.clock.scale = 0;  // a pause holds nothing back
  form()->SendEmail();
  waitUntilOver();
  ASSERT_EQ(server->mails.size(), 1u);
  const std::string& mail = server->mails[0];
  for (const char* part : {"Subject: Kelvarion - Bug - User=Anonymous - Apollo VS Pan", "The dome is green.",
                           "Cc: <player@example.org>", "filename=\"Kelvarion_screen_1920x1080_", "filename=\"Bug-"})
    EXPECT_NE(mail.find(part), mail.npos) << part;
  EXPECT_EQ(mail.find("secret"), mail.npos);
  EXPECT_FALSE(form());
  EXPECT_EQ(setting::personalEmail(), "player@example.org");
}

TEST_F(BugReportTest, AFailureGivesTheWordsBack) {
  configure("guess");
  start();
  press();
  match->frames(90);
  form()->Message->set("The dome is green.");
  form()->Email->set("player@example.org");
  form()->SendEmail();
  const runtime::Object& close = *match->app.find("Close");
  const auto canBeClosed = [&] {  // by the back key, too
    const auto corners = close.get<runtime::Box>()->corners();
    return std::ranges::count(match->app.input().under((corners[0] + corners[2]) * 0.5f), &close) > 0;
  };
  for (int i = 0; i < 60 && canBeClosed(); ++i) match->frames();
  EXPECT_FALSE(canBeClosed()) << "out of sight";
  beginAnew();  // meanwhile
  waitUntilOver();
  match->frames(90);
  EXPECT_TRUE(server->mails.empty());
  ASSERT_TRUE(form());
  EXPECT_EQ(form()->Message->value(), "The dome is green.");
  EXPECT_FALSE(canReport()) << "it is open";
  for (const std::string& line : match->app.logLines()) EXPECT_EQ(line.find("guess"), line.npos);
}

TEST_F(BugReportTest, WhatWasBegunIsThereUntilItIsSent) {
  configure("guess");
  start();
  press();
  match->frames(30);
  form()->Message->set("The dome");
  tapOn("Close");
  match->frames(20);
  EXPECT_FALSE(form());
  press();
  match->frames(30);
  EXPECT_EQ(form()->Message->value(), "The dome");

  // Closed right after SEND it doesn't come back, but what stood in it does.
  form()->Message->set("The dome is green.");
  form()->Email->set("player@example.org");
  tapOn("Send");
  tapOn("Close");
  match->frames(10);
  EXPECT_FALSE(canReport()) << "one is on its way";
  waitUntilOver();
  match->frames(60);
  EXPECT_FALSE(form());
  press();
  match->frames(30);
  ASSERT_TRUE(form());
  EXPECT_EQ(form()->Message->value(), "The dome is green.");
}

// What was being written is about the match before: its log would be another one.
TEST_F(BugReportTest, AnotherMatchBeginsWithoutTheForm) {
  configure("secret");
  start();
  press();
  match->frames(30);
  ASSERT_TRUE(form());
  form()->Message->set("The dome is green.");
  beginAnew();
  EXPECT_FALSE(form());
  press();
  match->frames(30);
  ASSERT_TRUE(form());
  EXPECT_EQ(form()->Message->value(), "");
}

TEST_F(BugReportTest, SaysWhatIsMissing) {
  start();
  press();
  match->frames(2);
  ASSERT_TRUE(form());
  EXPECT_FALSE(form()->Message->object().active());
  EXPECT_NE(form()->object().child(1)->get<runtime::Text>()->text.find(match->gm->fileName), std::string::npos);
  form()->Disable();
  match->frames(90);
  EXPECT_FALSE(form());
  match->app.web.network = [] { return false; };
  press();
  match->frames(2);
  EXPECT_FALSE(form());
  EXPECT_TRUE(match->app.find("NoInternetPopupPrefab(Clone)"));
}

}  // namespace
