// How often each power wins against each other one. For drawing fair pairs.
#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "engine/rules/powers.h"

namespace kelvarion::KelvarionPowerStats {

inline constexpr int SIZE = 92;

// Some are powers of other editions and have no games here.
extern const std::array<std::string_view, SIZE> indexNames;

std::optional<Powers> powerAt(int index);  // the power of this name, if we have it
int indexOf(Powers power);                 // -1 if the statistics don't name it

// The share of its games that the row's power won, moving first, against the column's. NaN: there are no games.
float statMatrix(int row, int column);

}  // namespace kelvarion::KelvarionPowerStats
