#include "presentation/animation.h"

#include <string>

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

Object& effectOn(Object& parent, std::string_view name, Vec3 localPoint) {
  Object& effect = App::current().createFrom(name, &parent);
  effect.setLocalPosition(localPoint);
  return effect;
}

Object& effectLeftBy(Object& moving, std::string_view name, Vec3 localPoint) {
  Object& effect = effectOn(meshChild(moving), name, localPoint);
  Object* board = moving.parent();
  effect.setParent(board ? board->parent() : nullptr);
  return effect;
}

Ref<Object> castShadow(Object& flying, std::string_view name, float height) {
  if (flying.layer == "Default") flying.layer = "IgnoreBlobShadow";
  Object& shadow = effectOn(meshChild(flying), name, {0, height, 0});
  shadow.setLocalAngles({90, 0, 0});
  return shadow;
}

void land(Object& flying, Ref<Object> shadow) {
  if (shadow) shadow->destroy();
  if (flying.layer == "IgnoreBlobShadow") flying.layer = "Default";
}

void destroyByTag(std::string_view tag) {
  for (Object* marker : App::current().allByTag(tag)) marker->destroy();
}

void letFadeByTag(std::string_view tag) {
  for (Object* marker : App::current().allByTag(tag))
    for (auto* particles : marker->allInChildren<runtime::ParticleSystem>()) particles->looping = false;
}

Sequence clear(std::string_view tag) {
  destroyByTag(tag);
  co_await runtime::nextFrame();
}

Sequence over() { co_await runtime::nextFrame(); }

}  // namespace animation
