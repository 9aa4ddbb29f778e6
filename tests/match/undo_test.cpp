// Any turn can be taken back, at any moment of it, and then the board is as it was.
#include "match/table/undo.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <set>

#include "board_check.h"
#include "engine/api/java_api_impl.h"
#include "match/services/end_menus.h"
#include "presentation/popups.h"
#include "runtime/model.h"
#include "runtime/particles.h"
#include "tap_player.h"
#include "tests/offered_gods.h"

namespace {

class Replay {
 public:
  Replay(God first, God second, unsigned seed) : table_({first}, {second}, int(seed)), gm_(*table_.gm), chance_(seed) {}

  // In the middle of a turn, as the pause menu does.
  void restart() {
    table_.rest();
    const std::string before = seen();
    for (int turn = 0; turn < 8 && goesOn(); ++turn) {
      playTurn(gm_.mover(), turn < 7 ? 1000 : 1 + chance_() % 3);
      if (turn < 7) table_.rest();
    }
    const std::string played = history(gm_.api().history);
    gm_.endMenus().RestartWithSameGods(false);
    ASSERT_TRUE(table_.rest()) << played;
    EXPECT_EQ(seen(), before) << played;
    EXPECT_EQ(GenericPopupMessage::shown(), nullptr) << played;
  }

  void run() {
    for (int turn = 0; turn < 30; ++turn) {
      table_.rest();
      const std::string before = seen();
      const bool placing = gm_.activeplayer == -1;
      const std::size_t began = gm_.api().history.size();
      playTurn(gm_.mover(), 1 + chance_() % 4);
      if (!goesOn()) return;
      if (!gm_.GodSirenDone) {  // there an undo begins a new match
        table_.rest();
        continue;
      }
      const std::vector<std::string> played = gm_.api().history;
      gm_.ResetGame();
      ASSERT_TRUE(table_.rest()) << history(played);
      ASSERT_EQ(gm_.activeplayer == -1 ? gm_.differenceFromEngine() : wrongOnBoard(gm_), "") << history(played);
      if (!placing && gm_.api().history.size() == began) EXPECT_EQ(seen(), before) << history(played);
      const int player = gm_.mover();
      const std::size_t kept = gm_.api().history.size();
      ASSERT_LE(kept, played.size());
      // What was taken back can be played again, and then the turn ends.
      while (gm_.api().history.size() < played.size()) play(played[gm_.api().history.size()]);
      playTurn(player, 1000);
      if (!goesOn()) return;
      ASSERT_TRUE(table_.rest());
    }
  }

  void takeBack(const std::vector<const char*>& before, const std::vector<const char*>& turn) {
    for (const char* action : before) play(action), table_.rest();
    const std::string then = seen();
    for (const char* action : turn) play(action);
    gm_.ResetGame();
    table_.rest();
    EXPECT_EQ(seen(), then);
  }

 private:
  // Marks and lasting effects on the board, and where they are.
  std::string seen() {
    table_.frames(30);  // some come or fade slowly
    std::multiset<std::string> effects;
    for (const auto* p : table_.app.allComponents<runtime::ParticleSystem>()) {
      if (!p->looping || !p->playing() || !p->object().active() || p->object().name() == "Snow") continue;
      const runtime::Vec3 at = p->object().position();
      effects.insert(p->object().name() + " " + std::to_string(std::lround(at.x / gm_.gridSize)) + "," +
                     std::to_string(std::lround(at.z / gm_.gridSize)));
    }
    std::string all;
    for (const std::string& effect : effects) all += effect + "\n";
    return all;
  }
  bool goesOn() const { return gm_.legal().winner == -1 && !gm_.legal().any(ActionKind::Resign); }
  // At most so many actions, as long as this player is to move.
  void playTurn(int player, std::size_t longest) {
    for (; longest > 0 && gm_.mover() == player && goesOn() && !gm_.CountDownStarted; --longest) {
      if (gm_.mustLoseThisTurn()) return;  // he is told so, and only UNDO is left
      const LegalActions& legal = gm_.legal();
      const Action next = *(legal.begin() + std::ptrdiff_t(chance_() % legal.size()));
      if (TapPlayer(table_).canPlay(next)) play(next.text);
    }
  }
  void play(const std::string action) {  // a copy: the list of actions changes
    table_.frames(3);                    // a popup may have come up
    const std::size_t size = gm_.api().history.size();
    const std::string before = history(gm_.api().history) + ": " + gm_.legal().description;
    try {
      TapPlayer(table_).play(action);
    } catch (const std::exception& e) {
      throw std::runtime_error(e.what() + std::string(" after") + before);
    }
    const auto& now = gm_.api().history;
    if (now.size() <= size || now[size] != action) throw std::runtime_error(action + " wasn't played after" + before);
  }
  static std::string history(const std::vector<std::string>& actions) {
    std::string all;
    for (const std::string& action : actions) all += " " + action;
    return all;
  }

  MatchTable table_;
  GameManager& gm_;
  std::mt19937 chance_;
};

// In parts, which can run side by side.
constexpr std::size_t kParts = 4;
class Undo : public testing::TestWithParam<std::size_t> {
 protected:
  // Each god against another one.
  void withGods(void (Replay::*play)()) {
    std::mt19937 chance(5);
    std::vector<std::pair<God, God>> pairs;
    {
      const runtime::App forTheList({.assetsFolder = PROJECT_FOLDER "/assets"});
      for (const God god : offeredGods()) pairs.emplace_back(god, opponentFor(god, chance));
    }
    for (std::size_t i = GetParam(); i < pairs.size(); i += kParts) {
      const auto& [god, other] = pairs[i];
      SCOPED_TRACE(namesOf(god).card + " against " + namesOf(other).card);
      try {
        (Replay(god, other, chance()).*play)();
      } catch (const std::exception& e) {
        ADD_FAILURE() << e.what();
      }
    }
  }
};
INSTANTIATE_TEST_SUITE_P(OfEveryGod, Undo, testing::Range(std::size_t(0), kParts));

// Each may control the other, and take that back in the middle.
TEST(Undo, OfDionysusLeavesErisHerTurns) {
  for (unsigned seed = 1; seed <= 6; ++seed) {
    SCOPED_TRACE(seed);
    Replay(God::Eris, God::Dionysus, seed).run();
  }
}

// Those of Adonis bind whom he chose before, and those of Eros are there when his two have come to rest side by side.
TEST(Undo, LeavesHeartsWhereTheyWere) {
  Replay(God::Adonis, God::Adonis, 1)
      .takeBack({"b2", "b4", "d2", "d4", "b2->b3", "Tile-a3", "Select b3", "Select d2"},
                {"d2->c3", "Tile-d3", "Select c3", "Select b4"});
  Replay(God::Eros, God::Harpies, 1).takeBack({"c1", "c5", "a4", "e4", "c1->c2,c2=>c4", "Tile-b5"}, {"a4->a5"});
}

// Bia kills Gaea's woman, and Gaea answers the dome of the same turn with another worker.
TEST(UndoOfAKill, SendsTheNewcomerAway) {
  MatchTable table({God::Gaea}, {God::Bia});
  GameManager& gm = *table.gm;
  for (const char* action :
       {"d1", "e2", "e1", "c3", "e2->e3", "Tile-d4", "c3->d3", "Tile-d4", "e3->e4", "Tile-d4", "e1->e2", "Tile-e3"}) {
    TapPlayer(table).play(action);
    ASSERT_TRUE(table.rest()) << action;
  }
  const runtime::Ref<PawnManager> woman = gm.workerAt(squareOf("e2")), man = gm.workerAt(squareOf("e4"));
  const int figure = woman->figure;
  for (const char* action : {"e4->e3", "Dome-d4", "c5"}) TapPlayer(table).play(action);
  gm.ResetGame();
  ASSERT_TRUE(table.rest());
  EXPECT_EQ(gm.workerAt(squareOf("e2"))->figure, figure);
  EXPECT_EQ(gm.workerAt(squareOf("e4")), man.get());
  EXPECT_EQ(gm.TotalNumberofPawn, 4);
}

// Bia has taken the woman some turns ago, and now the man.
TEST(UndoOfAKill, BringsBackWhoWent) {
  MatchTable table({}, {God::Bia});
  GameManager& gm = *table.gm;
  for (const char* action : {"d1", "c5", "b3", "a4", "d1->c2", "Tile-c1", "a4->a5", "Tile-a4"}) {
    TapPlayer(table).play(action);
    ASSERT_TRUE(table.rest()) << action;
  }
  const auto shape = [&] { return gm.worker(0, 0)->object().getInChildren<runtime::MeshRenderer>()->mesh; };
  const auto man = shape();
  TapPlayer(table).play("c5->b5");
  ASSERT_TRUE(gm.m_Players[0].m_Pawns.empty());
  gm.ResetGame();
  ASSERT_TRUE(table.rest());
  EXPECT_EQ(shape(), man);
}

TEST_P(Undo, TakesAnyTurnBack) { withGods(&Replay::run); }
TEST_P(Undo, ARestartLeavesNothingBehind) { withGods(&Replay::restart); }

}  // namespace
