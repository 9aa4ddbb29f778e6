// Jobs: a function on a worker thread whose result comes back to the main thread.
//
//   job_ = app().jobs().start<std::string>(*this, [engine = std::move(clone)](std::stop_token stop) mutable { … },
//                                          [this](Outcome<std::string> result) { … });
//
// The result is delivered in step 1 of a frame; it is dropped when its owner is gone or the job was stopped. The
// function touches nothing of the scene.
#pragma once

#include <chrono>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <stop_token>
#include <string>
#include <vector>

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

// What the calling thread has computed until now. It stands while others have the processor.
std::chrono::microseconds timeComputed();

class Jobs {
 public:
  explicit Jobs(App&);
  ~Jobs();  // stops all and waits for their threads

  // work: T(std::stop_token); done: void(Outcome<T>). Both may hold what can't be copied.
  template <class T, class Work, class Done>
  Job start(Component& owner, Work work, Done done) {
    auto outcome = std::make_shared<Outcome<T>>();
    return startPlain(
        owner,
        [outcome, work = std::make_shared<Work>(std::move(work))](std::stop_token stop) mutable {
          try {
            outcome->value = (*work)(stop);
          } catch (const std::exception& e) {
            outcome->error = e.what();
          } catch (...) {
            outcome->error = "unknown error";
          }
          work.reset();  // what the function held goes on its own thread
        },
        [outcome, done = std::make_shared<Done>(std::move(done))] { (*done)(std::move(*outcome)); });
  }
  void deliver();  // step 1 of a frame
  bool busy() const { return !jobs_.empty(); }

 private:
  Job startPlain(Component& owner, std::function<void(std::stop_token)> work, std::function<void()> done);
  App& app_;
  std::vector<std::shared_ptr<Job::State>> jobs_;  // in order of their start
};

}  // namespace runtime
