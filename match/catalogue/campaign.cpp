#include "match/catalogue/campaign.h"

#include <algorithm>

#include "match/catalogue/achievements.h"
#include "match/catalogue/settings.h"

namespace {

using enum God;
using enum OdysseyLevelNodeState;

constexpr bool kWonHere = true, kFree = false;
constexpr God kChooses = Random;

// What holds for the whole map: every island can be reached, and only the first one can bar the way to Hades. Levels
// never fall along a path. Nobody meets himself or a god that he may not face: whoever adds a ban to the god list looks
// through this table. The first match is a foretaste, its opponent waits on an island that it opens.
const std::vector<CampaignNode>& table() {
  // clang-format off
  static const std::vector<CampaignNode> all{
    {Minotaur, kFree, 1, {0, -180}, {Atlas, Artemis}, {{Atlas, 1}, {Apollo, 2}}},
    {Atlas, kFree, 1, {-340, -390}, {Apollo, Hephaestus}, {{Hephaestus, 1}, {kChooses, 1}, {Artemis, 2}}},
    {Artemis, kFree, 1, {340, -390}, {Hephaestus, Urania}, {{Urania, 1}, {Atlas, 2}}},
    {Apollo, kFree, 1, {-660, -600}, {Medusa, Charon}, {{Medusa, 1}, {kChooses, 2}, {Minotaur, 2}}},
    {Hephaestus, kWonHere, 1, {0, -600}, {Charon, Athena}, {{Charon, 1}, {Urania, 2}}},
    {Urania, kWonHere, 1, {660, -600}, {Athena, Aphrodite}, {{Athena, 1}, {kChooses, 2}, {Hephaestus, 2}}},
    {Medusa, kFree, 2, {-900, 400}, {Graeae}, {{Graeae, 2}, {kChooses, 2}, {Charon, 3}}},
    {Charon, kFree, 2, {-320, 330}, {Graeae, Dionysus}, {{Dionysus, 2}, {kChooses, 2}, {Medusa, 3}}},
    {Athena, kFree, 2, {320, 330}, {EuropaTalus, Poseidon}, {{EuropaTalus, 2}, {kChooses, 2}, {Aphrodite, 3}}},
    {Aphrodite, kFree, 2, {900, 400}, {Poseidon}, {{Poseidon, 2}, {kChooses, 2}, {Athena, 3}}},
    {Graeae, kWonHere, 2, {-900, -130}, {Chronus, Persephone}, {{Chronus, 2}, {kChooses, 2}, {Dionysus, 3}}},
    {Dionysus, kWonHere, 2, {-320, -260}, {Persephone, Ares}, {{Ares, 2}, {kChooses, 2}, {Graeae, 3}}},
    {Chronus, kFree, 3, {-1050, 320}, {Terpsichore}, {{Apollo, 2}, {kChooses, 3}, {Persephone, 3}}},
    {Persephone, kFree, 3, {-640, 100}, {Terpsichore, CastorPollux}, {{Terpsichore, 2}, {kChooses, 3}, {Chronus, 3}}},
    {EuropaTalus, kWonHere, 2, {320, -260}, {Scylla, Harpies}, {{Scylla, 2}, {kChooses, 2}, {Poseidon, 3}}},
    {CastorPollux, kWonHere, 4, {-740, 80}, {Theseus, Selene}, {{Demeter, 3}, {kChooses, 3}, {Terpsichore, 4}}},
    {Poseidon, kFree, 2, {900, -130}, {Harpies, Zeus}, {{Zeus, 2}, {kChooses, 2}, {EuropaTalus, 3}}},
    {Ares, kFree, 3, {-220, 320}, {Demeter, Hippolyta}, {{Minotaur, 2}, {kChooses, 3}, {Scylla, 3}}},
    {Scylla, kFree, 3, {220, 320}, {Hippolyta, Charybdis}, {{Charybdis, 2}, {kChooses, 3}, {Ares, 3}}},
    {Harpies, kWonHere, 3, {640, 100}, {Morpheus, Clio}, {{Artemis, 2}, {kChooses, 3}, {Zeus, 3}}},
    {Terpsichore, kFree, 4, {-1090, 330}, {Theseus}, {{Theseus, 3}, {kChooses, 3}, {CastorPollux, 4}}},
    {Demeter, kWonHere, 4, {-370, 330}, {Selene}, {{Persephone, 3}, {kChooses, 3}, {Hippolyta, 4}}},
    {Zeus, kFree, 3, {1050, 320}, {Clio}, {{Aphrodite, 2}, {kChooses, 3}, {Harpies, 3}}},
    {Hippolyta, kFree, 4, {0, 80}, {Atalanta, Hermes}, {{Atalanta, 3}, {kChooses, 3}, {Demeter, 4}}},
    {Theseus, kWonHere, 5, {-1000, 260}, {Hera}, {{CastorPollux, 3}, {Selene, 4}}},
    {Pegasus, kWonHere, 4, {1130, -220}, {}, {{Clio, 3}, {kChooses, 3}, {Morpheus, 4}}},
    {Charybdis, kFree, 4, {370, 330}, {Polyphemus}, {{Harpies, 3}, {kChooses, 3}, {Clio, 4}}},
    {Morpheus, kFree, 4, {740, 80}, {Polyphemus, Jason}, {{Polyphemus, 3}, {kChooses, 3}, {Pegasus, 4}}},
    {Selene, kFree, 5, {-600, 20}, {Hera, Pan}, {{Pan, 3}, {kChooses, 3}, {Theseus, 4}}},
    {Clio, kFree, 4, {1010, 330}, {Jason, Pegasus}, {{Pegasus, 3}, {kChooses, 3}, {Charybdis, 4}}},
    {Hera, kFree, 6, {-900, 280}, {Eris, Maenads}, {{Maenads, 3}, {kChooses, 4}, {Bia, 4}}},
    {Atalanta, kWonHere, 5, {-200, 260}, {Bia}, {{Hippolyta, 3}, {Hermes, 4}}},
    {Hermes, kFree, 5, {200, 20}, {Bia, Eros}, {{Bia, 3}, {kChooses, 3}, {Atalanta, 4}}},
    {Polyphemus, kWonHere, 5, {600, 260}, {Gaea}, {{Morpheus, 3}, {Jason, 4}}},
    {Pan, kFree, 6, {-560, 40}, {Eris, Achilles}, {{Selene, 3}, {kChooses, 4}, {Maenads, 4}}},
    {Bia, kFree, 6, {-200, 280}, {Medea}, {{Hermes, 3}, {kChooses, 4}, {Eros, 4}}},
    {Jason, kWonHere, 5, {900, 20}, {Gaea, Nemesis}, {{Gaea, 3}, {Polyphemus, 4}}},
    {Eros, kFree, 6, {200, 40}, {Medea, Aeolus}, {{Medea, 3}, {kChooses, 4}, {Hera, 4}}},
    {Siren, kWonHere, 7, {-1090, -80}, {}, {{Eris, 4}, {kChooses, 4}, {Achilles, 5}}},
    {Eris, kWonHere, 7, {-880, 380}, {Limus, Siren}, {{Siren, 4}, {kChooses, 4}, {Medea, 5}}},
    {Maenads, kWonHere, 6, {-1090, -180}, {}, {{Hera, 3}, {kChooses, 4}, {Pan, 4}}},
    {Gaea, kFree, 6, {600, 280}, {Hypnus}, {{Jason, 3}, {kChooses, 4}, {Nemesis, 4}}},
    {Achilles, kWonHere, 7, {-540, 140}, {Limus, Hestia}, {{Limus, 4}, {Siren, 5}}},
    {Nemesis, kWonHere, 6, {1000, 40}, {Hypnus, Triton}, {{Hypnus, 3}, {kChooses, 4}, {Gaea, 4}}},
    {Adonis, kWonHere, 7, {1090, -320}, {}, {{Triton, 4}, {Aeolus, 5}}},
    {Medea, kWonHere, 7, {-200, 380}, {Hestia, Bellerophon}, {{Eros, 4}, {Eris, 5}}},
    {Aeolus, kFree, 7, {200, 140}, {Bellerophon, Prometheus}, {{Bellerophon, 4}, {kChooses, 4}, {Adonis, 5}}},
    {Hypnus, kFree, 7, {600, 380}, {Prometheus, Proteus}, {{Nemesis, 4}, {kChooses, 4}, {Triton, 5}}},
    {Triton, kFree, 7, {1000, 140}, {Proteus, Adonis}, {{Adonis, 4}, {kChooses, 4}, {Hypnus, 5}}},
    {Limus, kFree, 8, {-860, 560}, {Asteria, Odysseus}, {{Asteria, 4}, {kChooses, 4}, {Hestia, 5}}},
    {Hestia, kFree, 8, {-430, 380}, {Odysseus}, {{Odysseus, 4}, {kChooses, 4}, {Limus, 5}}},
    {Bellerophon, kWonHere, 8, {0, 560}, {Odysseus, Heracles}, {{Aeolus, 4}, {Hades, 5}}},
    {Iris, kWonHere, 8, {1090, 240}, {}, {{Proteus, 4}, {kChooses, 4}, {Prometheus, 5}}},
    {Prometheus, kFree, 8, {430, 380}, {Heracles}, {{Heracles, 4}, {kChooses, 4}, {Proteus, 5}}},
    {Proteus, kFree, 8, {860, 560}, {Heracles, Iris}, {{Iris, 4}, {kChooses, 4}, {Bellerophon, 5}}},
    {Odysseus, kWonHere, 8, {-380, 60}, {Hades}, {{Hestia, 4}, {Asteria, 5}}},
    {Asteria, kWonHere, 8, {-900, 120}, {}, {{Achilles, 4}, {kChooses, 5}, {Odysseus, 5}}},
    {Heracles, kWonHere, 8, {380, 60}, {Hades}, {{Hades, 4}, {Iris, 5}}},
    {Hades, kFree, 8, {0, -150}, {}, {{Prometheus, 5}, {kChooses, 5}, {Heracles, 5}}},
  };
  // clang-format on
  return all;
}

OdysseyLevelNodeState read(const std::string& key) {
  return OdysseyLevelNodeState(std::clamp(setting::Whole{{key}}(), int(LOCKED), int(COMPLETE)));
}
void write(const std::string& key, OdysseyLevelNodeState state) { setting::Whole{{key}} = int(state); }

}  // namespace

namespace campaign {

std::span<const CampaignNode> nodes() { return table(); }

const CampaignNode* nodeOf(God god) {
  const auto found = std::ranges::find(table(), god, &CampaignNode::god);
  return found == table().end() ? nullptr : &*found;
}

std::string nameOf(const CampaignNode& node) { return "OdysseyLevel_" + namesOf(node.god).campaignNode; }
std::string nodeKey(const CampaignNode& node) { return nameOf(node) + "_STATE"; }
std::string matchKey(const CampaignNode& node, int match) {
  return nameOf(node) + "_MENU_STATE_" + std::to_string(match);
}

const CampaignNode* findNode(std::string_view name) {
  for (const CampaignNode& node : table())
    if (name == nameOf(node) || name == nodeKey(node)) return &node;
  return nullptr;
}

// Where everybody begins is open, also when its record can't be read.
OdysseyLevelNodeState stateOf(const CampaignNode& node) {
  return std::max(read(nodeKey(node)), node.god == table().front().god ? AVAILABLE : LOCKED);
}
OdysseyMatchMenuState stateOf(const CampaignNode& node, int match) {
  return std::max(read(matchKey(node, match)), node.god == table().front().god && match == 0 ? AVAILABLE : LOCKED);
}

void openFirstNode() {
  const CampaignNode& first = table().front();
  const auto isNew = [](const std::string& key) {
    const setting::Whole state{{key}};
    return state() == 0 && !state.isDamaged();
  };
  if (isNew(nodeKey(first))) {
    write(nodeKey(first), AVAILABLE);
    for (const setting::Number& volume : {setting::musicVolume, setting::soundVolume}) volume = 1;
  }
  if (isNew(matchKey(first, 0))) write(matchKey(first, 0), AVAILABLE);
}

std::vector<const CampaignNode*> openConnected(const CampaignNode& node) {
  std::vector<const CampaignNode*> opened;
  if (stateOf(node) != COMPLETE && stateOf(node, 0) != COMPLETE) return opened;
  for (const God god : node.opens) {
    const CampaignNode* next = nodeOf(god);
    if (stateOf(*next) != LOCKED) continue;
    write(nodeKey(*next), AVAILABLE);
    opened.push_back(next);
  }
  return opened;
}

void openMatches(const CampaignNode& node) {
  constexpr int kStored = 3;  // for every island, as the copy of the progress has them
  for (int match = 0; match < kStored; ++match) {
    const std::string key = matchKey(node, match);
    const bool open = match == 0 || read(matchKey(node, match - 1)) == COMPLETE;
    if (!setting::Whole{{key}}.isStored() || (open && read(key) == LOCKED)) write(key, open ? AVAILABLE : LOCKED);
  }
}

std::optional<Started> lastStarted() {
  const std::string key = setting::odysseyLevel();
  for (const CampaignNode& node : table())
    for (int match = 0; match < int(node.matches.size()); ++match)
      if (key == matchKey(node, match)) return Started{&node, match};
  return std::nullopt;
}

void recordWin() {
  const auto won = lastStarted();
  if (!won || setting::odysseyLevelNode() != nodeKey(*won->node)) return;
  if (stateOf(*won->node, won->match) != COMPLETE) setting::newOdysseyCompleted = 1;
  write(matchKey(*won->node, won->match), COMPLETE);
  write(nodeKey(*won->node), COMPLETE);
}

void unlockGod(const CampaignNode& node) {
  if (node.wonHere) setting::godWon(namesOf(node.god).list) = true;
}

bool hasTrophy(const CampaignNode& node) { return setting::achievement(goldTrophy(node.god))(); }
bool hasChallenge(const CampaignNode& node) { return setting::achievement(silverTrophy(node.god))(); }
void earnTrophy(const CampaignNode& node) {
  setting::achievement(goldTrophy(node.god)) = true;
  write(nodeKey(node), COMPLETE);
}

}  // namespace campaign
