#include "runtime/store.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <clocale>
#include <cstring>
#include <fstream>
#include <future>
#include <latch>
#include <limits>
#include <locale>
#include <sstream>
#include <thread>

#include "runtime/app.h"
#include "runtime/jobs.h"
#include "tests/failing_system.h"

using runtime::Store;
namespace fs = std::filesystem;

namespace {

class StoreTest : public testing::Test {
 protected:
  StoreTest() {
    folder = fs::path(testing::TempDir()) / ("store." + std::to_string(::getpid()));
    fs::remove_all(folder);
    fs::create_directories(folder);
    file = folder / "settings.txt";
  }
  ~StoreTest() override { fs::remove_all(folder); }

  Store::Log log() {
    return [this](std::string_view line) { logged.emplace_back(line); };
  }
  std::string content() const {
    std::ostringstream all;
    all << std::ifstream(file, std::ios::binary).rdbuf();
    return all.str();
  }
  void write(std::string_view text) { std::ofstream(file, std::ios::binary) << text; }

  fs::path folder, file;
  std::vector<std::string> logged;
};

TEST_F(StoreTest, EverythingReadsBackAfterARestart) {
  const std::string odd = "two\nlines \"quoted\" \\n back\\slash = è \r\t";
  const float numbers[] = {0.7351f, -0.f, 1e-30f, 16777217.f, std::numeric_limits<float>::infinity()};
  {
    Store store(file, log());
    store.setText("Language", "Italian");
    store.setText(odd, odd);
    store.setText("", "");
    store.setWhole("Lowest", std::numeric_limits<int>::min());
    for (int i = 0; i < 5; ++i) store.setNumber("Number" + std::to_string(i), numbers[i]);
    store.setWhole("Gone", 1);
    store.remove("Gone");
  }
  Store store(file, log());
  EXPECT_EQ(store.text("Language"), "Italian");
  EXPECT_EQ(store.text(odd), odd);
  EXPECT_TRUE(store.has(""));
  EXPECT_EQ(store.whole("Lowest"), std::numeric_limits<int>::min());
  for (int i = 0; i < 5; ++i) EXPECT_EQ(store.number("Number" + std::to_string(i)), numbers[i]);
  EXPECT_FALSE(store.has("Gone"));

  EXPECT_EQ(store.whole("Language", 7), 7) << "an entry of another type reads as missing";
  EXPECT_EQ(store.text("Lowest", "none"), "none");
  store.removeAll();
  EXPECT_TRUE(store.save());
  EXPECT_FALSE(Store(file, log()).has("Language"));
  EXPECT_TRUE(logged.empty()) << logged.front();
}

TEST_F(StoreTest, WhatHoldsForNowIsNotWritten) {
  {
    Store store(file);
    for (const char* key : {"Changed", "SetAgain", "SetToTheSame"}) store.setText(key, "before");
    {
      const Store::ForNow thisTime(store);
      for (const char* key : {"Changed", "SetAgain", "SetToTheSame", "New"}) store.setText(key, "now");
    }
    EXPECT_EQ(store.text("Changed"), "now");
    store.setText("SetAgain", "after");
    store.setText("SetToTheSame", "now");
  }
  const Store store(file);
  EXPECT_EQ(store.text("Changed"), "before");
  EXPECT_EQ(store.text("SetAgain"), "after");
  EXPECT_EQ(store.text("SetToTheSame"), "now");
  EXPECT_FALSE(store.has("New"));
}

// A German device writes 0,5 and 1.000.000: neither may reach the file, nor be expected there.
TEST_F(StoreTest, NumbersDoNotDependOnTheDevicesFormat) {
  struct Commas : std::numpunct<char> {
    char do_decimal_point() const override { return ','; }
    char do_thousands_sep() const override { return '.'; }
    std::string do_grouping() const override { return "\3"; }
  };
  const std::locale before = std::locale::global(std::locale(std::locale::classic(), new Commas));
  for (const char* name : {"de_DE.UTF-8", "it_IT.UTF-8"}) std::setlocale(LC_ALL, name);  // where installed
  {
    Store store(file, log());
    store.setNumber("Volume", 0.5f);
    store.setWhole("Score", 1000000);
  }
  EXPECT_EQ(content(), "whole \"Score\" 1000000\nnumber \"Volume\" 0.5\nend\n");
  EXPECT_EQ(Store(file, log()).number("Volume"), 0.5f);
  std::setlocale(LC_ALL, "C");
  std::locale::global(before);
  EXPECT_EQ(Store(file, log()).whole("Score"), 1000000);
}

TEST_F(StoreTest, WritesAtMostOnceASecond) {
  Store store(file, log());
  const auto waitFor = [&](const std::string& turn, double time) {  // the disk takes the time it needs
    for (; content() != "whole \"Turn\" " + turn + "\nend\n"; time += 0.001) {
      store.step(time);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  };
  store.setWhole("Turn", 1);
  waitFor("1", 5);
  store.setWhole("Turn", 2);
  store.step(5.5);
  store.setWhole("Turn", 3);
  store.step(5.9);
  std::this_thread::sleep_for(std::chrono::milliseconds(20));
  EXPECT_EQ(content(), "whole \"Turn\" 1\nend\n");
  waitFor("3", 6);
}

// A pipe that nobody reads yet keeps the writer waiting, as a disk does that has to wake up.
TEST_F(StoreTest, NoFrameWaitsForASlowDisk) {
  Store store(file, log());
  const std::string beside = file.string() + '.' + std::to_string(::getpid()) + ".new";
  ASSERT_EQ(::mkfifo(beside.c_str(), 0600), 0);
  std::promise<void> done;
  std::atomic<bool> awake = false;
  std::thread disk([&, frames = done.get_future()] {
    frames.wait_for(std::chrono::seconds(5));
    awake = true;
    std::ifstream(beside).ignore(1 << 20);
  });
  for (int turn = 1; turn < 4; ++turn) {
    store.setWhole("Turn", turn);
    store.step(turn * 2);
  }
  EXPECT_FALSE(awake);
  done.set_value();
  disk.join();
  EXPECT_TRUE(store.save());
  EXPECT_EQ(Store(file, log()).whole("Turn"), 3);
}

// The player's device kills the game whenever it likes. What was saved before stays; the file is always whole.
TEST_F(StoreTest, SurvivesAKillAtAnyMoment) {
  int last = 0;
  for (int round = 0; round < 40; ++round) {
    const std::string before = content();
    const pid_t child = ::fork();
    ASSERT_GE(child, 0);
    if (child == 0) {
      Store store(file, log());
      int turn = store.whole("Turn");
      for (;;) {
        store.setWhole("Turn", ++turn);
        for (int i = 0; i < 200; ++i) store.setWhole("Copy" + std::to_string(i), turn);
        if (turn % 2) store.save();
        store.step(turn);
      }
    }
    while (content() == before) std::this_thread::sleep_for(std::chrono::milliseconds(1));  // it has begun to save
    std::this_thread::sleep_for(std::chrono::microseconds(977 * round));
    ::kill(child, SIGKILL);
    ::waitpid(child, nullptr, 0);

    const Store store(file, log());
    const int turn = store.whole("Turn");
    EXPECT_GT(turn, last);
    for (int i = 0; i < 200; ++i) ASSERT_EQ(store.whole("Copy" + std::to_string(i)), turn) << "a mix of two saves";
    last = turn;
  }
  EXPECT_TRUE(logged.empty()) << logged.front();
}

TEST_F(StoreTest, KeepsADamagedFileAsideAndWhatItCanRead) {
  struct Case {
    std::string_view content, damage;
    int score;
  };
  const Case cases[] = {
      {"whole \"Score\" 12\nwhole \"Turn\" 123", "cut inside a value", 12},
      {"whole \"Score\" 12\n", "cut between two lines", 12},
      {"whole \"Score\" 12\nwhole \"Turn\" 12x\nend\n", "no number", 12},
      {"whole \"Score\" 12\nwhole \"Turn\" 99999999999\nend\n", "too large", 12},
      {"whole \"Score\" 12\ntext \"Turn\" \"open\\\nend\n", "a text without its end", 12},
      {std::string_view("\0\0\0\0\0\0\0\0", 8), "zeros", 0},
      {"", "empty", 0},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.damage);
    logged.clear();
    fs::remove(file.string() + ".damaged");
    write(c.content);
    {
      Store store(file, log());
      EXPECT_EQ(store.whole("Score"), c.score);
      EXPECT_FALSE(store.has("Turn"));
      EXPECT_EQ(store.damage(), c.score ? Store::Damage::kSome : Store::Damage::kAll);
      EXPECT_EQ(logged.size(), 1u);
    }
    std::ostringstream aside;
    aside << std::ifstream(file.string() + ".damaged", std::ios::binary).rdbuf();
    EXPECT_EQ(aside.str(), c.content);
    EXPECT_EQ(Store(file, log()).whole("Score"), c.score);
    EXPECT_EQ(logged.size(), 1u) << "the new file is whole";
  }
}

// Whichever call to the disk fails, what was saved before is there at the next start.
TEST_F(StoreTest, KeepsEachDamagedFile) {
  for (const char* content : {"first", "second", "third"}) {
    write(content);
    Store(file, log());
  }
  for (const auto& [name, content] :
       {std::pair(".damaged", "first"), {".damaged2", "second"}, {".damaged3", "third"}}) {
    std::ostringstream aside;
    aside << std::ifstream(file.string() + name).rdbuf();
    EXPECT_EQ(aside.str(), content);
  }
}

TEST_F(StoreTest, AFailureAtAnyMomentLosesNothing) {
  const std::string old = "whole \"Glory\" 7\n";
  for (const int error : {EIO, EACCES, ENOSPC})
    for (const bool damaged : {false, true})
      for (int n = 1, calls = n; calls >= n; ++n) {
        SCOPED_TRACE(std::to_string(n) + (damaged ? ", damaged, " : ", whole, ") + std::strerror(error));
        fs::remove_all(folder);
        fs::create_directories(folder);
        std::ofstream(folder / "settings") << old << (damaged ? "?\n" : "") << "end\n";
        {
          const FailingDisk disk(folder.string(), n, error);
          {
            runtime::App app({.dataFolder = folder.string()});
            app.store().setWhole("Score", 1);
            app.store().save();
            app.store().setWhole("Score", 2);
          }
          calls = disk.calls();
        }
        const runtime::App app({.dataFolder = folder.string()});
        EXPECT_EQ(app.store().whole("Glory"), 7);
        EXPECT_TRUE(app.store().saves());
        if (calls < n) EXPECT_EQ(app.store().whole("Score"), 2);
      }
}

TEST_F(StoreTest, AFileThatCannotBeReadStaysAsItIs) {
  fs::create_directories(folder / "settings");  // as unreadable as another user's, also for root
  {
    runtime::App app({.dataFolder = folder.string()});
    EXPECT_EQ(app.store().saving(), Store::Saving::kUnreadable);
    EXPECT_TRUE(app.options().dataFolder.empty()) << "no log, no account";
    app.store().setWhole("Glory", 0);
    EXPECT_TRUE(app.store().save());
  }
  EXPECT_TRUE(fs::is_directory(folder / "settings"));
  EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 1);
}

TEST_F(StoreTest, SavesWithoutAThread) {
  const NoThreads system;
  Store store(file, log());
  store.setWhole("Turn", 4);
  store.step(2);
  store.step(4);
  EXPECT_EQ(Store(file, log()).whole("Turn"), 4);
  EXPECT_GT(system.refused(), 0);
}

TEST_F(StoreTest, ADiskThatRefusesIsToldOnceAndTriedAgain) {
  const fs::path blocked = folder / "blocked";
  std::ofstream(blocked) << "a file where the folder should be";
  Store store(blocked / "settings.txt", log());
  store.setWhole("Turn", 4);
  EXPECT_FALSE(store.save());
  EXPECT_FALSE(store.save());
  EXPECT_EQ(logged.size(), 1u);
  fs::remove(blocked);
  EXPECT_TRUE(store.save());
  EXPECT_EQ(Store(blocked / "settings.txt", log()).whole("Turn"), 4);
}

TEST_F(StoreTest, AFullDiskIsToldAndItsEndToo) {
  write("whole \"Turn\" 1\nend\n");
  Store store(file, log());
  std::vector<Store::Saving> told;
  store.savingChanged.add(this, [&] { told.push_back(store.saving()); });
  store.setWhole("Turn", 2);
  // What is written to this device finds no space. The half-made file goes afterwards, so the next attempt succeeds.
  fs::create_symlink("/dev/full", file.string() + '.' + std::to_string(::getpid()) + ".new");
  EXPECT_FALSE(store.save());
  EXPECT_EQ(content(), "whole \"Turn\" 1\nend\n");
  for (double time = 5; told.size() < 2; time += 0.01) {
    store.step(time);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(told, (std::vector{Store::Saving::kDiskFull, Store::Saving::kWorks}));
  EXPECT_EQ(content(), "whole \"Turn\" 2\nend\n");
}

TEST_F(StoreTest, AKilledGamesHalfMadeFilesGoAtTheNextStart) {
  for (const char* name : {"settings.txt.123.new", "settings.txt.damaged", "other.123.new"})
    std::ofstream(folder / name) << "whole";
  Store(file, log());
  EXPECT_FALSE(fs::exists(folder / "settings.txt.123.new"));
  EXPECT_TRUE(fs::exists(folder / "settings.txt.damaged") && fs::exists(folder / "other.123.new"));
}

TEST_F(StoreTest, OfTwoGamesOnOneFolderTheSecondOnlyReads) {
  const runtime::AppOptions options{.dataFolder = folder.string()};
  const auto first = std::make_unique<runtime::App>(options);
  first->store().setWhole("Glory", 7);
  first->store().save();
  {
    runtime::App second(options);
    EXPECT_EQ(second.store().saving(), Store::Saving::kReadsOnly);
    EXPECT_EQ(second.store().whole("Glory"), 7);
    EXPECT_TRUE(second.options().dataFolder.empty()) << "no log either";
    second.store().setWhole("Glory", 0);
  }
  first->store().setWhole("Score", 1);
  first->store().save();
  EXPECT_EQ(Store(folder / "settings", log()).whole("Glory"), 7);
}

// Who closes the game and starts it again at once may still have threads at work.
TEST_F(StoreTest, AFolderIsFreeAsSoonAsItsGameHasSaved) {
  std::latch opened(1);
  std::atomic<bool> mayEnd = false;
  const std::jthread closed([&] {
    runtime::App app({.dataFolder = folder.string()});
    app.store().setWhole("Glory", 7);
    app.jobs().start<int>(
        app.create("Title").add<runtime::Component>(),
        [&](const std::stop_token&) {
          while (!mayEnd) std::this_thread::yield();
          return 0;
        },
        [](const auto&) {});
    opened.count_down();
  });
  opened.wait();
  bool isFree = false;
  for (int i = 0; i < 5 && !isFree; ++i) isFree = runtime::FolderClaim(folder).isOurs();
  EXPECT_TRUE(isFree);
  EXPECT_EQ(Store(folder / "settings", log()).whole("Glory"), 7);
  mayEnd = true;
}

TEST_F(StoreTest, AFolderIsFreeAgainWhenItsGameWasKilled) {
  const pid_t child = ::fork();
  ASSERT_GE(child, 0);
  if (child == 0) {
    const runtime::FolderClaim claim(folder);
    std::ofstream(file) << claim.isOurs();
    for (;;) ::pause();
  }
  while (content().empty()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_FALSE(runtime::FolderClaim(folder).isOurs());
  ::kill(child, SIGKILL);
  ::waitpid(child, nullptr, 0);
  EXPECT_TRUE(runtime::FolderClaim(folder).isOurs());
}

}  // namespace
