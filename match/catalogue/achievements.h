// Achievements in words: two trophies for each god, and three great ones. Whether one is won: `setting::achievement`.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "runtime/words.h"

struct GreatAchievement {
  std::string_view key;  // "achievement_heroic"
  runtime::Words name, feat;
};
std::span<const GreatAchievement> greatAchievements();

// What a player reads when he has just won it: "SILVER TROPHY: PAN". Empty: there is none of that name.
std::string newsOf(std::string_view achievement);
bool isSilver(std::string_view achievement);
