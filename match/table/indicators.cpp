#include "match/table/indicators.h"

#include <algorithm>

#include "match/game_manager.h"
#include "match/table/choosing.h"
#include "match/turn/power_buttons.h"
#include "match/turn/turn_change.h"
#include "presentation/board_effects.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/selected_worker.h"
#include "presentation/sounds.h"

using Show = PawnAnimationController;

namespace {
// What marks a square lies flat on it: seen from aside, whatever floats seems to stand over the square behind.
constexpr float kOnGround = 0.2f;

bool alive(const runtime::Ref<PawnManager>& w) { return w && w->object().active() && w->enabled(); }

// Of a step in which Proteus takes somebody along.
bool follows(const Action& a, Square mover, Square follower) {
  return a.moves() && a.from == mover && a.otherFrom == follower;
}
}  // namespace

void Indicators::show(PawnManager& worker) {
  if (promised_) ring(nullptr);
  std::erase_if(shown_, [&](const Shown& s) {
    const bool again = s.worker == &worker;
    if (again) clear(s.step);
    return again;
  });
  endStale();
  add({worker, worker.Status});

  const bool human = !gm.active().isCPU;
  const LegalActions& legal = gm.legal();
  // Marks the squares of all legal actions of a kind.
  const auto mark = [&](ActionKind kind) {
    for (const Action& a : legal)
      if (a.is(kind)) hand(a.to);
  };
  switch (worker.Status) {
    case Step::Move:
    case Step::FastMove:
      return showMoves(worker);
    case Step::Build:
      return showBuilds(worker);
    case Step::Swap:
      return showSwaps(worker);
    case Step::Wind:
      return showWinds(worker);
    case Step::Eliminate:
      for (const Action& a : legal)
        if (a.is(ActionKind::Kill)) {
          aim(a.to);
          if (invites()) Show::PlayDestroyIndicator(gm.pointOn(a.to, kOnGround));
        }
      return;
    case Step::Destroy:
    case Step::RemoveBlock:
      for (const Action& a : legal)
        if (a.is(ActionKind::Remove)) {
          aim(a.to);
          if (invites()) Show::PlayMedeaDestroyIndicator(gm.pointOn(a.to, kOnGround));
        }
      return;
    case Step::PlacePawn:
      return mark(ActionKind::Place);
    case Step::Whirpool:
      if (human) mark(ActionKind::Token);
      return;
    case Step::Talus:
      if (!human) return;
      mark(ActionKind::Talus);
      return mark(ActionKind::Exchange);
    case Step::Adonis:
    case Step::Adonis2:
      if (human) mark(ActionKind::Select);
      return;
    case Step::LureSelected:
      gm.eachWorker([&](PawnManager& w) {
        const bool lured = w.Status == Step::Lured || gm.WhoIsThere(w.square()) == God::Hecate;
        if (!lured && gm.checks().CheckIfICanBeLuredSouth(w.square())) hand(w.square());
      });
      return;
    case Step::Impersonate:
      return markControllable();
    case Step::Corner:
      for (const Action& a : legal)
        if (a.is(ActionKind::Force) && a.from == Square{gm.Odysseusx, gm.Odysseusz}) hand(a.to);
      return;
    default:
      return;
  }
}

void Indicators::showLures() {
  add({nullptr, Step::None});
  for (PawnManager* w : gm.opponent().m_Pawns)
    if (w && w->Status != Step::Lured && gm.checks().CheckIfICanBeLuredSouth(w->square())) hand(w->square());
}

void Indicators::showControllable() {
  add({nullptr, Step::None});
  markControllable();
}

void Indicators::markControllable() {
  gm.eachWorker([&](const PawnManager& w) {
    if (gm.powers().mayControl(w)) hand(w.square());
  });
}

void Indicators::clearAll() {
  if (promised_) ring(nullptr);
  for (const Shown& s : std::exchange(shown_, {})) clear(s.step);
}

std::optional<double> Indicators::markedSince(Square s) const {
  for (const Shown& shown : shown_)
    if (stands(shown) && std::ranges::find(shown.targets, s) != shown.targets.end()) return shown.since;
  return {};
}

// --- Until the answer is here

void Indicators::ring(PawnManager* worker) {
  promised_ = worker ? runtime::Ref<PawnManager>(*worker) : runtime::Ref<PawnManager>();
  if (auto* ring = gm.app().findComponent<SelectedRing>()) ring->awaited = promised_;
}

void Indicators::promise(PawnManager& worker) {
  ring(&worker);
  marks::clear({Mark::Movement, Mark::Hand});
  eachSquare([&](Square s) {
    if (s != worker.square() &&
        gm.checks().CheckIfMovementValid(gm.activeplayer, worker.pawnid, worker.square(), s - worker.square()))
      Show::PlayMovementIndicator(gm.pointOn(s, kOnGround), gm.activeplayer);
  });
}

void Indicators::breakPromise() {
  if (!promised_) return;
  ring(nullptr);
  marks::clear({Mark::Movement, Mark::Hand});
  if (PawnManager* chosen = gm.activeWorker()) chosen->ManageSliders();
}

// --- How long they stay

bool Indicators::stands(const Shown& s) const {
  if (s.step == Step::None) return gm.activepawn == -1;  // until one of her own is chosen
  const bool forBoth = s.step == Step::Swap || s.step == Step::Eliminate;
  return alive(s.worker) && s.worker->Status == s.step && (s.worker->isSelected() || forBoth);
}

void Indicators::endStale() {
  std::erase_if(shown_, [&](const Shown& s) {
    const bool ends = !stands(s);
    if (ends) clear(s.step);
    return ends;
  });
}

void Indicators::add(Shown shown) {
  shown.since = gm.app().clock.realTime;
  shown_.push_back(std::move(shown));
  if (!std::exchange(watching_, true)) gm.startService(watch());
}

runtime::Sequence Indicators::watch() {
  while (!shown_.empty()) {
    co_await runtime::nextFrame();
    endStale();
  }
  watching_ = false;
}

void Indicators::clear(Step step) {
  switch (step) {
    case Step::None:
    case Step::Move:
    case Step::FastMove:
      marks::clear({Mark::Movement, Mark::Persephone, Mark::Hand});
      break;
    case Step::Wind:
      marks::clear({Mark::AeolusArrow});
      break;
    case Step::Destroy:
    case Step::RemoveBlock:
    case Step::Eliminate:
      marks::clear({Mark::Destroy});
      break;
    case Step::Swap:
      marks::clear({Mark::Nemesis});
      [[fallthrough]];
    case Step::Impersonate:
    case Step::PlacePawn:
    case Step::Whirpool:
    case Step::Talus:
    case Step::Adonis:
    case Step::Adonis2:
    case Step::LureSelected:
    case Step::Corner:
      marks::clear({Mark::Hand});
      break;
    default:
      break;
  }
}

// --- What they mark

// Not the one who waits at the other device.
bool Indicators::invites() const { return !gm.Multiplayer || gm.MayActHere(); }

void Indicators::aim(Square s) { shown_.back().targets.push_back(s); }

void Indicators::hand(Square s) {
  aim(s);
  if (invites()) Show::PlayGodHandIndicator(gm.pointOn(s, kOnGround));
}

void Indicators::showMoves(PawnManager& worker) {
  const RuleChecks& may = gm.checks();
  const Square here = worker.square();
  const God god = gm.active().GodName;
  const bool human = !gm.active().isCPU;
  // Persephone shows when she takes moves away.
  const bool heldBack = gm.opponent().GodName == God::Persephone && !may.movesPreventedByOtherPower().empty();
  if (heldBack) playEffect("event:/SFX/Musical/Persephone");

  eachSquare([&](Square s) {
    const Square delta = s - here;
    if (delta == Square{0, 0} || !gm.choosing().scriptAllows(s, false)) return;
    const bool opponents = may.CheckIfSelectValid(here, delta, false, false);
    if (god == God::Proteus && human) {  // first who follows, then where to
      const PawnManager* follower = gm.worker(gm.GodProteusPlayerId, gm.GodProteusPawnId);
      const bool chosen =
          follower || !gm.legal().first([&](const Action& a) { return a.from == here && a.otherFrom.set(); });
      const Square along = follower ? follower->square() : kNoSquare;
      if (!chosen && gm.legal().first([&](const Action& a) { return follows(a, here, s); })) hand(s);
      if (!chosen || !gm.legal().first([&](const Action& a) { return a.to == s && follows(a, here, along); })) return;
    }
    if (may.CheckIfMovementValid(gm.activeplayer, worker.pawnid, here, delta)) {
      aim(s);
      const bool runs = god == God::Atalanta && gm.HeroAtalantaWantsToMoveFast[std::size_t(gm.activeplayer)];
      if (runs || (god == God::Apollo && opponents))
        hand(s);
      else if (gm.MayActHere())
        Show::PlayMovementIndicator(gm.pointOn(s, kOnGround), gm.activeplayer);
      if (heldBack) Show::SpawnPersephoneAbility(gm.pointOn(s, kOnGround));
      // Bia takes the worker behind the one that she steps next to.
      const Square behind = s + delta;
      const std::string name = "BiaKillParticleSystem" + std::to_string(s.x) + "," + std::to_string(s.z);
      if (god == God::Bia && worker.Status == Step::Move && gm.WhoIsThere(behind) != God::Hecate &&
          may.CheckIfSelectValid(here, behind - here, false, false) && !gm.app().find(name))
        Show::PlayBiaKillIndicator(gm.pointOn(s, kOnGround), name);
    } else if (god == God::Odysseus && opponents && may.CheckIfOdysseus(s)) {
      hand(s);
    } else if (god == God::Charon && human && gm.legal().first([&](const Action& a) {
                 return a.is(ActionKind::Force) && a.from == s && a.doer() == here && gm.turn().canFinishAfter(a);
               })) {
      hand(s);
    } else if (god == God::Siren && human && gm.checks().CheckIfICanBeLuredSouth(s)) {
      hand(s);  // she may still sing
    } else if (god == God::Scylla && gm.GodScyllaPlayerId == -1 && opponents && s.touches(here)) {
      hand(s);
    }
  });
}

void Indicators::showBuilds(PawnManager& worker) {
  eachSquare([&](Square s) {
    if (gm.choosing().scriptAllows(s, false) &&
        gm.checks().CheckIfBuildValid(gm.activeplayer, worker.pawnid, worker.square(), s - worker.square()))
      lightSquare(s);
  });
  // Limus makes himself felt as soon as somebody builds near him.
  if (!gm.isLimusActing && gm.opponent().StaticGodName == God::Limus &&
      gm.checks().CheckIfNeighbourPlayerId2(gm.activeplayer, worker.square(), false)) {
    gm.isLimusActing = true;
    gm.effects().SetGlowingTabLimus(gm.activeplayer, true);
  }
}

void Indicators::lightSquare(Square s) {
  aim(s);
  if (!gm.MayActHere()) return;  // it would invite the one who waits
  Grid* square = gm.gridAt(s);
  if (!square || !square->m_FlameEnchant) return;
  for (runtime::ParticleSystem* part : square->m_FlameEnchant->object().allInChildren<runtime::ParticleSystem>())
    part->startColor = part->object().name() == "Sparkles" ? runtime::Color::bytes(255, 255, 181) : runtime::Color{};
  square->m_FlameEnchant->play();
}

void Indicators::showSwaps(PawnManager& worker) {
  gm.eachWorker([&](PawnManager& w) {
    const bool own = gm.WhoIsThisPawnOwner(w.square()) == gm.activeplayer;
    if (own ? !w.isPlaying || (worker.NemesisPawnSelected && &w != &worker) : w.Status == Step::Swapped) return;
    if (worker.NemesisPawnSelected && &w == &worker)
      Show::PlayNemesisIndicator(gm.pointOn(w.square(), kOnGround));
    else if (worker.NemesisPawnSelected || own)
      hand(w.square());
  });
}

void Indicators::showWinds(PawnManager& worker) {
  for (const Square delta : kAround) {
    const Square s = worker.square() + delta;
    aim(s);
    if (gm.MayActHere()) Show::SpawnAeolusMovementIndicator(gm.pointOn(s, kOnGround), OrientWind(delta));
  }
}
