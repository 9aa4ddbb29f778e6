#include "match/turn/decline_buttons.h"

#include <algorithm>

#include "engine/api/java_api_impl.h"
#include "match/game_manager.h"
#include "match/services/panel.h"
#include "match/table/god_dealer.h"
#include "match/table/undo.h"
#include "match/turn/build_flow.h"
#include "match/turn/move_flow.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"

using Show = PawnAnimationController;

namespace {

// What the log calls each god's optional step.
struct Label {
  God god;
  const char* text;
};
constexpr Label kLabels[] = {
    {God::Adonis, "AdonisControl"}, {God::Aeolus, "OrientWind"}, {God::Ares, "Destroy"},
    {God::Asteria, "Dome"},         {God::Charybdis, "Token"},   {God::EuropaTalus, "TalusToken"},
    {God::Heracles, "Dome"},        {God::Medea, "RemoveBlock"}, {God::Nemesis, "Swap"},
    {God::Polyphemus, "Dome"},      {God::Theseus, "Eliminate"},
};

const char* labelOf(const GameManager& gm) {
  if (gm.GodDionysusSelectPlayer || gm.GodDionysusEndImpersonate) return "Impersonate";
  const auto found = std::ranges::find(kLabels, gm.active().GodName, &Label::god);
  return found == std::end(kLabels) ? "Build" : found->text;
}

constexpr PowerButton kButtons[] = {PowerButton::SkipWhirlpool,   PowerButton::SkipDestroy, PowerButton::SkipSwap,
                                    PowerButton::SkipRemoveBlock, PowerButton::LeaveWind,   PowerButton::Lull,
                                    PowerButton::Control,         PowerButton::SkipControl, PowerButton::SkipEliminate,
                                    PowerButton::SkipToken};

}  // namespace

void DeclineButtons::decline(std::string_view action) {
  const bool asked = gm.mover() == gm.controller() && gm.legal().contains(action);
  if (asked && !gm.active().isCPU) gm.recordHumanStep(labelOf(gm), action);
  marks::clear({Mark::Hand});
  gm.panel().StopAllFlames();
  for (PowerButton button : kButtons) gm.hideButton(button);
  const int pawnid = gm.activepawn == -1 ? gm.oldactivepawn : gm.activepawn;
  gm.builds().goOn(pawnid);
}

void DeclineButtons::AeolusLull() {
  gm.GodAeolusWindTokenDeployed = false;
  Show::ClearAeolusToken(true);
  Show::StopAeolusWindAnimation();
  decline("Lull");
}

void DeclineButtons::SkipImpersonate() {
  // The engine counts it as a turn: a second one, unless he has taken control and leaves it.
  gm.SkipImpersonateClicked = gm.GodDionysusSelectPlayer;
  decline();
  gm.GodDionysusSelectPlayer = false;
}

// The Siren lures nobody more. Any worker may build now.
void DeclineButtons::SkipLure() {
  gm.hideButton(PowerButton::SkipLure);
  gm.moves().goOn(std::max(gm.activepawn, 0));
}

// --- Builds

void DeclineButtons::SkipBuild() {
  const auto p = std::size_t(gm.activeplayer);
  switch (gm.active().GodName) {
    case God::Hephaestus:  // it stays with the first block
      gm.HephaestusDidntBuildTwice[p] = true;
      return decline("Tile-" + cellOf({gm.GodHephaestusBuiltx, gm.GodHephaestusBuiltz}));
    case God::Heracles:
      if (mayGiveUpDomes()) return giveUpDomes();
      break;
    case God::Polyphemus:  // who has thrown no dome may still do so in another turn
      gm.HeroPolyphemusBuildDomeOver[p] = gm.HeroPolyphemusNumberofDomeBuilt[p] > 0;
      gm.HeroPolyphemusBuildDome[p] = gm.HeroPolyphemusBuildDomeOver[p];
      gm.gods().ShowGodCard();
      break;
    default:
      break;
  }
  decline();
}

// No dome of Heracles stands: his power isn't spent, and he builds like everybody. Where Limus lets him build nothing
// else, he ends his turn so.
bool DeclineButtons::mayGiveUpDomes() const {
  if (!parseAction(gm.lastAction()).is(ActionKind::HeroicBuild)) return false;
  const auto before = gm.api().clone();
  before->undo();
  return LegalActions(*before).first([](const Action& a) { return a.builds(); });
}

void DeclineButtons::giveUpDomes() {
  const auto p = std::size_t(gm.activeplayer);
  gm.undo().takeBackStep();
  gm.HeroHeraclesBuildDome[p] = gm.HeroHeraclesBuildDomeNow[p] = false;
  gm.gods().ShowGodCard();
  gm.hideButton(PowerButton::SkipBuild);
  gm.panel().StopAllFlames();
  for (PawnManager* w : gm.active().m_Pawns) gm.done(*w);
  const PawnManager* moved = gm.workerAt(parseAction(gm.lastAction()).end);  // the other one may have been chosen
  gm.moves().goOn(moved ? moved->pawnid : gm.activepawn);
}

// --- Extra workers

// Gaea doesn't want one. Once nobody is asked any more, the turn in which the dome was built goes on.
void DeclineButtons::SkipPlacePawn() {
  if (gm.activeplayer == -1 || !gm.legal().awaiting(awaits::kGaeaWorker)) return;
  gm.hideButton(PowerButton::SkipPlaceWorker);
  if (gm.m_Players[std::size_t(gm.mover())].isCPU)
    gm.recordComputerStep("PlacePawn", "Pass");
  else
    gm.recordHumanStep("PlacePawn", "Pass");
  if (!gm.GaeaPlayerToPlacePawn.empty()) gm.GaeaPlayerToPlacePawn.erase(gm.GaeaPlayerToPlacePawn.begin());
  if (!gm.legal().awaiting(awaits::kGaeaWorker)) {
    gm.eachWorker([this](PawnManager& w) { gm.done(w); });
    gm.GodGaeaCanPlacePawn = false;
  }
  gm.builds().goOnAfterGaea(gm.activepawn == -1 ? gm.oldactivepawn : gm.activepawn);
}
