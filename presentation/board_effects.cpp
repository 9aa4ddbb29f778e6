// On which squares the marks of the passive powers stand, the underworld's bursts, and the card that Tyche draws.
#include "presentation/board_effects.h"

#include <cmath>

#include "match/catalogue/cards.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"

using Show = PawnAnimationController;
using runtime::seconds;

namespace {

constexpr float kAbove = 0.3f;  // Pan's leaves float

bool hasCoin(const Match& gm, Square s) {
  return gm.tokens().CheckForInspirationToken(s) || gm.tokens().CheckForTalusToken(s);
}

// The eight squares around a worker, as far as they are on the board.
template <class Visit>
void around(const PawnManager& worker, Visit visit) {
  for (const Square by : kAround)
    if (const Square s = worker.square() + by; s.onBoard()) visit(s);
}

// Squares get one mark each, however many workers reach them.
class Marks {
 public:
  void add(Square s) { marked_[s] = true; }
  // False: there are none.
  template <class Mark>
  bool show(Mark mark) const {
    bool any = false;
    eachSquare([&](Square s) {
      if (!marked_[s]) return;
      mark(s);
      any = true;
    });
    return any;
  }

 private:
  PerSquare<bool> marked_;
};

}  // namespace

void BoardEffects::PlayLimusEffect(int playerid) {
  marks::clear({Mark::Limus});
  const Player& limus = gm.m_Players[std::size_t(Match::other(playerid))];
  if (limus.GodName != God::Limus) return;
  Marks marks;
  for (const PawnManager* worker : limus.m_Pawns)
    around(*worker, [&](Square s) {
      const std::optional<God> there = gm.WhoIsThere(s);
      if (gm.Buildings[s] <= 2 && !gm.tokens().CheckForTalusToken(s) && (!there || there == God::Zeus)) marks.add(s);
    });
  marks.show([&](Square s) { Show::SpawnLimusAbility(gm.pointOn(s, 0.1f)); });
}

// Towers at the edge where a step up would win but for her.
void BoardEffects::PlayHeraEffect() {
  if (!gm.isPlayingGod(God::Hera)) return;
  Marks marks;
  for (const Action& a : gm.legal())
    if (a.moves() && a.end.onEdge() && gm.Buildings[a.end] == 3 && !hasCoin(gm, a.end) && !gm.workerAt(a.end))
      marks.add(a.end);
  if (marks.show([&](Square s) { Show::SpawnHeraAbility(gm.pointOn(s)); })) playEffect("event:/SFX/Hazardous/Hera");
}

// Where a step down from the second level wins.
void BoardEffects::PlayPanEffect(int playerid) {
  const Player& pan = gm.m_Players[std::size_t(playerid)];
  if (pan.GodName != God::Pan) return;
  // A whirlpool carries on, unless its twin is taken or still to be placed.
  const auto carriesOn = [&](Square s) {
    const Square twin = gm.tokens().CheckForOtherWhirpoolToken(s);
    return gm.tokens().CheckForWhirpoolToken(s) && gm.GodCharybdisWhirpools[std::size_t(playerid)] == 0 &&
           !(twin.onBoard() && gm.workerAt(twin));
  };
  Marks marks;
  for (const PawnManager* worker : pan.m_Pawns)
    if (gm.Buildings[worker->square()] == 2)
      around(*worker, [&](Square s) {
        const bool forbidden = s.onEdge() && gm.m_Players[std::size_t(Match::other(playerid))].GodName == God::Hera;
        if (gm.Buildings[s] == 0 && !forbidden && !hasCoin(gm, s) && !carriesOn(s) && !gm.workerAt(s)) marks.add(s);
      });
  if (marks.show([&](Square s) { Show::SpawnPanAbility(gm.pointOn(s, kAbove)); }))
    playEffect("event:/SFX/Musical/Pan_Bush");
}

// What an ordinary step would reach but for her.
void BoardEffects::PlayHippolytaEffect(int playerid) {
  marks::clear({Mark::Hippolyta});
  const PawnManager* worker = gm.worker(playerid, gm.activepawn);
  if (!gm.isPlayingGod(God::Hippolyta) || !worker) return;
  const Square from = worker->square();
  Marks marks;
  around(*worker, [&](Square s) {
    const bool ordinary =
        gm.Buildings[s] <= 3 && gm.Buildings[s] <= gm.Buildings[from] + 1 && !hasCoin(gm, s) && !gm.workerAt(s);
    if (ordinary && !gm.checks().CheckIfMovementValid(gm.activeplayer, gm.activepawn, from, s - from)) marks.add(s);
  });
  if (marks.show([&](Square s) { Show::SpawnHippolytaAbility(gm.pointOn(s), true); }))
    playEffect("event:/SFX/Hazardous/Hippolyta");
}

runtime::Sequence BoardEffects::HadesAnimation() {
  for (;;) {
    Show::PlayHadesLavaBurstAnimation();
    co_await seconds(1 + gm.app().random(0, 5));
  }
}

runtime::Sequence BoardEffects::ShowCardDrawn(int id) {
  const auto* cards = gm.app().findComponent<Cards>();
  runtime::Ref<runtime::Object> card;
  if (cards && id >= 0 && std::size_t(id) < cards->GodCards.size()) card = cards->GodCards[std::size_t(id)];
  if (card) {
    constexpr float kWidth = runtime::App::kScreenWidth, kRatio = 1.7140266f;
    const runtime::Vec2 size{std::nearbyint(kWidth / 7), std::nearbyint(kRatio * kWidth / 7)};
    card->setActive(true);
    auto& box = *card->get<runtime::Box>();
    box.pivot = {0, 1};
    box.size = size;
    box.setAnchored({kWidth / 12, -gm.app().screenHeight() / 20 - 1.1f * size.y});
  }
  co_await seconds(2);
  if (card) card->setActive(false);
}
