#include "match/model/tokens.h"

#include <algorithm>
#include <cmath>

#include "match/catalogue/cards.h"
#include "match/model/match.h"
#include "match/model/token_lists.h"
#include "runtime/app.h"

namespace {

// Takes the objects of this kind that lie on a square off the board.
void destroyObjects(Match& gm, std::string_view tag, Square s) {
  for (runtime::Object* token : gm.app().allByTag(tag)) {
    const runtime::Vec3 at = token->position();
    if (std::lround(at.x / gm.gridSize) == s.x && std::lround(at.z / gm.gridSize) == s.z) token->destroy();
  }
}

}  // namespace

// --- Whirlpools

int Tokens::CheckForWhirpoolTokenOwner(Square s) const { return token::whirlpoolOwner(gm, s); }
bool Tokens::CheckForWhirpoolToken(Square s) const { return token::whirlpool(gm, s); }
Square Tokens::CheckForOtherWhirpoolToken(Square s) const { return token::otherWhirlpool(gm, s); }

int Tokens::DestroyWhirpoolToken(Square s, bool RemoveTokens) {
  if (RemoveTokens) destroyObjects(gm, "WhirpoolToken", s);
  const int owner = CheckForWhirpoolTokenOwner(s);
  token::remove(gm.WhirpoolTokenPosition, s);
  return owner;
}

// --- Clio's coins

bool Tokens::CheckForInspirationToken(Square s) const { return token::inspiration(gm, s); }

void Tokens::DestroyInspirationToken(Square s, bool DestroyToken) {
  if (DestroyToken) destroyObjects(gm, "InspirationToken", s);
  token::remove(gm.InspirationTokenPosition, s);
}

// --- Talus

bool Tokens::CheckForTalusToken(Square s) const { return token::talus(gm, s); }

Square Tokens::GetTalusToken(int playerid) const {
  const auto found = std::ranges::find(gm.TalusTokenPosition, playerid, &TalusToken::owner);
  return found == gm.TalusTokenPosition.end() ? kNoSquare : found->at;
}

void Tokens::DestroyTalusToken(std::string_view name) {
  for (runtime::Object* token : gm.app().allByTag("TalusDeployedToken")) {
    if (token->name() != name) continue;
    const runtime::Vec3 at = token->position();
    const Square s{int(std::lround(at.x / gm.gridSize)), int(std::lround(at.z / gm.gridSize))};
    std::erase_if(gm.TalusTokenPosition, [&](const TalusToken& t) { return t.at == s; });
  }
}

void Tokens::DestroyTalusToken(Square s) {
  destroyObjects(gm, "TalusDeployedToken", s);
  std::erase_if(gm.TalusTokenPosition, [&](const TalusToken& t) { return t.at == s; });
}

// --- Domes

bool Tokens::ExistBuilding(Square s) const { return token::lies(gm.DomesPosition, s); }
void Tokens::AddDome(Square s) { gm.DomesPosition.push_back(s); }

// --- Decks

bool Tokens::CardDrawn(const std::vector<GodCard>& deck, int cardid) const {
  return std::ranges::find(deck, cardid, &GodCard::GodId) != deck.end();
}

namespace {
GodCard cardOf(const Cards& cards, int id) { return {cards.GodCards[std::size_t(id)]->name(), id}; }
}  // namespace

void Tokens::InitializeChaosDeck() {
  gm.ChaosCardsDeck = std::make_shared<std::vector<GodCard>>();
  const auto* cards = gm.object().get<Cards>();
  if (!cards) return;
  for (int id = 0; id < int(cards->GodCards.size()); ++id) {
    const GodCard card = cardOf(*cards, id);
    const auto god = findGod(&GodNames::card, card.GodName);
    if (god && !gm.isPlayingGod(*god) && Cards::CheckIfChaosDeck(card.GodName)) gm.ChaosCardsDeck->push_back(card);
  }
  std::ranges::shuffle(*gm.ChaosCardsDeck, gm.app().randomSource);
}

void Tokens::InitializeTycheDeck() {
  constexpr std::size_t kCards = 7;  // and a blank one
  gm.TycheCardsDeck = std::make_shared<std::vector<GodCard>>();
  const auto* cards = gm.object().get<Cards>();
  if (!cards || cards->GodCards.size() < kCards) return;
  std::vector<GodCard>& deck = *gm.TycheCardsDeck;
  while (deck.size() < kCards) {
    const int id = gm.app().chance(int(cards->GodCards.size()));
    if (!CardDrawn(deck, id)) deck.push_back(cardOf(*cards, id));
  }
  deck.insert(deck.begin() + gm.app().chance(kCards + 1), GodCard{"", -1});
}

void Tokens::makeRoom(Deck& deck, int cards) const {
  const auto* registry = gm.object().get<Cards>();
  const std::size_t most = registry ? registry->GodCards.size() : 0;
  if (!deck && cards >= 0 && std::size_t(cards) <= most)
    deck = std::make_shared<std::vector<GodCard>>(std::size_t(cards), GodCard{"", -1});
}

void Tokens::lay(const Deck& deck, int slot, int card) const {
  const auto* cards = gm.object().get<Cards>();
  if (!deck || !cards || slot < 0 || std::size_t(slot) >= deck->size() || card >= int(cards->GodCards.size())) return;
  (*deck)[std::size_t(slot)] = card < 0 ? GodCard{"", -1} : cardOf(*cards, card);
}

God Tokens::currentChaosPower() const {
  if (!gm.ChaosCardsDeck || gm.ChaosCardsDeck->empty()) return God::Chaos;
  const std::size_t last = gm.ChaosCardsDeck->size() - 1;
  const GodCard& card = (*gm.ChaosCardsDeck)[std::min(std::size_t(std::max(gm.ChaosCardsIndex, 0)), last)];
  return findGod(&GodNames::card, card.GodName).value_or(God::Chaos);
}

std::string Tokens::ReorderStringForNemesis(std::string_view GodNemesisFrom, std::string_view GodNemesisTo) const {
  if (GodNemesisFrom.size() != 5 || GodNemesisTo.size() != 5) return "";
  const Square from[] = {squareOf(GodNemesisFrom), squareOf(GodNemesisFrom.substr(3))};
  const Square to[] = {squareOf(GodNemesisTo), squareOf(GodNemesisTo.substr(3))};
  // Pairs as they were chosen count before the same four workers paired the other way.
  for (const bool crossed : {false, true})
    for (const Action& a : gm.legal()) {
      if (a.kind != ActionKind::Swap) continue;
      const int first = a.from == from[0] && a.otherFrom == from[1] ? 0 : 1;
      if (a.from != from[first] || a.otherFrom != from[1 - first]) continue;
      const int target = crossed ? 1 - first : first;
      if (a.to == to[target] && a.otherTo == to[1 - target]) return a.text;
    }
  return "";
}
