// Two devices play one match. Each has a game of its own; letters between them take up to 0.3 seconds.
//
// ALL=1 plays every pair of gods that may meet, which takes an hour of one core; PART=3/8 a part of them.
#include "two_devices.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <random>

#include "presentation/power_card.h"
#include "tap_player.h"
#include "tests/engine/rules/table.h"
#include "tests/offered_gods.h"

namespace {

// One action after the other, with undos at any moment. Empty when all went well.
std::string playInTurn(God first, God second, unsigned seed, int longest) {
  TwoDevices match(first, second, seed);
  std::mt19937 chance(seed);
  std::string played;
  for (int i = 0; i < longest; ++i) {
    if (!match.rest()) return played + ": never comes to rest";
    if (const std::string trouble = match.difference() + match.wrong(); !trouble.empty())
      return played + ": " + trouble;
    if (match.gm(0).GameEnd) return "";
    MatchTable& table = match.actor();
    GameManager& gm = *table.gm;
    if (!gm.MayActHere()) return played + ": nobody may act";
    const LegalActions& legal = gm.legal();
    if (legal.onlyResign()) {
      gm.ResetGame();  // as the popup does
      continue;
    }
    const Action next = *(legal.begin() + std::ptrdiff_t(chance() % legal.size()));
    if (next.is(ActionKind::Resign) || !TapPlayer(table).canPlay(next)) continue;
    played += next.text + " ";
    try {
      TapPlayer(table).play(next);
    } catch (const std::exception& e) {
      return played + ": " + e.what();
    }
    if (chance() % 5 != 0) continue;
    table.frames(1 + int(chance() % 50));  // the hourglass may run already
    gm.CTC->UndoPressed();
    played += "(undo) ";
  }
  return "";
}

// Both players touch whatever they can reach, at any moment.
std::string playWildly(God first, God second, unsigned seed, int longest) {
  TwoDevices match(first, second, seed);
  std::mt19937 chance(seed);
  const auto press = [&](MatchTable& table) {
    const auto& buttons = table.app.find("Canvas")->child("ControlPanel")->children();
    const std::string& name = buttons[chance() % buttons.size()]->name();
    if (name != "GodAtlasBuildDome")
      table.press(name);
    else if (table.offers(name))
      table.gm->atlasToggle()->clicked();
  };
  for (int round = 0; round < longest; ++round) {
    if (!match.rest()) return TwoDevices::history(match.gm(0)) + ": never comes to rest";
    if (const std::string trouble = match.difference(); !trouble.empty())
      return TwoDevices::history(match.gm(0)) + ": " + trouble;
    if (match.gm(0).GameEnd) return "";
    if (match.gm(0).legal().onlyResign()) match.actor().gm->ResetGame();
    for (int i = 0; i < 40; ++i) {
      MatchTable& table = match.table(int(chance() % 2));
      table.frames();
      const unsigned what = chance() % 12;
      const Square where{int(chance() % 5) - 2, int(chance() % 5) - 2};
      if (what < 6 && table.gm->gridAt(where)) table.tap(where);  // an undo may have begun the match anew
      if (what == 6) table.gm->CTC->UndoPressed();
      if (what == 7) press(table);
    }
  }
  return "";
}

// A sample, or all.
std::vector<std::pair<God, God>> pairsToPlay(std::mt19937& chance) {
  const runtime::App forTheList({.assetsFolder = PROJECT_FOLDER "/assets"});
  const std::vector<God> gods = offeredGods();
  std::vector<std::pair<God, God>> pairs;
  if (!getenv("ALL")) {
    for (std::size_t i = 0; i < gods.size(); i += 8) pairs.emplace_back(gods[i], opponentFor(gods[i], chance));
    return pairs;
  }
  for (const God first : gods)
    for (const God second : gods)
      if (Cards::CheckGodCompatible(namesOf(first).list, namesOf(second).list)) pairs.emplace_back(first, second);
  unsigned part = 0, parts = 1;
  if (const char* wanted = getenv("PART")) std::sscanf(wanted, "%u/%u", &part, &parts);
  std::vector<std::pair<God, God>> some;
  for (std::size_t i = part % parts; i < pairs.size(); i += parts) some.push_back(pairs[i]);
  return some;
}

// The first one may still take his last worker back.
TEST(TwoDevices, WhoPlacesNextSeesHisSquaresWhenHisTurnComes) {
  TwoDevices match(God::Mortal, God::Mortal, 1, true);
  ASSERT_TRUE(match.rest());
  const auto rings = [&](int seat) {
    const runtime::Running here(match.table(seat).app);
    return match.table(seat).app.allByTag("MovementIndicator").size();
  };
  EXPECT_GT(rings(0), 0u);
  TapPlayer(match.actor()).play("b2");
  ASSERT_TRUE(match.rest());
  match.table(0).tap(squareOf("d4"));
  const auto waits = [&] { return match.gm(1).activeplayerplacingpawn == 0; };
  int framesOfWaiting = 0;
  for (int i = 0; i < 400 && waits(); ++i) {
    match.table(0).frames();
    if (match.gm(1).mover() != 1 || !waits()) continue;
    ++framesOfWaiting;
    ASSERT_EQ(rings(1), 0u);
  }
  EXPECT_GT(framesOfWaiting, 10);
  ASSERT_TRUE(match.rest());
  EXPECT_GT(rings(1), 0u);
}

TEST(TwoDevices, ShowTheSirensArrowsToHerWhoChooses) {
  TwoDevices match(God::Siren, God::Siren, 3);
  for (const char* direction : {"NW", "S"}) {
    ASSERT_TRUE(match.rest());
    for (const int seat : {0, 1}) {
      const runtime::Running here(match.table(seat).app);
      const std::size_t arrows = match.gm(seat).MayActHere() ? 8 : 0;
      EXPECT_EQ(match.table(seat).app.allByTag("SirenMovementIndicator").size(), arrows) << direction << seat;
    }
    TapPlayer(match.actor()).play(direction);
  }
}

TEST(TwoDevices, StayEqual) {
  std::mt19937 chance(getenv("SEED") ? unsigned(atoi(getenv("SEED"))) : 3);
  const bool all = getenv("ALL");
  if (const auto only = wantedPair()) {
    EXPECT_EQ(playInTurn(only->first, only->second, only->seed, 100), "");
    EXPECT_EQ(playWildly(only->first, only->second, only->seed, 30), "");
    return;
  }
  for (const auto& [first, second] : pairsToPlay(chance)) {
    SCOPED_TRACE(namesOf(first).card + " against " + namesOf(second).card);
    const unsigned seed = chance();
    EXPECT_EQ(playInTurn(first, second, seed, all ? 100 : 30), "") << seed;
    EXPECT_EQ(playWildly(first, second, seed, all ? 30 : 10), "") << seed;
  }
}

// He plays the opponent's turn, so he may also end it early: as soon as the hourglass runs, or while the block falls.
TEST(TwoDevices, WhoControlsTheOpponentGoesOnByATap) {
  for (const bool early : {false, true}) {
    TwoDevices match(God::Eris, God::Mortal, 5);
    ASSERT_TRUE(match.rest());
    const auto play = [&](const char* action) {
      TapPlayer(match.actor()).play(action);
      ASSERT_TRUE(match.rest()) << action;
    };
    for (const char* place : {"b3", "d3", "c4", "c2"}) play(place);
    MatchTable &eris = match.table(0), &other = match.table(1);
    ASSERT_TRUE(eris.press("GodDionysusSelect"));
    ASSERT_TRUE(match.rest());
    play("c4->c5");
    eris.tap(squareOf("c4"));

    constexpr runtime::Vec2 kSea{30, 500};
    const auto counts = [](const MatchTable& table) { return table.gm->CTC->countdown(0).isRunning; };
    const auto falls = [&] { return eris.gm->turnIsPassing(); };
    for (int i = 0; i < 100 && !(early ? falls() : counts(eris) && counts(other)); ++i) eris.frames();
    other.touch(kSea);
    if (!early) EXPECT_TRUE(counts(eris) && counts(other)) << "he only looks on";
    eris.touch(kSea);
    int waits = 0;
    for (int i = 0; i < 100; ++i, eris.frames()) waits += counts(eris);
    EXPECT_LE(waits, 2) << early;
    ASSERT_TRUE(match.rest());
    EXPECT_EQ(match.difference(), "");
    EXPECT_EQ(match.gm(0).activeplayer, 1);
  }
}

// The engines of both forget what he has only begun.
TEST(TwoDevices, LetHimThinkBetterOfHisPower) {
  for (const God god : {God::Hermes, God::Heracles}) {
    TwoDevices match(god, God::Mortal, 5);
    ASSERT_TRUE(match.rest());
    const auto tap = [&](const char* cell) {
      match.actor().tap(squareOf(cell));
      ASSERT_TRUE(match.rest()) << cell;
    };
    for (const char* cell : {"a1", "a2", "b1", "b2", "a2", "a3"}) tap(cell);
    if (god == God::Hermes) {
      for (const char* cell : {"a1", "a3", "a4", "a1"}) tap(cell);
      EXPECT_EQ(match.gm(1).lastAction(), "a2->a3->a4");
    } else {
      ASSERT_TRUE(match.table(0).press(rowOf(PowerButton::BuildDome).name));
      ASSERT_TRUE(match.rest());
      ASSERT_TRUE(match.table(0).press(rowOf(PowerButton::SkipBuild).name));
      ASSERT_TRUE(match.rest());
      tap("a4");
      EXPECT_EQ(match.gm(1).lastAction(), "Tile-a4");
    }
    EXPECT_EQ(match.difference() + match.wrong(), "");
  }
}

// Odysseus needs to select nobody for it.
TEST(TwoDevices, BothSeeWhoBanishes) {
  TwoDevices match(God::Odysseus, God::Mortal, 3);
  play(match, {"b3", "d3", "c4", "e1"});
  match.actor().tap(squareOf("c4"));
  ASSERT_TRUE(match.rest());
  for (const int seat : {0, 1}) {
    const PawnManager* banishes = match.gm(seat).activeWorker();
    EXPECT_TRUE(banishes && banishes->Status == Step::Corner) << seat;
  }
}

TEST(TwoDevices, KeepNoTapOfWhoWasNotDueYet) {
  TwoDevices match(God::Mortal, God::Mortal, 1);
  play(match, {"c3"});
  MatchTable &first = match.table(0), &second = match.table(1);
  first.tap(squareOf("a1"));
  first.frames(2);
  second.touch(*second.visiblePoint(squareOf("b2")));
  while (!first.gm->CTC->countdown(0).isRunning) first.frames();
  first.touch({30, 500});
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(match.gm(0).legal().histCount, 2);
  EXPECT_EQ(match.difference(), "");
}

// He may try what is left, although it leads nowhere: his worker on a1 can only build behind itself.
TEST(TwoDevices, TellBothHowItEndsForWhoCannotFinishHisTurn) {
  TwoDevices match(God::Mortal, God::Limus, 5);
  ASSERT_TRUE(match.rest());
  for (const char* action : {"a1", "e1", "a2", "b5", "a1->b1"}) {
    for (const int seat : {0, 1})
      kelvarion::setHeights(*match.gm(seat).api().currentState,
                            {{"a1", 1}, {"d5", 7}, {"b2", 7}, {"c1", 7}, {"c2", 7}, {"d1", 2}, {"d2", 2}, {"e2", 2}});
    TapPlayer(match.actor()).play(action);
    ASSERT_TRUE(match.rest()) << action;
  }
  for (const int seat : {0, 1}) {
    EXPECT_TRUE(match.gm(seat).m_Players[1].isWinner) << seat;
    EXPECT_EQ(match.gm(seat).ended, Ending::NoMove) << seat;
  }
}

// Gaea is asked in a turn that isn't hers. What she sends then must not end it for him.
TEST(TwoDevices, LetNobodyResignForTheOther) {
  TwoDevices match(God::Mortal, God::Gaea, 5);
  play(match, {"c3", "c5", "e5", "a5", "c3->c2", "Tile-b2", "e5->e4", "Tile-e5", "c2->c3", "Tile-b2", "e4->e3",
               "Tile-e4", "c3->c2", "Tile-b2", "e3->e2", "Tile-e3", "c2->c3", "Dome-b2"});
  ASSERT_TRUE(match.gm(0).legal().awaiting(awaits::kGaeaWorker));
  match.send(1, command::Resign{});
  ASSERT_TRUE(match.rest());
  for (const int seat : {0, 1}) EXPECT_FALSE(match.gm(seat).GameEnd) << seat;
}

// On one device that keeps his undo. Here the other one would wait for him.
TEST(TwoDevices, CountOnWhileSomebodyReadsAPower) {
  TwoDevices match(God::Mortal, God::Mortal, 1);
  play(match, {"b3", "d3", "a1", "e5", "b3->b2"});
  match.table(0).tap(squareOf("b3"));
  const auto counts = [&](int seat) { return match.gm(seat).CTC->countdown(0).isRunning; };
  for (int i = 0; i < 100 && !(counts(0) && counts(1)); ++i) match.table(0).frames();
  ASSERT_TRUE(counts(0) && counts(1));
  for (const int seat : {0, 1}) {
    const runtime::Running here(match.table(seat).app);
    match.table(seat).app.findHidden("PowerCard")->get<PowerCard>()->open(0);
  }
  match.table(0).frames(100);
  for (const int seat : {0, 1}) {
    EXPECT_TRUE(match.table(seat).app.find("PowerCard"));
    EXPECT_FALSE(counts(seat)) << seat;
  }
}

// Both devices see that the twins are gone and pass for them.
TEST(TwoDevices, PassForWhoHasNobodyLeft) {
  TwoDevices match(God::Medusa, God::CastorPollux, 5);
  ASSERT_TRUE(match.rest());
  for (const char* action :
       {"b3", "d3", "a4", "c2", "b3->a3", "Tile-b3", "c2->c3", "Tile-c2", "a3->b3", "Tile-b2", "b3->b4", "Tile-b3"}) {
    TapPlayer(match.actor()).play(action);
    ASSERT_TRUE(match.rest()) << action;
    ASSERT_EQ(match.difference(), "") << action;
  }
  for (const int seat : {0, 1}) EXPECT_EQ(match.gm(seat).activeplayer, 0);
}

}  // namespace
