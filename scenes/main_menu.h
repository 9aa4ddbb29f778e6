// The title: the first screen of the game.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addMainMenu(runtime::App&);  // "MainMenu", with its templates

}  // namespace scenes
