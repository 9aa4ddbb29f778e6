// Mixer: plays sound events into one stereo stream, in a common room.
//
// The device's thread calls `mix`, the main thread everything else.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <mutex>
#include <random>
#include <span>
#include <string>
#include <vector>

#include "runtime/sound_bank.h"

namespace runtime {

class Mixer {
 public:
  using Voice = std::uint64_t;

  // The event's samples must have been rendered.
  void start(Voice, std::shared_ptr<const SoundEvent>, float volume, SoundParameters);
  void stop(Voice, float fadeOut);
  void setVolume(Voice, float);
  void setParameter(Voice, std::string_view key, float value);

  void mix(std::span<float> stereo);  // left, right, left, …

 private:
  struct Sounding {  // a note that can be heard
    const SoundEvent::Samples* samples;
    std::size_t position;
    float left, right;
  };
  struct LayerState {
    float volume = -1;       // below 0: takes its first volume at once
    std::int64_t begun = 0;  // sample at which this round began; of a layer played once: −1 until its moment
    std::size_t next = 0;    // note of this round
    std::vector<Sounding> sounding;
  };
  struct Playing {
    Voice voice;
    std::shared_ptr<const SoundEvent> event;
    SoundParameters parameters;
    std::vector<LayerState> layers;
    std::int64_t position = 0;
    float volume, target;  // volume follows target
    float fade = 0.03f;    // seconds that takes
    bool stopping = false;
  };
  void mix(Playing&, std::span<float> stereo);
  void beginNotes(Playing&, std::size_t layer, std::int64_t samples);
  void addRoom(std::span<float> stereo);
  void level(std::span<float> stereo);  // as loud as can be without clipping
  Playing* find(Voice);

  std::mutex mutex_;
  std::vector<Playing> playing_;
  struct Line {
    std::vector<float> samples;
    std::size_t position = 0;
    float fade = 0, damped = 0;
  };
  std::minstd_rand touch_;                  // no player strikes two notes alike
  std::array<Line, 8> room_;                // echoes that feed each other: a small hall of stone
  static constexpr float kLoudness = 3.2f;  // banks are written with room to spare, other programs use all of it
  float gain_ = kLoudness;
};

}  // namespace runtime
