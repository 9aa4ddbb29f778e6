// Window: runs an app on the screen until it is closed.
#pragma once

#include <string>

namespace runtime {

class App;

struct WindowOptions {
  std::string title;
  int width = 1280, height = 720;
  bool fullScreen = false;
  std::string icon = {};  // a sprite
};

// False: there is no display. Then it has said so in one line, with the way out.
bool findDisplay();

// Returns the program's exit code: 1 without a display.
int runWindow(App&, const WindowOptions&);

}  // namespace runtime
