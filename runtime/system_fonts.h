// The fonts of this system, for letters that the game's own ones don't have: players write their names as they like.
#pragma once

#include <filesystem>
#include <optional>

namespace runtime {

struct FontFile {
  std::filesystem::path path;
  int face = 0;  // a file may hold several
};
std::optional<FontFile> systemFontWith(char32_t letter, bool bold);  // none: nobody can write it here

}  // namespace runtime
