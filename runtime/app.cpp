#include "runtime/app.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <stdexcept>

#include "runtime/font.h"
#include "runtime/input.h"
#include "runtime/jobs.h"
#include "runtime/model.h"
#include "runtime/sound.h"
#include "runtime/store.h"
#include "runtime/tween.h"
#include "runtime/world.h"

namespace runtime {

// --- The current app

namespace {
thread_local App* current = nullptr;
thread_local int runningCalls = 0;
thread_local std::vector<App*> living;  // of this thread
}  // namespace

Running::Running(App& app) : before_(current) {
  current = &app;
  ++runningCalls;
}
Running::~Running() {
  if (--runningCalls > 0) current = before_;
}

App& App::current() {
  if (!runtime::current) throw std::logic_error("no app runs on this thread");
  return *runtime::current;
}

// --- Time

int Clock::localOffsetMinutes() const {
  if (localOffset) return localOffset();
  const std::time_t now = std::time_t(utcMilliseconds() / 1000);
  std::tm local{};
  localtime_r(&now, &local);
  return int(local.tm_gmtoff / 60);
}

Date dateOf(std::int64_t milliseconds) {
  using namespace std::chrono;
  const sys_time<std::chrono::milliseconds> time{std::chrono::milliseconds(milliseconds)};
  const auto day = floor<days>(time);
  const year_month_day date{day};
  const hh_mm_ss clock{time - day};
  return {int(date.year()),
          int(unsigned(date.month())),
          int(unsigned(date.day())),
          int(clock.hours().count()),
          int(clock.minutes().count()),
          int(clock.seconds().count()),
          int(clock.subseconds().count())};
}

// --- Life of the app

App::App(AppOptions options) : options_(std::move(options)), aspect_(options_.aspect) {
  living.push_back(this);
  const Running running(*this);
  clock.utcMilliseconds = [] {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
  };
  randomSource.seed(options_.randomSeed ? options_.randomSeed : std::random_device()());
  world_ = std::make_unique<World>(*this);
  sequences_ = std::make_unique<Sequences>(*this);
  tweens_ = std::make_unique<Tweens>(*this);
  input_ = std::make_unique<Input>(*this);
  jobs_ = std::make_unique<Jobs>(*this);
  if (!options_.assetsFolder.empty()) takeFontsFrom(options_.assetsFolder);
  openStore();
  sound_ = std::make_unique<Sound>(*this);
}

// Two games on one folder would wipe out each other's progress. The second one reads what is there, and keeps nothing.
void App::openStore() {
  std::filesystem::path file;
  bool readsOnly = false;
  if (!options_.dataFolder.empty()) {
    file = std::filesystem::path(options_.dataFolder) / "settings";
    claim_ = std::make_unique<FolderClaim>(options_.dataFolder);
    readsOnly = !claim_->isOurs();
  }
  if (readsOnly) log("Another game is open with the settings in " + options_.dataFolder + ". This one keeps nothing.");
  store_ = std::make_unique<Store>(
      file, [this](std::string_view line) { log(line); }, readsOnly);
  if (!store_->saves()) options_.dataFolder.clear();
}

App::~App() {
  {
    const Running running(*this);
    each<Component>([&](Component& c) { world_->call(c, &Component::onQuit); });
    world_->destroyScene(true);
    if (post) post->finish(1);
    post.reset();
    tweens_.reset();
    sequences_.reset();
    store_.reset();
    claim_.reset();  // the next game may begin: what follows only waits for threads, whose work nobody wants any more
    jobs_.reset();
    sound_.reset();
  }
  std::erase(living, this);
  if (runtime::current == this) runtime::current = living.empty() ? nullptr : living.back();
}

void App::frame(double seconds) {
  if (world_->inFrame) throw std::logic_error("a frame can't run inside a frame");
  const Running running(*this);
  struct InFrame {
    bool& flag;
    explicit InFrame(bool& f) : flag(f) { flag = true; }
    ~InFrame() { flag = false; }
  } const inFrame(world_->inFrame);

  clock.realFrame = std::max(seconds, 0.0);
  clock.realTime += clock.realFrame;
  clock.frame = clock.realFrame * clock.scale;
  clock.time += clock.frame;
  ++clock.frameCount;
  input_->fix();
  jobs_->deliver();
  if (post) post->deliver();
  store_->step(clock.realTime);
  sound_->step(clock.realFrame);

  input_->dispatch();
  world_->begin();
  world_->callAll(world_->toStep, &Component::frameStep);
  tweens_->step();
  sequences_->step();
  world_->callAll(world_->toStepLate, &Component::lateFrameStep);
  world_->callAll(world_->toDraw, &Component::drawOverlay);
  if (onDraw) onDraw(*this);
  sequences_->endOfFrame();
  world_->bury();
  changeScene();
}

void App::setPaused(bool paused) {
  if (paused == paused_) return;
  paused_ = paused;
  each<Component>([&](Component& c) { world_->guard(c.object(), [&] { c.onPauseChanged(paused); }); });
  sound_->setPaused(paused);
  if (paused) store_->save();  // the system may end an app in the background without a word
}

// --- Objects

Object& App::create(std::string name, Object* parent) {
  if (parent && parent->destroyed()) throw Gone();
  std::unique_ptr<Object> made(new Object(*this));
  Object& object = *made;
  object.order_ = ++world_->created;
  object.name_ = std::move(name);
  object.parent_ = parent;
  if (parent) {
    parent->children_.push_back(&object);
    object.active_ = parent->active_;
  }
  world_->objects.push_back(std::move(made));
  world_->names.add(object.name_, object);
  return object;
}

Object& App::create(const Template& build, std::string_view name, Object* parent) {
  const Running running(*this);
  Object& object = create(std::string(name) + "(Clone)", parent);
  ++world_->assembling;
  try {
    build(object);
  } catch (...) {
    --world_->assembling;
    object.destroy();
    world_->finishAssembly();
    throw;
  }
  --world_->assembling;
  world_->finishAssembly();
  return object;
}

Object& App::createFrom(std::string_view templateName, Object* parent) {
  const auto found = world_->templates.find(std::string(templateName));
  if (found == world_->templates.end()) {
    const std::string problem = "no template is called \"" + std::string(templateName) + "\"";
    log(problem);
    throw std::out_of_range(problem);
  }
  return create(found->second, templateName, parent);
}

void App::addTemplate(std::string name, Template build) {
  world_->templates.insert_or_assign(std::move(name), std::move(build));
}
bool App::hasTemplate(std::string_view name) const { return world_->templates.contains(std::string(name)); }

Object* App::find(std::string_view name) const {
  const std::size_t slash = name.find('/');
  for (Object* o : world_->names.find(name.substr(0, slash))) {
    if (!o->active()) continue;
    if (slash == std::string_view::npos) return o;
    if (Object* below = o->child(name.substr(slash + 1)); below && below->active()) return below;
  }
  return nullptr;
}

Object* App::findHidden(std::string_view name) const {
  if (Object* active = find(name)) return active;
  const std::size_t slash = name.find('/');
  for (Object* o : world_->names.find(name.substr(0, slash)))
    if (Object* found = slash == std::string_view::npos ? o : o->child(name.substr(slash + 1))) return found;
  return nullptr;
}

Object* App::findByTag(std::string_view tag) const {
  for (Object* o : world_->tags.find(tag))
    if (o->active()) return o;
  return nullptr;
}

std::vector<Object*> App::allByTag(std::string_view tag) const {
  std::vector<Object*> found;
  for (Object* o : world_->tags.find(tag))
    if (o->active()) found.push_back(o);
  return found;
}

const std::vector<Component*>& App::componentsOf(unsigned kind, bool (*is)(Component&)) const {
  return world_->componentsOf(kind, is);
}

Signal<>& App::event(std::string_view name) {
  const auto known = events_.find(name);
  return known != events_.end() ? known->second : events_[std::string(name)];
}

Camera* App::mainCamera() const {
  Camera* found = nullptr;
  each<Camera>([&](Camera& c) {
    if (c.enabled() && !stageOf(c.object())) found = &c;
    return found != nullptr;
  });
  return found;
}

// --- Scenes

void App::addScene(std::string name, std::function<void(App&)> build) {
  world_->scenes.insert_or_assign(std::move(name), std::move(build));
}

bool App::hasScene(std::string_view name) const { return world_->scenes.contains(std::string(name)); }

void App::loadScene(std::string_view name) {
  if (!hasScene(name)) {
    const std::string problem = "no scene is called \"" + std::string(name) + "\"";
    log(problem);
    throw std::out_of_range(problem);
  }
  world_->nextScene = name;
  world_->loading = nullptr;
}

SceneLoading App::loadSceneInBackground(std::string_view name) {
  loadScene(name);
  world_->nextScene.clear();
  SceneLoading loading;
  loading.state_ = world_->loading = std::make_shared<SceneLoading::State>();
  loading.state_->scene = name;
  return loading;
}

float SceneLoading::progress() const { return state_ ? state_->progress : 0; }
bool SceneLoading::done() const { return state_ && state_->done; }
void SceneLoading::allowOpening(bool allowed) {
  if (state_) state_->allowed = allowed;
}

std::shared_ptr<const void> App::holdScene() {
  std::shared_ptr<const void> hold = sceneHold_.lock();
  if (!hold) sceneHold_ = hold = std::make_shared<int>();
  return hold;
}

double App::sceneHeldFor() const { return heldSince_ ? clock.realTime - *heldSince_ : 0; }

void App::changeScene() {
  const bool inBackground = world_->loading && world_->nextScene.empty();
  if (inBackground) {
    // Scenes are built from code in one go when they open, so there is nothing to wait for but this much.
    float& progress = world_->loading->progress;
    if (progress < 0.9f) progress = std::min(progress + 0.3f, 0.9f);
    if (progress < 0.9f || !world_->loading->allowed) return;
  } else if (world_->nextScene.empty()) {
    return;
  }
  if (!sceneHold_.expired()) {
    if (!heldSince_) heldSince_ = clock.realTime;
    return;
  }
  heldSince_.reset();
  std::shared_ptr<SceneLoading::State> loading;
  if (inBackground) {
    loading = std::exchange(world_->loading, nullptr);
    world_->nextScene = loading->scene;
  }

  world_->destroyScene(false);
  clock.scale = 1;
  ambientLight = 1;
  sceneName_ = std::exchange(world_->nextScene, {});
  if (loading) {
    loading->progress = 1;
    loading->done = true;
  }
  ++world_->assembling;
  try {
    world_->scenes.at(sceneName_)(*this);
  } catch (const std::exception& e) {
    log("scene " + sceneName_ + ": " + e.what());
    --world_->assembling;
    world_->finishAssembly();
    throw;
  }
  --world_->assembling;
  world_->finishAssembly();
}

// --- Chance, log, language, shape of the screen

// Both ends are possible; the same on every machine, unlike the standard library's distributions.
float App::random(float low, float high) {
  constexpr std::uint64_t kSteps = (1u << 24) - 1;
  return low + (high - low) * (float(randomSource() >> 40) / float(kSteps));
}

int App::chance(int n) { return n > 0 ? int(randomSource() % std::uint64_t(n)) : 0; }

namespace {
constexpr char kSilent = 0;  // its address is the key
}

void silenceLog(App& app) { app.slot(&kSilent) = true; }

void App::log(std::string_view line) {
  if (!slots_.contains(&kSilent)) std::fprintf(stderr, "%.*s\n", int(line.size()), line.data());
  note(line);
}

void App::note(std::string_view line) {
  constexpr std::size_t kKept = 1000;
  if (logLines_.size() >= 2 * kKept) logLines_.erase(logLines_.begin(), logLines_.begin() + kKept);
  logLines_.emplace_back(line);
}

void App::setLanguage(std::string language) {
  if (language == language_) return;
  language_ = std::move(language);
  languageChanged();
}

void App::setAspect(float aspect) {
  if (aspect > 0) aspect_ = aspect;
}

}  // namespace runtime
