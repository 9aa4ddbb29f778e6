// Powers by name. Each has two: "EUROPA_TALUS" and "Europa_talus". Names are compared exactly; whoever takes any letter
// case makes the text upper case first.
#pragma once

#include <string_view>

#include "engine/rules/powers.h"

namespace kelvarion {

const KelvarionPowers* toPower(std::string_view name);  // either name; nullptr if no power is called that

// These throw std::out_of_range for an unknown name.
Powers GetEnumByName(std::string_view name);  // in any letter case
const KelvarionPowers& GetByName(std::string_view displayName);

}  // namespace kelvarion
