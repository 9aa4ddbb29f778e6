// The clock of a turn in public online matches.
#include <cmath>

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/online.h"
#include "match/services/panel.h"
#include "match/turn/hourglass.h"
#include "match/turn/match_end.h"
#include "match/turn/placement.h"
#include "presentation/marks.h"
#include "runtime/animator.h"
#include "runtime/app.h"
#include "runtime/words.h"

namespace {

runtime::Object* hourglassOf(const HourglassCountdown& countdown) { return countdown.object().parent()->parent(); }

// It stands still while something moves, and while an hourglass gives the turn away.
bool runs(const GameManager& gm) {
  if (gm.currentState != HandOver::inactive || gm.GameEnd || gm.CoroutineRunning()) return false;
  const HourglassCountdown& countdown = gm.CTC->countdown(gm.CTC->player);
  const auto* animator = hourglassOf(countdown)->get<runtime::Animator>();
  return !countdown.isRunning && !(animator && animator->state == "Hourglass_Flip");
}

int onTurn(const GameManager& gm, bool gaea) {
  if (gaea && !gm.GaeaPlayerToPlacePawn.empty()) return gm.GaeaPlayerToPlacePawn.front();
  if (!gm.GodSirenDone) return gm.mover();  // she turns her arrow
  return gm.activeplayer == -1 ? gm.placement().CalculatePlayerToPlacePawn() : gm.controller();
}

bool bothConnected(const GameManager& gm) { return gm.app().allByTag("Player").size() == 2; }

// In the hourglass, where it becomes larger and red towards the end, and as a line.
void show(GameManager& gm, float seconds) {
  constexpr float kSoon = 10, kSize = 70, kGrowth = 7;
  const bool soon = seconds <= kSoon;
  const std::string number = std::to_string(std::lrint(seconds));
  HourglassCountdown& countdown = gm.CTC->countdown(gm.CTC->player);
  countdown.object().parent()->get<runtime::CanvasGroup>()->opacity = 1;
  for (auto& text : countdown.text) {
    if (!text) continue;
    text->text = number;
    text->size = soon ? kSize + kGrowth * (kSoon - std::trunc(seconds)) : kSize;
  }
  if (countdown.text[1]) countdown.text[1]->tint = soon ? runtime::Color{1, 0, 0, 1} : runtime::Color{};
  if (gm.m_TextMessage4)
    gm.m_TextMessage4->text = number + (number == "1" ? runtime::localized(" second", " secondo")
                                                      : runtime::localized(" seconds", " secondi"));
}

void timeOut(GameManager& gm, int player) {
  if (auto& number = gm.CTC->countdown(gm.CTC->player).text[1]) number->text = gm.LocPopup1;
  if (gm.m_TextMessage4) gm.m_TextMessage4->text = runtime::localized("Time's up!", "Tempo scaduto!");
  gm.panel().StopAllFlames();
  marks::clear({Mark::Movement, Mark::Hand});
  gm.ending().strikeOut(player);
  gm.ending().declareWinner(Match::other(player), Ending::TimeUp);
}

}  // namespace

void Online::hear(const command::UpdateTimerLeft& c) {
  gm.OnlineTimeLeft = c.seconds;
  clockHeardAt_ = gm.app().clock.realTime;
}

void Online::DecrementOnlineTimer() {
  if (!gm.Multiplayer || !gm.MultiplayerPlayer1Started || setting::privateRoom() || !runs(gm)) return;
  const bool gaea = gm.legal().awaiting(awaits::kGaeaWorker);  // her worker has a time of its own
  const int player = onTurn(gm, gaea);
  if (player == -1) return;
  float& left = gaea ? gm.TimeLeft2 : gm.TimeLeft;
  left -= float(gm.app().clock.realFrame);
  if (player == gm.OriginalLocalPlayerId) {
    if (left <= 0 && gm.stepUnderWay()) return;  // what is between the devices may end his turn
    gm.OnlineTimeLeft = left;
    gm.perform(command::UpdateTimerLeft{left});
  } else if (constexpr double kSilence = 5, kGrace = 20;
             left < -kGrace && gm.app().clock.realTime - clockHeardAt_ > kSilence && bothConnected(gm)) {
    // Whoever doesn't say any more how much time he has, has none. Whose connection is lost isn't beaten.
    return StopServer(player, false);
  }
  gm.timetoshow = gm.OnlineTimeLeft;
  show(gm, gm.timetoshow);
  if (gm.timetoshow <= 0) timeOut(gm, player);
}
