// Powers in force: marks on the squares that they close or open, rings of small things around workers that they bind.
#include "presentation/power_marks.h"

#include "presentation/animation.h"
#include "presentation/pawn_animation_controller.h"

using namespace animation;
using runtime::App;
using runtime::nextFrame;

namespace {

constexpr Vec3 kOnGround{0, 0.1f, 0};

runtime::Sequence mark(const char* name, Vec3 point) {
  effectAt(name, point);
  return over();
}

runtime::Sequence bind(const char* ring, runtime::Object& one, runtime::Object& other) {
  effectOn(meshChild(one), ring);
  effectOn(meshChild(other), ring);
  return over();
}

// Each mark of a barrier that falls bursts, one after the other.
runtime::Sequence burst(std::string_view tag, const char* name) {
  std::vector<Ref<runtime::Object>> marks;
  for (runtime::Object* found : App::current().allByTag(tag)) marks.emplace_back(found);
  for (const Ref<runtime::Object>& found : marks) {
    if (!found) continue;
    effectAt(name, found->position());
    found->destroy();
    co_await nextFrame();
  }
}

}  // namespace

using Show = PawnAnimationController;
using runtime::Sequence;

Sequence Show::SpawnHeraAbility(Vec3 point) { return mark("HeraParticleSystem", point + kOnGround); }
Sequence Show::SpawnLimusAbility(Vec3 point) { return mark("LimusEffectParticleSystem", point); }
Sequence Show::SpawnPanAbility(Vec3 point) { return mark("PanEffectParticleSystem", point); }
Sequence Show::SpawnPersephoneAbility(Vec3 point) { return mark("PersephoneButterflyEffect", point); }
Sequence Show::SpawnHippolytaAbility(Vec3 point, bool activate) {
  return mark(activate ? "HippolytaActivateParticleEffect" : "HippolytaDeactivateParticleEffect", point + kOnGround);
}
Sequence Show::SpawnAthenaAbility(Vec3 point, bool activate) {
  return mark(activate ? "AthenaActivateParticleEffect" : "AthenaDeactivateParticleEffect", point);
}

Sequence Show::ClearHeraAbility(bool immediate) { return clear("HeraEffect", immediate); }
Sequence Show::ClearLimusAbility(bool immediate) { return clear("LimusEffect", immediate); }
Sequence Show::ClearPanAbility(bool immediate) { return clear("PanEffect", immediate); }
Sequence Show::ClearPersephoneAbility(bool immediate) { return clear("PersephoneEffect", immediate); }
Sequence Show::ClearHippolytaEffects(bool immediate) {
  return immediate ? clear("HippolytaEffect") : burst("HippolytaEffect", "HippolytaDeactivateParticleEffect");
}
Sequence Show::ClearAthenaEffects(bool immediate) {
  return immediate ? clear("AthenaEffect") : burst("AthenaEffect", "AthenaDeactivateParticleEffect");
}

Sequence Show::SpawnAdonisAbility(Object pawn1, Object pawn2) {
  return bind("AdonisHeartRingParticleSystem", *pawn1, *pawn2);
}
Sequence Show::SpawnAphroditeAbility(Object pawn1, Object pawn2) {
  return bind("AphroditeHeartRingParticleSystem", *pawn1, *pawn2);
}
Sequence Show::SpawnApolloAbility(Object pawn1, Object pawn2) {
  return bind("ApolloMusicRingParticleSystem", *pawn1, *pawn2);
}
Sequence Show::SpawnErosAbility(Object pawn1, Object pawn2) {
  return bind("ErosHeartRingParticleSystem", *pawn1, *pawn2);
}

Sequence Show::ClearAdonisEffects(bool immediate) { return clear("AdonisEffect", immediate); }
Sequence Show::ClearAphroditeEffects(bool immediate) { return clear("AphroditeEffect", immediate); }
Sequence Show::ClearErosEffect() {
  for (auto* heart : App::current().allComponents<ErosHeartEffect>()) heart->object().destroy();
  return over();
}
