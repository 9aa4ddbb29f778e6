#include "presentation/marks.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "match/model/match.h"
#include "presentation/afflictions.h"
#include "presentation/animation.h"
#include "presentation/build_effects.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/power_marks.h"
#include "runtime/particles.h"

using namespace animation;

namespace {

// The tag that all marks of a kind carry; empty: they are known by their component.
std::string_view tagOf(Mark mark) {
  switch (mark) {
    case Mark::Movement:
      return "MovementIndicator";
    case Mark::Arrow:
      return "ArrowSelectIndicator";
    case Mark::Hand:
      return "GodHandIndicator";
    case Mark::Destroy:
      return "DestroyIndicator";
    case Mark::BiaKill:
      return "BiaKillIndicator";
    case Mark::Scylla:
      return "ScyllaIndicator";
    case Mark::Nemesis:
      return "NemesisIndicator";
    case Mark::Proteus:
      return "ProteusIndicator";
    case Mark::AeolusArrow:
      return "AeolusMovementIndicator";
    case Mark::SirenArrow:
      return "SirenMovementIndicator";
    case Mark::Adonis:
      return "AdonisEffect";
    case Mark::Aphrodite:
      return "AphroditeEffect";
    case Mark::Athena:
      return "AthenaEffect";
    case Mark::Hera:
      return "HeraEffect";
    case Mark::Hippolyta:
      return "HippolytaEffect";
    case Mark::Limus:
      return "LimusEffect";
    case Mark::Pan:
      return "PanEffect";
    case Mark::Persephone:
      return "PersephoneEffect";
    case Mark::CastorPollux:
    case Mark::Dionysus:
    case Mark::Eris:
    case Mark::Eros:
    case Mark::Graeae:
    case Mark::Hypnus:
    case Mark::Poseidon:
      return "";
  }
  return "";
}

template <class Effect>
void finishAll() {
  for (Effect* effect : App::current().allComponents<Effect>()) effect->Finish();
}
template <class Effect>
void destroyAll() {
  for (Effect* effect : App::current().allComponents<Effect>()) effect->object().destroy();
}

// Those that hang on a worker leave it as it was.
void clearByComponent(Mark mark) {
  switch (mark) {
    case Mark::CastorPollux:
      return finishAll<CastorAndPolluxEffect>();
    case Mark::Dionysus:
      return finishAll<DionysusDrunkEffect>();
    case Mark::Graeae:
      return finishAll<GraeaeEyeEffect>();
    case Mark::Eris:
      return destroyAll<ErisAppleEffect>();
    case Mark::Eros:
      return destroyAll<ErosHeartEffect>();
    case Mark::Hypnus:
      for (HypnusEffect* swirl : App::current().allComponents<HypnusEffect>()) swirl->object().parent()->destroy();
      return;
    case Mark::Poseidon:
      for (auto* wave : App::current().allComponents<PoseidonWaveAnimation>()) letFade(wave->object());
      return;
    default:
      return;
  }
}

// Of a barrier that falls.
void burst(std::string_view tag, const char* effect) {
  for (runtime::Object* mark : App::current().allByTag(tag)) {
    effectAt(effect, mark->position());
    mark->destroy();
  }
}

}  // namespace

void marks::fit(runtime::Object& mark) {
  constexpr float kRoofs[] = {1, 0.95f, 0.8f, 0.62f, 0.6f};  // after so many floors
  const Match* match = Match::current();
  if (!match) return;
  const Square s{int(std::lround(mark.position().x / match->gridSize)),
                 int(std::lround(mark.position().z / match->gridSize))};
  if (!s.onBoard()) return;
  for (auto* part : mark.allInChildren<runtime::ParticleSystem>())
    part->scale = kRoofs[std::clamp(match->Buildings[s], 0, 4)];
}

void marks::paint(runtime::Object& mark, int player) {
  const Match* match = Match::current();
  if (!match || std::size_t(player) >= match->m_Players.size()) return;
  const runtime::Color own = match->m_Players[std::size_t(player)].PlayerColor;
  if (own.a == 0) return;  // the other device hasn't told it yet
  for (auto* part : mark.allInChildren<runtime::ParticleSystem>())
    part->startColor = {own.r, own.g, own.b, part->startColor.a};
}

void marks::clear(std::initializer_list<Mark> kinds) {
  for (const Mark mark : kinds) {
    if (tagOf(mark).empty())
      clearByComponent(mark);
    else
      destroyByTag(tagOf(mark));
  }
}

void marks::clearTurn() {
  clear({Mark::Movement,  Mark::Arrow,        Mark::Hand,    Mark::Destroy,     Mark::BiaKill,
         Mark::Scylla,    Mark::Nemesis,      Mark::Proteus, Mark::AeolusArrow, Mark::SirenArrow,
         Mark::Athena,    Mark::CastorPollux, Mark::Eros,    Mark::Graeae,      Mark::Hera,
         Mark::Hippolyta, Mark::Limus,        Mark::Pan,     Mark::Persephone,  Mark::Poseidon});
  PawnAnimationController::StopSirenWindAnimation();
}

void marks::fade(std::initializer_list<Mark> kinds) {
  for (const Mark mark : kinds) {
    if (mark == Mark::Athena)
      burst("AthenaEffect", "AthenaDeactivateParticleEffect");
    else if (mark == Mark::Hippolyta)
      burst("HippolytaEffect", "HippolytaDeactivateParticleEffect");
    else if (tagOf(mark).empty())
      clearByComponent(mark);
    else
      letFadeByTag(tagOf(mark));
  }
}
