// Words that all animations of the board share: effects from templates, shadows, what is cleared by its tag.
#pragma once

#include <string_view>

#include "runtime/app.h"
#include "runtime/object.h"
#include "runtime/sequence.h"
#include "runtime/tween.h"

namespace animation {

using runtime::Object;
using runtime::Ref;
using runtime::Sequence;
using runtime::Vec3;

// What is seen of a worker or piece: its first child with a mesh, else the object itself. Effects that travel with it
// hang on it.
Object& meshChild(Object&);

// A new effect. `on` attaches it; without, it stands free in the world.
Object& effectAt(std::string_view name, Vec3 worldPoint);
Object& effectOn(Object& parent, std::string_view name, Vec3 localPoint = {});
// Made at the moving thing and left behind there.
Object& effectLeftBy(Object& moving, std::string_view name, Vec3 localPoint);

// A shadow on the ground below while something is in the air. On its layer no shadow falls: it would be its own.
Ref<Object> castShadow(Object& flying, std::string_view name = "BlobShadowProjector", float height = 2.5f);
void land(Object& flying, Ref<Object> shadow);

void destroyByTag(std::string_view tag);
void letFadeByTag(std::string_view tag);  // particles emit no more and go when the last one has died
Sequence clear(std::string_view tag);     // destroyByTag, and a frame

// Waits and ends: a sequence that did all its work when it was started.
Sequence over();

}  // namespace animation
