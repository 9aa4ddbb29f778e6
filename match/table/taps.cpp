#include "match/table/taps.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "match/game_manager.h"
#include "match/services/end_menus.h"
#include "match/services/online.h"
#include "match/services/turn_clock.h"
#include "match/table/choosing.h"
#include "match/table/indicators.h"
#include "presentation/marks.h"
#include "runtime/app.h"
#include "runtime/input.h"
#include "runtime/model.h"

namespace {
float distance(runtime::Vec2 a, runtime::Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y); }
bool isSamePoint(runtime::Vec2 a, runtime::Vec2 b) { return distance(a, b) < runtime::Touch::kSteady; }
}  // namespace

std::vector<Taps::Touched> Taps::touchedAt(runtime::Vec2 screenPoint) const {
  std::vector<Touched> touched;
  for (const runtime::Object* o : gm.app().input().under(screenPoint)) {
    const auto* thing = o->get<OnSquare>();
    if (!thing) continue;
    const bool worker = o->get<PawnManager>(), mark = o->get<FloatingMark>();
    // Who is on his way there belongs to no square yet: the finger means what he passes over.
    if (worker && thing->OnSquare::square() != thing->square()) continue;
    const bool nearly = mark && !o->get<runtime::Collider>()->isSeenAt(screenPoint);
    touched.push_back({thing->square(), !worker && !mark && !o->get<Grid>(), worker, nearly});
  }
  return touched;
}

// The nearest thing that is really there.
Square Taps::seenAmong(const std::vector<Touched>& touched) {
  const auto seen = std::ranges::find(touched, false, &Touched::nearly);
  return (seen == touched.end() ? touched.front() : *seen).square;
}

bool Taps::isChosen(const Touched& t) const {
  const PawnManager* chosen = gm.activeWorker();
  return t.worker && chosen && chosen->square() == t.square;
}

// Whoever has chosen somebody sees no motion that would tell him so.
double Taps::patience() const { return last_.chose ? 1 : 0.25; }

void Taps::at(runtime::Vec2 screenPoint) {
  if (!gm.engineStarted() || gm.GamePause || gm.GameEnd || gm.CountDownStarted) return;  // it hands the turn over
  if (gm.endMenus().isPending() || meantTheTurnBefore(screenPoint)) return;
  std::vector<Touched> touched = touchedAt(screenPoint);

  const double now = gm.app().clock.realTime;
  const bool moves = isMoving();
  // Who has taken control by a tap is in the next turn already.
  const bool sameTurn =
      last_.turn == gm.TurnNumber || (gm.GodDionysusEndImpersonate && last_.turn == gm.TurnNumber - 1);
  // Zeus sees the square under him light up before he has quite arrived: his next tap there means that.
  constexpr double kSeen = 0.25;
  const std::optional<double> marked = gm.indicators().markedSince(last_.square);
  const bool meansTheMark = marked > last_.at && now - *marked >= kSeen;
  if (sameTurn && !meansTheMark && (moves || now - std::max(movedAt_, last_.at) < patience())) {
    if (isSamePoint(screenPoint, last_.point)) return;
    touched.erase(std::ranges::find(touched, last_.square, &Touched::square), touched.end());
  }
  if (touched.empty() || gm.turnClock().isTimeUp()) return;
  last_ = {seenAmong(touched), screenPoint, gm.TurnNumber, now};
  waiting_ = {std::move(touched), gm.TurnNumber, gm.mover(), !moves};
}

// Who taps twice to end a turn, or lifts his finger after it has run out, must not place a worker for the other player.
bool Taps::meantTheTurnBefore(runtime::Vec2 screenPoint) const {
  constexpr double kTwice = 0.45;
  const bool endedIt = last_.turn == -1 && isSamePoint(screenPoint, last_.point);
  if (endedIt && gm.app().clock.realTime - last_.at < kTwice) return true;
  const bool places = gm.activeplayer == -1 && gm.NumPawns < gm.TotalNumberofPawn;
  return places && std::ranges::any_of(gm.app().input().touches(), [&](const runtime::Touch& touch) {
           return touch.isTap() && touch.since <= countdownAt_ + 1.5 * gm.app().clock.frame;  // or as it ran out
         });
}

void Taps::forget() {
  waiting_ = {};
  last_ = {};
  next_ = {};
}

bool Taps::wasTappedLast(runtime::Vec2 screenPoint) const {
  constexpr float kNear = 40;
  const std::vector<Touched> touched = touchedAt(screenPoint);
  return last_.turn == gm.TurnNumber &&
         (distance(screenPoint, last_.point) < kNear || (!touched.empty() && seenAmong(touched) == last_.square));
}

bool Taps::isBesideBoard(runtime::Vec2 screenPoint) const { return touchedAt(screenPoint).empty(); }

void Taps::chooseForNextTurn(runtime::Vec2 screenPoint) {
  const std::vector<Touched> touched = touchedAt(screenPoint);
  last_ = {kNoSquare, screenPoint, -1, gm.app().clock.realTime};
  const bool turnFollows = gm.activeplayer != -1 || gm.NumPawns == gm.TotalNumberofPawn;
  if (turnFollows && !touched.empty()) next_ = {seenAmong(touched), gm.TurnNumber + 1};
}

void Taps::chooseNext() {
  const Square s = std::exchange(next_, {}).square;
  PawnManager* worker = gm.workerAt(s);
  if (!worker || gm.WhoIsThisPawnOwner(s) != gm.activeplayer || !gm.choosing().canBeSelected(*worker)) return;
  last_.square = s, last_.turn = gm.TurnNumber;
  last_.chose = gm.choosing().play(*worker);
}

void Taps::step() {
  if (gm.CountDownStarted) countdownAt_ = gm.app().clock.time;
  if (isMoving()) {
    movedAt_ = gm.app().clock.realTime;
    if (gm.online().isParted()) {  // nobody remembers what he tapped before the line came back
      waiting_ = {};
      gm.indicators().breakPromise();
    }
    return;
  }
  if (next_.turn == gm.TurnNumber) chooseNext();
  const Waiting tap = std::exchange(waiting_, {});
  const bool othersTurn = gm.activeplayer == -1 && tap.mover != gm.mover();  // turns are counted once all workers stand
  if (tap.touched.empty() || tap.turn != gm.TurnNumber || othersTurn || gm.CountDownStarted) return;
  if (const Square wanted = wantedAmong(tap.touched); wanted.set()) {
    last_.square = wanted;
    last_.chose = gm.choosing().play(wanted);
    return;
  }
  if (!tap.atRest) return;
  const Square nearest = seenAmong(tap.touched);
  last_.chose = gm.choosing().play(nearest);  // some gods say why not
  if (!gm.PopupActive) gm.choosing().refuse(nearest);
}

Square Taps::wantedAmong(const std::vector<Touched>& touched) const {
  Square nearly;
  for (const Touched& t : touched) {
    if (t.nearly) {
      if (!nearly.set() && gm.choosing().isWanted(t.square)) nearly = t.square;
      continue;
    }
    if (gm.choosing().isWanted(t.square)) return t.square;
    if (isChosen(t)) return kNoSquare;
    if (t.tower) break;
  }
  return nearly;
}

bool Taps::isMoving() const {
  if (gm.stepUnderWay()) return true;
  if (!gm.Multiplayer) return false;
  return !gm.MultiplayerPlayer1Started || !gm.MultiplayerPlayer2Started || !gm.online().devicesInStep();
}
