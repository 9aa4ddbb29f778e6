// Words that all animations of the board share: effects from templates, shadows, what is cleared by its tag.
#pragma once

#include <string_view>

#include "runtime/app.h"
#include "runtime/object.h"
#include "runtime/sequence.h"
#include "runtime/tween.h"

// Who writes animations says `using namespace animation`, and has all that they are made of.
namespace animation {

using runtime::App;
using runtime::nextFrame;
using runtime::Object;
using runtime::Ref;
using runtime::seconds;
using runtime::Sequence;
using runtime::until;
using runtime::Vec3;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

// What is seen of a worker or piece: its first child with a mesh, else the object itself. Effects that travel with it
// hang on it.
Object& meshChild(Object&);

// A new effect. `on` attaches it; without, it stands free in the world.
Object& effectAt(std::string_view name, Vec3 worldPoint);
Object& effectOn(Object& parent, std::string_view name);  // at its template's own place
Object& effectOn(Object& parent, std::string_view name, Vec3 localPoint);
// Made at the moving thing and left behind there.
Object& effectLeftBy(Object& moving, std::string_view name, Vec3 localPoint);

// A shadow on the ground below while something is in the air; it goes with this value, however the animation ends.
class Shadow {
 public:
  explicit Shadow(Object& flying, std::string_view name = "BlobShadowProjector", float height = 2.5f);
  ~Shadow() { end(); }
  Shadow(const Shadow&) = delete;
  void end();
  void land();  // and other shadows fall on it again

 private:
  Ref<Object> flying_, shadow_;
};
void leaveGround(Object&);  // no shadow falls on it any more: it would be its own

void letFade(Object& effect);  // its particles emit no more; it goes when the last one has died
// An effect that lasts as long as this value: then it fades, however the animation ends.
class Lasting {
 public:
  explicit Lasting(Object& made) : effect(made) {}
  ~Lasting() { end(); }
  Lasting(const Lasting&) = delete;
  void end() {
    if (effect) letFade(*effect);
  }
  const Ref<Object> effect;
};
void destroyByTag(std::string_view tag);
void letFadeByTag(std::string_view tag);

}  // namespace animation
