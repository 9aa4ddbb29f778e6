// How a block or dome drops onto its square.
#include "presentation/animation.h"
#include "presentation/building_animation_controller.h"
#include "presentation/speed.h"

using namespace animation;
using runtime::nextFrame;
using runtime::seconds;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

// buildingSpeed multiplies durations, so a larger value is slower. With 1, the fall from 25 units
// up takes 0.5 s and the hop of one unit 0.25 s up and 0.25 s down.
runtime::Sequence BuildingAnimationController::SpawnBuilding(Object piece, Vec3 end, float rotation) {
  const double k = buildingSpeed;
  const Vec3 angles = piece->localAngles();
  // Only the turn about the upright axis is replaced; the piece keeps its other two angles.
  piece->setLocalAngles({angles.x, rotation, angles.z});
  piece->setLocalPosition(end + Vec3{0, 25, 0});
  Ref<runtime::Object> shadow = castShadow(*piece, "BlobSquareShadowProjector", 38.5f);
  tween::localY(*piece, end.y, 0.5 * k).curve(ease::inQuad);
  co_await seconds(0.5 * k);

  land(*piece, shadow);
  effectLeftBy(*piece, "BaseMoveEndParticleSystem", {0, 1, 0}).setLocalScale(1);
  // The hop slows down on its way up and speeds up on its way down, as a thrown thing does.
  tween::localY(*piece, end.y + 1, 0.25 * k).curve(ease::outQuad);
  co_await seconds(0.25 * k);
  tween::localY(*piece, end.y, 0.25 * k).curve(ease::inQuad);
  co_await seconds(0.25 * k);

  finihed = true;
  co_await nextFrame();
}
