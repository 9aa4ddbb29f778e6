// Sound: banks of events, one-shots and emitters.
//
// There are no recordings: a bank is a data file (assets/sounds/*.bank) that describes each event as a short generated
// sound or a layered loop. Without a sound device everything keeps its state and its time. An unknown event is logged
// once.
#pragma once

#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "runtime/object.h"

namespace runtime {

class Sound {
 public:
  explicit Sound(App&);
  ~Sound();

  enum class Loading { kNone, kLoading, kLoaded, kFailed };
  void loadBank(std::string_view path);  // on a worker thread; poll the state
  void loadBank(std::string_view name, std::span<const std::byte> bytes);
  Loading bankState(std::string_view pathOrName) const;

  void play(std::string_view event, float volume = 1);  // a one-shot: "event:/SFX/Generic/Move"
  bool knows(std::string_view event) const;
  void step(double seconds);
  void setPaused(bool);

 private:
  friend class Emitter;
  struct Mixer;
  std::unique_ptr<Mixer> mixer_;
};

// Plays one event for as long as it is told to, such as the music of a scene.
class Emitter : public Component {
 public:
  std::string event;
  bool playWhenShown = false;

  enum class State { kStopped, kPlaying, kStopping };
  void play();
  void stop(bool fadeOut = true);
  State state() const;
  void setParameter(std::string_view name, float value);  // remembered while stopped
  float parameter(std::string_view name) const;
  void setVolume(float);
  float volume() const { return volume_; }

  void onShown() override;
  void onHidden() override;

 private:
  std::map<std::string, float, std::less<>> parameters_;
  float volume_ = 1;
  std::uint64_t voice_ = 0;
};

}  // namespace runtime
