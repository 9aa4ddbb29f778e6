#include "runtime/synth.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <utility>

namespace runtime {

namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;
constexpr float kHighest = 12000;  // Hz; nothing pleasant is above
constexpr int kControl = 32;       // samples between two changes of a sliding pitch

// One sine among those that make a struck tone: its pitch and level against the whole, and after which share of the
// tone's length it is 60 dB down.
struct Partial {
  float ratio, level, fade;
};
constexpr Partial kWood[] = {{1, 1, 1}, {3.93f, 0.32f, 0.4f}, {9.2f, 0.12f, 0.18f}};
constexpr Partial kStone[] = {{1, 1, 1},           {1.52f, 0.5f, 0.7f},  {2.42f, 0.45f, 0.5f},  {3.98f, 0.3f, 0.35f},
                              {5.6f, 0.2f, 0.25f}, {8.9f, 0.16f, 0.16f}, {13.4f, 0.12f, 0.11f}, {19.7f, 0.07f, 0.08f}};
constexpr Partial kBronze[] = {{0.5f, 0.25f, 1}, {1, 1, 0.9f},        {1.19f, 0.2f, 0.7f},
                               {2, 0.4f, 0.55f}, {2.74f, 0.2f, 0.4f}, {4.1f, 0.08f, 0.25f}};
constexpr Partial kSkin[] = {{1, 1, 1},           {1.59f, 0.4f, 0.6f},  {2.14f, 0.25f, 0.45f}, {2.65f, 0.15f, 0.3f},
                             {4.2f, 0.12f, 0.2f}, {5.9f, 0.09f, 0.14f}, {8.1f, 0.07f, 0.1f},   {12.2f, 0.05f, 0.07f}};
constexpr Partial kPipe[] = {{1, 1, 0}, {2, 0.16f, 0}, {3, 0.1f, 0}, {4, 0.02f, 0}};

// Where a sheep's mouth resounds, and how sharply, in Hz.
struct Resonance {
  float frequency, width, level;
};
constexpr Resonance kMouth[] = {{760, 60, 1}, {2450, 110, 0.85f}, {3500, 600, 0.4f}};

// White noise, the same for the same tone.
class Noise {
 public:
  explicit Noise(std::uint32_t seed) : state_(seed * 2654435761u | 1u) {}
  float next() {  // −1 to 1
    state_ ^= state_ << 13;
    state_ ^= state_ >> 17;
    state_ ^= state_ << 5;
    return float(std::int32_t(state_)) / 2147483648.f;
  }

 private:
  std::uint32_t state_;
};

// A state variable filter: what lies around a frequency, or below it.
class Filter {
 public:
  void tune(float frequency, float width) {
    const float g = std::tan(kTurn / 2 * std::min(frequency, kHighest) / kSampleRate);
    width_ = width;
    a1_ = 1 / (1 + g * (g + width));
    a2_ = g * a1_;
    a3_ = g * a2_;
  }
  void step(float in) {
    const float v = in - low_;
    band = a1_ * band_ + a2_ * v;
    low = low_ + a2_ * band_ + a3_ * v;
    band_ = 2 * band - band_;
    low_ = 2 * low - low_;
    band *= width_;
  }
  float band = 0, low = 0;

 private:
  float a1_ = 0, a2_ = 0, a3_ = 0, width_ = 1, band_ = 0, low_ = 0;
};

class Renderer {
 public:
  explicit Renderer(const Tone& tone)
      : tone_(tone), out_(std::size_t(std::max(tone.length, 0.01f) * kSampleRate)), noise_(std::uint32_t(tone.pitch)) {}

  std::vector<float> render() {
    switch (tone_.timbre) {
      case Timbre::kString:
        string();
        touch(0.1f, 2800, 0.008f);
        break;
      case Timbre::kWood:
        struck(kWood, 0.002f);
        touch(0.35f, 2300, 0.012f);
        break;
      case Timbre::kStone:
        struck(kStone, 0.0015f);
        touch(0.5f, 3300, 0.016f);
        break;
      case Timbre::kBronze:
        struck(kBronze, 0.003f);
        touch(0.12f, 5200, 0.008f);
        break;
      case Timbre::kSkin:
        struck(kSkin, 0.003f, 0.08f);
        touch(0.3f, 1300, 0.03f);
        break;
      case Timbre::kPipe:
        pipe();
        break;
      case Timbre::kDrone:
        drone();
        break;
      case Timbre::kAir:
        air();
        break;
      case Timbre::kWater:
        water();
        break;
      case Timbre::kSpray:
        spray();
        break;
      case Timbre::kThroat:
        throat();
        break;
    }
    equalise();
    return std::move(out_);
  }

 private:
  float pitchAt(std::size_t sample) const {
    return tone_.slide == 0 ? tone_.pitch
                            : tone_.pitch * std::exp2(tone_.slide / 12 * float(sample) / float(out_.size()));
  }

  // Adds a sine that fades by 60 dB in `fade` seconds (0: never). `drop`: how much higher it begins, as a share.
  void sine(float ratio, float level, float fade, float drop = 0, float wobble = 0) {
    if (tone_.pitch * ratio > kHighest) return;
    const float damp = fade > 0 ? std::exp(-6.9f / (fade * kSampleRate)) : 1;
    const std::size_t end = fade > 0 ? std::min(out_.size(), std::size_t(fade * 1.3f * kSampleRate)) : out_.size();
    float re = 1, im = 0, c = 1, s = 0;
    for (std::size_t i = 0; i < end; ++i) {
      if (i % kControl == 0) {
        const float time = float(i) / kSampleRate;
        float frequency = pitchAt(i) * ratio;
        if (drop > 0) frequency *= 1 + drop * std::exp(-time * 40);
        if (wobble > 0) frequency *= 1 + wobble * std::min(time * 2, 1.f) * std::sin(kTurn * 4.7f * time);
        const float turn = kTurn * std::min(frequency, kHighest) / kSampleRate;
        c = std::cos(turn) * damp;
        s = std::sin(turn) * damp;
      }
      out_[i] += im * level;
      const float next = re * c - im * s;
      im = re * s + im * c;
      re = next;
    }
  }

  // Fades the tone in and out, so that it never begins or ends with a click.
  void shape(float rise, float fall) {
    if (tone_.rise > 0) rise = tone_.rise;
    const auto smooth = [](float t) { return 0.5f - 0.5f * std::cos(kTurn / 2 * t); };
    const auto in = std::min(std::size_t(rise * kSampleRate), out_.size() / 2);
    const auto out = std::min(std::size_t(fall * kSampleRate), out_.size() - in);
    for (std::size_t i = 0; i < in; ++i) out_[i] *= smooth(float(i) / float(in));
    for (std::size_t i = 0; i < out; ++i) out_[out_.size() - 1 - i] *= smooth(float(i) / float(out));
  }

  template <std::size_t N>
  void struck(const Partial (&partials)[N], float rise, float drop = 0) {
    for (const Partial& p : partials) sine(p.ratio, p.level, p.fade * tone_.length, drop);
    shape(rise, tone_.length * 0.3f);
  }

  // What touches what: the first instant of a stroke, without a pitch. Small loudspeakers know a drum by nothing else.
  void touch(float level, float frequency, float seconds) {
    float loudest = 0;
    for (const float sample : out_) loudest = std::max(loudest, std::abs(sample));
    Filter first, second;
    first.tune(frequency, 1.1f);
    second.tune(frequency * 1.2f, 1.1f);
    const std::size_t end = std::min(out_.size(), std::size_t(seconds * 5 * kSampleRate));
    for (std::size_t i = 0; i < end; ++i) {
      const float time = float(i) / kSampleRate;
      first.step(noise_.next() * std::exp(-time / seconds) * std::min(time / 0.0006f, 1.f));
      second.step(first.band);
      out_[i] += second.band * 3 * level * loudest * (1 - float(i) / float(end));
    }
  }

  void string() {
    for (int n = 1; n <= 18; ++n) {
      const float stiff = n * std::sqrt(1 + 0.00015f * float(n * n));
      const float level = std::sin(std::numbers::pi_v<float> * 0.29f * float(n)) / std::pow(float(n), 1.1f);
      const float fade = tone_.length / (1 + 0.24f * float(n - 1));
      sine(stiff, level * 0.75f, fade);
      if (n <= 6) sine(stiff * 1.0007f, level * 0.25f, fade * 1.2f);  // a second string, almost in tune
    }
    shape(0.003f, tone_.length * 0.3f);
  }

  void pipe() {
    for (const Partial& p : kPipe) sine(p.ratio, p.level, 0, 0, 0.004f);
    noise(0.05f, 0.5f, 2);
    shape(0.07f, std::min(0.3f, tone_.length / 2));
  }

  void drone() {
    for (const float detune : {0.9975f, 1.f, 1.0031f}) {
      for (int n = 1; n <= 7; ++n) sine(detune * float(n), 1 / std::pow(float(n), 1.6f), 0);
    }
    shape(tone_.length * 0.4f, tone_.length * 0.45f);
  }

  // Adds noise around `ratio` times the pitch. Filtered twice: what is left far above would hiss.
  void noise(float level, float width, float ratio = 1) {
    Filter first, second;
    for (std::size_t i = 0; i < out_.size(); ++i) {
      if (i % kControl == 0) {
        first.tune(pitchAt(i) * ratio, width);
        second.tune(pitchAt(i) * ratio, width);
      }
      first.step(noise_.next());
      second.step(first.band);
      out_[i] += second.band * level;
    }
  }

  void air() {
    noise(1, 0.7f);
    if (tone_.length > 2) {  // wind comes in gusts
      for (std::size_t i = 0; i < out_.size(); ++i) {
        const float time = float(i) / kSampleRate;
        out_[i] *= 0.7f + 0.2f * std::sin(kTurn * 0.31f * time) + 0.1f * std::sin(kTurn * 0.83f * time + 1);
      }
    }
    shape(tone_.length * 0.4f, tone_.length * 0.6f);
  }

  // Soft rushing around the pitch, and bubbles: short sines that rise.
  void water() {
    Filter first, second;
    for (std::size_t i = 0; i < out_.size(); ++i) {
      if (i % kControl == 0) {
        first.tune(pitchAt(i), 1.4f);
        second.tune(pitchAt(i) * 0.7f, 1.8f);
      }
      first.step(noise_.next());
      second.step(first.low);
      out_[i] += second.band * 0.5f;
    }
    constexpr std::size_t kBubble = kSampleRate / 20;
    const auto wait = [&] { return std::size_t((0.03f + 0.07f * std::abs(noise_.next())) * kSampleRate); };
    for (std::size_t begin = wait(); begin + kBubble < out_.size() * 7 / 10; begin += wait()) {
      const float frequency = tone_.pitch * (0.8f + 1.2f * std::abs(noise_.next()));
      const float level = 0.1f * (0.3f + std::abs(noise_.next())) * (1 - float(begin) / float(out_.size()));
      float phase = 0;
      for (std::size_t i = 0; i < kBubble; ++i) {
        const float t = float(i) / kBubble;
        phase += kTurn * frequency * (1 + 0.5f * t) / kSampleRate;
        out_[begin + i] += std::sin(phase) * level * std::min(t * 12, 1.f) * (1 - t) * (1 - t);
      }
    }
    shape(0.03f, tone_.length * 0.8f);
  }

  // Drops without number: a few close by, and the hiss of all the others. Large ones sound lower, longer and rarer.
  void spray() {
    noise(0.4f, 0.6f);
    const auto wait = [&] { return std::size_t(2 / tone_.pitch * std::abs(noise_.next()) * kSampleRate); };
    for (std::size_t begin = 0; begin < out_.size(); begin += wait()) {
      const float level = std::pow(noise_.next(), 4.f);
      const float frequency = std::min(tone_.pitch * std::exp2(2 * noise_.next()), kHighest);
      const float turn = kTurn * frequency / kSampleRate, fade = turn * (0.05f + 0.8f * std::abs(noise_.next()));
      const std::size_t end = std::min(out_.size(), begin + std::size_t(7 / fade));
      for (std::size_t i = begin; i < end; ++i)
        out_[i] += level * std::sin(turn * float(i - begin)) * std::exp(-fade * float(i - begin));
    }
    shape(0.03f, tone_.length * 0.8f);
  }

  // Every harmonic, loudest where the mouth resounds, and all of it trembles.
  void throat() {
    for (int n = 1; tone_.pitch * float(n) < 6000; ++n) {
      float level = 0;
      for (const Resonance& r : kMouth)
        level += r.level / (1 + std::pow((tone_.pitch * float(n) - r.frequency) / r.width, 2.f));
      sine(float(n), level, 0);
    }
    for (std::size_t i = 0; i < out_.size(); ++i) out_[i] *= 1 + 0.2f * std::sin(kTurn * 8.7f * float(i) / kSampleRate);
    shape(0.05f, 0.2f);
  }

  // Brings the loudest 50 ms to a common level; high tones a little lower, as the ear hears them louder.
  void equalise() {
    const std::size_t window = std::min(out_.size(), std::size_t(kSampleRate / 20));
    double sum = 0, loudest = 1e-12;
    for (std::size_t i = 0; i < out_.size(); ++i) {
      sum += double(out_[i]) * out_[i];
      if (i >= window) sum -= double(out_[i - window]) * out_[i - window];
      loudest = std::max(loudest, sum / double(window));
    }
    const float ear = std::clamp(std::pow(tone_.pitch / 400, -0.3f), 0.4f, 1.3f);
    const float gain = 0.2f * ear / float(std::sqrt(loudest));
    for (float& sample : out_) sample *= gain;
  }

  const Tone& tone_;
  std::vector<float> out_;
  Noise noise_;
};

}  // namespace

std::optional<Timbre> timbreOf(std::string_view name) {
  constexpr std::string_view kNames[] = {"string", "wood", "stone", "bronze", "skin",  "pipe",
                                         "drone",  "air",  "water", "spray",  "throat"};
  const auto* found = std::ranges::find(kNames, name);
  if (found == std::end(kNames)) return {};
  return Timbre(found - kNames);
}

std::vector<float> samplesOf(const Tone& tone) { return Renderer(tone).render(); }

}  // namespace runtime
