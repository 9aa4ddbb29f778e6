// GameManagerGoogle: the player's progress as one text, which his account keeps for his next device: 388 settings, and
// the log of the matches at the table. The form never changes: it lies in the accounts.
//
//   OdysseyLevel_01_Minotaur_STATE=1@@OdysseyLevel_01_Minotaur_MENU_STATE_0=1@@…@@XML=<?xml …
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

struct GameManagerGoogle {
  static const std::vector<std::string>& AllPlayerPrefs();  // the keys, in order
  static std::string GeneratePlayerPrefString();
  // Writes it into the settings. What can't be read in it stays as it is here.
  static void SetPlayerPrefString(std::string_view input);

  // How a value is kept.
  enum class Form { Whole, Number, Text };
  static Form formOf(std::string_view key);
  static std::string valueOf(const std::string& key);

  // Each piece of such a text.
  static void eachPiece(std::string_view text,
                        const std::function<void(std::string_view key, std::string_view value)>&);
  // The log is written so that it doesn't disturb the rest.
  static std::string inPiece(std::string log);
  static std::string fromPiece(std::string_view piece);
};
