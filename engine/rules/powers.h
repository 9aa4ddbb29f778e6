// The gods and heroes. A position names a player's power by its enumerator; the row tells its plain properties.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/rules/constants.h"

namespace kelvarion {

enum class Powers : uint8_t {
#define POWER(name, ...) name,
#include "engine/rules/power_table.inc"
#undef POWER
};

// "EUROPA_TALUS" as players' texts write it: "Europa_talus".
class DisplayName {
 public:
  constexpr explicit DisplayName(std::string_view name) : size_(name.size()) {
    for (size_t i = 0; i < size_; ++i) {
      const bool lower = i > 0 && name[i] >= 'A' && name[i] <= 'Z';
      text_[i] = static_cast<char>(name[i] + (lower ? 'a' - 'A' : 0));
    }
  }
  constexpr operator std::string_view() const { return {text_.data(), size_}; }

 private:
  std::array<char, 20> text_{};
  size_t size_;
};

struct KelvarionPowers {
  Powers enumValue;
  std::string_view name;
  int count;            // workers
  int deploy;           // of these, placed at the start; the others come later, through the power itself
  uint32_t tricky;      // curses that don't bind this power's steps
  uint32_t flags;       // bans, F_HERO, and the curse laid on all opponents
  uint32_t globalFlag;  // set in the global word while somebody plays this power
  uint32_t powerFlags;  // PF_…
  std::string_view powerDescription;
  DisplayName displayName{name};

  // The words by which a filter finds the power: "Jason", "Hero", "ExtraWorkers".
  std::vector<std::string_view> descriptors() const;
};

inline constexpr std::array POWER_TABLE{
#define POWER(name, count, deploy, tricky, flags, globalFlag, powerFlags, description) \
  KelvarionPowers{Powers::name, #name, count, deploy, tricky, flags, globalFlag, powerFlags, description},
#include "engine/rules/power_table.inc"
#undef POWER
};
inline constexpr int POWER_COUNT = static_cast<int>(POWER_TABLE.size());

constexpr const KelvarionPowers& power(Powers value) { return POWER_TABLE[static_cast<int>(value)]; }

// All rows in the order in which filters and hero weights go through them: AEOLUS comes before AEOLUS_OLD.
std::array<const KelvarionPowers*, POWER_COUNT> allPowers();

}  // namespace kelvarion
