// PictureKeeper: draws the pictures that are kept as pixels. For the runtime's own sources.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "runtime/bitmap.h"
#include "runtime/raster_painter.h"
#include "runtime/scene_view.h"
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
  int keeper = 0;    // by whom
  Vec2 wanted;       // the scale at which it was shown last
  double since = 0;  // the real time from which on it was so
};

class PictureKeeper {
 public:
  PictureKeeper();
  int width = 0;        // of the whole screen for which it draws, in pixels
  double patience = 0;  // seconds that it may draw in a frame: the rest comes in the next ones. 0: all comes at once
  void beginFrame(int threads);
  void rest();  // gives back what it draws on; the kept pictures stay
  // What is kept of this sprite, or without one of the picture's stage, drawn now if need be. Null: there is nothing to
  // see, or not yet. What isn't in view is drawn ahead of time, when the frame has nothing else to draw.
  const KeptPixels* keep(const Picture&, const Sprite*, Rect room, const RasterPainter::Place&, bool inView);
  bool lacks() const { return lacks_; }  // in this frame something in view wasn't ready
  double took() const { return took_; }  // of this frame, in seconds

 private:
  using Time = SceneView::Time;
  std::shared_ptr<const KeptPixels> find(const KeptPixels& like);
  void remember(std::shared_ptr<const KeptPixels>);
  std::shared_ptr<const KeptPixels> draw(const Picture&, std::shared_ptr<KeptPixels> wanted,
                                         const RasterPainter::Place&, bool inView, bool isMissing);
  enum Haste { kSpare, kSoon, kNow };  // when there is nothing else to draw; first of all; whatever it takes
  Haste hasteFor(const Picture&, bool inView, bool isMissing) const;
  void begin(const RasterPainter::Place&);
  bool goOn(const Picture&, Time until);  // true: it is finished
  struct Easel {                          // takes much room
    Raster raster;
    RasterPainter painter{raster};
    SceneView scene{raster, painter};
  };
  std::unique_ptr<Easel> easel_;
  struct Work {
    std::shared_ptr<Picture::Kept> owner;
    std::shared_ptr<KeptPixels> pixels;
    bool isSolid = false;
    Haste haste = kSpare;
    bool isWanted = true, onWhite = false, isLaidOut = false;
  };
  std::optional<Work> work_;  // on the easel
  int idleFrames_ = 0;        // since something was drawn
  const int number_;
  int threads_ = 1, drawn_ = 0;
  bool lacks_ = false;
  double took_ = 0;
  Time began_{};                                           // the frame
  std::vector<std::shared_ptr<const KeptPixels>> recent_;  // the latest last
  long recentPixels_ = 0;
};

}  // namespace runtime
