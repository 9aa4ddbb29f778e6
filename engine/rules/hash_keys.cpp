/*
 * Draws all keys in turn from one generator, so reordering or resizing a table changes the keys of
 * those filled after it.
 */
#include "engine/rules/hash_keys.h"

#include "engine/foundation/random.h"

namespace kelvarion {

HashKeys::HashKeys() {
  orvu::Random random = orvu::HashGenerator::classRng("KelvarionGame");
  auto fill = [&](auto& row) {
    for (int64_t& key : row) key = orvu::HashGenerator::nextLong(random);
  };
  auto fillRows = [&](auto& table) {
    for (auto& row : table) fill(row);
  };
  fillRows(hashes);
  fill(phashes);
  fillRows(mhashes);
  fillRows(shashes);
  fillRows(thashes);
  fillRows(fhashes);
}

}  // namespace kelvarion
