#include "presentation/last_turn.h"

#include <algorithm>

#include "match/model/match.h"
#include "presentation/animation.h"
#include "presentation/marks.h"
#include "runtime/input.h"

void MarkLastTurn(const Match& match) {
  const TurnStart& before = match.m_Game;
  // Who pushed another one away has come, too.
  const auto isNew = [&](Square s) {
    const auto& stood = before.m_Players[std::size_t(match.WhoIsThisPawnOwner(s))].m_Pawns;
    return std::ranges::find(stood, s, &TurnStart::Worker::at) == stood.end();
  };
  eachSquare([&](Square s) {
    const PawnManager* worker = match.workerAt(s);
    const bool came = worker && worker->object().active() && isNew(s);
    if (!came && match.Buildings[s] == before.m_Board[s]) return;
    constexpr float kOnGround = 0.15f;
    runtime::Vec3 place = match.pointOn(s);
    place.y = match.CalculateHeight(match.towerInEngine(s).blocks) + kOnGround;  // around the foot of a dome
    runtime::Object& ring = animation::effectAt(
        match.activeplayer == 0 ? "LastTurnBlueParticleSystem" : "LastTurnRedParticleSystem", place);
    marks::fit(ring);
    marks::paint(ring, match.activeplayer);
  });
}

void LastTurnMark::frameStep() {
  if (std::ranges::any_of(app().input().touches(), &runtime::Touch::isTap)) object().destroy();
}
