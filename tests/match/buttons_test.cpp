// The buttons of the gods' powers under an impatient finger.
#include <gtest/gtest.h>

#include <random>
#include <set>

#include "engine/api/java_api_impl.h"
#include "match/services/power_button.h"
#include "match/turn/hourglass.h"
#include "runtime/widgets.h"
#include "tap_player.h"
#include "tests/offered_gods.h"

namespace {

// Plays by chance, and presses each button that he is offered twice, a second apart.
class Presser {
 public:
  explicit Presser(God god) : table({god}) {}

  void play(int actions) {
    for (; actions > 0 && table.rest() && !gm.GameEnd && !gm.mustLoseThisTurn(); --actions) {
      if (const PowerButtonRow* button = newButton()) {
        pressTwice(*button);
        continue;
      }
      const Action next = chooseAction();
      if (next.moves() && gm.activepawn == -1) {
        table.tap(next.from);
        table.frames(10);
        if (newButton()) continue;  // that comes with a worker
      }
      TapPlayer(table).play(next);
    }
  }

  std::set<PowerButton> pressed;

 private:
  void click(const runtime::Object& button) {
    const auto corners = button.get<runtime::Box>()->corners();
    table.touch((corners[0] + corners[2]) * 0.5f);
  }

  const PowerButtonRow* newButton() const {
    for (const PowerButtonRow& row : powerButtons())
      if (row.press && table.offers(row.name) && !pressed.contains(row.button)) return &row;
    return nullptr;
  }

  void pressTwice(const PowerButtonRow& row) {
    pressed.insert(row.button);
    const runtime::Object& button = *table.app.find("Canvas")->child("ControlPanel")->child(row.name);
    table.frames(10);  // one that has just come takes no tap yet
    click(button);
    EXPECT_FALSE(button.active()) << row.name;
    table.frames(int(1 / table.frameTime));
    const std::vector<std::string> played = gm.api().history;
    click(button);
    table.frames(4);
    EXPECT_EQ(gm.api().history, played) << row.name;
    click(*gm.CTC->undoPlates[std::size_t(gm.CTC->player)]);
  }

  // Towers grow, and nobody climbs them: some powers begin with a dome.
  Action chooseAction() {
    const auto worth = [&](const Action& a) {
      if (a.is(ActionKind::Resign) || !TapPlayer(table).canPlay(a)) return -1;
      return a.builds() ? gm.Buildings[a.to] : int(a.moves() && gm.Buildings[a.end] == 0);
    };
    std::vector<Action> best;
    for (const Action& a : gm.legal()) {
      const int more = best.empty() ? 1 : worth(a) - worth(best.front());
      if (more > 0) best.clear();
      if (more >= 0) best.push_back(a);
    }
    return best[chance() % best.size()];
  }

  MatchTable table;
  GameManager& gm = *table.gm;
  std::mt19937 chance{3};
};

TEST(Buttons, PressedTwiceDeclineNothing) {
  runtime::App app({.assetsFolder = PROJECT_FOLDER "/assets"});  // has the list
  std::set<PowerButton> pressed;
  for (const God god : offeredGods()) {
    SCOPED_TRACE(namesOf(god).card);
    Presser presser(god);
    presser.play(45);
    pressed.merge(presser.pressed);
  }
  using B = PowerButton;
  for (const B begins :
       {B::Control, B::BuildBefore, B::BuildDome, B::PlaceWorker, B::MoveFast, B::AllMove, B::AllBuild})
    EXPECT_TRUE(pressed.contains(begins)) << rowOf(begins).name << " was never offered";
}

}  // namespace
