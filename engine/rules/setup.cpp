// KelvarionGame: from settings to the first position of a game.
#include <algorithm>
#include <cstdio>
#include <iostream>
#include <stdexcept>

#include "engine/foundation/domain.h"
#include "engine/foundation/json.h"
#include "engine/foundation/random.h"
#include "engine/rules/kelvarion_game.h"
#include "engine/rules/referee.h"
#include "engine/rules/selection/power_names.h"
#include "engine/rules/selection/power_selection.h"

using namespace kelvarion;
using enum Powers;
namespace json = orvu::JSONUtilities;

namespace {

std::string joined(const std::vector<std::string>& names) {
  std::string text;
  for (const std::string& name : names) text += (text.empty() ? "" : ", ") + name;
  return text;
}

void logLine(const std::string& line) {
  if (KelvarionGame::log) std::clog << line << '\n';
}

std::string hex(int64_t seed) {
  char text[24];
  std::snprintf(text, sizeof text, "0x%llX", static_cast<unsigned long long>(seed));
  return text;
}

int64_t getOrCreateSeed(const orvu::Value& config, int64_t currentSeed) {
  auto isGiven = [](int64_t seed) { return seed != 0 && seed != -1; };
  if (isGiven(currentSeed)) return currentSeed;
  const int64_t seed = json::findLong(config, "randomSeed", -1);
  return isGiven(seed) ? seed : orvu::FastRandom::seed();
}

int playersOf(const orvu::Value& config) {
  const int players = json::findInt(config, "numPlayers", 2);
  if (players < 2 || players > MAX_PLAYERS) {
    throw std::invalid_argument("The game is for 2 or 3 players, not for " + std::to_string(players));
  }
  return players;
}

void checkBoard(const orvu::Value& config) {
  const orvu::Value board = json::searchValueForKey(config, "topology");
  if (board.isNull()) return;
  const int size = json::findInt(board, "size", 8);
  const int columns = json::findInt(board, "cols", size), rows = json::findInt(board, "rows", size);
  if (columns != 5 || rows != 5) {
    throw std::invalid_argument("The game needs a board of 5x5 squares, not " + std::to_string(columns) + "x" +
                                std::to_string(rows));
  }
}

// None if the settings hold anything but a list of texts.
std::vector<std::string> namedGods(const orvu::Value& config) {
  std::vector<std::string> names;
  const orvu::Value gods = json::searchValueForKey(config, "namedGods");
  const orvu::List* list = gods.as<orvu::List>();
  if (!list) return {};
  for (const orvu::Value& god : **list) {
    const std::string* name = god.as<std::string>();
    if (!name) return {};
    names.push_back(*name);
  }
  return names;
}

// "RandomHero" draws one of the heroes, and so on with any filter; drawn again until the gods may meet.
std::vector<std::string> drawRandomOnes(const std::vector<std::string>& requested, int players, bool experimental,
                                        int64_t seed) {
  constexpr std::string_view RANDOM = "Random";
  const std::string filter =
      std::string(experimental ? "" : "-Experimental ") + (players >= 3 ? "3P " : "") + "PLAYABLE (";
  for (int pass = 0; pass < KelvarionPowerSelection::MAX_RETRIES; ++pass) {
    std::vector<std::string> names = requested;
    bool anyDrawn = false;
    for (std::string& name : names) {
      if (!name.starts_with(RANDOM)) continue;
      name = KelvarionPowerSelection::randomPowers(1, filter + name.substr(RANDOM.size()) + ")", seed++).at(0);
      anyDrawn = true;
    }
    if (!anyDrawn || KelvarionPowerSelection::validateCombination(names).empty()) return names;
  }
  throw std::invalid_argument("No gods can be drawn that may meet for: " + joined(requested));
}

std::vector<Powers> choosePowers(const orvu::Value& config, int players, int64_t seed) {
  std::vector<Powers> powers(players, MAN);
  if (!json::findBoolean(config, "gods", false)) return powers;
  const bool experimental = json::findBoolean(config, "experimentalGods", false);
  std::vector<std::string> names = namedGods(config);
  if (names.empty()) {
    const std::string_view filter = experimental ? "PLAYABLE" : "PLAYABLE -Experimental";
    names = KelvarionPowerSelection::randomPowers(players, filter, seed);
    logLine("Random gods requested: " + joined(names));
  } else {
    logLine("Named gods requested: " + joined(names));
  }
  if (static_cast<int>(names.size()) > players) {
    throw std::invalid_argument("More gods than players: " + joined(names));
  }
  names = drawRandomOnes(names, players, experimental, seed);
  for (size_t i = 0; i < names.size(); ++i) {
    const KelvarionPowers* power = toPower(names[i]);
    if (!power) throw std::invalid_argument("There is no god called \"" + names[i] + "\"");
    powers[i] = power->enumValue;
  }
  return powers;
}

// Whoever gives a map for the looks of the game finds the gods' names in it.
void nameGodsInSkin(const orvu::Value& config, const std::vector<Powers>& powers) {
  const orvu::Value skin = json::searchValueForKey(config, "skin");
  if (skin.isNull()) return;
  const orvu::Map* names = skin.as<orvu::Map>();
  if (!names) throw std::invalid_argument("The setting \"skin\" is no map");
  for (size_t i = 0; i < powers.size(); ++i) {
    (*names)->set("godsName#" + std::to_string(i + 1), std::string_view(power(powers[i]).displayName));
  }
}

// What a power brings to the table before the first turn.
void setupGame(Position& g, int player) {
  uint32_t& word = g.playerStateFlags[player];
  PowerRecord& record = g.extendedPlayerState[player];
  const int16_t players = g.numPlayers;
  switch (g.powers[player]) {
    case GAEA:  // workers placed so far
      word |= static_cast<uint32_t>(power(GAEA).deploy);
      return;
    case CLIO:  // coins
      word |= 3;
      return;
    case BIA:
      if (g.mover == 0) g.mover = player;
      return;
    case EUROPA_TALUS:
    case DEMETER:
    case HESTIA:
      word |= OFF_BOARD;
      return;
    case POSEIDON:
      word |= 4;
      return;
    case MORPHEUS:
      word |= 1;
      return;
    case CHARYBDIS:
      record.length = 2;
      return;
    case MNEMOSYNE:
      record = {{-1, -1, -1}, 3};
      return;
    case ODYSSEUS:
      record.length = 1;
      return;
    case SIREN:
      word |= OFF_BOARD;
      record.length = players;
      return;
    case ERIS:
      record = {{-1, -1, -1}, players};
      return;
    case AEOLUS_OLD:
    case AEOLUS:
    case AEOLUS_TURN:
      g.setCell(BOARD_CENTRE, g.board[BOARD_CENTRE] | BF_WIND << S_FLAGS);
      return;
    default:
      return;
  }
}

Position firstPosition(const std::vector<Powers>& powers) {
  Position g;
  for (auto& workers : g.pieces) workers.fill(-1);
  g.numPlayers = powers.size();
  std::copy(powers.begin(), powers.end(), g.powers.begin() + 1);
  g.playerStateFlags[0] = WIND_LULL << S_WIND;
  for (int player = 1; player <= g.numPlayers; ++player) {
    const KelvarionPowers& own = power(g.powers[player]);
    setupGame(g, player);
    g.playerStateFlags[0] |= own.globalFlag;
    for (int other = 1; other <= g.numPlayers; ++other) {
      if (other != player) g.playerStateFlags[other] |= own.flags & M_CURSES;
    }
  }
  if (g.mover == 0) g.mover = 1;
  g.turnNumber = 1;

  // Some pairs don't make a game: it is over before it begins.
  const std::string reasons = KelvarionPowerSelection::validateCombination(powers);
  if (reasons.find("Bug") != std::string::npos || reasons.find("Incompatible") != std::string::npos) {
    g.winner = orvu::Game::ALL_DRAW;
  }
  g.state = States::PRE_SETUP;
  Referee(g).postActionCleanup();
  return g;
}

}  // namespace

void KelvarionGame::init(const orvu::Value& config) {
  checkBoard(config);
  const int players = playersOf(config);
  const int64_t seed = getOrCreateSeed(config, seed_);
  logLine("Random seed: " + hex(seed));
  const std::vector<Powers> powersOfPlayers = choosePowers(config, players, seed);
  nameGodsInSkin(config, powersOfPlayers);

  Position::operator=(firstPosition(powersOfPlayers));
  seed_ = seed;
  movesMade_.clear();
  invalidateActions();
  for (int player = 1; player <= players; ++player) {
    logLine("Player " + std::string(PLAYER_NAMES[player]) + " is " + std::string(power(powers[player]).displayName));
  }
}

std::string KelvarionGame::gettheSeed() const { return hex(seed_); }
