// The panel for a match between friends: one creates it and gets a code of six digits, the other one types it.
#pragma once

#include <string>

#include "runtime/app.h"
#include "runtime/widgets.h"

class OnlineMenu;

class PrivateMatchMenu : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Button> m_btnCreateMatch, m_btnJoinMatch, m_btnBack;
    runtime::Given<runtime::TextField> m_inputJoin;
    runtime::Given<OnlineMenu> m_onlineMenu;  // the panel below
    // Two panels above this one; the second child of each is the box.
    runtime::Given<runtime::CanvasGroup> m_codeDoesntExistPanel, m_privateCreatePanel;
    runtime::Given<runtime::Button> m_codeDoesntExistPanelBtn, m_btnCreateCancel;
    runtime::Given<runtime::Text> m_joinCodeText;
  };
  explicit PrivateMatchMenu(Parts parts) : p(std::move(parts)) {}

  void Enable();
  void Disable();
  void CreateMatchPressed();
  void JoinMatchPressed();
  void CodeDoesntExistPressed();
  // A created match could be waited for here, too; now that is the waiting room's.
  runtime::Sequence EnableWaitingForJoinPanel(std::string randomCode);
  void CreateMatchCancelPressed();

  void onShown() override;
  void onHidden() override;

  // Drawn by chance: everybody sees when a room opens, and could tell a code that came from the clock.
  static std::string RoomCode(runtime::App&);
  static bool isCode(const std::string& typed);

 private:
  void search(bool host, const std::string& code);
  runtime::Sequence CoroutineDisable();
  void cleanCode();

  Parts p;
  bool _disableButtons = false;  // while it slides away
};
