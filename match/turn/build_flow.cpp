#include "match/turn/build_flow.h"

#include <algorithm>
#include <vector>

#include "match/game_manager.h"
#include "match/loop/computer_turn.h"
#include "match/services/panel.h"
#include "match/table/god_dealer.h"
#include "match/turn/follow_ups.h"
#include "match/turn/hourglass.h"
#include "match/turn/turn_change.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"

using Show = PawnAnimationController;

void BuildFlow::FinishBuild(int playerid, int pawnid, Square built) {
  if (const int owner = gm.tokens().DestroyWhirpoolToken(built, true); owner != -1)
    ++gm.GodCharybdisWhirpools[std::size_t(owner)];
  if (gm.towerInEngine(built).dome) gm.Buildings[built] = 4;  // on a low tower too
  noteBuild(gm, {playerid, pawnid, built});
  goOn(pawnid);
}

void BuildFlow::FinishDestroy(int playerid, int pawnid) { endTurn(gm.worker(playerid, pawnid)); }

// --- What comes next

void BuildFlow::goOn(int pawnid) {
  for (PowerButton button : {PowerButton::BuildDome, PowerButton::DomeToggle, PowerButton::SkipBuild})
    gm.hideButton(button);
  if (gm.GameEnd) return;
  if (gm.legal().awaiting(awaits::kGaeaWorker)) return offerWorker();
  PawnManager* builder = gm.worker(gm.activeplayer, pawnid);
  if (petrifies() || offerControl(builder)) return;
  if (builder && gm.mover() == gm.controller() && openFollowUp(gm, *builder)) return;
  if (!newTycheDeck()) endTurn(builder);
}

void BuildFlow::goOnAfterGaea(int pawnid) {
  gm.gods().ShowGodCard();
  goOn(pawnid);
  // A computer's turn has ended in that call, and in the next one nothing is done yet.
  if (!gm.CountDownStarted && !gm.OrvuUndoDone && gm.mover() == gm.activeplayer) gm.offerUndo();
}

void BuildFlow::endTurn(PawnManager* builder) {
  if (builder) gm.done(*builder);
  marks::clear({Mark::Poseidon});
  gm.letGo();
  gm.endTurn();
}

// Gaea adds a worker next to a dome, in whosever turn it was built. The turn goes on afterwards.
void BuildFlow::offerWorker() {
  if (PawnManager* worker = gm.activeWorker()) worker->setStep(Step::PlacePawn);
  gm.panel().StopAllFlames();
  const bool here = gm.MayActHere();
  if (!here && !gm.Multiplayer) return;
  gm.showButton(PowerButton::SkipPlaceWorker, here && !gm.legal().onlyPass());
  if (gm.CTC->player != gm.mover()) gm.CTC->TogglePlayerCPU(true, true);
}

// Medusa turns lower neighbours to stone. The engine has done it already: they stand on our board only.
bool BuildFlow::petrifies() {
  if (gm.active().GodName != God::Medusa || gm.GodMedusaDone) return false;
  std::vector<int> workers, x, z;
  const int opponent = Match::other(gm.activeplayer);
  for (const PawnManager* victim : gm.m_Players[std::size_t(opponent)].m_Pawns) {
    if (!victim || gm.ownerInEngine(victim->square()) == opponent) continue;
    const auto touches = [&](const auto& w) { return w && w->square().touches(victim->square()); };
    const auto by = std::ranges::find_if(gm.active().m_Pawns, touches);
    if (by == gm.active().m_Pawns.end()) continue;
    const Square offset = victim->square() - (*by)->square();
    workers.push_back((*by)->pawnid);
    x.push_back(offset.x);
    z.push_back(offset.z);
  }
  if (workers.empty()) return false;
  gm.GodMedusaDone = true;
  if (gm.speaksFor(gm.activeplayer)) gm.perform(command::EliminateAll{gm.activeplayer, workers, x, z});
  return true;
}

// After a complete tower Dionysus may play the opponent's workers, after a tower built so once more.
bool BuildFlow::offerControl(PawnManager* builder) {
  if (!gm.legal().awaiting(awaits::kDionysusMove) || gm.legal().onlyPass()) return false;
  gm.GodDionysusSelectPlayer = true;
  gm.panel().setCaption(PowerButton::SkipControl, rowOf(PowerButton::SkipControl).caption);
  gm.showButton(PowerButton::Control);
  gm.showButton(PowerButton::SkipControl);
  if (builder) gm.done(*builder, Step::Impersonate);
  if (builder && !gm.active().isCPU) builder->ManageSliders();
  if (gm.Singleplayer && gm.active().isCPU) {
    gm.start(gm.computerTurn().AIImpersonate());
    gm.letGo();
  }
  return true;
}

// With the last card of her deck Tyche draws a new one and plays again.
bool BuildFlow::newTycheDeck() {
  if (gm.active().StaticGodName != God::Tyche || !gm.TycheCardsDeck) return false;
  const auto card = std::size_t(gm.TycheCardsIndex);
  if (card >= gm.TycheCardsDeck->size() || (*gm.TycheCardsDeck)[card].GodName != "Tyche") return false;
  gm.perform(command::InitializeTycheDeck{});
  gm.letGo();
  gm.turn().ChangePlayer(TurnChange::kEnds, gm.activeplayer);
  return true;
}
