// TurnChange: from one player's turn to the next.
#pragma once

#include <string>

#include "match/room.h"
#include "runtime/sequence.h"

class PawnManager;

class TurnChange : public Room {
 public:
  using Room::Room;

  // Ends the turn. For a human it only notes who is next and starts the hourglass, during which the turn can be undone;
  // a later call replaces who is next. For a computer, with `changeit`, and at the start of play the whole change runs
  // inside the call, up to the next player's first prompt: what the caller does afterwards acts on the new turn.
  //   forceplayer: who is next; -1 in order of the seats
  //   applywhostartsfirst: the first turn of the match goes where the placement said
  //   isreset: the same turn begins again, after an undo
  //   resetAI: the computer forgets what it thought of
  void ChangePlayer(int forceplayer, bool changeit, bool applywhostartsfirst, bool isreset, bool resetAI);
  // The hourglass has run out. With two devices the one whose player acted says so to both.
  void ChangePlayerDone();
  void handOver();                        // the placement's, the Siren's and every other turn
  runtime::Sequence handOverWhenStill();  // once nothing moves

  // Clears what lasts a turn, offers what may be done at its start.
  void PrepareNewTurn();
  std::string NextAction() const;  // what the engine asks the mover to do: "Build a block"

  void drawOverlay();  // shows the popup that waits, once nothing moves

 private:
  struct Change {
    int forceplayer;
    bool applywhostartsfirst, isreset, resetAI;
  };
  void changeNow(const Change&);
  void closeTurn(const Change&);
  int nextPlayer(const Change&) const;
  void openTurn(const Change&);
  void passWhatIsLeft();
  void setUpDone();

  void settleCirce();
  bool hasAction(const PawnManager&) const;
  void markWorkers();
  void markStuck(PawnManager&);
  void showLures();

  void clearTurn();
  void takePower();
  void offerPowers();
  void showHiddenSquares();
};
