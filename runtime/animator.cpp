#include "runtime/animator.h"

#include <algorithm>

#include "runtime/app.h"

namespace runtime {

namespace {
float valueAt(const std::vector<Clip::Key>& keys, double time) {
  const auto next = std::ranges::upper_bound(keys, time, {}, &Clip::Key::time);
  if (next == keys.begin()) return next->value;
  const Clip::Key& before = *std::prev(next);
  if (next == keys.end()) return before.value;
  return mix(before.value, next->value, float((time - before.time) / (next->time - before.time)));
}
}  // namespace

void Animator::play(std::string_view clip) {
  if (!clips.contains(clip)) return app().log(object().name() + ": no clip is called \"" + std::string(clip) + "\"");
  state = clip;
  time_ = 0;
  called_ = 0;
  finished_ = false;
  ++plays_;
  show(clips.find(state)->second);
}

void Animator::show(const Clip& clip) {
  for (const Clip::Track& track : clip.tracks)
    if (!track.keys.empty()) track.set(object(), valueAt(track.keys, time_));
}

void Animator::frameStep() {
  if (finished_) return;
  time_ += app().clock.frame * speed;
  const unsigned plays = plays_;
  for (;;) {
    const auto found = clips.find(state);
    if (found == clips.end()) return void(finished_ = true);
    const Clip& clip = found->second;
    // A method may play another clip, or this one again: then the rest of this one is over.
    while (called_ < clip.calls.size() && Clock::reached(time_, clip.calls[called_].time)) {
      const auto method = clip.calls[called_++].method;
      method(object());
      if (plays != plays_ || destroyed()) return;
    }
    if (!Clock::reached(time_, clip.duration)) return show(clip);
    if (!clip.loops) {
      time_ = clip.duration;
      finished_ = true;
      return show(clip);
    }
    called_ = 0;
    time_ -= clip.duration;
    if (clip.duration <= 0) return show(clip);  // one round a frame
  }
}

}  // namespace runtime
