#include "app/godselect/character_select_scene.h"

#include <algorithm>

#include "app/godselect/game_tutorial_overlay.h"
#include "app/godselect/locked_god_notice.h"
#include "app/shell/achievements_menu.h"
#include "app/shell/back_key.h"
#include "app/shell/help_tutorial_screen.h"
#include "app/shell/search_notice.h"
#include "match/catalogue/gods.h"
#include "match/catalogue/texts.h"
#include "match/catalogue/weekly_god.h"
#include "match/services/online.h"
#include "match/services/screens.h"
#include "presentation/marks.h"
#include "presentation/menu_music.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/popups.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/input.h"
#include "runtime/sound.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using namespace runtime;
using setting::PickMode;

namespace {

constexpr float kSecondPanel = -2560, kBothPortraits = -1275;  // where the strip lies

constexpr auto kNextPlayer = Words("NEXT PLAYER >"), kPreviousPlayer = Words("< PREVIOUS PLAYER"),
               kNextGod = Words("NEXT GOD >"), kPreviousGod = Words("< PREVIOUS GOD"),
               kStartMatchUp = Words("START MATCHUP!"), kFinish = Words("FINISH"),
               kBaseTutorial = Words("BASIC TUTORIALS"), kSearch = Words("SEARCH");

void write(Button& button, const Words& words) {
  if (auto* text = button.object().getInChildren<Text>()) text->text = say(words);
}

void show(Graphic& graphic, bool shown) {
  tween::opacity(graphic.object(), shown, 0.2);  // they carry a group each
}

}  // namespace

// --- Opening

void CharacterSelectScene::begin() {
  rules_ = PickRules::now();
  setMusic(1);
  writeHandOver();
  writeCaptions();
  parts_.search->hint = say(kSearch);
  parts_.search->changed.add(this, [this](const std::string& words) { SearchUpdate(words); });
  parts_.clearSearch->pressed.add(this, [this] { parts_.search->set(""); });
  SearchUpdate("");
  start(OpeningEffect());
  CharacterSelectUpdate();
  SetupInitial();
}

// The strip comes from afar. It isn't seen at first, and waits below the screen: there its pictures are drawn little by
// little, in the size that they will have.
Sequence CharacterSelectScene::OpeningEffect() {
  // In the colour in which the screen before has ended.
  const Color before = rules_.mode == Mode::Local ? Color{0, 0, 0} : Color::hex(0x0C1826);
  parts_.whiteoutOverlay->object().get<Picture>()->tint = before;
  parts_.whiteoutOverlay->opacity = 1;
  tween::localY(*parts_.panels, -parts_.panels->get<Box>()->wholeSize().y, 0);
  co_await nextFrame();
  tween::opacity(parts_.whiteoutOverlay->object(), 0, 1);
  co_await seconds(0.66);
  tween::localY(*parts_.panels, 0, 0);
  parts_.panels->setLocalScale(1.9f);
  tween::scale(*parts_.panels, 1, 0.34).curve(ease::outQuad);
  parts_.panels->get<CanvasGroup>()->opacity = 0;
  tween::opacity(*parts_.panels, 1, 0.3);
}

void CharacterSelectScene::onShown() {
  app().event("OnVideoFinished").add(this, [this] { VideoFinished(); });
}

void CharacterSelectScene::onHidden() { app().event("OnVideoFinished").remove(this); }

void CharacterSelectScene::onDestroyed() { setMusic(0); }

void CharacterSelectScene::setMusic(float godSelect) {
  Emitter* music = musicPlayer(app(), rules_.isLobby() ? "MusicOnline" : "Music");
  if (!music) return;
  music->setParameter("GodSelect", godSelect);
  music->setVolume(setting::musicVolume());
}

void CharacterSelectScene::writeHandOver() {
  setting::numberOfPlayers = 2;
  for (const int player : {0, 1}) {
    const setting::Seat seat = setting::seat(player);
    seat.name = player == 0 ? "Player 1" : "Player 2";
    seat.color = seat.usualColor;
    seat.godChoice = setting::GodChoice::Select;
    const bool picksLevel = rules_.mode == Mode::Local || rules_.mode == Mode::Standard;
    // The companion's choices lead to no match: the level waits for the next one here.
    if (rules_.isLobby() || rules_.mode == Mode::Odyssey) seat.cpu = setting::Controller::Human;
    parts_.players[std::size_t(player)]->parts().computer->setActive(picksLevel);
  }
}

void CharacterSelectScene::writeCaptions() {
  write(*parts_.next, rules_.isDraft()                ? kNextGod
                      : rules_.mode == Mode::Odyssey  ? kStartMatchUp
                      : rules_.mode == Mode::Tutorial ? kBaseTutorial
                                                      : kNextPlayer);
  write(*parts_.start, rules_.isDraft() ? kFinish : kStartMatchUp);
  if (rules_.mode == Mode::Tutorial) parts_.next->object().setActive(app().find("GameTutorialOverlay") != nullptr);
}

void CharacterSelectScene::CharacterSelectUpdate() {
  GodPicks gods = picks();
  gods.SortForGrid();
  gods.ChooseVisible(setting::doRandomization());
  setting::doRandomization = false;
  if (rules_.hasBanner()) SetupFeaturedGod();

  const auto add = [&](int id, bool locked) {
    parts_.grid->add(god(id), id, locked).pressed = [this](const CharacterSelectButton& tile) {
      if (tile.isLocked())
        explainLock(tile.id);
      else if (tile.isBanned())
        refusePair(tile.id, selected(1 - selectedPlayer));
      else
        SelectCharacter(tile.id, true);
    };
  };
  if (gods.offersRandom()) add(GodList().getID("Random"), false);
  for (int id = 0; id < int(GodList().data.size()); ++id)
    if (gods.isOffered(id)) add(id, gods.IsPackLocked(id));
  parts_.grid->layOut();
}

void CharacterSelectScene::SetupFeaturedGod() {
  const Clock& clock = app().clock;
  const Date today = dateOf(clock.utcMilliseconds() + clock.localOffsetMinutes() * 60'000LL);
  setting::featuredGod = weekly_god::in(weekly_god::weekOf(weekly_god::dayOfYear(today)));
  const int id = GodList().getID(setting::featuredGod());
  if (id == -1) return;
  featuredGod = app().createFrom("FeaturedGodPrefab", &parts_.grid->object()).get<CharacterSelectFeaturedGod>();
  featuredGod->object().setFirstSibling();
  featuredGod->Init(god(id), today, [this, id] { SelectCharacter(id, true); });
  parts_.grid->banner = featuredGod->object().get<Box>()->size.y + 40;
}

void CharacterSelectScene::SetupInitial() {
  const bool campaign = rules_.mode == Mode::Odyssey;
  parts_.opponent->object().parent()->setActive(campaign);
  if (rules_.guided) {
    selectedGod = {-1, -1};
    for (const auto& panel : parts_.players) panel->showNobody();
    parts_.search->object().setActive(false);
    if (CharacterSelectButton* tile = parts_.grid->tile(0)) {  // the only one: large, in the middle
      tile->object().setLocalScale(1.8f);
      tile->object().get<runtime::Box>()->setAnchored({630, -500});
    }
    refresh();
    return pointAtTile();
  }
  GodPicks gods = picks();
  std::array<int, 2> pair{0, 0};  // nobody's power
  if (rules_.mode == Mode::Local || (rules_.mode == Mode::ChooseGodRandom && !setting::balancedPair()))
    pair = gods.RandomPair();
  else if (rules_.mode == Mode::ChooseGodRandom)
    pair = gods.BalancedPair();
  else if (campaign)
    pair[1] = GodList().getID(setting::odysseyFirstGod());
  for (const int player : {1, 0}) {
    if (campaign && player == 0) continue;
    int& id = pair[std::size_t(player)];
    if (id == -1) id = std::max(GodList().getID(setting::seat(player).godName()), 0);  // whom he had before
    app().note("God Chosen Id = " + std::to_string(id) + ", Name = " + god(id).name);
    choose(player, id, true);
  }
  if (campaign) meetOpponent();
  refresh();
  if (rules_.mode == Mode::ChooseGodRandom) StartGame();
}

// He is known; who plays against him is still to be chosen.
void CharacterSelectScene::meetOpponent() {
  const CharacterSelectData& opponent = god(selected(1));
  const std::string level = levelName(setting::Controller(setting::odysseyAiLevel()));
  parts_.opponent->text = say("AGAINST {} · {}", {upper(opponent.inSentence()), level});
  selectedGod[0] = -1;
  parts_.players[0]->showNobody(say("YOUR GOD"), say("<b>Tap a god</b> to read the power, then start the match."));
}

// In the guided first match a hand shows where to tap.
void CharacterSelectScene::pointAtTile() {
  if (CharacterSelectButton* tile = parts_.grid->tile(0))
    PawnAnimationController::PlayGodHandIndicator({0, -302, 0}, false, true, tile->object());
  for (runtime::Object* hand : app().allByTag("GodHandIndicator")) {
    hand->setLocalAngles({0, 0, 180});
    hand->setLocalScale(7);
  }
}

void CharacterSelectScene::frameStep() {
  const bool needsBoth = rules_.isDraft() && !(rules_.isLobby() && rules_.privateRoom);
  if (needsBoth || startsWithNobody()) {
    parts_.next->interactable = hasChosen(0);
    parts_.start->interactable = hasChosen(1);
  }
  if (rules_.isLobby())
    parts_.start->interactable =
        app().allByTag("Player").size() == 2 && !setting::rollingDie() && (rules_.privateRoom || hasChosen(1));
}

void CharacterSelectScene::SearchUpdate(const std::string& words) {
  parts_.search->setWithoutNotify(upper(words));
  parts_.clearSearch->object().setActive(!words.empty());
  parts_.nobodyFound->visible = !parts_.grid->Search(words) && !words.empty();
}

// --- Choosing

// In a draft nobody's power, the first of the list, stands for "not yet".
bool CharacterSelectScene::hasChosen(int player) const { return selected(player) > (startsWithNobody() ? -1 : 0); }

// Two gods are compared when the players have seen both: the second side has one before anybody has looked at it.
bool CharacterSelectScene::knowsPair() const {
  if (rules_.isDraft()) return hasChosen(0) && hasChosen(1);
  return selected(0) != -1 && selected(1) != -1 && hasSecond();
}

bool CharacterSelectScene::isBanned(int id) const {
  const int other = selected(1 - selectedPlayer);
  return other != -1 && hasSecond() && !picks().mayMeet(id, other);
}

void CharacterSelectScene::choose(int player, int id, bool instant) {
  selectedGod[std::size_t(player)] = id;
  parts_.players[std::size_t(player)]->show(god(id), instant);
  if (rules_.guided) marks::clear({Mark::Hand});
}

void CharacterSelectScene::SelectCharacter(int id, bool playsound) {
  if (playsound) playEffect("event:/SFX/Generic/Select God");
  choose(selectedPlayer, id, false);
  if (!hasSecond() && selected(1) != -1 && !picks().mayMeet(id, selected(1)))
    choose(1, picks().RandomOpponent(id), true);
  refresh();
}

void CharacterSelectScene::explainLock(int id) {
  if (app().findComponent<LockedGodNotice>()) return;
  Object& notice = app().createFrom("LockedGodNotice", app().find("Canvas"));
  notice.setLocalScale(3);
  notice.get<LockedGodNotice>()->Open(god(id));
}

void CharacterSelectScene::refresh() {
  if (refusal_) refusal_->destroy();
  const bool both = selected(0) != -1 && selected(1) != -1;
  for (const auto& tile : parts_.grid->tiles())
    tile->SetFrame(both && tile->id == selected(0), both && hasSecond() && tile->id == selected(1), isBanned(tile->id));
  if (featuredGod) {
    const int id = GodList().getID(setting::featuredGod());
    featuredGod->SetChosen(id == selected(0), hasSecond() && id == selected(1), isBanned(id));
  }
  parts_.comparison->text = knowsPair() ? FavouriteLine(god(selected(0)), god(selected(1))) : "";
  parts_.grid->leaveFree(parts_.comparison->text.empty() ? 0 : 50);
}

void CharacterSelectScene::NextPlayer() {
  if (rules_.mode == Mode::Odyssey) return StartOdysseyMatch();
  parts_.search->set("");
  if (rules_.mode == Mode::Tutorial) return OpenRules();
  selectedPlayer = 1 - selectedPlayer;
  if (rules_.guided) {
    marks::clear({Mark::Hand});
    if (selected(selectedPlayer) == -1) pointAtTile();
  }
  const bool second = selectedPlayer == 1;
  hasSeenSecond_ = hasSeenSecond_ || second;
  for (const int player : {0, 1}) {
    const GodPanel::Parts& panel = parts_.players[std::size_t(player)]->parts();
    show(*panel.portrait, player == selectedPlayer);
    show(*panel.portraitBack, player == selectedPlayer);
  }
  if (rules_.isDraft())
    write(*parts_.next, second ? kPreviousGod : kNextGod);
  else
    write(*parts_.next, second ? kPreviousPlayer : kNextPlayer);
  parts_.next->object().get<Picture>()->show(second ? "button.blue" : "button.main");  // now START is the way
  playEffect(second ? "event:/SFX/Generic/Next" : "event:/SFX/Generic/Previous");
  constexpr double kSeen = 0.25;
  tween::localX(*parts_.panels, second ? kSecondPanel : 0, 2 * kSeen).curve(ease::outExpo);
  app().input().isNew(*parts_.next);  // it leads back now
  app().input().lastTapTakes(kSeen);  // START comes where NEXT was
  refresh();
}

void CharacterSelectScene::OpenRules() {
  playClick();
  if (const Object* rules = app().find("GameTutorialOverlay")) rules->get<GameTutorialOverlay>()->OpenOverlay();
}

void CharacterSelectScene::TrophyPressed() {
  playClick();
  if (const int id = selected(selectedPlayer); id != -1) ShowTrophies(app(), god(id).name);
}

// --- Films

void CharacterSelectScene::TutorialPressed() {
  if (const int id = selected(selectedPlayer); id != -1 && !god(id).tutorialYoutubeString.empty())
    PlayFilm(god(id).tutorialYoutubeString);
}

void CharacterSelectScene::PlayFilm(std::string link) {
  if (_tutorialPlaying) return;
  if (link.starts_with("http")) return openPage(app(), link);
  _tutorialPlaying = true;
  playClick();
  setMusicVolume(app(), 0);
  start(StartTutorial(std::move(link)));
}

Sequence CharacterSelectScene::StartTutorial(std::string link) {
  parts_.panels->get<CanvasGroup>()->takesTaps = false;
  tween::opacity(*parts_.panels, 0, 0.25);
  co_await seconds(0.25);
  if (_tutorialPlaying) parts_.films->play(link);
}

void CharacterSelectScene::VideoFinished() { setMusicVolume(app(), setting::musicVolume()); }

void CharacterSelectScene::TutorialClosed() {
  if (!_tutorialPlaying) return;
  _tutorialPlaying = false;
  playClick();
  setMusicVolume(app(), setting::musicVolume());
  parts_.films->stop();
  parts_.panels->get<CanvasGroup>()->takesTaps = true;
  tween::opacity(*parts_.panels, 1, 0.25);
}

// --- Leaving

void CharacterSelectScene::ExitPressed() { goTo(rules_.mode == Mode::Odyssey ? Screen::Odyssey : Screen::MainMenu); }

int CharacterSelectScene::drawRandom(int player, int opponent) {
  const GodPicks gods = picks();
  const int drawn = gods.randomOf(gods.GetRandomGods(opponent));
  app().note("RANDOM GODS PLAYER " + std::to_string(player + 1) + " - GOD = " + god(drawn).name);
  selectedPlayer = player;
  if (rules_.isLobby())  // its tile stays the chosen one
    parts_.players[std::size_t(player)]->SetHeroName(god(drawn).name, god(drawn).shownName());
  else
    SelectCharacter(drawn, true);
  return drawn;
}

void CharacterSelectScene::StartGame() {
  if (hasStarted_) return;  // in the lobby the button stays in reach until the host answers
  if (rules_.mode == Mode::Local && !askToStopSearch(app())) return playClick();
  const int random = GodList().getID("Random");
  const bool israndom1 = selected(0) == random, israndom2 = selected(1) == random;
  if (!israndom1 && !israndom2 && !picks().mayMeet(selected(0), selected(1)))
    return refusePair(selected(0), selected(1));
  closeSelection();
  const int first = israndom1 ? drawRandom(0, selected(1)) : selected(0);
  if (israndom2) drawRandom(1, first);
  parts_.versusPanels->godsAreKnown = !israndom1 && !israndom2;
  start(StartGameCoroutine(israndom1, israndom2));
}

// A match that has been started isn't lost by the back key.
void CharacterSelectScene::closeSelection() {
  hasStarted_ = true;
  parts_.back->object().get<WayBack>()->destroy();
  if (!rules_.isLobby()) parts_.versusPanels->BlockRaycasts();
}

void CharacterSelectScene::refusePair(int one, int other) {
  playClick();
  if (refusal_) refusal_->destroy();
  Object& notice = app().createFrom("PopupMessagePrefab", app().find("Canvas"));
  refusal_ = notice;
  notice.setLocalScale(2);
  notice.child("Button")->add<WayBack>();
  const std::string first = upper(god(one).shownName()), second = upper(god(other).shownName());
  const std::string reason =
      one == other ? say("This god is already taken") : say("{} and {} can't meet", {first, second});
  notice.get<GenericPopupMessage>()->Enable(reason, true);
}

Sequence CharacterSelectScene::StartGameCoroutine(bool israndom1, bool israndom2) {
  playClick();
  if (rules_.isLobby()) {
    if (CommandSender* sender = CommandSender::ofThisDevice())
      sender->send(
          command::Player1Finished{setting::seat(0).godName(), setting::seat(1).godName(), israndom1, israndom2});
    co_return;
  }
  co_await VersusAnimation();
  goTo(rules_.isCompanion() ? Screen::CompanionVersus : Screen::MenuMultiplayer);
}

// Both gods side by side, then face to face.
Sequence CharacterSelectScene::VersusAnimation() {
  for (const auto& panel : parts_.players) {
    show(*panel->parts().portrait, true);
    show(*panel->parts().portraitBack, true);
  }
  tween::localX(*parts_.panels, kBothPortraits, 1).curve(ease::outExpo);
  co_await seconds(1);
  parts_.versusPanels->Enable();
  co_await parts_.versusPanels->untilSeen();
}

// --- A match of the campaign

void CharacterSelectScene::StartOdysseyMatch() {
  if (hasStarted_) return;
  const auto player = findGod(&GodNames::list, god(selected(0)).name),
             computer = findGod(&GodNames::list, god(selected(1)).name);
  closeSelection();
  handOverCampaignMatch(player.value_or(God::Mortal), computer.value_or(God::Mortal), setting::odysseyAiLevel());
  start(SwitchScene());
}

// The match is loaded while both gods are shown.
Sequence CharacterSelectScene::SwitchScene() {
  SceneLoading match = goToLater(Screen::MenuMultiplayer);
  match.allowOpening(false);
  co_await VersusAnimation();
  match.allowOpening(true);
}
