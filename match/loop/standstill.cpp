#include "match/loop/standstill.h"

#include <algorithm>
#include <utility>

#include "match/catalogue/settings.h"
#include "match/commands/step_line.h"
#include "match/game_manager.h"
#include "match/services/online.h"
#include "match/table/undo.h"
#include "match/turn/hourglass.h"
#include "runtime/app.h"

void Standstill::step() {
  constexpr double kLongest = 60;
  const double now = gm.app().clock.realTime;
  const bool runs = gm.Multiplayer && !gm.GameEnd && gm.online().bothAreHere();
  if (!runs || !isHeldUp() || heldUpSince_ < 0) heldUpSince_ = now;
  const bool ends = runs && (now - heldUpSince_ > kLongest || turnIsEndless());
  if (!ends || setting::stopServer() == setting::Stop::StopIt) return;
  setting::playerDisconnected = true;
  gm.online().StopServer(-1);
}

// Friends may open the menu, and nothing moves there.
bool Standstill::isHeldUp() const {
  if (!gm.MultiplayerPlayer1Started) return true;
  const bool handsOver = gm.CountDownStarted && !HourglassCountdown::IsRunning();
  return !setting::privateRoom() && (handsOver || !gm.line().isBetweenSteps());
}

// The clock stands while something moves, and some undos fill it: who takes everything back again and again would never
// run out of time.
bool Standstill::turnIsEndless() {
  constexpr double kLongest = 300;
  if (!gm.MultiplayerPlayer1Started || setting::privateRoom()) return false;
  const double now = gm.app().clock.realTime;
  const int player = gm.activeplayer != -1 ? gm.controller() : gm.CTC->player;
  // Who has no worker left passes by himself, and the other one is on turn again. An undo begins no new turn.
  const std::size_t began = gm.undo().turnBegan();
  if (std::exchange(onTurn_, player) != player || began > latestTurn_) onTurnSince_ = now;
  latestTurn_ = std::max(latestTurn_, began);
  return now - onTurnSince_ > kLongest;
}
