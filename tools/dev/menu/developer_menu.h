// DeveloperMenu: what the buttons of the title's developer panel do. It is there with --developer only: some wipe the
// player's progress, or report scores that nobody has earned.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/widgets.h"

class DeveloperMenu : public runtime::Component {
 public:
  explicit DeveloperMenu(runtime::Given<runtime::Slider> score) : Score(score) {}

  // Progress
  void UnlockAllGods() { lockGods(false); }
  void LockAllGods() { lockGods(true); }
  void UnlockAllOdyssey();                                // every island and match is open, and none won
  static std::vector<std::string> AllCompletedOdyssey();  // the entry of each island's last match
  void SimulateYes();                                     // a match of the campaign is won as it is started
  void SimulateNo();
  void ClearPlayerPrefs();

  // Screens
  void OnClickAITest();
  void OnClickTestCharacterSelect();
  void OlderSetUp();  // for two people at this device

  // Services
  void ButtonReportScore();
  void ButtonReportScore2() {}  // there is one board
  void ButtonReportAchievements() { reportAchievement("achievement_achilles_challenge"); }
  void ButtonReportAchievements2() { reportAchievement("achievement_adonis_challenge"); }
  void PrintCodes() { start(GenerateCode()); }
  runtime::Sequence GenerateCode();  // a thousand codes of private rooms

  // Engine
  void testBalancedPowerCombo();
  void testAchillesLoss() { replay(0); }
  void testPanWin() { replay(1); }
  void testHermesInfinite() { replay(2); }
  void TestDesktopPlayout();
  void TestRandomPlayout();

  void godTexts(std::string_view tool);

 private:
  void lockGods(bool);
  void reportAchievement(std::string_view name);
  bool hasId(std::string_view name);
  void replay(std::size_t game);
  void note(std::string_view);

  runtime::Given<runtime::Slider> Score;
};
