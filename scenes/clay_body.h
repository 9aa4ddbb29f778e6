// Bodies of clay that stand in a picture of things in space (Picture::stage). To make one takes a moment, so threads do
// it, once in a run; a screen's pictures appear together, when all are there. Without a window nothing is made.
#pragma once

#include <functional>
#include <string>

#include "runtime/app.h"
#include "runtime/widgets.h"
#include "scenes/clay.h"

namespace scenes {

struct ClayLook {
  runtime::Color color;
  bool shiny = false;
};

// `name`: of this shape, in the whole game. `cell`: the size of its details.
runtime::Object& addClay(runtime::Object& parent, const std::string& name, std::function<Clay()> sculpt, float cell,
                         const ClayLook&);

// The same shapes for other pictures, at once: mostly the title has made them long ago.
std::shared_ptr<const runtime::Mesh> clayMesh(const std::string& name, std::function<Clay()> sculpt, float cell);

void showWhenMade(runtime::Picture&);   // one with a stage
bool isBeingMade(const runtime::App&);  // any picture

}  // namespace scenes
