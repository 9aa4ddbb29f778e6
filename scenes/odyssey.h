// The campaign: its map, the matches of an island, and what one wins there.
#pragma once

#include <array>

#include "runtime/app.h"

namespace scenes {

void addOdyssey(runtime::App&);

// The pieces, each in a source of its own.
void addOdysseySprites();
void addOdysseyTemplates(runtime::App&);       // what code raises over the map
void addMapPicture(runtime::Object& content);  // scenes/odyssey_map.cpp
inline constexpr float kMapWide = 2560, kMapHigh = 12960;
// Of the campaign's sections, above the map's lower edge.
inline constexpr std::array<float, 8> kSectionMiddles{11060, 9630, 8190, 6770, 5320, 3920, 2380, 1000};

}  // namespace scenes
