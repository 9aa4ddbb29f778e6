// Synth: turns a short description of a tone into samples. No recordings: a few materials, struck, plucked or blown.
#pragma once

#include <compare>
#include <optional>
#include <string_view>
#include <vector>

namespace runtime {

enum class Timbre {
  kString,  // a plucked string: lyre, harp
  kWood,    // a soft mallet on wood
  kStone,   // pebbles, slabs
  kBronze,  // small bells and cymbals
  kSkin,    // a frame drum
  kPipe,    // pan flute
  kDrone,   // bowed strings that swell and go
  kAir,     // wind, leaves, something that flies past
  kWater,   // waves, drops
  kSpray,   // rain, a splash
  kThroat,  // a sheep
};
std::optional<Timbre> timbreOf(std::string_view name);  // "string", "wood", …

struct Tone {
  Timbre timbre = Timbre::kString;
  float pitch = 440;  // Hz; for air, water and spray the middle of the noise
  float length = 1;   // seconds; a struck or plucked tone has died away by then
  float slide = 0;    // semitones that the pitch has moved by the end
  float rise = 0;     // seconds until it is at its loudest; 0: as is usual for the timbre
  auto operator<=>(const Tone&) const = default;
};

inline constexpr int kSampleRate = 44100;

// Mono samples that begin and end in silence. Tones of every timbre and pitch come out about equally loud.
std::vector<float> samplesOf(const Tone&);

}  // namespace runtime
