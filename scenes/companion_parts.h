// What the companion's form and log have in common.
#pragma once

#include <array>

#include "runtime/widgets.h"
#include "scenes/parts.h"

namespace scenes {

// star.full, star.empty; balance.1 to balance.5: scales that lean to the left, to the right
void addCompanionSprites();

struct GodTile {
  runtime::Picture &god, &frame;
};
GodTile godTile(runtime::Object& parent, std::string name, runtime::Vec2 middle, float height, std::string_view frame);

runtime::Slider& balance(runtime::Object& parent, std::string name, const Place&);  // 1 to 5, in the middle

// Five in a row, empty; the place is that of the third.
std::array<runtime::Picture*, 5> stars(runtime::Object& parent, const Place&, float apart);

}  // namespace scenes
