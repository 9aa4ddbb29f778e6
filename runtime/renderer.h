// Renderer: draws the frame of an app into a window or a picture, through SDL2's triangle geometry.
#pragma once

#include <filesystem>
#include <memory>

struct SDL_Renderer;

namespace runtime {

class App;

class Renderer {
 public:
  Renderer(SDL_Renderer*, int width, int height);  // pixels of the target
  ~Renderer();
  void resize(int width, int height);
  void draw(App&);

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

// The current frame as a PNG, with or without a window.
bool savePicture(App&, const std::filesystem::path& file, int width, int height);

}  // namespace runtime
