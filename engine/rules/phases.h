// What a player is to do next. A turn walks through phases: every action leads to one, and those that say "(bug!)" to
// the player are passed through at once (referee_turn.cpp).
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace kelvarion {

enum class States : uint8_t {
#define PHASE(name, kind, prompt, next) name,
#include "engine/rules/phase_table.inc"
#undef PHASE
};

struct KelvarionState {
  std::string_view StateName;
  int kind;
  std::string_view prompt;  // begins with a blank
  States next;

  enum Kind { NONE = 0, ADDS = 1, MOVES = 2, BUILDS = 4 };
  constexpr bool isAdd() const { return kind & ADDS; }
  constexpr bool isMove() const { return kind & MOVES; }
  constexpr bool isBuild() const { return kind & BUILDS; }
};

inline constexpr auto PHASES = [] {
  using enum KelvarionState::Kind;
  return std::array{
#define PHASE(name, kind, prompt, next) KelvarionState{#name, kind, prompt, States::next},
#include "engine/rules/phase_table.inc"
#undef PHASE
  };
}();

constexpr const KelvarionState& phase(States state) { return PHASES[static_cast<int>(state)]; }
constexpr States advanceState(States state) { return phase(state).next; }

}  // namespace kelvarion
