// PictureKeeper: draws the pictures that are kept as pixels. For the runtime's own sources.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "runtime/bitmap.h"
#include "runtime/raster_painter.h"
#include "runtime/widgets.h"

namespace runtime {

// A sprite or a stage as pixels. Widgets that show the same sprite in the same size share them.
struct KeptPixels {
  const Sprite* sprite = nullptr;
  int edition = 0;  // of the sprite
  const Object* stage = nullptr;
  std::string view;  // of the stage
  Rect room;
  Vec2 scale;  // pixels of one unit

  Bitmap bitmap;
  Rect place;  // that the pixels cover, in the widget's own space; sprites may reach beyond their box
};

struct Picture::Kept {
  std::shared_ptr<const KeptPixels> pixels;
  std::shared_ptr<KeptPixels> begun;  // of a stage that isn't in view yet: some more are drawn in each frame
  int keeper = 0;                     // by whom
  Vec2 wanted;                        // the scale at which it was shown last
  double since = 0;                   // the real time from which on it was so
};

class PictureKeeper {
 public:
  explicit PictureKeeper(int threads);
  void beginFrame();
  void rest();  // gives back what it draws on; the kept pictures stay
  // What is kept of this sprite, or without one of the picture's stage, drawn now if need be. Null: there is nothing to
  // see. What isn't in view is drawn ahead of time, when the frame has nothing else to draw.
  const KeptPixels* keep(const Picture&, const Sprite*, Rect room, const RasterPainter::Place&, bool inView);

 private:
  std::shared_ptr<const KeptPixels> find(const KeptPixels& like);
  void remember(std::shared_ptr<const KeptPixels>);
  void draw(const Picture&, KeptPixels&, const RasterPainter::Place&);
  std::shared_ptr<KeptPixels> drawFilled(const Picture&, std::shared_ptr<KeptPixels> wanted,
                                         const RasterPainter::Place&, bool inView);
  struct Easel {  // takes much room
    Raster raster;
    RasterPainter painter{raster};
  };
  std::unique_ptr<Easel> easel_, filled_;
  int idleFrames_ = 0;               // since something was drawn
  std::weak_ptr<KeptPixels> begun_;  // whose stage is on `filled_`
  const int threads_, number_;
  int drawn_ = 0;
  std::vector<std::shared_ptr<const KeptPixels>> recent_;  // the latest last
  long recentPixels_ = 0;
};

}  // namespace runtime
