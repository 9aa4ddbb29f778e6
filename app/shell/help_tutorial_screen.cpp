#include "app/shell/help_tutorial_screen.h"

#include "match/catalogue/settings.h"
#include "presentation/menu_music.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"

namespace tween = runtime::tween;

void HelpTutorialScreen::onShown() {
  for (runtime::Button* open : {p.m_tutorialButton.get(), p.m_altTutorialButton.get()})
    if (open) open->pressed.add(this, [this] { OpenScreen(); });
  p.m_backButton->pressed.add(this, [this] { TutorialClosed(); });
  app().event("OnVideoFinished").add(this, [this] { VideoFinished(); });
}

void HelpTutorialScreen::onHidden() {
  for (runtime::Button* button : {p.m_tutorialButton.get(), p.m_altTutorialButton.get(), p.m_backButton.get()})
    if (button) button->pressed.remove(this);
  app().event("OnVideoFinished").remove(this);
}

void HelpTutorialScreen::OpenScreen() {
  if (isOpen_) return;
  if (p.url.starts_with("http")) return openPage(app(), p.url);
  isOpen_ = true;
  playClick();
  p.m_CanvasToHide->takesTaps = false;
  tween::opacity(p.m_CanvasToHide->object(), 0, 0.25);
  setMusicVolume(app(), 0);
  start(StartTutorial());
}

runtime::Sequence HelpTutorialScreen::StartTutorial() {
  co_await runtime::seconds(0.25);
  if (isOpen_) p.player->play(p.url);
}

void HelpTutorialScreen::VideoFinished() {
  app().note("VideoFinished");
  TutorialClosed();
}

void HelpTutorialScreen::TutorialClosed() {
  if (!std::exchange(isOpen_, false)) return;
  p.player->stop();
  p.m_CanvasToHide->takesTaps = true;
  tween::opacity(p.m_CanvasToHide->object(), 1, 0.25);
  setMusicVolume(app(), setting::musicVolume());
}

void openPage(runtime::App& app, const std::string& address) {
  if (!app.web.hasNetwork()) {
    runtime::Object* screen = app.find("Canvas");
    const auto* canvas = screen ? screen->get<runtime::Canvas>() : nullptr;
    app.createFrom("NoInternetPopupPrefab", screen).setLocalScale(canvas ? canvas->unitsWide / 1920 : 1);
    return;
  }
  playClick();
  app.web.open(address);
}
