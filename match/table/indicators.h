// Indicators: the marks on the squares and workers that a worker's step may aim at.
//
// PawnManager::ManageSliders asks for them. They stay until the worker leaves the step or another one is selected, and
// are then taken away together. Squares that can be built on burn until somebody stops the flames.
#pragma once

#include <optional>
#include <vector>

#include "match/model/pawn_manager.h"
#include "match/room.h"
#include "runtime/sequence.h"

class Indicators : public Room {
 public:
  using Room::Room;

  void show(PawnManager&);
  void showLures();         // the Siren and Odysseus may begin from afar
  void showControllable();  // Eris may begin with an opponent's
  void clearAll();
  std::optional<double> markedSince(Square) const;  // a step may aim there; in real time

  // With two devices an answer comes before a tapped worker is chosen. One sees at once where he could go; nothing else
  // changes until then. When he isn't chosen, the marks go.
  void promise(PawnManager&);
  void breakPromise();

 private:
  // What one worker shows now.
  struct Shown {
    runtime::Ref<PawnManager> worker;
    Step step;
    std::vector<Square> targets = {};
    double since = 0;
  };
  std::vector<Shown> shown_;
  bool watching_ = false;

  runtime::Ref<PawnManager> promised_;

  void ring(PawnManager*);
  void add(Shown);  // what is marked next belongs to it
  runtime::Sequence watch();
  bool stands(const Shown&) const;
  void endStale();
  void clear(Step);
  void markControllable();

  void showMoves(PawnManager&);
  void showBuilds(PawnManager&);
  void showSwaps(PawnManager&);
  void showWinds(PawnManager&);
  bool invites() const;
  void aim(Square);
  void hand(Square);
  void lightSquare(Square);
};
