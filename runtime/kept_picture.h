// PictureKeeper: the pictures that are kept as pixels, and which of them is drawn next. For the runtime's own sources.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "runtime/easel.h"

namespace runtime {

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
  // What is kept of this sprite, or without one of the picture's stage, drawn now if need be. Null: there is nothing to
  // see, or not yet. What isn't in view is drawn ahead of time, when the frame has nothing else to draw.
  const KeptPixels* keep(const Picture&, const Sprite*, Rect room, const RasterPainter::Place&, bool inView);
  bool lacks() const { return lacks_; }  // in this frame something in view wasn't ready
  double took() const { return took_; }  // of this frame, in seconds

 private:
  using Time = Easel::Time;
  using Pixels = std::shared_ptr<const KeptPixels>;
  enum Haste {
    kSpare,  // when the frame has nothing else to draw
    kSoon,   // before those
    kNow     // whatever it takes
  };
  Haste hasteFor(const Picture&, bool inView, bool isMissing) const;
  bool isBlurred(const Picture::Kept&, double now) const;
  Pixels find(const Motif&, Vec2 scale, float furthest);
  void remember(Pixels);
  Pixels draw(const Picture&, const Motif&, Vec2 scale, const RasterPainter::Place&, Haste);

  const int number_;
  std::vector<Pixels> recent_;  // for all who show the same, the latest last
  long recentPixels_ = 0;
  std::unique_ptr<Easel> easel_;  // takes much room, so it is there only while it is needed
  struct Work {                   // on the easel
    std::shared_ptr<Picture::Kept> owner;
    Haste haste;
    bool isWanted;  // still, in this frame
  };
  std::optional<Work> work_;
  int idleFrames_ = 0;

  // Of this frame:
  int threads_ = 1;
  Time began_{};
  bool hasDrawn_ = false, lacks_ = false;
  double took_ = 0;
};

}  // namespace runtime
