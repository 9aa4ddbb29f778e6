#include "match/catalogue/gods.h"

#include <algorithm>
#include <vector>

#include "engine/rules/powers.h"
#include "runtime/enumerators.h"

namespace {

// What can't be derived from the name in the god list. The campaign and the sound bank have their own spellings.
struct Row {
  std::string_view list, campaignNode = {}, sound = {}, secondSound = {};  // no node: without an island
};

constexpr std::array<Row, kGods> kRows{{
    {"Mortal"},
    {"Achilles", "10_B_Achilles", "Creation/Achilles"},
    {"Adonis", "10_NEW_Adonis", "Musical/Adonis"},
    {"Aeolus", "10_D_Aeolus", "Hazardous/Aeolus"},
    {"Aphrodite", "04_D_Aphrodite", "Hazardous/Aphrodite"},
    {"Apollo", "03_A_Apollo", "Musical/Apolo"},
    {"Ares", "06_C_Ares", "Attacking/Ares"},
    {"Artemis", "02_B_Artemis", "Whoosh/Artemis"},
    {"Asteria", "12_NEW_Asteria", "Creation/Asteria"},
    {"Atalanta", "08_C_Atalanta", "Whoosh/Atalanta"},
    {"Athena", "04_C_Athena", "Hazardous/Athena"},
    {"Atlas", "02_A_Atlas", "Creation/Atlas"},
    {"Bellerophon", "11_C_Bellerophon", "Musical/Bellerophone"},
    {"Bia", "09_C_Bia", "Attacking/Bia"},
    {"Castor & Pollux", "07_B_Castor&Pollux", "Musical/CastorPollux"},
    {"Chaos"},
    {"Charon", "04_B_Charon", "Musical/Charon"},
    {"Charybdis", "07_D_Charybdis", "Water/Charybdis"},
    {"Chronus", "06_A_Chronus", "Hazardous/Chronus"},
    {"Circe"},
    {"Clio", "07_F_Clio", "Creation/Clio", "Hazardous/Clio"},
    {"Demeter", "07_B_Demeter", "Creation/Demeter"},
    {"Dionysus", "05_B_Dionysus", "Musical/Dionysus"},
    {"Eris", "10_A_Eris", "Whoosh/Eris"},
    {"Eros", "09_D_Eros", "Hazardous/Eros"},
    {"Europa & Talus", "05_C_Europa&Talus", "Hazardous/Europa and Talus Pan"},
    {"Gaea", "09_E_Gaea", "Creation/Gaea"},
    {"Graeae", "05_A_Graeae", "Creation/Graeae"},
    {"Hades", "12_C_Hades", "Hazardous/Hades"},
    {"Harpies", "06_E_Harpies", "Attacking/Harpies"},
    {"Hecate"},
    {"Hephaestus", "03_B_Hephaestus", "Creation/Hephestus"},
    {"Hera", "09_A_Hera", "Hazardous/Hera"},
    {"Heracles", "12_B_Heracles", "Creation/Heracles"},
    {"Hermes", "08_D_Hermes", "Whoosh/Hermes"},
    {"Hestia", "11_B_Hestia", "Creation/Hestia"},
    {"Hippolyta", "07_C_Hippolyta", "Hazardous/Hippolyta"},
    {"Hydra"},
    {"Hypnus", "10_E_Hypnus", "Musical/Hypnus"},
    {"Iris", "11_NEW_Iris", "Whoosh/Iris"},
    {"Jason", "08_F_Jason", "Creation/Jason"},
    {"Limus", "11_A_Limus", "Hazardous/Limus"},
    {"Maenads", "09_NEW_Maenads", "Musical/Maenads"},
    {"Medea", "10_C_Medea", "Attacking/Medea"},
    {"Medusa", "04_A_Medusa", "Attacking/Medusa"},
    {"Minotaur", "01_Minotaur", "Attacking/Minotaur"},
    {"Moerae"},
    {"Morpheus", "07_E_Morpheus", "Creation/Morpheus"},
    {"Nemesis", "09_F_Nemesis", "Musical/Nemesis"},
    {"Nyx"},
    {"Odysseus", "12_A_Odysseus", "Attacking/Odysseus"},
    {"Pan", "09_B_Pan", "Musical/Pan_Bush", "Musical/Pan_Win"},
    {"Pegasus", "07_NEW_Pegasus", "Musical/Pegasus"},
    {"Persephone", "06_B_Persephone", "Musical/Persephone"},
    {"Polyphemus", "08_E_Polyphemus", "Creation/Polyphemus"},
    {"Poseidon", "05_D_Poseidon", "Water/Poseidon"},
    {"Prometheus", "11_D_Prometheus", "Creation/Prometius"},
    {"Proteus", "11_E_Proteus", "Attacking/Proteus"},
    {"Scylla", "06_D_Scylla", "Attacking/Scylla"},
    {"Selene", "08_B_Selene", "Creation/Selene"},
    {"Siren", "10_NEW_Siren", "Musical/Siren"},
    {"Tartarus"},
    {"Terpsichore", "07_A_Terpsichore", "Musical/Terpsichore"},
    {"Theseus", "08_A_Theseus", "Attacking/Theseus"},
    {"Triton", "10_F_Triton", "Water/Triton"},
    {"Tyche"},
    {"Urania", "03_C_Urania", "Whoosh/Urania"},
    {"Zeus", "06_F_Zeus", "Creation/Zeus"},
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
  names.sounds = {std::string(row.sound), std::string(row.secondSound)};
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
