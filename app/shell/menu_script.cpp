#include "app/shell/menu_script.h"

#include "app/shell/confirm_popups.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/player_prefs.h"
#include "match/game_manager.h"
#include "match/services/account.h"
#include "match/services/online.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"

using runtime::nextFrame;
using runtime::seconds;
namespace tween = runtime::tween;

namespace {

void setMode(std::string_view mode) {
  for (const char* flag : {"Multiplayer", "Singleplayer", "Companion", "TestAI", "Odyssey", "TutorialMode"})
    PlayerPrefs::SetString(flag, flag == mode ? "true" : "false");
}

runtime::CanvasGroup* group(const runtime::App& app, const char* name) {
  const runtime::Object* object = app.find(name);
  return object ? object->get<runtime::CanvasGroup>() : nullptr;
}

}  // namespace

bool MenuScript::onTitle() const { return app().sceneName() == "MainMenu"; }

void MenuScript::begin() {
  WriteStartDefaults();
  if (!onTitle()) return;
  PlayerPrefs::SetString("TutorialMode", "false");
  PlayerPrefs::SetString("DoRandomization", "True");  // the god draft is drawn anew
}

// --- The title

void MenuScript::OnClickSinglePlayer() { start(CoroutineModeSelect()); }

runtime::Sequence MenuScript::CoroutineModeSelect() {
  playClick();
  if (runtime::Object* cover = app().find("ModeTransition")) {
    cover->setLocalScale(1);
    tween::opacity(*cover, 1, 0.5);
  }
  for (const char* layer : {"MinorButtonsLayer", "UI"})
    if (runtime::CanvasGroup* buttons = group(app(), layer)) {
      buttons->takesTaps = false;
      tween::opacity(buttons->object(), 0, 0.5);
    }
  co_await seconds(0.5);
  start(ClickSoundAndLoadScene("ModeSelect", ButtonPlayClicked, "Single Player"));
}

void MenuScript::OnClickCredits() {
  playClick();
  app().clock.scale = 1;
  start(ClickSoundAndLoadScene("Credits", ButtonCreditsClicked, "Credits"));
}

void MenuScript::OnClickShare() { playClick(); }

void MenuScript::ShowFeedbackPage() {}

void MenuScript::AskToLeave() {
  if (!onTitle() || app().find("ApplicationExitConfirmMessagePrefab(Clone)")) return;
  if (!app().hasTemplate("ApplicationExitConfirmMessagePrefab")) return;
  const bool italian = app().language() == "Italian";
  runtime::Object& question = app().createFrom("ApplicationExitConfirmMessagePrefab", app().find("Canvas"));
  question.setLocalPosition({0, 800, -200});
  question.get<ApplicationExitConfirmMessagePopup>()->Enable(
      italian ? "Sei sicuro di voler uscire?" : "Are you sure you want to exit?", false);
}

runtime::Sequence MenuScript::ClickSoundAndLoadScene(std::string SceneName, const runtime::Sprite* ButtonSprite,
                                                     std::string ButtonName) {
  const runtime::Object* button = ButtonName == "Credits" ? nullptr : app().find(ButtonName);
  if (auto* face = button ? button->get<runtime::Picture>() : nullptr) face->sprite = ButtonSprite;
  app().loadScene(SceneName);
  co_await nextFrame();
}

// --- The account's screens

void MenuScript::ButtonLeaderboard() {
  if (Account::current().signedIn()) Account::current().showLeaderboard();
}
void MenuScript::ButtonAchievements() {
  if (Account::current().signedIn()) Account::current().showAchievements();
}

// --- Back from the god selection

void MenuScript::onBackClick() {
  playClick();
  const std::string mode = PlayerPrefs::GetString("CharacterSelect");
  if (mode == "Local") return app().loadScene("ModeSelect");
  if (mode == "Odyssey") return app().loadScene("Odyssey");
  if (mode == "MultiplayerLobby") return PlayerPrefs::SetString("StopServer", "StopIt");

  // A companion's choice goes back to where it began: to the panel of the sets, unless a match was to be logged.
  const bool draft = mode == "ChooseGodDraft", choice = draft || mode.starts_with("ChooseGodChoose");
  if (choice || mode == "Tutorial" || mode == "ChooseGodRandom") PlayerPrefs::SetString("ShowCompanionMenu", "true");
  if (draft) PlayerPrefs::SetString("DoRandomization", "True");
  if (PlayerPrefs::GetString("IDidLogMatchPressed") == "True")
    PlayerPrefs::SetString("IDidLogMatchPressed", "False");
  else if (choice)
    PlayerPrefs::SetString("DoLoadSelectGodsPressed", "True");
  app().loadScene("MainMenu");
}

// --- The older set-up screen

void MenuScript::OnClickCompanion() {
  playClick();
  setMode("Companion");
  start(ClickSoundAndLoadScene("SelectPlayers", ButtonCompanionClicked, "Companion"));
}

void MenuScript::OnClickPlayOnline() {
  setMode("Multiplayer");
  for (int i = 1; i <= 20; ++i)
    for (const char* what : {"Name", "NetworkId", "Size"})
      PlayerPrefs::SetString("Room" + std::to_string(i) + what, "");
  app().loadScene("SelectPlayers");
}

// --- A match's quit window

void MenuScript::OnClickExitGame() {
  if (runtime::Object* window = app().find("Canvas")->child("QuitWindow")) window->setActive(true);
  if (GameManager* gm = GameManager::current()) gm->GamePause = true;
}

void MenuScript::OnClickQuitNo() {
  if (runtime::Object* window = app().find("Canvas")->child("QuitWindow")) window->setActive(false);
  if (GameManager* gm = GameManager::current()) gm->GamePause = false;
}

void MenuScript::OnClickQuitYes() {
  GameManager* gm = GameManager::current();
  if (gm && gm->m_AI.LogIntoFile) gm->m_AI.sr.close();
  if (gm && gm->Multiplayer && gm->online().GetPS())
    gm->perform(command::StopServer{gm->OriginalLocalPlayerId});
  else
    PlayerPrefs::SetString("StopServer", "StopIt");
}
