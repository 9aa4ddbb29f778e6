// All particle effects and markers of the board, by the names under which the game's code asks for them.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addEffects(runtime::App&);     // registers a template for each
void addGodEffects(runtime::App&);  // those of more than one part, and the gods' pictures over the screen
void addGlyphs();                   // the small pictures among them, as sprites "glyph.heart" …

}  // namespace scenes
