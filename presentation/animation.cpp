#include "presentation/animation.h"

#include "runtime/model.h"
#include "runtime/particles.h"

namespace animation {

using runtime::App;

Object& meshChild(Object& thing) {
  for (Object* child : thing.children())
    if (child->get<runtime::MeshRenderer>()) return *child;
  return thing;
}

Object& effectAt(std::string_view name, Vec3 worldPoint) {
  Object& effect = App::current().createFrom(name);
  effect.setPosition(worldPoint);
  return effect;
}

Object& effectOn(Object& parent, std::string_view name) { return App::current().createFrom(name, &parent); }

Object& effectOn(Object& parent, std::string_view name, Vec3 localPoint) {
  Object& effect = effectOn(parent, name);
  effect.setLocalPosition(localPoint);
  return effect;
}

Object& effectLeftBy(Object& moving, std::string_view name, Vec3 localPoint) {
  Object& effect = effectOn(meshChild(moving), name, localPoint);
  Object* board = moving.parent();
  effect.setParent(board ? board->parent() : nullptr);
  return effect;
}

Shadow::Shadow(Object& flying, std::string_view name, float height) : flying_(flying) {
  leaveGround(flying);
  Object& shadow = effectOn(meshChild(flying), name, {0, height, 0});
  shadow.setLocalAngles({90, 0, 0});
  shadow_ = shadow;
}

void Shadow::end() {
  if (shadow_) shadow_->destroy();
}

void Shadow::land() {
  end();
  if (flying_ && flying_->layer == "IgnoreBlobShadow") flying_->layer = "Default";
}

void leaveGround(Object& flying) {
  if (flying.layer == "Default") flying.layer = "IgnoreBlobShadow";
}

void letFade(Object& effect) {
  for (auto* particles : effect.allInChildren<runtime::ParticleSystem>()) particles->looping = false;
}

void destroyByTag(std::string_view tag) {
  for (Object* marker : App::current().allByTag(tag)) marker->destroy();
}

void letFadeByTag(std::string_view tag) {
  for (Object* marker : App::current().allByTag(tag)) letFade(*marker);
}

}  // namespace animation
