// Every screen that a player can reach, with all that it needs.
#pragma once

namespace runtime {
class App;
}

namespace scenes {

void addAllScreens(runtime::App&);

}  // namespace scenes
