/*
 * Holds the table of win shares between powers and translates between a power and its place in it.
 * An index leads to a name in indexNames, powerAt turns that name into a power, and indexOf is the
 * same mapping reversed, worked out once and kept. Nothing but position ties a name to its row and
 * column of shares, so indexNames and win_shares.inc have to keep the same order. Callers go from
 * power to index first and then read the share with statMatrix, which takes indices only.
 */
#include "engine/rules/selection/power_stats.h"

#include <limits>

#include "engine/rules/selection/power_names.h"

namespace kelvarion::KelvarionPowerStats {

namespace {

// In thousandths by row and column, -1 without games: so is what the tool bench/win_shares hasn't written yet.
struct Share {
  // This default also fills every entry that the include leaves out. A plain integer would become
  // 0 there, which reads as a real share of nothing instead of as no games.
  int16_t thousandths = -1;
};
// The include is pasted between the braces, so it may contain nothing but initialisers and
// comments. Too many rows, or a number that doesn't fit 16 bits, stops the build; too few rows
// pass silently and count as having no games.
constexpr Share WIN_SHARES[SIZE][SIZE] = {
#include "engine/rules/selection/win_shares.inc"
};

}  // namespace

// The order is part of the data: it is alphabetical up to "Zeus", and then Hecate, Moerae and
// Tartarus follow. Sorting them in, or adding a name in the middle, would attach the shares of all
// later rows and columns to the wrong powers unless the table is rearranged with it. These
// spellings are also what chooseFromStats returns.
const std::array<std::string_view, SIZE> indexNames{"Achilles",
                                                    "Adonis",
                                                    "Aeolus",
                                                    "Agamemnon",
                                                    "Aloadae",
                                                    "AntaeusOther",
                                                    "Aphrodite",
                                                    "Apollo",
                                                    "Arachne",
                                                    "Ares",
                                                    "Artemis",
                                                    "Asteria",
                                                    "Atalanta",
                                                    "Athena",
                                                    "Atlas",
                                                    "Bellerophon",
                                                    "Bia",
                                                    "CastorPollux",
                                                    "CentaurExtra",
                                                    "Cerberus",
                                                    "Chaos",
                                                    "Charon",
                                                    "CharonNotHigher",
                                                    "Charybdis",
                                                    "Chronus",
                                                    "Chronus4",
                                                    "Circe",
                                                    "Clio",
                                                    "Deimos",
                                                    "Demeter",
                                                    "Dionysus",
                                                    "Eirene",
                                                    "Epimetheus",
                                                    "Erinyes",
                                                    "Eris",
                                                    "Eros",
                                                    "EuropaTalus",
                                                    "Gaea",
                                                    "Graeae",
                                                    "Hades",
                                                    "Harpies",
                                                    "Helios",
                                                    "Hephaestus",
                                                    "Hera",
                                                    "Heracles",
                                                    "Hermes",
                                                    "Hestia",
                                                    "Hippolyta",
                                                    "Hydra",
                                                    "Hydra4",
                                                    "Hypnus",
                                                    "Icarus",
                                                    "Iris",
                                                    "Jason",
                                                    "KhioneFreeze",
                                                    "Limus",
                                                    "Lotophagi",
                                                    "Maenads",
                                                    "Medea",
                                                    "Medusa",
                                                    "Minotaur",
                                                    "Morpheus",
                                                    "Nemesis",
                                                    "Nyx",
                                                    "Odysseus",
                                                    "Oracle",
                                                    "Oreads",
                                                    "OrpheusEurydice",
                                                    "Pan",
                                                    "Pandora",
                                                    "PandoraBox",
                                                    "Pegasus",
                                                    "Persephone",
                                                    "Philotes",
                                                    "Phobos",
                                                    "Polyphemus",
                                                    "Poseidon",
                                                    "Prometheus",
                                                    "Proteus",
                                                    "Scylla",
                                                    "Selene",
                                                    "Siren",
                                                    "Terpsichore",
                                                    "Theseus",
                                                    "Triton",
                                                    "TrojanHorse",
                                                    "Tyche",
                                                    "Urania",
                                                    "Zeus",
                                                    "Hecate",
                                                    "Moerae",
                                                    "Tartarus"};

std::optional<Powers> powerAt(int index) {
  // at() throws std::out_of_range for an index outside the table; a negative one turns into a huge
  // unsigned number and throws as well.
  const std::string_view name = indexNames.at(index);
  // This name and the next lack the underscore that the power table has, as in "Europa_talus".
  // toPower compares exactly and would miss them.
  if (name == "CastorPollux") return Powers::CASTOR_POLLUX;
  if (name == "EuropaTalus") return Powers::EUROPA_TALUS;
  const KelvarionPowers* row = toPower(name);
  // A name that the power table doesn't know gives nullopt. Its row stays in the table, but
  // indexOf never leads to it.
  return row ? std::optional(row->enumValue) : std::nullopt;
}

int indexOf(Powers power) {
  // Filled at the first call by running powerAt over all indices; later calls are a plain array
  // read. Initialising a local static is thread-safe, so no lock is needed.
  static const auto indices = [] {
    std::array<int, POWER_COUNT> result;
    // Powers that have no statistics keep -1, and callers must test for it before they use the
    // result as an index.
    result.fill(-1);
    for (int i = 0; i < SIZE; ++i) {
      // Should two names lead to the same power, the later index would replace the earlier one.
      if (const auto found = powerAt(i)) result[static_cast<int>(*found)] = i;
    }
    return result;
  }();
  // The enum value itself is the position, so the values of Powers have to lie between 0 and
  // POWER_COUNT - 1.
  return indices[static_cast<int>(power)];
}

// Both indices must already lie between 0 and SIZE - 1, since they go straight into the array. The
// result belongs to the row: chooseFromStats takes 0.5 or more as the row being favoured. Swapping
// the arguments reads another entry, which needn't be one minus this one.
float statMatrix(int row, int column) {
  const int share = WIN_SHARES[row][column].thousandths;
  // An entry of 535 becomes 0.535, and a negative one NaN. Every ordered comparison with NaN is
  // false, so a range test drops such pairs by itself; code that averages or sorts shares has to
  // filter them out first.
  return share < 0 ? std::numeric_limits<float>::quiet_NaN() : static_cast<float>(share) / 1000;
}

}  // namespace kelvarion::KelvarionPowerStats
