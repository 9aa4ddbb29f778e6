// Powers in force: marks on the squares that they close or open, rings of small things around workers that they bind.
#include "presentation/power_marks.h"

#include "presentation/animation.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"

using namespace animation;
using runtime::App;

namespace {

constexpr Vec3 kOnGround{0, 0.1f, 0};

runtime::Sequence mark(const char* name, Vec3 point) {
  marks::fit(effectAt(name, point));
  return over();
}

runtime::Sequence bind(const char* ring, runtime::Object& one, runtime::Object& other) {
  effectOn(meshChild(one), ring);
  effectOn(meshChild(other), ring);
  return over();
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
