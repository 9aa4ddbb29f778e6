// TurnChange: from one player's turn to the next.
#pragma once

#include <string>

#include "match/catalogue/gods.h"
#include "match/model/actions.h"
#include "match/room.h"
#include "runtime/sequence.h"

class PawnManager;

class TurnChange : public Room {
 public:
  using Room::Room;

  enum Wish {
    kEnds,     // of a human: the hourglass runs, and he may take the turn back; a later call replaces who is next
    kChanges,  // at once
    kBegins    // anew, after an undo
  };
  // What the turn does; `next` plays then, -1 goes in order of the seats. But for a human's kEnds, and always at the
  // start of play, the whole change runs inside the call, up to the next player's first prompt: what the caller does
  // afterwards acts on the new turn.
  void ChangePlayer(Wish, int next = -1);
  // The hourglass has run out. With two devices the one whose player acted says so to both.
  void ChangePlayerDone();
  void handOver();                        // the placement's, the Siren's and every other turn
  runtime::Sequence handOverWhenStill();  // once nothing moves

  // Clears what lasts a turn, offers what may be done at its start.
  void PrepareNewTurn();

  // An arrow stands over each worker who may be chosen: at the start of a turn, or to build in place of the chosen one.
  void inviteWorkers();
  bool mayBeChosen(const PawnManager&) const;
  static bool mayBeginWithoutStep(God);            // but with a build, or by carrying somebody
  bool canFinishAfter(const Action& first) const;  // such a one

  bool hasNothingToTry() const;  // who can only resign

  void drawOverlay();  // shows the popup that waits, once nothing moves

 private:
  void changeNow(int next, bool again);
  void closeTurn(bool again);
  int nextPlayer() const;
  void openTurn();
  void passWhatIsLeft();
  void setUpDone();

  void settleCirce();
  bool leadsOn(const PawnManager&) const;
  bool hasAction(const PawnManager&) const;
  void buildWhereNobodyMoves();
  void markWorkers();
  void markStuck(PawnManager&);

  void clearTurn();
  void takePower();
  void offerPowers();
  void showHiddenSquares();
};
