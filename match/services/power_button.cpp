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

using B = PowerButton;
constexpr PowerButtonRow kRows[] = {
    {B::EndMove, "GodArtemisSkipMove", {"END\nMOVE", "FINE\nMOVIMENTO"}, [](GameManager& gm) { gm.moves().endMove(); }},
    {B::DomeToggle, "GodAtlasBuildDome", {"BUILD\nDOME", "COSTRUISCI\nCUPOLA"}, nullptr},
    {B::SkipBuild, "GodDemeterPoseidonSkipBuild", {"SKIP\nBUILD", "NON\nCOSTRUIRE"}, perform<command::SkipBuild>},
    {B::SkipDestroy, "GodAresSkipDestroy", {"KEEP\nBLOCKS", "LASCIA I\nBLOCCHI"}, perform<command::SkipDestroy>},
    {B::Control,
     "GodDionysusSelect",
     {"CONTROL\nOPPONENT", "CONTROLLA\nAVVERSARIO"},
     [](GameManager& gm) { gm.powers().ImpersonatePlayer(); }},
    {B::SkipControl, "GodDionysusSkipSelect", {"SKIP\nCONTROL", "RINUNCIA"}, perform<command::SkipImpersonate>},
    {B::SkipEliminate,
     "GodMedusaEliminatePawn",
     {"SPARE\nWORKER", "RISPARMIA\nLAVORATORE"},
     perform<command::MedusaDoneEliminatingPawn>},
    {B::BuildBefore,
     "HeroAchillesBuildBeforeMove",
     {"BUILD\nFIRST", "COSTRUISCI\nPRIMA"},
     perform<command::BuildBeforeMove>},
    {B::BuildDome, "HeroHeraclesBuildDome", {"BUILD\nDOME", "COSTRUISCI\nCUPOLA"}, perform<command::BuildDome>},
    {B::SkipWhirlpool,
     "GodCharybdisSkipWhirpool",
     {"SKIP\nWHIRLPOOL", "NO\nMULINELLO"},
     perform<command::SkipWhirpool>},
    {B::RunOn, "GodHermesUsePower", {"USE\nPOWER", "USA\nPOTERE"}, perform<command::GodHermesUsePower>},
    {B::SkipSwap, "GodNemesisSkipSwap", {"SKIP\nSWAP", "NON\nSCAMBIARE"}, perform<command::SkipSwap>},
    {B::SkipRemoveBlock, "HeroMedeaRemoveBlock", {"KEEP\nBLOCKS", "LASCIA I\nBLOCCHI"}, perform<command::SkipSwap>},
    {B::SkipLure, "GodSirenSkipLure", {"SKIP\nLURE", "NON\nATTIRARE"}, perform<command::SkipLure>},
    {B::FateIsSet, "GodMoeraeDone", {"DONE", "FATTO"}, [](GameManager& gm) { gm.powers().confirmMoerae(); }},
    {B::SkipPlaceWorker,
     "HeroJasonSkipPlacePawn",
     {"NO NEW\nWORKER", "NESSUN\nLAVORATORE"},
     perform<command::SkipPlacePawn>},
    {B::SkipToken, "GodEuropaTalusSkipPlaceToken", {"SKIP\nTALUS", "SENZA\nTALO"}, perform<command::SkipBuild>},
    {B::AbyssIsSet, "GodTartarusDone", {"DONE", "FATTO"}, [](GameManager& gm) { gm.powers().confirmTartarus(); }},
    {B::PlaceWorker, "HeroJasonPlacePawn", {"PLACE\nWORKER", "PIAZZA\nLAVORATORE"}, perform<command::PlacePawn>},
    {B::MoveFast, "HeroAtalantaMoveFast", {"USE\nPOWER", "USA\nPOTERE"}, perform<command::AtalantaMoveFast>},
    {B::ShowFate,
     "GodMoeraeShowFateSquare",
     {"SHOW\nFATE", "MOSTRA\nFATO"},
     [](GameManager& gm) { gm.powers().ShowMoeraeSquare(); }},
    {B::AllMove, "CastorPolluxBothMove", {"BOTH\nMOVE", "MUOVI\nENTRAMBI"}, perform<command::BothMove>},
    {B::AllBuild, "CastorPolluxBothBuild", {"BOTH\nBUILD", "COSTRUISCI\nCON DUE"}, perform<command::BothBuild>},
    {B::Lull, "GodAeolusLull", {"CALM\nWIND", "CALMA\nVENTO"}, perform<command::AeolusLull>},
    {B::LeaveWind, "GodAeolusPass", {"KEEP\nWIND", "LASCIALO\nSOFFIARE"}, perform<command::AeolusPass>},
    {B::Resign, "Resign", {"RESIGN", "ARRENDITI"}, perform<command::Resign>},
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
