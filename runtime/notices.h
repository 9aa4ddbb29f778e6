// Notices: short messages on the player's desktop, each at its time, for as long as the game runs.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "runtime/object.h"

namespace runtime {

class Notices : public Component {
 public:
  // From now on; the answer is for `cancel`, and never 0.
  int schedule(double seconds, std::string title, std::string text);
  void cancel(int notice);
  void cancelAll() { waiting_.clear(); }

  // On the desktop, unless a test sets it.
  std::function<void(const std::string& title, const std::string& text)> show;

  void awaken() override;
  void frameStep() override;

 private:
  void showOnDesktop(const std::string& title, const std::string& text);
  struct Notice {
    int number;
    std::int64_t due;  // by the calendar: a sleeping computer doesn't hold it back
    std::string title, text;
  };
  std::vector<Notice> waiting_;
  std::vector<int> processes_;  // that tell the desktop and have not ended yet
  int last_ = 0;
};

}  // namespace runtime
