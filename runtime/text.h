// Text::Layout: a text as set lines, for the runtime's own sources.
#pragma once

#include <string>
#include <vector>

#include "runtime/widgets.h"

namespace runtime {

struct Text::Layout {
  // What it was made from.
  std::string text;
  Font font;
  Align align;
  float size, smallest, largest, vertical;
  bool automaticSize, wraps;
  Rect room;

  struct Piece {
    std::string text;
    Font font;
    float size;
    bool coloured;  // by a mark, instead of the widget's tint
    Color color;
    Vec2 start;  // of the baseline, in the widget's own space
  };
  std::vector<Piece> pieces;
  float shownSize = 0;
  Vec2 extent;
};

}  // namespace runtime
