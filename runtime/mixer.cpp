#include "runtime/mixer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace runtime {

namespace {
constexpr std::size_t kBlock = 128;   // frames between two looks at volumes and parameters
constexpr float kSilent = 0.0005f;    // a layer below begins no new notes
constexpr float kRoomShare = 0.16f;   // of every sound
constexpr float kRoomSeconds = 1.5f;  // until the hall is 60 dB down
constexpr float kLoudest = 0.85f;     // where much sounds at once, all of it steps back
constexpr float kRecovery = 0.3f;     // seconds in which it comes forward again
constexpr std::size_t kRoomLengths[] = {1031, 1327, 1523, 1871, 2053, 2311, 2647, 2957};  // no common rhythm
}  // namespace

Mixer::Playing* Mixer::find(Voice voice) {
  const auto found = std::ranges::find(playing_, voice, &Playing::voice);
  return found == playing_.end() ? nullptr : &*found;
}

void Mixer::start(Voice voice, std::shared_ptr<const SoundEvent> event, float volume, SoundParameters parameters) {
  Playing playing{voice, std::move(event), std::move(parameters), {}, 0, volume, volume};
  playing.layers.resize(playing.event->layers.size());
  for (std::size_t i = 0; i < playing.layers.size(); ++i) {
    if (!playing.event->layers[i].once.empty()) playing.layers[i].begun = -1;
  }
  const std::lock_guard lock(mutex_);
  playing_.push_back(std::move(playing));
}

void Mixer::stop(Voice voice, float fadeOut) {
  const std::lock_guard lock(mutex_);
  if (Playing* playing = find(voice)) {
    playing->stopping = true;
    playing->target = 0;
    playing->fade = fadeOut;
  }
}

void Mixer::setVolume(Voice voice, float volume) {
  const std::lock_guard lock(mutex_);
  if (Playing* playing = find(voice); playing && !playing->stopping) playing->target = volume;
}

void Mixer::setParameter(Voice voice, std::string_view key, float value) {
  const std::lock_guard lock(mutex_);
  if (Playing* playing = find(voice)) playing->parameters.insert_or_assign(std::string(key), value);
}

void Mixer::mix(std::span<float> stereo) {
  std::ranges::fill(stereo, 0.f);
  const std::lock_guard lock(mutex_);
  for (std::size_t done = 0; done < stereo.size(); done += 2 * kBlock) {
    const auto block = stereo.subspan(done, std::min(2 * kBlock, stereo.size() - done));
    for (Playing& playing : playing_) mix(playing, block);
    addRoom(block);
    level(block);
  }
  std::erase_if(playing_, [](const Playing& p) {
    if (p.stopping && p.volume < kSilent) return true;
    return !p.event->loops && p.position > std::int64_t(p.event->length() * kSampleRate);
  });
}

void Mixer::level(std::span<float> stereo) {
  float peak = 1e-6f;
  for (const float sample : stereo) peak = std::max(peak, std::abs(sample));
  const float frames = float(stereo.size() / 2), rise = kLoudness * frames / (kRecovery * kSampleRate);
  const float to = std::min({kLoudness, kLoudest / peak, gain_ + rise});
  const float step = (to - gain_) / frames;
  for (std::size_t i = 0; i < stereo.size(); ++i) {
    if (i % 2 == 0) gain_ += step;
    float& sample = stereo[i];
    sample *= gain_;
    const float over = std::abs(sample) - kLoudest;  // of a stroke that was quicker than that
    if (over > 0) sample = std::copysign(kLoudest + 0.14f * std::tanh(over / 0.14f), sample);
  }
}

// Starts the notes of a layer that fall into the next samples.
void Mixer::beginNotes(Playing& playing, std::size_t index, std::int64_t samples) {
  const SoundEvent::Layer& layer = playing.event->layers[index];
  LayerState& state = playing.layers[index];
  if (!layer.once.empty()) {
    const auto found = playing.parameters.find(layer.once);
    const bool on = found != playing.parameters.end() && found->second >= 0.5f;
    if (!on) state.begun = -1, state.next = 0;
    if (on && state.begun < 0) state.begun = playing.position;
    if (!on) return;
  }
  const float angle = (layer.pan + 1) * std::numbers::pi_v<float> / 4;
  while (true) {
    if (state.next == layer.notes.size()) {
      const auto period = std::int64_t(layer.period * kSampleRate);
      if (!playing.event->loops || !layer.once.empty() || layer.notes.empty() || period <= 0) return;
      if (state.begun + period >= playing.position + samples) return;
      state.begun += period;
      state.next = 0;
    }
    const SoundEvent::Note& note = layer.notes[state.next];
    const std::int64_t wait = state.begun + std::int64_t(note.time * kSampleRate) - playing.position;
    if (wait >= samples) return;
    ++state.next;
    if (state.volume < kSilent || !note.samples) continue;
    // A note that begins inside the block begins at its front: 3 ms are heard by nobody.
    float level = note.level * SoundEvent::kSampleUnit * std::numbers::sqrt2_v<float>;
    level *= std::uniform_real_distribution<float>(playing.event->loops ? 0.75f : 0.85f, 1.1f)(touch_);
    const std::size_t take = touch_() % (note.others.size() + 1);
    state.sounding.push_back({take == 0 ? note.samples.get() : note.others[take - 1].get(), 0, level * std::cos(angle),
                              level * std::sin(angle)});
  }
}

void Mixer::mix(Playing& playing, std::span<float> stereo) {
  const std::size_t frames = stereo.size() / 2;
  const auto follow = [&](float from, float to, float seconds) {  // in a straight line to the block's end
    const float step = float(frames) / (seconds * kSampleRate);
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
  };
  const float volume = playing.volume;
  playing.volume = follow(volume, playing.target, playing.fade);

  for (std::size_t i = 0; i < playing.layers.size(); ++i) {
    const SoundEvent::Layer& layer = playing.event->layers[i];
    LayerState& state = playing.layers[i];
    const float wanted = layer.volume(playing.parameters);
    const float before = state.volume < 0 ? wanted : state.volume;
    state.volume = follow(before, wanted, layer.fade);
    beginNotes(playing, i, std::int64_t(frames));

    const float from = before * volume, grow = (state.volume * playing.volume - from) / float(frames);
    for (Sounding& note : state.sounding) {
      const std::size_t count = std::min(frames, note.samples->size() - note.position);
      const std::int16_t* samples = note.samples->data() + note.position;
      for (std::size_t f = 0; f < count; ++f) {
        const float sample = float(samples[f]) * (from + grow * float(f));
        stereo[2 * f] += sample * note.left;
        stereo[2 * f + 1] += sample * note.right;
      }
      note.position += count;
    }
    std::erase_if(state.sounding, [](const Sounding& note) { return note.position == note.samples->size(); });
  }
  playing.position += std::int64_t(frames);
}

void Mixer::addRoom(std::span<float> stereo) {
  if (room_[0].samples.empty()) {
    for (std::size_t i = 0; i < room_.size(); ++i) {
      room_[i].samples.resize(kRoomLengths[i]);
      room_[i].fade = std::exp2(-9.97f * float(kRoomLengths[i]) / (kRoomSeconds * kSampleRate));
    }
  }
  for (std::size_t f = 0; f < stereo.size(); f += 2) {
    // Never quite silent: numbers that fade without end would slow the machine down.
    const float in = (stereo[f] + stereo[f + 1]) * 0.5f * kRoomShare + 1e-15f;
    std::array<float, 8> echo;
    float sum = 0;
    for (std::size_t i = 0; i < room_.size(); ++i) {
      Line& line = room_[i];
      line.damped += 0.55f * (line.samples[line.position] - line.damped);  // stone swallows the highest tones first
      echo[i] = line.damped * line.fade;
      sum += echo[i];
    }
    for (std::size_t i = 0; i < room_.size(); ++i) {
      Line& line = room_[i];
      line.samples[line.position] = in + echo[i] - sum * 0.25f;
      line.position = (line.position + 1) % line.samples.size();
    }
    stereo[f] += echo[0] - echo[2] + echo[4] - echo[6];
    stereo[f + 1] += echo[1] - echo[3] + echo[5] - echo[7];
  }
}

}  // namespace runtime
