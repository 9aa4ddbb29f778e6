#include "match/game_manager.h"

#include "match/commands/step_line.h"
#include "match/loop/action_dispatch.h"
#include "match/loop/computer_turn.h"
#include "match/loop/frame_loop.h"
#include "match/loop/match_start.h"
#include "match/loop/placing.h"
#include "match/loop/prompts.h"
#include "match/loop/standstill.h"
#include "match/loop/stuck_workers.h"
#include "match/sequences/action_sequences.h"
#include "match/services/bug_report.h"
#include "match/services/challenges.h"
#include "match/services/end_menus.h"
#include "match/services/match_log.h"
#include "match/services/music.h"
#include "match/services/online.h"
#include "match/services/panel.h"
#include "match/services/reports.h"
#include "match/services/turn_clock.h"
#include "match/services/tutorial.h"
#include "match/table/choosing.h"
#include "match/table/god_dealer.h"
#include "match/table/indicators.h"
#include "match/table/taps.h"
#include "match/table/undo.h"
#include "match/turn/build_flow.h"
#include "match/turn/decline_buttons.h"
#include "match/turn/hourglass.h"
#include "match/turn/match_end.h"
#include "match/turn/move_flow.h"
#include "match/turn/placement.h"
#include "match/turn/power_buttons.h"
#include "match/turn/turn_change.h"
#include "presentation/board_effects.h"

struct GameManager::Rooms {
  GameManager& gm;

  StepLine line{gm};
  Taps taps{gm};
  Choosing choosing{gm};
  Indicators indicators{gm};
  Undo undo{gm};
  GodDealer gods{gm};
  TurnChange turn{gm};
  MatchEnd ending{gm};
  Placement placement{gm};
  MoveFlow moves{gm};
  BuildFlow builds{gm};
  DeclineButtons decline{gm};
  PowerButtons powers{gm};
  ActionSequences sequences{gm};
  FrameLoop loop{gm};
  MatchStart matchStart{gm};
  Placing placing{gm};
  ComputerTurn computerTurn{gm};
  ActionDispatch dispatch{gm};
  StuckWorkers stuck{gm};
  Prompts prompts{gm};
  Standstill standstill{gm};
  MatchLog log{gm};
  Panel panel{gm};
  EndMenus endMenus{gm};
  Challenges challenges{gm};
  Tutorial tutorial{gm};
  Music music{gm};
  Reports reports{gm};
  BugReport bugReport{gm};
  Online online{gm};
  TurnClock turnClock{gm};
  BoardEffects effects{gm};
};

GameManager::GameManager() : rooms_(new Rooms{*this}) {}
GameManager::~GameManager() = default;

GameManager* GameManager::current() { return runtime::App::current().findComponent<GameManager>(); }

void GameManager::perform(Command command) {
  std::vector<Command> step;
  step.push_back(std::move(command));
  performTogether(std::move(step));
}
void GameManager::performTogether(std::vector<Command> step) { line().perform(std::move(step)); }

StepLine& GameManager::line() const { return rooms_->line; }
Taps& GameManager::taps() const { return rooms_->taps; }
Choosing& GameManager::choosing() const { return rooms_->choosing; }
Indicators& GameManager::indicators() const { return rooms_->indicators; }
Undo& GameManager::undo() const { return rooms_->undo; }
GodDealer& GameManager::gods() const { return rooms_->gods; }
TurnChange& GameManager::turn() const { return rooms_->turn; }
MatchEnd& GameManager::ending() const { return rooms_->ending; }
Placement& GameManager::placement() const { return rooms_->placement; }
MoveFlow& GameManager::moves() const { return rooms_->moves; }
BuildFlow& GameManager::builds() const { return rooms_->builds; }
DeclineButtons& GameManager::decline() const { return rooms_->decline; }
PowerButtons& GameManager::powers() const { return rooms_->powers; }
ActionSequences& GameManager::sequences() const { return rooms_->sequences; }
FrameLoop& GameManager::loop() const { return rooms_->loop; }
MatchStart& GameManager::matchStart() const { return rooms_->matchStart; }
Placing& GameManager::placing() const { return rooms_->placing; }
ComputerTurn& GameManager::computerTurn() const { return rooms_->computerTurn; }
ActionDispatch& GameManager::dispatch() const { return rooms_->dispatch; }
StuckWorkers& GameManager::stuck() const { return rooms_->stuck; }
Prompts& GameManager::prompts() const { return rooms_->prompts; }
Standstill& GameManager::standstill() const { return rooms_->standstill; }
MatchLog& GameManager::log() const { return rooms_->log; }
Panel& GameManager::panel() const { return rooms_->panel; }
EndMenus& GameManager::endMenus() const { return rooms_->endMenus; }
Challenges& GameManager::challenges() const { return rooms_->challenges; }
Tutorial& GameManager::tutorial() const { return rooms_->tutorial; }
Music& GameManager::music() const { return rooms_->music; }
Reports& GameManager::reports() const { return rooms_->reports; }
BugReport& GameManager::bugReport() const { return rooms_->bugReport; }
Online& GameManager::online() const { return rooms_->online; }
TurnClock& GameManager::turnClock() const { return rooms_->turnClock; }
BoardEffects& GameManager::effects() const { return rooms_->effects; }

std::string GameManager::logLine(std::string_view who, std::string_view label, std::string_view action) const {
  return std::string(who) + " - " + std::string(label) + "=" + std::string(action) + " (" + legal().description + ")";
}

void GameManager::recordHumanStep(std::string_view label, std::string_view action) {
  const std::string text(action);  // the caller's may belong to the list that changes now
  OrvuUndoDone = false;
  if (CTC) CTC->Glow();
  applyAction(text);
  panel().StopAllPawnSelected();
  Logger(logLine("Human", label, text));
}

std::vector<Command> GameManager::tell(std::string_view label, std::string_view action, bool showsPlaces) {
  const std::string text(action);
  if (!Multiplayer) {
    recordHumanStep(label, text);
    return {};
  }
  applyAction(text);
  std::vector<Command> step;
  step.push_back(
      command::CallAi{text, "Human - " + std::string(label) + "=" + text, OriginalLocalPlayerId, showsPlaces, true});
  return step;
}

void GameManager::recordComputerStep(std::string_view label, std::string_view action) {
  const std::string text(action);
  m_ORVU.OrvuStatus = OrvuIntegration::IDLE;
  OrvuUndoDone = false;
  applyAction(text);
  panel().StopAllPawnSelected();
  Logger(logLine(computerName(), label, text));
}

void GameManager::endTurn() { turn().ChangePlayer(TurnChange::kEnds); }

void GameManager::showButton(PowerButton button, bool visible) { panel().show(button, visible); }

void GameManager::alignHourglass() { alignHourglass(mover()); }
void GameManager::alignHourglass(int player) {
  if (CTC && CTC->player != player) CTC->TogglePlayerCPU(true, false);
}

void GameManager::offerUndo() {
  alignHourglass();
  CTC->Glow();
}

bool GameManager::CoroutineRunning(bool withoutchangeplayer) const {
  return sequences().CoroutineRunning(withoutchangeplayer);
}
bool GameManager::stepUnderWay() const { return CoroutineRunning() || !line().isQuiet(); }
void GameManager::Logger(std::string_view line) { log().Logger(line); }
void GameManager::LoggerEx(const std::exception& error) { log().LoggerEx(error); }
void GameManager::ResetGame() { perform(command::ResetGame{}); }
void GameManager::tapped(runtime::Vec2 screenPoint) { taps().at(screenPoint); }
void GameManager::showTargets(PawnManager& worker) { indicators().show(worker); }
void GameManager::historyChanged(int actions) { perform(command::UpdateTurn{OriginalLocalPlayerId, actions}); }

void GameManager::begin() { matchStart().begin(); }
void GameManager::frameStep() {
  loop().frameStep();
  line().frameStep();
  computer().step();
}
void GameManager::drawOverlay() { turn().drawOverlay(); }
void GameManager::onPauseChanged(bool paused) { online().onPauseChanged(paused); }
