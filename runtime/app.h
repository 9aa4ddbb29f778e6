// App: one running game. It owns the scenes, the clock, the services, and runs the frames.
//
// A frame, always in this order: clocks advance, input is fixed, results from outside are delivered; pointer and widget
// events; begin; frameStep; tweens; sequences that are due; lateFrameStep; drawOverlay and drawing; sequences that wait
// for the end of the frame; destruction; a requested change of scene.
#pragma once

#include <any>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "runtime/clipboard.h"
#include "runtime/object.h"
#include "runtime/post.h"
#include "runtime/signal.h"
#include "runtime/web.h"

namespace runtime {

class Camera;
class Input;
class Jobs;
class FolderClaim;
class Sound;
class Store;
class Tweens;
class Sequences;

// Builds an object: components, children, looks. The App names the object and runs the hooks when all of it stands.
using Template = std::function<void(Object&)>;

// Time since the app's start, in seconds, and the calendar. Tests and the window set them; everybody else reads.
struct Clock {
  double time = 0;   // game time: stands still while scale is 0
  double frame = 0;  // game time of this frame
  double realTime = 0;
  double realFrame = 0;
  // Whether a time that something waits for has come. A little early counts, as sums of frame times are never exact.
  static bool reached(double now, double end) { return now >= end - 1e-5; }
  double scale = 1;  // a change of scene sets it back to 1
  std::uint64_t frameCount = 0;
  std::function<std::int64_t()> utcMilliseconds;  // since 1970; the system's unless a test sets it
  int localOffsetMinutes() const;                 // what the local clock is ahead of UTC now
  std::function<int()> localOffset;               // the system's unless a test sets it
};

struct Date {
  int year, month, day, hour, minute, second, millisecond;
};
Date dateOf(std::int64_t milliseconds);

// Loading in the background: progress rises to 0.9 and stays there until the scene is allowed to open.
class SceneLoading {
 public:
  float progress() const;
  bool done() const;  // opened
  void allowOpening(bool);

 private:
  friend class App;
  struct State;
  std::shared_ptr<State> state_;
};

struct AppOptions {
  std::string dataFolder = {};    // settings and logs; empty: nothing is kept (tests, a second game on one folder)
  std::string assetsFolder = {};  // fonts, sounds, texts
  std::uint64_t randomSeed = 0;   // 0: different every time
  bool withSound = false;         // opens the sound device
  float aspect = 16.f / 9;
};

class App {
 public:
  explicit App(AppOptions = {});
  ~App();  // runs onQuit, then ends everything; no thread is left
  App(const App&) = delete;

  // The app whose frame, hook or constructor runs on this thread.
  static App& current();

  // One frame that lasts `seconds` of real time.
  void frame(double seconds);
  std::function<bool()> mayClose;  // the player closes the window. False: he is asked first
  void requestQuit() { quitRequested_ = true; }
  bool quitRequested() const { return quitRequested_; }
  void setPaused(bool);  // the system put the app in the background

  // --- Objects. Look-ups over the whole scene find active objects only, in order of creation.
  Object& create(std::string name, Object* parent = nullptr);
  // A copy of a template is called `name` + "(Clone)" until renamed. By name: one registered with addTemplate; an
  // unknown name is logged and throws std::out_of_range.
  Object& create(const Template&, std::string_view name, Object* parent = nullptr);
  Object& createFrom(std::string_view templateName, Object* parent = nullptr);
  void addTemplate(std::string name, Template);
  bool hasTemplate(std::string_view name) const;

  Object* find(std::string_view name) const;        // "A/B" looks for an active child B below an active A
  Object* findHidden(std::string_view name) const;  // also one that is switched off; for tests and tools
  Object* findByTag(std::string_view tag) const;
  std::vector<Object*> allByTag(std::string_view tag) const;
  template <class T>
  T* findComponent() const {
    T* found = nullptr;
    each<T>([&](T& t) {
      found = &t;
      return true;
    });
    return found;
  }
  template <class T>
  std::vector<T*> allComponents() const {
    std::vector<T*> found;
    each<T>([&](T& t) { found.push_back(&t); });
    return found;
  }
  // Calls `visit` for each component that is a T; it may return true to end the walk. Allocates nothing.
  template <class T, class Visit>
  void each(Visit visit) const {
    const std::vector<Component*>& all = componentsOf(kindOf<T>(), [](Component& c) { return c.as<T>() != nullptr; });
    for (std::size_t i = 0, end = all.size(); i < end; ++i) {
      if (all[i]->destroyed() || !all[i]->object().active()) continue;
      T* t = all[i]->as<T>();
      if constexpr (std::is_same_v<decltype(visit(*t)), bool>) {
        if (visit(*t)) return;
      } else {
        visit(*t);
      }
    }
  }

  // --- Scenes
  void addScene(std::string name, std::function<void(App&)> build);
  bool hasScene(std::string_view name) const;
  // Opens at the end of this frame; the latest request counts. An unknown name is logged and throws std::out_of_range.
  // What a scene throws while it is built is logged and leaves frame().
  void loadScene(std::string_view name);
  SceneLoading loadSceneInBackground(std::string_view name);
  const std::string& sceneName() const { return sceneName_; }
  // A change waits as long as somebody keeps this: a host that has yet to stop, another device that isn't ready.
  [[nodiscard]] std::shared_ptr<const void> holdScene();
  double sceneHeldFor() const;  // the real seconds for which a change that was due has waited

  // --- Services
  Clock clock;
  Clipboard clipboard;
  Web web;
  std::unique_ptr<Post> post;  // where devices meet; null without an account
  Input& input() const { return *input_; }
  Store& store() const { return *store_; }
  Sound& sound() const { return *sound_; }
  Jobs& jobs() const { return *jobs_; }
  Tweens& tweens() const { return *tweens_; }
  Sequences& sequences() const { return *sequences_; }
  const AppOptions& options() const { return options_; }

  // The one random source of the app. `random(a, b)` is uniform, both ends included; `chance(n)` gives 0 to n − 1.
  std::mt19937_64 randomSource;
  float random(float low, float high);
  int chance(int n);

  // The developer's log: standard error, and the last lines for tests. What isn't amiss is only noted.
  void log(std::string_view line);
  void note(std::string_view line);
  const std::vector<std::string>& logLines() const { return logLines_; }

  // Language of all texts: "English" or "Italian".
  const std::string& language() const { return language_; }
  void setLanguage(std::string);
  Signal<> languageChanged;

  // Something that anybody may tell and hear by its name, such as "OnVideoFinished".
  Signal<>& event(std::string_view name);

  // Draws the frame in its step 8; set by the window. Without one nothing is drawn.
  std::function<void(App&)> onDraw;

  // --- The picture's frame: the screen is 1920 units wide for code, whatever the window.
  static constexpr float kScreenWidth = 1920;
  float screenHeight() const { return kScreenWidth / aspect_; }
  float aspect() const { return aspect_; }
  void setAspect(float);
  Camera* mainCamera() const;
  float ambientLight = 1;  // one number for the whole scene

  // Storage of PerApp values.
  std::any& slot(const void* key) { return slots_[key]; }

 private:
  friend class Object;
  friend class Component;
  friend class Sequences;
  friend class Tweens;
  friend class Input;
  friend class Jobs;
  const std::vector<Component*>& componentsOf(unsigned kind, bool (*is)(Component&)) const;
  void changeScene();
  void openStore();
  struct World;  // objects, indexes, what waits for its hooks
  std::unique_ptr<World> world_;
  AppOptions options_;
  std::unique_ptr<Input> input_;
  std::unique_ptr<FolderClaim> claim_;
  std::unique_ptr<Store> store_;
  std::unique_ptr<Sound> sound_;
  std::unique_ptr<Jobs> jobs_;
  std::unique_ptr<Tweens> tweens_;
  std::unique_ptr<Sequences> sequences_;
  std::unordered_map<const void*, std::any> slots_;
  std::vector<std::string> logLines_;
  std::map<std::string, Signal<>, std::less<>> events_;
  std::string sceneName_, language_ = "English";
  float aspect_ = 16.f / 9;
  bool quitRequested_ = false, paused_ = false;
  std::weak_ptr<const void> sceneHold_;
  std::optional<double> heldSince_;  // the real time at which a change of scene began to wait
};

// A value that belongs to the running app rather than to one object: each app starts from the default.
//   inline PerApp<bool> finished{true};    finished = false;    if (finished) …
template <class T>
class PerApp {
 public:
  explicit PerApp(T initial = {}) : initial_(std::move(initial)) {}
  PerApp(const PerApp&) = delete;
  T& get() const {
    std::any& slot = App::current().slot(this);
    if (!slot.has_value()) slot = initial_;
    return *std::any_cast<T>(&slot);
  }
  operator T&() const { return get(); }  // NOLINT: reads like the value it is
  T& operator=(T value) const { return get() = std::move(value); }
  T* operator->() const { return &get(); }

 private:
  T initial_;
};

}  // namespace runtime
