// Match: what a match is, without what happens in it.
//
// All state (state.h, turn_state.h), the engine that decides the rules, what it allows now, the position at the start
// of the turn, and the questions asked of them. GameManager (match/game_manager.h) is this and the rooms that work on
// it; lower rooms, such as the presentation, know a match only so.
#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "match/model/actions.h"
#include "match/model/ai.h"
#include "match/model/checks.h"
#include "match/model/computer_player.h"
#include "match/model/orvu_integration.h"
#include "match/model/pawn_manager.h"
#include "match/model/state.h"
#include "match/model/tokens.h"
#include "match/model/turn_state.h"
#include "runtime/object.h"
#include "runtime/widgets.h"

class CountdownTimerController;

// The position when the turn began: what an undo rebuilds on the board.
struct TurnStart {
  struct Worker {
    runtime::Ref<PawnManager> pawn;  // one who was removed reads as null
    Square at;
    int figure;  // how he looked
  };
  struct Seat {
    God GodName, StaticGodName;
    std::vector<Worker> m_Pawns;
  };
  std::vector<Seat> m_Players;
  PerSquare<int> m_Board;
  int activeplayer = -1;
  int NumPawns = 0, TotalNumberofPawn = 0;
};

// What the scene gives to the match.
struct SceneParts {
  // Templates by name. Workers by their index: the first is a woman, the second a man, then the extra ones.
  std::array<std::string, 4> m_Pawn{"Pawn0", "Pawn1", "Pawn2", "Pawn3"};
  std::string m_Base = "Base", m_Mid = "Mid", m_Top = "Top", m_Dome = "Dome", m_Grid = "Grid";
  std::string m_MoeraeSquare = "MoeraeSquare", m_TartarusSquare = "TartarusSquare";
  runtime::Ref<runtime::Object> m_MoeraeSquareInstance, m_TartarusSquareInstance;
  runtime::Ref<runtime::Text> m_TextMessage;   // instruction line and result
  runtime::Ref<runtime::Text> m_TextMessage4;  // turn clock
  runtime::Ref<CountdownTimerController> CTC;  // the hourglasses
};

class Match : public runtime::Component,
              public TurnState,
              public BoardState,
              public Seats,
              public TurnCursor,
              public Modes,
              public OnlineState,
              public HandOver,
              public BusyCounts,
              public Metrics,
              public LogState,
              public SceneParts {
 public:
  Match();
  ~Match() override;
  static Match* current();  // of the running scene; null without one

  // --- The engine. It changes only here, so that everything worked out from it can be kept until then.
  void startEngine();  // a new game with the players' gods
  bool engineStarted() const { return api_ != nullptr; }
  const ::api::JavaApiImpl& api() const { return *api_; }  // to read, or to clone for trials
  std::string OrvuVersion;                                 // "D-" and the engine's version, for the log

  // Every action goes through here, whoever plays it: a human, a computer, the other device. Throws when the engine
  // doesn't allow it; then nothing has changed.
  void applyAction(std::string_view text);
  bool applyIfLegal(std::string_view text);  // false: not listed now, nothing done
  void undoAction();
  void undoWholeTurn();
  std::uint64_t changes() const { return changes_; }  // a stamp of the position

  const LegalActions& legal() const;  // now; read from the engine once for each position
  bool mustLoseThisTurn() const;      // so is this answer
  std::string lastAction() const;     // empty at the start

  // --- The turn's beginning
  TurnState StartTurn;
  std::array<bool, 3> StartTurnIsCPU{};
  TurnStart m_Game;
  void SaveStart();
  void RestoreStart(bool isreset);  // true: the undo of a turn; who is played by the computer stays as it is
  void GetCurrentBoard();           // fills m_Game
  void ResetVariables();            // for a rematch

  // --- Players
  static int other(int playerid) { return playerid == 0 ? 1 : 0; }
  Player& active() { return m_Players[std::size_t(activeplayer)]; }
  Player& opponent() { return m_Players[std::size_t(other(activeplayer))]; }
  const Player& active() const { return m_Players[std::size_t(activeplayer)]; }
  const Player& opponent() const { return m_Players[std::size_t(other(activeplayer))]; }
  PawnManager* activeWorker() const;  // null when none is selected
  PawnManager* worker(int playerid, int pawnid) const;
  PawnManager* otherWorker(int playerid, int pawnid) const;  // of exactly two
  int OtherPawn(int playerid, int pawnid) const;             // its index, or -1
  template <class Visit>
  void eachWorker(Visit visit) const {  // of all players, in order
    for (const Player& p : m_Players)
      for (PawnManager* w : std::vector<PawnManager*>(p.m_Pawns.begin(), p.m_Pawns.end()))
        if (w) visit(*w);
  }
  bool PawnAreNeighbouring(int playerid) const;

  int CheckIfGodisPlaying(God) const;  // the first player who chose it or has its power now; -1: nobody
  bool isPlayingGod(God god) const { return CheckIfGodisPlaying(god) != -1; }
  int CountNumberOfGods(God) const;  // with its power now
  int winner() const;                // -1: nobody has won

  // Who decides now, and whether a human does it on this device. (An engine turn may already be over while the
  // hourglass still runs, and a player may be controlled by the other.)
  int mover() const { return legal().mover; }
  int controller() const;  // of the active player
  int decider() const;
  int acting() const;  // whose turn the board shows; -1 between two
  // The engine knows the next player while the last block still falls, and before the hourglass runs. Medusa's stones,
  // which come between, may still be on their way from the other device.
  bool turnIsPassing() const;
  bool isRealComputer(int playerid) const;
  bool MayActHere() const;
  // A person at this device plays him.
  bool isPlayedHere(int playerid) const;
  // This device speaks for him, be he a person or a computer: for everybody, when it is the only one.
  bool speaksFor(int playerid) const { return !Multiplayer || playerid == LocalPlayerId; }

  // --- Who is chosen: the worker of the active player whose step taps and buttons serve
  void offer(PawnManager&, Step);                    // he may be chosen for it
  void choose(PawnManager&, Step);                   // he is: his targets are shown
  void choose(PawnManager&);                         // by the computer, who needs no targets
  void chooseNewcomer();                             // nobody is left: whoever comes is chosen already
  void done(PawnManager&, Step after = Step::Done);  // nothing more for now; `after`: what has become of him
  void letGo();                                      // nobody is chosen

  // --- The board
  std::optional<God> WhoIsThere(Square) const;  // the power of the player whose worker stands there
  int WhoIsThisPawnOwner(Square) const;
  int WhoIsThisPawnId(Square) const;
  PawnManager* workerAt(Square) const;
  float CalculateHeight(int buildings) const;            // of the top of so many pieces
  runtime::Vec3 pointOn(Square, float above = 0) const;  // where a worker or the next piece stands on it
  void CreateGrid();
  void CreateGrid(Square);
  void DestroyGrid();

  // The board as the engine sees it, and where it differs from ours: empty when all is well.
  struct Tower {
    int blocks = 0;
    bool dome = false;
  };
  Tower towerInEngine(Square) const;
  int ownerInEngine(Square) const;  // of the worker there; -1: none
  std::string differenceFromEngine() const;
  runtime::Toggle* atlasToggle() const;  // the button "GodAtlasBuildDome"; null when the scene has none
  bool AtlasWantsDome() const;

  // --- More questions
  const RuleChecks& checks() const { return checks_; }
  Tokens& tokens() { return tokens_; }
  const Tokens& tokens() const { return tokens_; }

  // --- The computer
  OrvuIntegration m_ORVU;  // its mind, and the answer
  ComputerPlayer& computer() { return computer_; }
  AI m_AI;

  std::string scriptedAction() const;  // the tutorial's next one; empty when anything goes

  // For sequences that an undo of the turn must not end: music, reports, the computer's thoughts. Those of the match's
  // actions are started on the match itself.
  void startService(runtime::Sequence);

  void onDestroyed() override { computer().stop(); }

  // --- What lower rooms may ask of the rooms above
  virtual bool CoroutineRunning(bool withoutchangeplayer = false) const = 0;  // is anything on the board in motion?
  // Or, with two devices, on its way between them. Until it has ended no tap and no button starts another step.
  virtual bool stepUnderWay() const = 0;
  virtual void Logger(std::string_view line) = 0;  // into the match log
  virtual void LoggerEx(const std::exception&) = 0;
  virtual void ResetGame() = 0;                        // undoes the turn
  virtual void tapped(runtime::Vec2 screenPoint) = 0;  // something on the board
  virtual void showTargets(PawnManager&) = 0;          // of the step that it is in
  virtual void historyChanged(int actions) = 0;        // the engine knows so many now

 private:
  void changed();

  std::unique_ptr<::api::JavaApiImpl> api_;
  std::uint64_t changes_ = 0;
  std::size_t actions_ = 0;
  mutable std::uint64_t legalOf_ = ~std::uint64_t(0), mustLoseOf_ = ~std::uint64_t(0);
  mutable LegalActions legal_;
  mutable bool mustLose_ = false;
  RuleChecks checks_{*this};
  Tokens tokens_{*this};
  ComputerPlayer computer_{*this};
  runtime::Ref<runtime::Component> services_;
};
