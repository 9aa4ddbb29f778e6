// The legal actions of a position, as small records in a fixed array: made, compared and applied by the million. The
// text of one is written only when somebody asks.
#pragma once

#include <array>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/rules/constants.h"
#include "engine/rules/phases.h"

namespace kelvarion {

enum class ActionType : uint8_t {
  STEP,
  BUILD,
  BUILD_DOME,
  PLACE_BUILDER,
  GERAS_PASS,
  PASS,
  MNEMOSYNE_OPTIONS,
  MNEMOSYNE_TOKEN,
  SELECT_WORKER,
  COMPOSITE,  // a step, swap or push with what follows from it, or a walk of several steps
  PLACE_TOKEN,
  SWAP,
  CHELONE_OPTIONS,
  PUSH,
  SISYPHUS_PUSH,
  DOUBLE_BUILD,
  REMOVE_TILE,
  REMOVE_WORKER,
  MOVE_CARYATIDS,
  MOVE_TALUS,
  MOVE_WIND,
  NEMESIS_SWAP,
  PANDORA_OPEN,
  SPECIAL_TURN,
  TUNNEL_STEP,  // passes through a square that is taken
  RESIGN,
  DIRECTION_OPTIONS,
};

struct Action {
  int64_t hash = 0;  // of the position after it

  ActionType type{};
  ActionType base{};   // of a composite: its first part (STEP, SWAP or PUSH)
  States nextState{};  // after a placement at the start of the game it is settled by who has placed already

  // Squares, -1 for none. Everything with one square has it in `to`.
  int8_t from = -1;
  int8_t to = -1;
  int8_t third = -1;      // who builds; where a pushed worker or dome goes; who follows a step into `from`
  int8_t carriedTo = -1;  // after the step: through a whirlpool to here
  int8_t slidTo = -1;     // and then, before the Harpies, to here

  int8_t value = 0;     // the chosen direction, style or number
  bool named = false;   // a token's style is part of its text
  bool forced = false;  // somebody else moves this worker
  char joiner = ',';    // in the text, before a worker that follows

  int16_t walk = -1;        // several steps: the last of them in the list
  uint32_t workerBits = 0;  // tunnelling: which worker it is that moves

  std::string_view typeName() const;  // "Step", "KelvarionCompositeAction"
};
static_assert(sizeof(Action) == 32);

// One step of a walk, and what carried the worker on before the next one.
struct WalkStep {
  int16_t previous;                    // step of the same list, -1 for the first
  int8_t from, to, carriedTo, slidTo;  // the last two: where the worker is then, carried or not
  bool tunnel;
};

// The actions of one position in their binding order. Large and left unset on purpose: creating one costs nothing.
class ActionList {
 public:
  static constexpr int MAX_ACTIONS = 192;
  static constexpr int MAX_WALK_STEPS = 512;

  ActionList() {}  // NOLINT(modernize-use-equals-default): `= default` would clear the arrays
  ActionList(const ActionList&) = delete;
  ActionList& operator=(const ActionList&) = delete;

  int size() const { return size_; }
  bool empty() const { return size_ == 0; }
  Action* begin() { return actions_; }
  Action* end() { return actions_ + size_; }
  const Action* begin() const { return actions_; }
  const Action* end() const { return actions_ + size_; }
  const Action& operator[](int i) const { return actions_[i]; }
  Action& operator[](int i) { return actions_[i]; }
  const Action& at(int i) const;  // throws std::out_of_range

  Action& add(const Action& action) {
    reserve(1);
    return actions_[size_++] = action;
  }
  // For quick lists: makes sure that `count` more actions fit, then adds some of them without a branch.
  void reserve(int count) {
    if (size_ + count > MAX_ACTIONS) throw std::length_error("More legal actions than a position can hold");
  }
  void addIf(bool legal, const Action& action) {
    actions_[size_] = action;
    size_ += legal;
  }
  void resize(int size) { size_ = size; }  // only down
  void clear() { size_ = walkSteps_ = 0; }

  int addWalkStep(const WalkStep& step);
  const WalkStep& walkStep(int i) const { return steps_[i]; }

  std::string notation(const Action& action) const;  // "c3->d4"

 private:
  int size_ = 0, walkSteps_ = 0;
  union {
    Action actions_[MAX_ACTIONS];
  };
  union {
    WalkStep steps_[MAX_WALK_STEPS];
  };
};

}  // namespace kelvarion
