// Achievements: two trophies for each god, and three great ones. `setting::achievement(key)` tells whether one is won.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "match/catalogue/gods.h"
#include "runtime/words.h"

struct GreatAchievement {
  std::string_view key;  // "achievement_heroic"
  runtime::Words name, feat;
};
std::span<const GreatAchievement> greatAchievements();

// Keys of a god's trophies: "achievement_pan_odyssey", "achievement_pan_challenge". He gives the gold one on his island
// of the campaign, the silver one for a feat.
std::string goldTrophy(God);
std::string silverTrophy(God);
bool HasGodAchievement(bool goldAchievement, const std::string& god);  // as the god list has his name

// What a player reads when he has just won it: "SILVER TROPHY: PAN". Empty: there is none of that name.
std::string newsOf(std::string_view achievement);
bool isSilver(std::string_view achievement);
