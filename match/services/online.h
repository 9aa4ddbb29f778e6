// Online: two devices play one match.
//
// What a player does is sent as a command to the host, who has every device carry it out, the sender too. How commands
// travel is the network's business (net/protocol): it implements CommandSender on the players' network objects.
#pragma once

#include <string>
#include <variant>
#include <vector>

#include "match/model/square.h"
#include "match/room.h"
#include "runtime/math.h"

enum class Cmd {
  // Lobby
  Player1Finished,
  // Set-up
  UpdatePlayerId,
  AlignNameandColorsELO,
  AssignGod,
  UpdateGodName,
  CreateGrid,
  StartGame,
  FirstSirenToken,
  Spawn,
  PlacePawnDone,
  ChangePlayerandDestroyGrid,
  GodMoeraeSetDone,
  GodTartarusSetDone,
  // Turn
  ChangePlayer,
  ResetGame,
  UndoPressed,
  Resign,
  CallAi,
  UpdateTurn,
  UpdateTimerLeft,
  StopServer,
  // Actions on the board
  Move,
  Build,
  PlaceNewPawn,
  LurePawn,
  RemoveBlock,
  Swap,
  Whirpool,
  Destroy,
  EliminateAll,
  Eliminate,
  Wind,
  Collision,
  Corner,
  Adonis,
  Ferry,
  Talus,
  // Powers
  SkipMove,
  SkipBuild,
  SkipPlacePawn,
  SkipDestroy,
  SkipLure,
  SkipSwap,
  SkipWhirpool,
  SkipImpersonate,
  AeolusPass,
  AeolusLull,
  MedusaDoneEliminatingPawn,
  PlacePawn,
  BuildDome,
  BuildBeforeMove,
  BothMove,
  BothBuild,
  AtalantaMoveFast,
  GodHermesUsePower,
  ManageImpersonate,
  HeroOdysseusSelectCorneredPlayer,
  InitializeTycheDeck,
  NextChaosCard,
  // What both players see
  ManageSliders,
  ClearIndicators,
  ChangeTerpsichorePawn,
  Scylla,
  Proteus,
  ChangeToggle,
  PlaySound,
  StopAllFlames,
};

using CmdValue = std::variant<bool, int, float, std::string, std::vector<int>, runtime::Vec2, runtime::Color>;

class CommandSender {
 public:
  virtual ~CommandSender() = default;
  virtual bool isMine() const = 0;  // of this device, and connected to the other one
  virtual void send(Cmd, std::vector<CmdValue> arguments) = 0;

  static CommandSender* ofThisDevice();  // null without a connection
};

class Online : public Room {
 public:
  using Room::Room;

  CommandSender* GetPS() const;  // of this device; null without a connection
  void send(Cmd, std::vector<CmdValue> arguments = {});

  // First line of every handler with `doit`: true when the command is on its way, and the handler's work comes with its
  // return. `if (gm.online().relay(doit, Cmd::SkipBuild)) return;`
  bool relay(bool doit, Cmd, std::vector<CmdValue> arguments = {});

  // What the host's answer to a command makes every device do, the sender's too. Arguments come from outside: what
  // doesn't fit the match is dropped, with a line in the log.
  //
  // An action that another device has told its engine already: so does this one, and both write `message` into the
  // match log. The sender (`clientid`, with `useoriginal` as it was before it took control of the other player) only
  // logs.
  void CallAi(const std::string& command, const std::string& message, int clientid, bool playindicators,
              bool useoriginal);
  // A worker was tapped: first what lay around it goes, then it is the selected one.
  void CallRpcClearIndicators(bool HasNoMoves);
  void CallRpcManageSliders(int pawnid, const std::string& tag, Square);
  void CallRpcProteus(int playerid, int pawnid);
  void StartGame(bool started);
  // A player left; -1: nobody did, there is only something to stop. `stopit`: at once.
  void StopServer(int stopper, bool stopit);

  // The clock of a turn, every frame of a public match. Each device counts for its own player and tells the other one;
  // whose time is up has lost.
  void DecrementOnlineTimer();
  void onPauseChanged(bool paused);  // who sends a public match to the background gives it up

 private:
  void refuse(const std::string& what);
};
