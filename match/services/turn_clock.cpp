#include "match/services/turn_clock.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "match/catalogue/settings.h"
#include "match/commands/step_line.h"
#include "match/game_manager.h"
#include "match/services/online.h"
#include "match/services/panel.h"
#include "match/table/taps.h"
#include "match/turn/hourglass.h"
#include "match/turn/match_end.h"
#include "match/turn/placement.h"
#include "presentation/marks.h"
#include "runtime/animator.h"
#include "runtime/app.h"
#include "runtime/words.h"

namespace {

bool isOn(const GameManager& gm) {
  return gm.Multiplayer && gm.MultiplayerPlayer1Started && !setting::privateRoom() && !gm.GameEnd;
}

// It stands still while something moves, and while an hourglass gives the turn away.
bool runs(const GameManager& gm) {
  if (gm.currentState != HandOver::inactive || gm.CoroutineRunning()) return false;
  const HourglassCountdown& countdown = gm.CTC->countdown(gm.CTC->player);
  const auto* animator = countdown.object().parent()->parent()->get<runtime::Animator>();
  return !countdown.isRunning && !(animator && animator->state == "Hourglass_Flip");
}

bool gaeaIsAsked(const GameManager& gm) { return gm.legal().awaiting(awaits::kGaeaWorker); }

constexpr float kForgiven = 60;  // seconds that a player may be away in his turns, in a whole match
constexpr float kLag = 5;        // between the counts of two devices
// Who has no time left here may have some at his own device: while his steps travel for long, his clock stands there.
constexpr float kGrace = 20, kSlowLine = 60;
constexpr double kSilence = 5;

// In the hourglass, where it becomes larger and red towards the end, and as a line.
void show(GameManager& gm, float seconds, bool stands) {
  constexpr float kSoon = 10, kSize = 70, kGrowth = 7;
  const bool soon = seconds <= kSoon;
  const std::string number = std::to_string(std::lrint(seconds));
  HourglassCountdown& countdown = gm.CTC->countdown(gm.CTC->player);
  countdown.object().parent()->get<runtime::CanvasGroup>()->opacity = stands ? 0.4f : 1;
  for (auto& text : countdown.text) {
    if (!text) continue;
    text->text = number;
    text->size = soon ? kSize + kGrowth * (kSoon - std::trunc(seconds)) : kSize;
  }
  if (countdown.text[1]) countdown.text[1]->tint = soon ? runtime::Color{1, 0, 0, 1} : runtime::Color{};
  if (gm.m_TextMessage4)
    gm.m_TextMessage4->text = number == "1" ? runtime::say("1 second") : runtime::say("{} seconds", {number});
}

void timeOut(GameManager& gm, int player) {
  if (auto& number = gm.CTC->countdown(gm.CTC->player).text[1]) number->text = runtime::say("Time's up!");
  if (gm.m_TextMessage4) gm.m_TextMessage4->text = runtime::say("Time's up!");
  gm.panel().StopAllFlames();
  marks::clear({Mark::Movement, Mark::Hand});
  gm.ending().strikeOut(player);
  gm.ending().declareWinner(Match::other(player), Ending::TimeUp);
}

}  // namespace

int TurnClock::onTurn() const {
  if (gaeaIsAsked(gm)) return gm.mover();
  if (gm.activeplayer != -1) return gm.controller();
  if (!gm.GodSirenDone) return gm.CountDownStarted ? gm.CTC->player : gm.mover();  // both may be Sirens
  return gm.activeplayerplacingpawn != -1 ? gm.activeplayerplacingpawn : gm.placement().CalculatePlayerToPlacePawn();
}

void TurnClock::hear(const command::UpdateTimerLeft& c) {
  gm.OnlineTimeLeft = std::min(c.seconds, std::max(timeLeft() + kLag, 0.01f));  // nobody gives himself time
  heardAt_ = gm.app().clock.realTime;
}

void TurnClock::DecrementOnlineTimer() {
  if (!isOn(gm)) return;
  const LineState line = gm.online().lineState();
  if (gm.CountDownStarted && !HourglassCountdown::IsRunning()) waitForHandOver(line);
  if (!runs(gm)) return;
  const int player = onTurn();
  if (player == -1) return;
  float& left = timeLeft();
  const bool own = player == gm.OriginalLocalPlayerId, stands = count(left, own, line);
  const double now = gm.app().clock.realTime;
  if (own) {
    // Nobody is beaten by the clock whom the other device can't hear, nor before all is played that he has tapped.
    if (left > 0) zeroAt_ = now;
    const bool plays = gm.stepUnderWay() || gm.taps().waits() || gm.winner() != -1;
    if (left <= 0 && (plays || now - line.silence <= zeroAt_)) return;
    gm.OnlineTimeLeft = left;
    if (!stands) gm.perform(command::UpdateTimerLeft{left});
  } else if (!line.whole) {
    if (!stands) gm.OnlineTimeLeft = left > -kLag ? std::max(left, 0.01f) : left;  // he may be further behind here
  } else if (left < (now - heardAt_ > kSilence ? -kGrace : -kSlowLine)) {
    // Whoever doesn't say any more how much time he has, or says too much, has none.
    return gm.online().StopServer(player);
  }
  gm.timetoshow = gm.OnlineTimeLeft;
  show(gm, gm.timetoshow, stands);
  if (gm.timetoshow <= 0) timeOut(gm, player);
}

// This player's turn is over, but the other device must say so, too. If nobody hears it, its player has time to think.
void TurnClock::waitForHandOver(const LineState& line) {
  const float passed = float(gm.app().clock.realFrame);
  if (line.whole) unsure_ = std::min(unsure_ + passed, float(line.silence));
  if (line.whole || line.ownLost) return;
  const float away = std::exchange(unsure_, 0.f) + passed;
  if (forgiven_ > kForgiven) owed_ += away;
  forgiven_ += away;
}

// One frame of a turn. True: the clock stands, as one of the two has no line. What the host holds back costs his guest
// nothing.
bool TurnClock::count(float& left, bool own, const LineState& line) {
  const float passed = float(gm.app().clock.realFrame);
  if (!own) left -= std::exchange(owed_, 0.f);
  if (line.whole) {
    constexpr double kUsual = 3;
    if (own && gm.line().unanswered() > kUsual) return false;
    left -= passed;
    unsure_ = std::min(unsure_ + passed, float(line.silence));
    return false;
  }
  const bool away = !own && !line.ownLost;  // in his own turn
  const bool forgives = !away || forgiven_ <= kForgiven;
  if (forgives) left = std::min(gm.TimerLimit, left + unsure_);
  if (away) forgiven_ += unsure_ + passed;
  unsure_ = 0;
  if (!forgives) left -= passed;
  return forgives;
}

// Gaea's worker has a time of its own.
float& TurnClock::timeLeft() const { return gaeaIsAsked(gm) ? gm.TimeLeft2 : gm.TimeLeft; }

bool TurnClock::isTimeUp() const { return isOn(gm) && timeLeft() <= 0 && onTurn() == gm.OriginalLocalPlayerId; }

std::optional<float> TurnClock::countOfOther() const {
  if (!gm.MultiplayerPlayer1Started || onTurn() != Match::other(gm.OriginalLocalPlayerId)) return {};
  return timeLeft();
}

// Only time in which this device had no line, and more than is forgiven, is taken: nobody can make up the rest.
void TurnClock::hearCount(float seconds) {
  if (!isOn(gm) || !std::isfinite(seconds) || onTurn() != gm.OriginalLocalPlayerId) return;
  constexpr float kOnItsWay = 0.5;
  float& left = timeLeft();
  const float away = float(gm.online().lineState().away);
  const float much = std::min(left - seconds - kOnItsWay, away - kForgiven - taken_);
  if (much <= 0) return;
  taken_ += much;
  left -= much;
  if (left <= 0) timeOut(gm, gm.OriginalLocalPlayerId);
}
