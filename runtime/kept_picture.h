// PictureKeeper: draws the pictures that are kept as pixels. For the runtime's own sources.
#pragma once

#include <memory>

#include "runtime/bitmap.h"
#include "runtime/raster_painter.h"
#include "runtime/widgets.h"

namespace runtime {

struct Picture::Kept {
  // What it was made from.
  const Sprite* sprite = nullptr;
  const Object* stage = nullptr;
  Rect room;
  Vec2 scale;         // pixels of one unit
  int keeper = 0;     // by whom
  Vec2 wanted;        // the scale at which it was shown last
  double since = 0;   // the real time from which on it was so

  Bitmap bitmap;
  Rect place;  // that the pixels cover, in the widget's own space; sprites may reach beyond their box
};

class PictureKeeper {
 public:
  explicit PictureKeeper(int threads);
  void beginFrame() { drawn_ = 0; }
  // What is kept of this picture, drawn now if need be. Null: there is nothing to see.
  const Picture::Kept* keep(const Picture&, const Sprite*, Rect room, const RasterPainter::Place&);

 private:
  void draw(const Picture&, Picture::Kept&, const RasterPainter::Place&);
  Raster raster_;
  RasterPainter painter_{raster_};
  const int threads_, number_;
  int drawn_ = 0;
};

}  // namespace runtime
