// Jobs: a function on a worker thread whose result comes back to the main thread.
//
//   job_ = app().jobs().start<std::string>(*this, [engine = std::move(clone)](std::stop_token stop) mutable { … },
//                                          [this](Outcome<std::string> result) { … });
//
// The result is delivered in step 1 of a frame; it is dropped when its owner is gone or the job was stopped. The
// function touches nothing of the scene.
#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <stop_token>
#include <string>
#include <type_traits>

#include "runtime/ref.h"

namespace runtime {

class App;
class Component;

template <class T>
struct Outcome {
  std::optional<T> value;  // empty: the function threw
  std::string error;
};

// Refers to a started job. Stopping asks the function to end and drops its result; letting go of the handle doesn't.
class Job {
 public:
  bool running() const;
  void stop();

 private:
  friend class Jobs;
  struct State;
  std::shared_ptr<State> state_;
};

class Jobs {
 public:
  Jobs();
  ~Jobs();  // stops all and waits for their threads

  template <class T>
  Job start(Component& owner, std::function<T(std::stop_token)> work, std::function<void(Outcome<T>)> done) {
    auto outcome = std::make_shared<Outcome<T>>();
    return startPlain(
        owner,
        [outcome, work = std::move(work)](std::stop_token stop) {
          try {
            outcome->value = work(stop);
          } catch (const std::exception& e) {
            outcome->error = e.what();
          }
        },
        [outcome, done = std::move(done)] { done(std::move(*outcome)); });
  }
  void deliver();  // step 1 of a frame

 private:
  Job startPlain(Component& owner, std::function<void(std::stop_token)> work, std::function<void()> done);
  struct Pool;
  std::unique_ptr<Pool> pool_;
};

}  // namespace runtime
