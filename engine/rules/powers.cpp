/*
 * Turns a power's row into the words a filter matches and lists the rows for iteration, handing
 * out views and pointers rather than copies.
 */
#include "engine/rules/powers.h"

#include <utility>

namespace kelvarion {

std::vector<std::string_view> KelvarionPowers::descriptors() const {
  std::vector<std::string_view> words{displayName};
  auto addIf = [&](bool condition, std::string_view word) {
    if (condition) words.push_back(word);
  };
  addIf(flags & F_HERO, "Hero");
  addIf(flags & F_BAN_EXPERIMENTAL, "Experimental");
  addIf(flags & F_BAN_BUGGY, "Buggy");
  addIf(flags & F_BAN_WRONG, "Wrong");
  // A hero never gets "3P", even without F_BAN3P.
  addIf(!(flags & (F_BAN3P | F_HERO)), "3P");
  addIf(!(flags & F_BAN4P), "4P");
  addIf(powerFlags & PF_UNIMPLEMENTED, "Unimplemented");
  addIf(powerFlags & PF_RANDOMIZED, "Randomized");
  addIf(count != 2, "ExtraWorkers");
  return words;
}

std::array<const KelvarionPowers*, POWER_COUNT> allPowers() {
  std::array<const KelvarionPowers*, POWER_COUNT> rows{};
  for (int i = 0; i < POWER_COUNT; ++i) rows[i] = &POWER_TABLE[i];
  // From here on these two enumerators no longer index their own rows; power() reads the table
  // itself.
  std::swap(rows[static_cast<int>(Powers::AEOLUS_OLD)], rows[static_cast<int>(Powers::AEOLUS)]);
  return rows;
}

}  // namespace kelvarion
