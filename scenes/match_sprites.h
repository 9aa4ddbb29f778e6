// Sprites of the match's screen, and the gods' pictures.
#pragma once

namespace scenes {

void addMatchSprites();
void addGodSprites();  // "Portrait Apollo", "Tile Apollo", "Podium Apollo", "Power Apollo", of every god

}  // namespace scenes
