// PlayerPrefs: settings, progress and what one screen hands to the next, each stored with a check value.
//
// A value that was changed outside the game reads as its default. Reads are checked once and then come from memory, so
// that a screen may read as much as it likes in every frame. Main thread only.
#pragma once

#include <string>
#include <string_view>

class PlayerPrefs {
 public:
  // Nothing is written when the value is there already, so a screen may also write in every frame.
  static void SetInt(std::string_view key, int value);
  static void SetFloat(std::string_view key, float value);
  static void SetString(std::string_view key, std::string_view value);

  // The default when the entry is missing, of another type, or fails its check.
  static int GetInt(std::string_view key, int defaultValue = 0);
  static float GetFloat(std::string_view key, float defaultValue = 0);
  static std::string GetString(std::string_view key, std::string_view defaultValue = "");

  static bool HasKey(std::string_view key);     // without a check
  static bool IsDamaged(std::string_view key);  // there, but it fails its check
  static int CountDamaged();
  static void DeleteKey(std::string_view key);
  static void DeleteAll();  // everything in the app's store, entries without a check value too
};
