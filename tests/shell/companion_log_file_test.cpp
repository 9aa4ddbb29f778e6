// The log of the matches on the table, as a file that outlives everything that players type.
#include "app/companion/companion_log_file.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "match/services/account.h"
#include "runtime/app.h"

namespace fs = std::filesystem;

namespace {

// Goes after the app, which writes into it to the end.
struct Folder {
  const fs::path path = testing::TempDir() + "companion" + std::to_string(getpid());
  ~Folder() { fs::remove_all(path); }
};

struct CountingAccount : Account {
  bool signedIn() const override { return true; }
  void saveProgress() override { ++saved; }
  int saved = 0;
};

class CompanionLogFile : public testing::Test {
 protected:
  CompanionLogFile() { Account::use(account); }

  std::string content() const {
    std::ostringstream out;
    out << std::ifstream(file).rdbuf();
    return out.str();
  }
  void write(const std::string& text) const {
    fs::create_directories(file.parent_path());
    std::ofstream(file) << text;
  }
  static CompanionLogData match(const std::string& winner, const std::string& player = "") {
    return {.godWinner = winner, .godLoser = "PAN", .advantage = 4, .rating = 5, .Player1Name = player};
  }
  static std::string ids() {
    std::string out;
    for (const CompanionLogData& entry : companion_log::read().data)
      out += std::to_string(entry.id) + entry.godWinner + ' ';
    return out;
  }

  Folder kept;
  const fs::path& folder = kept.path;
  fs::path file = folder / "xml" / "CompanionLogRecord.xml";
  runtime::App app{{.dataFolder = folder.string()}};
  std::shared_ptr<CountingAccount> account = std::make_shared<CountingAccount>();
};

TEST_F(CompanionLogFile, EntriesComeAndGoInOrder) {
  EXPECT_EQ(ids(), "");
  for (const char* god : {"A", "B", "C"}) companion_log::add(match(god));
  EXPECT_EQ(ids(), "0A 1B 2C ");
  const auto shown = companion_log::read().data;
  companion_log::remove(1, shown[1]);
  companion_log::remove(1, shown[1]);  // it is gone already, and another one stands there
  companion_log::add(match("D"));
  EXPECT_EQ(ids(), "0A 2C 2D ");
  companion_log::removeAll();
  EXPECT_EQ(ids(), "");
  EXPECT_FALSE(fs::exists(file));
  companion_log::removeAll();
  EXPECT_EQ(account->saved, 6) << "each change goes to the copy of the progress";

  companion_log::add(match("A"));
  companion_log::remove(0, companion_log::read().data.at(0));
  EXPECT_EQ(ids(), "");
  EXPECT_NE(content().find("<Record"), std::string::npos);
  companion_log::add(match("E"));
  EXPECT_EQ(ids(), "0E ");
}

// The copy of the progress holds the file between marks of its own.
TEST_F(CompanionLogFile, AnyNameReadsBack) {
  const std::string names[] = {"", "   ", "<size=200>&amp;\"]]>", "@@XML=@@@", "EQUAL EQUALEQUAL =", "Zoë 🏛", "@"};
  for (const std::string& name : names) companion_log::add(match("A", name));
  companion_log::add(match("A",
                           "a\x01"
                           "b\x1F\xEF\xBF\xBF"));
  companion_log::remove(0, companion_log::read().data.at(0));  // that writes the others again
  const auto entries = companion_log::read().data;
  ASSERT_EQ(entries.size(), std::size(names));
  for (std::size_t i = 1; i < std::size(names); ++i) EXPECT_EQ(entries[i - 1].Player1Name, names[i]);
  EXPECT_EQ(entries.back().Player1Name, "ab");
  EXPECT_TRUE(content().starts_with("<?xml version=\"1.0\" encoding=\"utf-8\"?>"));
  EXPECT_EQ(content().find("@@"), std::string::npos);
  EXPECT_EQ(content().find("EQUAL"), std::string::npos);
}

TEST_F(CompanionLogFile, WhatIsMissingOrWrongHasAValue) {
  write(
      "<CompanionLogRecord><Record><Note/><Data><advantage>x</advantage><rating> 9 </rating></Data><Other/>"
      "<Data><id>7</id><godWinner>PAN</godWinner><advantage>-2</advantage></Data></Record></CompanionLogRecord>");
  const auto entries = companion_log::read().data;
  ASSERT_EQ(entries.size(), 2u);
  EXPECT_EQ(entries[0], (CompanionLogData{.id = 3, .advantage = 3, .rating = 5}));
  EXPECT_EQ(entries[1], (CompanionLogData{.id = 7, .godWinner = "PAN", .advantage = 1, .rating = 3}));
  companion_log::remove(1, entries[1]);
  EXPECT_EQ(companion_log::read().data, std::vector{entries[0]});
  EXPECT_NE(content().find("<Other"), std::string::npos);
}

TEST_F(CompanionLogFile, ADamagedFileStaysAsItIs) {
  for (const std::string damaged : {" ", "<CompanionLogRecord><Record><Data>", "<Page/>"}) {
    write(damaged);
    EXPECT_THROW(companion_log::read(), CompanionLogError);
    EXPECT_THROW(companion_log::add(match("A")), CompanionLogError);
    EXPECT_THROW(companion_log::remove(0, {}), CompanionLogError);
    EXPECT_EQ(content(), damaged);
  }
  EXPECT_EQ(account->saved, 0);
}

TEST_F(CompanionLogFile, ADamagedOneMakesRoomForANewOne) {
  for (const auto& [damaged, name] : {std::pair{"<Page/>", ".damaged"}, {"<Da", ".damaged2"}}) {
    write(damaged);
    companion_log::putAside();
    companion_log::add(match("A"));
    EXPECT_EQ(ids(), "0A ");
    std::ostringstream old;
    old << std::ifstream(file.string() + name).rdbuf();
    EXPECT_EQ(old.str(), damaged);
  }
  write("");  // nothing to keep
  EXPECT_EQ(ids(), "");
  companion_log::add(match("B"));
  EXPECT_EQ(ids(), "0B ");

  // A file that can't be opened isn't damaged.
  fs::remove(file);
  fs::create_directories(file);
  try {
    companion_log::read();
    FAIL() << "it is a folder";
  } catch (const CompanionLogError& error) {
    EXPECT_FALSE(error.isDamaged);
  }
}

TEST_F(CompanionLogFile, AFailureToWriteIsTold) {
  fs::create_directories(folder);
  std::ofstream(folder / "xml") << "a file where the folder should be";
  EXPECT_THROW(companion_log::add(match("A")), CompanionLogError);

  const runtime::App second({.dataFolder = folder.string()});  // keeps nothing
  EXPECT_TRUE(companion_log::read().data.empty());
  EXPECT_THROW(companion_log::add(match("A")), CompanionLogError);
}

// Who once starts the game with sudo can go on without it.
TEST_F(CompanionLogFile, BelongsToTheFoldersOwner) {
  constexpr uid_t kPlayer = 1234;
  if (::geteuid() != 0) GTEST_SKIP() << "only root can give files away";
  ASSERT_EQ(::chown(folder.c_str(), kPlayer, kPlayer), 0);
  companion_log::add(match("A"));
  for (const fs::path& made : {file.parent_path(), file}) {
    struct stat about {};
    ASSERT_EQ(::stat(made.c_str(), &about), 0);
    EXPECT_EQ(about.st_uid, kPlayer) << made;
  }
}

TEST_F(CompanionLogFile, TenThousandMatchesAreRead) {
  std::string text = "<CompanionLogRecord><Record>";
  for (int i = 0; i < 10'000; ++i)
    text +=
        "<Data><id>1</id><godWinner>PAN</godWinner><godLoser>PAN</godLoser><advantage>2</advantage>"
        "<rating>4</rating><Player1Name>Ann</Player1Name><Player2Name>Ben</Player2Name></Data>";
  write(text + "</Record></CompanionLogRecord>");
  EXPECT_EQ(companion_log::read().data.size(), 10'000u);
}

}  // namespace
