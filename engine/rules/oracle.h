// Looking ahead to the end of a turn: can this player still reach something, whatever the way? Several gods oblige
// their opponents to a thing "if possible", and the match asks whether a player has already lost. The search knows no
// god: it only lists and applies actions.
#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>

#include "engine/rules/action.h"
#include "engine/rules/position.h"

namespace kelvarion {

enum class OracleResult {
  YES,
  IF_HEROIC,  // only with the once-per-game power
  NO,
  NO_DESPITE_HEROIC,  // no, though an action tried at first used that power
};

class KelvarionOracle {
 public:
  KelvarionOracle(const Position& position, int player);
  virtual ~KelvarionOracle() = default;

  virtual OracleResult runOracle();

  // Takes the actions off the list after which the goal can't be reached any more. If it can't be reached at all, the
  // list stays as it is, or, if forced, only resigning remains.
  void pruneActions(ActionList& list, bool forcePrune);

 protected:
  // How far a turn is searched. Most powers have one action that decides.
  enum OracleDepth { NONE, ONE, UP_TO_TWO, UP_TO_THREE, EXACTLY_TWO, ONE_MOVE, END_OF_TURN_PRUNABLE, END_OF_TURN };

  virtual void configureFirstState(Position&) const {}
  virtual bool ephemeralGoal() const { return true; }    // must still hold where the turn ends
  virtual bool nonHeroicNoOkay() const { return true; }  // nobody has to use a once-per-game power for it
  virtual bool goalAchieved(const Position& position) const = 0;
  // Where a power makes the search long and the answer is plain.
  virtual std::optional<OracleResult> answerAtOnce(const Position&, OracleDepth) const { return std::nullopt; }
  virtual OracleDepth getDepth() const;

  OracleResult search(const Position& present, const ActionList& list, int first, int last, OracleDepth depth);

  const Position& initialState_;
  const int player_;
  const Powers own_;

 private:
  OracleDepth remainingDepth() const;
  OracleResult searchAll(const Position& present, OracleDepth depth);
  bool turnGoesOn(const Position& before, const Position& after, const Action& action, OracleDepth depth) const;
  bool usedHeroic(const Position& position) const {
    return !heroicActionUsed_ && (position.playerStateFlags[player_] & F_HERO);
  }

  const bool heroicActionUsed_;                         // before this question
  std::unordered_map<uint64_t, OracleResult> visited_;  // positions of this turn, searched in vain
};

// Must a worker of the player end the turn beside Adonis?
class AdonisOracle : public KelvarionOracle {
 public:
  AdonisOracle(const Position& position, int player);

 protected:
  void configureFirstState(Position& position) const override { position.playerStateFlags[player_] &= ~F_ADONIS; }
  bool nonHeroicNoOkay() const override { return oath_.heroic; }
  bool goalAchieved(const Position& position) const override;
  std::optional<OracleResult> answerAtOnce(const Position& position, OracleDepth depth) const override;

 private:
  const int adonis_;
  const AdonisOath oath_;
};

// Can the player step up in this turn, as Persephone wants it?
class PersephoneOracle : public KelvarionOracle {
 public:
  using KelvarionOracle::KelvarionOracle;

 protected:
  bool ephemeralGoal() const override { return false; }  // once up, always up
  bool goalAchieved(const Position& position) const override { return position.turnNotes & TN_MOVED_UP; }
  OracleDepth getDepth() const override;
};

// Can the player get through this turn without another one winning?
class NotLoseOracle : public KelvarionOracle {
 public:
  using KelvarionOracle::KelvarionOracle;
  OracleResult runOracle() override;

 protected:
  bool goalAchieved(const Position& position) const override {
    return position.winner == 0 || position.winner == player_;
  }
  OracleDepth getDepth() const override { return END_OF_TURN; }
};

}  // namespace kelvarion
