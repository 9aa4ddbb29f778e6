#include "app/godselect/character_select_scene.h"

#include <algorithm>

#include "app/shell/back_key.h"
#include "match/catalogue/letters.h"
#include "match/services/screens.h"
#include "presentation/popups.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"

using runtime::seconds;
using setting::PickMode;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {

constexpr float kSecondPanel = -2560, kBothPortraits = -1275;  // where the strip lies

struct Words {
  const char *english, *italian;
  std::string in(const std::string& language) const { return language == "Italian" ? italian : english; }
};
constexpr Words kNextPlayer{"NEXT PLAYER >", "PROSSIMO GIOCATORE >"}, kNextGod{"NEXT GOD >", "PROSSIMA DIVINITÀ >"},
    kPreviousPlayer{"< PREVIOUS PLAYER", "< GIOCATORE PRECEDENTE"},
    kPreviousGod{"< PREVIOUS GOD", "< DIVINITÀ PRECEDENTE"}, kStartMatchUp{"START MATCHUP!", "INIZIA INCONTRO!"},
    kFinish{"FINISH", "FINE"}, kBaseTutorial{"BASIC TUTORIALS", "GUIDA BASE"},
    kOdysseyMap{"< ODYSSEY MAP", "< MAPPA ODISSEA"},
    kNotCompatible{"GODS ARE NOT COMPATIBLE", "DIVINITÀ NON COMPATIBILI"};

void write(runtime::Button& button, const Words& words) {
  if (auto* text = button.object().getInChildren<runtime::Text>()) text->text = words.in(button.app().language());
}

void show(runtime::Graphic& graphic, bool shown) {
  tween::opacity(graphic.object(), shown, 0.2);  // they carry a group each
}

}  // namespace

// --- Opening

void CharacterSelectScene::begin() {
  rules_ = PickRules::now();
  writeHandOver();
  writeCaptions();
  parts_.search->changed.add(this, [this](const std::string& words) {
    parts_.search->setWithoutNotify(UpperCase(words));
    parts_.grid->Search(words);
  });
  parts_.whiteoutOverlay->opacity = 1;
  tween::opacity(parts_.whiteoutOverlay->object(), 0, 1);
  parts_.panels->setLocalScale(5);
  tween::scale(*parts_.panels, 1, 1).curve(ease::inOutQuad);
  CharacterSelectUpdate();
  SetupInitial();
}

void CharacterSelectScene::writeHandOver() {
  setting::numberOfPlayers = 2;
  setting::testAI = false;
  for (const int player : {0, 1}) {
    const setting::Seat seat = setting::seat(player);
    seat.name = player == 0 ? "Player 1" : "Player 2";
    seat.color = seat.usualColor;
    seat.godChoice = setting::GodChoice::Select;
    const bool picksLevel = rules_.mode == Mode::Local || rules_.mode == Mode::Standard;
    if (!picksLevel) seat.cpu = setting::Controller::Human;
    parts_.players[std::size_t(player)]->parts().computer->setActive(picksLevel);
  }
}

void CharacterSelectScene::writeCaptions() {
  write(*parts_.next, rules_.isDraft()                ? kNextGod
                      : rules_.mode == Mode::Odyssey  ? kStartMatchUp
                      : rules_.mode == Mode::Tutorial ? kBaseTutorial
                                                      : kNextPlayer);
  write(*parts_.start, rules_.isDraft() ? kFinish : kStartMatchUp);
  if (rules_.mode == Mode::Odyssey) write(*parts_.back, kOdysseyMap);
}

void CharacterSelectScene::CharacterSelectUpdate() {
  GodPicks gods = picks();
  gods.SortForGrid(app().language());
  gods.ChooseVisible(setting::doRandomization());
  if (rules_.isDraft()) setting::doRandomization = false;

  GodGrid& grid = *parts_.grid;
  grid.clear();
  const auto add = [&](int id, bool locked) {
    grid.add(god(id), id, locked).pressed = [this](CharacterSelectButton& tile) {
      if (!tile.isLocked()) SelectCharacter(tile.id, true);
    };
  };
  const int random = GodList().getID("Random");
  if (gods.offersRandom() && random != -1) add(random, false);
  for (int id = 0; id < int(GodList().data.size()); ++id)
    if (gods.isOffered(id)) add(id, gods.IsPackLocked(id));
  grid.layOut();
}

void CharacterSelectScene::SetupInitial() {
  if (rules_.guided) {
    selectedGod = {-1, -1};
    for (const auto& panel : parts_.players) panel->showNobody();
    return refresh();
  }
  GodPicks gods = picks();
  std::array<int, 2> pair{0, 0};  // nobody's power
  if (rules_.mode == Mode::Local) {
    pair = gods.RandomPair();
  } else if (rules_.mode == Mode::ChooseGodRandom) {
    pair = setting::balancedPair() ? gods.BalancedPair() : gods.RandomPair();
  } else if (rules_.mode == Mode::Odyssey) {
    pair[1] = GodList().getID(setting::odysseyFirstGod());
  }
  for (const int player : {1, 0}) {
    selectedPlayer = player;
    const int id = std::max(pair[std::size_t(player)], 0);
    app().log("God Chosen Id = " + std::to_string(id) + ", Name = " + god(id).name);
    choose(player, id, true);
  }
  refresh();
  if (rules_.mode == Mode::ChooseGodRandom) StartGame();
}

void CharacterSelectScene::frameStep() {
  const bool needsBoth = rules_.isDraft() && !(rules_.isLobby() && rules_.privateRoom);
  if (needsBoth || rules_.guided) {
    parts_.next->interactable = hasChosen(0);
    parts_.start->interactable = hasChosen(1);
  }
  if (rules_.isLobby())
    parts_.start->interactable =
        app().allByTag("Player").size() == 2 && !setting::rollingDie() && (rules_.privateRoom || hasChosen(1));
}

// --- Choosing

// In a draft nobody's power, the first of the list, stands for "not yet".
bool CharacterSelectScene::hasChosen(int player) const { return selected(player) > (rules_.guided ? -1 : 0); }

bool CharacterSelectScene::isBanned(int id) const {
  const int other = selected(1 - selectedPlayer);
  return other != -1 && !picks().mayMeet(id, other);
}

void CharacterSelectScene::choose(int player, int id, bool instant) {
  selectedGod[std::size_t(player)] = id;
  parts_.players[std::size_t(player)]->show(god(id), instant);
}

void CharacterSelectScene::SelectCharacter(int id, bool playsound) {
  if (playsound) playEffect("event:/SFX/Generic/Select God");
  choose(selectedPlayer, id, false);
  refresh();
}

void CharacterSelectScene::refresh() {
  const bool both = selected(0) != -1 && selected(1) != -1;
  for (const auto& tile : parts_.grid->tiles())
    tile->SetFrame(both && tile->id == selected(0), both && tile->id == selected(1), isBanned(tile->id));
  parts_.comparison->text = both ? FavouriteLine(god(selected(0)), god(selected(1)), app().language()) : "";
}

void CharacterSelectScene::NextPlayer() {
  parts_.search->set("");
  if (rules_.mode == Mode::Tutorial) return playClick();
  selectedPlayer = 1 - selectedPlayer;
  const bool second = selectedPlayer == 1;
  for (const int player : {0, 1}) {
    const GodPanel::Parts& panel = parts_.players[std::size_t(player)]->parts();
    show(*panel.portrait, player == selectedPlayer);
    show(*panel.portraitBack, player == selectedPlayer);
  }
  if (rules_.isDraft())
    write(*parts_.next, second ? kPreviousGod : kNextGod);
  else
    write(*parts_.next, second ? kPreviousPlayer : kNextPlayer);
  playEffect(second ? "event:/SFX/Generic/Next" : "event:/SFX/Generic/Previous");
  tween::localX(*parts_.panels, second ? kSecondPanel : 0, 0.5).curve(ease::outExpo);
  refresh();
}

// --- Leaving

void CharacterSelectScene::ExitPressed() { goTo(rules_.mode == Mode::Odyssey ? Screen::Odyssey : Screen::MainMenu); }

int CharacterSelectScene::drawRandom(int player, int opponent) {
  const GodPicks gods = picks();
  const int drawn = gods.randomOf(gods.GetRandomGods(opponent));
  app().log("RANDOM GODS PLAYER " + std::to_string(player + 1) + " - GOD = " + god(drawn).name);
  selectedPlayer = player;
  if (rules_.isLobby())  // its tile stays the chosen one
    parts_.players[std::size_t(player)]->SetHeroName(god(drawn).name, ShownName(god(drawn), app().language()));
  else
    SelectCharacter(drawn, true);
  return drawn;
}

void CharacterSelectScene::StartGame() {
  const int random = GodList().getID("Random");
  const bool israndom1 = selected(0) == random, israndom2 = selected(1) == random;
  if (!israndom1 && !israndom2 && !picks().mayMeet(selected(0), selected(1))) {
    playClick();
    if (GenericPopupMessage::shown()) return;
    runtime::Object& notice = app().createFrom("PopupMessagePrefab", app().find("Canvas"));
    notice.setLocalScale(2);
    notice.get<GenericPopupMessage>()->Enable(kNotCompatible.in(app().language()), true);
    return;
  }
  if (auto* way = parts_.back->object().get<WayBack>()) way->destroy();  // from here on there is none
  if (!rules_.isLobby()) parts_.versusPanels->BlockRaycasts();
  const int first = israndom1 ? drawRandom(0, selected(1)) : selected(0);
  if (israndom2) drawRandom(1, first);
  start(StartGameCoroutine(israndom1, israndom2));
}

runtime::Sequence CharacterSelectScene::StartGameCoroutine(bool /*israndom1*/, bool /*israndom2*/) {
  playClick();
  if (rules_.isLobby()) co_return;
  co_await VersusAnimation();
  goTo(rules_.isCompanion() ? Screen::CompanionVersus : Screen::MenuMultiplayer);
}

// Both gods side by side, then face to face.
runtime::Sequence CharacterSelectScene::VersusAnimation() {
  for (const auto& panel : parts_.players) {
    show(*panel->parts().portrait, true);
    show(*panel->parts().portraitBack, true);
  }
  tween::localX(*parts_.panels, kBothPortraits, 1).curve(ease::outExpo);
  co_await seconds(1);
  setting::loadingCanvas = setting::Loading::Play;
  parts_.versusPanels->Enable();
  co_await seconds(2);
}
