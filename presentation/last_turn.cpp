#include "presentation/last_turn.h"

#include <algorithm>

#include "match/model/match.h"
#include "presentation/animation.h"
#include "presentation/marks.h"
#include "runtime/input.h"

void MarkLastTurn(const Match& match) {
  const TurnStart& before = match.m_Game;
  const auto stoodThere = [&](Square s) {
    return std::ranges::any_of(before.m_Players, [&](const TurnStart::Seat& seat) {
      return std::ranges::find(seat.m_Pawns, s) != seat.m_Pawns.end();
    });
  };
  eachSquare([&](Square s) {
    const PawnManager* worker = match.workerAt(s);
    const bool came = worker && worker->object().active() && !stoodThere(s);
    if (!came && match.Buildings[s] == before.m_Board[s]) return;
    constexpr float kOnGround = 0.15f;
    runtime::Vec3 place = match.pointOn(s);
    place.y = match.CalculateHeight(match.towerInEngine(s).blocks) + kOnGround;  // around the foot of a dome
    marks::fit(animation::effectAt(match.activeplayer == 0 ? "LastTurnBlueParticleSystem" : "LastTurnRedParticleSystem",
                                   place));
  });
}

void LastTurnMark::frameStep() {
  if (std::ranges::any_of(app().input().touches(), &runtime::Touch::isTap)) object().destroy();
}
