#include "match/services/online.h"

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/reports.h"
#include "match/services/screens.h"
#include "match/table/taps.h"
#include "match/turn/hourglass.h"
#include "match/turn/placement.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/app.h"

using Show = PawnAnimationController;

namespace {

// One line of the log, whatever the other device has sent.
std::string printable(std::string text) {
  std::erase_if(text, [](unsigned char c) { return c < ' ' || c == 127; });
  return text;
}

}  // namespace

CommandSender* CommandSender::ofThisDevice() {
  for (const runtime::Object* player : runtime::App::current().allByTag("Player"))
    for (const auto& component : player->components())
      if (auto* sender = dynamic_cast<CommandSender*>(component.get()); sender && sender->isMine()) return sender;
  return nullptr;
}

CommandSender* Online::GetPS() const { return CommandSender::ofThisDevice(); }

void Online::send(Cmd command, std::vector<CmdValue> arguments) {
  if (CommandSender* sender = GetPS()) sender->send(command, std::move(arguments));
}

bool Online::relay(bool doit, Cmd command, std::vector<CmdValue> arguments) {
  if (doit || !gm.Multiplayer) return false;
  gm.CMDStarted = true;
  send(command, std::move(arguments));
  return true;
}

// --- From the host

void Online::refuse(const std::string& what) { gm.app().log("Refused from the other device: " + what); }

void Online::CallAi(const std::string& command, const std::string& message, int clientid, bool playindicators,
                    bool useoriginal) {
  const bool mine = clientid != -1 && clientid == (useoriginal ? gm.OriginalLocalPlayerId : gm.LocalPlayerId);
  if (!mine && !gm.applyIfLegal(command)) return refuse(printable(command));
  gm.OrvuUndoDone = false;
  gm.CTC->Glow();
  if (!mine) {
    gm.start(Show::ClearPlaceIndicators());
    if (playindicators) gm.placement().showPlaces();
  }
  gm.Logger(printable(message) + " (" + gm.legal().description + ")");
}

void Online::CallRpcClearIndicators(bool HasNoMoves) { gm.taps().clearForSelection(HasNoMoves); }

void Online::CallRpcManageSliders(int pawnid, const std::string& tag, Square square) {
  PawnManager* worker = gm.worker(gm.activeplayer, pawnid);
  if (!worker || worker->object().tag() != tag || worker->square() != square)
    return refuse("a worker that isn't there");
  gm.start(Show::PlayPawnSelected(worker->object()));
  gm.taps().select(*worker);
}

void Online::CallRpcProteus(int playerid, int pawnid) {
  if (!gm.worker(playerid, pawnid)) return refuse("a worker that isn't there");
  gm.taps().chooseProteus(playerid, pawnid);
}

void Online::StartGame(bool started) { gm.MultiplayerPlayer1Started = gm.MultiplayerPlayer2Started = started; }

// --- Leaving

void Online::StopServer(int stopper, bool stopit) {
  if (gm.Multiplayer && !gm.GameEnd && (stopper == 0 || stopper == 1)) {
    gm.currentState = HandOver::stopserver;
    if (stopper != gm.OriginalLocalPlayerId) setting::playerDisconnected = true;
    gm.reports().UpdateElo(false, Match::other(stopper));
  }
  const std::string how = stopit ? "Stop" : "StopIt";
  gm.app().log("StopServer=" + how);
  setting::stopServer = stopit ? setting::Stop::Stop : setting::Stop::StopIt;
}

void Online::onPauseChanged(bool paused) {
  if (!paused || !gm.Multiplayer || gm.GameEnd || !gm.GodMoeraeDone || setting::privateRoom()) return;
  send(Cmd::StopServer, {gm.OriginalLocalPlayerId});
  StopServer(gm.OriginalLocalPlayerId, false);
  setting::stopServer = setting::Stop::Stopped;
  for (runtime::Object* player : gm.app().allByTag("Player")) player->destroy();  // with their connection

  const setting::WhereToGo from = setting::whereToGo();
  setting::whereToGo = setting::WhereToGo::None;
  if (from == setting::WhereToGo::None) setting::openOnlineCanvas = true;
  goTo(from == setting::WhereToGo::Local     ? Screen::CharacterSelect
       : from == setting::WhereToGo::Odyssey ? Screen::Odyssey
                                             : Screen::ModeSelect);
}
