// Where the Moerae and Tartarus confirm their hidden squares. Neither is offered to players.
#include <algorithm>
#include <cmath>

#include "match/game_manager.h"
#include "match/services/panel.h"
#include "match/table/god_dealer.h"
#include "match/turn/power_buttons.h"

namespace {

// Halves go to the even neighbour.
Square squareAt(const GameManager& gm, const runtime::Object& marker, float dx, float dz) {
  const runtime::Vec3 at = marker.position();
  const auto nearest = [&](float v) { return int(std::nearbyint(v / gm.gridSize)); };
  return {nearest(at.x + dx), nearest(at.z + dz)};
}

}  // namespace

// The square of fate lies on the corner where four squares meet.
void PowerButtons::confirmMoerae() {
  if (!gm.m_MoeraeSquareInstance) return;
  const auto square = [&](float dx, float dz) { return squareAt(gm, *gm.m_MoeraeSquareInstance, dx, dz); };
  gm.perform(
      command::GodMoeraeSetDone{square(0.5f, 0.5f), square(0.5f, -0.5f), square(-0.5f, 0.5f), square(-0.5f, -0.5f)});
}

void PowerButtons::GodMoeraeSetDone() {
  gm.hideButton(PowerButton::FateIsSet);
  gm.GodMoeraeDone = true;
  if (gm.m_MoeraeSquareInstance) gm.m_MoeraeSquareInstance->setActive(false);
}

void PowerButtons::confirmTartarus() {
  if (!gm.m_TartarusSquareInstance) return;
  gm.perform(command::GodTartarusSetDone{squareAt(gm, *gm.m_TartarusSquareInstance, 0, 0)});
}

void PowerButtons::GodTartarusSetDone() {
  gm.hideButton(PowerButton::AbyssIsSet);
  gm.gods().ShowGodCard();
  gm.GodTartarusDone = true;
  if (gm.m_TartarusSquareInstance) gm.m_TartarusSquareInstance->setActive(false);
}

void PowerButtons::ShowMoeraeSquare() {
  if (!gm.m_MoeraeSquareInstance) return;
  runtime::Object& marker = *gm.m_MoeraeSquareInstance;
  const bool shown = !marker.activeSelf();
  marker.setActive(shown);
  gm.panel().setCaption(PowerButton::ShowFate,
                        shown ? runtime::Words("HIDE\nFATE") : rowOf(PowerButton::ShowFate).caption);
  if (!shown) return;
  int highest = 0;
  for (const Square s : {gm.GodMoeraeWin1, gm.GodMoeraeWin2, gm.GodMoeraeWin3, gm.GodMoeraeWin4})
    if (s.onBoard()) highest = std::max(highest, gm.Buildings[s]);
  const runtime::Vec3 at = marker.position();
  marker.setPosition({at.x, gm.CalculateHeight(highest) + 0.1f, at.z});
}
