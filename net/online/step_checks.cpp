#include "net/online/step_checks.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <optional>
#include <utility>

#include "match/catalogue/cards.h"
#include "match/catalogue/gods.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/loop/action_dispatch.h"
#include "match/services/screens.h"
#include "match/turn/move_flow.h"
#include "match/turn/placement.h"

namespace {

bool isPlayer(int p) { return p == 0 || p == 1; }
int wrapped(int c) { return (c + 2 + 10) % 5 - 2; }

// The square so far from a worker; Urania walks round the board. None if there is no such worker, or no such square.
Square target(const GameManager& gm, int player, int worker, Square by) {
  const PawnManager* w = isPlayer(player) ? gm.worker(player, worker) : nullptr;
  if (!w || std::abs(by.x) > 4 || std::abs(by.z) > 4) return kNoSquare;
  const Square to = w->square() + by;
  if (to.onBoard()) return to;
  const bool urania = gm.activeplayer != -1 && gm.active().GodName == God::Urania;
  return urania ? Square{wrapped(to.x), wrapped(to.z)} : kNoSquare;
}
template <class C>
Square target(const GameManager& gm, const C& c) {
  return target(gm, c.player, c.worker, c.by);
}
Square placeOf(const GameManager& gm, int player, int worker) { return target(gm, player, worker, {0, 0}); }

bool isSelected(const GameManager& gm, int player, int worker) {
  return gm.activeplayer != -1 && player == gm.activeplayer && worker == gm.activepawn && gm.activeWorker();
}

bool stepIs(const GameManager& gm, std::initializer_list<Step> steps) {
  const PawnManager* worker = gm.activeWorker();
  return worker && std::ranges::find(steps, worker->Status) != steps.end();
}

// --- Actions that the engine knows

struct Shows {
  const GameManager& gm;
  const Action& told;

  template <class C>
  bool operator()(const C&) const {
    return false;
  }
  // Some gods have walked a part of the way already.
  bool operator()(const command::Move& c) const {
    if (c.player != gm.activeplayer || (!told.moves() && !told.is(ActionKind::Exchange))) return false;
    const bool artemis = gm.active().GodName == God::Artemis && gm.GodArtemisNumberofMovement > 0;
    const std::string& walked = artemis ? gm.GodArtemisMovePath : gm.GodHermesMovePath;
    const Square start = walked.empty() ? placeOf(gm, c.player, c.worker) : squareOf(walked);
    Square last = told.to;
    for (const Hop& hop : told.hops)
      if (!hop.forced && told.is(ActionKind::Path)) last = hop.to;
    return start == told.from && (walked.empty() || c.worker == gm.activepawn) && target(gm, c) == last &&
           c.path == gm.GodHermesMovePath;
  }
  bool operator()(const command::Build& c) const {
    const bool builds = told.builds() || told.is(ActionKind::DoubleBlock);
    const bool his = !told.builder.set() || told.builder == placeOf(gm, c.player, c.worker);
    return builds && his && c.player == gm.activeplayer && target(gm, c) == told.to;
  }
  bool operator()(const command::PlaceNewPawn& c) const {
    if (!told.is(ActionKind::Place) || c.at != told.to) return false;
    if (gm.GaeaPlayerToPlacePawn.empty()) return c.jason && c.player == gm.activeplayer;
    return !c.jason && c.player == gm.GaeaPlayerToPlacePawn.front();
  }
  bool operator()(const command::RemoveBlock& c) const { return removes(God::Medea, c); }
  bool operator()(const command::Destroy& c) const {
    return gm.active().GodName != God::Medea && removes(gm.active().GodName, c);
  }
  template <class C>
  bool removes(God god, const C& c) const {
    return gm.active().GodName == god && told.is(ActionKind::Remove) && c.player == gm.activeplayer &&
           target(gm, c) == told.to;
  }
  bool operator()(const command::Whirpool& c) const {
    return told.is(ActionKind::Token) && c.player == gm.activeplayer && target(gm, c) == told.to &&
           gm.GodCharybdisWhirpools[std::size_t(c.player)] > 0;
  }
  bool operator()(const command::Eliminate& c) const {
    return told.is(ActionKind::Kill) && c.player == gm.activeplayer && c.at == told.to && c.ignoresWorker;
  }
  bool operator()(const command::Wind& c) const {
    return told.is(ActionKind::Wind) && c.player == gm.activeplayer && placeOf(gm, c.player, c.worker).set() &&
           c.by == told.direction;
  }
  bool operator()(const command::Corner& c) const {
    return told.is(ActionKind::Force) && placeOf(gm, c.player, c.worker) == told.from && c.at == told.to;
  }
  bool operator()(const command::Ferry& c) const {  // over his own head
    return told.is(ActionKind::Force) && c.player == gm.activeplayer && target(gm, c) == told.from &&
           target(gm, c.player, c.worker, {-c.by.x, -c.by.z}) == told.to;
  }
  bool operator()(const command::Talus& c) const {
    return (told.is(ActionKind::Talus) || told.is(ActionKind::Exchange)) && c.player == gm.activeplayer &&
           c.at == told.to && gm.active().GodName == God::EuropaTalus;
  }
};

// --- All others

struct Fits {
  const GameManager& gm;
  int seat;

  const LegalActions& legal() const { return gm.legal(); }
  bool playsNow(God god) const { return gm.activeplayer != -1 && gm.active().GodName == god; }
  bool legalFrom(ActionKind kind, Square from) const {
    return from.set() && legal().first([&](const Action& a) { return a.is(kind) && a.from == from; });
  }

  // What the engine has to be told of first comes alone only from a dishonest device.
  bool operator()(const command::PlaceNewPawn&) const { return false; }
  bool operator()(const command::RemoveBlock&) const { return false; }
  bool operator()(const command::Destroy&) const { return false; }
  bool operator()(const command::Whirpool&) const { return false; }
  bool operator()(const command::Eliminate&) const { return false; }
  bool operator()(const command::Wind&) const { return false; }
  bool operator()(const command::Corner&) const { return false; }
  bool operator()(const command::Ferry&) const { return false; }
  bool operator()(const command::Talus&) const { return false; }

  // --- Set-up
  bool isDealing() const { return !gm.MultiplayerOrvuStarted; }
  int cards() const {
    const auto* registry = gm.object().get<Cards>();
    return registry ? int(registry->GodCards.size()) : 0;
  }
  bool operator()(const command::SetRolesPrivateRoom&) const { return false; }  // these are for the lobby
  bool operator()(const command::RollingDie&) const { return false; }
  bool operator()(const command::Player1Finished&) const { return false; }
  bool operator()(const command::AssignGodToGame&) const { return false; }
  bool operator()(const command::StartGameKelvarion&) const { return false; }
  bool operator()(const command::UpdatePlayerId&) const { return false; }  // the host counts them
  bool operator()(const command::AlignNameandColorsELO&) const { return gm.activeplayer == -1; }
  bool operator()(const command::AssignGod&) const { return isDealing() && !gm.GodAssignedForAll; }
  // The lobby has agreed on both gods, and leaves to the host only what he draws. The older rooms have no lobby: the
  // host's gods count there.
  bool mayDeal(int player, std::optional<God> god) const {
    if (!isDealing() || !isPlayer(player) || !god) return false;
    if (gm.app().sceneName() != nameOf(Screen::Kelvarion)) return true;
    const God agreed = findGod(&GodNames::handOff, setting::seat(player).godName()).value_or(God::Mortal);
    return agreed == God::Random || agreed == *god;
  }
  bool operator()(const command::UpdateGodName& c) const {
    const int player = c.key == setting::seat(0).godName.key() ? 0 : c.key == setting::seat(1).godName.key() ? 1 : -1;
    return mayDeal(player, findGod(&GodNames::handOff, c.god));
  }
  bool operator()(const command::TakeGod& c) const {
    return mayDeal(c.player, findGod(&GodNames::card, c.god)) &&
           gm.m_Players[std::size_t(c.player)].StaticGodName == God::Random;
  }
  bool operator()(const command::InitializeChaosDeck& c) const {
    return isDealing() && c.cards >= 0 && c.cards <= cards();
  }
  bool operator()(const command::ShuffleChaosDeck& c) const { return isDealing() && c.card >= 0 && c.card < cards(); }
  bool operator()(const command::ChangeChaosCard& c) const { return isDealing() && c.slot == 0; }
  bool operator()(const command::InitializeTycheDeck&) const { return gm.isPlayingGod(God::Tyche); }
  bool operator()(const command::NewTycheDeck& c) const { return gm.isPlayingGod(God::Tyche) && c.cards == 8; }
  bool operator()(const command::ShuffleTycheDeck& c) const {
    return gm.isPlayingGod(God::Tyche) && c.slot >= 0 && c.slot < 8 && c.card >= -1 && c.card < cards();
  }
  bool operator()(const command::NextChaosCard& c) const {
    return gm.isPlayingGod(God::Chaos) && (c.slot == gm.ChaosCardsIndex || c.slot == gm.ChaosCardsIndex + 1);
  }
  bool operator()(const command::CreateGrid&) const { return !gm.m_Grids[3][3]; }
  bool operator()(const command::StartGame& c) const { return c.started && gm.GodAssignedForAll; }
  bool operator()(const command::FirstSirenToken& c) const {
    return !gm.GodSirenDone && !gm.CountDownStarted && c.at.touches({0, 0}) && c.at != Square{0, 0};
  }
  bool operator()(const command::GodMoeraeSetDone& c) const {
    const Square all[] = {c.first, c.second, c.third, c.fourth};
    const bool near = std::ranges::all_of(all, [&](Square s) { return s.onBoard() && s.touches(c.first); });
    return near && gm.CheckIfGodisPlaying(God::Moerae) == seat && !gm.GodMoeraeDone;
  }
  bool operator()(const command::GodTartarusSetDone& c) const {
    return c.at.onBoard() && gm.CheckIfGodisPlaying(God::Tartarus) == seat && !gm.GodTartarusDone;
  }
  // The engine hears of the worker right afterwards; the sender's knows him already.
  bool operator()(const command::Spawn& c) const {
    return gm.activeplayer == -1 && gm.GodSirenDone && c.player == seat && !gm.CountDownStarted &&
           gm.placement().CalculatePlayerToPlacePawn() == seat && gm.placement().CalculatePawnIdToPlace() == c.worker &&
           !gm.workerAt(c.at) && (legal().has(ActionKind::Place, c.at) || gm.lastAction() == cellOf(c.at));
  }
  bool everybodyStands() const {
    bool known = true;
    gm.eachWorker([&](const PawnManager& w) { known = known && gm.ownerInEngine(w.square()) != -1; });
    return known;
  }
  bool operator()(const command::PlacePawnDone&) const {
    return gm.activeplayer == -1 && gm.CountDownStarted && everybodyStands();
  }
  bool operator()(const command::ChangePlayerandDestroyGrid&) const {
    if (gm.activeplayer != -1) return true;  // both ask for it; the second one changes nothing
    return gm.GodSirenDone && !gm.CountDownStarted && gm.NumPawns == gm.TotalNumberofPawn && everybodyStands();
  }

  // --- The turn
  bool operator()(const command::CallAi& c) const {
    const bool here = seat == gm.OriginalLocalPlayerId;
    const Action action = parseAction(c.action);
    return isPlayer(c.client) && c.message.starts_with("Human - ") && c.message.ends_with("=" + c.action) &&
           isShown(action) && (here ? gm.lastAction() == c.action : legal().contains(c.action));
  }
  bool operator()(const command::ChangePlayer&) const { return gm.activeplayer != -1 && gm.CountDownStarted; }
  // The arrow of the Siren can be taken back as long as the hourglass runs; later that would begin the match anew.
  bool operator()(const command::UndoPressed&) const { return gm.GodSirenDone || gm.CountDownStarted; }
  bool operator()(const command::ResetGame&) const { return gm.GodSirenDone || gm.CountDownStarted; }
  // Whom Gaea's question interrupts doesn't give up by her word.
  bool operator()(const command::Resign&) const { return gm.activeplayer != -1 && seat == gm.controller(); }
  bool operator()(const command::UpdateTurn& c) const { return c.actions >= 0; }
  bool operator()(const command::UpdateTimerLeft& c) const {
    return std::isfinite(c.seconds) && c.seconds <= gm.TimerLimit;
  }
  bool operator()(const command::StopServer& c) const { return isPlayer(c.player); }

  // --- Actions of which the engine hears when they are shown
  bool operator()(const command::Move& c) const {
    const Square to = target(gm, c);
    if (!isSelected(gm, c.player, c.worker) || !to.set() || !stepIs(gm, {Step::Move, Step::FastMove})) return false;
    const Square here = gm.activeWorker()->square();
    if (!gm.checks().CheckIfMovementValid(c.player, c.worker, here, to - here)) return false;
    if (playsNow(God::Artemis)) return gm.GodArtemisNumberofMovement < 2 && c.path == gm.GodHermesMovePath;
    const std::string before = gm.GodHermesMovePath.empty() ? cellOf(here) : gm.GodHermesMovePath;
    return gm.dispatch().entersPath(to) && c.path == before + "->" + cellOf(to);
  }
  bool operator()(const command::Build& c) const {  // Hephaestus may put a second block onto it
    return playsNow(God::Hephaestus) && gm.GodHephaestusNumberofBuild == 0 && isSelected(gm, c.player, c.worker) &&
           legal().has(ActionKind::DoubleBlock, target(gm, c));
  }
  bool operator()(const command::LurePawn& c) const {
    const Square from = placeOf(gm, c.player, c.worker), to = target(gm, c);
    return playsNow(God::Siren) && c.player != gm.activeplayer && to.set() &&
           gm.worker(c.player, c.worker)->Status != Step::Lured &&
           legal().first([&](const Action& a) { return a.is(ActionKind::Force) && a.from == from && a.to == to; });
  }
  bool operator()(const command::Swap& c) const {
    return playsNow(God::Nemesis) && isSelected(gm, c.player, c.worker) && stepIs(gm, {Step::Swap}) &&
           gm.checks().CheckIfSwapValid(c.player, c.at);
  }
  bool operator()(const command::Adonis& c) const {
    return playsNow(God::Adonis) && placeOf(gm, c.player, c.worker) == c.at && legal().has(ActionKind::Select, c.at);
  }
  bool operator()(const command::HeroOdysseusSelectCorneredPlayer& c) const {  // nobody need be selected
    return playsNow(God::Odysseus) && c.player == gm.activeplayer && gm.worker(c.player, c.worker) &&
           legalFrom(ActionKind::Force, c.at);
  }
  bool operator()(const command::Collision& c) const {
    const auto there = gm.WhoIsThere(c.at);
    return isSelected(gm, c.player, c.worker) && there == God::Hecate && !playsNow(God::Hecate) &&
           target(gm, c) == c.at;
  }
  // Both engines have taken them off already.
  bool operator()(const command::EliminateAll& c) const {
    if (!playsNow(God::Medusa) || c.player != gm.activeplayer || c.worker.empty() || c.worker.size() > 24 ||
        c.x.size() != c.worker.size() || c.z.size() != c.worker.size())
      return false;
    PerSquare<bool> taken;
    for (std::size_t i = 0; i < c.worker.size(); ++i) {
      const Square by{c.x[i], c.z[i]}, victim = by.touches({0, 0}) ? target(gm, c.player, c.worker[i], by) : kNoSquare;
      const int owner = victim.set() ? gm.WhoIsThisPawnOwner(victim) : -1;
      if (owner != Match::other(c.player) || gm.ownerInEngine(victim) == owner) return false;
      if (std::exchange(taken[victim], true)) return false;
    }
    return true;
  }

  // --- Optional steps. Who declines another one would end his turn in the middle.
  bool mayPass() const { return gm.activeplayer != -1 && legal().contains("Pass"); }
  bool operator()(const command::SkipMove&) const {
    const PawnManager* worker = gm.activeWorker();
    if (!worker) return mayPass();  // Hermes stays where he is
    return stepIs(gm, {Step::Move, Step::FastMove}) && (mayPass() || gm.moves().isOpenPath(*worker));
  }
  bool operator()(const command::SkipBuild&) const {  // Hephaestus has set his first block
    return mayPass() || (playsNow(God::Hephaestus) && gm.GodHephaestusNumberofBuild == 1);
  }
  bool operator()(const command::SkipDestroy&) const { return mayPass(); }
  bool operator()(const command::SkipSwap&) const { return mayPass(); }
  bool operator()(const command::SkipWhirpool&) const { return mayPass(); }
  bool operator()(const command::SkipImpersonate&) const { return mayPass(); }
  bool operator()(const command::AeolusPass&) const { return mayPass(); }
  bool operator()(const command::AeolusLull&) const { return gm.activeplayer != -1 && legal().any(ActionKind::Lull); }
  bool operator()(const command::MedusaDoneEliminatingPawn&) const { return mayPass(); }
  bool operator()(const command::SkipPlacePawn&) const { return legal().awaiting(awaits::kGaeaWorker); }
  bool operator()(const command::SkipLure&) const { return playsNow(God::Siren) && gm.SirenIsLuring; }

  // --- Powers
  bool operator()(const command::PlacePawn&) const { return playsNow(God::Jason) && legal().any(ActionKind::Place); }
  bool operator()(const command::BuildDome&) const {
    const auto p = std::size_t(gm.activeplayer);
    if (playsNow(God::Heracles)) return legal().any(ActionKind::HeroicBuild);
    if (playsNow(God::Polyphemus)) return !gm.HeroPolyphemusBuildDome[p] && legal().any(ActionKind::Dome);
    return playsNow(God::Selene) && gm.GodSeleneFemaleWorker[p] != -1 && legal().any(ActionKind::Dome);
  }
  bool operator()(const command::BuildBeforeMove&) const {
    if (!playsNow(God::Achilles) && !playsNow(God::Prometheus)) return false;
    const PawnManager* worker = gm.activeWorker();
    return worker && worker->Status == Step::Move && legal().first([&](const Action& a) {
      return a.builds() && (!a.builder.set() || a.builder == worker->square());
    });
  }
  bool operator()(const command::BothMove&) const {
    return playsNow(God::CastorPollux) && !gm.GodCastorPolluxBothMove &&
           (gm.active().m_Pawns.empty() || legal().first([](const Action& a) { return a.moves(); }));
  }
  bool operator()(const command::BuildAfterAll&) const { return gm.moves().mayBuildAfterAll(); }
  bool operator()(const command::BothBuild&) const {
    return playsNow(God::CastorPollux) && !gm.GodCastorPolluxBothBuild &&
           (gm.active().m_Pawns.empty() || legal().first([](const Action& a) { return a.builds(); }));
  }
  bool operator()(const command::AtalantaMoveFast&) const {
    return playsNow(God::Atalanta) && !gm.HeroAtalantaMovedFast[std::size_t(gm.activeplayer)] &&
           (!gm.activeWorker() || stepIs(gm, {Step::Move}));
  }
  bool operator()(const command::GodHermesUsePower&) const {
    return playsNow(God::Hermes) && stepIs(gm, {Step::Move, Step::FastMove});
  }
  bool operator()(const command::WalkOn&) const {
    const PawnManager* first = gm.activeplayer == -1 ? nullptr : gm.otherWorker(gm.activeplayer, gm.activepawn);
    return first && gm.moves().handsBackTo(*first);
  }
  // He controls the opponent; after a controlled turn, the same player again.
  bool operator()(const command::ManageImpersonate& c) const {
    if (gm.activeplayer == -1 || !isPlayer(c.player)) return false;
    const int wanted = gm.GodDionysusEndImpersonate ? gm.activeplayer : Match::other(gm.activeplayer);
    const bool eris = playsNow(God::Eris) && !gm.GodDionysusStartImpersonate && gm.OrvuUndoDone &&
                      legal().first([&](const Action& a) { return gm.WhoIsThisPawnOwner(a.from) == wanted; });
    return c.player == wanted && (gm.GodDionysusSelectPlayer || eris);
  }

  // --- What both players see
  bool operator()(const command::ManageSliders& c) const {
    const PawnManager* worker = gm.worker(gm.activeplayer, c.worker);
    return worker && worker->isPlaying && worker->square() == c.at && worker->object().tag() == c.tag;
  }
  bool operator()(const command::ChangeTerpsichorePawn& c) const {
    const PawnManager* worker = gm.worker(gm.activeplayer, c.worker);
    return playsNow(God::Terpsichore) && stepIs(gm, {Step::Build}) && worker && worker->isPlaying;
  }
  bool operator()(const command::Scylla& c) const {
    const bool nobody = c.player == -1 && c.worker == -1;
    return playsNow(God::Scylla) && (nobody || (c.player != gm.activeplayer && placeOf(gm, c.player, c.worker).set()));
  }
  bool operator()(const command::Proteus& c) const {
    const bool nobody = c.player == -1 && c.worker == -1;
    return playsNow(God::Proteus) && (nobody || (c.player == gm.activeplayer && c.worker != gm.activepawn &&
                                                 placeOf(gm, c.player, c.worker).set()));
  }
  bool operator()(const command::ChangeToggle& c) const {
    return playsNow(God::Atlas) && c.toggle == "GodAtlasBuildDome";
  }
  bool operator()(const command::PlaySound& c) const { return c.event.starts_with("event:/SFX/Hazardous/"); }

  bool operator()(const command::StopAllFlames&) const { return gm.activeplayer != -1; }
  bool operator()(const command::ClearIndicators&) const { return gm.activeplayer != -1; }
};

}  // namespace

bool fits(const GameManager& gm, const Command& command, int seat) {
  return std::visit(Fits{gm, seat}, static_cast<const AnyCommand&>(command));
}

bool shows(const GameManager& gm, const Action& told, const Command& command) {
  return gm.activeplayer != -1 && std::visit(Shows{gm, told}, static_cast<const AnyCommand&>(command));
}

bool isShown(const Action& action) {
  switch (action.kind) {
    case ActionKind::None:
    case ActionKind::Pass:
    case ActionKind::Resign:
    case ActionKind::Lull:
    case ActionKind::HeroicBuild:
    case ActionKind::SpecialTurn:
      return false;
    default:
      return true;
  }
}
