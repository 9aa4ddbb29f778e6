// The state of a match that an undo leaves alone or rebuilds by hand, by theme. What an undo puts back: turn_state.h.
//
// All of it is plain data with the values of a match that hasn't started, so starting anew is an assignment. Players
// count from 0, -1 is nobody; workers too.
#pragma once

#include <string>
#include <vector>

#include "match/catalogue/player.h"
#include "match/model/square.h"
#include "runtime/math.h"
#include "runtime/object.h"

class Grid;

struct BoardState {
  // The building code of a square: 0 ground, 1 to 3 blocks, 4 a dome, on a low tower too.
  PerSquare<int> Buildings;
  PerSquare<int> Rotations;  // of the tower: 0, 90, 180, 270
  // Squares that take taps: the board and a ring around it.
  runtime::Ref<Grid> m_Grids[7][7];
  runtime::Ref<Grid>& gridAt(Square s) { return m_Grids[s.x + 3][s.z + 3]; }
  runtime::Ref<runtime::Object> NewBase;  // the piece built last
};

// Why a match is over.
enum class Ending {
  None,
  ThirdLevel,
  MovedDown,   // Pan
  Neighbours,  // Eros's two workers on the first level
  Prophecy,    // of the Moerae
  FiveTowers,  // Chronus
  NoMove,
  NoWorker,  // all were taken
  Caught,    // between the Maenads
  GaveUp,
  TimeUp,
  Draw,
};

struct Seats {
  std::vector<Player> m_Players;
  int m_NumberOfPlayers = 2;
  int m_NumberOfPawns = 2;    // workers of a player at the start
  int NumPawns = 0;           // placed so far
  int TotalNumberofPawn = 0;  // to be placed; grows with every extra worker
  int whostartsfirst = -1;    // the seat before the one that begins
  int activeplayerplacingpawn = -1;
  Ending ended = Ending::None;
  bool activeplayerCanPlacePawn = false;  // stays true in play
};

struct TurnCursor {
  int activeplayer = -1;  // -1 during set-up and placement
  int activepawn = -1;    // selected worker
  int oldactivepawn = -1;
  int TurnNumber = 0;
  int InitialLevel = -1, FinalLevel = -1;  // of the last step
  bool OrvuUndoDone = true;                // the engine holds no action of this turn
  bool CanIReset = true;
  bool ICanOnlyResign = false;  // the turn is lost whatever one does
};

struct Modes {
  bool Multiplayer = true;    // two devices
  bool Singleplayer = false;  // one device, against the computer or a friend
  bool Odyssey = true;        // a match of the campaign
  bool GridCreated = false;
  bool GamePause = false;
  bool GameEnd = false;
  bool WinSoundPlayed = false;  // the end has been celebrated
  // Tutorial
  bool RecoveringBoardGameState = false, RecoveringBoardGameStateCompleted = false;
  std::vector<std::string> TutorialListofMoves;  // one action after the other, as the engine writes them
  int MusicLevel = 1;
};

struct OnlineState {
  int ServerPlayerId = 0;  // synchronised; the host counts the players that have come
  int OriginalLocalPlayerId = 0;
  bool SpreadNameandColor = false;
  bool MultiplayerOrvuStarted = false;
  bool MultiplayerPlayer1Started = false, MultiplayerPlayer2Started = false;
  int MultiplayerNumberOfTurns1 = 0, MultiplayerNumberOfTurns2 = 0;  // actions that each device has applied
  bool ELOUpdated = false;
  float TimerLimit = 45;  // seconds a turn
  float TimeLeft = 0, TimeLeft2 = 0, OnlineTimeLeft = 45, timetoshow = 0;
  void fillClocks() { TimeLeft = TimeLeft2 = OnlineTimeLeft = TimerLimit; }
};

struct HandOver {
  enum CountdownState { count, go, inactive, stopserver };
  CountdownState currentState = inactive;
  bool CountDownStarted = false;
  int playertochange = -1;       // who is next when the countdown ends
  int singer = -1;               // whose arrow was laid last, before the placement: that, too, can be taken back
  bool DeviceWasPassed = false;  // the players know by now

  // The popup that waits until nothing moves.
  bool PopupActive = false, PopupReset = false;
  std::string PopupMessage, PopupResetMessage;
  void popup(std::string message) {
    PopupActive = true, PopupReset = false, PopupMessage = message, PopupResetMessage = "";
  }
  void popupWithReset(std::string message, std::string logLine) {
    PopupActive = PopupReset = true, PopupMessage = message, PopupResetMessage = logLine;
  }
  void dropPopup() { PopupActive = PopupReset = false, PopupMessage = PopupResetMessage = ""; }
};

// How many sequences change the board. Busy counts, so it comes down however a sequence ends: nobody resets it.
struct BusyCounts {
  int busy = 0;
  int building = 0;     // some of these
  int removing = 0;     // Medea's blocks, one after the other
  int changing = 0;     // the turn passes
  int celebrating = 0;  // winners: they begin when the board rests

  // A worker walks, or a god uses his power. Blocks may fall meanwhile.
  bool workersAct() const { return busy > building || celebrating; }
};

// Busy busy(gm.busy);
class Busy {
 public:
  explicit Busy(int& count) : count_(count) { ++count; }
  ~Busy() { --count_; }
  Busy(const Busy&) = delete;

 private:
  int& count_;
};

// Measured when the match starts.
struct Metrics {
  float gridSize = 0;   // width of a square
  float boardSize = 0;  // height of the ground
  float baseSize = 0, midSize = 0, topSize = 0, domeSize = 0;
};

struct LogState {
  std::string fileName;  // of the match log
};
