// What each command does, on every device that carries it out. Whoever asked for it has made sure that it may be; here
// only what comes too late is left out.
#include <algorithm>
#include <initializer_list>
#include <type_traits>

#include "match/commands/commands.h"
#include "match/game_manager.h"
#include "match/loop/match_start.h"
#include "match/sequences/action_sequences.h"
#include "match/services/online.h"
#include "match/services/panel.h"
#include "match/services/turn_clock.h"
#include "match/table/choosing.h"
#include "match/table/god_dealer.h"
#include "match/table/undo.h"
#include "match/turn/decline_buttons.h"
#include "match/turn/hourglass.h"
#include "match/turn/match_end.h"
#include "match/turn/move_flow.h"
#include "match/turn/placement.h"
#include "match/turn/power_buttons.h"
#include "match/turn/turn_change.h"
#include "presentation/sounds.h"

using runtime::Sequence;

namespace step {

namespace {

// --- Set-up

// The lobby's have been heard there.
void carryOut(GameManager&, command::SetRolesPrivateRoom) {}
void carryOut(GameManager&, command::RollingDie) {}
void carryOut(GameManager&, command::Player1Finished) {}
void carryOut(GameManager&, command::AssignGodToGame) {}
void carryOut(GameManager&, command::StartGameKelvarion) {}
void carryOut(GameManager&, command::UpdatePlayerId) {}  // the host counts who is ready
void carryOut(GameManager& gm, command::AlignNameandColorsELO c) { gm.online().introduce(c); }
void carryOut(GameManager& gm, command::AssignGod) { gm.gods().AssignGod(); }
void carryOut(GameManager& gm, command::UpdateGodName c) { gm.gods().SetGod(c.key, c.god); }
void carryOut(GameManager& gm, command::TakeGod c) { gm.gods().take(c.player, c.god); }
void carryOut(GameManager& gm, command::InitializeChaosDeck c) { gm.tokens().makeRoom(gm.ChaosCardsDeck, c.cards); }
void carryOut(GameManager& gm, command::ShuffleChaosDeck c) { gm.tokens().lay(gm.ChaosCardsDeck, c.slot, c.card); }
void carryOut(GameManager& gm, command::ChangeChaosCard c) { gm.gods().showChaosCard(c.slot); }
void carryOut(GameManager& gm, command::NewTycheDeck c) {
  gm.TycheCardsIndex = -1;
  gm.tokens().makeRoom(gm.TycheCardsDeck, c.cards);
}
void carryOut(GameManager& gm, command::ShuffleTycheDeck c) { gm.tokens().lay(gm.TycheCardsDeck, c.slot, c.card); }
void carryOut(GameManager& gm, command::CreateGrid) {
  gm.GridCreated = true;
  gm.CreateGrid();
}
void carryOut(GameManager& gm, command::StartGame c) {
  gm.MultiplayerPlayer1Started = gm.MultiplayerPlayer2Started = c.started;
}
Sequence carryOut(GameManager& gm, command::FirstSirenToken c) { return gm.matchStart().orientSiren(c.at); }
void carryOut(GameManager& gm, command::GodMoeraeSetDone c) {
  gm.GodMoeraeWin1 = c.first, gm.GodMoeraeWin2 = c.second, gm.GodMoeraeWin3 = c.third, gm.GodMoeraeWin4 = c.fourth;
  gm.powers().GodMoeraeSetDone();
}
void carryOut(GameManager& gm, command::GodTartarusSetDone c) {
  gm.GodTartatusLose = c.at;
  gm.powers().GodTartarusSetDone();
}
Sequence carryOut(GameManager& gm, command::Spawn c) { return gm.sequences().AddPawn(c.player, c.worker, c.at, true); }
Sequence carryOut(GameManager& gm, command::PlacePawnDone) { return gm.turn().handOverWhenStill(); }
void carryOut(GameManager& gm, command::ChangePlayerandDestroyGrid) { gm.placement().ChangePlayerandDestroyGrid(); }

// --- The turn

void carryOut(GameManager& gm, command::CallAi c) { gm.online().CallAi(c); }
Sequence carryOut(GameManager& gm, command::ChangePlayer) { return gm.turn().handOverWhenStill(); }
Sequence carryOut(GameManager& gm, command::UndoPressed) { return gm.CTC->UndoPressedCoroutine(); }
void carryOut(GameManager& gm, command::ResetGame) { gm.undo().ResetGame(); }
void carryOut(GameManager& gm, command::Resign) { gm.ending().Resign(); }
void carryOut(GameManager& gm, command::UpdateTurn c) { gm.online().hear(c); }
void carryOut(GameManager& gm, command::UpdateTimerLeft c) { gm.turnClock().hear(c); }
void carryOut(GameManager& gm, command::StopServer c) { gm.online().StopServer(c.player); }

// --- Actions on the board

Sequence carryOut(GameManager& gm, command::Move c) {
  gm.GodHermesMovePath = c.path;
  return gm.sequences().move(c.player, c.worker, c.by);
}
Sequence carryOut(GameManager& gm, command::Build c) { return gm.sequences().build(c.player, c.worker, c.by); }
Sequence carryOut(GameManager& gm, command::PlaceNewPawn c) {
  return gm.sequences().placenewpawn(c.player, c.at, c.jason);
}
Sequence carryOut(GameManager& gm, command::LurePawn c) { return gm.sequences().lurepawn(c.player, c.worker, c.by); }
Sequence carryOut(GameManager& gm, command::RemoveBlock c) {
  return gm.sequences().removeblock(c.player, c.worker, c.by, c.last);
}
Sequence carryOut(GameManager& gm, command::Swap c) { return gm.sequences().swap(c.player, c.worker, c.at); }
Sequence carryOut(GameManager& gm, command::Whirpool c) {
  --gm.GodCharybdisWhirpools[std::size_t(c.player)];
  return gm.sequences().whirpool(c.player, c.worker, c.by);
}
Sequence carryOut(GameManager& gm, command::Destroy c) { return gm.sequences().destroy(c.player, c.worker, c.by); }
Sequence carryOut(GameManager& gm, command::EliminateAll c) {
  return gm.sequences().eliminateall(c.player, c.worker, c.x, c.z);
}
Sequence carryOut(GameManager& gm, command::Eliminate c) { return gm.sequences().eliminate(c.player, c.worker, c.at); }
Sequence carryOut(GameManager& gm, command::Wind c) { return gm.sequences().wind(c.player, c.worker, c.by); }
Sequence carryOut(GameManager& gm, command::Collision c) {
  if (PawnManager* worker = gm.worker(c.player, c.worker)) gm.offer(*worker, Step::Collision);
  gm.Hecatex = c.at.x, gm.Hecatez = c.at.z;
  if (!gm.Multiplayer) return {};  // his next tap shows it
  return gm.sequences().collision(c.player, c.worker);
}
Sequence carryOut(GameManager& gm, command::Corner c) { return gm.sequences().corner(c.player, c.worker, c.at); }
Sequence carryOut(GameManager& gm, command::Adonis c) { return gm.sequences().adonis(c.player, c.worker); }
Sequence carryOut(GameManager& gm, command::Ferry c) { return gm.sequences().ferry(c.player, c.worker, c.by); }
Sequence carryOut(GameManager& gm, command::Talus c) { return gm.sequences().talus(c.player, c.worker, c.at); }
void carryOut(GameManager& gm, command::HeroOdysseusSelectCorneredPlayer c) {
  gm.powers().HeroOdysseusSelectCorneredPlayer(c.player, c.worker, c.at);
}

// --- An optional step isn't wanted. When it comes twice, or after the step, there is nothing left to decline.

bool isOpen(const GameManager& gm, std::initializer_list<Step> steps) {
  return gm.activeplayer != -1 && std::ranges::any_of(gm.active().m_Pawns, [&](const PawnManager* w) {
           return w && std::ranges::find(steps, w->Status) != steps.end();
         });
}

void carryOut(GameManager& gm, command::SkipMove) { gm.moves().SkipMove(); }
void carryOut(GameManager& gm, command::SkipBuild) {
  if (isOpen(gm, {Step::Build, Step::BuildDome, Step::Talus})) gm.decline().SkipBuild();
}
void carryOut(GameManager& gm, command::SkipPlacePawn) { gm.decline().SkipPlacePawn(); }
void carryOut(GameManager& gm, command::SkipDestroy) {
  if (isOpen(gm, {Step::Destroy})) gm.decline().decline();
}
void carryOut(GameManager& gm, command::SkipLure) { gm.decline().SkipLure(); }
void carryOut(GameManager& gm, command::SkipSwap) {
  if (isOpen(gm, {Step::Swap, Step::RemoveBlock})) gm.decline().decline();
}
void carryOut(GameManager& gm, command::SkipWhirpool) {
  if (isOpen(gm, {Step::Whirpool})) gm.decline().decline();
}
void carryOut(GameManager& gm, command::SkipImpersonate) {
  // Dionysus may also leave the control that he has just taken.
  const bool controls = gm.GodDionysusEndImpersonate && gm.legal().awaiting(awaits::kDionysusMove);
  if (controls || isOpen(gm, {Step::Impersonate, Step::Adonis, Step::Adonis2})) gm.decline().SkipImpersonate();
}
void carryOut(GameManager& gm, command::AeolusPass) {
  if (isOpen(gm, {Step::Wind, Step::WindLull})) gm.decline().decline();
}
void carryOut(GameManager& gm, command::AeolusLull) {
  if (isOpen(gm, {Step::WindLull})) gm.decline().AeolusLull();
}
void carryOut(GameManager& gm, command::MedusaDoneEliminatingPawn) {
  if (isOpen(gm, {Step::Eliminate})) gm.decline().decline();
}

// --- A power is wanted

void carryOut(GameManager& gm, command::PlacePawn) { gm.powers().PlacePawn(); }
void carryOut(GameManager& gm, command::BuildDome) { gm.powers().BuildDome(); }
void carryOut(GameManager& gm, command::BuildBeforeMove) { gm.powers().BuildBeforeMove(); }
void carryOut(GameManager& gm, command::BothMove) { gm.moves().CastorPolluxBothMove(); }
void carryOut(GameManager& gm, command::BuildAfterAll) { gm.moves().CastorPolluxBuildAfterAll(); }
void carryOut(GameManager& gm, command::BothBuild) { gm.powers().CastorPolluxBothBuild(); }
void carryOut(GameManager& gm, command::AtalantaMoveFast) { gm.moves().AtalantaMoveFast(); }
void carryOut(GameManager& gm, command::GodHermesUsePower) { gm.moves().GodHermesUsePower(); }
void carryOut(GameManager& gm, command::WalkOn) { gm.moves().walkOn(); }
void carryOut(GameManager& gm, command::ManageImpersonate c) { gm.powers().ManageImpersonate(c.player); }
void carryOut(GameManager& gm, command::InitializeTycheDeck) { gm.gods().newTycheDeck(); }
void carryOut(GameManager& gm, command::NextChaosCard c) { gm.gods().showChaosCard(c.slot); }

// --- What both players see

void carryOut(GameManager& gm, command::StopAllFlames) { gm.panel().StopAllFlames(); }
void carryOut(GameManager& gm, command::ClearIndicators c) { gm.choosing().clearForSelection(c.HasNoMoves); }
void carryOut(GameManager& gm, command::ManageSliders c) { gm.choosing().select(c.worker, c.tag, c.at); }
void carryOut(GameManager& gm, command::ChangeTerpsichorePawn c) { gm.choosing().changeTerpsichorePawn(c.worker); }
void carryOut(GameManager& gm, command::Scylla c) { gm.choosing().chooseScylla(c.player, c.worker); }
void carryOut(GameManager& gm, command::Proteus c) { gm.choosing().chooseProteus(c.player, c.worker); }
void carryOut(GameManager& gm, command::ChangeToggle c) { gm.panel().turnAtlasToggle(c.on); }
void carryOut(GameManager&, command::PlaySound c) { playEffect(c.event); }

}  // namespace

}  // namespace step

Sequence carryOut(GameManager& gm, Command command) {
  return std::visit(
      [&gm](auto& one) -> Sequence {
        using Done = decltype(step::carryOut(gm, std::move(one)));
        if constexpr (std::is_void_v<Done>) {
          step::carryOut(gm, std::move(one));
          return {};
        } else {
          return step::carryOut(gm, std::move(one));
        }
      },
      command);
}
