#include "runtime/sequence.h"

#include "runtime/world.h"

namespace runtime {

// It is in one place at a time: running, or in one of the scheduler's lists of waiting sequences. Stopped while it
// waits, it loses its coroutine at once, and the list drops the record when it comes by; stopped while it runs, it
// loses both when it next waits.
struct SequenceRun {
  Sequences* scheduler;
  Object* object;
  Sequence::Handle at;  // the innermost coroutine
  bool running, stopped;
  bool goesOn;          // an inner one was awaited and starts now
  SequenceRun** owned;  // the owner's list, and the neighbours in it
  SequenceRun *next, *previous;
};

void Sequence::Inner::await_suspend(Handle outer) const {
  inner.promise().run = outer.promise().run;
  inner.promise().outer = outer;
  outer.promise().run->at = inner;
  outer.promise().run->goesOn = true;
}

void Wait::await_suspend(Sequence::Handle handle) const {
  SequenceRun& run = *handle.promise().run;
  if (run.stopped) return;
  Sequences& scheduler = *run.scheduler;
  const Clock& clock = scheduler.app_.clock;
  const double due = kind == kSeconds ? clock.time + duration : kind == kRealSeconds ? clock.realTime + duration : 0;
  (kind == kEndOfFrame ? scheduler.waitingForEnd_ : scheduler.waiting_).push_back({&run, *this, due, clock.frameCount});
}

Sequences::Sequences(App& app) : app_(app) {}
Sequences::~Sequences() {
  for (const auto& run : runs_)
    if (run->at) freeCoroutines(*run);
}

void Sequences::start(const Living& owner, Object& object, SequenceRun*& owned, Sequence sequence) {
  if (owner.destroyed() || !object.active()) {
    const char* why = owner.destroyed() ? "its owner is destroyed" : "the object is switched off";
    return app_.log(object.name() + ": a sequence was not started, as " + why);
  }
  if (unused_.empty()) unused_.push_back(runs_.emplace_back(std::make_unique<SequenceRun>()).get());
  SequenceRun& run = *unused_.back();
  unused_.pop_back();
  run = {this, &object, sequence.release(), false, false, false, &owned, owned, nullptr};
  if (!run.at) return unused_.push_back(&run);
  if (owned) owned->previous = &run;
  owned = &run;
  ++count_;
  run.at.promise().run = &run;
  resume(run);
}

void Sequences::stop(SequenceRun*& owned) {
  SequenceRun* first = std::exchange(owned, nullptr);
  for (SequenceRun* run = first; run; run = run->next) {
    run->stopped = true;
    run->owned = nullptr;
  }
  // What is cleaned up now may start and stop others of this owner; they are in a new list.
  for (SequenceRun* run = first; run; run = run->next)
    if (!run->running) freeCoroutines(*run);
}

// From the inside out, as inner ones may refer to what the outer ones hold.
void Sequences::freeCoroutines(SequenceRun& run) {
  const Running running(app_);
  for (Sequence::Handle now = std::exchange(run.at, {}); now;) {
    const Sequence::Handle outer = now.promise().outer;
    now.destroy();
    now = outer;
  }
}

void Sequences::free(SequenceRun& run) {
  if (run.at) freeCoroutines(run);
  if (run.owned) {
    (run.previous ? run.previous->next : *run.owned) = run.next;
    if (run.next) run.next->previous = run.previous;
  }
  --count_;
  unused_.push_back(&run);
}

// Runs up to the next wait. Inner sequences are run from here too, one after the other, so that any number of them fits
// on the stack.
void Sequences::resume(SequenceRun& run) {
  const Running running(app_);
  run.running = true;
  for (;;) {
    run.goesOn = false;
    run.at.resume();
    if (run.stopped) break;
    if (run.at.done()) {
      if (!run.at.promise().outer) break;
      run.at = run.at.promise().outer;
    } else if (!run.goesOn) {
      break;
    }
  }
  run.running = false;
  const bool ended = run.at.done();
  if (ended && run.at.promise().error)
    app_.world_->guard(*run.object, [&] { std::rethrow_exception(run.at.promise().error); });
  if (ended || run.stopped) free(run);
}

bool Sequences::due(const Waiting& waiting) {
  const Clock& clock = app_.clock;
  SequenceRun& run = *waiting.run;
  bool holds = false, failed = true;
  switch (waiting.wait.kind) {
    case Wait::kSeconds:
      return Clock::reached(clock.time, waiting.due);
    case Wait::kRealSeconds:
      return Clock::reached(clock.realTime, waiting.due);
    case Wait::kUntil:
      run.running = true;  // the condition lies in the coroutine, and may stop it
      app_.world_->guard(*run.object, [&] {
        holds = waiting.wait.test(waiting.wait.condition);
        failed = false;
      });
      run.running = false;
      if (failed) run.stopped = true;
      return holds;
    default:
      return true;
  }
}

void Sequences::resumeDue(std::vector<Waiting>& list, std::size_t end) {
  bool some = false;
  for (std::size_t i = 0; i < end; ++i) {
    const Waiting waiting = list[i];
    SequenceRun& run = *waiting.run;
    const bool goes = !run.stopped && due(waiting);
    if (!goes && !run.stopped) continue;
    list[i].run = nullptr;
    some = true;
    if (run.stopped)
      free(run);
    else
      resume(run);
  }
  if (some) std::erase_if(list, [](const Waiting& w) { return !w.run; });
}

void Sequences::step() {
  std::size_t end = waiting_.size();
  while (end > 0 && waiting_[end - 1].since == app_.clock.frameCount) --end;  // they began to wait in this frame
  resumeDue(waiting_, end);
}
void Sequences::endOfFrame() { resumeDue(waitingForEnd_, waitingForEnd_.size()); }

}  // namespace runtime
