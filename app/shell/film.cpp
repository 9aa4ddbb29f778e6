#include "app/shell/film.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/model/script.h"
#include "match/services/screens.h"
#include "presentation/animation.h"
#include "presentation/sounds.h"
#include "presentation/speaker.h"
#include "presentation/speed.h"
#include "runtime/model.h"
#include "runtime/running.h"
#include "runtime/widgets.h"
#include "runtime/words.h"

namespace {

constexpr double kToLook = 1.2, kBetween = 0.5, kToSeeCrosses = 1.5, kAtEnd = 2;  // seconds of rest
constexpr double kUnseen = 0.05;                                                  // a frame of the opening
constexpr int kLongestOpening = 6000;                                             // frames
constexpr float kCloser = 0.8f;  // than in a match, where widgets stand around

// Slow readers are still in time.
double timeToRead(const std::string& words) { return 1.5 + 0.05 * double(words.size()); }

}  // namespace

Film::Film(FilmScene scene, runtime::App& around, const Options& options)
    : scene_(std::move(scene)),
      app_({.assetsFolder = around.options().assetsFolder, .randomSeed = 7, .aspect = options.aspect}) {
  runtime::silenceLog(app_);
  app_.setLanguage(around.language());
  app_.clock.utcMilliseconds = [] { return std::int64_t(1750000000000); };  // a day in June: no snow
  const runtime::Running inside(app_);
  speaker = &around;
  prepare(options);
  playOpening();
  pause_ = kToLook;
  hideWidgets();
  if (runtime::Camera* camera = app_.mainCamera()) camera->orthographicSize *= kCloser;
}

void Film::prepare(const Options& options) {
  WriteStartDefaults();
  for (const int player : {0, 1}) {
    const setting::Seat seat = setting::seat(player);
    seat.godName = namesOf(player == 0 ? scene_.god : God::Mortal).handOff;
    seat.cpu = setting::Controller::CPU1;
  }
  WriteMatchDefaults();
  options.addMatch(app_);
  goTo(Screen::MenuMultiplayer);
  for (int i = 0; i < 4; ++i) app_.frame(kUnseen);
  gm_ = app_.findComponent<GameManager>();
  if (!gm_) throw std::runtime_error("A film has no match to play");
}

// Each step takes a frame, without a sound.
void Film::playOpening() {
  std::vector<std::string>& script = gm_->TutorialListofMoves;
  script = scene_.before;
  script.emplace_back(kScriptWaits);
  gm_->computer().stop();  // it has begun to think for itself
  workerSpeed = buildingSpeed = 0;
  effectsAreSilent = true;
  int quiet = 0;
  for (int frames = 0; quiet < 20; ++frames) {  // a second in which dust settles
    app_.frame(kUnseen);
    quiet = rests() ? quiet + 1 : 0;
    if (quiet == 1) workerSpeed = buildingSpeed = 1;
    if (frames == kLongestOpening)
      throw std::runtime_error("A film stands still after " + std::to_string(gm_->legal().histCount) + " actions");
  }
  effectsAreSilent = false;
}

// All but the coins of Morpheus: they are his power.
void Film::hideWidgets() {
  app_.each<runtime::Canvas>([](runtime::Canvas& canvas) { canvas.setEnabled(false); });
  runtime::Object* coins = app_.findByTag("Morpheus1Indicator");
  if (!coins) return;
  runtime::Object& screen = app_.create("FilmWidgets");
  screen.add<runtime::Canvas>();
  coins->setParent(&screen, false);
  coins->get<runtime::Box>()->setAnchored({210, 210});
  coins->setLocalScale(2);
}

void Film::step(double seconds) {
  const runtime::Running inside(app_);
  app_.frame(seconds);
  length_ += seconds;
  rested_ = rests() ? rested_ + seconds : 0;
  if (rested_ >= pause_) direct();
}

// All that was told has been played, and nothing moves any more.
bool Film::rests() const {
  return gm_->engineStarted() && gm_->api().getHistory().size() + 1 >= gm_->TutorialListofMoves.size() &&
         !gm_->CoroutineRunning() && !gm_->CountDownStarted;
}

void Film::direct() {
  rested_ = 0;
  pause_ = kBetween;
  for (const auto& cross : std::exchange(crosses_, {})) cross->destroy();
  if (next_ == scene_.shown.size()) {
    isOver_ = true;
    return;
  }
  const FilmStep& step = scene_.shown[next_];
  if (announced_ == next_ && announce(step)) return;
  tell(step.action);
  announced_ = ++next_;
  if (next_ == scene_.shown.size()) pause_ = kAtEnd;
}

bool Film::announce(const FilmStep& step) {
  ++announced_;
  if (!step.english.empty()) {
    words_ = gm_->app().language() == "Italian" ? step.italian : step.english;
    pause_ = timeToRead(words_);
  }
  for (const Action& a : forbidden(step))
    crosses_.emplace_back(animation::effectAt("ForbiddenSpace", gm_->pointOn(a.to, 0.35f)));
  if (!crosses_.empty()) pause_ = std::max(pause_, kToSeeCrosses);
  return !step.english.empty() || !crosses_.empty();
}

std::vector<Action> Film::forbidden(const FilmStep& step) const {
  if (gm_->mover() == 1) return forbiddenToOpponent(step);
  std::vector<Action> forbidden;
  if (next_ + 1 == scene_.shown.size())
    for (const std::string& text : scene_.limits) forbidden.push_back(parseAction(text));
  return forbidden;
}

// What the worker can't do who acts now; where he is free, what the others can't.
std::vector<Action> Film::forbiddenToOpponent(const FilmStep& step) const {
  const Action next = parseAction(step.action);
  std::vector<Action> forbidden;
  for (const std::string& text : scene_.forbidden)
    if (const Action a = parseAction(text); next.moves() != a.builds()) forbidden.push_back(a);
  const auto isOfOther = [&](const Action& a) { return a.moves() && a.from != next.from; };
  if (!std::ranges::all_of(forbidden, isOfOther)) std::erase_if(forbidden, isOfOther);
  if (next.moves())
    for (const std::string& space : scene_.noWin) forbidden.push_back(parseAction(space));
  return forbidden;
}

void Film::tell(const std::string& action) {
  std::vector<std::string>& script = gm_->TutorialListofMoves;
  script.back() = action;
  script.emplace_back(kScriptWaits);
}
