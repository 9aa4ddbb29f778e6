// A line that is lost for a while costs nobody the match, and buys nobody time.
//
// MANY=160 plays so many matches with one cut each, SERVED=40 so many over a real server; SEED=7 other ones.
#include <gtest/gtest.h>

#include <cstdlib>

#include "runtime/running.h"
#include "served_match.h"
#include "tap_player.h"

namespace {

unsigned wanted(const char* name, unsigned few) {
  return std::getenv(name) ? unsigned(std::atoi(std::getenv(name))) : few;
}

constexpr double kBack = 10;  // seconds until all is as before

struct Cut {
  int action = 0;               // after so many
  double after = 0, lasts = 0;  // and so many seconds
  std::function<void()> begin, end;
};

struct Result {
  std::string history, trouble;
  int winner = -1, ratings[2]{};
  bool operator==(const Result&) const = default;
};
std::ostream& operator<<(std::ostream& out, const Result& r) {
  return out << r.trouble << " winner " << r.winner << ", " << r.ratings[0] << ":" << r.ratings[1] << ", " << r.history;
}

// A public match by chance, to its end.
class Play {
 public:
  Play(TwoDevices& match, unsigned seed, Cut cut) : match_(match), chance_(seed), cut_(std::move(cut)) {
    for (const int seat : {0, 1})
      match.table(seat).meanwhile = [this, before = match.table(seat).meanwhile] {
        before();
        eachFrame();
      };
  }

  Result toTheEnd(int longest) {
    for (int played = 0; !over();) {
      if (played == cut_.action && cutAt_ < 0) cutAt_ = now() + cut_.after;
      if (!match_.rest()) return fault("never comes to rest");
      if (over()) break;
      MatchTable& table = match_.actor();
      GameManager& gm = *table.gm;
      const std::string trouble = match_.difference();
      if (!trouble.empty() || !gm.MayActHere()) {
        if (!isCut_ && now() > healedAt_ + kBack) return fault(trouble + "; nobody may act");
        table.frames(10);  // he doesn't know yet that it is his turn
        continue;
      }
      const LegalActions& legal = gm.legal();
      if (legal.onlyResign() || played >= longest) {
        gm.perform(command::Resign{});
        table.frames(100);
        continue;
      }
      const Action next = *(legal.begin() + std::ptrdiff_t(chance_() % legal.size()));
      if (next.is(ActionKind::Resign) || !TapPlayer(table).canPlay(next)) continue;
      TapPlayer(table).play(next);
      ++played;
    }
    for (int i = 0; i < 800 && !(match_.gm(0).GameEnd && match_.gm(1).GameEnd); ++i) match_.table(0).frames();
    match_.table(0).frames(60);
    Result result = fault(longestAlone_ > 30 ? "one of them has given up" : "");
    for (const int seat : {0, 1}) {
      const runtime::Running here(match_.table(seat).app);
      result.ratings[seat] = setting::onlineRating();
      if (match_.gm(seat).m_Players[std::size_t(seat)].isWinner) result.winner = seat;
      if (!match_.gm(seat).GameEnd) result.trouble += "the match isn't over for " + std::to_string(seat);
    }
    return result;
  }

  // Until both hear each other again.
  bool isParted() {
    return isCut_ || match_.table(0).app.allByTag("Player").size() != 2 ||
           match_.table(1).app.allByTag("Player").size() != 2;
  }

 private:
  Result fault(const std::string& trouble) { return {TwoDevices::history(match_.gm(0)), trouble}; }
  bool over() { return match_.gm(0).GameEnd || match_.gm(1).GameEnd; }
  double now() { return match_.table(0).app.clock.realTime; }
  void eachFrame() {
    if (cutAt_ >= 0 && !isCut_ && healedAt_ < 0 && now() >= cutAt_) isCut_ = true, cut_.begin();
    if (isCut_ && now() >= cutAt_ + cut_.lasts) isCut_ = false, healedAt_ = now(), cut_.end();
    for (const int seat : {0, 1}) {  // after half a minute without the other one the search for another begins
      if (match_.table(seat).app.allByTag("Player").size() == 2) togetherAt_[seat] = now();
      longestAlone_ = std::max(longestAlone_, now() - togetherAt_[seat]);
    }
  }

  TwoDevices& match_;
  std::mt19937 chance_;
  Cut cut_;
  double cutAt_ = -1, togetherAt_[2]{1e9, 1e9}, longestAlone_ = 0;
  double healedAt_ = -1;
  bool isCut_ = false;
};

Cut anyCut(std::mt19937& chance) {
  return {int(chance() % 30), double(chance() % 300) / 100, 1 + double(chance() % 2400) / 100, {}, {}};
}

TEST(LostLine, ChangesNoMatch) {
  const unsigned first = wanted("SEED", 1);
  for (unsigned seed = first; seed < first + wanted("MANY", 8); ++seed) {
    std::mt19937 chance(seed);
    Cut cut = anyCut(chance);
    const std::string who = chance() % 2 ? "ann" : "bob";
    const bool closed = seed % 2;
    SCOPED_TRACE(std::to_string(seed) + ": " + who + (closed ? "'s line closes" : "'s cable is pulled") + " after " +
                 std::to_string(cut.action) + " actions for " + std::to_string(cut.lasts) + " s");
    const auto play = [&](bool cuts) {
      TwoDevices match(God::Mortal, God::Mortal, seed, true);
      Cut one = cut;
      one.begin = [&] {
        using Loss = runtime::LocalExchange::Loss;
        if (cuts) match.exchange().cut(who, closed ? Loss::Closed : Loss::CablePulled);
      };
      one.end = [&] { match.exchange().mend(who); };
      return Play(match, seed, one).toTheEnd(1000);
    };
    const Result whole = play(false);
    EXPECT_EQ(whole.trouble, "");
    EXPECT_NE(whole.winner, -1);
    EXPECT_EQ(whole.ratings[0] + whole.ratings[1], 3000);
    EXPECT_EQ(play(true), whole);
  }
}

TEST(LostLine, ChangesNoMatchAtARealServer) {
  const unsigned first = wanted("SEED", 1), count = wanted("SERVED", 1);
  const bool whole = std::getenv("SERVED");
  for (unsigned seed = first; seed < first + count; ++seed) {
    std::mt19937 chance(seed);
    Cut cut = anyCut(chance);
    if (!whole) cut.action = 4, cut.lasts = 3;
    const int longest = whole ? 1000 : 8;
    const std::string who = chance() % 2 ? "ann" : "bob";
    const bool closed = seed % 2;
    SCOPED_TRACE(std::to_string(seed) + ": " + who + (closed ? "'s line closes" : "'s cable is pulled") + " after " +
                 std::to_string(cut.action) + " actions for " + std::to_string(cut.lasts) + " s");
    Result expected;
    {
      TwoDevices match(God::Mortal, God::Mortal, seed, true);
      Cut none = cut;
      none.begin = none.end = [] {};
      expected = Play(match, seed, none).toTheEnd(longest);
    }
    ServedMatch served(seed, who);
    cut.begin = [&] { closed ? served.line.hangUp() : served.line.fallSilent(); };
    cut.end = [&] { served.line.mend(); };
    Play play(served.match, seed, cut);
    served.inEarnest = [&] { return play.isParted(); };
    EXPECT_EQ(play.toTheEnd(longest), expected);
  }
}

// He plays when his clock is far down; until then he thinks, also while he has no line. How long, in nine turns?
double thinks(int thinker, bool pullsCable, bool beforeHisTurn) {
  std::mt19937 chance(3);
  TwoDevices match(God::Mortal, God::Mortal, 3, true);
  const std::string name = thinker == 0 ? "ann" : "bob";
  GameManager &own = match.gm(thinker), &others = match.gm(1 - thinker);
  const auto now = [&] { return match.table(0).app.clock.realTime; };
  const auto act = [&] {
    EXPECT_TRUE(match.rest());
    const LegalActions& legal = match.actor().gm->legal();
    TapPlayer(match.actor()).play(*(legal.begin() + std::ptrdiff_t(chance() % legal.size())));
    while (own.stepUnderWay() || others.stepUnderWay()) match.table(0).frames();
  };
  const auto isOn = [&](const GameManager& gm) {
    return gm.activeplayer == thinker && !gm.CountDownStarted && !gm.stepUnderWay();
  };
  double thought = 0;
  for (int turn = 0; turn < 9; ++turn) {
    for (int i = 0; i < 20 && (others.activeplayer != 1 - thinker || !others.CountDownStarted); ++i) act();
    const double began = now();
    if (!beforeHisTurn)
      for (int i = 0; i < 200 && !isOn(others); ++i) match.table(0).frames();
    if (pullsCable) match.exchange().cut(name);
    match.table(0).frames(25 * 20);
    match.exchange().mend(name);
    for (int i = 0; i < 4000 && !own.GameEnd && !(isOn(own) && own.TimeLeft < 15); ++i) match.table(0).frames();
    thought += now() - began;
    EXPECT_FALSE(own.GameEnd || others.GameEnd) << turn;
    if (own.GameEnd || others.GameEnd) break;
    act(), act();
  }
  return thought;
}

TEST(LostLine, BuysAMinuteInAWholeMatch) {
  for (const int thinker : {0, 1})
    for (const bool before : {false, true}) {
      SCOPED_TRACE(std::to_string(thinker) + (before ? " pulls his cable before his turn" : " pulls it in his turn"));
      const double bought = thinks(thinker, true, before) - thinks(thinker, false, before);
      EXPECT_GT(bought, 50);
      EXPECT_LT(bought, 67);
    }
}

}  // namespace
