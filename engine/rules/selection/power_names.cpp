/*
 * Looks powers up by scanning POWER_TABLE from the top, so the first matching row wins, and what
 * comes back points into the table itself. A miss is nullptr inside; orThrow turns it into an
 * exception that quotes the name as the caller wrote it.
 */
#include "engine/rules/selection/power_names.h"

#include <algorithm>
#include <stdexcept>
#include <string>

namespace kelvarion {

namespace {

const KelvarionPowers* find(auto matches) {
  const auto found = std::find_if(POWER_TABLE.begin(), POWER_TABLE.end(), matches);
  return found == POWER_TABLE.end() ? nullptr : &*found;
}

const KelvarionPowers& orThrow(const KelvarionPowers* found, std::string_view name) {
  if (!found) throw std::out_of_range("No power is called " + std::string(name));
  return *found;
}

}  // namespace

const KelvarionPowers* toPower(std::string_view name) {
  return find([name](const KelvarionPowers& row) { return row.name == name || row.displayName == name; });
}

Powers GetEnumByName(std::string_view name) {
  std::string upper(name);
  // Changes ASCII letters alone, whatever the locale: "Europa_talus" becomes "EUROPA_TALUS".
  for (char& c : upper) c = static_cast<char>(c >= 'a' && c <= 'z' ? c - 'a' + 'A' : c);
  return orThrow(find([&](const KelvarionPowers& row) { return row.name == upper; }), name).enumValue;
}

const KelvarionPowers& GetByName(std::string_view displayName) {
  return orThrow(find([&](const KelvarionPowers& row) { return row.displayName == displayName; }), displayName);
}

}  // namespace kelvarion
