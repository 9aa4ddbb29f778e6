#include "app/online/online_menu.h"

#include "app/shell/mode_select.h"
#include "presentation/sounds.h"
#include "runtime/tween.h"

namespace tween = runtime::tween;

void OnlineMenu::begin() {
  p.m_bgCanvas->opacity = 0;
  p.m_bgCanvas->takesTaps = false;
}

void OnlineMenu::onShown() {
  p.m_btnBack->pressed.add(this, [this] { Disable(); });
}
void OnlineMenu::onHidden() {
  if (p.m_btnBack) p.m_btnBack->pressed.remove(this);
}

void OnlineMenu::Enable(bool instant) {
  p.m_raycastBlocker->takesTaps = false;
  p.m_bgCanvas->takesTaps = true;
  m_modeSelect->DisableBack(true);
  tween::opacity(p.m_bgCanvas->object(), 1, instant ? 0 : 0.5);
}

void OnlineMenu::Disable() {
  p.m_raycastBlocker->takesTaps = true;
  playClick();
  p.m_bgCanvas->takesTaps = false;
  tween::opacity(p.m_bgCanvas->object(), 0, 0.5);
  m_modeSelect->DisableBack(false);
  m_modeSelect->ReturnFromOnline();
}
