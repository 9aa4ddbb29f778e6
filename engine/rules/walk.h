// Several steps of one worker in one action: Artemis, Hermes, Triton and others. The walk spreads from the worker's
// square step by step, and each square where it may end gives one action, by the way that reached it first.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "engine/rules/action.h"
#include "engine/rules/steps.h"

namespace kelvarion {

class Walk {
 public:
  Walk(const Steps& steps, int man);

  // Each walk object answers one of these.
  uint32_t finalSquares();
  uint32_t finalSquaresOneByOne();  // the same on the long road, for tests
  int firstStepUp();                // number of the first step by which a move that goes up can end; 0: none
  // Appends the actions, which lead to the phase `next`. A path (path[0] is the worker's square) fixes the first steps.
  void list(ActionList& actions, States next, std::span<const int> path = {});

 private:
  struct Hop {  // one step, and what carries the worker on after it
    int from, to, carriedTo, slidTo;
    bool win, up, mayEnd, tunnel;
  };

  bool has(uint32_t set, int cell) const { return set >> cell & 1; }
  void limitByPower();
  void limitByHeight();
  uint32_t allowedFrom(int height) const;
  bool mayStart();
  void run();
  void stepFrom(int from);
  uint32_t squaresFrom(int from, const Neighbours& around) const;
  void visit(int from, int to);
  uint32_t openWhirlpools() const;
  int whirlpoolFrom(int cell) const;
  int slide(int from, int to, int start) const;
  bool winsAt(int cell) const;
  bool noteArrival(Hop& hop);  // false: nothing new, leave it out
  void addAction(const Hop& hop);
  int64_t changeOfPower() const;

  bool isPlain() const;  // walk_squares.cpp
  uint32_t usableDirections() const;
  uint32_t flood();
  uint32_t floodSliding();

  const Steps& steps_;
  const Position& g_;
  const int player_, man_;
  const Powers own_;
  const uint32_t word_;  // of the worker's square: it tells who walks
  uint32_t flags_;       // of the player
  const bool endsByAphrodite_;
  const Position::Heights atLeast_;

  // Squares where nothing stands in the way; that a step may enter; from which the walk may go on; onto which a step
  // may lead if it is to go on.
  uint32_t free_, enter_, goOn_, land_;
  uint32_t whirlpools_;  // the two between which a worker is carried, or none
  bool mayClimb_;
  uint32_t lower_, noWin_;  // squares where a step may lead down; where arriving doesn't win

  int stepNumber_ = 0;
  bool mustGoUp_ = false, checkUp_ = false;
  int firstStepUp_ = 0;

  uint32_t frontier_, nextFrontier_ = 0;  // squares from which this step and the next one start
  uint32_t upFrontier_ = 0, nextUp_ = 0;  // those reached by a way that went up
  uint32_t expanded_ = 0, reached_ = 0, upReached_ = 0, finals_ = 0, wins_ = 0;

  ActionList* actions_ = nullptr;
  States next_{};
  std::span<const int> path_;
  std::array<int16_t, BOARD_SIZE> arrivedBy_{}, arrivesBy_{};  // step in the list that led here: before, and now
  std::array<int16_t, BOARD_SIZE> listedAt_{};                 // index of the action that ends here
};

}  // namespace kelvarion
