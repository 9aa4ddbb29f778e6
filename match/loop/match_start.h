// MatchStart: from the opened scene to a board on which workers can be placed.
//
// First what the menus handed over is read, then, within the first frames, gods are dealt, the engine starts and the
// squares appear. Some gods have something to set up before the workers come; Tartarus does it after them.
#pragma once

#include "match/model/square.h"
#include "match/room.h"
#include "runtime/math.h"
#include "runtime/sequence.h"

class MatchStart : public Room {
 public:
  using Room::Room;

  void begin();                        // also of a rematch
  runtime::Sequence StartProcedure();  // reads what the menus handed over, measures the board, opens the log

  // Sections of the frame. False: the frame ends here, players are still missing.
  bool assignGodsAndCreateGrid();
  void setUpSiren();
  void setUpMoerae();
  void setUpHades();
  void setUpTartarus();  // when all workers stand
  void tapped(Square);   // by whoever sets something up

  runtime::Sequence orientSiren(Square tapped);

 private:
  void openMatch();
  void readModes();
  void measureBoard();
  void readPlayers();
  runtime::Color colorOf(int seat, const std::string& stored);
  void takeOnlineSeat();
  void restartMusic();
  void chooseSnow();

  bool everybodyIsHere() const;
  void assignGods();
  void startEngine();
  void writeLogHead();
  void createGrid();
  void startOnlineMatch();

  void orientComputersSiren();
  void endSirenSetUp();
};
