// MultiplayerLobby: two players who have met online settle who plays whom. The first one offers two gods, on the god
// selection below this overlay; the second one picks one of them and begins the match.
#pragma once

#include <array>
#include <string>

#include "app/godselect/versus_panels.h"
#include "match/services/lobby.h"
#include "match/services/online.h"
#include "runtime/widgets.h"

class MultiplayerLobby : public runtime::Component, public Lobby {
 public:
  struct God {  // one of the two on offer
    runtime::Ref<runtime::Button> button;
    runtime::Ref<runtime::Picture> portrait, frame, power;
    runtime::Ref<runtime::Text> name, description;
  };
  struct Parts {
    runtime::Given<runtime::CanvasGroup> canvas;  // all of the overlay
    runtime::Given<runtime::Object> overlayPlayer1Second, overlayPlayer2First, overlayPlayer2Second,
        overlayPlayerWaiting;
    std::array<runtime::Ref<runtime::Picture>, 2> offered;  // as the first player sees them
    std::array<God, 2> gods;
    runtime::Given<runtime::Button> m_btnForfeit, m_btnStartMatch;
    runtime::Given<CharacterSelectVersusPanels> versusPanels;
  };
  explicit MultiplayerLobby(Parts parts) : p(std::move(parts)) {}

  void begin() override;
  void frameStep() override;

  void SetOverlayPlayer2Second(const std::string& first, const std::string& second, bool israndom1,
                               bool israndom2) override;
  void AssignGodToGame(const std::string& first, const std::string& second) override;
  void SetGameStartVariable() override;

  void GodPressed(int index);  // 1 or 2
  void StartGame();
  void ForfeitPressed();

 private:
  enum class Part { Unknown, Offers, Picks };
  Part part() const;
  void send(Command);
  void show(const runtime::Object* view);
  void SetOverlayPlayer1First();
  void SetOverlayPlayer2First();
  void roleIsKnown();
  runtime::Sequence SetoverlayPlayerWaiting();
  runtime::Sequence SetGameStartVariableCoroutine();

  Parts p;
  std::array<std::string, 2> offer_;
  bool alignedroles = false, picked_ = false, startAsked_ = false, starting_ = false;
  double bothHereSince_ = -1;
};
