// Long landscapes, seen from above at a slant, over which the view moves up and down: the campaign's map and the path
// of those who play online. Each is drawn in regions that join without a seam.
#pragma once

#include <functional>

#include "runtime/app.h"
#include "runtime/model.h"

namespace scenes {

inline constexpr float kSlant = 52;  // degrees from which it is seen

// One region in space: the middle of its ground is the origin.
struct Region {
  float middle, high;  // on the map
  float unit;          // how much of the map is one in space
  bool sees(float y, float around = 420) const;
  runtime::Vec3 at(runtime::Vec2 place, float height = 0) const;
  float mapY(float z) const;
};

struct Landscape {
  float wide, regionHigh;
  int regions;  // from below up
  float unit;
  std::function<void(runtime::Object& stage, const Region&)> build;
};
// They exist only near the view. `parent`'s box has the landscape's size.
void addLandscape(runtime::Object& parent, const Landscape&);

// A glow that flickers around a fire. `map` is the box over which the landscape lies.
void addFirelight(runtime::Object& map, runtime::Vec2 flame, float size);

// The colour of a place on the map.
using Colours = std::function<runtime::Color(runtime::Vec2 place)>;
void addWater(runtime::Object& stage, const Region&, const Colours&);
// The hour's light on all that doesn't shine itself.
void lightByHour(runtime::Object& stage, const Region&, const std::function<runtime::Color(float y)>& lightAt);

}  // namespace scenes
