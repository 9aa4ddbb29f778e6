// The memory of one search: entries found by a 64-bit key.
//
// A new entry goes into its home slot and pushes out what is there. So a key that isn't at home isn't in the table, and
// a lookup costs the same however full the table is. Entries lie together in the order of their making, and a table may
// begin small and grow as it fills: a short search in a large table would spend its time on getting memory.
#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <vector>

namespace search::hash {

// How an action fared wherever it was tried. Its key is the change that it makes to a position's hash.
struct ABMoveHashEntry {
  uint64_t hash = 0;
  int32_t histValue = 0;       // caused a cut-off
  int32_t butterflyValue = 0;  // was tried in vain before another action caused one
};

// What is known of a position.
struct ABPosHashEntry {
  uint64_t hash = 0;
  int32_t heuristicValue = 0;  // static score for the root's player; 0 = not known
  int16_t bestMove = -1;       // last raised the position's value
  int16_t lastKiller = -1;     // last caused a cut-off
  int32_t lastDepth = -1;      // iteration to which the bounds belong
  int32_t lb = std::numeric_limits<int32_t>::min();
  int32_t ub = std::numeric_limits<int32_t>::max();
  int32_t lastV = 0;

  // Notes the value found in a window, and returns it.
  int32_t setHistory(int depth, int32_t v, int32_t min, int32_t /*max*/) {
    if (depth != lastDepth) {
      lastDepth = depth;
      lb = std::numeric_limits<int32_t>::min();
      ub = std::numeric_limits<int32_t>::max();
    }
    if (min < v) {
      lb = std::max(lb, v);
    } else {
      ub = std::min(ub, v);
    }
    return lastV = v;
  }
};

template <class Entry>
class HashTable {
 public:
  // 2^size slots, 2^24 at most; at first only 2^firstSize.
  explicit HashTable(int size, int firstSize = MAX_SIZE) : size_(std::min(size & 31, MAX_SIZE)) {
    setSlots(std::min(size_, firstSize));
  }

  // The entry stays in its place until clear(), but another key may take it over.
  Entry& getOrCreate(uint64_t hash) {
    uint32_t slot = 0;
    Entry* entry = find(hash, slot);
    return entry ? *entry : newEntry(hash, slot);
  }

  Entry* getNoCreate(uint64_t hash) {  // null when the key isn't there
    uint32_t slot = 0;
    return find(hash, slot);
  }

  void clear() {
    std::fill(filled_.begin(), filled_.end(), 0);
    used_ = 0;
    misses_ = requests_ = records_ = 0;
  }

  std::string report() const {
    return "HashTable misses: " + std::to_string(misses_) + ", requests: " + std::to_string(requests_) +
           ", records: " + std::to_string(records_);
  }

 private:
  static constexpr int MAX_SIZE = 24;
  static constexpr uint32_t CHUNK = 4096;

  void setSlots(int size) {
    current_ = size;
    last_ = (uint32_t{1} << size) - 1;
    filled_.assign(last_ / 64 + 1, 0);
    slots_.resize(size_t{last_} + 1);
  }

  bool isFilled(uint32_t slot) const { return filled_[slot / 64] >> (slot % 64) & 1; }
  Entry& entry(uint32_t number) { return chunks_[number / CHUNK][number % CHUNK]; }

  // The entry with this key; without one, the slot where it belongs.
  Entry* find(uint64_t hash, uint32_t& slot) {
    ++requests_;
    slot = static_cast<uint32_t>(hash) & last_;
    if (!isFilled(slot) || last_ == 0) return nullptr;
    Entry& known = entry(slots_[slot]);
    if (known.hash == hash) return &known;

    // A full table takes the entry before its home, where no lookup will find it: it has stopped learning.
    const uint32_t others = filledFrom(slot);
    misses_ += others;
    if (others == last_) slot = (slot - 1) & last_;
    return nullptr;
  }

  // How many slots in a row are filled, from this one on and round to the one before it, which doesn't count.
  uint32_t filledFrom(uint32_t slot) const {
    const uint32_t width = std::min<uint32_t>(64, last_ + 1);  // of one word of bits
    uint32_t count = 0;
    while (count < last_) {
      const uint32_t at = (slot + count) & last_, bit = at % 64;
      const uint32_t run = std::min<uint32_t>(std::countr_one(filled_[at / 64] >> bit), width - bit);
      count += run;
      if (bit + run < width) break;
    }
    return std::min(count, last_);
  }

  Entry& newEntry(uint64_t hash, uint32_t slot) {
    ++records_;
    if (!isFilled(slot)) {
      fill(slot, used_++);
      if ((used_ - 1) / CHUNK == chunks_.size()) chunks_.push_back(std::make_unique<Entry[]>(CHUNK));
    }
    Entry& made = entry(slots_[slot]);
    made = Entry{};
    made.hash = hash;
    if (used_ > last_ / 4 && current_ < size_) grow();
    return made;
  }

  void fill(uint32_t slot, uint32_t number) {
    filled_[slot / 64] |= uint64_t{1} << (slot % 64);
    slots_[slot] = number;
  }

  void grow() {  // keys with homes of their own keep them
    setSlots(std::min(size_, current_ + 2));
    for (uint32_t i = 0; i < used_; ++i) fill(static_cast<uint32_t>(entry(i).hash) & last_, i);
  }

  int size_, current_ = 0;
  uint32_t last_;                 // the highest slot; also the mask of a key's home
  std::vector<uint64_t> filled_;  // a bit a slot
  std::vector<uint32_t> slots_;   // the number of the slot's entry
  std::vector<std::unique_ptr<Entry[]>> chunks_;
  uint32_t used_ = 0;
  int64_t misses_ = 0, requests_ = 0, records_ = 0;
};

}  // namespace search::hash
