// The waiting room: a search for an opponent is on, or a friend is awaited. It talks by the settings with
// NetworkManagerHUDCustomNew, which leads both to the lobby.
#pragma once

#include <string>

#include "runtime/widgets.h"

class MultiplayerWaitingRoom : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Button> m_btnCancel, m_btnContinueSearch;
    runtime::Given<runtime::CanvasGroup> m_noConnectionMessage;
    runtime::Ref<runtime::Object> hourglass;  // turns while the search goes on
  };
  explicit MultiplayerWaitingRoom(Parts parts) : p(std::move(parts)) {}

  void begin() override;
  void frameStep() override;
  void CancelPressed();
  void ContinuePressed();       // back to the menus; the search goes on
  void EnterLobby(int player);  // for developers: to its screens without an opponent

 private:
  void offerToContinue();
  Parts p;
  float _elapsed = 0;
  bool _shownNoConnectionMessage = false;
};

// Its caption says what is going on, with dots that move.
class WaitingRoomText : public runtime::Component {
 public:
  explicit WaitingRoomText(runtime::Text& caption) : caption_(caption) {}
  void begin() override;
  void frameStep() override;

 private:
  std::string words(const std::string& dots) const;
  runtime::Ref<runtime::Text> caption_;
  std::string invitationcode;
  double since_ = 0;
};
