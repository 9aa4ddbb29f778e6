// The colours of the players. Workers have a coat of each that can be chosen.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "runtime/math.h"

namespace coat {
inline constexpr runtime::Color kWhite = runtime::Color::bytes(226, 237, 231),
                                kBlue = runtime::Color::bytes(104, 219, 250),
                                kPink = runtime::Color::bytes(255, 201, 250),
                                kTan = runtime::Color::bytes(216, 201, 198),
                                kOrange = runtime::Color::bytes(255, 174, 136),
                                kPurple = runtime::Color::bytes(197, 198, 255);
}
inline constexpr runtime::Color kSeatColors[] = {coat::kBlue, coat::kOrange};  // who chooses none

// As the settings keep it: red, green and blue, three digits each ("104219250").
std::string seatColorCode(runtime::Color);
std::optional<runtime::Color> seatColor(std::string_view code);  // nothing: that is no colour
