// The fixed words of the engine's door: how strong the computer plays, which search it uses, and the names that stand
// in saved engines and in requests.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace search {
class Search;
}

namespace api::language {

// How long, how deep and how carelessly the computer thinks. Passed by pointer; none = depth and time given by hand.
class SearchStrength {
 public:
  std::string_view key;
  double secs;  // on a device of the usual speed; -1 = as long as it takes
  int depth;    // in actions; -1 = no limit
  int drop;     // percentage of the moves below the root that it overlooks

  static const SearchStrength* const EXTREMELY_CARELESS;
  static const SearchStrength* const CARELESS;
  static const SearchStrength* const LESS_CARELESS;
  static const SearchStrength* const BEGINNER;
  static const SearchStrength* const NOVICE;  // plays like BEGINNER
  static const SearchStrength* const COMPETENT;
  static const SearchStrength* const MASTER;
  static const SearchStrength* const EXPERT;

  // Throws std::out_of_range for an unknown key, and for the two strengths that are only ever chosen by the game
  // itself: EXTREMELY_CARELESS and LESS_CARELESS.
  static const SearchStrength* fromJsonKey(std::string_view key);
};

class SearchType {
 public:
  std::string_view key;

  static const SearchType* const MOBILE;   // small and frugal; plays every computer move
  static const SearchType* const DESKTOP;  // with a large table of positions

  static const SearchType* fromJsonKey(std::string_view key);  // throws std::out_of_range for an unknown key
  std::unique_ptr<search::Search> getSearch() const;           // a new search, not yet configured
};

// Names of the members in saved engines and in requests.
namespace Keys {
inline constexpr std::string_view COMMAND = "command";
inline constexpr std::string_view POWER_DESCRIPTION = "description";
inline constexpr std::string_view MOVE_DESCRIPTION = "moveDescription";
inline constexpr std::string_view MOVE_SEARCH_VISITS = "moveSearchVisits";
inline constexpr std::string_view MOVE_SEARCH_VALUE = "moveSearchValue";
inline constexpr std::string_view SEARCH_DURATION = "maxSearchDuration";
inline constexpr std::string_view SEARCH_DEPTH = "maxSearchDepth";
inline constexpr std::string_view MOVE_DROP_PERCENTAGE = "moveDropPercentage";
inline constexpr std::string_view ITERS_PER_SEC = "itersPerSec";
inline constexpr std::string_view POWER_SELECTIONS = "powerSelections";
inline constexpr std::string_view POWER = "power";
inline constexpr std::string_view UNLOCK_TOKENS = "unlockTokens";
inline constexpr std::string_view MOVE_HISTORY = "moveHistory";
inline constexpr std::string_view SEARCH_TYPE = "searchType";
inline constexpr std::string_view SEARCH_STRENGTH = "searchStrength";
inline constexpr std::string_view API_VERSION = "apiVersion";
}  // namespace Keys

enum class Command {
  INIT,
  APPLY_MOVE,
  UNDO,
  REDO,
  GET_AVAILABLE_MOVES,
  GET_STATE,
  GET_POSITION_AFTER_MOVE,
  GET_HISTORY,
  GET_BACKUP_DATA,
  RESTORE,
  GET_POWER_LIST,
  GET_POWER_DETAILS,
  VALIDATE_POWER_COMBINATION,
  HELP,
  GET_VERSION,
};

Command commandFromString(std::string_view name);  // throws std::out_of_range for an unknown name
std::vector<std::string> getCommands();            // all names, in the order above

}  // namespace api::language
