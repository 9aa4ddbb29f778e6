// Clipboard: what was copied, here or in another program.
#pragma once

#include <functional>
#include <string>
#include <utility>

namespace runtime {

class Clipboard {
 public:
  std::string text() const { return fromSystem ? fromSystem() : own_; }
  void setText(std::string text) {
    if (toSystem) toSystem(text);
    own_ = std::move(text);
  }
  // Set by the window. Without one it is in memory.
  std::function<std::string()> fromSystem;
  std::function<void(const std::string&)> toSystem;

 private:
  std::string own_;
};

}  // namespace runtime
