// Words that the player reads.
#pragma once

#include <string>
#include <string_view>

namespace runtime {

// The one of the two that is in the language of the running app. A widget whose text stays follows a change of the
// language by itself, when its English words stand in the table of scenes/captions.cpp.
std::string localized(std::string_view english, std::string_view italian);

// Both of them, for tables and constants.
struct Words {
  const char *english, *italian;
  std::string here() const { return localized(english, italian); }
};

// In capital letters, whatever the alphabet of Europe: "può" gives "PUÒ". The text keeps its length in bytes.
std::string upper(std::string text);

}  // namespace runtime
