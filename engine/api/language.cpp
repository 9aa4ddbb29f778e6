#include "engine/api/language.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <utility>

#include "engine/api/search/alpha_beta.h"

namespace api::language {

namespace {

//                                              key                  secs depth
//                                              drop
constexpr SearchStrength extremelyCareless = {"extremely careless", -1, 4, 70};
constexpr SearchStrength careless = {"careless", -1, 4, 40};
constexpr SearchStrength lessCareless = {"less careless", -1, 4, 30};
constexpr SearchStrength beginner = {"beginner", -1, 4, 0};
constexpr SearchStrength novice = {"novice", -1, 4, 0};
constexpr SearchStrength competent = {"competent", -1, 6, 0};
constexpr SearchStrength master = {"master", 0.5, -1, 0};
constexpr SearchStrength expert = {"expert", 3.0, -1, 0};

constexpr SearchType mobile = {"mobile"};
constexpr SearchType desktop = {"desktop"};

constexpr std::array<std::pair<std::string_view, Command>, 15> commands = {{
    {"init", Command::INIT},
    {"applyMove", Command::APPLY_MOVE},
    {"undo", Command::UNDO},
    {"redo", Command::REDO},
    {"getAvailableMoves", Command::GET_AVAILABLE_MOVES},
    {"getState", Command::GET_STATE},
    {"jsonGetPositionAfterMove", Command::GET_POSITION_AFTER_MOVE},
    {"getHistory", Command::GET_HISTORY},
    {"getBackupData", Command::GET_BACKUP_DATA},
    {"restore", Command::RESTORE},
    {"getPowerList", Command::GET_POWER_LIST},
    {"getPowerDetails", Command::GET_POWER_DETAILS},
    {"validatePowerCombination", Command::VALIDATE_POWER_COMBINATION},
    {"help", Command::HELP},
    {"getVersion", Command::GET_VERSION},
}};

[[noreturn]] void unknown(std::string_view what, std::string_view name) {
  throw std::out_of_range("There is no " + std::string(what) + " \"" + std::string(name) + "\"");
}

}  // namespace

constinit const SearchStrength* const SearchStrength::EXTREMELY_CARELESS = &extremelyCareless;
constinit const SearchStrength* const SearchStrength::CARELESS = &careless;
constinit const SearchStrength* const SearchStrength::LESS_CARELESS = &lessCareless;
constinit const SearchStrength* const SearchStrength::BEGINNER = &beginner;
constinit const SearchStrength* const SearchStrength::NOVICE = &novice;
constinit const SearchStrength* const SearchStrength::COMPETENT = &competent;
constinit const SearchStrength* const SearchStrength::MASTER = &master;
constinit const SearchStrength* const SearchStrength::EXPERT = &expert;

constinit const SearchType* const SearchType::MOBILE = &mobile;
constinit const SearchType* const SearchType::DESKTOP = &desktop;

const SearchStrength* SearchStrength::fromJsonKey(std::string_view key) {
  for (const SearchStrength* strength : {CARELESS, BEGINNER, COMPETENT, EXPERT, MASTER, NOVICE}) {
    if (strength->key == key) return strength;
  }
  unknown("strength", key);
}

const SearchType* SearchType::fromJsonKey(std::string_view key) {
  for (const SearchType* type : {DESKTOP, MOBILE}) {
    if (type->key == key) return type;
  }
  unknown("kind of search", key);
}

std::unique_ptr<search::Search> SearchType::getSearch() const {
  if (this == DESKTOP) return std::make_unique<search::AlphaBeta>();
  return std::make_unique<search::MobileAlphaBeta>();
}

Command commandFromString(std::string_view name) {
  for (const auto& [known, command] : commands) {
    if (known == name) return command;
  }
  unknown("command", name);
}

std::vector<std::string> getCommands() {
  std::vector<std::string> names;
  for (const auto& [name, command] : commands) names.emplace_back(name);
  return names;
}

}  // namespace api::language
