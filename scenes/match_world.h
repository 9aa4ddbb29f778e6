// The world of a match: the island with its board, view and light, and the templates of everything that comes onto it.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addMatchTemplates(runtime::App&);  // workers, pieces, squares, tokens; once, at the program's start
void buildMatchWorld(runtime::App&);    // Board, Grids, CameraPivot, Sun, Snow, the music that screens hand on

}  // namespace scenes
