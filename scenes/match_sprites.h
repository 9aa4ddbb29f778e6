// Sprites of the match's screen, and the gods' pictures.
#pragma once

#include "runtime/math.h"

namespace scenes {

void addMatchSprites();
// What has a player's colour on the match's screen; his gods' medals, too.
void addPlayerSprites(int player, runtime::Color);
void addPlayerMedals(int player, runtime::Color face);
// "Portrait Apollo", "Tile Apollo" and what belongs to them (scenes/portraits/portraits.h), and the medals "Podium
// Apollo" and "Power Apollo", of every god.
void addGodSprites();

}  // namespace scenes
