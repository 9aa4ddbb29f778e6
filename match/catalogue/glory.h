// Glory: the campaign's currency. A player has up to 15 points; one comes back every 15 minutes.
//
// The balance and the time of the last point are settings. Only these functions take points or move that time.
#pragma once

#include <cstdint>
#include <string>

inline constexpr int kFullGlory = 15;
inline constexpr int kSecondsToGlory = 15 * 60;

void BeginGlory();            // what a new player has
bool SpendGlory(int points);  // false: he has fewer, and keeps them
void EarnGlory(int points);   // up to the most he can have
void RefillGlory();           // adds what has come back by now

// Now, as the time of the last point is kept: "2026-12-23 01:27:23", in UTC, so it is the same wherever the player
// travels and whatever language he reads. The later one is the greater text.
std::string GloryTime();

std::int64_t SecondsSinceGlory();   // since the last point came back; very many when that can't be told
std::int64_t SecondsToFullGlory();  // 0 or less: it is full
