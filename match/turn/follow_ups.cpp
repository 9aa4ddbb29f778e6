#include "match/turn/follow_ups.h"

#include <algorithm>
#include <optional>

#include "match/game_manager.h"
#include "match/services/panel.h"
#include "match/table/god_dealer.h"
#include "match/turn/build_flow.h"
#include "match/turn/match_end.h"
#include "match/turn/turn_change.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"

using Show = PawnAnimationController;

// --- What a build does to the god's power

namespace {

void countDomes(GameManager& gm, const Build& b) {  // Polyphemus
  const auto p = std::size_t(b.playerid);
  if (!gm.HeroPolyphemusBuildDome[p] || gm.HeroPolyphemusBuildDomeOver[p]) return;
  ++gm.HeroPolyphemusNumberofDomeBuilt[p];
  gm.HeroPolyphemusBuildDomeOver[p] = gm.mover() != b.playerid;
  gm.gods().ShowGodCard();
}

void layCoin(GameManager& gm, const Build& b) {  // Clio
  constexpr int kCoins = 3;
  const auto p = std::size_t(b.playerid);
  const runtime::Vec3 point = gm.pointOn(b.square);
  if (gm.tokens().CheckForInspirationToken(b.square)) gm.tokens().DestroyInspirationToken(b.square, true);
  Show::ClearClioTokens({point.x, 0, point.z});
  if (gm.GodClioNumberofBuild[p] >= kCoins || gm.Buildings[b.square] == 4) return;
  ++gm.GodClioNumberofBuild[p];
  gm.InspirationTokenPosition[p].push_back(b.square);
  Show::SpawnClioToken(point, b.playerid, true);
  playEffect("event:/SFX/Creation/Clio");
}

void noteDemeter(GameManager& gm, const Build& b) {
  ++gm.GodDemeterNumberofBuild;
  gm.GodDemeterBuiltx = b.square.x, gm.GodDemeterBuiltz = b.square.z;
}

// What may become a double block.
void noteHephaestus(GameManager& gm, const Build& b) {
  gm.GodHephaestusBuiltx = b.square.x, gm.GodHephaestusBuiltz = b.square.z;
}

void spendNectar(GameManager& gm, const Build& b) {  // Morpheus
  gm.start(Show::UpdateMorpheusIndicator(--gm.GodMorpheusNumberofNectarTokens[std::size_t(b.playerid)], b.playerid));
}

void notePrometheus(GameManager& gm, const Build& b) {
  if (gm.GodPrometheusBuildBeforeMove && gm.Buildings[b.square] == 2) gm.PrometheusLevel2BuildBefore = b.square;
}

struct Note {
  God god;
  void (*write)(GameManager&, const Build&);
};
constexpr Note kNotes[] = {
    {God::CastorPollux, [](GameManager& gm, const Build&) { ++gm.GodDemeterNumberofBuild; }},
    {God::Clio, layCoin},
    {God::Demeter, noteDemeter},
    {God::Hephaestus, noteHephaestus},
    {God::Hestia, [](GameManager& gm, const Build&) { ++gm.GodHestiaNumberofBuild; }},
    {God::Morpheus, spendNectar},
    {God::Polyphemus, countDomes},
    {God::Poseidon, [](GameManager& gm, const Build&) { ++gm.GodPoseidonNumberofBuild; }},
    {God::Prometheus, notePrometheus},
};

}  // namespace

void noteBuild(GameManager& gm, const Build& build) {
  for (const Note& note : kNotes)
    if (note.god == gm.m_Players[std::size_t(build.playerid)].GodName) note.write(gm, build);
}

// --- The step after it

namespace {

struct Asked {
  GameManager& gm;
  PawnManager& builder;
  PawnManager* second;  // of exactly two workers
};

// The same worker goes on.
void buildAgain(const Asked& a) { a.gm.choose(a.builder, Step::Build); }
void move(const Asked& a) { a.gm.choose(a.builder, Step::Move); }
void placeToken(const Asked& a) { a.gm.choose(a.builder, Step::Whirpool); }
void turnWind(const Asked& a) {
  constexpr auto kNoWind = runtime::Words("SKIP\nWIND");
  a.gm.panel().setCaption(PowerButton::LeaveWind, kNoWind);
  a.gm.choose(a.builder, Step::Wind);
}
void endWind(const Asked& a) {
  a.gm.showButton(PowerButton::Lull);
  a.gm.choose(a.builder, Step::WindLull);
}
void moveTalus(const Asked& a) {
  constexpr auto kStaysThere = runtime::Words("LEAVE\nTALUS");
  if (a.gm.GodEuropaTalusUsedToken) a.gm.panel().setCaption(PowerButton::SkipToken, kStaysThere);
  a.gm.choose(a.builder, Step::Talus);
}
void buildDome(const Asked& a) {  // Asteria
  a.gm.AsteriaBuildDome = true;
  buildAgain(a);
}
void throwDomes(const Asked& a) {  // Polyphemus: his button first
  const auto p = std::size_t(a.gm.activeplayer);
  if (!a.gm.HeroPolyphemusBuildDome[p]) a.gm.showButton(PowerButton::BuildDome);
  a.gm.choose(a.builder, a.gm.HeroPolyphemusBuildDome[p] ? Step::Build : Step::BuildDome);
}

// The other worker's turn.
void secondDoes(const Asked& a, Step step) {
  if (!a.second) return a.gm.choose(a.builder, step);
  a.gm.done(a.builder);
  a.gm.panel().StopAllFlames();
  a.gm.choose(*a.second, step);
}
void secondBuilds(const Asked& a) { secondDoes(a, Step::Build); }
void unmovedBuilds(const Asked& a) {  // Poseidon: up to three times
  if (a.gm.GodPoseidonNumberofBuild == 1)
    secondDoes(a, Step::Build);
  else
    buildAgain(a);
}
void secondRemoves(const Asked& a) { secondDoes(a, Step::Destroy); }

// Either worker may do it. The one that has built is chosen.
void eitherDoes(const Asked& a, Step step) {
  for (PawnManager* w : a.gm.active().m_Pawns) {
    if (!w) continue;
    w->NemesisPawnSelected = false;
    a.gm.offer(*w, step);
  }
  a.gm.choose(a.builder, step);
}
void removeBlock(const Asked& a) { eitherDoes(a, Step::RemoveBlock); }
void kill(const Asked& a) { eitherDoes(a, Step::Eliminate); }
void buildDomes(const Asked& a) {  // Heracles
  eitherDoes(a, Step::Build);
  a.gm.turn().inviteWorkers();
}
void attract(const Asked& a) {  // Adonis
  constexpr auto kNobody = runtime::Words("ATTRACT\nNOBODY");
  a.gm.panel().setCaption(PowerButton::SkipControl, kNobody);
  eitherDoes(a, Step::Adonis);
}
void swapWorkers(const Asked& a) { eitherDoes(a, Step::Swap); }

// The engine hasn't heard of Hephaestus's first block: with a second one on it, it is told of both.
void buildOnTop(const Asked& a) {
  a.gm.GodHephaestusNumberofBuild = 1;
  buildAgain(a);
}

// Nothing is left to do.
void passToken(const Asked& a) {  // Charybdis has no whirlpool left
  if (a.gm.active().isCPU)
    a.gm.recordComputerStep("Token", "Pass");
  else
    a.gm.recordHumanStep("Token", "Pass");
  a.gm.builds().goOn(a.builder.pawnid);
}
void cannotMove(const Asked& a) {  // Prometheus
  a.gm.ending().deadEnd(runtime::say("After this build your Worker cannot move."), "Reset Invoked - Point 4");
}
void cannotGoOn(const Asked& a) { a.gm.ending().deadEnd(a.gm.ending().cannotFinish(), "Reset Invoked - Point 8"); }

constexpr PowerButton kSkipBuild = PowerButton::SkipBuild;

// `listed`: what the engine lists then; Block stands for domes too.
struct FollowUp {
  God god;
  ActionKind listed;
  void (*open)(const Asked&);
  std::optional<PowerButton> skipButton = {};
};
constexpr FollowUp kFollowUps[] = {
    {God::Achilles, ActionKind::Step, move},
    {God::Achilles, ActionKind::Resign, cannotGoOn},
    {God::Adonis, ActionKind::Select, attract, PowerButton::SkipControl},
    {God::Aeolus, ActionKind::Wind, turnWind, PowerButton::LeaveWind},
    {God::Aeolus, ActionKind::Lull, endWind, PowerButton::LeaveWind},
    {God::Ares, ActionKind::Remove, secondRemoves, PowerButton::SkipDestroy},
    {God::Asteria, ActionKind::Dome, buildDome, kSkipBuild},
    {God::CastorPollux, ActionKind::Block, secondBuilds},
    {God::CastorPollux, ActionKind::Resign, cannotGoOn},
    {God::Charybdis, ActionKind::Token, placeToken, PowerButton::SkipWhirlpool},
    {God::Charybdis, ActionKind::Pass, passToken},
    {God::Demeter, ActionKind::Block, buildAgain, kSkipBuild},
    {God::EuropaTalus, ActionKind::Talus, moveTalus, PowerButton::SkipToken},
    {God::EuropaTalus, ActionKind::Exchange, moveTalus, PowerButton::SkipToken},
    {God::Hephaestus, ActionKind::DoubleBlock, buildOnTop, kSkipBuild},
    {God::Heracles, ActionKind::Dome, buildDomes, kSkipBuild},
    {God::Hestia, ActionKind::Block, buildAgain, kSkipBuild},
    {God::Medea, ActionKind::Remove, removeBlock, PowerButton::SkipRemoveBlock},
    {God::Morpheus, ActionKind::Block, buildAgain, kSkipBuild},
    {God::Nemesis, ActionKind::Swap, swapWorkers, PowerButton::SkipSwap},
    {God::Polyphemus, ActionKind::Dome, throwDomes, kSkipBuild},
    {God::Poseidon, ActionKind::Block, unmovedBuilds, kSkipBuild},
    {God::Prometheus, ActionKind::Step, move},
    {God::Prometheus, ActionKind::Resign, cannotMove},
    {God::Terpsichore, ActionKind::Block, secondBuilds},
    {God::Terpsichore, ActionKind::Resign, cannotGoOn},
    {God::Theseus, ActionKind::Kill, kill, PowerButton::SkipEliminate},
};

bool lists(const LegalActions& legal, ActionKind kind) {
  return legal.any(kind) || (kind == ActionKind::Block && legal.any(ActionKind::Dome));
}

}  // namespace

bool openFollowUp(GameManager& gm, PawnManager& builder) {
  const auto row = std::ranges::find_if(
      kFollowUps, [&](const FollowUp& f) { return f.god == gm.active().GodName && lists(gm.legal(), f.listed); });
  if (row == std::end(kFollowUps)) return false;
  marks::clear({Mark::Hand});
  if (row->skipButton) {
    gm.panel().setCaption(*row->skipButton, rowOf(*row->skipButton).caption);
    gm.showButton(*row->skipButton);
  }
  row->open({gm, builder, gm.otherWorker(gm.activeplayer, builder.pawnid)});
  return true;
}
