// The online panel of the mode selection. Playing online doesn't exist yet: it says so and leads back.
#pragma once

#include "runtime/widgets.h"

class ModeSelect;

class OnlineMenu : public runtime::Component {
 public:
  struct Parts {
    runtime::Ref<runtime::CanvasGroup> m_bgCanvas;  // all of the panel
    runtime::Ref<runtime::Button> m_btnBack;
    runtime::Ref<runtime::Picture> m_raycastBlocker;  // the screen's own
  };
  explicit OnlineMenu(Parts parts) : p(std::move(parts)) {}

  void Enable(bool instant);
  void Disable();
  void begin() override;
  void onShown() override;
  void onHidden() override;

  runtime::Ref<ModeSelect> m_modeSelect;  // set by the scene: the two know each other

 private:
  Parts p;
};
