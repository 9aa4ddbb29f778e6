// Actions as objects, to show and compare those of any board game. The rules and the match have records of their own
// (engine/rules/action.h, match/model/actions.h): nothing in the game uses these yet.
#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/foundation/topology.h"

namespace orvu {

// How an action is to be shown, which is coarser than its kind: Remove and Capture share REMOVE,
// Translate and ReplacementCapture share TRANSLATE.
enum class ActionDisplayType { ADD, REMOVE, MODIFY, TRANSLATE, EXCHANGE, SWAP_SIDES, OPTION, COMPOSITE, PASS };

// Extras for the display; an action has neither unless its class overrides displayStyle.
struct ActionDisplayStyle {
  bool isDashed = false, isColoured = false;
};

// One legal action of a position. Cells are those of the board; -1 is none.
class ActionInstance {
 public:
  // Hints in which order to try actions: lowest first.
  static constexpr int PRIORITY_FORCING = -100;
  // Negative values come before the ordinary ones, since the lowest is tried first: -100, -1, 1,
  // 10, 100.
  static constexpr int PRIORITY_DESTABILISING = -1;
  static constexpr int PRIORITY_HIGH = 1;
  static constexpr int PRIORITY_NORMAL = 10;
  static constexpr int PRIORITY_LOW = 100;

  // Compared like any other hash, so two actions without one count as equal in this respect.
  static constexpr int64_t NO_HASH = -1;
  // Far below the sums of single differences, which reach -3 for actions with cells. Test for this
  // value itself: a negative result alone doesn't mean another kind.
  static constexpr int NOT_COMPARABLE = std::numeric_limits<int>::min();

  explicit ActionInstance(int64_t hash) : hash_(hash) {}
  // Virtual, so that an action can be deleted through a pointer to this base.
  virtual ~ActionInstance() = default;

  virtual int idx() const = 0;  // tells the kinds apart; this game's own begin at 1000
  // These defaults suit kinds without cells, such as Option and Pass; keyCells then comes out
  // empty.
  virtual int fromCell() const { return -1; }
  virtual int toCell() const { return -1; }
  virtual std::string notation(const Topology& board) const = 0;
  int64_t hash() const { return hash_; }  // of the position after it, or NO_HASH

  virtual int priority() const { return PRIORITY_NORMAL; }
  virtual bool isPass() const { return false; }
  virtual bool isSwapSides() const { return false; }
  virtual bool isKeyCode(int) const { return false; }

  // By default the from and to cells that exist. An override also changes what isKeyCell answers.
  virtual std::vector<int> keyCells() const;  // those that a player touches to choose it
  bool isKeyCell(int cell) const;
  virtual ActionDisplayType displayType() const = 0;
  virtual ActionDisplayStyle displayStyle() const { return {}; }

  // 0 for the same action, -1 for each difference in hash or cells, NOT_COMPARABLE for another kind.
  virtual int similar(const ActionInstance* other) const = 0;

 protected:
  // The share of the hash in similar: 0 or -1, to which the caller adds its own differences.
  int hashDifference(const ActionInstance& other) const { return hash_ == other.hash_ ? 0 : -1; }

 private:
  int64_t hash_;
};

// What the general kinds with one or two cells have in common.
template <class Kind>
class CellAction : public ActionInstance {
 public:
  // Kind is the derived class itself, which must supply the constants IDX and DISPLAY. Either cell
  // may be -1, as in Add and Remove.
  CellAction(int64_t hash, int from, int to) : ActionInstance(hash), from_(from), to_(to) {}

  int idx() const override { return Kind::IDX; }
  int fromCell() const override { return from_; }
  int toCell() const override { return to_; }
  ActionDisplayType displayType() const override { return Kind::DISPLAY; }

  // Each comparison that fails takes 1 off. A move from 3 to 7 against one from 3 to 8 with
  // another hash gives -1 - 0 - 1 = -2.
  int similar(const ActionInstance* other) const override {
    const auto* same = dynamic_cast<const Kind*>(other);
    return same ? hashDifference(*same) - (same->from_ != from_) - (same->to_ != to_) : NOT_COMPARABLE;
  }

 private:
  int from_, to_;
};

// Puts something on a cell. There is no origin, so the cell is kept as the to cell and from is -1.
class Add : public CellAction<Add> {
 public:
  static constexpr int IDX = 1;
  static constexpr ActionDisplayType DISPLAY = ActionDisplayType::ADD;

  Add(int64_t hash, int cell) : CellAction(hash, -1, cell) {}
  int cell() const { return toCell(); }
  std::string notation(const Topology& board) const override { return board.cellToDescription(cell()); }
};

// The reverse of Add: the cell is kept as the from cell and to is -1.
class Remove : public CellAction<Remove> {
 public:
  static constexpr int IDX = 10;
  static constexpr ActionDisplayType DISPLAY = ActionDisplayType::REMOVE;

  Remove(int64_t hash, int cell) : CellAction(hash, cell, -1) {}
  int cell() const { return fromCell(); }
  std::string notation(const Topology& board) const override { return board.cellToDescription(cell()); }
};

// Has the same cells and display as Remove, but is a kind of its own: the two are NOT_COMPARABLE
// even on the same cell. It also comes earlier in the order, with priority 1 against 10, and its
// text has an "x" in front.
class Capture : public CellAction<Capture> {
 public:
  static constexpr int IDX = 2;
  static constexpr ActionDisplayType DISPLAY = ActionDisplayType::REMOVE;

  Capture(int64_t hash, int cell) : CellAction(hash, cell, -1) {}
  int cell() const { return fromCell(); }
  int priority() const override { return PRIORITY_HIGH; }
  std::string notation(const Topology& board) const override { return "x" + board.cellToDescription(cell()); }
};

// A move between two cells, taken in the order hash, from, to by the inherited constructor.
class Translate : public CellAction<Translate> {
 public:
  static constexpr int IDX = 13;
  static constexpr ActionDisplayType DISPLAY = ActionDisplayType::TRANSLATE;

  using CellAction::CellAction;
  std::string notation(const Topology& board) const override {
    return board.cellToDescription(fromCell()) + "-" + board.cellToDescription(toCell());
  }
};

// A capture by moving onto the cell. It is displayed like a Translate; the "x" between the cells
// and the higher priority set it apart.
class ReplacementCapture : public CellAction<ReplacementCapture> {
 public:
  static constexpr int IDX = 11;
  static constexpr ActionDisplayType DISPLAY = ActionDisplayType::TRANSLATE;

  using CellAction::CellAction;
  int priority() const override { return PRIORITY_HIGH; }
  std::string notation(const Topology& board) const override {
    return board.cellToDescription(fromCell()) + "x" + board.cellToDescription(toCell());
  }
};

// Its text has the same form as that of Translate, so only idx or the display type tells them
// apart. The order of the cells counts in similar: 3 with 7 isn't the same as 7 with 3.
class Exchange : public CellAction<Exchange> {
 public:
  static constexpr int IDX = 5;
  static constexpr ActionDisplayType DISPLAY = ActionDisplayType::EXCHANGE;

  using CellAction::CellAction;
  std::string notation(const Topology& board) const override {
    return board.cellToDescription(fromCell()) + "-" + board.cellToDescription(toCell());
  }
};

// A choice without a cell.
class Option : public ActionInstance {
 public:
  static constexpr int IDX = 8;

  // The choice identifies the option when actions are compared; the notation is only shown and
  // plays no part in similar.
  Option(int64_t hash, int choice, std::string notation)
      : ActionInstance(hash), choice_(choice), notation_(std::move(notation)) {}
  int idx() const override { return IDX; }
  int choice() const { return choice_; }
  // Made from the number alone, whatever the notation says: choice 3 gives "option3".
  std::string context() const { return "option" + std::to_string(choice_); }
  std::string notation(const Topology&) const override { return notation_; }
  ActionDisplayType displayType() const override { return ActionDisplayType::OPTION; }
  int similar(const ActionInstance* other) const override;

 private:
  int choice_;
  std::string notation_;
};

// The base of both special passes, which take over its text, priority, display and comparison.
// PRIORITY_LOW puts it behind ordinary actions.
class Pass : public ActionInstance {
 public:
  static constexpr int IDX = 9;

  using ActionInstance::ActionInstance;
  int idx() const override { return IDX; }
  int priority() const override { return PRIORITY_LOW; }
  bool isPass() const override { return true; }
  std::string notation(const Topology&) const override { return "Pass"; }
  ActionDisplayType displayType() const override { return ActionDisplayType::PASS; }
  int similar(const ActionInstance* other) const override;
};

class ForcedPass : public Pass {
 public:
  // Hides the constant of Pass, but a call through the base only sees it because idx is overridden
  // as well.
  static constexpr int IDX = 6;

  using Pass::Pass;
  int idx() const override { return IDX; }
};

// Differs from the other passes in idx alone; similar doesn't look at that.
class VoluntaryPass : public Pass {
 public:
  static constexpr int IDX = 14;

  using Pass::Pass;
  int idx() const override { return IDX; }
};

// Carries no cells, so two of them can differ only in their hash.
class SwapSides : public ActionInstance {
 public:
  static constexpr int IDX = 12;

  using ActionInstance::ActionInstance;
  int idx() const override { return IDX; }
  int priority() const override { return PRIORITY_HIGH; }
  bool isSwapSides() const override { return true; }
  std::string notation(const Topology&) const override { return "Swap"; }
  ActionDisplayType displayType() const override { return ActionDisplayType::SWAP_SIDES; }
  int similar(const ActionInstance* other) const override;
};

// Several actions as one. Its cells needn't be those of its parts.
class CompositeAction : public ActionInstance {
 public:
  static constexpr int IDX = 4;
  using Actions = std::vector<std::shared_ptr<const ActionInstance>>;

  // Without a notation: those of the parts, joined. Without key cells: from and to.
  CompositeAction(int64_t hash, Actions actions, std::optional<std::vector<int>> keyCells, int from, int to,
                  std::optional<std::string> notation, std::string joinCharacter);
  // The kind of the whole. Priority and the pass and swap flags aren't taken from the parts: a
  // composite that contains a pass still answers false to isPass.
  int idx() const override { return IDX; }
  // A reference to the composite's own list, valid only as long as the composite lives.
  const Actions& actions() const { return actions_; }
  // Given to the constructor and not worked out from the parts, so whoever builds a composite must
  // keep them consistent.
  int fromCell() const override { return from_; }
  int toCell() const override { return to_; }
  std::string notation(const Topology& board) const override;
  std::vector<int> keyCells() const override;
  ActionDisplayType displayType() const override { return ActionDisplayType::COMPOSITE; }
  int similar(const ActionInstance* other) const override;

 private:
  // Must not hold null pointers, since notation and similar call each part directly. The parts are
  // shared and const, so one can belong to several composites.
  Actions actions_;
  // An empty list isn't the same as none: it means no key cells, while none falls back to from and
  // to.
  std::optional<std::vector<int>> keyCells_;
  int from_, to_;
  std::optional<std::string> notation_;
  std::string joiner_;
};

}  // namespace orvu
