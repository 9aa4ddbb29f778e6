// Renderer: draws the frame of an app into pixels, with or without a window.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>

#include "runtime/sequence.h"

namespace runtime {

class App;
class Picture;

class Renderer {
 public:
  Renderer(int width, int height, int threads = 1);
  ~Renderer();
  void resize(int width, int height);
  void setThreads(int);
  // Of a frame, pictures that are kept as pixels may take so many seconds; some are then seen later. 0: all at once.
  void setPatience(double seconds);
  // Its pictures are, while everything moves: they take less time, but aren't exact. What is kept as pixels comes from
  // the other one.
  void seenInPassing(const Renderer& sharper);
  void draw(App&);
  void rest();  // it isn't needed for a while: gives its room back until the next drawing, which is a whole one

  int width() const;
  int height() const;
  const std::uint32_t* pixels() const;  // 0xAARRGGBB, row by row from above
  int stride() const;                   // pixels from one row to the next
  struct Rows {
    int from, to;
  };
  Rows changedRows() const;    // by the last draw; `to` is the first one after them
  float changedShare() const;  // of the picture, 0 to 1
  double keepingTook() const;  // seconds of the last draw that went into pictures for later frames

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

int pixelsWide(App&);                       // its latest picture; 0 before there was one
bool lacksPictures(App&);                   // something isn't ready to be seen there
Sequence untilDrawn(App&, double longest);  // what a new screen shows, in at most so many real seconds
bool isKept(const Picture&);                // as pixels: it is seen at once

// The current frame as a PNG. While it is drawn, the app's screen has the picture's shape.
bool savePicture(App&, const std::filesystem::path& file, int width, int height);

}  // namespace runtime
