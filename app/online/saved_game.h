// GameManagerGoogle: the player's progress as one text, which his account keeps for his next device: some 390 settings,
// and the log of the matches at the table. The form never changes: it lies in the accounts.
//
//   OdysseyLevel_01_Minotaur_STATE=1@@OdysseyLevel_01_Minotaur_MENU_STATE_0=1@@…@@XML=<?xml …
#pragma once

#include <array>
#include <functional>
#include <limits>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "match/catalogue/glory.h"
#include "match/catalogue/settings.h"

// What the player has earned and can lose again: a row is all that such a setting needs to reach his other devices.
struct EarnedNumber {
  std::variant<setting::Whole, setting::Digits, setting::Number> entry;
  double low = std::numeric_limits<int>::min(), high = std::numeric_limits<int>::max();

  std::string_view key() const;
  double start() const;  // before anything was earned
  double now() const;
};
// New rows come last: the saved game has their order.
inline constexpr std::array kEarnedNumbers{
    EarnedNumber{setting::gloryPoints, 0, kFullGlory},
    EarnedNumber{setting::onlineWinRate},
    EarnedNumber{setting::onlineScrollPercent, 0, 1},
    EarnedNumber{setting::onlineMatches, 0},
    EarnedNumber{setting::onlineRating, 0},
};
const EarnedNumber* earnedNumber(std::string_view key);  // null: it is none

struct GameManagerGoogle {
  static const std::vector<std::string>& AllPlayerPrefs();  // the keys, in order
  static std::string GeneratePlayerPrefString();
  // Writes it into the settings. What can't be read in it stays as it is here.
  static void SetPlayerPrefString(std::string_view input);

  static std::string valueOf(const std::string& key);

  // Each piece of such a text.
  static void eachPiece(std::string_view text,
                        const std::function<void(std::string_view key, std::string_view value)>&);
  // The log is written so that it doesn't disturb the rest.
  static std::string inPiece(std::string log);
  static std::string fromPiece(std::string_view piece);
};
