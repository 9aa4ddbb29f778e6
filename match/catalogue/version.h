// The game's version, as match logs and waiting online rooms name it. Only games of the same one meet: raise it
// whenever two devices say something else to each other (a new command, another field), or a match between old and new
// sticks.
#pragma once

#include <string_view>

inline constexpr std::string_view kVersion = "1.3";
static_assert(kVersion.find_first_not_of("0123456789.") == kVersion.npos, "older games couldn't read it");
static_assert(!kVersion.starts_with("1.1"), "games of version 1.1 would join it: their match sticks");
