#include "match/services/power_button.h"

#include "match/game_manager.h"
#include "match/turn/move_flow.h"
#include "match/turn/power_buttons.h"
#include "runtime/enumerators.h"
#include "runtime/words.h"

namespace {

template <class Command>
void perform(GameManager& gm) {
  gm.perform(Command{});
}

bool controls(const GameManager& gm) { return gm.GodDionysusEndImpersonate; }
bool buildsHeroicDome(const GameManager& gm) {
  return gm.activeplayer != -1 && gm.HeroHeraclesBuildDomeNow[std::size_t(gm.activeplayer)];
}

using B = PowerButton;
constexpr PowerButtonRow kRows[] = {
    {B::EndMove, "GodArtemisSkipMove", runtime::Words("END\nMOVE"), [](GameManager& gm) { gm.moves().endMove(); }},
    {B::DomeToggle, "GodAtlasBuildDome", runtime::Words("BUILD\nDOME"), nullptr},
    {B::SkipBuild, "GodDemeterPoseidonSkipBuild", runtime::Words("SKIP\nBUILD"), perform<command::SkipBuild>,
     buildsHeroicDome},
    {B::SkipDestroy, "GodAresSkipDestroy", runtime::Words("KEEP\nBLOCKS"), perform<command::SkipDestroy>},
    {B::Control, "GodDionysusSelect", runtime::Words("CONTROL\nOPPONENT"),
     [](GameManager& gm) { gm.powers().ImpersonatePlayer(); }},
    {B::SkipControl, "GodDionysusSkipSelect", runtime::Words("SKIP\nCONTROL"), perform<command::SkipImpersonate>,
     controls},
    {B::SkipEliminate, "GodMedusaEliminatePawn", runtime::Words("SPARE\nWORKER"),
     perform<command::MedusaDoneEliminatingPawn>},
    {B::BuildBefore, "HeroAchillesBuildBeforeMove", runtime::Words("BUILD\nFIRST"), perform<command::BuildBeforeMove>},
    {B::BuildDome, "HeroHeraclesBuildDome", runtime::Words("BUILD\nDOME"), perform<command::BuildDome>},
    {B::SkipWhirlpool, "GodCharybdisSkipWhirpool", runtime::Words("SKIP\nWHIRLPOOL"), perform<command::SkipWhirpool>},
    {B::RunOn, "GodHermesUsePower", runtime::Words("USE\nPOWER"), perform<command::GodHermesUsePower>},
    {B::SkipSwap, "GodNemesisSkipSwap", runtime::Words("SKIP\nSWAP"), perform<command::SkipSwap>},
    {B::SkipRemoveBlock, "HeroMedeaRemoveBlock", runtime::Words("KEEP\nBLOCKS"), perform<command::SkipSwap>},
    {B::SkipLure, "GodSirenSkipLure", runtime::Words("SKIP\nLURE"), perform<command::SkipLure>},
    {B::FateIsSet, "GodMoeraeDone", runtime::Words("DONE"), [](GameManager& gm) { gm.powers().confirmMoerae(); }},
    {B::SkipPlaceWorker, "HeroJasonSkipPlacePawn", runtime::Words("NO NEW\nWORKER"), perform<command::SkipPlacePawn>},
    {B::SkipToken, "GodEuropaTalusSkipPlaceToken", runtime::Words("SKIP\nTALUS"), perform<command::SkipBuild>},
    {B::AbyssIsSet, "GodTartarusDone", runtime::Words("DONE"), [](GameManager& gm) { gm.powers().confirmTartarus(); }},
    {B::PlaceWorker, "HeroJasonPlacePawn", runtime::Words("PLACE\nWORKER"), perform<command::PlacePawn>},
    {B::MoveFast, "HeroAtalantaMoveFast", runtime::Words("USE\nPOWER"), perform<command::AtalantaMoveFast>},
    {B::ShowFate, "GodMoeraeShowFateSquare", runtime::Words("SHOW\nFATE"),
     [](GameManager& gm) { gm.powers().ShowMoeraeSquare(); }},
    {B::AllMove, "CastorPolluxBothMove", runtime::Words("BOTH\nMOVE"), perform<command::BothMove>},
    {B::AllBuild, "CastorPolluxBothBuild", runtime::Words("BOTH\nBUILD"), perform<command::BothBuild>},
    {B::Lull, "GodAeolusLull", runtime::Words("CALM\nWIND"), perform<command::AeolusLull>},
    {B::LeaveWind, "GodAeolusPass", runtime::Words("KEEP\nWIND"), perform<command::AeolusPass>},
    {B::Resign, "Resign", runtime::Words("RESIGN"), perform<command::Resign>},
};

constexpr bool inOrder() {
  for (std::size_t i = 0; i < std::size(kRows); ++i)
    if (kRows[i].button != PowerButton(i)) return false;
  return true;
}
static_assert(inOrder() && std::size(kRows) == runtime::countOf<PowerButton>(), "a button has no row");

}  // namespace

std::span<const PowerButtonRow> powerButtons() { return kRows; }
const PowerButtonRow& rowOf(PowerButton button) { return kRows[std::size_t(button)]; }
