// What lies over the board: the players' frames, buttons of the gods' powers, hourglasses, pause menu, popups.
#pragma once

#include "runtime/app.h"

class GameManager;

namespace scenes {

void addScreenTemplates(runtime::App&);  // popups, end menus, badges; once, at the program's start

runtime::Object& buildMatchScreen(runtime::App&);                // "Canvas": before any square of the board is made
void connectMatchScreen(runtime::Object& screen, GameManager&);  // buttons call the match, texts are its own

}  // namespace scenes
