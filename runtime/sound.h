// Sound: banks of events, one-shots and emitters.
//
// There are no recordings: a bank is a text file (assets/sounds/*.bank, format in sound_bank.h) that describes each
// event as a short generated sound or a layered loop. Without a sound device everything keeps its state and its time.
// An unknown event is logged once.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "runtime/object.h"
#include "runtime/sound_bank.h"

namespace runtime {

class Sound {
 public:
  explicit Sound(App&);
  ~Sound();

  // On a worker thread; poll the state, which changes between frames. Loading what is loaded already does nothing.
  enum class Loading { kNone, kLoading, kLoaded, kFailed };
  void loadBank(std::string_view path);
  void loadBank(std::string_view name, std::span<const std::byte> bytes);
  Loading bankState(std::string_view pathOrName) const;

  // A one-shot: "event:/SFX/Generic/Move". The voice tells whether it still sounds; 0: nothing was played.
  using Voice = std::uint64_t;
  Voice play(std::string_view event, float volume = 1);
  bool playing(Voice) const;

  Voice latest() const;  // grows with each sound that begins
  void step(double seconds);
  void setPaused(bool);

 private:
  friend class Emitter;
  Voice start(std::string_view event, float volume, const SoundParameters&);
  void stop(Voice, float fadeOut);
  bool stopping(Voice) const;
  struct State;
  std::unique_ptr<State> state_;
};

// Plays one event for as long as it is told to, such as the music of a scene.
class Emitter : public Component {
 public:
  std::string event;
  bool playWhenShown = false;

  enum class State { kStopped, kPlaying, kStopping };
  void play();  // from the beginning
  void stop(bool fadeOut = true);
  State state() const;
  // Holds until the event is stopped; set before `play`, it counts from the first note. So nothing of the last match's
  // end is heard in the next one. Upper and lower case of the name don't matter.
  void setParameter(std::string_view name, float value);
  float parameter(std::string_view name) const;
  void setVolume(float);  // holds for good
  float volume() const { return volume_; }

  void onShown() override;
  void onHidden() override;

 private:
  SoundParameters parameters_;
  float volume_ = 1;
  Sound::Voice voice_ = 0;
};

}  // namespace runtime
