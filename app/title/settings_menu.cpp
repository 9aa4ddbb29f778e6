#include "app/title/settings_menu.h"

#include "presentation/sounds.h"

void MainMenuSettingsMenu::onShown() {
  p.btnEnable->pressed.add(this, [this] { Enable(); });
  p.btnResume->pressed.add(this, [this] { ResumeClicked(); });
}

void MainMenuSettingsMenu::onHidden() {
  for (runtime::Button* button : {p.btnEnable.get(), p.btnResume.get()})
    if (button) button->pressed.remove(this);
  SlidingCard::onHidden();
}

void MainMenuSettingsMenu::Enable() {
  SettingsOn = true;
  playClick();
  if (!isOpen()) start(open());
}

void MainMenuSettingsMenu::Disable() {
  SettingsOn = false;
  if (isOpen()) start(close());
}

void MainMenuSettingsMenu::ResumeClicked() {
  playClick();
  Disable();
}

runtime::Sequence MainMenuSettingsMenu::open() {
  app().clock.scale = 0;
  co_await slideIn();
}

runtime::Sequence MainMenuSettingsMenu::close() {
  co_await slideOut();
  if (!isOpen()) app().clock.scale = 1;
}
