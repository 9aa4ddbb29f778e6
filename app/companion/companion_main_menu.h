// The companion for the physical board, on the title: what to do, and which sets the gods are drawn from.
#pragma once

#include "match/catalogue/settings.h"
#include "runtime/app.h"
#include "runtime/widgets.h"

// Explains the buttons beside it; slides in from the right.
class MainMenuCompanionHelper : public runtime::Component {
 public:
  void begin() override;
  void Enable();
  void Disable();

 private:
  runtime::Sequence EnableCoroutine();
  bool _enabled = false;
};

class CompanionSelectionMainMenu;

class CompanionMainMenu : public runtime::Component {
 public:
  // The panel is open.
  static inline const runtime::PerApp<bool> CompanionOn{false};

  struct Parts {
    runtime::Given<runtime::CanvasGroup> m_bgCanvas, m_bgBACKING, m_helpButtonCanvas;
    runtime::Given<runtime::Button> m_btnTutorials, m_btnSelectGods, m_btnLogMatch, m_btnBack, m_btnBuyBoardgame,
        m_btnPlay;
    runtime::Given<MainMenuCompanionHelper> companionHelper;
  };
  explicit CompanionMainMenu(Parts parts) : p(std::move(parts)) {}

  void begin() override;
  void onShown() override;
  void onHidden() override;

  void Enable();
  void EnableInstant();
  void Disable();
  void SelectGodsPressed();
  void TutorialsPressed();
  void LogMatchPressed();
  void BuyGamePressed();

 private:
  runtime::Sequence CoroutineEnable();
  runtime::Sequence CoroutineDisable(bool toTitle);
  Parts p;
  runtime::Ref<CompanionSelectionMainMenu> _companionSelection;
  bool _selectsGods = false;  // back from a choice of gods the next panel is open
};

class CompanionSelectionMainMenu : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::CanvasGroup> m_bgCanvas, m_bgBACKING, m_helpButtonCanvas;
    runtime::Given<runtime::Button> m_btnRandom, m_btnDraft, m_btnChoose, m_btnBack;
    runtime::Given<MainMenuCompanionHelper> m_explanatoryText;
  };
  explicit CompanionSelectionMainMenu(Parts parts) : p(std::move(parts)) {}

  void onShown() override;
  void onHidden() override;

  void Enable();
  void EnableInstant();
  void Disable();
  void RandomPressed() { choose(setting::PickMode::ChooseGodRandom); }
  void DraftPressed() { choose(setting::PickMode::ChooseGodDraft); }
  void ChoosePressed() { choose(setting::PickMode::ChooseGodChoose); }
  void UpdatePlayerPrefs();
  void UpdateButtonStatus();

 private:
  void choose(setting::PickMode);
  void tickSets();
  runtime::Sequence CoroutineEnable();
  runtime::Sequence CoroutineDisable();
  Parts p;
};
