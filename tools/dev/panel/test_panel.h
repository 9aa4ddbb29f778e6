// TestPanel: the developers' test board. Type any position, give each player a god, and have the position judged,
// played on by the earlier computer player or by today's (level "CPU1" to "CPU5"), or searched for ways up.
//
// What is typed is the truth: every button reads it first, and writes back what has become of it. Only what can't be
// seen there stays with the panel between two turns: who is controlled, whose card is up.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "legacy/ai/board/actions.h"
#include "legacy/ai/moves/paths.h"
#include "match/model/ai.h"
#include "runtime/widgets.h"
#include "tools/dev/panel/cells.h"
#include "tools/dev/panel/new_ai.h"

class TestPanel : public runtime::Component {
 public:
  // Shown beside the list of the player who has the god.
  struct GodControl {
    God god;
    runtime::Ref<runtime::Box> box;
  };
  struct Parts {
    std::vector<runtime::Ref<runtime::TextField>> InputField;  // 25, in the order of the cells
    runtime::Given<runtime::TextField> ActivePlayer, AILevel, Result;
    runtime::Given<runtime::Text> TurnNumber, Winner;
    runtime::Given<runtime::Text> Actions;  // of today's engine, or why it can't play
    runtime::Given<runtime::Object> winnerBackground;
    std::array<runtime::Ref<runtime::DropDown>, 2> AIGod;
    std::array<runtime::Ref<runtime::Text>, 2> AIGodName;
    runtime::Given<runtime::Slider> AeolusWind, SirenToken, ClioBuild, MorpheusBuild, GaeaPawn;
    runtime::Given<runtime::Toggle> DionysusPower;
    std::vector<GodControl> controls;  // all of them
    runtime::Given<runtime::Button> CalculateMove;
    runtime::Given<NewAI> ai;
  };
  explicit TestPanel(Parts parts) : p(std::move(parts)) {}

  void SimulateAI();  // one turn
  void ResetAI();
  void CurrentBoardScore();
  void TestPath() { climb(legacy::CanIClimbToLevel3); }
  void TestPath2() { climb(legacy::CanIClimbToLevel2Or3inPerimeter); }

  panel::Cells cells() const;

  void begin() override;

 private:
  // Both false, and it is told, when something typed makes no sense. Nothing has changed then.
  bool GetCurrentSimulatedBoard();
  bool knowsLevel();
  void refuse(const std::string& why);
  void show(const panel::Cells&);
  void showGods();

  void SelectGod(int player);
  void placeToken(God, const std::string& name);
  void UpdateWindToken(float direction);
  void turnToken(const char* tag, float direction);
  void label(runtime::Slider&, int value, bool orMore = false);

  int losesByAbsence() const;
  bool asksTodaysEngine() const;
  void playByEngine();
  bool chooseActions(legacy::ActionAi&) const;
  void play(const legacy::ActionAi&);
  void passTurn();
  void dealChaosCards();
  void declare(int winner);
  void logPosition();

  using Search = std::optional<legacy::Path> (*)(const legacy::KelvarionGame2&, legacy::PawnName);
  void climb(Search);
  runtime::Sequence walkUp(legacy::Path);

  Parts p;
  legacy::KelvarionGame2 m_Game;
  AI config_;
};
