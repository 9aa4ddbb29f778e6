// Fonts: letters as outlines, so that text is as sharp at any size and in any movement as every other shape.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/painter.h"

namespace runtime {

// All in shares of the font size, y up from the baseline.
struct Outline {
  std::vector<Vec2> points;
  std::vector<int> ends;  // index after each loop's last point
};
struct Glyphs {
  struct Placed {
    const Outline* outline;
    Vec2 at;
  };
  std::vector<Placed> glyphs;
  float width = 0;
};
struct FontMeasures {
  float ascent = 0.8f, descent = 0.2f;  // both positive
  float capitals = 0.7f;                // height of capital letters
  float line = 1.2f;                    // from one baseline to the next
};

// Before the first letter is drawn. Without it they come from where the program's assets usually are.
void takeFontsFrom(const std::string& assetsFolder);

// A line of text as placed letters. Kept for the next time; stays valid until the next call.
const Glyphs& glyphsOf(Font, std::string_view utf8);
const FontMeasures& measuresOf(Font);

}  // namespace runtime
