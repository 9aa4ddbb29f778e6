#include "match/catalogue/achievements.h"

#include <algorithm>

#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"

using runtime::say;

namespace {

constexpr std::string_view kStart = "achievement_", kGold = "_odyssey", kSilver = "_challenge";

constexpr GreatAchievement kGreat[] = {
    {"achievement_ascension", runtime::Words("Ascension"), runtime::Words("Climb the online path up to the stars.")},
    {"achievement_descension", runtime::Words("Descent"),
     runtime::Words("Win on the last island of the Odyssey, where Hades waits.")},
    {"achievement_heroic", runtime::Words("Heroic"), runtime::Words("Win the golden trophies of all heroes.")}};

std::string trophy(God god, std::string_view kind) {
  return std::string(kStart) + namesOf(god).achievement + std::string(kind);
}

}  // namespace

std::span<const GreatAchievement> greatAchievements() { return kGreat; }

std::string goldTrophy(God god) { return trophy(god, kGold); }
std::string silverTrophy(God god) { return trophy(god, kSilver); }

bool HasGodAchievement(bool goldAchievement, const std::string& god) {
  const auto known = findGod(&GodNames::list, god);
  if (!known || namesOf(*known).achievement.empty()) return false;
  return setting::achievement(goldAchievement ? goldTrophy(*known) : silverTrophy(*known))();
}

bool isSilver(std::string_view achievement) { return achievement.ends_with(kSilver); }

std::string newsOf(std::string_view achievement) {
  const auto great = std::ranges::find(kGreat, achievement, &GreatAchievement::key);
  if (great != std::end(kGreat)) {
    const std::string name = runtime::upper(runtime::say(great->name));
    return say("ACHIEVEMENT: {}", {name});
  }
  const bool silver = isSilver(achievement);
  if (!achievement.starts_with(kStart) || !(silver || achievement.ends_with(kGold))) return {};
  achievement.remove_prefix(kStart.size());
  achievement.remove_suffix((silver ? kSilver : kGold).size());
  const auto god = findGod(&GodNames::achievement, achievement);
  if (!god) return {};
  const std::string name = runtime::upper(entryOf(*god).shownName());
  return silver ? say("SILVER TROPHY: {}", {name}) : say("GOLDEN TROPHY: {}", {name});
}
