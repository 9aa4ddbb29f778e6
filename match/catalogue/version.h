// The game's version, as match logs and waiting online rooms name it. Only games of the same one meet: raise it
// whenever two devices say something else to each other (a new command, another field), or a match between old and new
// sticks.
#pragma once

#include <string_view>

inline constexpr std::string_view kVersion = "1.1";
