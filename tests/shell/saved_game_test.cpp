// What an account keeps: the text of the saved game, and several devices that share one progress.
#include "app/online/saved_game.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <random>
#include <set>

#include "app/companion/companion_log_file.h"
#include "app/online/account_folder.h"
#include "app/online/post_account.h"
#include "app/online/shared_progress.h"
#include "match/catalogue/campaign.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/glory.h"
#include "match/catalogue/player_prefs.h"
#include "match/catalogue/settings.h"
#include "runtime/driver.h"
#include "runtime/local_post.h"
#include "runtime/running.h"
#include "runtime/store.h"

using namespace runtime;
namespace fs = std::filesystem;

namespace {

struct SavedGame : testing::Test {
  SavedGame() : folder(fs::path(testing::TempDir()) / ("saved" + std::to_string(getpid()))) {}
  ~SavedGame() override { fs::remove_all(folder); }
  fs::path folder;
};

// What other devices have stored keeps its name and its place. A new god may add entries of his own.
TEST_F(SavedGame, OfAnEmptyStoreHasEveryEntry) {
  const Driver game;
  const std::string text = "@@" + GameManagerGoogle::GeneratePlayerPrefString() + "@@";
  std::size_t at = 0;
  const auto add = [&](const std::string& key, const char* value) {
    const std::size_t found = text.find("@@" + key + "=" + value + "@@", at);
    if (found == text.npos)
      ADD_FAILURE() << key;
    else
      at = found + 2;
  };
  for (const CampaignNode& node : campaign::nodes()) {
    const std::string name = campaign::nameOf(node);
    for (const char* state : {"_STATE", "_MENU_STATE_0", "_MENU_STATE_1", "_MENU_STATE_2"}) add(name + state, "0");
  }
  for (const char* god :
       {"Achilles",   "Adonis", "Asteria",        "Atalanta", "Bellerophon", "Castor & Pollux", "Demeter",
        "Dionysus",   "Eris",   "Europa & Talus", "Graeae",   "Harpies",     "Hephaestus",      "Heracles",
        "Iris",       "Jason",  "Maenads",        "Medea",    "Nemesis",     "Odysseus",        "Pegasus",
        "Polyphemus", "Siren",  "Theseus",        "Urania"})
    add(std::string("ODYSSEY") + god, "");
  add("GloryPoints", "0"), add("GloryLastUpdate", "");
  for (const char* kind : {"_challenge", "_odyssey"})
    for (const char* god : {"achilles",
                            "adonis",
                            "aeolus",
                            "aphrodite",
                            "apollo",
                            "ares",
                            "artemis",
                            "asteria",
                            "atalanta",
                            "athena",
                            "atlas",
                            "bellerophon",
                            "bia",
                            "castor_and_pollux",
                            "charon",
                            "charybdis",
                            "chronus",
                            "clio",
                            "demeter",
                            "dionysus",
                            "eris",
                            "eros",
                            "europa_and_talus",
                            "gaea",
                            "graeae",
                            "hades",
                            "harpies",
                            "hephaestus",
                            "hera",
                            "heracles",
                            "hermes",
                            "hestia",
                            "hippolyta",
                            "hypnus",
                            "iris",
                            "jason",
                            "limus",
                            "maenads",
                            "medea",
                            "medusa",
                            "minotaur",
                            "morpheus",
                            "nemesis",
                            "odysseus",
                            "pan",
                            "pegasus",
                            "persephone",
                            "polyphemus",
                            "poseidon",
                            "prometheus",
                            "proteus",
                            "scylla",
                            "selene",
                            "siren",
                            "terpsichore",
                            "theseus",
                            "triton",
                            "urania",
                            "zeus"})
      add(std::string("achievement_") + god + kind, "");
  for (const char* trophy : {"achievement_ascension", "achievement_descension", "achievement_heroic"}) add(trophy, "");
  add("OnlinePlayer1WinRate", "0"), add("OnlineScrollPercent", "0"), add("OnlinePlayer1NumberofMatches", "");
  add("OnlinePlayer1ELO", "");
  const std::vector<std::string> keys = GameManagerGoogle::AllPlayerPrefs();
  EXPECT_EQ(std::set(keys.begin(), keys.end()).size(), keys.size());
}

TEST_F(SavedGame, ComesBackAsItWas) {
  std::string text;
  const CompanionLogData match{
      .godWinner = "PAN", .godLoser = "ZEUS", .Player1Name = "a=b @@ EQUAL", .Player2Name = "<&>"};
  {
    const Driver game({.dataFolder = folder / "one", .randomSeed = 1});
    setting::onlineScrollPercent = 0.125f;
    setting::achievement("achievement_pan_challenge") = true;
    setting::gloryPoints = 3;
    companion_log::add(match);
    text = GameManagerGoogle::GeneratePlayerPrefString();
  }
  const Driver game({.dataFolder = folder / "two", .randomSeed = 1});
  const CampaignNode& atlas = *campaign::nodeOf(God::Atlas);
  const setting::Whole state{setting::Key(campaign::nodeKey(atlas))};
  state = 2;
  setting::gloryPoints = 12;
  GameManagerGoogle::SetPlayerPrefString(text + "@@Language=Italian@@broken@@OnlinePlayer1WinRate=many");
  EXPECT_EQ(setting::gloryPoints(), 3);
  EXPECT_EQ(setting::onlineScrollPercent(), 0.125f);
  EXPECT_TRUE(setting::achievement("achievement_pan_challenge")());
  EXPECT_EQ(state(), 2) << "the campaign only rises";
  EXPECT_EQ(setting::language(), "") << "no part of the progress";
  ASSERT_EQ(companion_log::read().data.size(), 1u);
  EXPECT_EQ(companion_log::read().data[0], match);
  GameManagerGoogle::SetPlayerPrefString("OnlineScrollPercent=0,25");
  EXPECT_EQ(setting::onlineScrollPercent(), 0.25f);
}

// Two people on one computer: nobody plays on in the other one's progress.
TEST_F(SavedGame, LiesInAFolderOfItsOwnForEachAccount) {
  const std::string players = folder.string();
  const auto own = [&](const std::string& account) { return folderOf(players, account).value_or("nobody knows"); };
  fs::create_directories(folder);
  EXPECT_EQ(own("ann"), players) << "the first one keeps what was played without an account";
  const auto signIn = [&](const std::string& account) {
    Driver game({.dataFolder = own(account), .randomSeed = 1});
    keepFolderFor(game.app(), account);
  };
  signIn("ann"), signIn("bob"), signIn("ann");
  EXPECT_EQ(own("ann"), players);
  EXPECT_EQ(own("bob"), players + "/accounts/bob");
  EXPECT_EQ(own(""), players);
  fs::remove(folder / "owner.cfg");
  fs::create_directory(folder / "owner.cfg");  // can't be read
  EXPECT_EQ(own("ann"), "nobody knows");
  EXPECT_EQ(own(""), players);
}

// --- Two devices of one account

struct Device {
  Device(LocalExchange& where, fs::path itsFolder) : exchange(where), folder(std::move(itsFolder)) {}

  void start() {
    if (game) return;
    game = std::make_unique<Driver>(AppOptions{.dataFolder = folder, .randomSeed = ++runs});
    const Running here(game->app());
    WriteStartDefaults();
    game->app().create("Account").add<PostAccount>();
    Account::current().signIn(
        [](bool) { Account::current().loadProgress([](bool) { Account::current().saveProgress(); }); });
    game->app().post = exchange.connect(game->app(), "ann");
  }
  // What the disk has is all that is left: of the last second something may be gone. How much glory that was.
  int kill() {
    if (!game) return 0;
    const auto glory = [&] {
      const Running here(game->app());
      return setting::gloryPoints();
    };
    const int before = glory();
    const fs::path left = folder.string() + ".left";
    for (std::error_code moved = std::make_error_code(std::errc::interrupted); moved;) {  // a file is being renamed
      fs::remove_all(left);
      fs::copy(folder, left, fs::copy_options::recursive, moved);
    }
    game.reset();
    fs::remove_all(folder);
    fs::rename(left, folder);
    game = std::make_unique<Driver>(AppOptions{.dataFolder = folder, .randomSeed = 1});
    const int lost = before - glory();
    game.reset();
    return lost;
  }
  LocalPost& post() const { return static_cast<LocalPost&>(*game->app().post); }

  LocalExchange& exchange;
  fs::path folder;
  std::unique_ptr<Driver> game;
  static inline std::uint64_t runs = 0;  // each device draws another name for itself
};

struct Account2 {
  explicit Account2(const fs::path& folder, unsigned seed)
      : devices{Device{exchange, folder / "one"}, Device{exchange, folder / "two"}}, chance(seed) {
    exchange.delay = {0, 0.3};
  }
  void run(int frames) {
    for (int i = 0; i < frames; ++i)
      for (Device& device : devices)
        if (device.game) device.game->app().frame(1 / 15.);
  }
  int random(int below) { return int(chance() % unsigned(below)); }

  void step() {
    Device& device = devices[std::size_t(random(2))];
    const int kind = random(8);
    history += std::to_string(&device - devices.data()) + "ESTGLDXK"[std::size_t(kind)] + std::string(" ");
    if (kind == 7) {
      glory -= device.kill();
      return;
    }
    device.start();
    if (kind == 6) {
      device.post().lineLost = !device.post().lineLost;
      return;
    }
    const Running here(device.game->app());
    switch (kind) {
      case 0:
        setting::gloryPoints = setting::gloryPoints() + 1, ++glory;
        break;
      case 1:
        setting::gloryPoints = setting::gloryPoints() - 1, --glory;
        break;
      case 2: {
        const std::string trophy = random(2) ? "achievement_pan_challenge" : "achievement_zeus_odyssey";
        setting::achievement(trophy) = true;
        trophies.insert(trophy);
        device.game->app().store().save();
        break;
      }
      case 3:
      case 4:
        matches.insert(std::to_string(++logged));
        companion_log::add({.godWinner = "PAN", .godLoser = "ZEUS", .Player1Name = std::to_string(logged)});
        break;
      default:
        if (const auto log = companion_log::read(); !log.data.empty()) {
          matches.erase(log.data[0].Player1Name);
          companion_log::remove(0, log.data[0]);
        }
    }
    Account::current().saveProgress();
  }
  void settle() {  // each device in turn, and the first once more
    for (const std::size_t turn : {0, 1, 0, 1}) {
      for (Device& device : devices) device.game.reset();
      devices[turn].start();
      run(60);
    }
    devices[0].game.reset(), devices[0].start(), run(60);
  }
  std::string difference() {
    std::string wrong;
    const Running here(devices[0].game->app());
    if (setting::gloryPoints() != 10 + glory)
      wrong += "glory " + std::to_string(setting::gloryPoints()) + " instead of " + std::to_string(10 + glory);
    for (const std::string& trophy : trophies)
      if (!setting::achievement(trophy)()) wrong += " lost " + trophy;
    std::multiset<std::string> log;
    for (const auto& entry : companion_log::read().data) log.insert(entry.Player1Name);
    if (log != std::multiset<std::string>(matches.begin(), matches.end())) {
      wrong += " log:";
      for (const auto& name : log) wrong += " " + name;
      wrong += " instead of:";
      for (const auto& name : matches) wrong += " " + name;
    }
    return wrong;
  }

  LocalExchange exchange;
  std::array<Device, 2> devices;
  std::mt19937 chance;
  int glory = 0, logged = 0;
  std::set<std::string> trophies, matches;
  std::string history;
};

TEST_F(SavedGame, LosesNothingBetweenTwoDevicesWhateverHappens) {
  const char* more = std::getenv("ROUNDS");
  for (int round = 0; round < (more ? std::atoi(more) : 40); ++round) {
    fs::remove_all(folder);
    Account2 account(folder, unsigned(round) + 1);
    for (int i = 0; i < 6; ++i) {
      account.step();
      account.run(account.random(2) ? 40 : account.random(6));
    }
    account.settle();
    EXPECT_EQ(account.difference(), "") << "round " << round << ": " << account.history;
  }
}

TEST_F(SavedGame, BringsEachEarnedNumberToTheOtherDevice) {
  Account2 account(folder, 1);
  const auto earned = [](const EarnedNumber& number) { return std::clamp(100000., number.low, number.high); };
  for (Device& device : account.devices) {
    device.start();
    account.run(60);
    const Running here(device.game->app());
    for (const EarnedNumber& number : kEarnedNumbers)
      if (&device == &account.devices[0])
        std::visit([&](const auto& setting) { setting = decltype(setting())(earned(number)); }, number.entry);
      else
        EXPECT_EQ(number.now(), earned(number)) << number.key();
    Account::current().saveProgress();
    account.run(60);
  }
}

TEST_F(SavedGame, PassesOnWhatOnlyALaterVersionCounts) {
  Driver game({.dataFolder = folder});
  PlayerPrefs::SetString("ProgressShares", "device a\nedition a 1\nsum a Later 5\nseen Later 5\n");
  EXPECT_NE(SharedProgress().copy().find("sum a Later 5"), std::string::npos);
}

// Both have filled up the same gap, with more than there is room for. What is spent then is gone.
TEST_F(SavedGame, GloryThatIsSpentAtItsLimitFalls) {
  Account2 account(folder, 1);
  const auto set = [&](Device& device, int glory) {
    const Running here(device.game->app());
    setting::gloryPoints = glory;
    Account::current().saveProgress();
  };
  const auto settled = [&] {
    account.settle();
    const Running here(account.devices[0].game->app());
    return setting::gloryPoints();
  };
  for (Device& device : account.devices) device.start(), set(device, kFullGlory);
  ASSERT_EQ(settled(), kFullGlory);
  set(account.devices[0], kFullGlory - 1);
  EXPECT_EQ(settled(), kFullGlory - 1);
}

// Nobody has deleted what a damaged file has lost.
TEST_F(SavedGame, MatchesOfADamagedLogComeBackFromTheOtherDevice) {
  for (const std::string damaged : {"<CompanionLogRecord><Record><Da", ""}) {
    fs::remove_all(folder);
    Account2 account(folder, 1);
    const auto log = [&](const std::string& name) {
      const Running here(account.devices[0].game->app());
      companion_log::add({.godWinner = "PAN", .godLoser = "ZEUS", .Player1Name = name});
      account.matches.insert(name);
      Account::current().saveProgress();
    };
    account.devices[0].start();
    account.run(60);
    log("Ann"), log("Ben");
    account.settle();
    std::ofstream(folder / "one" / "xml" / "CompanionLogRecord.xml") << damaged;
    if (!damaged.empty()) {
      const Running here(account.devices[0].game->app());
      companion_log::putAside();
    }
    log("Eve");
    account.settle();
    EXPECT_EQ(account.difference(), "") << damaged;
  }
}

// Nor one that can't be opened for a while. Once it can, its matches don't count twice.
TEST_F(SavedGame, MatchesOfAClosedLogStayOnBothDevices) {
  Account2 account(folder, 1);
  account.devices[0].start();
  account.run(60);
  for (const char* name : {"Ann", "Ben"}) {
    const Running here(account.devices[0].game->app());
    companion_log::add({.godWinner = "PAN", .godLoser = "ZEUS", .Player1Name = name});
    account.matches.insert(name);
  }
  account.settle();
  const fs::path log = folder / "one" / "xml" / "CompanionLogRecord.xml", away = folder / "away";
  fs::rename(log, away);
  fs::create_directory(log);  // as closed as another user's, also for root
  account.settle();
  {
    const Running here(account.devices[0].game->app());
    EXPECT_THROW(companion_log::read(), CompanionLogError);
  }
  account.devices[1].start();
  account.run(60);
  {
    const Running here(account.devices[1].game->app());
    EXPECT_EQ(companion_log::read().data.size(), 2u);
  }
  fs::remove(log);
  fs::rename(away, log);
  account.settle();
  EXPECT_EQ(account.difference(), "");
}

TEST_F(SavedGame, IsNotWrittenBeforeItWasRead) {
  LocalExchange exchange;
  exchange.put("save/ann/KelvarionGameSaved.dat.other", "achievement_pan_challenge=UNLOCKED");
  exchange.delay = {11, 11};  // too long for an answer
  Device device(exchange, folder / "one");
  device.start();
  const auto copies = [&] {
    return std::ranges::count_if(exchange.shelves,
                                 [](const auto& kept) { return kept.first.starts_with("save/ann/"); });
  };
  const auto hasTrophy = [&] {
    const Running here(device.game->app());
    return setting::achievement("achievement_pan_challenge")();
  };
  device.game->run(60);
  EXPECT_FALSE(hasTrophy());
  EXPECT_EQ(copies(), 1) << "a failed read isn't an empty one";
  exchange.delay = {};
  device.game->run(20);
  EXPECT_TRUE(hasTrophy());
  EXPECT_EQ(copies(), 2);
}

TEST_F(SavedGame, IsKeptAgainUntilItWorks) {
  struct Refusing : LocalPost {
    using LocalPost::LocalPost;
    void keep(std::string_view shelf, std::string_view text, std::function<void(bool)> done) override {
      if (!refuses) return LocalPost::keep(shelf, text, std::move(done));
      if (done) done(false);
    }
    bool refuses = true;
  };
  LocalExchange exchange;
  Device device(exchange, folder / "one");
  device.start();
  auto made = std::make_unique<Refusing>(device.game->app(), exchange, "ann");
  Refusing& post = *made;
  device.game->app().post = std::move(made);
  const auto isKept = [&] {
    device.game->run(5);
    return std::ranges::any_of(exchange.shelves, [](const auto& kept) { return kept.first.starts_with("save/ann/"); });
  };
  EXPECT_FALSE(isKept());
  post.refuses = false;
  EXPECT_TRUE(isKept());

  // Nor does it go there before the device's own disk has it.
  exchange.shelves.clear();
  const fs::path inTheWay = folder / "one" / ("settings." + std::to_string(getpid()) + ".new");
  fs::create_directory(inTheWay);
  setting::gloryPoints = 3;
  Account::current().saveProgress();
  EXPECT_FALSE(isKept());
  fs::remove(inTheWay);
  EXPECT_TRUE(isKept());
}

// Who closes the window in the middle of a match loses it then, and his other devices must know.
TEST_F(SavedGame, KnowsWhatHappensAsTheGameIsClosed) {
  struct Match : Component {
    void onQuit() override {
      setting::achievement("achievement_pan_challenge") = true;
      Account::current().saveProgress();
    }
  };
  struct Listening : LocalPost {
    using LocalPost::LocalPost;
    void keep(std::string_view shelf, std::string_view text, std::function<void(bool)> done) override {
      if (shelf.starts_with("save/ann/")) *copy = text;
      LocalPost::keep(shelf, text, std::move(done));
    }
    std::string* copy = nullptr;
  };
  LocalExchange exchange;
  Device device(exchange, folder / "one");
  device.start();
  std::string last;
  auto post = std::make_unique<Listening>(device.game->app(), exchange, "ann");
  post->copy = &last;
  device.game->app().post = std::move(post);
  device.game->app().create("Match").add<Match>();
  device.game->run(5);
  ASSERT_NE(last, "");
  device.game.reset();
  EXPECT_NE(last.find("achievement_pan_challenge=UNLOCKED"), last.npos) << last;
}

}  // namespace
