#include "match/table/god_dealer.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "match/catalogue/cards.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/model/curtain.h"
#include "match/services/panel.h"
#include "match/turn/placement.h"
#include "presentation/god_frames.h"
#include "runtime/app.h"
#include "runtime/widgets.h"
#include "runtime/words.h"

namespace {

std::string godKey(int seat) { return std::string(setting::seat(seat).godName.key()); }

// One-time powers, and where it stands that they are spent.
struct Hero {
  God god;
  PerPlayer<bool> HeroPowers::*spent;
};
constexpr Hero kHeroes[] = {{God::Bellerophon, &HeroPowers::HeroBellerophonSteppedUp2Levels},
                            {God::Achilles, &HeroPowers::HeroAchillesBuildBeforeMove},
                            {God::Adonis, &HeroPowers::HeroAdonisUsedPower},
                            {God::Atalanta, &HeroPowers::HeroAtalantaMovedFast},
                            {God::Heracles, &HeroPowers::HeroHeraclesBuildDome},
                            {God::Jason, &HeroPowers::HeroJasonThirdPawnTaken},
                            {God::Medea, &HeroPowers::HeroMedeaRemovedBlock},
                            {God::Odysseus, &HeroPowers::HeroOdysseusCorneredEnemy},
                            {God::Polyphemus, &HeroPowers::HeroPolyphemusBuildDome},
                            {God::Theseus, &HeroPowers::HeroTheseusDestroy}};

// In any case, and with "AND" for "&".
std::optional<God> godOf(std::string name) {
  name = runtime::upper(std::move(name));
  if (const std::size_t at = name.find(" AND "); at != std::string::npos) name.replace(at, 5, " & ");
  return findGod(&GodNames::handOff, name);
}

}  // namespace

// --- Dealing

void GodDealer::AssignGod() {
  for (int seat = 0; seat < int(gm.m_Players.size()); ++seat) {
    std::string god = setting::seat(seat).godName();
    if (god.empty()) god = setting::seat(seat).godChoice() == setting::GodChoice::Random ? "RANDOM" : "MORTAL";
    const bool dealt = god == "RANDOM";
    if (dealt) god = draw(seat);
    SetGod(godKey(seat), god);
    gm.perform(command::TakeGod{seat, namesOf(gm.m_Players[std::size_t(seat)].GodName).card});
    dealDeck(seat);
    if (Curtain* curtain = gm.app().findComponent<Curtain>(); dealt && curtain) curtain->SetupScene();
  }
}

// A god that may face the opponent's; without any, nobody's power.
std::string GodDealer::draw(int seat) {
  const auto opponent = godOf(setting::seat(Match::other(seat)).godName());
  std::vector<God> suitable;
  for (const CharacterSelectData& entry : GodList().data) {
    const auto god = findGod(&GodNames::list, entry.name);
    if (!god || *god == God::Random || !entry.visible || !entry.isavailable) continue;
    const bool open = !opponent || *opponent == God::Random;
    if (open || Cards::CheckGodCompatible(namesOf(*opponent).list, entry.name)) suitable.push_back(*god);
  }
  const God drawn = suitable.empty() ? God::Mortal : suitable[std::size_t(gm.app().chance(int(suitable.size())))];
  const std::string name = namesOf(drawn).handOff;
  gm.perform(command::UpdateGodName{godKey(seat), name});
  return name;
}

// The key may come from the other device: it opens no other setting.
void GodDealer::SetGod(const std::string& player, const std::string& god) {
  for (int seat = 0; seat < int(gm.m_Players.size()); ++seat) {
    if (player != godKey(seat)) continue;
    setting::seat(seat).godName = god;
    gm.m_Players[std::size_t(seat)].GodName = godOf(god).value_or(God::Mortal);
  }
}

// What a god brings to the match.
void GodDealer::take(int seat, const std::string& card) {
  const auto god = findGod(&GodNames::card, card);
  if (!god || seat < 0 || std::size_t(seat) >= gm.m_Players.size()) return;
  Player& p = gm.m_Players[std::size_t(seat)];
  p.GodName = p.StaticGodName = *god;
  switch (*god) {
    case God::Charybdis:
      gm.GodCharybdisWhirpools[std::size_t(seat)] = 2;
      break;
    case God::Graeae:
    case God::Proteus:
      gm.placement().giveThreeWorkers(seat);
      break;
    case God::Hecate:
      gm.GodHecatePlayerId = seat;
      break;
    case God::Moerae:
      gm.GodMoeraePlayerId = seat;
      gm.placement().giveThreeWorkers(seat);
      break;
    default:
      break;
  }
  gm.GodAssigned = true;
  gm.GodAssignedForAll =
      std::ranges::none_of(gm.m_Players, [](const Player& q) { return q.StaticGodName == God::Random; });
}

// --- Decks. With two devices the host draws them, and both lay them out.

void GodDealer::dealDeck(int seat) {
  const God god = gm.m_Players[std::size_t(seat)].StaticGodName;
  if (god == God::Tyche) newTycheDeck();
  if (god != God::Chaos) return;
  gm.tokens().InitializeChaosDeck();
  if (gm.Multiplayer) {
    gm.perform(command::InitializeChaosDeck{int(gm.ChaosCardsDeck->size())});
    for (std::size_t slot = 0; slot < gm.ChaosCardsDeck->size(); ++slot)
      gm.perform(command::ShuffleChaosDeck{int(slot), (*gm.ChaosCardsDeck)[slot].GodId});
  }
  gm.perform(command::ChangeChaosCard{seat, 0});
}

void GodDealer::newTycheDeck() {
  const Deck inPlay = gm.TycheCardsDeck;
  gm.tokens().InitializeTycheDeck();
  gm.TycheCardsIndex = -1;
  if (!gm.Multiplayer) return;
  const Deck drawn = std::exchange(gm.TycheCardsDeck, inPlay);  // here too it comes with the commands
  std::vector<Command> cards{command::NewTycheDeck{int(drawn->size())}};
  for (std::size_t slot = 0; slot < drawn->size(); ++slot)
    cards.push_back(command::ShuffleTycheDeck{int(slot), (*drawn)[slot].GodId});
  gm.performTogether(std::move(cards));
}

void GodDealer::showChaosCard(int slot) {
  gm.ChaosCardsIndex = slot;
  const int chaos = gm.CheckIfGodisPlaying(God::Chaos);
  if (chaos != -1) gm.m_Players[std::size_t(chaos)].GodName = gm.tokens().currentChaosPower();
}

// --- Buttons and icons

void GodDealer::InitializeGod() {
  gm.panel().HideAllButtons();
  for (TurnState* state : {static_cast<TurnState*>(&gm), &gm.StartTurn}) {
    static_cast<GodPowers&>(*state) = {};
    static_cast<HeroPowers&>(*state) = {};
    static_cast<BoardTokens&>(*state) = {};
  }
  if (!gm.Multiplayer) return;
  // The other player sees whether Atlas wants a dome. Code that turns the button does so without notice, so only the
  // player's own taps are sent.
  if (runtime::Toggle* toggle = gm.atlasToggle()) {
    toggle->changed.remove({this, "relay"});
    toggle->changed.add({this, "relay"}, [this](bool on) {
      gm.perform(command::ChangeToggle{"GodAtlasBuildDome", on});
    });
  }
}

void GodDealer::ShowGodCard() {
  for (int seat : {0, 1}) {
    const God god = gm.m_Players[std::size_t(seat)].GodName;
    const auto hero = std::ranges::find(kHeroes, god, &Hero::god);
    const bool isHero = hero != std::end(kHeroes);
    GodPowerIconController::SetGodIcon(seat, isHero && !(gm.*hero->spent)[std::size_t(seat)], isHero);
  }
}
