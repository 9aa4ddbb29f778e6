// The loading screen.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addLoadingScreen(runtime::App&);
// Its hourglass, which turns while one waits; 1700 × 2480.
runtime::Object& turningHourglass(runtime::Object& parent,
                                  runtime::Vec2 middle);  // the template "LoadingCanvas", with its sprites

}  // namespace scenes
