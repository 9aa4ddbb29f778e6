// Sequences: timed work written as one function that waits.
//
//   Sequence hop(Object& pawn) {
//     tween::localY(pawn, 1, 0.2);
//     co_await seconds(0.2);
//     ...
//   }
//   owner.start(hop(pawn));      // runs up to the first wait inside this call
//
// A sequence ends with its owner, when the owner is switched off, or when its owner's sequences are stopped. It cleans
// up through destructors. Parameters are taken by value (objects as Ref or reference to something that outlives the
// sequence): a reference to a temporary dangles after the first wait.
//
// GCC 12 destroys twice what braces make inside a co_await expression: closures that captured by value something with a
// destructor, plain structs with such members, and what `?:` makes. So everything awaited here is trivially
// destructible, and `until` refuses a condition that isn't: capture by reference, or pointers and plain values. And a
// closure for an inner sequence is given to it in a line before:
//
//   Sequence fading = fade(panel, [name] { ... });      // not: co_await fade(panel, [name] { ... });
//   co_await std::move(fading);
#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

namespace runtime {

class Sequence {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Sequence() = default;
  explicit Sequence(Handle handle) : handle_(handle) {}
  Sequence(Sequence&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
  Sequence& operator=(Sequence&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  inline ~Sequence();
  Handle release() { return std::exchange(handle_, nullptr); }

  // `co_await otherSequence(...)` runs it as a part of this one: it starts at once, and this one goes on in the same
  // step in which the other ends. An exception of the other arrives here.
  struct Inner {
    Handle inner;
    bool await_ready() const { return !inner; }
    void await_suspend(Handle outer) const;
    inline void await_resume() const;
  };
  Inner operator co_await() && { return {release()}; }

 private:
  Handle handle_;
};

struct SequenceRun;  // the scheduler's record of a started sequence

struct Sequence::promise_type {
  SequenceRun* run = nullptr;  // set by the start, passed on to inner sequences
  Handle outer;                // waits for this one
  std::exception_ptr error;

  Sequence get_return_object() { return Sequence(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }
};

inline Sequence::~Sequence() {
  if (handle_) handle_.destroy();
}
inline void Sequence::Inner::await_resume() const {
  if (!inner) return;
  std::exception_ptr error = std::exchange(inner.promise().error, nullptr);
  inner.destroy();
  if (error) std::rethrow_exception(error);
}

// What a sequence waits for. The scheduler (sequence.cpp) reads these.
struct Wait {
  enum Kind { kNextFrame, kSeconds, kRealSeconds, kUntil, kEndOfFrame } kind = kNextFrame;
  double duration = 0;
  bool (*test)(void*) = nullptr;
  void* condition = nullptr;

  bool await_ready() const { return kind == kUntil && test(condition); }
  void await_suspend(Sequence::Handle) const;
  void await_resume() const {}
};

inline Wait nextFrame() { return {}; }
inline Wait seconds(double t) { return {Wait::kSeconds, t}; }          // game time; 0 costs one frame
inline Wait realSeconds(double t) { return {Wait::kRealSeconds, t}; }  // goes on while the game is paused
inline Wait endOfFrame() { return {Wait::kEndOfFrame}; }

template <class Condition>
struct Until {
  static_assert(std::is_trivially_destructible_v<Condition>, "capture by reference, pointer or plain value");
  Condition condition;
  bool await_ready() { return condition(); }
  void await_suspend(Sequence::Handle handle) {
    Wait{Wait::kUntil, 0, [](void* c) { return bool((*static_cast<Condition*>(c))()); }, &condition}.await_suspend(
        handle);
  }
  void await_resume() const {}
};
// Tested at once, then once a frame; true at once costs nothing.
template <class Condition>
Until<Condition> until(Condition condition) {
  return {condition};
}

class App;
class Living;
class Object;

// The scheduler: all started sequences of an app, and what each waits for.
class Sequences {
 public:
  explicit Sequences(App&);
  ~Sequences();

  // The owner is an object or one of its components; `owned` is its list of sequences.
  void start(const Living& owner, Object&, SequenceRun*& owned, Sequence);
  void stop(SequenceRun*& owned);

  void step();        // resumes those that are due, in the order in which they began to wait
  void endOfFrame();  // and those that wait for the end of the frame
  std::size_t count() const { return count_; }

 private:
  friend struct Wait;
  struct Waiting {
    SequenceRun* run;
    Wait wait;
    double due;
    std::uint64_t since;  // the frame in which it began to wait
  };
  void resumeDue(std::vector<Waiting>&, std::size_t end);
  bool due(const Waiting&);
  void resume(SequenceRun&);
  void free(SequenceRun&);
  void freeCoroutines(SequenceRun&);

  App& app_;
  std::vector<Waiting> waiting_, waitingForEnd_;
  std::vector<std::unique_ptr<SequenceRun>> runs_;
  std::vector<SequenceRun*> unused_;
  std::size_t count_ = 0;
};

}  // namespace runtime
