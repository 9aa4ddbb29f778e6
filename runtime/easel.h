// Easel: draws a sprite or a stage as pixels with their opacity, a part at a time. For the runtime's own sources.
#pragma once

#include <memory>

#include "runtime/bitmap.h"
#include "runtime/raster_painter.h"
#include "runtime/scene_view.h"
#include "runtime/widgets.h"

namespace runtime {

// What a picture shows. Those who show the same share their pixels.
struct Motif {
  const Sprite* sprite;  // or a stage:
  const Stage* stage;
  Rect room;            // in the widget's own units
  std::size_t edition;  // of the sprite; of a stage a number for its view's name, 0 without one
  bool operator==(const Motif& other) const {
    return sprite == other.sprite && edition == other.edition && room == other.room &&
           (stage == other.stage || (!sprite && edition != 0));
  }
};

struct KeptPixels {
  Motif motif;
  Vec2 scale;  // pixels of one unit
  Bitmap bitmap;
  Rect place;  // that the pixels cover, in the widget's own units; sprites may reach beyond their room
};

class Easel {
 public:
  using Time = SceneView::Time;
  void begin(const Motif&, const RasterPainter::Place&, Vec2 scale, bool isSolid);
  const Motif& motif() const { return kept_->motif; }  // of what was begun
  // Null: there wasn't time for all of it. The motif must still exist.
  std::shared_ptr<const KeptPixels> goOn(Time until, int threads);

 private:
  void makeRoom(Vec2 low, Vec2 high, const RasterPainter::Place&, float margin);
  bool layOut(Time until);
  void take();
  Raster raster_;
  RasterPainter painter_{raster_};
  SceneView scene_{raster_, painter_};
  std::shared_ptr<KeptPixels> kept_;
  RasterPainter::Place place_;  // of the widget's units among the pixels
  // It is drawn on black, then on white: the difference is what shows through. What is solid needs no second time.
  bool isSolid_ = false, onWhite_ = false, isLaidOut_ = false;
};

}  // namespace runtime
