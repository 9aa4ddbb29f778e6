#include "app/title/menu_script.h"

#include "app/companion/companion_main_menu.h"
#include "app/shell/achievements_menu.h"
#include "app/shell/confirm_popups.h"
#include "app/title/intro_transition.h"
#include "app/title/settings_menu.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/account.h"
#include "match/services/online.h"
#include "match/services/service_file.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using namespace runtime;

namespace {

CanvasGroup* group(const App& app, const char* name) {
  const Object* object = app.find(name);
  return object ? object->get<CanvasGroup>() : nullptr;
}

}  // namespace

bool MenuScript::onTitle() const { return app().sceneName() == "MainMenu"; }

// --- The title

void MenuScript::OnClickSinglePlayer() { start(CoroutineModeSelect()); }

Sequence MenuScript::CoroutineModeSelect() {
  playClick();
  if (Object* cover = app().find("ModeTransition")) {
    cover->setLocalScale(1);
    tween::opacity(*cover, 1, 0.5);
  }
  for (const char* layer : {"MinorButtonsLayer", "UI"})
    if (CanvasGroup* buttons = group(app(), layer)) {
      buttons->takesTaps = false;
      tween::opacity(buttons->object(), 0, 0.5);
    }
  co_await seconds(0.5);
  start(ClickSoundAndLoadScene(Screen::ModeSelect, ButtonPlayClicked, "Single Player"));
}

void MenuScript::OnClickCredits() {
  playClick();
  app().clock.scale = 1;
  start(ClickSoundAndLoadScene(Screen::Credits, ButtonCreditsClicked, "Credits"));
}

void MenuScript::OnClickShare() { playClick(); }

void MenuScript::ShowFeedbackPage() { app().web.open(serviceSettings(app()).text("page.feedback")); }

void MenuScript::AskToLeave() {
  const auto* title = app().findComponent<IntroTransition>();
  const bool open = CompanionMainMenu::CompanionOn || MainMenuAchievementController::AchievementOn ||
                    MainMenuSettingsMenu::SettingsOn || app().find("ApplicationExitConfirmMessagePrefab(Clone)");
  if (!title || title->comesUp() || open) return;
  Object& question = app().createFrom("ApplicationExitConfirmMessagePrefab", app().find("Canvas"));
  question.setLocalPosition({0, 800, -200});
  question.get<ApplicationExitConfirmMessagePopup>()->Enable(say("Are you sure you want to exit?"), false);
}

Sequence MenuScript::ClickSoundAndLoadScene(Screen SceneName, const Sprite* ButtonSprite, std::string ButtonName) {
  const Object* button = ButtonName == "Credits" ? nullptr : app().find(ButtonName);
  if (auto* face = button ? button->get<Picture>() : nullptr; face && ButtonSprite) face->sprite = ButtonSprite;
  goTo(SceneName);
  co_await nextFrame();
}

// --- The account's screens

void MenuScript::ButtonLeaderboard() {
  if (Account::current().signedIn()) Account::current().showLeaderboard();
}
void MenuScript::ButtonAchievements() { ShowTrophies(app()); }

// --- Back from the god selection

void MenuScript::onBackClick() {
  using setting::PickMode;
  playClick();
  const PickMode mode = setting::pickMode();
  if (mode == PickMode::MultiplayerLobby) return stopMatch();
  goTo(mode == PickMode::Local ? Screen::ModeSelect : mode == PickMode::Odyssey ? Screen::Odyssey : Screen::MainMenu);
}

// --- The older set-up screen

void MenuScript::OnClickCompanion() {
  playClick();
  setMode(Mode::Companion);
  start(ClickSoundAndLoadScene(Screen::SelectPlayers, ButtonCompanionClicked, "Companion"));
}

void MenuScript::OnClickPlayOnline() {
  setMode(Mode::Online);
  for (int i = 1; i <= setting::kRooms; ++i) {
    const setting::Room room = setting::room(i);
    room.name.forget(), room.networkId.forget(), room.size.forget();
  }
  goTo(Screen::SelectPlayers);
}

// --- A match's quit window

void MenuScript::OnClickExitGame() {
  if (Object* window = app().find("Canvas")->child("QuitWindow")) window->setActive(true);
  if (GameManager* gm = GameManager::current()) gm->GamePause = true;
}

void MenuScript::OnClickQuitNo() {
  if (Object* window = app().find("Canvas")->child("QuitWindow")) window->setActive(false);
  if (GameManager* gm = GameManager::current()) gm->GamePause = false;
}

void MenuScript::OnClickQuitYes() {
  GameManager* gm = GameManager::current();
  if (gm && gm->m_AI.LogIntoFile) gm->m_AI.sr.close();
  stopMatch();
}

void MenuScript::stopMatch() {
  GameManager* gm = GameManager::current();
  if (gm && gm->Multiplayer)
    gm->online().leave();
  else
    setting::stopServer = setting::Stop::StopIt;
}
