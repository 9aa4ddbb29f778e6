// MenuScript: what the buttons of the menus do. It sits on "Main Camera" of the title, of the mode select and of the
// god selection; on the title it also does what must be done once in a run or on every return.
#pragma once

#include <string>

#include "match/services/screens.h"
#include "runtime/object.h"
#include "runtime/widgets.h"

class MenuScript : public runtime::Component {
 public:
  void begin() override;

  // The title
  void OnClickSinglePlayer();  // to the mode select
  void OnClickCredits();
  void OnClickShare();
  void ShowFeedbackPage();
  void AskToLeave();  // the back key, when nothing is open

  // The account's screens; nothing while signed out
  void ButtonLeaderboard();
  void ButtonAchievements();

  // Back from the god selection, by what the choice was for
  void onBackClick();

  // The older set-up screen, from the developers' panel
  void OnClickCompanion();
  void OnClickPlayOnline();

  // A match's quit window
  void OnClickExitGame();
  void OnClickQuitNo();
  void OnClickQuitYes();

  // The button shows its pressed picture while the next scene is loaded.
  runtime::Sequence ClickSoundAndLoadScene(Screen SceneName, const runtime::Sprite* ButtonSprite,
                                           std::string ButtonName);

  // Set by the scene.
  const runtime::Sprite *ButtonPlayClicked = nullptr, *ButtonCompanionClicked = nullptr,
                        *ButtonCreditsClicked = nullptr;

 private:
  bool onTitle() const;
  runtime::Sequence CoroutineModeSelect();
  void stopMatch();
};
