// Gods that players can choose, and whom each may face. Needs a running app: the god list comes from its assets.
#pragma once

#include <cstdlib>
#include <random>
#include <vector>

#include "match/catalogue/cards.h"
#include "match/catalogue/gods_list.h"

inline std::vector<God> offeredGods() {
  std::vector<God> gods;
  for (const CharacterSelectData& entry : GodList().data) {
    const auto god = findGod(&GodNames::list, entry.name);
    if (god && *god != God::Random && entry.isavailable) gods.push_back(*god);
  }
  return gods;
}

// By chance, or the one that AGAINST names as its card does.
inline God opponentFor(God god, std::mt19937& chance) {
  const std::vector<God> gods = offeredGods();
  if (const char* name = getenv("AGAINST"))
    if (const auto wanted = findGod(&GodNames::card, name)) return *wanted;
  for (;;) {
    const God other = gods[chance() % gods.size()];
    if (Cards::CheckGodCompatible(namesOf(god).list, namesOf(other).list)) return other;
  }
}
