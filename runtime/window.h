// Window: runs an app on the screen until it is closed.
#pragma once

#include <string>

namespace runtime {

class App;

struct WindowOptions {
  std::string title;
  int width = 1280, height = 720;
  bool fullScreen = false;
};

// Returns the program's exit code. Without a display it says so in one line, with the way out, and returns 1.
int runWindow(App&, const WindowOptions&);

}  // namespace runtime
