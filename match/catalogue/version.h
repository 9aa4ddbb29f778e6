// The game's version, as match logs and waiting online rooms name it.
#pragma once

#include <string_view>

inline constexpr std::string_view kVersion = "1.0";
