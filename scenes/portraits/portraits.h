// The gods' portraits, as sprites.
#pragma once

namespace scenes {

// "Portrait Apollo", a tall figure of 1280 × 2160, and "Tile Apollo", head and shoulders, 281 × 403, of every god.
// "Portrait Nobody" stands for whoever is still to be chosen: it has no medal, which would be taken for a button.
// "Figure Apollo" is the tall figure without its ground. In a wider frame his wings find room.
void addPortraits();
// "frame_white", "frame_yellow", "frame_blue", "frame_coral", "frame_bluecoral" (of a tile), the trophies "GoldActive",
// "GoldInctive", "SilverActive", "SilverInactive", "HeroMark", "lock.closed", "lock.iron", "lock.open", "CPU1" to
// "CPU5".
void addMarks();

}  // namespace scenes
