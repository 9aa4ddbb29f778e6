#include "app/companion/companion_versus.h"

#include "app/godselect/god_picks.h"
#include "app/shell/help_tutorial_screen.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/services/screens.h"
#include "presentation/menu_music.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/words.h"

namespace tween = runtime::tween;

namespace {

constexpr double kFade = 0.25;

// None: the settings name a god that is in no list.
const CharacterSelectData* godOf(int player) { return GodList().find(setting::seat(player).godName()); }

// Large where all of it is seen then; a longer text is smaller, and scrolled.
void fitDescription(runtime::Text& words) {
  const float room = words.object().parent()->get<runtime::Box>()->rect().height / words.object().localScale().y;
  float& height = words.object().get<runtime::Box>()->size.y;
  for (const float size : {92.f, 86.f, 80.f, 74.f}) {
    words.size = size;
    height = words.extent().y + 60;  // also for its accents
    if (height <= room) return;
  }
}

}  // namespace

void CompanionVersus::begin() {
  for (const int player : {0, 1}) showGod(player);
}

void CompanionVersus::SetRandomGods() {
  PickRules rules = PickRules::now();
  rules.mode = setting::PickMode::ChooseGodRandom;
  GodPicks picks(GodList(), rules);
  const std::array<int, 2> pair = setting::balancedPair() ? picks.BalancedPair() : picks.RandomPair();
  for (const std::size_t player : {0, 1})
    if (pair[player] != -1)
      setting::seat(int(player)).godName = runtime::upper(GodList().data[std::size_t(pair[player])].name);
}

void CompanionVersus::showGod(int player) {
  const Side& side = parts_.players[std::size_t(player)];
  const CharacterSelectData* god = godOf(player);
  side.tutorial->object().setActive(god && !god->tutorialYoutubeString.empty());
  if (!god) return;
  side.portrait->show(god->fullPortrait);
  side.name->text = runtime::upper(god->shownName());
  side.description->text = god->description;
  fitDescription(*side.description);
}

void CompanionVersus::onShown() {
  for (const int player : {0, 1})
    parts_.players[std::size_t(player)].tutorial->pressed.add(this, [this, player] { TutorialPressed(player); });
  parts_.closeFilm->pressed.add(this, [this] { TutorialClosed(); });
  parts_.back->pressed.add(this, [this] { BackPressed(); });
  app().event("OnVideoFinished").add(this, [this] { VideoFinished(); });
}

void CompanionVersus::onHidden() { app().event("OnVideoFinished").remove(this); }

void CompanionVersus::TutorialPressed(int player) {
  const CharacterSelectData* god = godOf(player);
  if (_tutorialPlaying || !god || god->tutorialYoutubeString.empty()) return;
  const std::string& link = god->tutorialYoutubeString;
  if (link.starts_with("http")) return openPage(app(), link);  // not a film of ours
  playClick();
  _tutorialPlaying = true;
  setMusicVolume(app(), 0);
  start(StartTutorial(link));
}

runtime::Sequence CompanionVersus::StartTutorial(std::string link) {
  parts_.panels->takesTaps = false;
  tween::opacity(parts_.panels->object(), 0, kFade);
  co_await runtime::seconds(kFade);
  parts_.films->play(link);
}

void CompanionVersus::TutorialClosed() {
  playClick();
  VideoFinished();
  parts_.films->stop();
  parts_.panels->takesTaps = true;
  tween::opacity(parts_.panels->object(), 1, kFade);
}

void CompanionVersus::VideoFinished() {
  setMusicVolume(app(), setting::musicVolume());
  _tutorialPlaying = false;
}

void CompanionVersus::BackPressed() { goTo(Screen::MainMenu); }
