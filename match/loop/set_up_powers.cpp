// What gods set up on the board before the workers come, and Tartarus after them.
#include <cmath>

#include "match/game_manager.h"
#include "match/loop/match_start.h"
#include "match/sequences/action_sequences.h"
#include "match/services/turn_clock.h"
#include "match/table/god_dealer.h"
#include "match/turn/hourglass.h"
#include "match/turn/placement.h"
#include "match/turn/power_buttons.h"
#include "presentation/board_effects.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/app.h"

using Show = PawnAnimationController;

// --- The Siren's arrow. To the engine this is a step of its own, in which the other player can only pass.

void MatchStart::setUpSiren() {
  if (gm.activeplayer != -1 || gm.GodSirenDone || gm.NumPawns > 0) return;
  if (gm.Multiplayer && !gm.MultiplayerOrvuStarted) return;
  if (!gm.isPlayingGod(God::Siren)) {
    gm.GodSirenDone = true;
    return;
  }
  if (gm.legal().contains("Pass")) {
    const bool computer = gm.m_Players[std::size_t(gm.mover())].isCPU;
    gm.applyAction("Pass");
    gm.alignHourglass();
    gm.Logger(gm.logLine(computer ? gm.computerName() : "Human", "OrientSiren", "Pass"));
  }
  if (gm.CountDownStarted) return;  // her choice can still be undone
  gm.turnClock().DecrementOnlineTimer();
  if (gm.GameEnd) return;
  if (gm.m_Players[std::size_t(gm.mover())].isCPU) return orientComputersSiren();

  if (!std::exchange(gm.SirenIndicatorsPlayed, true) && gm.MayActHere())
    for (const Square s : kAround)
      Show::SpawnSirenMovementIndicator({gm.gridSize * float(s.x), gm.boardSize + 0.2f, gm.gridSize * float(s.z)},
                                        OrientWind(s));
}

// The arrow points from the tapped square to the middle.
runtime::Sequence MatchStart::orientSiren(Square tapped) {
  const std::string direction = OrientWind({-tapped.x, -tapped.z});
  marks::clear({Mark::SirenArrow});
  if (!gm.legal().contains(direction)) return {};
  gm.singer = gm.mover();
  runtime::Sequence arrow = gm.sequences().firstsirentoken(tapped, gm.singer);
  gm.recordHumanStep("OrientSiren", direction);
  gm.CountDownStarted = true;
  gm.CTC->MadeMove();
  return arrow;
}

void MatchStart::orientComputersSiren() {
  if (gm.legal().any(ActionKind::Place)) return endSirenSetUp();
  if (gm.m_ORVU.OrvuStatus != OrvuIntegration::DONE) return gm.computer().CallOrvu();
  const int siren = gm.mover();
  const Square direction = parseAction(gm.m_ORVU.result).direction;
  gm.start(gm.sequences().firstsirentoken({-direction.x, -direction.z}, siren));
  gm.recordComputerStep("OrientSiren", gm.m_ORVU.result);
  if (gm.mover() != siren) gm.alignHourglass();
  if (gm.legal().any(ActionKind::Place)) endSirenSetUp();
}

void MatchStart::endSirenSetUp() {
  marks::clear({Mark::SirenArrow});
  gm.GodSirenDone = true;
}

// --- The underworld

void MatchStart::setUpHades() {
  if (gm.CountNumberOfGods(God::Hades) == 0 || gm.app().findByTag("HadesEffect")) return;
  Show::SetupHadesWorld();
  gm.startService(gm.effects().HadesAnimation());
}

// --- Squares of fate. Their gods are not offered to players.

namespace {

// One square towards a tap beside it. The marker covers `cells` × `cells` squares.
void slide(const GameManager& gm, runtime::Object* marker, int cells, Square tapped) {
  if (!marker || !tapped.onBoard()) return;
  const float across = float(cells - 1) / 2, beside = across + 1;
  const auto away = [&](int cell, float place) { return std::round(2 * (float(cell) - place / gm.gridSize)) / 2; };
  const runtime::Vec3 at = marker->localPosition();
  const float x = away(tapped.x, at.x), z = away(tapped.z, at.z);
  runtime::Vec3 step;
  if (std::abs(x) == beside && std::abs(z) == across)
    step.x = std::copysign(gm.gridSize, x);
  else if (std::abs(z) == beside && std::abs(x) == across)
    step.z = std::copysign(gm.gridSize, z);
  else
    return;
  marker->setLocalPosition(at + step);
}

runtime::Object& createMarker(GameManager& gm, const std::string& kind, const char* name, float x, float z) {
  runtime::Object& marker = gm.app().createFrom(kind, gm.app().find("Board"));
  marker.setName(name);
  marker.setTag(name);
  marker.setLocalPosition({gm.gridSize * x, gm.boardSize + 0.1f, gm.gridSize * z});
  return marker;
}

}  // namespace

void MatchStart::setUpMoerae() {
  if (!gm.GodAssignedForAll || !gm.GodSirenDone || gm.GodMoeraeDone) return;
  const int player = gm.CheckIfGodisPlaying(God::Moerae);
  if (player == -1) {
    gm.GodMoeraeDone = true;
    gm.placement().showPlaces();
    return;
  }
  if (!std::exchange(gm.GodMoeraeInitialization, true)) {
    runtime::Object& marker = createMarker(gm, gm.m_MoeraeSquare, "MoeraeSquare", 0.5f, 0.5f);
    marker.setLocalAngles({0, -90, 0});
    marker.setActive(gm.isPlayedHere(player));  // nobody else is to know
    gm.m_MoeraeSquareInstance = marker;
    gm.showButton(PowerButton::FateIsSet, gm.isPlayedHere(player));
    gm.gods().ShowGodCard();
    if (gm.m_Players[std::size_t(player)].isCPU) {
      const auto anywhere = [&] { return gm.gridSize * (float(gm.app().chance(4) - 2) + 0.5f); };
      const float x = anywhere(), z = anywhere();
      marker.setLocalPosition({x, marker.localPosition().y, z});
      return gm.powers().confirmMoerae();
    }
  }
}

void MatchStart::setUpTartarus() {
  const int player = gm.CheckIfGodisPlaying(God::Tartarus);
  if (player == -1) {
    gm.GodTartarusDone = true;
    return;
  }
  if (!std::exchange(gm.GodTartarusInitialization, true)) {
    Square free;
    do free = {gm.app().chance(5) - 2, gm.app().chance(5) - 2};
    while (gm.workerAt(free));
    runtime::Object& marker = createMarker(gm, gm.m_TartarusSquare, "TartarusSquare", float(free.x), float(free.z));
    marker.setActive(gm.isPlayedHere(player));
    gm.m_TartarusSquareInstance = marker;
    gm.showButton(PowerButton::AbyssIsSet, gm.isPlayedHere(player));
    gm.gods().ShowGodCard();
    if (gm.m_Players[std::size_t(player)].isCPU) return gm.powers().confirmTartarus();
  }
}

void MatchStart::tapped(Square s) {
  if (!gm.GodSirenDone) {
    if (s != Square{0, 0} && s.touches({0, 0})) gm.perform(command::FirstSirenToken{s});
  } else if (!gm.GodMoeraeDone) {
    slide(gm, gm.m_MoeraeSquareInstance, 2, s);
  } else if (const std::optional<God> there = gm.WhoIsThere(s); !there || *there == God::Hecate) {
    slide(gm, gm.m_TartarusSquareInstance, 1, s);
  }
}
