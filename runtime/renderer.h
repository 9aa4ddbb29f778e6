// Renderer: draws the frame of an app into pixels, with or without a window.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>

namespace runtime {

class App;

class Renderer {
 public:
  Renderer(int width, int height, int threads = 1);
  ~Renderer();
  void resize(int width, int height);
  void setThreads(int);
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

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

int pixelsWide(App&);  // its latest picture; 0 before there was one

// The current frame as a PNG. While it is drawn, the app's screen has the picture's shape.
bool savePicture(App&, const std::filesystem::path& file, int width, int height);

}  // namespace runtime
