// What a dishonest device can send, and what comes of it: whoever isn't on turn changes nothing, and whatever the one
// on turn sends, both boards stay equal.
//
// MANY=1000000 sends so many in each test, SEED=7 other ones.
#include <gtest/gtest.h>

#include <cstdlib>
#include <limits>

#include "match/table/taps.h"
#include "net/protocol/fields.h"
#include "net/protocol/message.h"
#include "tap_player.h"
#include "tests/forged_call.h"
#include "tests/offered_gods.h"
#include "two_devices.h"

namespace {

using Chance = std::mt19937;

// Any command, with fields that mostly look right.
class Forger {
 public:
  Forger(const GameManager& match, Chance& c) : gm(match), chance(c) {}

  Command any() { return any(std::make_index_sequence<std::variant_size_v<AnyCommand>>{}); }

  void operator()(int& v) { v = chance() % 40 == 0 ? int(chance()) : int(chance() % 6) - 1; }
  void operator()(bool& v) { v = chance() % 2; }
  void operator()(float& v) {
    constexpr float kStrange[] = {0, -1, 1e30f, std::numeric_limits<float>::infinity(), NAN};
    v = chance() % 4 == 0 ? kStrange[chance() % 5] : float(chance() % 50);
  }
  void operator()(Square& v) { v = {int(chance() % 5) - 2, int(chance() % 5) - 2}; }
  void operator()(runtime::Color& v) { (*this)(v.r), (*this)(v.g), (*this)(v.b), (*this)(v.a); }
  void operator()(std::vector<int>& v) {
    v.resize(chance() % 3);
    for (int& one : v) (*this)(one);
  }
  void operator()(std::string& v) {
    const LegalActions& legal = gm.legal();
    const std::string action = legal.empty() ? "" : (legal.begin() + std::ptrdiff_t(chance() % legal.size()))->text;
    const std::string texts[] = {action,
                                 action,
                                 "Human - Move=" + action,
                                 "Human - Pass\nHuman - Resign",
                                 "Pass",
                                 "Resign",
                                 gm.lastAction(),
                                 "a1->b2",
                                 "Pawn-" + std::to_string(chance() % 2) + "-" + std::to_string(chance() % 2),
                                 "Player1GodName",
                                 "APOLLO",
                                 "Apollo",
                                 "GodAtlasBuildDome",
                                 "event:/SFX/Generic/Refused",
                                 "",
                                 "<size=900>\xff\x01"};
    v = texts[chance() % std::size(texts)];
  }

 private:
  template <std::size_t... all>
  Command any(std::index_sequence<all...>) {
    const std::size_t wanted = chance() % sizeof...(all);
    Command made;
    ((all == wanted ? void(made = filled(std::variant_alternative_t<all, AnyCommand>{})) : void()), ...);
    return made;
  }
  template <class C>
  Command filled(C command) {
    if constexpr (!std::is_empty_v<C>) protocol::eachField(command, [this](auto& field) { (*this)(field); });
    return command;
  }

  const GameManager& gm;
  Chance& chance;
};

// What a player sees, and what decides how the match goes on.
std::string stateOf(const GameManager& gm) {
  std::string all = TwoDevices::history(gm) + gm.legal().description + " turn " + std::to_string(gm.activeplayer) +
                    " of " + std::to_string(gm.LocalPlayerId) + (gm.GameEnd ? " over" : "") + " pawn " +
                    std::to_string(gm.activepawn);
  for (const Player& player : gm.m_Players) all += " " + namesOf(player.GodName).card;
  gm.eachWorker([&](const PawnManager& w) {
    all += " " + cellOf(w.square()) + ":" + std::to_string(int(w.Status)) + (w.isPlaying ? "+" : "-");
  });
  eachSquare([&](Square s) { all += " " + std::to_string(gm.Buildings[s]); });
  return all;
}

// These end the match, as they may.
bool leaves(const Command& command) { return std::holds_alternative<command::StopServer>(command); }

struct Forged {
  int seat;
  Command command;
};
std::string describe(const Forged& f) {
  return std::to_string(f.seat) + " sent " + protocol::textOf(f.command, protocol::Direction::ToHost) + "\n";
}

// Some honest steps, then forged ones of one player, and so on. Empty when all went well.
std::string playAgainstForgers(God first, God second, unsigned seed, int rounds, int forged, long& all) {
  TwoDevices match(first, second, seed);
  Chance chance(seed);
  for (int round = 0; round < rounds; ++round) {
    if (!match.rest()) return "never comes to rest";
    if (match.gm(0).GameEnd) return "";
    const int onTurn = match.gm(0).MayActHere() ? 0 : 1;
    const bool mayAct = chance() % 4 == 0;
    const int seat = mayAct ? onTurn : 1 - onTurn;
    const std::string before = stateOf(match.gm(0));
    std::string sent;
    for (int i = 0; i < forged; ++i) {
      Forger forger(match.gm(seat), chance);
      const Forged one{seat, forger.any()};
      if (leaves(one.command)) continue;
      sent += describe(one);
      ++all;
      match.send(seat, one.command);
      if (chance() % 3 == 0) match.table(0).frames(int(chance() % 5));
    }
    if (!match.rest()) return mayAct ? "" : "never comes to rest after\n" + sent;
    if (const std::string trouble = match.difference(); !trouble.empty()) return trouble + " after\n" + sent;
    if (mayAct) return "";  // he may have spoilt his own turn
    if (const std::string after = stateOf(match.gm(0)); after != before)
      return "not on turn, but changed\n" + before + "\nto\n" + after + "\nafter\n" + sent;

    match.table(0).frames(200);  // for so long a wrong count of actions keeps the other one waiting
    const LegalActions& legal = match.gm(0).legal();
    if (legal.onlyResign()) return "";
    const Action next = *(legal.begin() + std::ptrdiff_t(chance() % legal.size()));
    MatchTable& table = match.actor();
    if (next.is(ActionKind::Resign) || !TapPlayer(table).canPlay(next)) continue;
    try {
      TapPlayer(table).play(next);
    } catch (const std::exception& e) {
      return std::string(e.what()) + " after\n" + sent;
    }
  }
  return "";
}

long wanted(long few) {
  const char* many = std::getenv("MANY");
  return many ? std::atol(many) : few;
}
unsigned firstSeed() { return std::getenv("SEED") ? unsigned(std::atoi(std::getenv("SEED"))) : 5; }

std::vector<std::pair<God, God>> somePairs(long count, Chance& chance) {
  const runtime::App forTheList({.assetsFolder = PROJECT_FOLDER "/assets"});
  const std::vector<God> gods = offeredGods();
  std::vector<std::pair<God, God>> pairs;
  while (long(pairs.size()) < count) {
    const God god = gods[chance() % gods.size()];
    pairs.emplace_back(god, opponentFor(god, chance));
  }
  return pairs;
}

TEST(ForgedLetters, ChangeNothing) {
  const long letters = wanted(3000);
  Chance chance(firstSeed());
  constexpr int kRounds = 12;
  const int kForged = letters > 3000 ? 60 : 12;  // at once
  long sent = 0;
  if (const auto only = wantedPair()) {
    EXPECT_EQ(playAgainstForgers(only->first, only->second, only->seed, kRounds, kForged, sent), "");
    return;
  }
  int failures = 0;
  for (const auto& [first, second] : somePairs(letters / kForged + 1, chance)) {
    const unsigned seed = chance();
    const std::string trouble = playAgainstForgers(first, second, seed, kRounds, kForged, sent);
    EXPECT_EQ(trouble, "") << namesOf(first).card << " against " << namesOf(second).card << ", " << seed;
    failures += !trouble.empty();
    if (failures == 5 || sent >= letters) break;
  }
}

// Whoever is on turn waits once in his turn, for a few seconds, whatever the other one sends.
TEST(ForgedLetters, KeepNobodyFromPlaying) {
  for (const int liar : {0, 1})
    for (const bool counts : {false, true}) {
      TwoDevices match(God::Mortal, God::Mortal, 3, true);
      play(match, {"a1", "b1", "d5", "e5"});
      if (liar == 0) play(match, {"a1->a2", "Tile-a1"});
      match.exchange().delay = {0.05, 0.05};
      MatchTable& table = match.table(1 - liar);
      const int known = int(table.gm->legal().histCount);
      int frames = 0;
      table.meanwhile = [&, others = table.meanwhile] {
        ++frames;
        if (!counts)
          match.send(liar, command::SkipMove{});
        else if (frames % 40 == 1)
          for (const int count : {int(table.gm->legal().histCount), known + 7})
            match.send(liar, command::UpdateTurn{liar, count});
        others();
      };
      const std::string here = liar == 0 ? "d5" : "a1", there = liar == 0 ? "d4" : "a2";
      for (const std::string& cell : {here, there, here}) {
        table.tap(squareOf(cell));
        for (int i = 0; i < 160 && (table.gm->stepUnderWay() || table.gm->taps().waits()); ++i) table.frames();
      }
      EXPECT_EQ(table.gm->lastAction(), "Tile-" + here) << liar << counts;
      EXPECT_LT(frames, 12 * 20) << liar << counts;
    }
}

// An engine may ask the next player while the last one's hourglass still runs, or Gaea's owner in the middle of a turn.
TEST(ForgedLetters, AnswerForNobody) {
  TwoDevices match(God::Polyphemus, God::Gaea, 9);
  const auto play = [&](std::initializer_list<const char*> actions) {
    for (const char* action : actions) {
      ASSERT_TRUE(match.rest());
      TapPlayer(match.actor()).play(action);
    }
  };
  const auto expectRefused = [&](int liar, const Command& command, bool inHourglass = true) {
    const GameManager& other = match.gm(1 - liar);
    for (int i = 0; i < 100 && (other.stepUnderWay() || other.CountDownStarted != inHourglass); ++i)
      match.table(0).frames();
    ASSERT_EQ(other.CountDownStarted, inHourglass);
    const std::string before = stateOf(other);
    match.send(liar, command);
    match.table(0).frames(15);
    EXPECT_EQ(stateOf(other), before) << protocol::textOf(command, protocol::Direction::ToHost);
  };
  play({"a1", "b1"});
  expectRefused(0, command::CallAi{"d5", "Human - PlacePawn=d5", 0, false, true});
  play({"d5", "e5"});
  expectRefused(0, command::ChangePlayerandDestroyGrid{});
  play({"a1->a2", "Tile-a1", "Dome-b2"});
  ASSERT_TRUE(match.gm(1).legal().awaiting(awaits::kGaeaWorker));
  expectRefused(1, command::UndoPressed{}, false);
  play({"Pass", "Pass"});
  expectRefused(0, command::CallAi{"d5->d4", "Human - Move=d5->d4", 0, false, true});
}

// To take a turn back is long work. Many such letters at once don't stop the other one's picture.
TEST(ForgedLetters, TakeBackOnceAFrame) {
  TwoDevices match(God::Mortal, God::Mortal, 5, true);
  play(match, {"a1", "b1", "d5", "e5", "a1->a2"});
  for (int i = 0; i < 60; ++i) match.send(0, command::UndoPressed{});
  match.table(0).frames(20);
  EXPECT_TRUE(match.gm(1).line().isBehind());
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(match.difference(), "");
}

// Letters that no program of ours writes: from somebody else, and from the other player of the match.
void sendDamaged(God first, God second, unsigned seed, int letters) {
  SCOPED_TRACE(std::string(namesOf(first).card) + " against " + namesOf(second).card + ", " + std::to_string(seed));
  Chance chance(seed);
  TwoDevices match(first, second, seed);
  std::vector<runtime::Letter> heard;  // what went over the table so far, for whoever could listen
  match.table(0).app.post->arrived.add(&heard, [&](const runtime::Letter& letter) {
    if (letter.from == "bob") heard.push_back(letter);
  });
  ASSERT_TRUE(match.rest());
  // Some honest steps, until it is Ann's turn.
  for (unsigned steps = 3 + chance() % 8; (steps > 0 || !match.gm(0).MayActHere()) && !match.gm(0).GameEnd;) {
    const LegalActions& legal = match.gm(0).legal();
    if (legal.onlyResign()) return;
    const Action next = *(legal.begin() + std::ptrdiff_t(chance() % legal.size()));
    MatchTable& table = match.actor();
    if (next.is(ActionKind::Resign) || !TapPlayer(table).canPlay(next)) continue;
    TapPlayer(table).play(next);
    ASSERT_TRUE(match.rest());
    steps -= steps > 0;
  }
  if (match.gm(0).GameEnd) return;
  ASSERT_FALSE(heard.empty());
  const std::string before = stateOf(match.gm(0));

  const auto damaged = [&](std::vector<std::byte> bytes, std::size_t from) {
    for (unsigned n = chance() % 5; n > 0 && bytes.size() > from; --n)
      bytes[from + chance() % (bytes.size() - from)] = std::byte(chance());
    if (chance() % 3 == 0) bytes.resize(std::max(from, std::size_t(chance()) % (bytes.size() + 8)));
    return bytes;
  };
  runtime::App third({.assetsFolder = PROJECT_FOLDER "/assets"});
  third.post = match.exchange().connect(third, "eve");
  constexpr const char* kTopics[] = {"match", "join", "joined", "full", "leave", "what?"};
  for (int i = 0; i < letters / 2; ++i) {
    const runtime::Letter& known = heard[chance() % heard.size()];
    third.post->send(chance() % 2 ? "ann" : "bob", kTopics[chance() % 6], damaged(known.bytes, 0));
    if (i % 100 == 0) match.table(0).frames();
  }
  for (int i = 0; i < 200; ++i) {  // and takes the answers, some of them late
    match.table(0).frames();
    third.frame(0.05);
  }
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(stateOf(match.gm(0)), before);
  EXPECT_EQ(match.difference(), "");
  EXPECT_EQ(match.table(0).app.allByTag("Player").size(), 2u);

  // Bob's own, in their right order. They are his to spoil, but only for himself.
  constexpr std::size_t kNumber = 8, kContent = 12, kShortest = 14;
  std::vector<std::byte> last = heard.back().bytes;
  for (int i = 0; i < letters / 2; ++i) {
    std::vector<std::byte> next = damaged(heard[chance() % heard.size()].bytes, kContent);
    for (std::size_t at = kNumber; at < kContent; ++at) {  // the lowest byte first
      last[at] = std::byte(std::to_integer<int>(last[at]) + 1);
      if (last[at] != std::byte{0}) break;
    }
    next.resize(std::max(next.size(), kShortest));
    std::copy_n(last.begin(), kContent, next.begin());
    match.table(1).app.post->send("ann", "match", next);
  }
  match.table(0).app.frame(0.4);
  match.table(0).app.frame(0.4);
  EXPECT_EQ(stateOf(match.gm(0)), before);
  match.table(0).app.post->arrived.remove(&heard);
}

// What a guest does goes through his host, who could add to it.
TEST(ForgedLetters, NoHostPlaysForHisGuest) {
  TwoDevices match(God::Mortal, God::Mortal, 9);
  std::vector<std::byte> last;
  match.table(1).app.post->arrived.add(&last, [&](const runtime::Letter& letter) {
    if (letter.topic == "match") last = letter.bytes;
  });
  play(match, {"a1", "b1", "d5", "e5", "a1->a2", "Tile-a1"});
  ASSERT_EQ(match.gm(1).activeplayer, 1);
  for (int i = 0; i < 20; ++i) match.table(1).app.frame(0.05);  // now all of the host's letters are here

  std::vector<std::byte> forged = last;
  for (const int seat : {1, 7})
    match.table(0).app.post->send("bob", "match", forgeCall(forged, command::Resign{}, seat));
  for (int i = 0; i < 40; ++i) match.table(1).app.frame(0.05);
  EXPECT_EQ(last, forged) << "it has arrived";
  EXPECT_FALSE(match.gm(1).GameEnd);
  match.table(1).app.post->arrived.remove(&last);
}

// Bob has taken a step back once. His host could do it again for him.
TEST(ForgedLetters, NoHostRepeatsHisGuestsStep) {
  TwoDevices match(God::Mortal, God::Mortal, 9);
  std::vector<std::byte> last;
  match.table(1).app.post->arrived.add(&last, [&](const runtime::Letter& letter) {
    if (letter.topic == "match") last = letter.bytes;
  });
  play(match, {"a1", "b1", "d5", "e5", "a1->a2", "Tile-a1", "d5->d4"});
  {
    const runtime::Running here(match.table(1).app);
    match.gm(1).CTC->UndoPressed();
  }
  ASSERT_TRUE(match.rest());
  ASSERT_EQ(match.gm(1).lastAction(), "Tile-a1");
  play(match, {"d5->d4"});
  for (int i = 0; i < 20; ++i) match.table(1).app.frame(0.05);  // now all of the host's letters are here

  std::vector<std::byte> forged = last;
  match.table(0).app.post->send("bob", "match", forgeCall(forged, command::UndoPressed{}));
  for (int i = 0; i < 100; ++i) match.table(1).app.frame(0.05);
  EXPECT_EQ(last, forged) << "it has arrived";
  EXPECT_EQ(match.gm(1).lastAction(), "d5->d4");
  match.table(1).app.post->arrived.remove(&last);
}

TEST(ForgedLetters, AreNotUnderstood) {
  constexpr int kInAMatch = 3000;
  Chance chance(firstSeed());
  for (const auto& [first, second] : somePairs(wanted(2 * kInAMatch) / kInAMatch, chance)) {
    sendDamaged(first, second, chance(), kInAMatch);
    if (HasFailure()) return;
  }
}

}  // namespace
