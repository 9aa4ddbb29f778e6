#include "runtime/sound_bank.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>
#include <stdexcept>

#include "runtime/words.h"

namespace runtime {

std::string parameterKey(std::string_view name) {
  std::string key(name);
  for (char& c : key) {
    if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
  }
  return key;
}

float SoundEvent::Layer::volume(const SoundParameters& parameters) const {
  const auto reached = [&](const Follows& follows) {
    const auto found = parameters.find(follows.parameter);
    const float value = found == parameters.end() ? 0 : found->second;
    return std::clamp((value - follows.from) / (follows.to - follows.from), 0.f, 1.f);
  };
  float volume = grows.empty() ? 1 : 0;
  for (const Follows& follows : grows) volume = std::max(volume, reached(follows));
  for (const Follows& follows : yields) volume *= 1 - reached(follows);
  return volume;
}

double SoundEvent::length() const {
  double length = 0;
  for (const Layer& layer : layers) {
    for (const Note& note : layer.notes) length = std::max(length, note.time + note.tone.length);
  }
  return length;
}

namespace {

// Takes the next word off the front; empty at the end.
std::string_view takeWord(std::string_view& text) {
  text = trimmed(text);
  const std::string_view word = text.substr(0, text.find_first_of(" \t"));
  text.remove_prefix(word.size());
  return word;
}

std::optional<float> numberOf(std::string_view word) {
  float value = 0;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  if (error != std::errc() || end != word.data() + word.size() || !std::isfinite(value)) return {};
  return value;
}

// "A4" is 440 Hz; "C#3" and "Bb2" work too, and so does a frequency.
std::optional<float> pitchOf(std::string_view word) {
  constexpr std::string_view kLetters = "C D EF G A B";
  const auto letter = word.empty() ? word.npos : kLetters.find(word[0]);
  if (letter == word.npos || word[0] == ' ') {
    const auto frequency = numberOf(word);
    return frequency && *frequency >= 20 && *frequency <= 12000 ? frequency : std::nullopt;
  }
  int semitone = int(letter);
  word.remove_prefix(1);
  if (word.starts_with('#') || word.starts_with('b')) {
    semitone += word[0] == '#' ? 1 : -1;
    word.remove_prefix(1);
  }
  if (word.size() != 1 || word[0] < '0' || word[0] > '8') return {};
  return 440 * std::exp2(float(semitone - 9 + 12 * (word[0] - '4')) / 12);
}

class Reader {
 public:
  SoundBank read(std::string_view text) {
    while (!text.empty()) {
      const auto end = std::min(text.find('\n'), text.size());
      ++lineNumber_;
      readLine(trimmed(text.substr(0, end)));
      text.remove_prefix(std::min(end + 1, text.size()));
    }
    checkLayer();
    return std::move(bank_);
  }

 private:
  [[noreturn]] void fail(std::string_view what, std::string_view word = {}) const {
    std::string message = "line " + std::to_string(lineNumber_) + ": ";
    message.append(what);
    if (!word.empty()) message.append(" \"").append(word).append("\"");
    throw std::runtime_error(message);
  }

  void readLine(std::string_view line) {
    if (line.empty() || line[0] == '#') return;
    const std::string_view word = line.substr(0, line.find_first_of(" \t:"));
    const std::string_view rest = line.substr(word.size());
    if (word == "sound" || word == "loop") return beginEvent(trimmed(rest), word == "loop");
    if (!event_) fail("a layer without a sound");
    if (word == "with") return addLayersOf(trimmed(rest));

    if (const auto timbre = timbreOf(word)) {
      beginLayer(*timbre);
      line = rest;
    } else if (event_->layers.empty()) {
      fail("unknown timbre", word);
    }
    if (line.starts_with('|')) return readNotes(line);
    const auto colon = line.find(':');
    readSettings(line.substr(0, colon));
    if (colon != line.npos) readNotes(line.substr(colon + 1));
  }

  void beginEvent(std::string_view name, bool loops) {
    checkLayer();
    event_ = std::make_shared<SoundEvent>();
    event_->loops = loops;
    if (name.empty() || !bank_.events.emplace(name, event_).second) fail("no name, or a second", name);
  }

  void addLayersOf(std::string_view name) {
    const auto found = bank_.events.find(name);
    if (found == bank_.events.end() || found->second == event_) fail("nothing above is called", name);
    event_->layers.insert(event_->layers.end(), found->second->layers.begin(), found->second->layers.end());
  }

  void checkLayer() const {
    if (event_ && (event_->layers.empty() || event_->layers.back().notes.empty())) fail("no notes above this line");
  }

  void beginLayer(Timbre timbre) {
    if (!event_->layers.empty()) checkLayer();
    event_->layers.emplace_back();
    tone_ = {.timbre = timbre};
    step_ = 0.25f;
    level_ = 0.5f;
    time_ = 0;
  }

  float takeNumber(std::string_view& words, float lowest, float highest) const {
    const std::string_view word = takeWord(words);
    const auto value = numberOf(word);
    if (!value || *value < lowest || *value > highest) fail("no number that fits here:", word);
    return *value;
  }
  SoundEvent::Follows takeFollows(std::string_view& words) const {
    SoundEvent::Follows follows{parameterKey(takeWord(words))};
    follows.from = takeNumber(words, -100, 100);
    follows.to = takeNumber(words, follows.from + 0.001f, 101);
    return follows;
  }

  void readSettings(std::string_view words) {
    SoundEvent::Layer& layer = event_->layers.back();
    for (std::string_view word = takeWord(words); !word.empty(); word = takeWord(words)) {
      if (word == "for")
        tone_.length = takeNumber(words, 0.02f, 60);
      else if (word == "step")
        step_ = takeNumber(words, 0.005f, 60);
      else if (word == "level")
        level_ = takeNumber(words, 0, 4);
      else if (word == "at")
        time_ = takeNumber(words, 0, 60);
      else if (word == "pan")
        layer.pan = takeNumber(words, -1, 1);
      else if (word == "slide")
        tone_.slide = takeNumber(words, -48, 48);
      else if (word == "rise")
        tone_.rise = takeNumber(words, 0, 60);
      else if (word == "fade")
        layer.fade = takeNumber(words, 0.01f, 60);
      else if (word == "grows")
        layer.grows.push_back(takeFollows(words));
      else if (word == "yields")
        layer.yields.push_back(takeFollows(words));
      else if (word == "once")
        layer.once = parameterKey(takeWord(words));
      else
        fail("unknown word", word);
    }
  }

  void readNotes(std::string_view words) {
    SoundEvent::Layer& layer = event_->layers.back();
    for (std::string_view word = takeWord(words); !word.empty(); word = takeWord(words)) {
      if (word == "|") continue;
      while (word != ".") {
        const auto plus = word.find('+');
        const auto pitch = pitchOf(word.substr(0, plus));
        if (!pitch) fail("no note:", word);
        tone_.pitch = *pitch;
        layer.notes.push_back({time_, tone_, level_, nullptr});
        if (plus == word.npos) break;
        word.remove_prefix(plus + 1);
      }
      time_ += step_;
    }
    layer.period = time_;
  }

  SoundBank bank_;
  std::shared_ptr<SoundEvent> event_;
  Tone tone_;  // of the layer that is being read
  float step_ = 0, level_ = 0;
  double time_ = 0;
  int lineNumber_ = 0;
};

}  // namespace

SoundBank readBank(std::string_view text) { return Reader().read(text); }

void renderSamples(SoundBank& bank) {
  std::map<Tone, std::shared_ptr<const SoundEvent::Samples>> rendered;  // many notes share a tone
  const auto render = [](const Tone& tone) {
    const auto sound = samplesOf(tone);
    auto samples = std::make_shared<SoundEvent::Samples>();
    samples->reserve(sound.size());
    for (const float sample : sound)
      samples->push_back(std::int16_t(std::clamp(sample / SoundEvent::kSampleUnit, -32767.f, 32767.f)));
    return samples;
  };
  const auto take = [&](const Tone& tone) {
    auto& samples = rendered[tone];
    if (!samples) samples = render(tone);
    return samples;
  };
  for (const auto& [name, event] : bank.events) {
    for (SoundEvent::Layer& layer : event->layers) {
      for (SoundEvent::Note& note : layer.notes) {
        note.samples = take(note.tone);
        const Timbre timbre = note.tone.timbre;
        if (event->loops || (timbre != Timbre::kWood && timbre != Timbre::kStone && timbre != Timbre::kSkin)) continue;
        for (const float pitch : {0.965f, 1.03f, 0.985f}) {
          Tone other = note.tone;
          other.pitch *= pitch;
          note.others.push_back(take(other));
        }
      }
    }
  }
}

}  // namespace runtime
