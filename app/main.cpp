// The game's program: a window, or a picture without one.
#include <SDL2/SDL_filesystem.h>
#include <SDL2/SDL_stdinc.h>

#include <cstdio>
#include <cstring>
#include <string>

#include "runtime/app.h"
#include "runtime/assets.h"
#include "runtime/renderer.h"
#include "runtime/window.h"
#include "scenes/look.h"
#include "scenes/show_board.h"

namespace {

constexpr const char* kUsage =
    "Usage: play [--full-screen] [--data FOLDER]\n"
    "       play --picture FILE [WIDTHxHEIGHT]\n"
    "  --data FOLDER      keeps settings and progress there instead of the usual place\n"
    "  --picture FILE     writes a picture of the first scene, without a window, and ends\n";

struct Options {
  bool wrong = false, help = false, fullScreen = false;
  std::string picture, dataFolder;
  int width = 1280, height = 720;
};

Options read(int count, char** words) {
  Options o;
  for (int i = 1; i < count && !o.wrong; ++i) {
    const std::string word = words[i];
    const char* next = i + 1 < count ? words[i + 1] : nullptr;
    if (word == "--help") {
      o.help = true;
    } else if (word == "--full-screen") {
      o.fullScreen = true;
    } else if (word == "--data" && next) {
      o.dataFolder = words[++i];
    } else if (word == "--picture" && next) {
      o.picture = words[++i];
      char rest = 0;
      if (i + 1 < count && words[i + 1][0] != '-') {
        o.wrong = std::sscanf(words[++i], "%5dx%5d%c", &o.width, &o.height, &rest) != 2 || o.width < 16 ||
                  o.height < 16 || o.width > 16384 || o.height > 16384;
      }
    } else {
      o.wrong = true;
    }
  }
  return o;
}

// Where the system keeps what programs store for their user.
std::string usualFolder() {
  char* folder = SDL_GetPrefPath("", "Kelvarion");
  std::string path = folder ? folder : "";
  SDL_free(folder);
  return path;
}

}  // namespace

int main(int count, char** words) {
  const Options options = read(count, words);
  if (options.wrong || options.help) {
    std::fputs(kUsage, options.wrong ? stderr : stdout);
    return options.wrong ? 2 : 0;
  }
  const bool window = options.picture.empty();
  if (window && !runtime::findDisplay()) return 1;
  runtime::AppOptions settings;
  settings.assetsFolder = runtime::findAssets().string();
  if (window) {
    settings.dataFolder = options.dataFolder.empty() ? usualFolder() : options.dataFolder;
    settings.withSound = true;
  }
  runtime::App app(settings);
  scenes::addSprites();
  app.addScene("ShowBoard", scenes::buildShowBoard);
  app.loadScene("ShowBoard");
  if (window) return runtime::runWindow(app, {"Kelvarion", 1280, 720, options.fullScreen});

  for (int i = 0; i < 3; ++i) app.frame(1.0 / 60);
  return runtime::savePicture(app, options.picture, options.width, options.height) ? 0 : 1;
}
