// "Fullscreen Player": shows the films of gods and rules over any screen.
#pragma once

#include "app/shell/film_player.h"

namespace scenes {

struct FilmScreen {
  FilmPlayer& player;
  runtime::Button& close;  // "CloseVideo"; what it does is up to the screen
};
FilmScreen filmPlayer(runtime::App&);

void addFilmScenery(runtime::App&);  // what plays in a film: the match, and a cross for forbidden spaces

}  // namespace scenes
