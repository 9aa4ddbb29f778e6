// Sprites of the god selection: its sky, the tiles' frames, trophies.
#pragma once

namespace scenes {

void addGodSelectionSprites();

}  // namespace scenes
