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
  bool automaticSize, wraps, plain, oneLine;
  Rect room;

  struct Piece {
    std::string text;
    Font font;
    float size;
    bool coloured;  // by a mark, instead of the widget's tint
    Color color;
    std::size_t from;  // its place in the text
    Vec2 start;        // of the baseline, in the widget's own space
  };
  struct Line {
    std::size_t from;  // where it begins in the text
    std::size_t firstPiece, endPiece;
    Vec2 start;
    float size;
  };
  std::vector<Piece> pieces;
  std::vector<Line> lines;
  float shownSize = 0;
  Vec2 extent;

  // For a text without marks: the baseline's point before a byte of it, and the byte before which a point lies.
  Vec2 placeOf(std::size_t index) const;
  std::size_t lineOf(std::size_t index) const;
  std::size_t indexAt(Vec2) const;
};

}  // namespace runtime
