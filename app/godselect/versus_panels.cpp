#include "app/godselect/versus_panels.h"

#include <algorithm>
#include <array>
#include <string>

#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/tutorial.h"
#include "presentation/menu_music.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/sound.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using namespace runtime;

namespace {

constexpr double kFadeIn = 0.5;

// How far the player has come with the two texts. The match's copy of the picture goes on where the first one was.
struct Reading {
  std::array<std::string, 2> gods;
  double from = 0, until = 0;
  bool begun = false;
  bool over = false;  // he has tapped
};
const PerApp<Reading> reading;

bool onTwoDevices() { return setting::pickMode() == setting::PickMode::MultiplayerLobby; }

void fill(const CharacterSelectVersusPanels::Side& side, int player) {
  const CharacterSelectData* god = GodList().find(setting::seat(player).godName());
  if (!god) return;
  const std::string name = upper(god->shownName());

  if (side.back) side.back->show("Figure " + god->name);  // the portrait without its ground
  if (side.description) side.description->text = god->description;
  if (!side.name) return;
  side.name->text = name;
  if (Object* twin = side.name->object().child(std::size_t(0)))  // its shadow
    if (auto* text = twin->get<Text>()) text->text = name;
}

bool wasAnnounced() {
  using setting::PickMode;
  const PickMode from = setting::pickMode();
  return (from == PickMode::Local || from == PickMode::Odyssey || from == PickMode::MultiplayerLobby) &&
         setting::loadingCanvas() == setting::Loading::Play && !setting::tutorialMode();
}

// The music of the menus leads over to the match.
void playDrums(const App& app) {
  for (const char* name : {"Music", "MusicHelperMenu"})
    if (Emitter* music = musicPlayer(app, name)) music->setParameter("VS", 1);
  if (Emitter* music = musicPlayer(app, "Music")) music->setVolume(setting::musicVolume());
}

}  // namespace

void CharacterSelectVersusPanels::SetupScene() {
  fill(player1, 0);
  fill(player2, 1);
  if (!hint) return;
  hint->text = say("BEGIN NOW");  // it also begins by itself
  if (onTwoDevices()) hint->object().parent()->setActive(false);
}

void CharacterSelectVersusPanels::show(float opacity, bool takesTaps) {
  auto& group = *object().get<CanvasGroup>();
  group.opacity = opacity;
  group.interactable = group.takesTaps = takesTaps;
}

void CharacterSelectVersusPanels::begin() {
  done = false;
  if (setupOnLoad && wasAnnounced()) {
    if (versusParticle) versusParticle->tint.a = 1;
    show(1, true);
    SetupScene();
    if (!reading->begun) beginReading(0);
    if (disableAfterLoad) Disable();
    return;
  }
  show(0, false);
  if (setupOnLoad) start(liftNextFrame());  // nobody announced this match: it may begin at once
}

Sequence CharacterSelectVersusPanels::liftNextFrame() {
  co_await nextFrame();
  done = true;
}

void CharacterSelectVersusPanels::BlockRaycasts() { show(0.001f, true); }

void CharacterSelectVersusPanels::Enable() {
  playEffect("event:/SFX/Generic/Start Game");
  setting::loadingCanvas = setting::Loading::Play;
  playDrums(app());
  SetupScene();
  show(object().get<CanvasGroup>()->opacity, true);
  for (const auto& covered : objectsTohide)
    if (covered) covered->setActive(false);
  tween::opacity(object(), 1, kFadeIn);
  beginReading(kFadeIn);
  start(ParticleCoroutine());
}

Sequence CharacterSelectVersusPanels::untilSeen() {
  co_await seconds(kFadeIn);
  const double end = app().clock.time + 1.5;
  co_await until([this, end] { return reading->over || app().clock.time >= end; });
}

// Who taps before he can read anything means the button that has brought him here.
void CharacterSelectVersusPanels::goOn() {
  if (app().clock.time >= reading->from) reading->over = true;
}

Sequence CharacterSelectVersusPanels::ParticleCoroutine() {
  co_await seconds(0.5);
  for (const auto& system : particles)
    if (system) system->play();
  if (!versusParticle) co_return;
  Object& emblem = versusParticle->object();
  tween::scale(emblem, 1, 0.5).curve(ease::outBack);
  co_await seconds(0.5);
  tween::scale(emblem, 0.5f, 0.5).curve(ease::inBack);
}

void CharacterSelectVersusPanels::beginReading(double readableIn) {
  const std::array<std::string, 2> gods{setting::seat(0).godName(), setting::seat(1).godName()};
  constexpr double kKnown = 3;
  const double time = onTwoDevices() ? 0 : godsAreKnown || gods == reading->gods ? kKnown : readingTime();
  const double from = app().clock.time + readableIn;
  reading = {.gods = gods, .from = from, .until = from + time, .begun = true};
}

double CharacterSelectVersusPanels::readingTime() const {
  constexpr double kLettersASecond = 15, kShortest = 3, kLongest = 8;
  std::size_t letters = 0;
  for (const Side* side : {&player1, &player2}) letters += side->description ? side->description->text.size() : 0;
  return std::clamp(double(letters) / kLettersASecond, kShortest, kLongest);
}

Sequence CharacterSelectVersusPanels::DisableCoroutine() {
  co_await seconds(0.5);
  if (!Tutorial::rulesAreRead()) {  // they lie over the picture, which is read afterwards
    co_await until([] { return Tutorial::rulesAreRead(); });
    reading->gods = {};
    if (!reading->over) beginReading(kFadeIn);
  }
  co_await until([this] { return reading->over || app().clock.time >= reading->until; });
  reading->begun = false;                        // the next match has a picture of its own
  for (const Side* side : {&player1, &player2})  // the gods are longer than the screen: their feet stay unseen
    if (side->back)
      side->back->cuts.push_back({0, 1, app().screenHeight() + side->back->object().get<Box>()->anchored().y});
  tween::anchoredY(object(), 3000, 1.5).curve(ease::inQuad);
  co_await seconds(1);
  tween::opacity(object(), 0, 0.5);
  co_await seconds(0.25);  // a finger may still be on its way to it
  auto& group = *object().get<CanvasGroup>();
  group.interactable = group.takesTaps = false;
  co_await seconds(0.25);
  group.opacity = 0;
  done = true;
}
