// The music of the screens around the match: one theme plays, the others are silent.
#pragma once

#include <string_view>

namespace runtime {
class App;
class Emitter;
}  // namespace runtime

enum class Theme { kMenu, kGodSelection, kOdyssey, kOnline };

// At the volume of the settings; a theme that plays already goes on. Nothing happens before the sound banks are loaded.
void playTheme(runtime::App&, Theme);

// "Music", "MusicOdyssey", "MusicOnline" and "MusicHelperMenu" last as long as the game, "Board" is the match's own.
// Null: it isn't there, or the sounds aren't loaded yet.
runtime::Emitter* musicPlayer(const runtime::App&, std::string_view name);

// Of all of them, as for a film that has sounds of its own.
void setMusicVolume(runtime::App&, float);
