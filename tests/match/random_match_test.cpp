// Random matches: whatever the engine allows can be played by taps and buttons, and then the board is the engine's.
#include <gtest/gtest.h>

#include <random>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/cards.h"
#include "match/catalogue/gods_list.h"
#include "tap_player.h"

namespace {

// Plays one match to its end. Empty when all went well.
std::string playRandomly(Chair first, Chair second, unsigned seed) {
  MatchTable match(first, second, int(seed));
  GameManager& gm = *match.gm;
  TapPlayer player(match);
  std::mt19937 chance(seed);
  std::string played;
  for (int actions = 0; actions < 400; ++actions) {
    if (!match.rest()) return played + "never comes to rest";
    if (gm.GameEnd) return "";
    if (const std::string difference = gm.differenceFromEngine(); !difference.empty()) return played + difference;
    const LegalActions& legal = gm.legal();
    if (legal.onlyResign()) {  // a dead end: the popup offers to take the turn back
      if (gm.PopupMessage.empty()) return played + "nobody is told of the dead end";
      gm.ResetGame();
      continue;
    }
    const Action a = *(legal.begin() + chance() % legal.size());
    if (a.is(ActionKind::Resign) || !player.canPlay(a)) continue;
    played += a.text + " ";
    const auto before = std::size_t(legal.histCount);
    try {
      player.play(a);
    } catch (const std::exception& e) {
      return played + ": " + e.what();
    }
    const std::vector<std::string>& history = gm.api().getHistory();
    if (history.size() <= before || history[before] != a.text)
      return played + "wasn't played: " + gm.legal().description;
  }
  return "";
}

TEST(RandomMatch, WithoutPowers) {
  for (unsigned seed = 1; seed <= 20; ++seed) EXPECT_EQ(playRandomly({}, {}, seed), "") << seed;
}

std::vector<God> offeredGods() {
  std::vector<God> gods;
  for (const CharacterSelectData& entry : GodList().data) {
    const auto god = findGod(&GodNames::list, entry.name);
    if (god && *god != God::Random && entry.isavailable) gods.push_back(*god);
  }
  return gods;
}

TEST(RandomMatch, OfEveryGod) {
  runtime::App app({.assetsFolder = PROJECT_FOLDER "/assets"});  // for the list
  const std::vector<God> gods = offeredGods();
  const char* only = getenv("GOD");
  const unsigned matches = getenv("N") ? unsigned(atoi(getenv("N"))) : 4;
  std::mt19937 chance(7);
  int bad = 0;
  for (const God god : gods) {
    for (unsigned seed = 1; seed <= matches; ++seed) {
      God other;
      do other = gods[chance() % gods.size()];
      while (!Cards::CheckGodCompatible(namesOf(god).list, namesOf(other).list));
      if (only && namesOf(god).card != only) continue;
      const std::string trouble = seed % 2 ? playRandomly({god}, {other}, seed) : playRandomly({other}, {god}, seed);
      if (trouble.empty()) continue;
      ++bad;
      std::cout << "BAD " << namesOf(god).card << " " << seed << " against " << namesOf(other).card << ": "
                << (getenv("FULL") ? trouble : trouble.substr(trouble.size() > 250 ? trouble.size() - 250 : 0)) << "\n";
    }
  }
  EXPECT_EQ(bad, 0);
}

}  // namespace
