// Another match on the same board, asked for at an awkward moment.
#include <gtest/gtest.h>

#include "app/shell/pause_menu.h"
#include "board_check.h"
#include "match/catalogue/settings.h"
#include "match/services/end_menus.h"
#include "match/turn/hourglass.h"
#include "match_table.h"
#include "presentation/god_frames.h"
#include "presentation/popups.h"
#include "tap_player.h"

namespace {

struct Restart : testing::TestWithParam<const char*> {
  MatchTable table{{God::Pan}, {God::Hermes}};
  GameManager& gm = *table.gm;
  void play(std::initializer_list<const char*> actions) {
    for (const char* action : actions) TapPlayer(table).play(action), table.rest();
  }
};

TEST_P(Restart, BeginsAnewWhateverIsUnderWay) {
  play({"a1", "b1", "d5", "e5"});
  const std::string when = GetParam();
  if (when == "selected") table.tap(squareOf("a1"));
  if (when == "stepped") play({"a1->a2"});
  if (when == "countdown" || when == "moving") {
    TapPlayer(table).play("a1->a2");
    table.rest();
    TapPlayer(table).play("Tile-a1");
    if (when == "countdown") table.frames(30);
  }
  if (when == "passing") {
    play({"a1->a2"});
    TapPlayer(table).play("Tile-a1");
    for (int i = 0; i < 200 && gm.activeplayer == 0; ++i) table.frames();
    table.frames(4);  // the light is on its way to the other name
  }
  gm.endMenus().RestartWithSameGods(true);
  gm.endMenus().RestartWithSameGods(true);  // twice: the gods change seats once
  gm.CTC->UndoPressed();
  table.tap(squareOf("c3"));
  table.rest();
  table.frames(60);

  EXPECT_EQ(setting::seat(0).godName(), "HERMES");
  EXPECT_EQ(gm.NumPawns, 0);
  EXPECT_EQ(gm.activeplayer, -1);
  EXPECT_EQ(gm.legal().histCount, 0);
  EXPECT_FALSE(gm.DeviceWasPassed) << "the board is empty";
  for (int side : {0, 1}) EXPECT_FALSE(gm.CTC->countdown(side).isGlow) << "there is nothing to take back";
  EXPECT_LT(gm.CTC->hourglass1CanvasGroup->opacity, 0.6f);
  for (int side : {0, 1}) EXPECT_EQ(GodFrameController::of(side)->m_GodGlow->opacity, side == 0) << "he begins";
  EXPECT_EQ(table.app.allByTag("MovementIndicator").size(), 25u) << "all squares are free";
  play({"c3", "c4", "a1", "e1"});
  EXPECT_EQ(gm.differenceFromEngine(), "");
}

INSTANTIATE_TEST_SUITE_P(AtAnyMoment, Restart,
                         testing::Values("placed", "selected", "stepped", "countdown", "moving", "passing"));

TEST(Match, BeginsWithADimHourglass) {
  MatchTable table;
  table.frames(20);
  EXPECT_LT(table.gm->CTC->hourglass1CanvasGroup->opacity, 0.6f);
}

// What was under way must not look for what the new match has cleared away.
void expectNothingAmiss(const runtime::App& app) {
  for (const std::string& line : app.logLines()) EXPECT_EQ(line.find("destroyed"), line.npos) << line;
}

// In a turn in which she plays a worker of the computer's, too.
TEST(Rematch, OfErisAgainstAComputerExchangesTheSeats) {
  MatchTable table{{God::Eris}, {God::Pan, "CPU1"}};
  for (const char* cell : {"a1", "b1"}) table.tap(squareOf(cell)), table.rest();
  ASSERT_TRUE(table.press("GodDionysusSelect"));
  table.rest();
  ASSERT_FALSE(table.gm->m_Players[1].isCPU);
  table.gm->endMenus().RestartWithSameGods(true);
  table.rest();
  EXPECT_EQ(setting::seat(0).cpu(), setting::Controller::CPU1);
  EXPECT_EQ(setting::seat(0).godName(), "ERIS");
  expectNothingAmiss(table.app);
}

TEST(Rematch, OfMorpheusTakesHisBadgeOnce) {
  MatchTable table{{God::Morpheus}};
  for (const char* cell : {"a1", "b1", "d5", "e5"}) table.tap(squareOf(cell)), table.rest();
  table.gm->endMenus().RestartWithSameGods(false);
  table.frames(40);
  expectNothingAmiss(table.app);
}

// Out of a dead end: the next one must be able to say its reason.
TEST(Rematch, TakesItsMessagesAlong) {
  MatchTable table;
  const auto isSaid = [&](const char* words) {
    table.gm->popupWithReset(words, "");
    table.frames(40);
    const auto* popup = GenericPopupMessage::shown();
    return popup && popup->object().child("Message")->get<runtime::Text>()->text == words;
  };
  ASSERT_TRUE(isSaid("ONE"));
  table.gm->endMenus().RestartWithSameGods(false);
  table.rest();
  EXPECT_TRUE(isSaid("ANOTHER"));
}

// The turn is the computer's, but a person decides.
TEST(PauseMenu, OffersAnotherMatchWhileGaeaIsAsked) {
  MatchTable table({God::Mortal, "CPU1"}, {God::Gaea});
  const std::vector<std::string> actions{"c3",     "c5",      "e5",     "a5",      "c3->c2", "Tile-b2",
                                         "e5->e4", "Tile-e5", "c2->c3", "Tile-b2", "e4->e3", "Tile-e4",
                                         "c3->c2", "Tile-b2", "e3->e2", "Tile-e3", "c2->c3", "Dome-b2"};
  table.gm->TutorialListofMoves = actions;
  table.gm->computer().stop();  // it has begun to think for itself
  while (table.rest() && std::size_t(table.gm->legal().histCount) < actions.size())
    TapPlayer(table).play(actions[std::size_t(table.gm->legal().histCount)]);
  ASSERT_TRUE(table.gm->activeplayer == 0 && table.gm->legal().awaiting(awaits::kGaeaWorker));
  const auto corners = table.app.find("PauseButton")->get<runtime::Box>()->corners();
  table.touch((corners[0] + corners[2]) * 0.5f);
  table.frames(20);
  for (const char* button : {"btnRestart", "btnRestartSwap"}) EXPECT_TRUE(table.app.find(button)) << button;
}

// The computer thinks already, but the board still shows the player's turn.
TEST(PauseMenu, OffersAnotherMatchRightAfterOnesLastStep) {
  MatchTable table({God::Mortal}, {God::Mortal, "CPU1"});
  for (const int frames : {1, 20, 1}) {
    table.rest();
    ASSERT_EQ(table.gm->legal().histCount, 0);
    for (const char* cell : {"a1", "c3"}) table.tap(squareOf(cell)), table.frames(frames);
    for (const char* button : {"PauseButton", "btnRestart", "Confirm"}) {
      const runtime::Object* found = table.app.find(button);
      ASSERT_TRUE(found) << button << " after " << frames;
      const auto corners = found->get<runtime::Box>()->corners();
      table.touch((corners[0] + corners[2]) * 0.5f);
      table.frames(30);
    }
  }
}

// Who sees that the computer wins next pays for another match, and gets it, though his hourglass had nearly run out.
TEST(PauseMenu, GivesTheMatchThatWasPaidFor) {
  MatchTable table({God::Mortal}, {God::Mortal, "CPU1"});
  setting::odyssey = true, setting::odysseyGloryCost = 3, setting::gloryPoints = 10;
  table.open();
  GameManager& gm = *table.gm;
  const std::vector<std::string> actions{"a1",      "a5",      "c3",      "e5",      "a1->a2",  "Tile-a1", "c3->c4",
                                         "Tile-d4", "a2->b2",  "Tile-a2", "c4->d4",  "Tile-c4", "b2->b1",  "Tile-b2",
                                         "e5->d5",  "Tile-c4", "b1->c1",  "Tile-b1", "d4->c4",  "Tile-d4", "c1->b1",
                                         "Tile-c1", "d5->e5",  "Tile-d4", "b1->a1",  "Tile-b1", "c4->d4"};
  gm.TutorialListofMoves = actions;
  gm.computer().stop();  // it has begun to think for itself
  while (table.rest() && std::size_t(gm.legal().histCount) < actions.size() - 2)
    TapPlayer(table).play(actions[std::size_t(gm.legal().histCount)]);
  table.tap(squareOf("b1"));
  while (!gm.CountDownStarted) table.frames();
  table.frames(40);
  for (const char* button : {"PauseButton", "RestartButtonOdyssey", "Confirm"}) {
    const auto corners = table.app.find(button)->get<runtime::Box>()->corners();
    table.touch((corners[0] + corners[2]) * 0.5f);
    table.frames(20);
  }
  EXPECT_EQ(setting::gloryPoints(), 7);
  table.frames(200);
  EXPECT_FALSE(gm.GameEnd);
  EXPECT_EQ(gm.legal().histCount, 0);
}

// The menu that asked for it slides away over the new match.
TEST(PauseMenu, LeavesTheNewMatchAlone) {
  MatchTable table;
  auto& menu = *table.app.findComponent<PauseMenu>();
  const runtime::Box& panel = *menu.object().child("Panel")->get<runtime::Box>();
  const float hidden = panel.anchored().y;
  menu.Enable();
  table.frames(20);
  ASSERT_EQ(panel.anchored().y, 0);
  menu.Disable();
  table.gm->endMenus().RestartWithSameGods(false);
  table.frames(20);
  EXPECT_EQ(panel.anchored().y, hidden);
  EXPECT_FALSE(menu.isOpen());
}

}  // namespace
