// The sounds that ship with the game: all there, equally loud, and nothing that hurts.
//
// To listen to them: SOUNDS_TO=/some/folder catalogue_tests --gtest_filter=Sounds.*    writes each as a .wav file.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <numbers>
#include <set>
#include <sstream>
#include <utility>

#include "runtime/mixer.h"

using namespace runtime;

namespace {

const SoundBank& shipped() {
  static const SoundBank all = [] {
    SoundBank banks;
    for (const char* name : {"Music", "Master Bank", "SFX"}) {
      std::ostringstream text;
      text << std::ifstream(std::string(PROJECT_FOLDER "/assets/sounds/") + name + ".bank").rdbuf();
      SoundBank bank = readBank(text.str());
      banks.events.merge(bank.events);
      EXPECT_TRUE(bank.events.empty()) << "in two banks: " << bank.events.begin()->first;
    }
    renderSamples(banks);
    return banks;
  }();
  return all;
}

void keep(std::string name, const std::vector<float>& stereo) {
  const char* folder = std::getenv("SOUNDS_TO");
  if (!folder) return;
  std::ranges::replace(name, '/', '_');
  std::ofstream out(std::string(folder) + "/" + name.substr(name.find(':') + 2) + ".wav", std::ios::binary);
  const auto number = [&](std::uint32_t value, int bytes) { out.write(reinterpret_cast<char*>(&value), bytes); };
  const auto size = std::uint32_t(stereo.size() * 2);
  out << "RIFF", number(36 + size, 4), out << "WAVEfmt ", number(16, 4), number(1, 2), number(2, 2);
  number(kSampleRate, 4), number(kSampleRate * 4, 4), number(4, 2), number(16, 2), out << "data", number(size, 4);
  for (const float sample : stereo) number(std::uint32_t(std::int32_t(sample * 32767)), 2);
}

double decibels(double ratio) { return 20 * std::log10(std::max(ratio, 1e-6)); }

// In LUFS, of the loudest 0.4 s, behind a phone's loudspeaker: it gives nothing below 450 Hz.
double loudnessOnAPhone(const std::vector<float>& stereo) {
  struct Filter {
    double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double operator()(double x) {
      const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
      x2 = std::exchange(x1, x), y2 = std::exchange(y1, y);
      return y;
    }
  };
  constexpr std::size_t kWindow = kSampleRate * 2 / 5;
  std::vector<double> energy(stereo.size() / 2);
  for (const std::size_t side : {0, 1}) {
    const double k = std::tan(std::numbers::pi * 450 / kSampleRate), q = std::numbers::sqrt2, a = 1 + k * q + k * k;
    Filter phone{1 / a, -2 / a, 1 / a, 2 * (k * k - 1) / a, (1 - k * q + k * k) / a};
    // The ear hears high tones better: a shelf of 4 dB from 1700 Hz on.
    const double s = std::tan(std::numbers::pi * 1681.97 / kSampleRate), high = 1.58486, band = 1.25872,
                 width = 0.70718;
    const double all = 1 + s / width + s * s;
    Filter ear{(high + band * s / width + s * s) / all, 2 * (s * s - high) / all,
               (high - band * s / width + s * s) / all, 2 * (s * s - 1) / all, (1 - s / width + s * s) / all};
    for (std::size_t i = 0; i < energy.size(); ++i) {
      const double heard = ear(phone(stereo[2 * i + side]));
      energy[i] += heard * heard;
    }
  }
  double window = 0, loudest = 1e-12;
  for (std::size_t i = 0; i < energy.size(); ++i) {
    window += energy[i] - (i >= kWindow ? energy[i - kWindow] : 0);
    loudest = std::max(loudest, window / double(kWindow));
  }
  return -0.691 + 10 * std::log10(loudest);
}

struct Measured {
  double peak, loudness;  // decibels; loudness of the loudest 0.2 s, without the lowest tones that nobody hears
  double hiss;            // how far all above 6000 Hz is below the whole
  double end;
};
Measured measure(const std::vector<float>& stereo) {
  constexpr std::size_t kWindow = kSampleRate / 5;
  double low = 0, smooth = 0, total = 1e-12, high = 1e-12, window = 0, loudest = 0, peak = 0;
  std::vector<double> energies;
  for (std::size_t i = 0; i < stereo.size(); i += 2) {
    const double sample = (stereo[i] + stereo[i + 1]) / 2;
    peak = std::max({peak, std::abs(double(stereo[i])), std::abs(double(stereo[i + 1]))});
    low += 0.02 * (sample - low);        // about 150 Hz
    smooth += 0.57 * (sample - smooth);  // about 6000 Hz
    const double heard = sample - low;
    total += sample * sample;
    high += (sample - smooth) * (sample - smooth);
    energies.push_back(heard * heard);
    window += energies.back();
    if (energies.size() > kWindow) window -= energies[energies.size() - 1 - kWindow];
    loudest = std::max(loudest, window / double(kWindow));
  }
  return {decibels(peak), decibels(std::sqrt(loudest)), decibels(std::sqrt(high / total)),
          decibels(std::abs(double(stereo.back())))};
}

// Their names stand in the sources as they are. One that ends with a slash is the beginning of several.
std::set<std::string> wantedSounds() {
  std::set<std::string> wanted;
  for (const char* room : {"app", "match", "presentation", "scenes"})
    for (const auto& file : std::filesystem::recursive_directory_iterator(std::string(PROJECT_FOLDER "/") + room)) {
      if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
      std::ostringstream source;
      source << std::ifstream(file.path()).rdbuf();
      const std::string code = source.str();
      for (std::size_t at = 0; (at = code.find("\"event:/SFX/", at)) != code.npos;) {
        const std::size_t end = code.find('"', ++at);
        if (code[end - 1] != '/') wanted.insert(code.substr(at, end - at));
        at = end;
      }
    }
  return wanted;
}

TEST(Sounds, EveryOneThatTheGameAsksForIsThere) {
  const std::set<std::string> wanted = wantedSounds();
  EXPECT_GT(wanted.size(), 70u);
  for (const std::string& sound : wanted) EXPECT_TRUE(shipped().events.contains(sound)) << sound;
  for (const auto& [sound, event] : shipped().events)
    EXPECT_TRUE(wanted.contains(sound) || !sound.starts_with("event:/SFX/")) << "nobody asks for " << sound;
  for (const char* music : {"Board", "Menu", "Online", "Odyssey", "HelperMenu"}) {
    const auto found = shipped().events.find(std::string("event:/Music/") + music);
    ASSERT_NE(found, shipped().events.end()) << music;
    EXPECT_TRUE(found->second->loops);
  }
}

TEST(Sounds, AreEquallyLoudAndPleasant) {
  for (const auto& [name, event] : shipped().events) {
    if (event->loops) continue;
    Mixer mixer;
    mixer.start(1, event, 1, {});
    std::vector<float> stereo(std::size_t((event->length() + 1.5) * kSampleRate) * 2);
    mixer.mix(stereo);
    keep(name, stereo);
    const Measured m = measure(stereo);
    EXPECT_LT(m.peak, 0) << name;
    EXPECT_GT(m.loudness, -26) << name;
    EXPECT_GT(loudnessOnAPhone(stereo), -28) << name;
    EXPECT_LT(m.loudness, -12) << name;
    EXPECT_LT(m.hiss, -12) << name;
    EXPECT_LT(m.end, -70) << name << " is cut off";
    EXPECT_LE(event->length(), 3.2) << name;
  }
}

// From calm over tense to decided: whoever listens can tell them apart by the notes, hardly by the volume, and hears
// the way back, too.
TEST(Sounds, TheThemeTellsHowTheMatchStands) {
  const std::shared_ptr<SoundEvent>& theme = shipped().events.at("event:/Music/Board");
  struct Heard {
    double notes = 0;  // in a second
    double loudness = 0;
  };
  const auto listen = [&](float forward, float backward) {
    const SoundParameters match = {{"musicforward", forward}, {"musicbackward", backward}};
    Heard heard;
    for (const SoundEvent::Layer& layer : theme->layers)
      if (layer.once.empty()) heard.notes += layer.volume(match) * double(layer.notes.size()) / layer.period;
    Mixer mixer;
    mixer.start(1, theme, 1, match);
    std::vector<float> stereo(std::size_t(kSampleRate) * 2 * 45);
    mixer.mix(stereo);
    double energy = 0, low = 0;
    for (const float sample : stereo) {
      low += 0.01 * (sample - low);
      energy += (sample - low) * (sample - low);
    }
    heard.loudness = decibels(std::sqrt(energy / double(stereo.size())));
    return heard;
  };
  const Heard calm = listen(0, 0), tense = listen(0.4f, 0), decided = listen(1, 0);
  EXPECT_GT(tense.notes, calm.notes * 1.5);
  EXPECT_GT(decided.notes, tense.notes * 1.5);
  for (const Heard& heard : {tense, decided}) EXPECT_NEAR(heard.loudness, calm.loudness + 1, 2);
  EXPECT_NEAR(listen(0, 0.8f).notes, tense.notes, 0.01);
  EXPECT_NEAR(listen(0, 0.5f).notes, calm.notes, 0.01);
  if (std::getenv("SOUNDS_TO")) {
    for (const Heard& heard : {calm, tense, decided})
      std::printf("%.1f notes in a second, %.1f dB\n", heard.notes, heard.loudness);
  }
}

TEST(Sounds, MusicStaysBelowTheEffectsWhateverHappens) {
  for (const auto& [name, event] : shipped().events) {
    if (!name.starts_with("event:/Music/")) continue;
    Mixer mixer;
    mixer.start(1, event, 1, {});
    std::vector<float> stereo(std::size_t(kSampleRate) * 2 * 90);
    const std::span<float> all(stereo);
    const auto part = [&](int from, int to) {
      mixer.mix(all.subspan(all.size() / 90 * from, all.size() / 90 * (to - from)));
    };
    part(0, 40);
    for (const char* parameter : {"musicforward", "godselect", "challengemenu"}) mixer.setParameter(1, parameter, 1);
    part(40, 70);
    for (const char* parameter : {"victory", "vs"}) mixer.setParameter(1, parameter, 1);
    part(70, 90);
    keep(name, stereo);
    const Measured m = measure(stereo);
    EXPECT_LT(m.peak, 0) << name;
    EXPECT_GT(m.loudness, -26) << name;
    EXPECT_LT(m.loudness, -11) << name;
    EXPECT_LT(m.hiss, -12) << name;
  }
}

}  // namespace
