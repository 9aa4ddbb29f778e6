// std::async on a thread of its own. Where the system has no thread left, the work is done here and now: it takes a
// moment, but nothing is lost.
#pragma once

#include <future>
#include <memory>
#include <system_error>
#include <utility>

namespace runtime {

template <class Work>
auto inBackground(Work work) {
  const auto shared = std::make_shared<Work>(std::move(work));  // it may be wanted once more
  const auto call = [shared] { return (*shared)(); };
  try {
    return std::async(std::launch::async, call);
  } catch (const std::system_error&) {
    auto done = std::async(std::launch::deferred, call);
    done.wait();
    return done;
  }
}

}  // namespace runtime
