// A search: give it a position, get the action that it would play. What it found on the way stays readable in its root.
#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <stop_token>
#include <string>

#include "engine/api/search/node.h"
#include "engine/api/search/reports.h"
#include "engine/foundation/config_map.h"

class KelvarionGame;

namespace search {

// What a search takes for time. The usual clock also counts while others have the processor.
using Clock = std::function<std::chrono::steady_clock::time_point()>;

class Search {
 public:
  virtual ~Search() = default;

  Clock clock = std::chrono::steady_clock::now;

  // The settings a search knows, with their usual values; init takes what it finds of them in a tree.
  virtual orvu::Map Defaults() const = 0;
  virtual void init(const orvu::Value& params) = 0;

  // The text of the chosen action. The position stays as it is. A stopped search chooses from what it knows so far.
  virtual std::string search(WorkerListener* listener, const KelvarionGame& position, std::stop_token stop = {}) = 0;

  virtual void seed(uint32_t seed) = 0;  // from here on, equal positions and settings give equal searches

  // Of the last search; null before the first.
  virtual node::Node* rawRootNode() const = 0;
  const node::Node* RootNode() const { return rawRootNode(); }
  virtual const Statistics& Stats() const = 0;
  virtual bool IsSearchValid() const = 0;  // the action comes from the search, not from a draw

  virtual std::string ToString() const = 0;  // "Mobileαβ + oqka (depth=4)"
};

}  // namespace search
