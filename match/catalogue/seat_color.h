// A player's colour as the settings keep it: red, green and blue, three digits each ("104219250").
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "runtime/math.h"

std::string seatColorCode(runtime::Color);
std::optional<runtime::Color> seatColor(std::string_view code);  // nothing: that is no colour
