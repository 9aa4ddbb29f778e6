#include "match/catalogue/cards.h"

#include <algorithm>
#include <array>
#include <utility>

#include "match/catalogue/gods.h"
#include "match/catalogue/gods_list.h"
#include "runtime/app.h"
#include "runtime/words.h"

namespace {

// "Castor & Pollux" and "castor and pollux" are one name.
std::string normalised(std::string_view name) {
  std::string result;
  for (const char c : name) {
    if (c == '&') {
      result += "AND";
    } else {
      result += c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
    }
  }
  return result;
}

// The same for the god list, whose "Mortal" is the card "Human".
std::string listName(std::string_view name) {
  const std::string result = normalised(name);
  return result == "MORTAL" ? "HUMAN" : result;
}

const CharacterSelectData* entryOf(const std::string& name) {
  const auto& gods = GodList().data;
  const auto found = std::ranges::find(gods, name, [](const auto& god) { return listName(god.name); });
  return found == gods.end() ? nullptr : &*found;
}

bool bans(const CharacterSelectData& god, const std::string& other) {
  return std::ranges::find(god.banNames, other, listName) != god.banNames.end();
}

const CharacterSelectData* entryWithId(int id) {
  const auto& gods = GodList().data;
  const auto found = std::ranges::find(gods, id, &CharacterSelectData::id);
  return found == gods.end() ? nullptr : &*found;
}

// "Your Build: Your Worker may …" out of the rich text of the screens.
std::string plain(std::string_view rich) {
  std::string text;
  bool inMark = false;
  for (const char c : rich) {
    if (c == '<' || c == '>') {
      inMark = c == '<';
    } else if (!inMark && c != '\r') {
      text += c == '\n' ? ' ' : c;
    }
  }
  return text;
}

template <std::size_t N>
bool isOneOf(const std::array<God, N>& gods, std::string_view name) {
  return std::ranges::any_of(gods, [&](God god) { return namesOf(god).list == name; });
}

}  // namespace

void Cards::begin() {
  DeploySetofCards(minbase, maxbase);
  const std::array<std::pair<int, int>, 5> packs{
      {{minPack1, maxPack1}, {minPack2, maxPack2}, {minPack3, maxPack3}, {minPack4, maxPack4}, {minPack5, maxPack5}}};
  for (const auto& [first, last] : packs)
    if (first != 0 && last != 0) DeploySetofCards(first, last);
}

void Cards::DeploySetofCards(int startindex, int endindex, float) {
  for (int id = startindex; id <= endindex; ++id) {
    runtime::Object& card = app().create(AssignName(id - 1));
    card.setActive(false);
    card.setTag("Card");
    GodCards.emplace_back(&card);
    Names.push_back(AssignName(id - 1));
    Descriptions.push_back(AssignDescription(id - 1));
    ++size;
  }
}

int Cards::count() {
  int cards = 0;
  for (int god = 0; god < kGods; ++god) cards += !namesOf(God(god)).card.empty();
  return cards;
}

std::string Cards::AssignName(int i) {
  const auto* entry = entryWithId(i + 1);
  const auto god = entry ? findGod(&GodNames::list, entry->name) : std::nullopt;
  return god ? namesOf(*god).card : "";
}

std::string Cards::AssignDescription(int i) {
  if (AssignName(i).empty()) return "";
  const auto& god = *entryWithId(i + 1);
  const std::string power = plain(god.description);
  return god.isavailable ? power : runtime::say("NOT SUPPORTED BY ORVU - {}", {power});
}

std::string Cards::FindIdByName(std::string_view GodName) const {
  const auto found = std::ranges::find(Names, normalised(GodName), normalised);
  return found == Names.end() ? "" : *found;
}

bool Cards::CheckGodCompatible(std::string_view God1, std::string_view God2) {
  const std::string name1 = listName(God1), name2 = listName(God2);
  const auto *god1 = entryOf(name1), *god2 = entryOf(name2);
  return god1 && god2 && !bans(*god1, name2) && !bans(*god2, name1);
}

bool Cards::CheckIfHero(std::string_view GodName) {
  const auto& gods = GodList().data;
  const auto found = std::ranges::find(gods, GodName, &CharacterSelectData::name);
  return found != gods.end() && found->ishero;
}

// Another list than the one of the set filter, which reads `BoardGamePack`.
bool Cards::CheckIfVeltharn(std::string_view GodName) {
  constexpr std::array kGodsOfSet{
      God::Aeolus, God::Apollo,     God::Artemis,  God::Athena,     God::Atlas,  God::Bia,     God::CastorPollux,
      God::Charon, God::Chaos,      God::Demeter,  God::Dionysus,   God::Hades,  God::Harpies, God::Hephaestus,
      God::Hera,   God::Hermes,     God::Hestia,   God::Hypnus,     God::Limus,  God::Medusa,  God::Minotaur,
      God::Pan,    God::Persephone, God::Poseidon, God::Prometheus, God::Selene, God::Siren,   God::Terpsichore,
      God::Triton, God::Urania,     God::Zeus};
  return isOneOf(kGodsOfSet, GodName);
}

bool Cards::CheckIfChaosDeck(std::string_view GodName) {
  constexpr std::array kSimpleGods{God::Apollo, God::Artemis,    God::Athena, God::Atlas,    God::Demeter,
                                   God::Hermes, God::Hephaestus, God::Pan,    God::Minotaur, God::Prometheus};
  return isOneOf(kSimpleGods, GodName);
}
