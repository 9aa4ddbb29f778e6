// The computer players: they find forced results, keep their time, and can be stopped.
#include <gtest/gtest.h>

#include <chrono>
#include <map>
#include <random>
#include <thread>

#include "engine/api/java_api_impl.h"
#include "engine/api/search/alpha_beta.h"

namespace api {
namespace {

using Moves = std::vector<std::string>;
using Clock = std::chrono::steady_clock;

const Moves WIN_IN_ONE = {"b2",      "a5",      "d2",      "e5",      "b2->b1",  "Tile-c2", "d2->d1",
                          "Tile-c1", "b1->b2",  "Tile-c1", "d1->d2",  "Tile-c3", "b2->c2",  "Tile-c3",
                          "d2->d3",  "Tile-d2", "c2->c1",  "Tile-d2", "d3->e3",  "Tile-d2"};

}  // namespace
}  // namespace api
