// The online panel of the mode selection: looks for an opponent, opens the panel for friends, and shows how the player
// fares: his rating, and a path from the sea to the stars that he climbs by winning.
//
// It never talks to the network. A search is a wish in the settings, which NetworkManagerHUDCustomNew reads.
#pragma once

#include <functional>
#include <string>

#include "runtime/widgets.h"

class PrivateMatchMenu;

class OnlineMenu : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::CanvasGroup> own;         // takes taps while nothing lies over the panel
    runtime::Given<runtime::CanvasGroup> m_bgCanvas;  // all that is seen of it
    runtime::Given<runtime::Button> m_btnFindMatch, m_btnPrivateMatch, m_btnBack;
    runtime::Given<runtime::CanvasGroup> m_blackout;  // between this panel and the one for friends
    runtime::Given<runtime::Box> m_scrollContent;     // the path
    runtime::Given<runtime::CanvasGroup> m_UIButtonElements;
    runtime::Given<runtime::Object> m_ELOIcon;
    runtime::Given<runtime::Picture> m_raycastBlocker;  // the screen's own
  };
  explicit OnlineMenu(Parts parts) : p(std::move(parts)) {}

  void Enable(bool instant);
  void Disable();
  void FindMatchPressed();  // or stops the search that runs in the background
  void PrivateMatchPressed();
  void privateMatchClosed();  // the panel for friends has slid away

  void begin() override;
  void frameStep() override;
  void onShown() override;
  void onHidden() override;

  // Set by the scene. The modes, which lie in it, too, hear when the panel takes the screen and when it gives it back.
  std::function<void(bool open)> opened;
  runtime::Ref<PrivateMatchMenu> m_privateMatchMenu;
  const Parts& parts() const { return p; }

 private:
  runtime::Sequence CoroutineEnable(bool instant);
  void openPrivateMatch();
  runtime::Sequence CoroutineDisable();
  runtime::Sequence AnimateScrollContent(bool instant);
  runtime::Sequence EnableUIButtonElements(double time);
  runtime::Sequence TryShowGloryReward();
  runtime::Sequence AnimateFindMatchButton();
  runtime::Sequence CreateSmokeCoroutine();
  runtime::Sequence CreateShineCoroutine();

  Parts p;
  bool open_ = false;
};

// The player's rating on its icon, and what the last match has changed.
class ELODisplay : public runtime::Component {
 public:
  ELODisplay(runtime::Text& text, runtime::Text& change) : ELOUIText(text), change_(change) {}
  void begin() override;
  void frameStep() override;

 private:
  void show(int rating, int change);
  runtime::Ref<runtime::Text> ELOUIText, change_;
};

// One sparkle on it.
class ELOShineEffect : public runtime::Component {
 public:
  void begin() override { start(shine()); }

 private:
  runtime::Sequence shine();
};
