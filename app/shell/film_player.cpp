#include "app/shell/film_player.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <iterator>
#include <utility>

#include "match/catalogue/gods_list.h"
#include "runtime/running.h"
#include "runtime/tween.h"
#include "runtime/words.h"

namespace {

constexpr double kFrame = 1 / 30.0;
constexpr double kLate = 0.6;    // seconds after the end, in which a tap was meant for the film
constexpr double kShort = 10;    // seconds: what is over sooner is shown once more
constexpr int kMostWide = 1280;  // pixels; a film has to be drawn beside the screen around it
constexpr float kAspect = 16 / 9.f;

struct Speed {
  double factor;
  const char* label;
};
constexpr Speed kSpeeds[] = {{1, "1×"}, {2, "2×"}, {0.5, "0.5×"}};

// The power without its headings.
std::string sentences(const std::string& description) {
  std::string words;
  for (std::size_t at = 0; at < description.size();) {
    const std::size_t end = std::min(description.find("\r\n", at), description.size());
    const std::string line = description.substr(at, end - at);
    if (!line.starts_with('<')) words += (words.empty() ? "" : " ") + line;
    at = end + 2;
  }
  return words;
}

}  // namespace

void FilmPlayer::awaken() {
  parts_.screen->opacity = 0;
  parts_.screen->takesTaps = false;
  parts_.speed->text = kSpeeds[0].label;
}

void FilmPlayer::play(std::string_view link) {
  stop();
  script_ = FilmOf(app(), link);
  const std::string name(link.substr(link.find(':') + 1));
  if (const CharacterSelectData* god = GodList().find(name)) {
    parts_.title->text = runtime::upper(god->shownName());
    power_ = sentences(god->description);
  } else {
    parts_.title->text = name == "Rules" ? runtime::say("BASIC RULES") : runtime::upper(name);
    power_.clear();
  }
  shown_ = 0;
  isPlaying_ = true;
  setPaused(false);
  parts_.controls->setActive(true);
  parts_.screen->takesTaps = true;
  runtime::tween::opacity(parts_.screen->object(), 1, 0.25);
  open(0);
}

// Without a film nobody is left before an empty screen: it has ended.
void FilmPlayer::open(std::size_t scene) {
  scene_ = scene;
  due_ = 0;
  film_.reset();  // one at a time
  fitPixels();
  try {
    film_ = std::make_unique<Film>(
        script_.at(scene), app(),
        Film::Options{.addMatch = parts_.addMatch, .aspect = float(renderer_->width()) / float(renderer_->height())});
  } catch (const std::exception& e) {
    app().log(parts_.title->text + " has no film: " + e.what());
    return end();
  }
  draw();
}

void FilmPlayer::stop() {
  if (!std::exchange(isPlaying_, false)) return;
  film_.reset();
  parts_.screen->takesTaps = false;
  runtime::tween::opacity(parts_.screen->object(), 0, 0.25);
}

void FilmPlayer::pause() {
  if (isPlaying_) setPaused(!isPaused_);
}

void FilmPlayer::setPaused(bool paused) {
  isPaused_ = paused;
  parts_.pauseSign->show(paused ? "icon.play" : "icon.pause");
}

void FilmPlayer::changeSpeed() {
  speed_ = (speed_ + 1) % std::size(kSpeeds);
  parts_.speed->text = kSpeeds[speed_].label;
}

void FilmPlayer::frameStep() {
  if (!film_ || film_->isOver() || isPaused_) return;
  due_ += app().clock.frame;
  if (due_ < kFrame - 1e-5) return;
  due_ = std::min(due_ - kFrame, kFrame);  // after a pause it doesn't hurry
  film_->step(kFrame * kSpeeds[speed_].factor);
  draw();
  if (!film_->isOver()) return;
  shown_ += film_->length();
  if (scene_ + 1 < script_.size())
    open(scene_ + 1);
  else if (script_.size() == 1 && shown_ < kShort)
    open(0);
  else
    end();
}

// Whoever shows the film may close it now. What was about to be pressed is gone then, and something else lies there.
void FilmPlayer::end() {
  parts_.controls->setActive(false);
  app().event("OnVideoFinished")();
  if (!isPlaying_) start(catchLateTaps());
}

runtime::Sequence FilmPlayer::catchLateTaps() {
  parts_.screen->takesTaps = true;
  co_await runtime::seconds(kLate);
  parts_.screen->takesTaps = isPlaying_;
}

// As large as there is room between title and words.
void FilmPlayer::fitPicture() {
  const runtime::Rect room = parts_.picture->object().parent()->get<runtime::Box>()->rect();
  const float wide = std::min(room.width, room.height * kAspect);
  parts_.picture->object().get<runtime::Box>()->size = {wide, wide / kAspect};
}

// With a pixel for each of the screen's: so they are only copied.
void FilmPlayer::fitPixels() {
  fitPicture();
  const float wide = parts_.picture->object().get<runtime::Box>()->size.x;
  const int screen = std::max(runtime::pixelsWide(app()), 640);
  const int width = std::min(int(std::lround(wide / runtime::App::kScreenWidth * float(screen))), kMostWide);
  const int height = int(std::lround(float(width) / kAspect));
  if (!renderer_ || renderer_->width() != width || renderer_->height() != height)
    renderer_ = std::make_unique<runtime::Renderer>(width, height, 2);
}

void FilmPlayer::draw() {
  fitPicture();  // the window may have another shape now
  {
    const runtime::Running inside(film_->app());
    renderer_->draw(film_->app());
  }
  if (!pixels_) pixels_ = std::make_shared<runtime::Bitmap>();
  pixels_->borrow(renderer_->pixels(), renderer_->width(), renderer_->height(), renderer_->stride());
  parts_.picture->bitmap = pixels_;
  parts_.words->text = film_->words().empty() ? power_ : film_->words();
}
