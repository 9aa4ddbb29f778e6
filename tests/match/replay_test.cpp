// Match logs played again: each match comes out as it was.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/developer.h"
#include "match/catalogue/settings.h"
#include "match/services/power_button.h"
#include "match/turn/hourglass.h"
#include "presentation/god_frames.h"
#include "presentation/power_card.h"
#include "runtime/running.h"
#include "runtime/widgets.h"
#include "tap_player.h"
#include "tests/offered_gods.h"
#include "tests/sanitized.h"
#include "tools/dev/replay/game_simulator.h"
#include "two_devices.h"

namespace {

struct DataFolder {
  DataFolder() {
    char name[] = "/tmp/replay-XXXXXX";
    path = mkdtemp(name);
  }
  ~DataFolder() { std::filesystem::remove_all(path); }
  std::filesystem::path path;
};

std::string joined(const std::vector<std::string>& words) {
  std::string text;
  for (const std::string& word : words) text += word + " ";
  return text;
}

// What was done, from the action's word on: who did it may differ.
std::string deedsIn(const std::filesystem::path& log) {
  std::ifstream file(log);
  std::string deeds;
  for (std::string line; std::getline(file, line);) {
    const std::size_t undo = line.find("Undo ("), equals = line.find('=');
    const std::size_t word = line.substr(0, equals).rfind(" - ");
    if (undo != line.npos)
      deeds += line.substr(undo) + "\n";
    else if (equals != line.npos && word != line.npos && !line.starts_with("Music Level") &&
             line.find("Seed =") == line.npos)
      deeds += line.substr(word + 3) + "\n";
  }
  return deeds;
}

struct Record {
  std::filesystem::path log;
  std::string history, position, deeds;
  explicit Record(const GameManager& gm)
      : log(gm.fileName), history(joined(gm.api().history)), position(gm.legal().description), deeds(deedsIn(log)) {}
};

// Two people, who sometimes think again, and sometimes give up.
Record playByLot(const std::string& folder, God first, God second, unsigned seed) {
  MatchTable match({first}, {second}, int(seed), folder);
  GameManager& gm = *match.gm;
  TapPlayer player(match);
  std::mt19937 chance(seed * 10000 + unsigned(first) * 100 + unsigned(second));
  for (int actions = 0; match.rest() && !gm.GameEnd; ++actions) {
    if (gm.legal().onlyResign()) {  // a dead end
      gm.ResetGame();
      continue;
    }
    if (actions >= 400) break;
    if (gm.activeplayer != -1 && chance() % 250 == 0) {
      gm.perform(command::Resign{});
      continue;
    }
    const Action a = *(gm.legal().begin() + chance() % gm.legal().size());
    if (a.is(ActionKind::Resign) || !player.canPlay(a)) continue;
    try {
      player.play(a);
    } catch (const std::exception&) {
      break;  // whether everything can be played is another test's question
    }
    if (chance() % 8 == 0) gm.CTC->UndoPressed();
  }
  return Record(gm);
}

Record playByComputers(const std::string& folder, God first, God second, unsigned seed) {
  constexpr std::size_t kLongest = 60;
  MatchTable match({first, "CPU1"}, {second, "CPU2"}, int(seed), folder);
  match.hurryComputers();
  GameManager& gm = *match.gm;
  int turn = 0;  // it ends with one, or after it the match would pass by itself what nobody has seen here
  for (int frames = 0; frames < 40000 && !gm.GameEnd; ++frames) {
    match.frames();
    if (gm.isRealComputer(gm.mover())) match.letThink();
    if (std::exchange(turn, gm.TurnNumber) != gm.TurnNumber && gm.api().history.size() >= kLongest) break;
  }
  return Record(gm);
}

// Empty when the match came out the same.
std::string playAgain(const std::string& folder, const Record& record, bool byPeople) {
  MatchTable match({}, {}, 1, folder);
  withDeveloperTools = true;
  match.open();
  match.frameTime = 1 / 60.;  // as people see it
  auto& simulator = *match.app.findComponent<GameSimulator>();
  match.app.find("Canvas")->child("GameSimulatorFileName")->get<runtime::TextField>()->set(record.log.stem());
  simulator.SimulateGame();
  for (int frames = 0; frames < 200000 && simulator.isRunning(); ++frames) match.frames();
  if (!simulator.failure().empty()) return simulator.failure();
  if (simulator.isRunning()) return "it doesn't end";
  if (HourglassCountdown::maxtime != 3) return "hourglasses stay short";
  const Record again(*match.gm);
  if (again.history != record.history) return "another history: " + again.history;
  if (again.position != record.position) return "another position: " + again.position;
  if (byPeople && again.deeds != record.deeds) return "another log:\n" + again.deeds + "instead of\n" + record.deeds;
  return match.gm->GameEnd ? "" : match.gm->differenceFromEngine();
}

// --- What can go wrong

// A match of two people with the replayer's controls, and a log in its data folder.
class Replayer : public testing::Test {
 protected:
  Replayer() : match({}, {}, 1, folder.path) {
    withDeveloperTools = true;
    match.open();
    simulator = match.app.findComponent<GameSimulator>();
  }
  std::string replay(const std::string& name, const std::string& lines = "", int longest = 5000) {
    if (!lines.empty())
      std::ofstream(folder.path / (name + ".txt"))
          << "---Player 1 = Pan (Human)---\r\n---Player 2 = Human (CPU3)---\r\nGame will be logged in: here\r\n"
          << lines;
    match.app.find("Canvas")->child("GameSimulatorFileName")->get<runtime::TextField>()->set(name);
    simulator->SimulateGame();
    for (int frames = 0; frames < longest && simulator->isRunning(); ++frames) match.frames();
    return simulator->failure();
  }

  DataFolder folder;
  MatchTable match;
  GameSimulator* simulator;
};

TEST_F(Replayer, SaysWhyALogCantBePlayed) {
  EXPECT_EQ(replay("../elsewhere"), "\"../elsewhere\" is no name of a log");
  EXPECT_EQ(replay("nothing"), "nothing.txt: it can't be opened");
  std::ofstream(folder.path / "other.txt") << "a = b\n";
  EXPECT_EQ(replay("other"), "other.txt: it isn't the log of a match");
  const std::string placed =
      "Human - PlacePawn=a1 (Red)\r\nHuman - PlacePawn=b1 (Red)\r\nHuman - PlacePawn=c1 (Red)\r\n"
      "Human - PlacePawn=d1 (Black)\r\n";
  EXPECT_EQ(replay("wrong", placed + "Human - Move=e5->e4 (Black)\r\n"), "wrong.txt, line 8: e5->e4 can't be played");
  EXPECT_EQ(replay("wind", placed + "Human - Wind=NW (Black)\r\n"), "wind.txt, line 8: NW can't be played");
  EXPECT_EQ(match.app.find("ReplayFailure")->getInChildren<runtime::Text>()->text, simulator->failure());
  EXPECT_EQ(replay("far", placed + "Human - Move=a1->a5 (Black)\r\n"), "far.txt, line 8: a1->a5 can't be played");
  EXPECT_EQ(HourglassCountdown::maxtime, 3);
  EXPECT_EQ(replay("placed", placed), "");
  EXPECT_FALSE(match.app.find("ReplayFailure"));
  EXPECT_EQ(replay("nothing"), "nothing.txt: it can't be opened") << "no line of the log before";
  match.app.setLanguage("Italian");
  EXPECT_EQ(replay("far"), "far.txt, riga 8: a1->a5 non si può giocare");
}

TEST_F(Replayer, LetsHeraclesBuildNothingAsComputersMay) {
  std::ofstream(folder.path / "idle.txt")
      << "---Player 1 = Heracles (CPU5)---\r\n---Player 2 = Pan (Human)---\r\nGame will be logged in: here\r\n"
         "CPU5 - PlacePawn=a1 (x)\r\nCPU5 - PlacePawn=b1 (x)\r\nHuman - PlacePawn=d4 (x)\r\n"
         "Human - PlacePawn=e4 (x)\r\nCPU5 - Move=a1->a2 (x)\r\nCPU5 - Dome=Heroic Build (x)\r\n"
         "CPU5 - Build=Pass (x)\r\n";
  EXPECT_EQ(replay("idle"), "");
  EXPECT_EQ(joined(match.gm->api().history), "a1 b1 d4 e4 a1->a2 Heroic Build Pass ");
}

TEST_F(Replayer, WaitsForWhoReadsAGodsCard) {
  const auto* frame = GodFrameController::of(0);
  const std::string before = frame->m_GodName->text;
  std::ofstream(folder.path / "read.txt") << "---Player 1 = Pan (Human)---\r\n---Player 2 = Atlas (Human)---\r\n"
                                             "Game will be logged in: here\r\nHuman - PlacePawn=a1 (Red)\r\n";
  match.app.find("Canvas")->child("GameSimulatorFileName")->get<runtime::TextField>()->set("read");
  simulator->SimulateGame();
  match.frames(2);
  match.app.findHidden("PowerCard")->get<PowerCard>()->open(0);
  match.frames(600);
  EXPECT_TRUE(simulator->isRunning());
  EXPECT_EQ(match.gm->api().history.size(), 0u);
  match.app.find("PowerCard")->get<PowerCard>()->close();
  match.rest();
  EXPECT_EQ(joined(match.gm->api().history), "a1 ");
  EXPECT_EQ(frame->m_GodName->text, "Pan") << "and not " << before;
}

TEST_F(Replayer, LetsTheHourglassesBlink) {
  const auto& group = *match.gm->CTC->object().get<runtime::CanvasGroup>();
  match.app.find("Canvas")->child("Blink")->setActive(true);
  match.frames(10);
  std::string seen;
  for (int second = 0; second < 7; ++second) {
    match.frames(20);
    seen += group.opacity > 0 ? '|' : '.';
  }
  EXPECT_EQ(seen, ".|.|.||");
}

TEST_F(Replayer, HandsASideToTheComputer) {
  ASSERT_EQ(replay("begun", "Human - PlacePawn=a1 (Red)\r\nHuman - PlacePawn=b1 (Red)\r\n"), "");
  EXPECT_EQ(joined(match.gm->api().history), "a1 b1 ");
  EXPECT_TRUE(match.app.findByTag("MovementIndicator"));
  simulator->ToggleCPUHuman();
  EXPECT_FALSE(match.app.findByTag("MovementIndicator")) << "only people are shown where to place";
  EXPECT_TRUE(match.gm->m_Players[1].isCPU);
  EXPECT_EQ(setting::seat(1).cpu(), setting::Controller::CPU3);
  match.rest();
  EXPECT_EQ(match.gm->api().history.size(), 4u);
  simulator->ToggleMultiplayer();  // alone
  EXPECT_FALSE(match.gm->Multiplayer);
}

// --- Each god against others, in both seats. In parts, which can run side by side. Under the sanitizers one match of
// 14 has to do: all of its frames are played twice.
constexpr int kParts = 8;
class ReplayedRandomMatch : public testing::TestWithParam<int> {
 protected:
  void ofAll(Record (*play)(const std::string&, God, God, unsigned), unsigned matches, bool byPeople) {
    runtime::App app({.assetsFolder = PROJECT_FOLDER "/assets"});  // has the list
    const std::vector<God> gods = offeredGods();
    std::mt19937 chance{unsigned(GetParam())};
    const char* only = getenv("GOD");
    if (getenv("N")) matches = unsigned(atoi(getenv("N")));
    const bool all = !kSanitized || !byPeople || only || getenv("N");
    unsigned number = unsigned(GetParam());
    const std::size_t end = byPeople || getenv("N") ? gods.size() : kParts;
    for (std::size_t i = std::size_t(GetParam()); i < end; i += kParts)
      for (unsigned seed = 1; seed <= matches; ++seed) {
        const God other = opponentFor(gods[i], chance);
        const God first = seed % 2 ? gods[i] : other, second = seed % 2 ? other : gods[i];
        if (only && namesOf(gods[i]).card != only) continue;
        if (++number % 14 != 0 && !all) continue;
        const DataFolder folder;
        std::string trouble;
        try {
          const Record record = play(folder.path, first, second, seed);
          trouble = playAgain(folder.path, record, byPeople);
          if (const char* kept = getenv("KEEP"); kept && !trouble.empty())
            std::filesystem::copy(
                record.log, kept + ("/" + namesOf(first).card + "-" + namesOf(second).card + std::to_string(seed)),
                std::filesystem::copy_options::overwrite_existing);
        } catch (const std::exception& e) {
          trouble = std::string("while it was played first: ") + e.what();
        }
        EXPECT_EQ(trouble, "") << namesOf(first).card << " - " << namesOf(second).card << ", seed " << seed;
      }
  }
};
// Eris takes control, thinks again, and moves her own worker.
TEST(ReplayedMatch, GivesControlBack) {
  const DataFolder folder;
  std::optional<Record> record;
  {
    MatchTable match({God::Eris}, {}, 1, folder.path);
    TapPlayer player(match);
    for (const char* action : {"c1", "e5", "d3", "a4"}) player.play(action), match.rest();
    ASSERT_TRUE(match.press(rowOf(PowerButton::Control).name));
    match.rest();
    match.gm->CTC->UndoPressed();
    match.rest();
    for (const char* action : {"c1->b2", "Tile-c2"}) player.play(action), match.rest();
    record.emplace(*match.gm);
  }
  EXPECT_EQ(playAgain(folder.path, *record, true), "");
}

// Reports come from beginners, and from either of two devices.
TEST(ReplayedMatch, WasGuidedOrOnline) {
  const DataFolder beginner, host, guest;
  std::vector<Record> records;
  {
    MatchTable guided({}, {God::Mortal, "CPU1"}, 1, beginner.path);
    setting::tutorialMode = true;
    guided.open();
    guided.frames(600);
    records.emplace_back(*guided.gm);
  }
  {
    TwoDevices match(God::Pan, God::Minotaur, 1, false, {}, {host.path, guest.path});
    play(match, {"a1", "b1", "d5", "e5", "a1->a2", "Tile-a1"});
    for (const int seat : {0, 1}) records.emplace_back(match.gm(seat));
  }
  for (const Record& record : records) {
    const DataFolder developer;
    std::filesystem::copy(record.log, developer.path);
    EXPECT_EQ(playAgain(developer.path, record, true), "");
  }
}

// What somebody has thought better of isn't played again.
TEST(ReplayedMatch, LeavesOutWhatWasTakenBack) {
  const DataFolder folder;
  std::optional<Record> record;
  {
    MatchTable match({God::Hermes}, {God::Heracles}, 1, folder.path);
    const auto tap = [&](std::initializer_list<const char*> cells) {
      for (const char* cell : cells) match.tap(squareOf(cell)), match.rest();
    };
    tap({"a1", "a2", "d4", "e5", "a2", "a3", "a1", "a3", "a4"});
    ASSERT_TRUE(match.press(rowOf(PowerButton::EndMove).name));
    match.rest();
    tap({"a3", "d4", "d3"});
    for (const PowerButton button : {PowerButton::BuildDome, PowerButton::SkipBuild}) {
      ASSERT_TRUE(match.press(rowOf(button).name));
      match.rest();
    }
    tap({"d4"});
    record.emplace(*match.gm);
  }
  EXPECT_EQ(record->history, "a1 a2 d4 e5 a2->a3->a4 Pass Tile-a3 using a4 d4->d3 Tile-d4 ");
  EXPECT_EQ(playAgain(folder.path, *record, false), "");
}

// Logs come by mail: a line may be missing, stand twice, or be nonsense. Each match is played after another one.
TEST_F(Replayer, TakesWhateverSomebodySends) {
  constexpr const char* kLines[] = {"Human - Wind=NW (x)",
                                    "Human - Undo (x)",
                                    "Human - Resign (x)",
                                    "Human - Impersonate=Player 1 (x)",
                                    "Human - Impersonate=d4->d5 (x)",
                                    "Human - Skip=Pass (x)",
                                    "Human - Forced Pass= (x)",
                                    "Human - Build=Tile-c3 (x)",
                                    "Human - PlacePawn=c3 (x)",
                                    "Human - Move=z9->> (x)",
                                    "Human - Move=-> (x)",
                                    "Human - =  - = (x)"};
  const char* rounds = getenv("ROUNDS");
  std::mt19937 chance(1);
  const std::vector<God> gods = offeredGods();
  for (int round = 0; round < (rounds ? atoi(rounds) : 12); ++round) {
    const God first = gods[chance() % gods.size()], second = opponentFor(first, chance);
    const DataFolder other;
    std::vector<std::string> lines;
    {
      const Record record = playByLot(other.path, first, second, unsigned(round));
      std::ifstream log(record.log);
      for (std::string line; std::getline(log, line);) lines.push_back(line);
    }
    const runtime::Running here(match.app);
    const std::size_t head = 12;
    for (int change = 0; change < 3 && lines.size() > head; ++change) {
      const auto at = lines.begin() + std::ptrdiff_t(head + chance() % (lines.size() - head));
      const unsigned kind = chance() % 3;
      if (kind == 0) lines.erase(at);
      if (kind == 1) std::swap(*at, lines[head + chance() % (lines.size() - head)]);
      if (kind == 2) lines.insert(at, kLines[chance() % std::size(kLines)]);
    }
    std::ofstream sent(folder.path / "sent.txt");
    for (const std::string& line : lines) sent << line << "\n";
    sent.close();
    SCOPED_TRACE(namesOf(first).card + " - " + namesOf(second).card);
    replay("sent", "", 100'000);
    EXPECT_FALSE(simulator->isRunning());
  }
}

INSTANTIATE_TEST_SUITE_P(OfEveryGod, ReplayedRandomMatch, testing::Range(0, kParts));

TEST_P(ReplayedRandomMatch, ByTaps) { ofAll(playByLot, 7, true); }
// They take their time: one of each part, and with N=2 two of each god.
TEST_P(ReplayedRandomMatch, ByComputers) { ofAll(playByComputers, getenv("N") ? 2 : 1, false); }

}  // namespace
