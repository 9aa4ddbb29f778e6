// GameManager: the match of the running scene, with everybody who works on it.
//
// It owns, it doesn't do. State and questions come from Match (match/model/match.h): `gm.activeplayer`,
// `gm.WhoIsThere(…)`, `gm.checks()`, `gm.legal()`. The work is done in rooms: `gm.turn().ChangePlayer(…)`. Include the
// header of the room that you call; all of them are in the folder named here.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "match/commands/commands.h"
#include "match/model/match.h"
#include "match/services/power_button.h"

class GameManager : public Match {
 public:
  GameManager();
  ~GameManager() override;
  static GameManager* current();  // of the running scene; null without one

  // match/commands: whatever a player does. What belongs to one step is performed together.
  void perform(Command);
  void performTogether(std::vector<Command>);
  class StepLine& line() const;

  // match/table: between the players and the match
  class Taps& taps() const;
  class Choosing& choosing() const;
  class Indicators& indicators() const;
  class Undo& undo() const;
  class GodDealer& gods() const;

  // match/turn: what an action means for the turn
  class TurnChange& turn() const;
  class MatchEnd& ending() const;
  class Placement& placement() const;
  class MoveFlow& moves() const;
  class BuildFlow& builds() const;
  class DeclineButtons& decline() const;
  class PowerButtons& powers() const;

  // match/sequences: actions on the board
  class ActionSequences& sequences() const;

  // match/loop: every frame
  class FrameLoop& loop() const;
  class MatchStart& matchStart() const;
  class Placing& placing() const;
  class ComputerTurn& computerTurn() const;
  class ActionDispatch& dispatch() const;
  class StuckWorkers& stuck() const;
  class Prompts& prompts() const;
  class Standstill& standstill() const;

  // match/services
  class MatchLog& log() const;
  class Panel& panel() const;
  class EndMenus& endMenus() const;
  class Challenges& challenges() const;
  class Tutorial& tutorial() const;
  class Music& music() const;
  class Reports& reports() const;
  class BugReport& bugReport() const;
  class Online& online() const;
  class TurnClock& turnClock() const;

  // presentation
  class BoardEffects& effects() const;

  // --- Steps that many rooms share
  // A human's action: the engine is told, the hourglass offers an undo, the log says "Human - Build=Tile-c3 (…)".
  void recordHumanStep(std::string_view label, std::string_view action);
  // The same for one that he has just chosen at this device. With two, the other one hears of it by the command that
  // comes back, and both write the line when it is carried out. It goes first in its step.
  std::vector<Command> tell(std::string_view label, std::string_view action, bool showsPlaces = false);
  // The computer's: "OrvuD-1.0 - Build=Tile-c3 (…)".
  void recordComputerStep(std::string_view label, std::string_view action);
  std::string logLine(std::string_view who, std::string_view label, std::string_view action) const;
  std::string computerName() const { return "Orvu" + OrvuVersion; }

  void endTurn();  // to the next player, after the hourglass
  void showButton(PowerButton, bool visible = true);
  void hideButton(PowerButton button) { showButton(button, false); }
  void alignHourglass();  // to the engine's mover, when a turn or a placement passed without a countdown
  void alignHourglass(int player);
  void offerUndo();  // of what the mover has done so far, while he goes on

  bool CoroutineRunning(bool withoutchangeplayer = false) const override;
  bool stepUnderWay() const override;
  void Logger(std::string_view line) override;
  void LoggerEx(const std::exception&) override;
  void ResetGame() override;
  void tapped(runtime::Vec2 screenPoint) override;
  void showTargets(PawnManager&) override;
  void historyChanged(int actions) override;

  void begin() override;
  void frameStep() override;
  void drawOverlay() override;
  void onPauseChanged(bool paused) override;

 private:
  struct Rooms;
  std::unique_ptr<Rooms> rooms_;
};
