// Commands: every step that a player can make, as a value.
//
//   gm.perform(command::SkipDestroy{});     // buttons, taps and computers ask so
//   Sequence carryOut(GameManager& gm, command::SkipDestroy) { … }     // and this happens: carry_out.cpp
//
// On one device a command is carried out in the call. Two devices send it to each other first, and both carry out all
// steps in one order (step_line.h). So nothing here may depend on what only one of them knows, such as a button.
//
// Fields are in the order in which they travel. Players and workers count from 0, -1 is none. `by` is an offset from
// the worker's square, `at` a square.
#pragma once

#include <string>
#include <variant>
#include <vector>

#include "match/model/square.h"
#include "runtime/math.h"
#include "runtime/sequence.h"

class GameManager;

namespace command {

// --- Lobby: there is no match yet, so match/services/lobby.h hears of these
struct SetRolesPrivateRoom {
  std::string role;  // of the guest: "Id1" offers two gods, "Id2" picks one
};
struct RollingDie {
  std::string value;  // "true" while the roles aren't known on both sides
};
struct Player1Finished {  // offers two gods
  std::string first, second;
  bool israndom1, israndom2;
};
struct AssignGodToGame {
  std::string first, second;  // of the first and of the second player
};
struct StartGameKelvarion {};

// --- Set-up
struct UpdatePlayerId {};  // this device is ready for the match
struct AlignNameandColorsELO {
  int player;
  std::string name;
  runtime::Color colour;
  int rating;
};
struct AssignGod {};  // deals gods and decks; online the host draws, and sends the next six
struct UpdateGodName {
  std::string key, god;  // "Player1GodName", "APOLLO"
};
struct TakeGod {
  int player;
  std::string god;  // as its card says
};
struct InitializeChaosDeck {
  int cards;
};
struct ShuffleChaosDeck {
  int slot, card;
};
struct ChangeChaosCard {
  int player, slot;
};
struct NewTycheDeck {
  int cards;
};
struct ShuffleTycheDeck {
  int slot, card;  // -1: the blank one
};
struct CreateGrid {};
struct StartGame {
  bool started;
};
struct FirstSirenToken {
  Square at;  // beside the middle, to which her arrow points
};
struct GodMoeraeSetDone {
  Square first, second, third, fourth;
};
struct GodTartarusSetDone {
  Square at;
};
struct Spawn {  // a worker, before the first turn
  int player, worker;
  Square at;
};
struct PlacePawnDone {};
struct ChangePlayerandDestroyGrid {};  // all workers stand: the first turn

// --- The turn
struct CallAi {                 // an action that the engine of the device `client` knows already
  std::string action, message;  // "a1->a2", "Human - Move=a1->a2"
  int client;
  bool showsPlaces;  // where its player places next
  bool original;     // `client` is who sits there, whomever he controls now
};
struct ChangePlayer {};
struct UndoPressed {};
struct ResetGame {};  // the same, from a popup
struct Resign {};
struct UpdateTurn {
  int player, actions;  // that this device's engine knows
};
struct UpdateTimerLeft {
  float seconds;
};
struct StopServer {
  int player;  // who leaves
};

// --- Actions on the board
struct Move {
  int player, worker;
  Square by;
  std::string path;  // entered so far: "a1->b2"
};
struct Build {
  int player, worker;
  Square by;
};
struct PlaceNewPawn {
  int player, worker;
  Square at;
  bool jason;  // or Gaea
};
struct LurePawn {
  int player, worker;  // the lured one
  Square by;
};
struct RemoveBlock {  // one for each block of a tower
  int player, worker;
  Square by;
  bool last;
};
struct Swap {
  int player, worker;
  Square at;
};
struct Whirpool {
  int player, worker;
  Square by;
};
struct Destroy {
  int player, worker;
  Square by;
};
struct EliminateAll {
  int player;
  std::vector<int> worker, x, z;  // Medusa's worker, and the victim's offset from it
};
struct Eliminate {
  int player, worker;
  Square at;
  bool ignoresWorker = true;
};
struct Wind {
  int player, worker;
  Square by;
};
struct Collision {  // with a hidden worker
  int player, worker;
  Square at, by;
};
struct Corner {
  int player, worker;  // the banished one
  Square at;
};
struct Adonis {
  int player, worker;  // the chosen one
  Square at;
};
struct Ferry {
  int player, worker;
  Square by;
};
struct Talus {
  int player, worker;
  Square at;
};
struct HeroOdysseusSelectCorneredPlayer {
  int player, worker;  // his own
  Square at;           // whom he will banish
};

// --- An optional step isn't wanted
struct SkipMove {};  // any more: the path so far is the move
struct SkipBuild {};
struct SkipPlacePawn {};
struct SkipDestroy {};
struct SkipLure {};
struct SkipSwap {};  // Nemesis, Medea
struct SkipWhirpool {};
struct SkipImpersonate {};
struct AeolusPass {};
struct AeolusLull {};
struct MedusaDoneEliminatingPawn {};  // Theseus too

// --- A power is wanted
struct PlacePawn {};        // Jason
struct BuildDome {};        // Heracles, Polyphemus, Selene
struct BuildBeforeMove {};  // Achilles, Prometheus
struct BothMove {};         // Castor and Pollux
struct BuildAfterAll {};    // the second one was only looked at: the first builds
struct BothBuild {};
struct AtalantaMoveFast {};
struct GodHermesUsePower {};
struct WalkOn {};  // Hermes: the second one was only looked at
struct ManageImpersonate {
  int player;  // whose workers he plays for a turn
};
struct InitializeTycheDeck {};  // a new one; drawn by the host, as the first
struct NextChaosCard {
  int slot;
};

// --- What both players see
struct StopAllFlames {};
struct ClearIndicators {  // a worker is selected: first what lay around the last one goes
  bool isSelected, HasNoMoves;
};
struct ManageSliders {  // then it is the selected one
  int worker;
  std::string tag;
  Square at;
};
struct ChangeTerpsichorePawn {
  int worker;  // builds now
};
struct Scylla {
  int player, worker;  // whom she drags along; -1, -1: nobody
};
struct Proteus {
  int player, worker;  // who changes places with him
};
struct ChangeToggle {
  std::string toggle;
  bool on;
};
struct PlaySound {
  std::string event;
};

}  // namespace command

using AnyCommand = std::variant<
    command::SetRolesPrivateRoom, command::RollingDie, command::Player1Finished, command::AssignGodToGame,
    command::StartGameKelvarion, command::UpdatePlayerId, command::AlignNameandColorsELO, command::AssignGod,
    command::UpdateGodName, command::TakeGod, command::InitializeChaosDeck, command::ShuffleChaosDeck,
    command::ChangeChaosCard, command::NewTycheDeck, command::ShuffleTycheDeck, command::CreateGrid, command::StartGame,
    command::FirstSirenToken, command::GodMoeraeSetDone, command::GodTartarusSetDone, command::Spawn,
    command::PlacePawnDone, command::ChangePlayerandDestroyGrid, command::CallAi, command::ChangePlayer,
    command::UndoPressed, command::ResetGame, command::Resign, command::UpdateTurn, command::UpdateTimerLeft,
    command::StopServer, command::Move, command::Build, command::PlaceNewPawn, command::LurePawn, command::RemoveBlock,
    command::Swap, command::Whirpool, command::Destroy, command::EliminateAll, command::Eliminate, command::Wind,
    command::Collision, command::Corner, command::Adonis, command::Ferry, command::Talus,
    command::HeroOdysseusSelectCorneredPlayer, command::SkipMove, command::SkipBuild, command::SkipPlacePawn,
    command::SkipDestroy, command::SkipLure, command::SkipSwap, command::SkipWhirpool, command::SkipImpersonate,
    command::AeolusPass, command::AeolusLull, command::MedusaDoneEliminatingPawn, command::PlacePawn,
    command::BuildDome, command::BuildBeforeMove, command::BothMove, command::BuildAfterAll, command::BothBuild,
    command::AtalantaMoveFast, command::GodHermesUsePower, command::WalkOn, command::ManageImpersonate,
    command::InitializeTycheDeck, command::NextChaosCard, command::StopAllFlames, command::ClearIndicators,
    command::ManageSliders, command::ChangeTerpsichorePawn, command::Scylla, command::Proteus, command::ChangeToggle,
    command::PlaySound>;

template <class One, class Variant>
constexpr bool isKindOf = false;
template <class One, class... All>
constexpr bool isKindOf<One, std::variant<All...>> = (std::is_same_v<One, All> || ...);

// What the compiler would write for so many kinds takes it seconds, so it is written once, in commands.cpp.
struct Command : AnyCommand {
  Command();
  template <class One>
  requires isKindOf<One, AnyCommand> Command(One one);
  Command(const Command&);
  Command(Command&&) noexcept;
  Command& operator=(const Command&);
  Command& operator=(Command&&) noexcept;
  ~Command();
};

// Carries it out on this device. What takes time is returned, for the caller to start; `{}` if nothing does.
runtime::Sequence carryOut(GameManager&, Command);

// How a command travels between two devices.
enum class Way {
  Aside,     // is sent at any time and carried out on arrival: set-up, clock, sounds, leaving
  WithStep,  // is asked for by a step that is under way, and waits in line
  Step,      // begins a step, which it can't while another one is under way; waits in line
};
Way wayOf(const Command&);
