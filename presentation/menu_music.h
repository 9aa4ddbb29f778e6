// The music of the screens around the match: one theme plays, the others are silent.
#pragma once

namespace runtime {
class App;
}

enum class Theme { kMenu, kGodSelection, kOdyssey, kOnline };

// At the volume of the settings; a theme that plays already goes on. Nothing happens before the sound banks are loaded.
void playTheme(runtime::App&, Theme);

// Of all of them, as for a film that has sounds of its own.
void setMusicVolume(runtime::App&, float);
