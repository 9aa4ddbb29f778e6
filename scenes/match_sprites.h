// Sprites of the match's screen, and the gods' pictures.
#pragma once

namespace scenes {

void addMatchSprites();
// "Portrait Apollo", "Tile Apollo" and what belongs to them (scenes/portraits/portraits.h), and the medals "Podium
// Apollo" and "Power Apollo", of every god.
void addGodSprites();

}  // namespace scenes
