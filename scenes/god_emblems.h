// The gods' emblems: what each is known by, drawn from a few strokes.
#pragma once

#include "match/catalogue/gods.h"
#include "scenes/pen.h"

namespace scenes {

void drawEmblem(God, Pen&);

}  // namespace scenes
