// Actions on the board, one at a time: what is busy, who stands where, and what an interruption leaves behind.
#include <gtest/gtest.h>

#include "board_check.h"
#include "engine/api/java_api_impl.h"
#include "match/catalogue/player_prefs.h"
#include "match/model/curtain.h"
#include "match/sequences/action_sequences.h"
#include "presentation/building_animation_controller.h"
#include "presentation/pawn_animation_controller.h"
#include "tap_player.h"

namespace {

using Show = PawnAnimationController;

// A match of two people, up to where the text of actions ends: "a1, b2, d4, e5, b2->c3".
struct Played {
  Played(God first, God second, std::string_view actions) : table({first}, {second}), gm(*table.gm) { play(actions); }
  void play(std::string_view actions) {
    while (!actions.empty()) {
      const std::size_t end = std::min(actions.find(", "), actions.size());
      const std::string action(actions.substr(0, end));
      const std::vector<std::string>& history = gm.api().history;
      if (history.size() == played) TapPlayer(table).play(action);  // who can only pass needs no tap
      ASSERT_TRUE(rest()) << action;
      ASSERT_GT(history.size(), played) << action;
      EXPECT_EQ(history[played++], action);
      const std::string wrong = gm.activeplayer == -1 ? "" : wrongOnBoard(gm);
      ASSERT_EQ(wrong, "") << action;
      actions.remove_prefix(std::min(end + 2, actions.size()));
    }
  }
  // Some land a little after the turn has gone on.
  bool rest() {
    if (!table.rest()) return false;
    table.frames(10);
    return true;
  }
  PawnManager& worker(int player, int index) { return *gm.worker(player, index); }

  MatchTable table;
  GameManager& gm;
  std::size_t played = 0;
};

// Each ends with an action that moves more than one worker one step, or puts down more than one block.
struct Game {
  God first, second;
  const char* actions;
};
const Game kGames[] = {
    {God::Adonis, God::Mortal, "b3, d2, b4, d1, b3->a4, Tile-a5, Select a4"},
    {God::Aeolus, God::Mortal, "b3, d2, b4, d1, b3->a4, Tile-a5, NW"},
    {God::Apollo, God::Harpies, "b3, d2, b4, d1, b3-b4,b4=>b5"},
    {God::Ares, God::Mortal, "b2, a2, e1, d3, a2->a3, Tile-b3, -b3"},
    {God::Artemis, God::Harpies, "b3, d2, b4, d1, b3->b2=>b1->b2=>b3"},
    {God::Atlas, God::Mortal, "b3, d2, b4, d1, b3->a4, Dome-a5"},
    {God::Bia, God::Harpies, "c5, d5, b5, e3, c5->d4,d4=>e3"},
    {God::Charon, God::Mortal, "b3, d2, b4, d1, b4=>b2"},
    {God::Charybdis, God::Harpies,
     "e4, d2, a5, b2, e4->d3,d3=>b1, Tile-a2, Token-a1, b2->a3, Tile-b4, d2->c2,c2=>b2, Tile-b3, Token-d3, a3->a4, "
     "Tile-b3, "
     "b1->a1,a1=>d3,d3=>c3"},
    {God::Charybdis, God::Minotaur,
     "b3, d5, c5, b1, b3->a2, Tile-b2, Token-b2, c5->c4, Tile-b3, a2->b2, Tile-c1, Token-b4, b1->b2&b2=>b3,b2=>b4"},
    {God::EuropaTalus, God::Mortal, "a1, c2, e1, e4, a1->b1, Tile-b2, Off-a2, e4->d3, Tile-e4, c2->d2, Tile-c2, a2-c3"},
    {God::Gaea, God::Mortal,
     "b4, d5, d4, b1, d5->c4, Tile-c3, b1->a2, Tile-b2, b4->b3, Tile-b2, a2->a1, Tile-b2, c4->c3, Dome-b2, a3"},
    {God::Iris, God::Harpies, "c5, c1, c2, d1, c1->c3,c3=>c4"},
    {God::Jason, God::Mortal, "b3, d2, b4, d1, a1"},
    {God::Medea, God::Mortal,
     "a3, a2, e1, e2, a3->b3, Tile-b2, e2->d1, Tile-c2, b3->c2, Tile-b1, d1->c1, Tile-b2, c2->b2, Tile-c3, -b2"},
    {God::Medusa, God::Mortal, "c5, a5, d5, b5, a5->a4, Tile-a5, d5->d4, Tile-e3, a4->a5, Tile-b4"},
    {God::Nemesis, God::Mortal, "e1, b1, e3, d4, b1->c1, Tile-d2, (e1,c1)<->(e3,d4)"},
    {God::Odysseus, God::Mortal, "b3, d2, b4, d1, d1=>a1"},
    {God::Proteus, God::Mortal, "b3, d2, b4, d1, e2, b3->a4&d2=>b3"},
    {God::Scylla, God::Mortal, "b3, d2, b4, d1, b3->a4&b4=>b3"},
    {God::Mortal, God::Siren, "Pass, NW, c3, d1, b2, d2, c3->b4, Tile-b3, b4=>a5"},
    {God::Theseus, God::Mortal,
     "c5, b2, b4, d1, b2->b1, Tile-b2, b4->a4, Tile-a3, b1->a1, Tile-b2, a4->a3, Tile-a2, c5->b5, Tile-c4, a3->b2, "
     "Tile-c3, b5->c4, "
     "Tile-d4, Kill-b2"},
    {God::Triton, God::Charybdis,
     "b3, d2, b4, d1, d2->c2, Tile-c3, b4->a5, Tile-a4, Token-c5, b3->a4->b5->c5->d5->e4->d3, Tile-c3, d1->c1, "
     "Tile-d2, Token-e5, "
     "d3->e4->e5=>c5"},
    {God::Urania, God::Harpies, "b2, a5, a1, c1, a5->e1,e1=>a5"},
    {God::Zeus, God::Mortal, "b3, d2, b4, d1, b3->a4, Tile-a4"},
};

TEST(Sequences, ShowWhatTheEngineDecided) {
  for (const Game& game : kGames) {
    SCOPED_TRACE(game.actions);
    Played(game.first, game.second, game.actions);
  }
}

runtime::Sequence takeBack(GameManager& gm, int frames) {
  const int before = gm.legal().histCount;
  co_await runtime::until([&gm, before] { return gm.CoroutineRunning() || gm.legal().histCount != before; });
  while (frames-- > 0) co_await runtime::nextFrame();
  gm.ResetGame();
}

// Whatever is in the air when a turn is taken back, it begins again as it was, and goes the same way.
TEST(Sequences, CanBeCutShort) {
  for (const Game& game : kGames)
    for (const int frames : {3, 15}) {
      SCOPED_TRACE(game.actions + (" after " + std::to_string(frames)));
      const std::string_view actions = game.actions;
      const std::size_t last = actions.rfind(", ");
      Played match(game.first, game.second, actions.substr(0, last));
      match.gm.startService(takeBack(match.gm, frames));
      try {
        TapPlayer(match.table).play(actions.substr(last + 2));
      } catch (const std::exception&) {  // the next tap found another position
      }
      match.table.frames(frames);
      ASSERT_TRUE(match.rest());
      ASSERT_EQ(wrongOnBoard(match.gm), "");
      std::size_t turn = 0;
      for (match.played = 0; match.played < match.gm.api().history.size(); ++match.played)
        turn = actions.find(", ", turn) + 2;
      match.play(actions.substr(turn));
      if (HasFatalFailure()) return;
    }
}

// The last action of each game, and none before it, meets the challenge of one of the two gods.
TEST(Sequences, MeetChallenges) {
  struct Feat {
    God god;
    Game game;
  };
  const Feat feats[] = {
      {God::Harpies, {God::Mortal, God::Harpies, "b2, a5, a1, c1, a5->b5,b5=>e5"}},
      {God::Minotaur,
       {God::Minotaur, God::Mortal,
        "b5, e5, a5, a2, b5->a4, Tile-b3, a5->b5, Tile-a5, e5->d4, Tile-e3, a2->a1, Tile-a2, d4->d5, Tile-c4, "
        "b5->a5, Tile-b4, a4->b3, Tile-b4, a5->b4, Tile-c4, b3->b4&b4=>b5"}},
      {God::Bia,
       {God::Bia, God::Mortal,
        "c5, e1, b5, a2, e1->d1, Tile-c2, b5->a5, Tile-b5, d1->c1, Tile-d1, a2->b1, Tile-a2, c1->c2, Tile-b3, "
        "b1->b2, Tile-c1, c5->c4, Tile-c5, b2->a2, Tile-b3, c2->b1, Tile-a1, a2->b3, Tile-c2, b1->b2"}},
  };
  for (const Feat& feat : feats) {
    SCOPED_TRACE(namesOf(feat.god).card);
    const std::string_view actions = feat.game.actions;
    const std::size_t last = actions.rfind(", ");
    Played match(feat.game.first, feat.game.second, actions.substr(0, last));
    match.gm.Odyssey = true;
    const std::string key = "achievement_" + namesOf(feat.god).achievement + "_challenge";
    EXPECT_NE(PlayerPrefs::GetString(key), "UNLOCKED");
    match.play(actions.substr(last + 2));
    EXPECT_EQ(PlayerPrefs::GetString(key), "UNLOCKED");
  }
}

TEST(Sequences, KeepTheMatchBusy) {
  Played match(God::Mortal, God::Mortal, "a1, b1, d5, e5");
  GameManager& gm = match.gm;
  EXPECT_FALSE(gm.CoroutineRunning());

  ++gm.changing;
  EXPECT_TRUE(gm.CoroutineRunning());
  EXPECT_FALSE(gm.CoroutineRunning(true));  // the change itself doesn't wait for itself
  --gm.changing;
  EXPECT_FALSE(gm.CoroutineRunning());

  Curtain& curtain = *gm.app().findComponent<Curtain>();
  curtain.done = false;
  EXPECT_TRUE(gm.CoroutineRunning());
  curtain.done = true;
  EXPECT_FALSE(gm.CoroutineRunning());

  // From the call that starts it, before anything has moved on screen. Who asks finds the worker on its new square.
  gm.applyAction("b1->b2");
  gm.activepawn = 1;
  const runtime::Vec3 before = match.worker(0, 1).object().localPosition();
  gm.start(gm.sequences().move(0, 1, {0, 1}));
  EXPECT_TRUE(gm.busy && gm.CoroutineRunning());
  EXPECT_EQ(match.worker(0, 1).square(), squareOf("b2"));
  EXPECT_LT(length(match.worker(0, 1).object().localPosition() - before), 0.1f);
  EXPECT_TRUE(match.table.rest());
  EXPECT_EQ(wrongOnBoard(gm), "");
}

// The match would stand still with a worker in the air.
TEST(Sequences, NobodyPausesWhileAWorkerWalks) {
  Played match(God::Mortal, God::Mortal, "b2, a1, d4, e5");
  const auto isPaused = [&] { return match.table.app.clock.scale == 0; };
  const auto press = [&](const char* button) {
    const auto corners = match.table.app.find(button)->get<runtime::Box>()->corners();
    match.table.touch((corners[0] + corners[2]) * 0.5f);
  };
  match.table.tap(squareOf("b2"));
  match.table.tap(squareOf("b3"));
  match.table.frames(2);
  press("PauseButton");
  EXPECT_TRUE(match.gm.busy && !isPaused());
  while (match.gm.workersAct()) match.table.frames();
  match.table.frames(2);
  EXPECT_TRUE(isPaused()) << "the tap is remembered";
  match.table.frames(20);
  press("btnResume");
  match.table.frames(30);
  ASSERT_TRUE(match.rest());
  match.table.tap(squareOf("c3"));
  match.table.frames(2);
  press("PauseButton");
  EXPECT_TRUE(match.gm.busy && isPaused()) << "a block may fall meanwhile";
}

// Not across the board, from who has moved: players learn the rule from it.
TEST(Sequences, TheseusThrowsFromBesideHisVictim) {
  const std::string_view actions = std::ranges::find(kGames, God::Theseus, &Game::first)->actions;
  const std::size_t last = actions.rfind(", ");
  Played match(God::Theseus, God::Mortal, actions.substr(0, last));
  std::optional<runtime::Vec3> from;
  match.table.meanwhile = [&] {
    const runtime::Object* sword = match.table.app.find("TheseusSwordThrowPrefab(Clone)");
    if (sword && !from) from = sword->position();
  };
  match.play(actions.substr(last + 2));
  ASSERT_TRUE(from);
  const auto distance = [&](const char* cell) { return length(*from - match.gm.pointOn(squareOf(cell))); };
  EXPECT_LT(distance("a1"), distance("c4"));
}

TEST(Sequences, PlaceOneWorkerOnASquare) {
  MatchTable table;
  GameManager& gm = *table.gm;
  gm.start(gm.sequences().AddPawn(0, 0, {0, 0}, true));
  EXPECT_TRUE(gm.busy);
  EXPECT_EQ(gm.worker(0, 0)->object().name(), "Pawn-0-0");
  gm.start(gm.sequences().AddPawn(1, 0, {0, 0}, true));  // a command that came twice
  EXPECT_EQ(gm.worker(1, 0), nullptr);
  EXPECT_EQ(gm.NumPawns, 1);
}

TEST(Sequences, RemovedWorkersMakeRoom) {
  Played match(God::CastorPollux, God::Selene, "a1, b1, d5, e5");
  GameManager& gm = match.gm;
  const runtime::Ref<runtime::Object> removed = match.worker(1, 0).object();
  gm.start(gm.sequences().RemovePawn(1, 0, true, false));
  ASSERT_EQ(gm.m_Players[1].m_Pawns.size(), 1u);  // at once, though one still sees it go
  EXPECT_EQ(match.worker(1, 0).square(), squareOf("e5"));
  EXPECT_EQ(match.worker(1, 0).object().name(), "Pawn-1-0");
  EXPECT_EQ(match.worker(1, 0).figure, 1);
  EXPECT_EQ(gm.GodSeleneFemaleWorker[1], -1);
  EXPECT_TRUE(removed && gm.CoroutineRunning());
  ASSERT_TRUE(match.table.rest());
  EXPECT_FALSE(removed);

  gm.start(gm.sequences().RemovePawn(1, 0, false, false));
  EXPECT_FALSE(gm.CoroutineRunning());
  EXPECT_TRUE(gm.m_Players[1].isKilled);
  for (int i : {1, 0}) gm.start(gm.sequences().RemovePawn(0, i, false, false));
  EXPECT_FALSE(gm.m_Players[0].isKilled);  // they may go on without workers
}

}  // namespace
