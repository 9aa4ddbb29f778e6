#include "runtime/window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cctype>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <system_error>
#include <thread>
#include <vector>

#include "runtime/app.h"
#include "runtime/easel.h"
#include "runtime/input.h"
#include "runtime/jobs.h"
#include "runtime/renderer.h"
#include "runtime/view_watch.h"

namespace runtime {

namespace {

// The picture is never narrower or wider than this; the window's rest stays dark.
constexpr float kNarrowest = 4 / 3.f, kWidest = 2.25f;
constexpr int kMostPixels = 2560 * 1440;  // a larger window shows the picture enlarged,
constexpr int kMovingPixels = 960 * 540;  // and so does any window, if need be, while all of it moves
constexpr int kFewestPixels = 768 * 432;  // on a machine that can't draw even those in time
constexpr double kPatience = 0.016;       // seconds of a frame for pictures that are drawn once and then only shown

struct Closer {
  void operator()(SDL_Window* w) const { SDL_DestroyWindow(w); }
  void operator()(SDL_Renderer* r) const { SDL_DestroyRenderer(r); }
  void operator()(SDL_Texture* t) const { SDL_DestroyTexture(t); }
};

// What is drawn, and the display's copy of it.
class Drawn {
 public:
  Drawn() { renderer_.setPatience(kPatience); }
  void seenInPassing(const Drawn& sharper) { renderer_.seenInPassing(sharper.renderer_); }
  void fit(SDL_Renderer* device, const SDL_Rect& place, int mostPixels) {
    const float share = std::min(1.f, std::sqrt(float(mostPixels) / (float(place.w) * float(place.h))));
    renderer_.resize(int(float(place.w) * share), int(float(place.h) * share));
    texture_.reset(SDL_CreateTexture(device, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STREAMING, renderer_.width(),
                                     renderer_.height()));
    whole_ = true;
  }
  // False: nothing has changed.
  bool draw(App& app, int threads) {
    renderer_.setThreads(threads);
    renderer_.draw(app);
    Renderer::Rows rows = renderer_.changedRows();
    if (std::exchange(whole_, false)) rows = {0, renderer_.height()};
    if (rows.from >= rows.to) return false;
    const SDL_Rect changed{0, rows.from, renderer_.width(), rows.to - rows.from};
    SDL_UpdateTexture(texture_.get(), &changed, renderer_.pixels() + std::ptrdiff_t(rows.from) * renderer_.stride(),
                      renderer_.stride() * 4);
    return true;
  }
  float newShare() const { return renderer_.changedShare(); }
  double keepingTook() const { return renderer_.keepingTook(); }
  void rest() { renderer_.rest(); }
  SDL_Texture* texture() const { return texture_.get(); }

 private:
  Renderer renderer_{16, 9};
  std::unique_ptr<SDL_Texture, Closer> texture_;
  bool whole_ = true;  // the texture is new
};

class Screen {
 public:
  Screen(App& app, SDL_Window* window, SDL_Renderer* device) : app_(app), window_(window), device_(device) {
    small_.seenInPassing(sharp_);
    fit();
    app_.onDraw = [this](App& a) { draw(a); };
    app_.clipboard.toSystem = [](const std::string& text) { SDL_SetClipboardText(text.c_str()); };
    app_.clipboard.fromSystem = [] {
      char* text = SDL_GetClipboardText();
      std::string copied = text ? text : "";
      SDL_free(text);
      return copied;
    };
    app_.web.browser = [](const std::string& address) { return SDL_OpenURL(address.c_str()) == 0; };
  }
  ~Screen() {
    app_.onDraw = nullptr;
    app_.clipboard.toSystem = nullptr;
    app_.clipboard.fromSystem = nullptr;
    app_.web.browser = nullptr;
  }

  // Nothing moves for long times: then the display keeps what it has.
  void show() {
    if (!std::exchange(fresh_, false)) return;
    SDL_SetRenderDrawColor(device_, 12, 26, 38, 255);
    SDL_RenderClear(device_);
    SDL_RenderCopy(device_, shown_->texture(), nullptr, &place_);
    SDL_RenderPresent(device_);
  }

  void showAgain() { fresh_ = true; }  // the window was covered, or lost its contents

  // After a change of the window's size.
  void fit() {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(device_, &width, &height);
    if (width <= 0 || height <= 0) return;
    const float aspect = std::clamp(float(width) / float(height), kNarrowest, kWidest);
    place_.w = std::min(width, int(std::lround(float(height) * aspect)));
    place_.h = std::min(height, int(std::lround(float(width) / aspect)));
    place_.x = (width - place_.w) / 2;
    place_.y = (height - place_.h) / 2;
    sharp_.fit(device_, place_, kMostPixels);
    small_.fit(device_, place_, movingPixels_);
    app_.setAspect(float(place_.w) / float(place_.h));
  }

  // From shares of the window (0 to 1, from the upper left) to the game's screen.
  Vec2 point(float x, float y) const {
    int width = 1, height = 1;
    SDL_GetRendererOutputSize(device_, &width, &height);
    return {(x * float(width) - float(place_.x)) / float(place_.w) * App::kScreenWidth,
            (1 - (y * float(height) - float(place_.y)) / float(place_.h)) * app_.screenHeight()};
  }
  Vec2 pointOfMouse(int x, int y) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window_, &width, &height);
    return point(float(x) / float(std::max(width, 1)), float(y) / float(std::max(height, 1)));
  }

 private:
  // All cores but one, while no computer player needs them.
  int threads() const {
    const int cores = int(std::thread::hardware_concurrency());
    return std::clamp(app_.jobs().busy() ? cores / 2 : cores - 1, 1, 8);
  }
  void draw(App& app) {
    if (SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED) return;  // the match plays on
    if (view_.isSlow() && movingPixels_ != kFewestPixels) {          // before it is drawn: a new size begins empty
      movingPixels_ = kFewestPixels;
      small_.fit(device_, place_, movingPixels_);
    }
    Drawn &next = view_.wantsSmall() ? small_ : sharp_, &other = view_.wantsSmall() ? sharp_ : small_;
    const bool changes = std::exchange(shown_, &next) != &next;
    const auto begin = std::chrono::steady_clock::now();
    fresh_ = next.draw(app, threads()) || changes || fresh_;
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - begin;
    view_.saw(app.clock.realTime, next.newShare(), changes ? 0 : took.count() - next.keepingTook());
    constexpr int kLong = 120;  // frames
    unusedFor_ = changes ? 0 : unusedFor_ + 1;
    if (unusedFor_ == kLong) other.rest();
  }

  App& app_;
  SDL_Window* window_;
  SDL_Renderer* device_;
  Drawn sharp_, small_;
  Drawn* shown_ = &sharp_;
  ViewWatch view_;
  int movingPixels_ = kMovingPixels, unusedFor_ = 0;  // frames, the one of the two that isn't shown
  SDL_Rect place_{};
  bool fresh_ = true;  // there is something to show
};

// "Escape", "Return", "Left", "a".
std::string nameOf(SDL_Keycode key) {
  if (key == SDLK_AC_BACK) return "Escape";
  if (key == SDLK_KP_ENTER) return "Return";
  std::string name = SDL_GetKeyName(key);
  if (name.size() == 1) name[0] = char(std::tolower(static_cast<unsigned char>(name[0])));
  return name;
}

class Events {
 public:
  Events(App& app, SDL_Window* window, Screen& screen) : app_(app), window_(window), screen_(screen) {}

  void take() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) take(event);
  }

 private:
  void take(const SDL_Event& e) {
    Input& input = app_.input();
    switch (e.type) {
      case SDL_QUIT:  // the system ends the program
        app_.requestQuit();
        break;
      case SDL_WINDOWEVENT:
        if (e.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) screen_.fit();
        if (e.window.event == SDL_WINDOWEVENT_EXPOSED) screen_.showAgain();
        if (e.window.event == SDL_WINDOWEVENT_FOCUS_LOST) input.releaseAll();
        if (e.window.event == SDL_WINDOWEVENT_CLOSE) close();
        break;
      case SDL_APP_DIDENTERBACKGROUND:  // a phone's system says so; a minimised window plays on
        app_.setPaused(true);
        break;
      case SDL_APP_WILLENTERFOREGROUND:
        app_.setPaused(false);
        break;
      case SDL_RENDER_TARGETS_RESET:
      case SDL_RENDER_DEVICE_RESET:
        screen_.fit();
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (e.button.which == SDL_TOUCH_MOUSEID || e.button.button != SDL_BUTTON_LEFT) break;
        input.touch(0, e.type == SDL_MOUSEBUTTONDOWN ? Touch::kBegan : Touch::kEnded,
                    screen_.pointOfMouse(e.button.x, e.button.y));
        break;
      case SDL_MOUSEMOTION:
        if (e.motion.which == SDL_TOUCH_MOUSEID) break;
        if (e.motion.state & SDL_BUTTON_LMASK)
          input.touch(0, Touch::kMoved, screen_.pointOfMouse(e.motion.x, e.motion.y));
        else
          input.hover(screen_.pointOfMouse(e.motion.x, e.motion.y));
        break;
      case SDL_MOUSEWHEEL:
        input.wheel(e.wheel.preciseY);
        break;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP: {
        auto known = std::find(fingers_.begin(), fingers_.end(), e.tfinger.fingerId);
        if (known == fingers_.end()) {
          if (e.type != SDL_FINGERDOWN) break;
          known = std::find(fingers_.begin(), fingers_.end(), kNobody);
          if (known == fingers_.end()) known = fingers_.insert(known, kNobody);
          *known = e.tfinger.fingerId;
        }
        input.touch(int(known - fingers_.begin()),
                    e.type == SDL_FINGERDOWN ? Touch::kBegan
                    : e.type == SDL_FINGERUP ? Touch::kEnded
                                             : Touch::kMoved,
                    screen_.point(e.tfinger.x, e.tfinger.y));
        if (e.type == SDL_FINGERUP) *known = kNobody;
        break;
      }
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        if (e.type == SDL_KEYDOWN && !e.key.repeat &&
            (e.key.keysym.sym == SDLK_F11 || (e.key.keysym.sym == SDLK_RETURN && e.key.keysym.mod & KMOD_ALT))) {
          const bool full = SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN_DESKTOP;
          SDL_SetWindowFullscreen(window_, full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
          break;
        }
        input.key(nameOf(e.key.keysym.sym), e.type == SDL_KEYDOWN);
        break;
      case SDL_TEXTINPUT:
        input.type(e.text.text);
        break;
      default:
        break;
    }
  }

  void close() {
    if (!app_.mayClose || app_.mayClose()) return app_.requestQuit();
    // From the task bar one also closes a window that one doesn't see.
    if (SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window_);
    SDL_RaiseWindow(window_);
  }

  static constexpr SDL_FingerID kNobody = -1;
  App& app_;
  SDL_Window* window_;
  Screen& screen_;
  std::vector<SDL_FingerID> fingers_;  // the place is the touch's number
};

// On virtual machines the graphics card may be a program, too. Then it only adds work to showing a finished picture.
bool drawsInSoftware() {
  using GetString = const unsigned char* (*)(unsigned name);
  constexpr unsigned kRenderer = 0x1F01;
  const auto get = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
  const unsigned char* card = get && SDL_GL_GetCurrentContext() ? get(kRenderer) : nullptr;
  if (!card) return false;
  const std::string name = reinterpret_cast<const char*>(card);
  return name.find("llvmpipe") != name.npos || name.find("softpipe") != name.npos;
}

// Where the system has no device for one, there is no need to ask: the program that pretends to be a card would stay in
// memory, 50 MB of it.
bool mayHaveCard() {
#ifdef __linux__
  constexpr const char* kDevices[] = {"/dev/dri", "/dev/nvidiactl", "/dev/dxg", "/dev/mali0", "/dev/kgsl-3d0"};
  return std::ranges::any_of(kDevices, [](const char* device) {
    std::error_code unknown;
    return std::filesystem::exists(device, unknown) || unknown;
  });
#else
  return true;
#endif
}

// The way to show pictures in the window; null: there is none.
std::unique_ptr<SDL_Renderer, Closer> openDevice(SDL_Window* window) {
  using Device = std::unique_ptr<SDL_Renderer, Closer>;
  const bool mayHave = mayHaveCard();
  Device device(mayHave ? SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC) : nullptr);
  const bool pretended = !mayHave || (device && drawsInSoftware());
  if (device && !pretended) return device;
  device.reset();                                       // a window has one at a time
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");  // or SDL shows its picture by that card again
  device.reset(SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE));
  // On Wayland there may be no other way than that card.
  if (!device && pretended) device.reset(SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC));
  return device;
}

void showIcon(SDL_Window* window, const std::string& sprite) {
  constexpr float kSize = 128;
  const Sprite* icon = findSprite(sprite);
  if (!icon) return;
  Easel easel;
  easel.begin({icon, nullptr, {0, 0, kSize, kSize}, 0}, {}, {1, 1}, false);
  const auto drawn = easel.goOn(Easel::Time::max(), 1);
  const Bitmap& look = drawn->bitmap;
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(look.pixels()), look.width(), look.height(), 32,
                                         look.stride() * 4, SDL_PIXELFORMAT_ARGB8888);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

}  // namespace

bool findDisplay() {
  auto isSet = [](const char* name) {
    const char* value = std::getenv(name);
    return value && *value;
  };
  // Where none answers, SDL makes do with a display that nobody sees. Only who names one may have that.
  if (SDL_WasInit(SDL_INIT_VIDEO) || SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {
    const std::string driver = SDL_GetCurrentVideoDriver();
    if (isSet("SDL_VIDEODRIVER") || (driver != "dummy" && driver != "offscreen" && driver != "evdev")) return true;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  std::fputs("No display found: start the game in a desktop session, or save a picture with --picture FILE.\n", stderr);
  return false;
}

int runWindow(App& app, const WindowOptions& options) {
  if (!findDisplay()) return 1;
  struct Video {  // open since the display was found
    ~Video() { SDL_QuitSubSystem(SDL_INIT_VIDEO); }
  } const video;
  SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
  SDL_SetHint("SDL_QUIT_ON_LAST_WINDOW_CLOSE", "0");  // older versions of SDL don't know it, and end at once
  const Uint32 flags =
      SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (options.fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  constexpr int kTitleBar = 40;
  SDL_Rect desktop{0, 0, options.width, options.height + kTitleBar};
  SDL_GetDisplayUsableBounds(0, &desktop);  // a small screen has no room for the usual window
  const std::unique_ptr<SDL_Window, Closer> window(
      SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                       std::min(options.width, desktop.w), std::min(options.height, desktop.h - kTitleBar), flags));
  std::unique_ptr<SDL_Renderer, Closer> device;
  if (window) device = openDevice(window.get());
  if (!device) {
    std::fprintf(stderr, "The window can't be opened: %s\n", SDL_GetError());
    return 1;
  }
  SDL_SetWindowMinimumSize(window.get(), 640, 360);
  showIcon(window.get(), options.icon);

  Screen screen(app, window.get(), device.get());
  Events events(app, window.get(), screen);
  const double perSecond = double(SDL_GetPerformanceFrequency());
  Uint64 last = SDL_GetPerformanceCounter();
  while (!app.quitRequested()) {
    events.take();
    const Uint64 now = SDL_GetPerformanceCounter();
    app.frame(std::min(double(now - last) / perSecond, 1.0));
    last = now;
    screen.show();
    // Where the display doesn't set the pace, the clock does.
    const double left = 1.0 / 60 - double(SDL_GetPerformanceCounter() - now) / perSecond;
    if (left > 0.002) SDL_Delay(Uint32(left * 1000));
  }
  return 0;
}

}  // namespace runtime
