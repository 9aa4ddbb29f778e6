#include "tap_player.h"

#include <stdexcept>

#include "runtime/widgets.h"

void TapPlayer::settle() {
  do match.frames();
  while (gm.stepUnderWay());
}

void TapPlayer::tap(Square s) {
  match.tap(s);
  settle();
}

void TapPlayer::press(std::string_view button) {
  if (!match.press(button)) throw std::runtime_error(std::string(button) + " isn't offered");
  settle();
}

void TapPlayer::select(Square at) {
  // Of the opponent: Dionysus and Eris take control of him first.
  const bool controlled = gm.WhoIsThisPawnOwner(at) != gm.activeplayer || gm.GodDionysusSelectPlayer;
  if (controlled && match.offers("GodDionysusSelect")) {
    press("GodDionysusSelect");
    match.rest();
  }
  const PawnManager* worker = gm.workerAt(at);
  if (!worker) throw std::runtime_error("nobody stands on " + cellOf(at));
  if (gm.activeWorker() != worker) tap(at);
  if (gm.activeWorker() != worker) throw std::runtime_error("the worker on " + cellOf(at) + " can't be chosen");
}

bool TapPlayer::canPlay(const Action& a) const {
  if (gm.activeplayer == -1) return true;
  // Who has taken control of the opponent plays on.
  if (a.is(ActionKind::Pass) && gm.GodDionysusEndImpersonate && !gm.GodDionysusSelectPlayer) return false;
  switch (gm.active().GodName) {
    case God::Triton:
      return a.end != a.from;  // round for nothing
    case God::CastorPollux:
      // Whoever wants to pass the build has said so before the step, and then the match passes by itself.
      return gm.OrvuUndoDone || (a.moves() ? gm.GodCastorPolluxBothMove : a.builds() && !gm.GodCastorPolluxBothMove);
    default:
      return true;
  }
}

void TapPlayer::play(const Action a) {
  const God god = gm.activeplayer == -1 ? God::Mortal : gm.active().GodName;
  switch (a.kind) {
    case ActionKind::Step:
    case ActionKind::Path:
    case ActionKind::Push:
      return move(a);
    case ActionKind::Exchange:
      if (god == God::Apollo) select(a.from);
      return tap(a.to);
    case ActionKind::Block:
    case ActionKind::Dome:
      return build(a);
    case ActionKind::DoubleBlock:
      tap(a.to);
      return tap(a.to);
    case ActionKind::Place:
      if (god == God::Jason && match.offers("HeroJasonPlacePawn")) press("HeroJasonPlacePawn");
      return tap(a.to);
    case ActionKind::Force:
      if (god == God::Charon) select({(a.from.x + a.to.x) / 2, (a.from.z + a.to.z) / 2});
      if (god == God::Odysseus && gm.activepawn == -1) select(gm.worker(gm.activeplayer, 0)->square());
      tap(a.from);
      if (god == God::Odysseus) tap(a.to);
      return;
    case ActionKind::Swap:
      tap(a.from);
      tap(a.to);
      select(a.otherFrom);
      return tap(a.otherTo);
    case ActionKind::Wind:
      return tap(gm.activeplayer == -1 ? Square{-a.direction.x, -a.direction.z}
                                       : gm.activeWorker()->square() + a.direction);
    case ActionKind::Lull:
      return press("GodAeolusLull");
    case ActionKind::HeroicBuild:
      return press("HeroHeraclesBuildDome");
    case ActionKind::Resign:
      return press("Resign");
    case ActionKind::Pass:
      return pass();
    default:
      tap(a.to);
      if (gm.lastAction() != a.text) tap(a.to);  // the first tap has chosen the worker who stands there
  }
}

// Some gods' steps are entered one by one, and end with a button.
void TapPlayer::move(const Action& a) {
  const God god = gm.active().GodName;
  // One of the two alone would have to climb.
  if (gm.opponent().GodName == God::Persephone && match.offers("CastorPolluxBothMove")) press("CastorPolluxBothMove");
  select(a.from);
  if (god == God::Atalanta && a.is(ActionKind::Path)) press("HeroAtalantaMoveFast");
  if (a.otherFrom.set() && (god == God::Scylla || god == God::Proteus)) tap(a.otherFrom);
  for (const Hop& hop : a.hops)
    if (!hop.forced) tap(hop.to);
  if (gm.lastAction() != a.text && match.offers("GodArtemisSkipMove")) press("GodArtemisSkipMove");
}

void TapPlayer::build(const Action& a) {
  const God god = gm.active().GodName;
  const bool lowDome = a.is(ActionKind::Dome) && gm.Buildings[a.to] < 3;
  if (god == God::CastorPollux && match.offers("CastorPolluxBothBuild")) press("CastorPolluxBothBuild");
  if (match.offers("GodSirenSkipLure")) press("GodSirenSkipLure");
  if (a.builder.set()) select(a.builder);
  if (a.builder.set() && match.offers("HeroAchillesBuildBeforeMove")) press("HeroAchillesBuildBeforeMove");
  if (god == God::Polyphemus && match.offers("HeroHeraclesBuildDome")) press("HeroHeraclesBuildDome");
  if (god == God::Selene && lowDome) press("HeroHeraclesBuildDome");
  if (god == God::Atlas && gm.AtlasWantsDome() != lowDome) gm.atlasToggle()->set(lowDome);
  tap(a.to);
  // Hephaestus leaves it at one block.
  if (gm.lastAction() != a.text && match.offers("GodDemeterPoseidonSkipBuild")) press("GodDemeterPoseidonSkipBuild");
}

void TapPlayer::pass() {
  for (const char* button :
       {"GodArtemisSkipMove", "GodDemeterPoseidonSkipBuild", "GodAresSkipDestroy", "GodDionysusSkipSelect",
        "GodMedusaEliminatePawn", "GodCharybdisSkipWhirpool", "GodNemesisSkipSwap", "HeroMedeaRemoveBlock",
        "HeroJasonSkipPlacePawn", "GodEuropaTalusSkipPlaceToken", "GodAeolusPass"})
    if (match.offers(button)) return press(button);
  // Castor and Pollux without workers.
  if (gm.active().m_Pawns.empty() && match.offers("CastorPolluxBothMove")) return press("CastorPolluxBothMove");
  throw std::runtime_error("nothing to pass with");
}
