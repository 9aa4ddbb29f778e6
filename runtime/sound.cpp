#include "runtime/sound.h"

#include <SDL.h>

#include <chrono>
#include <fstream>
#include <future>
#include <iterator>
#include <limits>
#include <set>
#include <stdexcept>

#include "runtime/app.h"
#include "runtime/background.h"
#include "runtime/mixer.h"

namespace runtime {

namespace {

constexpr float kMusicFade = 0.8f;  // seconds
constexpr float kAtOnce = 0.02f;    // without a click

// The machine's loudspeakers, fed by the mixer on SDL's own thread.
class Device {
 public:
  Device() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) throw std::runtime_error(SDL_GetError());
    SDL_AudioSpec wanted{};
    wanted.freq = kSampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = &mixer;
    wanted.callback = [](void* user, Uint8* stream, int bytes) {
      static_cast<Mixer*>(user)->mix({reinterpret_cast<float*>(stream), std::size_t(bytes) / sizeof(float)});
    };
    device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device_ == 0) {
      const std::string reason = SDL_GetError();
      SDL_QuitSubSystem(SDL_INIT_AUDIO);
      throw std::runtime_error(reason);
    }
    pause(false);
  }
  ~Device() {
    SDL_CloseAudioDevice(device_);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  Device(const Device&) = delete;
  void pause(bool paused) { SDL_PauseAudioDevice(device_, paused); }

  Mixer mixer;

 private:
  SDL_AudioDeviceID device_;
};

std::string contentOf(const std::string& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) throw std::runtime_error("cannot be opened");
  return {std::istreambuf_iterator<char>(in), {}};
}

}  // namespace

// What sounds, as the main thread sees it. The mixer, if there is one, only follows.
struct Sound::State {
  explicit State(App& a) : app(a) {}

  struct Bank {
    Loading loading = Loading::kLoading;
    std::future<SoundBank> result;
  };
  struct Playing {
    double left;  // seconds
    bool stopping = false;
  };

  void load(std::string_view name, std::function<std::string()> content) {
    Bank& bank = banks[std::string(name)];
    if (bank.result.valid() || bank.loading == Loading::kLoaded) return;
    bank.loading = Loading::kLoading;
    bank.result = inBackground([content = std::move(content), audible = device != nullptr] {
      SoundBank read = readBank(content());
      if (audible) renderSamples(read);
      return read;
    });
  }

  void finishLoading(const std::string& name, Bank& bank) {
    if (!bank.result.valid() || bank.result.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    try {
      SoundBank read = bank.result.get();
      bank.loading = Loading::kLoaded;
      events.merge(read.events);
    } catch (const std::exception& e) {
      bank.loading = Loading::kFailed;
      app.log("Sound bank " + name + ": " + e.what());
    }
  }

  App& app;
  std::unique_ptr<Device> device;
  std::map<std::string, Bank, std::less<>> banks;
  std::map<std::string, std::shared_ptr<SoundEvent>, std::less<>> events;
  std::set<std::string, std::less<>> unknown;
  std::map<Voice, Playing> playing;
  Voice last = 0;
  bool paused = false;
};

Sound::Sound(App& app) : state_(std::make_unique<State>(app)) {
  if (!app.options().withSound) return;
  try {
    state_->device = std::make_unique<Device>();
  } catch (const std::exception& e) {
    app.log(std::string("No sound: ") + e.what());
  }
}

Sound::~Sound() = default;

void Sound::loadBank(std::string_view path) {
  state_->load(path, [file = std::string(path)] { return contentOf(file); });
}

void Sound::loadBank(std::string_view name, std::span<const std::byte> bytes) {
  state_->load(name, [text = std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size())] { return text; });
}

Sound::Loading Sound::bankState(std::string_view pathOrName) const {
  const auto found = state_->banks.find(pathOrName);
  return found == state_->banks.end() ? Loading::kNone : found->second.loading;
}

Sound::Voice Sound::latest() const { return state_->last; }

Sound::Voice Sound::play(std::string_view event, float volume) { return start(event, volume, {}); }

Sound::Voice Sound::start(std::string_view name, float volume, const SoundParameters& parameters) {
  const auto found = state_->events.find(name);
  if (found == state_->events.end()) {
    if (state_->unknown.emplace(name).second) state_->app.log("Unknown sound event \"" + std::string(name) + '"');
    return 0;
  }
  const SoundEvent& event = *found->second;
  const Voice voice = ++state_->last;
  state_->playing.emplace(voice,
                          State::Playing{event.loops ? std::numeric_limits<double>::infinity() : event.length()});
  if (state_->device) state_->device->mixer.start(voice, found->second, volume, parameters);
  return voice;
}

void Sound::stop(Voice voice, float fadeOut) {
  const auto found = state_->playing.find(voice);
  if (found == state_->playing.end() || found->second.stopping) return;
  found->second.stopping = true;
  found->second.left = std::min<double>(found->second.left, fadeOut);
  if (state_->device) state_->device->mixer.stop(voice, fadeOut);
}

bool Sound::playing(Voice voice) const { return state_->playing.contains(voice); }

bool Sound::stopping(Voice voice) const {
  const auto found = state_->playing.find(voice);
  return found != state_->playing.end() && found->second.stopping;
}

void Sound::step(double seconds) {
  for (auto& [name, bank] : state_->banks) state_->finishLoading(name, bank);
  if (state_->paused) return;
  for (auto& [voice, playing] : state_->playing) playing.left -= seconds;
  std::erase_if(state_->playing, [](const auto& entry) { return entry.second.left <= 0; });
}

void Sound::setPaused(bool paused) {
  state_->paused = paused;
  if (state_->device) state_->device->pause(paused);
}

// --- Emitter

void Emitter::play() {
  app().sound().stop(voice_, kAtOnce);
  voice_ = app().sound().start(event, volume_, parameters_);
}

void Emitter::stop(bool fadeOut) {
  app().sound().stop(voice_, fadeOut ? kMusicFade : kAtOnce);
  parameters_.clear();
}

Emitter::State Emitter::state() const {
  const Sound& sound = app().sound();
  if (!sound.playing(voice_)) return State::kStopped;
  return sound.stopping(voice_) ? State::kStopping : State::kPlaying;
}

void Emitter::setParameter(std::string_view name, float value) {
  const std::string key = parameterKey(name);
  parameters_.insert_or_assign(key, value);
  if (const auto& device = app().sound().state_->device) device->mixer.setParameter(voice_, key, value);
}

float Emitter::parameter(std::string_view name) const {
  const auto found = parameters_.find(parameterKey(name));
  return found == parameters_.end() ? 0 : found->second;
}

void Emitter::setVolume(float volume) {
  volume_ = volume;
  if (const auto& device = app().sound().state_->device) device->mixer.setVolume(voice_, volume);
}

void Emitter::onShown() {
  if (playWhenShown) play();
}

void Emitter::onHidden() { stop(); }

}  // namespace runtime
