// Carries out actions: changes the position, settles what follows from it, and passes the turn on.
#pragma once

#include "engine/rules/action.h"
#include "engine/rules/position.h"

namespace kelvarion {

class Referee {
 public:
  explicit Referee(Position& position) : g_(position) {}

  // The action must be legal; the list is the one that it comes from.
  void applyAction(const ActionList& list, const Action& action) {
    applyOneAction(list, action);
    postActionCleanup();
  }
  void applyOneAction(const ActionList& list, const Action& action);  // without ending the turn
  void forcedStep(int from, int to) { step(from, to, true); }

  // Resolves the phases in which nobody acts: ends turns, hands over to the next player, opens the next turn.
  void postActionCleanup();

 private:
  // --- referee.cpp: the moves and builds that many gods share
  void step(int from, int to, bool isForced);
  void tunnelStep(int from, int to, uint32_t workerBits, bool isForced);
  void composite(const ActionList& list, const Action& action);
  void walk(const ActionList& list, const Action& action, int stepIndex);
  void raise(int cell, uint32_t by, uint32_t keep);
  void build(const Action& action);
  void buildDome(const Action& action);
  void offerToGaea(int dome, States next);
  void placeBuilder(const Action& action);
  void enter(int index, int cell);
  bool gaeaHasReserves() const;
  void swap(const Action& action);
  void swapWithTower(const Action& action);
  void push(const Action& action);
  void removeTile(int cell);
  void removeWorker(int cell);

  // --- referee_gods.cpp: actions that only one god or a few have
  bool godAction(const Action& action);
  void mnemosyneOptions(const Action& action);
  void mnemosyneToken(const Action& action);
  void removeToken(int cell);
  bool selectWorker(int cell);
  void placeToken(const Action& action);
  void takeDomeOff(int cell);
  bool putDomeOn(int cell);  // true: it wins the game for Chronus
  template <class Test>
  void takeTopsOff(Test test);
  bool sisyphusPush(const Action& action);
  void moveCaryatids(const Action& action);
  void moveTalus(const Action& action);
  void setWind(int direction);
  void nemesisSwap(const Action& action);

  // --- referee_arrival.cpp: what entering a square or building causes
  void occupy(int from, uint32_t worker, int to, bool isForced);
  void otherForced(int from, int to, int owner, int index);
  void ownForced(int from, int to, int index);
  void noteStep(int from, int index, int before, int height);
  bool mayStandHere(int player, int cell, int index);
  bool canMoveAgain() const;
  bool arrivalWins(int from, int to, int index, int before, int height, bool movedUp);
  bool meetsEros(int cell, int index) const;
  void removeBehind(int from, int to);
  void winByMoving(int player, int cell);
  void buildUpdateState(int worker, int cell, States next);
  bool completeTower();  // true: it wins the game for Chronus
  bool chronusVictory();
  void gerasModifyPasses(int geras, int by);
  void athenaUnlock(int player);
  void gaeaUpdateState();

  // --- referee_turn.cpp
  void passTurnOn();
  void countTurn();
  void extraTurn();
  void setupTurn();
  void startTurn();
  void markForPower(Powers holder, uint32_t workers);
  void putHighestToSleep();
  void settleAdonis();
  void endOfTurnPower();
  bool holdsFourCorners(int player) const;
  bool surroundsOpponent(int player) const;
  void petrify();
  void lose(int player);
  void calmWind();
  void removeTraces(int player);
  void vacate(int cell);

  Powers own() const { return g_.powers[g_.mover]; }
  uint32_t& word() { return g_.playerStateFlags[g_.mover]; }
  PowerRecord& record() { return g_.extendedPlayerState[g_.mover]; }
  void useHeroicPower() { word() |= F_HERO; }
  void setCounter(int value) { word() = (word() & ~M_COUNT) | static_cast<uint32_t>(value); }

  Position& g_;
};

}  // namespace kelvarion
