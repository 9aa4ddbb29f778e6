// ActionSequences: everything that changes the board over time.
//
// Each gives a sequence that the caller starts: `gm.start(gm.sequences().move(0, 1, {1, 0}))`. Its first step runs in
// that call, so its busy flag is up when the call returns, and whoever asks finds everybody on his new square. At its
// end it tells the turn flow.
//
// The engine knows the action already. Only a person's swap, lure and choice of Adonis are told to it by the sequence.
// A worker is given by player and index; a target by its offset from the worker, or as a square where the name says so.
#pragma once

#include <vector>

#include "match/model/square.h"
#include "match/room.h"
#include "runtime/sequence.h"

class ActionSequences : public Room {
 public:
  using Room::Room;
  using Sequence = runtime::Sequence;

  bool CoroutineRunning(bool withoutchangeplayer) const;  // is anything on the board in motion?

  Sequence move(int playerid, int pawnid, Square offset);
  Sequence build(int playerid, int pawnid, Square offset);

  // Workers come and go. `destroygrid`: in the placement, where a square takes one worker. `ismedusa`: the object stays
  // for the god's own animation.
  Sequence AddPawn(int playerid, int pawnid, Square square, bool destroygrid, int additionalpawnindex = -1,
                   bool GaeaPlacedPawn = false, bool JasonPlacedPawn = false);
  Sequence RemovePawn(int playerid, int pawnid, bool playanimation, bool ismedusa);
  Sequence placenewpawn(int playerid, Square square, bool JasonPlaceNewPawn);

  // Blocks go: by Ares; by Medea, one each time, the last with `changeplayer`.
  Sequence destroy(int playerid, int pawnid, Square direction);
  Sequence removeblock(int playerid, int pawnid, Square offset, bool changeplayer);

  // Workers of the opponent. The first two remove them: Theseus one, Medusa all that she can.
  Sequence eliminate(int playerid, int pawnid, Square square);
  Sequence eliminateall(int playerid, std::vector<int> pawnid, std::vector<int> x, std::vector<int> z);
  Sequence collision(int playerid, int pawnid);
  Sequence swap(int playerid, int pawnid, Square square);
  Sequence lurepawn(int playerid, int pawnid, Square offset);
  Sequence corner(int playerid, int pawnid, Square square);
  Sequence ferry(int playerid, int pawnid, Square offset);
  Sequence adonis(int playerid, int pawnid);
  void showAdonis();  // the hearts of the two whom he has chosen

  // Tokens.
  Sequence whirpool(int playerid, int pawnid, Square offset);
  Sequence talus(int playerid, int pawnid, Square square);
  Sequence wind(int playerid, int pawnid, Square direction);
  Sequence firstwind(Square direction);
  Sequence firstsirentoken(Square direction, int playeridsiren);

 private:
  void fallIntoAbyss(int playerid);
  Sequence petrify(int playerid, int pawnid, Square offset);
  Sequence bringJasons(int playerid, Square square);
  Sequence bringGaeas(int playerid, Square square);
};
