#include "match/services/screens.h"

#include <algorithm>
#include <string>

#include "match/services/account.h"
#include "match/services/tutorial.h"
#include "runtime/enumerators.h"
#include "runtime/input.h"

using setting::PickMode;

namespace {

constexpr auto kNames = runtime::enumeratorNames<Screen>();

bool comesFrom(Screen screen) { return runtime::App::current().sceneName() == nameOf(screen); }

// The companion's screens lead back to its panel on the title: to that of the sets after a choice of gods, unless the
// choice was for a match to be logged.
void handOverToTitle() {
  if (comesFrom(Screen::CompanionVersus) || comesFrom(Screen::CompanionLog)) {
    setting::showCompanionMenu = true;
    setting::logMatchPressed = false;
  }
  if (!comesFrom(Screen::CharacterSelect)) return;
  const PickMode mode = setting::pickMode();
  const bool choice =
      mode == PickMode::ChooseGodDraft || mode == PickMode::ChooseGodChoose || mode == PickMode::ChooseGodChoose2;
  if (choice || mode == PickMode::Tutorial || mode == PickMode::ChooseGodRandom) setting::showCompanionMenu = true;
  if (mode == PickMode::ChooseGodDraft) setting::doRandomization = true;
  if (setting::logMatchPressed())
    setting::logMatchPressed = false;
  else if (choice)
    setting::doLoadSelectGodsPressed = true;
}

}  // namespace

std::string_view nameOf(Screen screen) { return kNames[std::size_t(screen)]; }
bool exists(Screen screen) { return runtime::App::current().hasScene(nameOf(screen)); }

void handOver(Screen screen) {
  switch (screen) {
    case Screen::MainMenu:
      return handOverToTitle();
    case Screen::CharacterSelect:
      if (comesFrom(Screen::ModeSelect)) {
        setMode(Mode::OneDevice);
        setting::pickMode = PickMode::Local;
      }
      return;
    case Screen::Odyssey:
      return setMode(Mode::Campaign);
    case Screen::MultiplayerWaitingRoom:
      setting::autoMatch = setting::Request::Asked;
      return;
    case Screen::MultiplayerLobby:
      setting::pickMode = PickMode::MultiplayerLobby;
      setting::tutorialMode = false;  // chosen while the search went on
      setting::doRandomization = true;
      return;
    case Screen::CompanionLog:
      if (!comesFrom(Screen::MainMenu)) return;
      setting::logMatchPressed = true;
      setting::pickMode = PickMode::ChooseGodChoose;
      return;
    case Screen::MenuMultiplayer:
      setting::loadingCanvas = setting::Loading::Play;
      if (!setting::multiplayer()) setting::startServer = setting::Request::Asked;
      if (comesFrom(Screen::CharacterSelect) || comesFrom(Screen::Odyssey)) Tutorial::beginWithRules();
      return;
    case Screen::Kelvarion:
      setMode(Mode::Online);
      setting::numberOfPlayers = 2;
      setting::onlineNumberOfPlayers = 2;
      setting::loadingCanvas = setting::Loading::Play;
      return;
    case Screen::MenuMultiplayer2:
      setting::startServer = setting::Request::Asked;
      return;
    case Screen::ModeSelect:
    case Screen::CompanionVersus:
    case Screen::SelectPlayers:
    case Screen::Credits:
      return;
  }
}

void goTo(Screen screen) {
  runtime::App& app = runtime::App::current();
  app.loadScene(nameOf(screen));  // first: it throws when there is no such scene yet
  app.input().lastTapTakes(0.3);  // so long people tap again where the last screen's button was
  handOver(screen);
}

runtime::SceneLoading goToLater(Screen screen) {
  const runtime::SceneLoading loading = runtime::App::current().loadSceneInBackground(nameOf(screen));
  handOver(screen);
  return loading;
}

void selectGods(PickMode mode) {
  goTo(Screen::CharacterSelect);
  setting::pickMode = mode;
  if (mode == PickMode::Odyssey) setting::loadingCanvas = setting::Loading::Play;
}

void setMode(Mode mode) {
  setting::multiplayer = mode == Mode::Online;
  setting::singleplayer = mode == Mode::OneDevice || mode == Mode::Campaign;
  setting::companion = mode == Mode::Companion;
  setting::odyssey = mode == Mode::Campaign;
  if (mode == Mode::OneDevice) return;
  setting::tutorialMode = false;
  runtime::App::current().note("TutorialMode=false");
}

void handOverCampaignMatch(God player, God computer, int level) {
  const std::string account = Account::current().signedIn() ? Account::current().name() : "";
  const setting::Seat one = setting::seat(0), two = setting::seat(1);
  setting::numberOfPlayers = 2;
  one.name = account.empty() ? "Player 1" : account;
  two.name = "Player 2";
  one.cpu = setting::Controller::Human;
  two.cpu = setting::Controller(std::clamp(level, 1, 5));
  one.godName = namesOf(player).handOff;
  two.godName = namesOf(computer).handOff;
  for (const setting::Seat& seat : {one, two}) {
    seat.color = seat.usualColor;
    seat.godChoice = setting::GodChoice::Select;
  }
  setMode(Mode::Campaign);
  setting::pickMode = PickMode::Odyssey;
}
