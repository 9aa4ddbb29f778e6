// Where the Moerae and Tartarus confirm their hidden squares. Neither is offered to players.
#include <algorithm>
#include <cmath>

#include "match/game_manager.h"
#include "match/services/online.h"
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

// The square of fate lies on the corner where four squares meet.
void readFate(GameManager& gm) {
  if (!gm.m_MoeraeSquareInstance) return;
  const runtime::Object& marker = *gm.m_MoeraeSquareInstance;
  gm.GodMoeraeWin1 = squareAt(gm, marker, 0.5f, 0.5f);
  gm.GodMoeraeWin2 = squareAt(gm, marker, 0.5f, -0.5f);
  gm.GodMoeraeWin3 = squareAt(gm, marker, -0.5f, 0.5f);
  gm.GodMoeraeWin4 = squareAt(gm, marker, -0.5f, -0.5f);
}

}  // namespace

// Online the squares travel with the command.
void PowerButtons::GodMoeraeSetDone(bool doit) {
  if (!gm.Multiplayer || !doit) readFate(gm);
  if (gm.Multiplayer && !doit) {
    std::vector<CmdValue> coordinates;
    for (const Square s : {gm.GodMoeraeWin1, gm.GodMoeraeWin2, gm.GodMoeraeWin3, gm.GodMoeraeWin4}) {
      coordinates.emplace_back(float(s.x));
      coordinates.emplace_back(float(s.z));
    }
    return gm.online().send(Cmd::GodMoeraeSetDone, std::move(coordinates));
  }
  gm.hideButton("GodMoeraeDone");
  gm.GodMoeraeDone = true;
  if (gm.m_MoeraeSquareInstance) gm.m_MoeraeSquareInstance->setActive(false);
}

void PowerButtons::GodTartarusSetDone(bool doit) {
  if (gm.m_TartarusSquareInstance && (!gm.Multiplayer || !doit))
    gm.GodTartatusLose = squareAt(gm, *gm.m_TartarusSquareInstance, 0, 0);
  if (gm.Multiplayer && !doit)
    return gm.online().send(Cmd::GodTartarusSetDone, {float(gm.GodTartatusLose.x), float(gm.GodTartatusLose.z)});
  gm.hideButton("GodTartarusDone");
  gm.gods().ShowGodCard();
  gm.GodTartarusDone = true;
  if (gm.m_TartarusSquareInstance) gm.m_TartarusSquareInstance->setActive(false);
}

void PowerButtons::ShowMoeraeSquare() {
  if (!gm.m_MoeraeSquareInstance) return;
  runtime::Object& marker = *gm.m_MoeraeSquareInstance;
  const bool shown = !marker.activeSelf();
  marker.setActive(shown);
  gm.panel().setCaption("GodMoeraeShowFateSquare", shown ? "Hide Fate" : "Show Fate");
  if (!shown) return;
  int highest = 0;
  for (const Square s : {gm.GodMoeraeWin1, gm.GodMoeraeWin2, gm.GodMoeraeWin3, gm.GodMoeraeWin4})
    if (s.onBoard()) highest = std::max(highest, gm.Buildings[s]);
  const runtime::Vec3 at = marker.position();
  marker.setPosition({at.x, gm.CalculateHeight(highest) + 0.1f, at.z});
}
