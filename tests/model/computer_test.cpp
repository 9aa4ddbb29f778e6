// The computer player: it thinks in a thread, so the match must neither wait for it nor be surprised by it.
#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <stop_token>
#include <thread>

#include "engine/api/java_api_impl.h"
#include "fixture.h"
#include "match/catalogue/player_prefs.h"
#include "match/catalogue/settings.h"
#include "match/model/computer_player.h"

namespace {

class Computer : public testing::Test {
 protected:
  Computer() : match(God::Pan, God::Atlas), gm(*match.gm) {}

  // Both have two workers, and the computer begins.
  void begin(const char* level) {
    for (const char* a : {"b2", "d4", "b4", "d2"}) match.play(a);
    PlayerPrefs::SetString("Player1CPU", level);
    gm.m_Players[0].isCPU = gm.m_Players[0].isCPUOriginal = true;
  }
  // Its thread runs on real time.
  bool until(const std::function<bool()>& condition, double longest = 60) {
    const auto start = std::chrono::steady_clock::now();
    while (std::chrono::steady_clock::now() - start < std::chrono::duration<double>(longest)) {
      if (condition()) return true;
      match.app.frame(1.0 / 60);
    }
    return false;
  }
  bool thinks() const { return gm.m_ORVU.OrvuStatus == OrvuIntegration::RUNNING; }
  bool answered() const { return gm.m_ORVU.OrvuStatus == OrvuIntegration::DONE; }

  MatchInApp match;
  PlainMatch& gm;
};

TEST_F(Computer, PlaysAWholeGameAgainstItself) {
  computersHurry = true;
  const char* levels[] = {"CPU1", "CPU2", "CPU3", "CPU4", "CPU5", "CPU9", ""};
  match.deal(God::Heracles, God::Jason);
  for (Player& p : gm.m_Players) p.isCPU = p.isCPUOriginal = true;
  for (int i = 0; gm.legal().winner == -1; ++i) {
    PlayerPrefs::SetString("Player" + std::to_string(gm.mover() + 1) + "CPU", levels[i % 7]);
    ASSERT_TRUE(until([&] { return answered(); })) << i;
    ASSERT_TRUE(gm.legal().contains(gm.m_ORVU.result)) << gm.m_ORVU.result;
    match.play(std::exchange(gm.m_ORVU.result, ""));
    gm.m_ORVU.OrvuStatus = OrvuIntegration::IDLE;  // as the match does when it takes the answer
  }
  ASSERT_TRUE(until([&] { return gm.m_ORVU.OrvuStatus == OrvuIntegration::IDLE; }));  // nothing more to think about
}

TEST_F(Computer, ThinksOnceForATurn) {
  begin("CPU4");
  ASSERT_TRUE(until([&] { return answered(); }));
  match.play(std::exchange(gm.m_ORVU.result, ""));
  gm.m_ORVU.OrvuStatus = OrvuIntegration::IDLE;
  const int mover = gm.mover();
  for (int i = 0; i < 25; ++i) match.app.frame(1.0 / 60);  // over before a search of this level could end
  ASSERT_TRUE(answered());
  EXPECT_TRUE(gm.legal().contains(gm.m_ORVU.result));
  EXPECT_EQ(gm.mover(), mover);

  gm.undoAction();  // then it wonders anew
  for (int i = 0; i < 25; ++i) match.app.frame(1.0 / 60);
  EXPECT_TRUE(thinks());
}

struct Interruption {
  const char* name;
  std::function<void(PlainMatch&)> happens;
};
void PrintTo(const Interruption& i, std::ostream* out) { *out << i.name; }
const Interruption kInterruptions[] = {
    {"Undo", [](PlainMatch& gm) { gm.undoAction(); }},
    {"End", [](PlainMatch& gm) { gm.GameEnd = true; }},
    {"Rematch",
     [](PlainMatch& gm) {
       gm.m_Players[0].isCPU = gm.m_Players[0].isCPUOriginal = false;
       gm.startEngine();
     }},
};
class Interrupted : public Computer, public testing::WithParamInterface<Interruption> {};
INSTANTIATE_TEST_SUITE_P(Computer, Interrupted, testing::ValuesIn(kInterruptions),
                         [](const auto& test) { return std::string(test.param.name); });

TEST_P(Interrupted, ForgetsWhatItThoughtOf) {
  begin("CPU5");
  ASSERT_TRUE(until([&] { return thinks(); }));
  until([] { return false; }, 0.3);  // deep in thought
  ASSERT_TRUE(thinks());
  GetParam().happens(gm);
  match.app.frame(1.0 / 60);
  until([&] { return answered(); }, 0.3);  // no answer comes after it
  EXPECT_EQ(gm.m_ORVU.OrvuStatus, OrvuIntegration::IDLE);
  EXPECT_EQ(gm.m_ORVU.result, "");
}

TEST_F(Computer, LeavesWithTheMatch) {
  begin("CPU5");
  ASSERT_TRUE(until([&] { return thinks(); }));
  until([] { return false; }, 0.3);
  gm.object().destroy();  // the runtime drops what a thread brings for it
  until([] { return false; }, 0.2);
}

TEST_F(Computer, PlaysOnWhenItsAnswersAreNoGood) {
  computersHurry = true;
  gm.TutorialListofMoves = {"", "", "", "", "a1->e5"};
  begin("CPU1");
  ASSERT_TRUE(until([&] { return answered(); }));
  EXPECT_TRUE(gm.legal().contains(gm.m_ORVU.result)) << gm.m_ORVU.result;
  EXPECT_NE(gm.m_ORVU.result, "Resign");
}

// So that a level plays alike on all of them. A speed that isn't known yet counts as the reference, 300.
TEST_F(Computer, ThinksLongerOnASlowDeviceAndShorterOnAFastOne) {
  for (const auto& [measured, seconds] : {std::pair{-1.f, 0.5}, {150.f, 1.0}, {3000.f, 0.05}}) {
    setting::benchmark = measured;
    gm.startEngine();
    const auto engine = gm.api().clone();
    engine->setSearch(api::SearchType::MOBILE, api::SearchStrength::MASTER, -1, -1);
    EXPECT_DOUBLE_EQ(engine->secs, seconds) << measured;
  }
}

// Others who compute at the same time make it slower, not weaker.
TEST(Clock, OfTheComputerStandsWhileItWaitsForAProcessor) {
  api::JavaApiImpl engine;
  engine.init(api::SearchType::MOBILE, nullptr, -1, -1, "PAN", "ATLAS");
  std::stop_source atOnce;
  atOnce.request_stop();
  OrvuIntegration::bestSteps(engine, "CPU5", atOnce.get_token());
  ASSERT_TRUE(engine.clock);
  const auto before = engine.clock();
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_LT(engine.clock() - before, std::chrono::milliseconds(25));
}

// He loses in either case; but without the worker on e2 the opponent has to find a longer way.
TEST(Hero, WhoHasLostUsesHisPower) {
  api::JavaApiImpl engine;
  engine.init(api::SearchType::MOBILE, nullptr, -1, -1, 4, 0, "Theseus", "MAN");
  engine.applyHistory({"e2", "c2", "c3", "d3", "c2->d1", "Tile-d2", "c3->d2", "Tile-c1", "e2->e1", "Tile-e2", "d3->e3",
                       "Tile-e2", "d1->c1", "Tile-c2", "d2->e2", "Tile-d2", "c1->d1", "Tile-c1"});
  for (const char* level : {"CPU1", "CPU2", "CPU3"})
    EXPECT_EQ(OrvuIntegration::bestSteps(engine, level), std::vector<std::string>{"Kill-e2"}) << level;
}

// Two workers side by side would be caught in their first turn.
TEST(Placement, KeepsItsDistanceBeforeTheMaenadsCome) {
  for (const char* level : {"CPU1", "CPU5", "CPU5"}) {
    api::JavaApiImpl engine;
    engine.init(api::SearchType::MOBILE, nullptr, 7950, -1, -1, 0, "PAN", "MAENADS");
    while (engine.getState().playerToMove == 1)
      for (const std::string& step : OrvuIntegration::bestSteps(engine, level)) engine.applyMove(step);
    const auto workers = engine.getState().pieces[1];
    EXPECT_GT(std::max(std::abs(workers[0].row - workers[1].row), std::abs(workers[0].col - workers[1].col)), 1)
        << level << workers[0].cell << workers[1].cell;
  }
}

TEST_F(Computer, DecidesQuicklyWhetherToTakeControl) {
  match.deal(God::Dionysus, God::Pan);
  begin("CPU1");
  gm.startService(gm.computer().answerQuickly());
  ASSERT_TRUE(until([&] { return !gm.m_ORVU.result.empty(); }, 5));
  EXPECT_TRUE(gm.legal().contains(gm.m_ORVU.result));
}

TEST(AI, SettingsAreWrittenOnceAndReadEveryTurn) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "ai-settings-test";
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  AI ai;
  ai.begin(folder);
  EXPECT_EQ(ai.setting("AITreeDepth", ""), "3");
  EXPECT_FALSE(ai.AIEnableUndo() || ai.LogIntoFile);
  std::ofstream(folder / "AI.cfg") << "AIEnableUndo=OFF\r\n[Config]\r\nAIEnableUndo=ON\r\nEnableLog=ON\r\n";
  ai.begin(folder);
  EXPECT_TRUE(ai.AIEnableUndo() && ai.LogIntoFile && ai.sr.is_open());
  std::filesystem::remove_all(folder);
}

}  // namespace
