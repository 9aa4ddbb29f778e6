#include "match/table/choosing.h"

#include <algorithm>

#include "match/commands/step_line.h"
#include "match/game_manager.h"
#include "match/loop/action_dispatch.h"
#include "match/loop/match_start.h"
#include "match/loop/placing.h"
#include "match/loop/ribbon.h"
#include "match/services/panel.h"
#include "match/table/indicators.h"
#include "match/table/taps.h"
#include "match/turn/move_flow.h"
#include "match/turn/placement.h"
#include "match/turn/power_behind.h"
#include "match/turn/power_buttons.h"
#include "match/turn/turn_change.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/popups.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/model.h"
#include "runtime/words.h"

using Show = PawnAnimationController;

namespace {
// Jason's new worker and Odysseus's corner: the power is chosen, and nothing has come of it yet.
bool onlyBegun(Step step) { return step == Step::PlacePawn || step == Step::Corner; }
}  // namespace

// --- What may be tapped

// A worker and what he stands on are one.
bool Choosing::isWanted(Square s) const {
  if (gm.activeplayer == -1)
    return gm.GodSirenDone ? gm.legal().has(ActionKind::Place, s) : s != Square{0, 0} && s.touches({0, 0});
  if (gm.active().m_Pawns.empty() && gm.legal().has(ActionKind::Place, s)) return true;  // Jason, all alone
  const PawnManager* worker = gm.workerAt(s);
  return gm.indicators().markedSince(s) || (worker && scriptAllows(s, true) && counts(*worker) &&
                                            (canBeSelected(*worker) || changesPlan(*worker) ||
                                             gm.moves().handsOnTo(*worker) || gm.moves().handsBackTo(*worker)));
}

// The tutorial's next action names the one worker, and then the one square, that may be touched. The first four actions
// place workers; the players of the script then move and build in turn.
bool Choosing::scriptAllows(Square s, bool worker) const {
  const Action next = parseAction(gm.scriptedAction());
  if (next.is(ActionKind::None)) return true;
  const int done = gm.legal().histCount;
  if (worker) return done < 4 || !next.moves() || next.from == s;
  const bool placesFirst = done < 2;
  const bool plays = done >= 4 && gm.activepawn != -1 && !gm.active().isCPU;
  return !(placesFirst || plays) || next.to == s;
}

// --- What a tap does

bool Choosing::play(Square s) {
  PawnManager* worker = gm.activeplayer == -1 ? nullptr : gm.workerAt(s);
  if (worker && counts(*worker)) return play(*worker);
  onSquare(s);
  return false;
}

void Choosing::refuse(Square s) {
  playEffect("event:/SFX/Generic/Refused");
  if (runtime::Camera* camera = gm.app().mainCamera()) camera->shake({0.08f, 0, 0.08f}, 0.2);
  const bool asks = gm.activeplayer != -1 && gm.MayActHere();  // who only waits wanted nothing there
  if (!asks || gm.app().find("NoMovesNotification(Clone)")) return;
  // Why he can't be chosen was told when the turn began, for a moment only.
  const PawnManager *worker = gm.workerAt(s), *chosen = gm.activeWorker();
  if (worker && worker->HasNoMoves && gm.OrvuUndoDone)
    return Show::PlayNoMovesNotification(worker->object(), PowerBehindWorker(gm, *worker));
  std::string reason = worker ? PowerBehindControl(gm, *worker) : "";
  if (reason.empty() && chosen) reason = PowerBehindSquare(gm, *chosen, s);
  if (reason.empty() && chosen) reason = gm.moves().whyNotThere(s);
  if (reason.empty()) return;
  if (runtime::upper(reason) == RibbonWords(gm)) return Show::NodWithPrompt();  // a sign would cover what he may choose
  tellWhyNot(s, reason);
}

void Choosing::tellWhyNot(Square s, const std::string& reason) {
  Show::TellWhyNot(gm.pointOn(s, gm.workerAt(s) ? 2.4f : 1), reason);  // over his head
}

// --- Squares

bool Choosing::squareCounts(int placer) const {
  if (gm.activeplayer != -1) {
    const int tartarus = gm.CheckIfGodisPlaying(God::Tartarus);
    if (!gm.GodTartarusDone && tartarus != -1) return gm.isPlayedHere(tartarus);
    return (gm.activepawn != -1 || gm.GodGaeaCanPlacePawn) && gm.MayActHere();
  }
  const int player = gm.GodSirenDone ? placer : gm.mover();
  return player != -1 && gm.isPlayedHere(player);
}

// Two gods are told why their worker can't start there.
bool Choosing::placementRefused(int placer, Square s) {
  if (gm.activeplayer != -1 || !gm.GodSirenDone || placer == -1) return false;
  const God god = gm.m_Players[std::size_t(placer)].GodName;
  if ((god != God::Eros && god != God::Bia) || gm.legal().has(ActionKind::Place, s)) return false;
  const std::string player = std::to_string(placer + 1);
  gm.popup(god == God::Eros
               ? runtime::say("Player {}: Eros can place Workers only on opposite edges of the board.", {player})
               : runtime::say("Player {}: Bia must start with her Workers on perimeter spaces.", {player}));
  return true;
}

void Choosing::playHazards(Square s) {
  if (gm.tokens().CheckForInspirationToken(s)) playEffect("event:/SFX/Hazardous/Clio");
  if (gm.tokens().CheckForTalusToken(s)) playEffect("event:/SFX/Hazardous/Europa and Talus Pan");
  const PawnManager* builder = gm.activeWorker();
  if (builder && builder->Status == Step::Build && s.onBoard() && gm.Buildings[s] <= 2 &&
      gm.checks().CheckIfNeighbourLimus(gm.activeplayer, s))
    playEffect("event:/SFX/Hazardous/Limus");
}

void Choosing::onSquare(Square s) {
  if (!gm.engineStarted() || gm.GamePause || gm.taps().isMoving() || !scriptAllows(s, false)) return;
  const int placer = gm.activeplayer == -1 ? gm.placement().CalculatePlayerToPlacePawn() : -1;
  if (!squareCounts(placer) || placementRefused(placer, s)) return;

  playHazards(s);
  hand(s);
}

void Choosing::hand(Square s) {
  if (!gm.GodSirenDone || !gm.GodMoeraeDone || (gm.activeplayer != -1 && !gm.GodTartarusDone))
    gm.matchStart().tapped(s);
  else if (gm.activeplayer == -1)
    gm.placing().place(s);
  else
    gm.dispatch().play(s);
}

// --- Workers

bool Choosing::counts(const PawnManager& worker) const {
  if (gm.legal().awaiting(awaits::kGaeaWorker)) return false;  // she is asked for a square
  const PawnManager* active = gm.activeWorker();
  const Step step = active ? active->Status : Step::None;
  const God god = gm.active().GodName;
  const bool own = gm.WhoIsThisPawnOwner(worker.square()) == gm.activeplayer;

  // Who has no move can still be chosen by some powers.
  const bool wanted = (god == God::Proteus && step == Step::Move && own) ||
                      (god == God::Adonis && (step == Step::Adonis || step == Step::Adonis2)) ||
                      (god == God::Nemesis && step == Step::Swap) || step == Step::Wind || changesPlan(worker);
  // Taps go through the selected one to his square: some gods act below themselves. Nemesis first chooses who swaps,
  // Proteus lets go of who was to move, and whoever was to bring or banish somebody moves after all.
  const bool chosenAgain = (step == Step::Swap && !worker.NemesisPawnSelected) || step == Step::Impersonate ||
                           (god == God::Proteus && step == Step::Move) || onlyBegun(step);
  const bool selected = &worker == active && !chosenAgain;
  return !selected && (!worker.HasNoMoves || wanted) && gm.MayActHere() && gm.winner() == -1;
}

// While the Siren sings, hers wait until she has lured enough. Proteus's mover takes only along who can follow him.
bool Choosing::canBeSelected(const PawnManager& worker) const {
  const PawnManager* active = gm.activeWorker();
  const bool sings = active && active->Status == Step::LureSelected;
  const bool asksWhoFollows =
      gm.active().GodName == God::Proteus && active && active != &worker && active->Status == Step::Move;
  const auto follows = [&](const Action& a) { return a.from == active->square() && a.otherFrom == worker.square(); };
  return worker.isPlaying && worker.Status != Step::Adonis && worker.Status != Step::Adonis2 && !sings &&
         (!asksWhoFollows || gm.legal().first(follows));
}

// After the step of one twin the other may step, too, and then nothing is built. Who has only looked where he could go
// comes back to the build so.
bool Choosing::changesPlan(const PawnManager& worker) const {
  const PawnManager* active = gm.activeWorker();
  if (gm.moves().mayBuildAfterAll()) return &worker == gm.otherWorker(gm.activeplayer, gm.activepawn);
  return gm.active().GodName == God::CastorPollux && !gm.GodCastorPolluxBothBuild && active &&
         active->Status == Step::Build &&
         gm.legal().first([&](const Action& a) { return a.moves() && a.from == worker.square(); });
}

bool Choosing::play(PawnManager& worker) {
  if (!gm.engineStarted() || gm.GamePause || gm.activeplayer == -1 || gm.taps().isMoving()) return false;
  if (!scriptAllows(worker.square(), true) || !counts(worker)) return false;
  if (gm.powers().mayControl(worker))
    gm.powers().ImpersonatePlayer(&worker);
  else if (changesPlan(worker))
    gm.perform(gm.moves().mayBuildAfterAll() ? Command(command::BuildAfterAll{}) : Command(command::BothMove{}));
  else if (gm.moves().handsOnTo(worker))
    gm.perform(command::SkipMove{});
  else if (gm.moves().handsBackTo(worker))
    gm.perform(command::WalkOn{});
  else if (canBeSelected(worker))
    return selectOwn(worker), true;
  else
    return target(worker);
  return false;
}

void Choosing::selectOwn(PawnManager& worker) {
  const PawnManager* active = gm.activeWorker();
  const Step step = active ? active->Status : Step::None;
  const God god = gm.active().GodName;
  const int player = gm.activeplayer;

  const bool achilles = god == God::Achilles && !gm.HeroAchillesBuildBeforeMove[std::size_t(player)];
  const bool prometheus = god == God::Prometheus && (!active || step == Step::Move);
  const auto buildsFirst = [&](const Action& a) {
    return a.builds() && a.doer() == worker.square() && gm.turn().canFinishAfter(a);
  };
  if (achilles || prometheus) gm.showButton(PowerButton::BuildBefore, gm.legal().first(buildsFirst));

  if (god == God::Proteus && step == Step::Move) {
    const bool letsGo = active == &worker;
    return gm.perform(letsGo ? command::Proteus{-1, -1} : command::Proteus{player, worker.pawnid});
  }

  hazardSounds(worker);
  const bool flamesGo = worker.Status == Step::Build || gm.GodCastorPolluxBothBuild;  // those of the other one
  const bool changesBuilder = god == God::Terpsichore && step == Step::Build;
  const Command clear = command::ClearIndicators{worker.isSelected(), worker.HasNoMoves};
  const Command select = command::ManageSliders{worker.pawnid, worker.object().tag(), worker.square()};
  std::vector<Command> selection{clear, select};
  if (changesBuilder) selection.insert(selection.begin() + 1, command::ChangeTerpsichorePawn{worker.pawnid});
  if (flamesGo) selection.insert(selection.begin(), command::StopAllFlames{});
  gm.performTogether(std::move(selection));
  // For these a tap on a worker means more than that he is to move.
  constexpr God kMore[] = {God::Proteus, God::Scylla, God::Terpsichore, God::Jason, God::Nemesis};
  if (!gm.line().isQuiet() && worker.Status == Step::Move && std::ranges::find(kMore, god) == std::end(kMore))
    gm.indicators().promise(worker);
}

void Choosing::hazardSounds(PawnManager& worker) {
  const auto play = [&](const char* event) { gm.perform(command::PlaySound{event}); };
  const int opponent = Match::other(gm.activeplayer);
  if (gm.checks().CheckIfNeighbourAphrodite(gm.activeplayer, worker.square())) play("event:/SFX/Hazardous/Aphrodite");
  if (gm.GodAthenaSteppedUp[std::size_t(opponent)]) play("event:/SFX/Hazardous/Athena");
  if (gm.opponent().GodName == God::Hades && gm.Buildings[worker.square()] > 0) play("event:/SFX/Hazardous/Hades");
}

void Choosing::clearForSelection(bool HasNoMoves) {
  marks::clear({Mark::Pan, Mark::Hippolyta, Mark::Movement, Mark::Persephone, Mark::Hand, Mark::BiaKill});
  if (!HasNoMoves) marks::clear({Mark::Arrow});
  gm.panel().StopAllPawnSelected();
  // Who can't move lay under it. It also covers the squares beside him.
  for (NoMovesNotification* notice : gm.app().allComponents<NoMovesNotification>()) notice->object().destroy();
}

namespace {
void hop(PawnManager& worker) {
  if (!worker.isSelected() && !Show::IsPawnSelected(worker.object())) Show::PlayPawnSelected(worker.object());
}
}  // namespace

void Choosing::changeTerpsichorePawn(int pawnid) {
  gm.panel().StopAllFlames();
  if (PawnManager* before = gm.activeWorker()) gm.offer(*before, Step::Done);  // he may still do it
  PawnManager* builder = gm.worker(gm.activeplayer, pawnid);
  if (!builder) return;
  hop(*builder);
  gm.choose(*builder, Step::Build);
}

void Choosing::select(int pawnid, const std::string& tag, Square square) {
  PawnManager* worker = gm.worker(gm.activeplayer, pawnid);
  if (worker && worker->object().tag() == tag && worker->square() == square) select(*worker);
}

void Choosing::select(PawnManager& worker) {
  hop(worker);
  const PawnManager* before = gm.activeWorker();
  if (before && before->Status == Step::Swap) {
    marks::clear({Mark::Nemesis});
    for (PawnManager* w : gm.active().m_Pawns)
      if (w) w->NemesisPawnSelected = true;
  }
  if (before && onlyBegun(before->Status)) {  // he moves somebody after all, but may still think again
    gm.offer(*gm.activeWorker(), Step::Move);
    marks::clear({Mark::Hand});
    gm.showButton(PowerButton::PlaceWorker, gm.legal().any(ActionKind::Place));
    gm.Odysseusx = gm.Odysseusz = -10;
  }
  gm.choose(worker);
  if (worker.Status == Step::Build) gm.turn().inviteWorkers();  // the other one may still do it
  if (gm.active().GodName == God::Scylla) {
    gm.GodScyllaPlayerId = gm.GodScyllaPawnId = -1;
    marks::clear({Mark::Scylla});
  }
  if (gm.isPlayingGod(God::Athena)) showAthenaMarkers(worker);
  worker.ManageSliders();
}

// Where the worker could step if Athena hadn't climbed.
void Choosing::showAthenaMarkers(const PawnManager& worker) {
  marks::clear({Mark::Athena});
  for (const Square s : gm.checks().squaresPreventedByAthena(worker.square()))
    Show::SpawnAthenaAbility(gm.pointOn(s, 0.2f), true);
}

void Choosing::chooseProteus(int playerid, int pawnid) {
  const bool letsGo = playerid == -1 && pawnid == -1;
  if (!letsGo && !gm.worker(playerid, pawnid)) return;
  gm.GodProteusPlayerId = playerid;
  gm.GodProteusPawnId = pawnid;
  marks::clear({Mark::Proteus});
  if (const PawnManager* chosen = gm.worker(playerid, pawnid)) {
    Show::PlayProteusIndicator(gm.pointOn(chosen->square()), true);
    if (PawnManager* mover = gm.activeWorker()) mover->ManageSliders();
    return;
  }
  chooseAnew();  // another one shall move
}

void Choosing::chooseAnew() {
  gm.indicators().clearAll();
  gm.panel().StopAllPawnSelected();
  gm.letGo();
  gm.turn().inviteWorkers();
}

void Choosing::chooseScylla(int playerid, int pawnid) {
  gm.GodScyllaPlayerId = playerid;
  gm.GodScyllaPawnId = pawnid;
  marks::clear({Mark::Scylla});
  if (PawnManager* active = gm.activeWorker()) active->ManageSliders();
  if (const PawnManager* chosen = gm.worker(playerid, pawnid))
    Show::PlayScyllaIndicator(gm.pointOn(chosen->square(), 0.2f));
}

// Does the step of the active worker aim at this one?
bool Choosing::isTarget(const PawnManager& worker) const {
  const RuleChecks& may = gm.checks();
  const auto player = std::size_t(gm.activeplayer);
  const PawnManager* active = gm.activeWorker();
  const Step step = active ? active->Status : Step::None;
  const Square at = worker.square();
  const bool opponents = gm.WhoIsThisPawnOwner(at) != gm.activeplayer;
  switch (gm.active().GodName) {
    case God::Apollo:
      return opponents && step == Step::Move &&
             may.CheckIfSelectValid(active->square(), at - active->square(), true, true);
    case God::Minotaur:
      return opponents && step == Step::Move && may.CheckIfCanBePushedBack(at);
    case God::Charon:
      return opponents && step == Step::Move && gm.indicators().markedSince(at);
    case God::Medusa:
    case God::Theseus:
      return opponents && step == Step::Eliminate;
    case God::Nemesis:
      return opponents && step == Step::Swap && worker.Status != Step::Swapped;
    case God::Adonis:  // first his own worker, then whom it attracts
      return step == (opponents ? Step::Adonis2 : Step::Adonis) && !gm.HeroAdonisUsedPower[player];
    case God::Aeolus:
      return step == Step::Wind;
    case God::Medea:
      return step == Step::RemoveBlock;
    case God::Odysseus:
      return (!active || step == Step::Move) && may.CheckIfOdysseus(at);
    case God::Siren: {
      const PawnManager* first = gm.worker(gm.activeplayer, 0);
      const bool waiting = !first || first->Status == Step::LureSelected || first->Status == Step::Move;
      const auto luresHim = [&](const Action& a) { return a.is(ActionKind::Force) && a.from == at; };
      return opponents && waiting && gm.legal().first(luresHim);
    }
    default:
      return false;
  }
}

bool Choosing::target(PawnManager& worker) {
  const PawnManager* active = gm.activeWorker();
  const Square at = worker.square();
  const God god = gm.active().GodName;

  if (god == God::Scylla && active && active->Status == Step::Move &&
      gm.checks().CheckIfSelectValid(active->square(), at - active->square(), false, true)) {
    const bool again = gm.worker(gm.GodScyllaPlayerId, gm.GodScyllaPawnId) == &worker;
    const int playerid = again ? -1 : gm.WhoIsThisPawnOwner(at), pawnid = again ? -1 : worker.pawnid;
    gm.perform(command::Scylla{playerid, pawnid});
    return true;
  }
  if (!isTarget(worker)) return false;

  if (PawnManager* first = gm.worker(gm.activeplayer, 0); first && !active) gm.choose(*first);  // it acts from afar
  if (god == God::Odysseus) marks::clear({Mark::Hand, Mark::Arrow});
  const bool chooses =
      god == God::Odysseus || (active && active->Status == Step::Adonis);  // the next tap says what for
  hand(at);
  return chooses;
}
