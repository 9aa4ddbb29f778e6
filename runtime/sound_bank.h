// Sound banks: text files that describe sounds as notes.
//
//   sound event:/SFX/Generic/Next          # played once
//     string for 0.8 level 0.5 step 0.06: A4 D5
//   loop event:/Music/Board                # goes round until it is stopped
//     string for 2.4 step 0.3: D4 . A4 . | F4 . E4+B4 .
//     skin for 0.5 step 0.3 grows MusicForward 0.1 0.4: D2 . . .
//
// A layer is a timbre (see synth.h), what holds for all of its notes, and after the colon one word a step: a note,
// notes joined by "+", a frequency in Hz, or "." for a rest. "|" is for the reader. All of it may go on over several
// lines, the notes on lines that begin with "|". In a loop each layer goes round by itself, so that layers of different
// length always meet anew.
//
//   for S       length of a note in seconds     step S      time from one step to the next
//   level L     loudness, 1 is loud             at S        a rest before the first step
//   pan P       −1 left to 1 right              slide N     semitones that a note moves
//   rise S      time until a note is loudest    fade S      how slowly the layer follows its parameters (loops only)
//   grows NAME A B     silent while the parameter is below A, full from B on; of several the fullest counts
//   yields NAME A B    full below A, silent from B on
//   once NAME          played one time, from the moment the parameter is set to 1
//
// "with NAME" adds the layers of a sound or loop that stands further up.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/synth.h"

namespace runtime {

// Parameters of a playing sound. Names count in any spelling of upper and lower case: keys are lower case.
using SoundParameters = std::map<std::string, float, std::less<>>;
std::string parameterKey(std::string_view name);

struct SoundEvent {
  using Samples = std::vector<std::int16_t>;  // half the memory, and nobody hears it
  static constexpr float kSampleUnit = 2.f / 32767;
  struct Note {
    double time = 0;  // since the layer began
    Tone tone;
    float level = 1;
    std::shared_ptr<const Samples> samples;                   // none until renderSamples
    std::vector<std::shared_ptr<const Samples>> others = {};  // the same stroke again, never quite alike
  };
  struct Follows {
    std::string parameter;
    float from = 0, to = 1;
  };
  struct Layer {
    std::vector<Note> notes;  // by time
    double period = 0;        // of the loop
    float pan = 0, fade = 1;
    std::vector<Follows> grows, yields;
    std::string once;

    float volume(const SoundParameters&) const;
  };
  std::vector<Layer> layers;
  bool loops = false;

  double length() const;  // until the last note has died away; a loop has none
};

struct SoundBank {
  std::map<std::string, std::shared_ptr<SoundEvent>, std::less<>> events;
};

SoundBank readBank(std::string_view text);  // throws std::runtime_error with the number of the faulty line
void renderSamples(SoundBank&);             // takes a while: not on the main thread

}  // namespace runtime
