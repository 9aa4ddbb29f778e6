// Powers in force: marks on the squares that they close or open, rings of small things around workers that they bind.
#include "presentation/power_marks.h"

#include "presentation/animation.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"

using namespace animation;

namespace {

constexpr Vec3 kOnGround{0, 0.1f, 0};

void mark(const char* name, Vec3 point) { marks::fit(effectAt(name, point)); }

void bind(const char* ring, runtime::Object& one, runtime::Object& other) {
  effectOn(meshChild(one), ring);
  effectOn(meshChild(other), ring);
}

}  // namespace

using Show = PawnAnimationController;

void Show::SpawnHeraAbility(Vec3 point) { mark("HeraParticleSystem", point + kOnGround); }
void Show::SpawnLimusAbility(Vec3 point) { mark("LimusEffectParticleSystem", point); }
void Show::SpawnPanAbility(Vec3 point) { mark("PanEffectParticleSystem", point); }
void Show::SpawnPersephoneAbility(Vec3 point) { mark("PersephoneButterflyEffect", point); }
void Show::SpawnHippolytaAbility(Vec3 point, bool activate) {
  mark(activate ? "HippolytaActivateParticleEffect" : "HippolytaDeactivateParticleEffect", point + kOnGround);
}
void Show::SpawnAthenaAbility(Vec3 point, bool activate) {
  mark(activate ? "AthenaActivateParticleEffect" : "AthenaDeactivateParticleEffect", point);
}

void Show::SpawnAdonisAbility(Object pawn1, Object pawn2) { bind("AdonisHeartRingParticleSystem", *pawn1, *pawn2); }
void Show::SpawnAphroditeAbility(Object pawn1, Object pawn2) {
  bind("AphroditeHeartRingParticleSystem", *pawn1, *pawn2);
}
void Show::SpawnApolloAbility(Object pawn1, Object pawn2) { bind("ApolloMusicRingParticleSystem", *pawn1, *pawn2); }
void Show::SpawnErosAbility(Object pawn1, Object pawn2) { bind("ErosHeartRingParticleSystem", *pawn1, *pawn2); }
