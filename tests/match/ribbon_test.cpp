// What the ribbon tells a player, step by step.
#include "match/loop/ribbon.h"

#include <gtest/gtest.h>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/gods.h"
#include "match/services/power_button.h"
#include "tap_player.h"
#include "tests/engine/rules/table.h"
#include "two_devices.h"

namespace {

struct Case {
  God god;
  std::vector<const char*> played;  // after the placing; the opponent's actions, too
  Square selected;
  const char *words, *italian;
  God opponent = God::Mortal;
};

// The workers stand on b3 and d3, the opponent's on c4 and c2.
TEST(Ribbon, SaysWhatMayBeDoneNow) {
  const Square b3{-1, 0}, none = kNoSquare;
  const Case cases[] = {
      {God::Mortal, {}, none, "SELECT A WORKER", "SCEGLI UN LAVORATORE"},
      {God::Mortal, {"b3->a3"}, none, "BUILD A BLOCK", "COSTRUISCI UN BLOCCO"},
      {God::Odysseus,
       {},
       none,
       "SELECT A WORKER, OR TAP AN OPPONENT TO BANISH IT",
       "SCEGLI UN LAVORATORE, O TOCCA CHI VUOI BANDIRE"},
      {God::Odysseus, {}, b3, "MOVE, OR TAP AN OPPONENT TO BANISH IT", "MUOVI, O TOCCA UN AVVERSARIO DA BANDIRE"},
      {God::Demeter, {"b3->a3", "Tile-a4"}, none, "BUILD AGAIN, OR SKIP", "COSTRUISCI ANCORA, O RINUNCIA"},
      {God::Terpsichore, {"b3->a3"}, none, "MOVE AGAIN, WITH THE OTHER WORKER", "MUOVI ANCORA, CON L'ALTRO LAVORATORE"},
      {God::Scylla, {}, b3, "MOVE, OR FIRST TAP AN OPPONENT TO DRAG", "MUOVI, O PRIMA TOCCA CHI VUOI TRASCINARE"},
      {God::Ares,
       {"b3->b4", "Tile-c3"},
       none,
       "REMOVE A BLOCK, OR KEEP THEM ALL",
       "RIMUOVI UN BLOCCO, O LASCIALI TUTTI"},
      {God::Hermes, {}, b3, "MOVE, OR BUILD NOW", "MUOVI, O COSTRUISCI ORA"},
      {God::Aeolus,
       {"b3->a3", "Tile-a4"},
       none,
       "TAP WHERE THE WIND SHOULD BLOW, OR SKIP",
       "TOCCA DOVE DEVE SOFFIARE IL VENTO, O RINUNCIA"},
      {God::Terpsichore,
       {"b3->a3", "d3->e3", "Tile-a4 using a3"},
       none,
       "BUILD WITH THE OTHER WORKER",
       "COSTRUISCI CON L'ALTRO LAVORATORE"},
      {God::Selene, {"b3->a3"}, none, "BUILD A BLOCK", "COSTRUISCI UN BLOCCO"},  // a dome takes her button
      {God::EuropaTalus,  // the Talus that stands is the opponent's
       {"b3->a3", "Tile-a4", "Pass", "c4->c5", "Tile-b5", "Off-e5", "Pass", "a3->a2", "Tile-a1"},
       none,
       "PLACE TALUS, OR SKIP",
       "PIAZZA TALO, O RINUNCIA",
       God::EuropaTalus},
      {God::Mortal,
       {"b3->a3", "Tile-b3", "c4->c5", "Tile-b5"},
       {-2, 0},
       "PERSEPHONE: A WORKER MUST MOVE UP",
       "PERSEFONE: UN LAVORATORE DEVE SALIRE",
       God::Persephone},
      {God::Hermes,  // he may not stop here
       {"b3->a3"},
       none,
       "APHRODITE: END BESIDE ONE OF HER WORKERS",
       "AFRODITE: RESTA ACCANTO AI SUOI LAVORATORI",
       God::Aphrodite},
  };
  for (const Case& c : cases) {
    MatchTable match({c.god}, {c.opponent});
    TapPlayer player(match);
    for (const char* place : {"b3", "d3", "c4", "c2"}) {
      player.play(place);
      ASSERT_TRUE(match.rest());
    }
    for (const char* action : c.played) {
      player.play(action);
      ASSERT_TRUE(match.rest());
    }
    if (c.selected.set()) {
      match.tap(c.selected);
      match.frames(10);
    }
    match.app.setLanguage("English");
    EXPECT_EQ(RibbonWords(*match.gm), c.words);
    match.app.setLanguage("Italian");
    EXPECT_EQ(RibbonWords(*match.gm), c.italian);
  }
}

// Who waits in the corners of a1 and e1 can't move.
TEST(Ribbon, AsksForNobodyWhoCannotBeChosen) {
  struct Stuck {
    God god;
    const char *words, *italian;
  };
  for (const Stuck& c : {Stuck{God::Eris, "CONTROL AN OPPONENT'S WORKER", "CONTROLLA UN AVVERSARIO"},
                         Stuck{God::Siren, "TAP AN OPPONENT TO LURE IT", "TOCCA CHI VUOI ATTIRARE"}}) {
    MatchTable match({c.god});
    if (c.god == God::Siren) TapPlayer(match).play("W"), match.rest();
    for (const char* place : {"a1", "e1", "c3", "d5"}) {
      kelvarion::setHeights(*match.gm->api().currentState,
                            {{"a2", 2}, {"b1", 2}, {"b2", 2}, {"d1", 2}, {"d2", 2}, {"e2", 2}});
      TapPlayer(match).play(place);
      ASSERT_TRUE(match.rest());
    }
    EXPECT_EQ(RibbonWords(*match.gm), c.words);
    match.app.setLanguage("Italian");
    EXPECT_EQ(RibbonWords(*match.gm), c.italian);
  }
}

// The twins build with both: the opponent's block before isn't theirs.
TEST(Ribbon, TheFirstBuildOfATurnIsNoSecondOne) {
  MatchTable match({God::CastorPollux});
  TapPlayer player(match);
  for (const char* action : {"b3", "d3", "c4", "c2", "b3->a3", "Tile-a4", "c4->c5", "Tile-b5"}) {
    player.play(action);
    ASSERT_TRUE(match.rest());
  }
  ASSERT_TRUE(match.press(rowOf(PowerButton::AllBuild).name));
  match.tap({-2, 0});
  match.frames(10);
  EXPECT_EQ(RibbonWords(*match.gm), "BUILD WITH BOTH WORKERS");
}

// His worker in the corner can only build behind itself, the other one can't move.
TEST(Ribbon, TellsWhoHasLostWhateverHeDoes) {
  struct Loser {
    God opponent;
    int behind;
    const char* words;
  };
  for (const Loser& c : {Loser{God::Chronus, 3, "CHRONUS: A FIFTH COMPLETE TOWER WINS"},
                         Loser{God::Limus, 1, "NO TURN CAN BE COMPLETED: RESIGN"}}) {
    MatchTable match({}, {c.opponent});
    for (const char* place : {"a1", "e1", "a2", "b5"}) {
      kelvarion::setHeights(
          *match.gm->api().currentState,
          {{"a1", c.behind}, {"d5", 7}, {"b2", 7}, {"c1", 7}, {"c2", 7}, {"d1", 2}, {"d2", 2}, {"e2", 2}});
      TapPlayer(match).play(place);
      ASSERT_TRUE(match.rest());
    }
    EXPECT_EQ(RibbonWords(*match.gm), c.words);
    match.tap(squareOf("a1"));
    match.frames(10);
    EXPECT_EQ(RibbonWords(*match.gm), c.words);
  }
}

TEST(Ribbon, SaysWhatMedusaDoes) {
  MatchTable match({God::Medusa});
  for (const char* action : {"b3", "d3", "a4", "c2", "b3->a3", "Tile-b3", "c2->c1", "Tile-c2", "a3->b3"}) {
    TapPlayer(match).play(action);
    ASSERT_TRUE(match.rest());
  }
  match.tap(squareOf("a3"));
  match.frames(40);  // the block lies, and now she looks around
  EXPECT_EQ(RibbonWords(*match.gm), "MEDUSA TURNS WORKERS TO STONE");
}

TEST(Ribbon, OnlineOnlyWhoDecidesIsAskedToDoSomething) {
  TwoDevices match(God::Mortal, God::Mortal, 5);
  ASSERT_TRUE(match.rest());
  const auto play = [&](const char* action) { TapPlayer(match.actor()).play(action); };
  for (const char* action : {"b3", "d3", "c4", "c2", "b3->a3"}) {
    play(action);
    ASSERT_TRUE(match.rest());
  }
  MatchTable& mover = match.actor();
  const GameManager &here = *mover.gm, &there = match.gm(&mover == &match.table(0) ? 1 : 0);
  EXPECT_EQ(RibbonWords(here), "BUILD A BLOCK");
  EXPECT_EQ(RibbonWords(there), "YOUR OPPONENT IS PLAYING");
  const auto offersUndo = [](const GameManager& gm) { return gm.CTC->undoPlates[0]->active(); };
  EXPECT_TRUE(offersUndo(here));
  EXPECT_FALSE(offersUndo(there)) << "the step isn't his";
  play("Tile-a4");
  for (int i = 0; i < 100 && !here.CTC->countdown(here.CTC->player).isRunning; ++i) mover.frames();
  EXPECT_EQ(RibbonWords(here), "HOURGLASS: UNDO. ANYWHERE ELSE: GO ON");
  EXPECT_NE(RibbonWords(there), "HOURGLASS: UNDO. ANYWHERE ELSE: GO ON");
}

}  // namespace
