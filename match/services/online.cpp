#include "match/services/online.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "match/catalogue/settings.h"
#include "match/commands/step_line.h"
#include "match/game_manager.h"
#include "match/services/panel.h"
#include "match/services/reports.h"
#include "match/services/screens.h"
#include "match/table/taps.h"
#include "match/turn/hourglass.h"
#include "match/turn/placement.h"
#include "presentation/god_frames.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/app.h"
#include "runtime/utf8.h"

using Show = PawnAnimationController;

namespace {

// One line of the log, whatever the other device has sent.
std::string printable(std::string text) {
  std::erase_if(text, [](unsigned char c) { return c < ' ' || c == 127; });
  return text;
}

// As a name that can be shown: without marks, and not too long.
std::string nameOf(std::string text) {
  constexpr std::size_t kLongest = 40;
  text = printable(std::move(text));
  std::erase_if(text, [](char c) { return c == '<' || c == '>'; });
  return std::string(runtime::firstCharacters(text, kLongest));
}

float share(float part) { return std::isfinite(part) ? std::clamp(part, 0.0f, 1.0f) : 1; }

}  // namespace

CommandSender* CommandSender::ofThisDevice() {
  for (const runtime::Object* player : runtime::App::current().allByTag("Player"))
    for (const auto& component : player->components())
      if (auto* sender = dynamic_cast<CommandSender*>(component.get()); sender && sender->isMine()) return sender;
  return nullptr;
}

CommandSender* Online::GetPS() const { return CommandSender::ofThisDevice(); }
bool Online::bothAreHere() const { return int(gm.app().allByTag("Player").size()) == gm.m_NumberOfPlayers; }

bool Online::isParted() const { return gm.Multiplayer && !lineState().whole; }

LineState Online::lineState() const {
  const CommandSender* sender = GetPS();
  return sender ? sender->line() : LineState{};
}

// --- From the host

void Online::refuse(const std::string& what) { gm.app().log("Refused from the other device: " + what); }

void Online::CallAi(const command::CallAi& c) {
  const bool mine = c.client != -1 && c.client == (c.original ? gm.OriginalLocalPlayerId : gm.LocalPlayerId);
  // Of this device's own nothing may be left, when the other one has taken the turn back meanwhile.
  if (!(mine ? gm.lastAction() == c.action : gm.applyIfLegal(c.action))) return refuse(printable(c.action));
  gm.OrvuUndoDone = false;
  gm.CTC->Glow();
  gm.panel().StopAllPawnSelected();
  if (!mine) {
    marks::clear({Mark::Movement});
    // Who places next waits: the other one may still take his worker back.
    if (c.showsPlaces && gm.mover() == gm.activeplayerplacingpawn) gm.placement().showPlaces();
  }
  gm.Logger(printable(c.message) + " (" + gm.legal().description + ")");
}

void Online::introduce(const command::AlignNameandColorsELO& c) {
  if (c.player < 0 || std::size_t(c.player) >= gm.m_Players.size()) return refuse("a name for nobody");
  Player& player = gm.m_Players[std::size_t(c.player)];
  constexpr int kHighest = 10000;
  player.PlayerName = nameOf(c.name);
  player.PlayerColor = {share(c.colour.r), share(c.colour.g), share(c.colour.b), share(c.colour.a)};
  player.ELO = std::clamp(c.rating, -kHighest, kHighest);
  const auto tell = [this](const char* what, int seat, const std::string& value) {
    gm.app().note("RpcCmdAlignNameandColors - " + std::string(what) + " (player=" + std::to_string(seat) +
                  ") = " + value);
  };
  const int both[] = {c.player, Match::other(c.player)};
  for (const int seat : both) tell("ELO", seat, std::to_string(gm.m_Players[std::size_t(seat)].ELO));
  for (const int seat : both) tell("PlayerName", seat, gm.m_Players[std::size_t(seat)].PlayerName);
  GodFrameController::showBoth(true);
}

void Online::hear(const command::UpdateTurn& c) {
  const bool inStep = gm.MultiplayerNumberOfTurns1 == gm.MultiplayerNumberOfTurns2;
  (c.player == 0 ? gm.MultiplayerNumberOfTurns1 : gm.MultiplayerNumberOfTurns2) = c.actions;
  if (inStep) apartSince_ = gm.app().clock.realTime;
}

bool Online::devicesInStep() const {
  constexpr double kLongest = 5;
  return !gm.Multiplayer || gm.MultiplayerNumberOfTurns1 == gm.MultiplayerNumberOfTurns2 ||
         std::max(gm.app().clock.realTime - apartSince_, waited_) > kLongest;
}

void Online::countWaiting() {
  if (std::exchange(turn_, gm.TurnNumber) != gm.TurnNumber) waited_ = 0;
  if (!gm.stepUnderWay() && !devicesInStep()) waited_ += gm.app().clock.realFrame;
}

double Online::unconfirmed() const {
  const bool tapWaits = gm.taps().waits() && gm.MayActHere() && !devicesInStep();
  return std::max(gm.line().unanswered(), tapWaits ? gm.app().clock.realTime - apartSince_ : 0);
}

// --- Leaving

bool Online::losesByLeaving() const {
  if (!gm.Multiplayer || !gm.MultiplayerPlayer1Started || gm.GameEnd || !GetPS()) return false;
  const LineState line = lineState();
  return line.whole || line.ownLost;
}

void Online::leave() {
  const int loser = losesByLeaving() ? gm.OriginalLocalPlayerId : -1;
  if (loser != -1) gm.perform(command::StopServer{loser});
  StopServer(loser);
}

// The engine knows who has won while the board still shows the last step.
int Online::decided() const { return gm.engineStarted() ? gm.legal().winner : -1; }

void Online::countFor(int winner) {
  if (gm.GameEnd || !gm.MultiplayerPlayer1Started) return;  // before, nobody's rating is known here
  gm.reports().UpdateElo(false, winner);
  gm.reports().CountVictory(winner);
}

// His winning step may have arrived: then the other one has lost by it, and only the answer is missing.
void Online::lineIsGone() {
  if (decided() == gm.OriginalLocalPlayerId) countFor(decided());
}

void Online::StopServer(int stopper) {
  if (gm.Multiplayer && (stopper == 0 || stopper == 1)) {
    const bool other = stopper != gm.OriginalLocalPlayerId;
    if (other && gm.currentState == HandOver::stopserver) return;  // both leave at once: nobody has won
    countFor(decided() != -1 ? decided() : Match::other(stopper));
    // Who sees how it ends isn't sent away when the other one leaves. It has counted: a host who is gone doesn't send
    // back his guest's last step.
    if (other && (gm.GameEnd || decided() != -1)) return;
    if (other) setting::playerDisconnected = true;
    gm.currentState = HandOver::stopserver;
  }
  gm.app().note("StopServer=StopIt");
  setting::stopServer = setting::Stop::StopIt;
}

void Online::onPauseChanged(bool paused) {
  if (!paused || !gm.Multiplayer || gm.GameEnd || !gm.GodMoeraeDone || setting::privateRoom()) return;
  leave();
  setting::stopServer = setting::Stop::Stopped;
  for (runtime::Object* player : gm.app().allByTag("Player")) player->destroy();  // with their connection

  const setting::WhereToGo from = setting::whereToGo();
  setting::whereToGo = setting::WhereToGo::None;
  if (from == setting::WhereToGo::None) setting::openOnlineCanvas = true;
  goTo(from == setting::WhereToGo::Local     ? Screen::CharacterSelect
       : from == setting::WhereToGo::Odyssey ? Screen::Odyssey
                                             : Screen::ModeSelect);
}
