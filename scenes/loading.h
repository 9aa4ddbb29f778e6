// The loading screen.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addLoadingScreen(runtime::App&);  // the template "LoadingCanvas", with its sprites

}  // namespace scenes
