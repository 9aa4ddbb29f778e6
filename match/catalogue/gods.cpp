#include "match/catalogue/gods.h"

#include <algorithm>
#include <array>
#include <vector>

#include "engine/rules/powers.h"
#include "runtime/enumerators.h"

namespace {

// What can't be derived from the name in the god list. The campaign has its own spellings.
struct Row {
  std::string_view list, campaignNode = {};  // no node: without an island
};

constexpr std::array<Row, kGods> kRows{{
    {"Mortal"},
    {"Achilles", "10_B_Achilles"},
    {"Adonis", "10_NEW_Adonis"},
    {"Aeolus", "10_D_Aeolus"},
    {"Aphrodite", "04_D_Aphrodite"},
    {"Apollo", "03_A_Apollo"},
    {"Ares", "06_C_Ares"},
    {"Artemis", "02_B_Artemis"},
    {"Asteria", "12_NEW_Asteria"},
    {"Atalanta", "08_C_Atalanta"},
    {"Athena", "04_C_Athena"},
    {"Atlas", "02_A_Atlas"},
    {"Bellerophon", "11_C_Bellerophon"},
    {"Bia", "09_C_Bia"},
    {"Castor & Pollux", "07_B_Castor&Pollux"},
    {"Chaos"},
    {"Charon", "04_B_Charon"},
    {"Charybdis", "07_D_Charybdis"},
    {"Chronus", "06_A_Chronus"},
    {"Circe"},
    {"Clio", "07_F_Clio"},
    {"Demeter", "07_B_Demeter"},
    {"Dionysus", "05_B_Dionysus"},
    {"Eris", "10_A_Eris"},
    {"Eros", "09_D_Eros"},
    {"Europa & Talus", "05_C_Europa&Talus"},
    {"Gaea", "09_E_Gaea"},
    {"Graeae", "05_A_Graeae"},
    {"Hades", "12_C_Hades"},
    {"Harpies", "06_E_Harpies"},
    {"Hecate"},
    {"Hephaestus", "03_B_Hephaestus"},
    {"Hera", "09_A_Hera"},
    {"Heracles", "12_B_Heracles"},
    {"Hermes", "08_D_Hermes"},
    {"Hestia", "11_B_Hestia"},
    {"Hippolyta", "07_C_Hippolyta"},
    {"Hydra"},
    {"Hypnus", "10_E_Hypnus"},
    {"Iris", "11_NEW_Iris"},
    {"Jason", "08_F_Jason"},
    {"Limus", "11_A_Limus"},
    {"Maenads", "09_NEW_Maenads"},
    {"Medea", "10_C_Medea"},
    {"Medusa", "04_A_Medusa"},
    {"Minotaur", "01_Minotaur"},
    {"Moerae"},
    {"Morpheus", "07_E_Morpheus"},
    {"Nemesis", "09_F_Nemesis"},
    {"Nyx"},
    {"Odysseus", "12_A_Odysseus"},
    {"Pan", "09_B_Pan"},
    {"Pegasus", "07_NEW_Pegasus"},
    {"Persephone", "06_B_Persephone"},
    {"Polyphemus", "08_E_Polyphemus"},
    {"Poseidon", "05_D_Poseidon"},
    {"Prometheus", "11_D_Prometheus"},
    {"Proteus", "11_E_Proteus"},
    {"Scylla", "06_D_Scylla"},
    {"Selene", "08_B_Selene"},
    {"Siren", "10_NEW_Siren"},
    {"Tartarus"},
    {"Terpsichore", "07_A_Terpsichore"},
    {"Theseus", "08_A_Theseus"},
    {"Triton", "10_F_Triton"},
    {"Tyche"},
    {"Urania", "03_C_Urania"},
    {"Zeus", "06_F_Zeus"},
    {"Random"},
}};
static_assert(kGods == runtime::countOf<God>() && kRows.back().list == "Random", "a god has no row");

std::string replaced(std::string_view text, std::string_view what, std::string_view by) {
  std::string result(text);
  if (auto at = result.find(what); at != std::string::npos) result.replace(at, what.size(), by);
  return result;
}

// Some powers are known to the engine by name only.
bool hasRules(std::string_view power) {
  const auto row = std::ranges::find(kelvarion::POWER_TABLE, power, &kelvarion::KelvarionPowers::name);
  return row != kelvarion::POWER_TABLE.end() && !(row->powerFlags & kelvarion::PF_UNIMPLEMENTED);
}

char upper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c; }
char lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; }

std::string mapped(std::string text, char (*letter)(char)) {
  std::transform(text.begin(), text.end(), text.begin(), letter);
  return text;
}

GodNames spell(God god) {
  const Row& row = kRows[static_cast<std::size_t>(god)];
  GodNames names;
  names.list = row.list;
  names.handOff = mapped(names.list, upper);
  if (god == God::Random) return names;

  const bool mortal = god == God::Mortal;
  names.enginePower = mortal ? "MAN" : replaced(names.handOff, " & ", "_");
  names.engineDisplay = names.enginePower.front() + mapped(names.enginePower.substr(1), lower);
  const bool playable = hasRules(names.enginePower);
  if (playable) names.playedAs = names.enginePower;
  if (god == God::Hecate) names.playedAs = "MAN";  // her hidden workers are the match's business
  if (god != God::Hydra && god != God::Nyx) {      // there are no cards of these two
    names.card = mortal ? "Human" : replaced(row.list, "&", "and");
    names.menu = mortal ? "Human" : replaced(row.list, " & ", "_and_");
  }
  if (!mortal) names.statistics = replaced(row.list, " & ", "");
  if (playable && !mortal) names.achievement = mapped(replaced(row.list, " & ", "_and_"), lower);
  names.campaignNode = row.campaignNode;
  return names;
}

const std::vector<GodNames>& table() {
  static const std::vector<GodNames> all = [] {
    std::vector<GodNames> made;
    for (int i = 0; i < kGods; ++i) made.push_back(spell(static_cast<God>(i)));
    return made;
  }();
  return all;
}

}  // namespace

const GodNames& namesOf(God god) { return table().at(static_cast<std::size_t>(god)); }

std::optional<God> findGod(std::string GodNames::*place, std::string_view name) {
  if (name.empty()) return std::nullopt;
  const auto& all = table();
  const auto found = std::find_if(all.begin(), all.end(), [&](const GodNames& names) { return names.*place == name; });
  if (found == all.end()) return std::nullopt;
  return static_cast<God>(found - all.begin());
}
