#include "runtime/jobs.h"

#include <time.h>

#include <atomic>
#include <cstdint>
#include <system_error>
#include <thread>

#include "runtime/world.h"

namespace runtime {

struct Job::State {
  Ref<Component> owner;
  std::function<void()> done;
  std::atomic<bool> finished = false;  // by the thread; everything else belongs to the main thread
  bool wanted = true;
  std::jthread thread;
};

bool Job::running() const { return state_ && state_->wanted && state_->owner; }

void Job::stop() {
  if (!state_) return;
  state_->wanted = false;
  state_->thread.request_stop();
}

std::chrono::microseconds timeComputed() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return std::chrono::microseconds(std::int64_t{now.tv_sec} * 1'000'000 + now.tv_nsec / 1000);
}

Jobs::Jobs(App& app) : app_(app) {}

Jobs::~Jobs() {
  for (const auto& job : jobs_) job->thread.request_stop();
  for (const auto& job : jobs_)
    if (job->thread.joinable()) job->thread.join();
}

Job Jobs::startPlain(Component& owner, std::function<void(std::stop_token)> work, std::function<void()> done) {
  Job job;
  job.state_ = std::make_shared<Job::State>();
  job.state_->owner = owner;
  job.state_->done = std::move(done);
  const auto held = std::make_shared<std::function<void(std::stop_token)>>(std::move(work));
  const auto run = [held, finished = &job.state_->finished](const std::stop_token& stop) {
    (*held)(stop);
    *held = nullptr;
    finished->store(true, std::memory_order_release);
  };
  try {
    job.state_->thread = std::jthread(run);
  } catch (const std::system_error&) {  // the system has no thread left: it takes a moment, but it is done
    run({});
  }
  jobs_.push_back(job.state_);
  return job;
}

void Jobs::deliver() {
  for (std::size_t i = 0; i < jobs_.size(); ++i) {
    const std::shared_ptr<Job::State> job = jobs_[i];
    if (!job->owner) job->thread.request_stop();
    if (!job->finished.load(std::memory_order_acquire)) continue;
    if (job->thread.joinable()) job->thread.join();
    jobs_[i] = nullptr;
    const bool deliver = std::exchange(job->wanted, false) && job->owner;
    if (deliver) app_.world_->guard(job->owner->object(), job->done);
    job->done = nullptr;
  }
  std::erase(jobs_, nullptr);
}

}  // namespace runtime
