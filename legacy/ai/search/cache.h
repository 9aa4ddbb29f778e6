// Remembers values by a random key. It grows up to a limit; from then on new values take the place of old ones.
#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace legacy {

template <class Value>
class Cache {
 public:
  explicit Cache(std::size_t limit) : limit_(limit) {}  // a power of two

  const Value* find(std::uint64_t key) const {
    if (slots_.empty()) return nullptr;
    const Slot& slot = slots_[key & (slots_.size() - 1)];
    return slot.used && slot.key == key ? &slot.value : nullptr;
  }

  void put(std::uint64_t key, const Value& value) {
    if (used_ * 2 >= slots_.size() && slots_.size() < limit_) grow();
    Slot& slot = slots_[key & (slots_.size() - 1)];
    used_ += !slot.used;
    slot = {key, value, true};
  }

  void clear() {
    slots_ = {};
    used_ = 0;
  }

 private:
  struct Slot {
    std::uint64_t key = 0;
    Value value{};
    bool used = false;
  };

  void grow() {
    const std::vector<Slot> old = std::exchange(slots_, std::vector<Slot>(slots_.empty() ? 1024 : slots_.size() * 2));
    used_ = 0;
    for (const Slot& slot : old) {
      if (!slot.used) continue;
      slots_[slot.key & (slots_.size() - 1)] = slot;  // two that had places of their own keep them
      ++used_;
    }
  }

  std::size_t limit_;
  std::size_t used_ = 0;
  std::vector<Slot> slots_;
};

}  // namespace legacy
