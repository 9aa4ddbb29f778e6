// Names and number texts that the whole engine shares.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace orvu::Definitions {

inline constexpr std::string_view PROGRAM_NAME = "Orvu";
inline constexpr std::string_view PROGRAM_VERSION = "2.1";
inline constexpr bool DEBUG_TRACE = false;

inline constexpr int OFF = -1;  // no cell
inline constexpr int EMPTY = 0;

// How a finished game looks to the player who asks.
inline constexpr int MC_DRAW = 0;  // or not finished
inline constexpr int MC_WIN = 1;
inline constexpr int MC_LOSS = -1;
inline constexpr int MC_UNKNOWN = -2;
inline constexpr int MC_FAULT = -3;

inline constexpr std::string_view HUMAN_DESCRIPTOR = "Human";
inline constexpr std::string_view ALPHA_BETA = "α";
inline constexpr double PHI = 1.618033988749895;

// A number as short as it goes, with a point on every device: 50, 0.5, 1E-05, 1E+20. At most 15 digits, 7 for a float.
std::string twodp(double value);
std::string twodp(float value);

std::string formatMs(int64_t ms);  // 999ms, 1.50s, 1m1.50s, 1h0m0.00s

}  // namespace orvu::Definitions
