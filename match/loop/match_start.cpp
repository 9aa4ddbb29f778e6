#include "match/loop/match_start.h"

#include <cstdio>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/seat_color.h"
#include "match/catalogue/settings.h"
#include "match/catalogue/version.h"
#include "match/commands/step_line.h"
#include "match/game_manager.h"
#include "match/sequences/action_sequences.h"
#include "match/services/match_log.h"
#include "match/services/online.h"
#include "match/services/panel.h"
#include "match/services/tutorial.h"
#include "match/table/god_dealer.h"
#include "match/turn/hourglass.h"
#include "presentation/god_frames.h"
#include "presentation/menu_music.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/app.h"
#include "runtime/model.h"
#include "runtime/particles.h"
#include "runtime/sound.h"

using Show = PawnAnimationController;
using runtime::until;

// --- What the menus handed over

void MatchStart::begin() {
  gm.RecoveringBoardGameState = gm.RecoveringBoardGameStateCompleted = false;
  gm.panel().writeCaptions();
  gm.TutorialListofMoves.clear();
  gm.tutorial().prepare();
  gm.start(StartProcedure());
}

runtime::Sequence MatchStart::StartProcedure() {
  for (const char* name : {"Music", "Board", "Canvas", "GameManager", "CountdownTimerController"})
    co_await until([this, name] { return gm.app().find(name) != nullptr; });
  openMatch();
  if (gm.Multiplayer) {  // in the older rooms the opponent is found only here, and with him who is player 1
    co_await until([this] { return gm.online().bothAreHere(); });
    takeOnlineSeat();
  }
  co_await runtime::nextFrame();
}

void MatchStart::openMatch() {
  gm.fillClocks();
  Show::ResetCamera();
  gm.CanIReset = true;
  gm.line().clear();
  restartMusic();
  gm.panel().UpdateSliderText();
  static_cast<TurnState&>(gm) = {};
  gm.StartTurn = {};
  gm.ICanOnlyResign = false;
  gm.log().open();
  chooseSnow();

  gm.m_AI.begin(gm.app().options().dataFolder);
  if (gm.m_TextMessage4) gm.m_TextMessage4->text.clear();
  gm.ELOUpdated = gm.WinSoundPlayed = gm.GamePause = false;
  for (const char* window : {"QuitWindow", "GameEndWindow"}) gm.panel().ObjectUIVisible(window, false);
  readModes();
  measureBoard();
  gm.activeplayer = gm.whostartsfirst = -1;
  gm.gods().InitializeGod();
  readPlayers();
  gm.CTC = gm.app().findComponent<CountdownTimerController>();
  if (!gm.Multiplayer) gm.LocalPlayerId = gm.OriginalLocalPlayerId = gm.app().chance(gm.m_NumberOfPlayers);
}

void MatchStart::restartMusic() {
  gm.MusicLevel = 1;
  for (const char* name : {"Music", "MusicOdyssey", "MusicOnline", "MusicHelperMenu"})
    if (runtime::Emitter* menu = musicPlayer(gm.app(), name)) {
      menu->stop();
      menu->setParameter("ChallengeMenu", 0);
      menu->setParameter("VS", 0);
    }
  runtime::Emitter* board = musicPlayer(gm.app(), "Board");
  if (!board) return;
  board->stop();
  for (const char* parameter : {"MusicForward", "MusicBackward", "Victory", "Defeat"})
    board->setParameter(parameter, 0);
  board->setVolume(setting::musicVolume());
  board->play();
}

// Around Christmas it snows in one match out of five.
void MatchStart::chooseSnow() {
  const runtime::Object* object = gm.app().find("Snow");
  auto* snow = object ? object->get<runtime::ParticleSystem>() : nullptr;
  if (!snow) return;
  snow->stop();
  const runtime::Date today = runtime::dateOf(gm.app().clock.utcMilliseconds());
  const bool season = (today.month == 12 && today.day >= 20) || (today.month == 1 && today.day <= 6);
  if (season && gm.app().chance(5) == 4) snow->play();
}

void MatchStart::readModes() {
  gm.Multiplayer = setting::multiplayer();
  gm.Odyssey = setting::odyssey() && !gm.Multiplayer;
  gm.Singleplayer = setting::singleplayer();
}

void MatchStart::measureBoard() {
  if (const runtime::Object* table = gm.app().find("TableBoard")) {
    if (const auto* mesh = table->getInChildren<runtime::MeshRenderer>()) gm.gridSize = mesh->bounds().size().x / 5;
    gm.boardSize = table->position().y;
  }
  const auto heightOf = [&](const std::string& piece) {
    runtime::Object& sample = gm.app().createFrom(piece);
    const auto* mesh = sample.getInChildren<runtime::MeshRenderer>();
    const float height = mesh ? mesh->bounds().size().y : 0;
    sample.destroy();
    return height;
  };
  gm.baseSize = heightOf(gm.m_Base);
  gm.midSize = heightOf(gm.m_Mid);
  gm.topSize = heightOf(gm.m_Top);
  gm.domeSize = heightOf(gm.m_Dome);
}

// What can't be read is the seat's own colour.
runtime::Color MatchStart::colorOf(int seat, const std::string& stored) {
  if (const auto color = seatColor(stored)) return *color;
  gm.app().log("Player " + std::to_string(seat + 1) + " has no readable colour: \"" + stored + "\"");
  return kSeatColors[seat == 0 ? 0 : 1];
}

void MatchStart::readPlayers() {
  const int count = gm.Multiplayer ? setting::onlineNumberOfPlayers() : setting::numberOfPlayers();
  if (count != 2) gm.app().log("A match is for 2 players, not for " + std::to_string(count));
  gm.m_NumberOfPlayers = 2;
  gm.TotalNumberofPawn = gm.m_NumberOfPawns * gm.m_NumberOfPlayers;
  gm.m_Players.assign(std::size_t(gm.m_NumberOfPlayers), {});
  for (int seat = 0; seat < gm.m_NumberOfPlayers; ++seat) {
    Player& p = gm.m_Players[std::size_t(seat)];
    p.m_Pawns.resize(std::size_t(gm.m_NumberOfPawns));
    if (gm.Multiplayer) continue;
    p.PlayerName = setting::seat(seat).name();
    p.PlayerColor = colorOf(seat, setting::seat(seat).color());
    p.isCPU = p.isCPUOriginal = setting::seat(seat).cpu() != setting::Controller::Human;
  }
}

// The host sits in seat 0. In a private room the players have agreed on the seats.
void MatchStart::takeOnlineSeat() {
  if (setting::privateRoom()) {
    const bool host = setting::privateRoomRole() == setting::Role::Server;
    const auto drawn = host ? setting::privateRoomRoleForPlayerOne() : setting::privateRoomRoleForPlayerTwo();
    if (drawn == setting::Drawn::Id1) gm.LocalPlayerId = 0;
    if (drawn == setting::Drawn::Id2) gm.LocalPlayerId = 1;
  } else {
    gm.LocalPlayerId = setting::multiplayerLobby() == setting::LobbySide::Player1 ? 0 : 1;
  }
  gm.OriginalLocalPlayerId = gm.LocalPlayerId;
  gm.app().note("0 - LocalPlayerId=" + std::to_string(gm.LocalPlayerId));
  gm.perform(command::UpdatePlayerId{});
  Player& self = gm.m_Players[std::size_t(gm.LocalPlayerId)];
  self.PlayerName = setting::onlineName();
  self.PlayerColor = colorOf(gm.LocalPlayerId, std::string(setting::seat(gm.LocalPlayerId).usualColor));
  self.ELO = setting::onlineRating();
}

// --- Gods, engine, squares

bool MatchStart::everybodyIsHere() const {
  if (!gm.Multiplayer) return true;
  return gm.ServerPlayerId == gm.m_NumberOfPlayers && gm.LocalPlayerId == 0 && gm.online().bothAreHere();
}

bool MatchStart::assignGodsAndCreateGrid() {
  if (gm.m_Players.empty()) return false;  // the scene isn't complete yet
  if (gm.Multiplayer && !gm.SpreadNameandColor && gm.ServerPlayerId == gm.m_NumberOfPlayers && gm.online().GetPS()) {
    gm.SpreadNameandColor = true;
    gm.app().note("2 - SpreadNameandColor");
    const Player& self = gm.m_Players[std::size_t(gm.LocalPlayerId)];
    gm.perform(command::AlignNameandColorsELO{gm.LocalPlayerId, self.PlayerName, self.PlayerColor, self.ELO});
  }
  if (!gm.GodAssigned && everybodyIsHere()) assignGods();
  if (!gm.GridCreated && everybodyIsHere()) createGrid();
  if (!gm.GridCreated) {
    GodFrameController::showBoth(false);
    if (gm.m_TextMessage) gm.m_TextMessage->text = "Waiting player to connect...";
    return false;
  }
  if (gm.Multiplayer && gm.GodAssignedForAll && !gm.MultiplayerOrvuStarted) startOnlineMatch();
  return true;
}

void MatchStart::assignGods() {
  gm.GodAssigned = true;
  gm.perform(command::AssignGod{});
  if (!gm.Multiplayer) startEngine();
}

void MatchStart::startEngine() {
  // Bia places first, whatever her seat.
  if (gm.m_Players[1].GodName == God::Bia) gm.alignHourglass(1);
  gm.startEngine();
  writeLogHead();
  gm.alignHourglass();
}

// With two devices each writes its own.
void MatchStart::writeLogHead() {
  MatchLog& log = gm.log();
  log.head("");
  for (int seat = 0; seat < int(gm.m_Players.size()); ++seat) {
    const Player& p = gm.m_Players[std::size_t(seat)];
    const std::string who(p.isCPU ? setting::seat(seat).cpu.text() : "Human");
    log.head("---Player " + std::to_string(seat + 1) + " = " + namesOf(p.GodName).card + " (" + who + ")");
  }
  log.head("");
  char speed[32];
  std::snprintf(speed, sizeof speed, "%.15g", gm.api().ips);
  gm.Logger(gm.computerName() + " - Started for DESKTOP - Seed = " + gm.api().currentState->gettheSeed() +
            " Benchmark = " + speed);

  log.head("");
  log.head("---Version = " + std::string(kVersion));
  log.head("---ORVU = " + ::api::JavaApiImpl::getVersion());
  if (gm.Multiplayer) {
    const bool isPrivate = setting::privateRoom();
    log.head(isPrivate ? "---MULTIPLAYER--(PRIVATE)" : "---MULTIPLAYER--(FIND A MATCH)");
    log.head("---PLAYER = " + std::to_string(gm.LocalPlayerId + 1));
  } else {
    log.head(gm.Odyssey ? "---ODYSSEY" : "---PASS AND PLAY");
  }
  log.head("");
  gm.Logger("Game will be logged in: " + gm.fileName);
}

void MatchStart::createGrid() {
  if (gm.isPlayingGod(God::Hades))
    if (runtime::Object* scenery = gm.app().find("BoardExtras")) scenery->setActive(false);
  gm.GridCreated = true;
  gm.perform(command::CreateGrid{});
  if (!gm.Multiplayer) GodFrameController::showBoth(true);
}

// Online each device has an engine of its own. The frames and cards beside the board read the gods in the settings; in
// the older rooms the guest hears of them only now.
void MatchStart::startOnlineMatch() {
  gm.MultiplayerOrvuStarted = true;
  for (const int seat : {0, 1})
    setting::seat(seat).godName = namesOf(gm.m_Players[std::size_t(seat)].StaticGodName).handOff;
  startEngine();
  GodFrameController::showBoth(true);
  if (gm.LocalPlayerId == 1) gm.perform(command::StartGame{true});
}
