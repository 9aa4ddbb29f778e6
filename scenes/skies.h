// Skies: what lies behind the menus, and the clouds in it.
#pragma once

#include <functional>
#include <string>

#include "runtime/model.h"
#include "runtime/widgets.h"
#include "scenes/clay.h"
#include "scenes/parts.h"

namespace scenes {

enum class Hour { kMorning, kEvening, kNight };

void addSkies();  // the sprites

// "Background", larger than the screen whatever its shape.
runtime::Picture& sky(runtime::Object& canvas, Hour);

// A picture of things in space, which `build` puts on a stage of their own. It shows `high` of their units from top to
// bottom, from the front, turned by these angles. The sun stands to the upper left.
runtime::Picture& view(runtime::Object& parent, std::string name, const Place&, float high, runtime::Vec3 angles,
                       const std::function<void(runtime::Object& stage)>& build);

// A cloud is about four units wide and two high. `haze`: from 0, white, to 1, as pale as the sky far away.
inline constexpr int kCloudShapes = 5;
inline constexpr float kCloudCell = 0.09f;
Clay cloudShape(int shape);
runtime::Material cloudMaterial(float haze);
// Side by side over this width.
void addCloudRow(runtime::Object& stage, runtime::Vec3 middle, float wide, float size, float haze, int seed);

// Rows of clouds; 100 units of the canvas are one in space.
runtime::CanvasGroup& cloudLayer(runtime::Object& canvas, std::string name, const Place&,
                                 const std::function<void(runtime::Object& stage)>& build);

}  // namespace scenes
