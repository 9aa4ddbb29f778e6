#include "net/protocol/rows.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <type_traits>

#include "net/protocol/fields.h"
#include "runtime/utf8.h"

namespace protocol {

namespace {

// --- How the fields of a command travel

// How the squares of a command travel, in their order; the last form holds for the rest.
template <SquareForm... forms>
SquareForm formOf(std::size_t square) {
  static_assert(sizeof...(forms) > 0, "say in its row how its square travels");
  constexpr std::array all{forms...};
  return all[std::min(square, all.size() - 1)];
}

template <class C, SquareForm... forms, class Device>
void pass(C& command, Device& device) {
  [[maybe_unused]] std::size_t square = 0;
  eachField(command, [&](auto& field) {
    if constexpr (std::is_same_v<std::remove_cvref_t<decltype(field)>, Square>) {
      device.square(field, formOf<forms...>(square++));
    } else {
      device.field(field);
    }
  });
}

// What a log shows of it.
class Description {
 public:
  void field(int v) { add(std::to_string(v)); }
  void field(bool v) { add(v ? "true" : "false"); }
  void field(float v) {
    char digits[32];
    std::snprintf(digits, sizeof digits, "%g", double(v));
    add(digits);
  }
  void field(const std::string& sent) {
    constexpr std::size_t kEnough = 80;
    std::string shown(runtime::firstCharacters(sent, kEnough));
    std::ranges::replace_if(
        shown, [](unsigned char c) { return c < ' ' || c == 127; }, ' ');
    add('"' + shown + (shown.size() < sent.size() ? "…\"" : "\""));
  }
  void field(const std::vector<int>& list) { add(std::to_string(list.size()) + " numbers"); }
  void field(runtime::Color c) {
    for (const float part : {c.r, c.g, c.b, c.a}) field(part);
  }
  void square(Square s, SquareForm) { field(s.x), field(s.z); }

  std::string text;

 private:
  void add(const std::string& one) { text += (text.empty() ? "" : ", ") + one; }
};

template <class C>
constexpr std::size_t indexOf = []<class... All>(std::variant<All...>*) {
  std::size_t index = 0;
  (void)((std::is_same_v<C, All> || (++index, false)) || ...);
  return index;
}(static_cast<AnyCommand*>(nullptr));

template <class C, SquareForm... forms>
constexpr Row row(std::string_view toHost, std::string_view fromHost, Sender sender) {
  return {toHost,
          fromHost,
          sender,
          indexOf<C>,
          [](const Command& command, Writer& writer) { pass<const C, forms...>(*std::get_if<C>(&command), writer); },
          [](Reader& reader) {
            C command{};
            pass<C, forms...>(command, reader);
            return Command(std::move(command));
          },
          [](const Command& command) {
            Description description;
            pass<const C, forms...>(*std::get_if<C>(&command), description);
            return description.text;
          }};
}

// --- The messages

constexpr SquareForm kAt{false, 2}, kAtFloats{true, 2};  // a square of the board
constexpr SquareForm kBy{false, 4}, kByFloats{true, 4};  // counted from a worker

using namespace command;
using enum Sender;

constexpr Row kRows[] = {
    // Lobby
    row<SetRolesPrivateRoom>("CmdSetRolesPrivateRoom", "RpcSetRolesPrivateRoom", Host),
    row<RollingDie>("CmdRollingDie", "RpcRollingDie", Client),
    row<Player1Finished>("CmdPlayer1Finished", "RpcPlayer1Finished", First),
    row<AssignGodToGame>("CmdAssignGodToGame", "RpcAssignGodToGame", Second),
    row<StartGameKelvarion>("CmdStartGameKelvarion", "RpcStartGameKelvarion", Second),

    // Set-up
    row<UpdatePlayerId>("CmdUpdatePlayerId", "", Both),
    row<AlignNameandColorsELO>("CmdAlignNameandColorsELO", "RpcCmdAlignNameandColors", ForItself),
    row<AssignGod>("CmdAssignGod", "", First),
    row<UpdateGodName>("CmdUpdateGodName", "RpcUpdateGodName", Host),
    row<TakeGod>("", "RpcAssignGod", Host),
    row<InitializeChaosDeck>("", "RpcInitializeChaosDeck", Host),
    row<ShuffleChaosDeck>("", "RpcShuffleChaosDeck", Host),
    row<ChangeChaosCard>("", "RpcChangeChaosCard", Host),
    row<NewTycheDeck>("", "RpcInitializeTycheDeck", Host),
    row<ShuffleTycheDeck>("", "RpcShuffleTycheDeck", Host),
    row<CreateGrid>("CmdCreateGrid", "RpcCreateGrid", First),
    row<StartGame>("CmdStartGame", "RpcStartGame", Second),
    row<FirstSirenToken, kAt>("CmdFirstSirenToken", "RpcFirstSirenToken", OnTurn),
    row<GodMoeraeSetDone, kAtFloats>("CmdGodMoeraeSetDone", "RpcGodMoeraeSetDone", ItsGod),
    row<GodTartarusSetDone, kAtFloats>("CmdGodTartarusSetDone", "RpcGodTartarusSetDone", ItsGod),
    row<Spawn, kAt>("CmdSpawn", "RpcSetPlayer", OnTurn),
    row<PlacePawnDone>("CmdPlacePawnDone", "RpcPlacePawnDone", OnTurn),
    row<ChangePlayerandDestroyGrid>("CmdChangePlayerandDestroyGrid", "RpcChangePlayerandDestroyGrid", Both),

    // The turn
    row<CallAi>("CmdCallAi", "RpcCallAi", OnTurn),
    row<ChangePlayer>("CmdChangePlayer", "RpcChangePlayer", OnTurn),
    row<UndoPressed>("CmdUndoPressed", "RpcUndoPressed", OnTurn),
    row<ResetGame>("CmdResetGame", "RpcResetGame", OnTurn),
    row<Resign>("CmdResign", "RpcResign", OnTurn),
    row<UpdateTurn>("CmdUpdateTurn", "RpcUpdateTurn", ForItself),
    row<UpdateTimerLeft>("CmdUpdateTimerLeft", "RpcUpdateTimerLeft", OnTurn),
    row<StopServer>("CmdStopServer", "RpcStopServer", ForItself),

    // Actions on the board
    row<Move, kByFloats>("CmdMove", "RpcMove", OnTurn),
    row<Build, kByFloats>("CmdBuild", "RpcBuild", OnTurn),
    row<PlaceNewPawn, kAtFloats>("CmdPlaceNewPawn", "RpcPlaceNewPawn", OnTurn),
    row<LurePawn, kByFloats>("CmdLurePawn", "RpcLurePawn", OnTurn),
    row<RemoveBlock, kByFloats>("CmdRemoveBlock", "RpcRemoveBlock", OnTurn),
    row<Swap, kAtFloats>("CmdSwap", "RpcSwap", OnTurn),
    row<Whirpool, kByFloats>("CmdWhirpool", "RpcWhirpool", OnTurn),
    row<Destroy, kByFloats>("CmdDestroy", "RpcDestroy", OnTurn),
    row<EliminateAll>("CmdEliminateAll", "RpcEliminateAll", OnTurn),
    row<Eliminate, kAtFloats>("CmdEliminate", "RpcEliminate", OnTurn),
    row<Wind, kByFloats>("CmdWind", "RpcWind", OnTurn),
    row<Collision, kAt, kByFloats>("CmdCollision", "RpcCollision", OnTurn),
    row<Corner, kAt>("CmdCorner", "RpcCorner", OnTurn),
    row<Adonis, kAt>("CmdAdonis", "RpcAdonis", OnTurn),
    row<Ferry, kBy>("CmdFerry", "RpcFerry", OnTurn),
    row<Talus, kAt>("CmdTalus", "RpcTalus", OnTurn),
    row<HeroOdysseusSelectCorneredPlayer, kAt>("CmdHeroOdysseusSelectCorneredPlayer",
                                               "RpcHeroOdysseusSelectCorneredPlayer", OnTurn),

    // An optional step isn't wanted
    row<SkipMove>("CmdSkipMove", "RpcSkipMove", OnTurn),
    row<SkipBuild>("CmdSkipBuild", "RpcSkipBuild", OnTurn),
    row<SkipPlacePawn>("CmdSkipPlacePawn", "RpcSkipPlacePawn", OnTurn),
    row<SkipDestroy>("CmdSkipDestroy", "RpcSkipDestroy", OnTurn),
    row<SkipLure>("CmdSkipLure", "RpcSkipLure", OnTurn),
    row<SkipSwap>("CmdSkipSwap", "RpcSkipSwap", OnTurn),
    row<SkipWhirpool>("CmdSkipWhirpool", "RpcSkipWhirpool", OnTurn),
    row<SkipImpersonate>("CmdSkipImpersonate", "RpcSkipImpersonate", OnTurn),
    row<AeolusPass>("CmdAeolusPass", "RpcAeolusPass", OnTurn),
    row<AeolusLull>("CmdAeolusLull", "RpcAeolusLull", OnTurn),
    row<MedusaDoneEliminatingPawn>("CmdMedusaDoneEliminatingPawn", "RpcCmdMedusaDoneEliminatingPawn", OnTurn),

    // A power is wanted
    row<PlacePawn>("CmdPlacePawn", "RpcPlacePawn", OnTurn),
    row<BuildDome>("CmdBuildDome", "RpcBuildDome", OnTurn),
    row<BuildBeforeMove>("CmdBuildBeforeMove", "RpcCmdBuildBeforeMove", OnTurn),
    row<BothMove>("CmdBothMove", "RpcBothMove", OnTurn),
    row<BuildAfterAll>("CmdBuildAfterAll", "RpcBuildAfterAll", OnTurn),
    row<BothBuild>("CmdBothBuild", "RpcBothBuild", OnTurn),
    row<AtalantaMoveFast>("CmdAtalantaMoveFast", "RpcAtalantaMoveFast", OnTurn),
    row<GodHermesUsePower>("CmdGodHermesUsePower", "RpcGodHermesUsePower", OnTurn),
    row<WalkOn>("CmdWalkOn", "RpcWalkOn", OnTurn),
    row<ManageImpersonate>("CmdManageImpersonate", "RpcManageImpersonate", OnTurn),
    row<InitializeTycheDeck>("CmdInitializeTycheDeck", "", Both),
    row<NextChaosCard>("CmdNextChaosCard", "RpcCmdNextChaosCard", Both),

    // What both players see
    row<StopAllFlames>("CmdStopAllFlames", "RpcStopAllFlames", OnTurn),
    row<ClearIndicators>("CmdClearIndicators", "RpcClearIndicators", OnTurn),
    row<ManageSliders, kAt>("CmdManageSliders", "RpcManageSliders", OnTurn),
    row<ChangeTerpsichorePawn>("CmdChangeTerpsichorePawn", "RpcChangeTerpsichorePawn", OnTurn),
    row<Scylla>("CmdScylla", "RpcScylla", OnTurn),
    row<Proteus>("CmdProteus", "RpcProteus", OnTurn),
    row<ChangeToggle>("CmdChangeToggle", "RpcChangeToggle", OnTurn),
    row<PlaySound>("CmdPlaySound", "RpcPlaySound", OnTurn),

    // Nothing in the game needs them
    {"CmdDestroyPlayer", "RpcDestroyPlayer", Nobody},
    {"CmdFirstWind", "RpcFirstWind", Nobody},
    {"CmdDoCollision", "RpcDoCollision", Nobody},
};

// Where each command's row is; a command without one doesn't compile.
constexpr auto kRowOf = [] {
  std::array<const Row*, std::variant_size_v<AnyCommand>> all{};
  for (const Row& one : kRows)
    if (one.command != std::variant_npos) all[one.command] = &one;
  return all;
}();
static_assert(std::ranges::find(kRowOf, nullptr) == kRowOf.end(), "a command has no row");

}  // namespace

std::span<const Row> rows() { return kRows; }

const Row& rowOf(const Command& command) { return *kRowOf[command.index()]; }

}  // namespace protocol
