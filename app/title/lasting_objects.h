// What lives as long as the game runs: the music of the menus, the sound banks' loader, the back key, the glory timer.
#pragma once

namespace runtime {
class App;
}

void CreateLastingObjects(runtime::App&);  // once, before the first scene
void CreateMusicPlayers(runtime::App&);    // "Music" and its like; only what is missing
