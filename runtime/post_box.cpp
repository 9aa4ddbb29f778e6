#include "runtime/post_box.h"

#include <algorithm>
#include <exception>

namespace runtime {

void PostBox::later(std::function<void()> call) {
  const std::lock_guard lock(guard_);
  waiting_.push_back(std::move(call));
}

void PostBox::later(const Ref<Component>& owner, std::function<void()> call) {
  later([owner, call = std::move(call)] {
    if (owner) call();
  });
}

void PostBox::deliver() {
  std::vector<std::function<void()>> calls;
  {
    const std::lock_guard lock(guard_);
    calls.swap(waiting_);
  }
  for (const auto& call : calls) try {
      call();
    } catch (const std::exception& fault) {
      app_.log(std::string("What has arrived couldn't be taken: ") + fault.what());
    }
}

bool PostBox::covers(std::string_view pattern, std::string_view shelf) {
  while (!pattern.empty()) {
    const std::size_t end = std::min(pattern.find('/'), pattern.size());
    const std::string_view part = pattern.substr(0, end);
    if (part == "#") return true;
    const std::size_t own = std::min(shelf.find('/'), shelf.size());
    if (part != "+" && part != shelf.substr(0, own)) return false;
    if (end == pattern.size() || own == shelf.size()) return end == pattern.size() && own == shelf.size();
    pattern.remove_prefix(end + 1);
    shelf.remove_prefix(own + 1);
  }
  return shelf.empty();
}

bool PostBox::isAccount(std::string_view name) {
  const auto fits = [](char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '_';
  };
  return !name.empty() && name.size() <= 30 && std::ranges::all_of(name, fits);
}

bool PostBox::mayKeep(std::string_view shelf) const {
  return shelf == "rooms/" + account() || covers("scores/+/" + account(), shelf) ||
         (shelf.starts_with("save/" + account() + "/") && shelf.find_first_of("+#") == shelf.npos);
}

bool PostBox::mayRead(std::string_view shelves) const {
  return shelves.starts_with("rooms/") || shelves.starts_with("scores/") ||
         shelves.starts_with("save/" + account() + "/");
}

}  // namespace runtime
