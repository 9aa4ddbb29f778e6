#include "match/model/checks.h"

#include <algorithm>

#include "engine/api/java_api_impl.h"
#include "engine/rules/kelvarion_game.h"
#include "match/model/match.h"

// --- Moves

// The god's steps are entered one by one, and the engine hears of them at the end.
bool RuleChecks::entersPath(int playerid) const {
  const auto p = std::size_t(playerid);
  switch (gm.m_Players[p].GodName) {
    case God::Hermes:
      return gm.GodHermesUsingPower;
    case God::Triton:
      return true;
    case God::Atalanta:
      return gm.HeroAtalantaWantsToMoveFast[p] && !gm.HeroAtalantaMovedFast[p];
    default:
      return false;
  }
}

// The steps that Artemis has made in this turn.
std::string RuleChecks::artemisPath(Square here) const {
  return gm.GodArtemisNumberofMovement == 0 ? cellOf(here) : gm.GodArtemisMovePath;
}

bool RuleChecks::CheckIfMovementValid(int playerid, int pawnid, Square start, Square delta,
                                      bool SkipPersephoneCheck) const {
  const God god = gm.m_Players[std::size_t(playerid)].GodName;
  const Square target = god == God::Urania ? wrapped(start + delta) : start + delta;

  if (god == God::Artemis) {
    const Continuations& next = continuations(artemisPath(start));
    if (Continuations::reaches(next.terminalMoves, target)) return true;
    return gm.GodArtemisNumberofMovement == 0 && Continuations::reaches(next.internalMoves, target);
  }
  const bool levelKept = gm.InitialLevel == -1 || gm.InitialLevel == gm.FinalLevel;
  if (entersPath(playerid) && (god != God::Hermes || levelKept)) {
    const Continuations& next = continuations(gm.GodHermesMovePath.empty() ? cellOf(start) : gm.GodHermesMovePath);
    return Continuations::reaches(next.internalMoves, target) || Continuations::reaches(next.terminalMoves, target);
  }
  // Persephone may ask that the second worker climbs, so the engine lists more than one may do.
  if (god == God::CastorPollux && gm.isPlayingGod(God::Persephone) && !gm.GodCastorPolluxBothMove)
    return Continuations::reaches(continuations(cellOf(start)).terminalMoves, target);

  for (const Action& a : gm.legal()) {
    if (a.from != start || a.to != target) continue;
    if (a.is(ActionKind::Step) || (a.is(ActionKind::Exchange) && god == God::Apollo)) return true;
    if (!a.is(ActionKind::Push)) continue;
    if (god != God::Scylla) return true;
    // She drags the worker that was chosen.
    const PawnManager* dragged = gm.worker(gm.GodScyllaPlayerId, gm.GodScyllaPawnId);
    if (dragged && dragged->square() == a.otherFrom) return true;
  }
  // Hecate's workers are hidden: one may try to step onto them.
  return god != God::Hecate && gm.WhoIsThere(start + delta) == God::Hecate &&
         CheckIfMovementValidOld(playerid, pawnid, start, target - start, SkipPersephoneCheck);
}

bool RuleChecks::CheckIfCanStepUp(int playerid, int pawnid, Square start) const {
  const bool wraps = gm.m_Players[std::size_t(playerid)].GodName == God::Urania;
  return std::ranges::any_of(kAround, [&](Square delta) {
    const Square target = wraps ? wrapped(start + delta) : start + delta;
    return target.onBoard() && gm.Buildings[target] == gm.Buildings[start] + 1 &&
           CheckIfMovementValid(playerid, pawnid, start, delta, true);
  });
}

bool RuleChecks::GodHypnusCanIMove(int playerid, int pawnid) const {
  const PawnManager* self = gm.worker(playerid, pawnid);
  if (!self || !gm.isPlayingGod(God::Hypnus)) return true;
  int highest = -1;
  for (PawnManager* w : gm.m_Players[std::size_t(playerid)].m_Pawns)
    if (w && w != self) highest = std::max(highest, gm.Buildings[w->square()]);
  return highest == -1 || gm.Buildings[self->square()] <= highest;
}

// --- Paths

RuleChecks::Cache& RuleChecks::cache() const {
  if (cache_.stamp != gm.changes()) {
    cache_ = {};
    cache_.stamp = gm.changes();
  }
  return cache_;
}

bool RuleChecks::Continuations::reaches(const std::vector<std::vector<Hop>>& moves, Square target) {
  return std::ranges::any_of(moves, [&](const auto& hops) { return !hops.empty() && hops.front().to == target; });
}

const RuleChecks::Continuations& RuleChecks::continuations(std::string_view path) const {
  auto& known = cache().continuations;
  for (const auto& [text, answer] : known)
    if (text == path) return *answer;
  auto answer = std::make_unique<Continuations>();
  if (squareOf(path).set()) {
    const ::api::IncrementalMovesForApi next = gm.api().getIncrementalMoves(gm.mover() + 1, path);
    for (const std::string& text : next.internalMoves) answer->internalMoves.push_back(parseHops(text));
    for (const std::string& text : next.terminalMoves) answer->terminalMoves.push_back(parseHops(text));
  }
  return *known.emplace_back(path, std::move(answer)).second;
}

// --- Builds

// Gods that can put a dome on a low tower say so with a button.
bool RuleChecks::wantsLowDome(int playerid) const {
  switch (gm.m_Players[std::size_t(playerid)].GodName) {
    case God::Selene:
      return gm.GodSeleneBuildDome;
    case God::Atlas:
      return gm.AtlasWantsDome();
    case God::Heracles:
      return gm.HeroHeraclesBuildDomeNow[std::size_t(playerid)];
    default:
      return true;
  }
}

bool RuleChecks::CheckIfBuildValid(int playerid, int pawnid, Square start, Square delta) const {
  const God god = gm.m_Players[std::size_t(playerid)].GodName;
  const Square target = gm.active().GodName == God::Urania ? wrapped(start + delta) : start + delta;
  // Hephaestus's second block goes onto his first. The engine hears of both together.
  if (god == God::Hephaestus && gm.GodHephaestusNumberofBuild == 1)
    return target == Square{gm.GodHephaestusBuiltx, gm.GodHephaestusBuiltz} &&
           gm.legal().has(ActionKind::DoubleBlock, target);
  if (target.onBoard()) {
    const PawnManager* builder = gm.worker(playerid, pawnid);
    const bool domeUnwanted = gm.Buildings[target] < 3 && !wantsLowDome(playerid);
    for (const Action& a : gm.legal()) {
      if (!a.builds() || a.to != target) continue;
      if (a.builder.set() && !(builder && builder->square() == a.builder)) continue;
      if (a.is(ActionKind::Dome) ? domeUnwanted : god == God::Selene && gm.GodSeleneBuildDome) continue;
      return true;
    }
  }
  return god != God::Hecate && gm.WhoIsThere(start + delta) == God::Hecate &&
         CheckIfBuildValidOld(playerid, start, target - start);
}

bool RuleChecks::CheckIfDestroyValid(Square target) const { return gm.legal().has(ActionKind::Remove, target); }

bool RuleChecks::CheckIfICanPlaceTalusToken(Square s) const {
  return gm.legal().has(ActionKind::Talus, s) || gm.legal().has(ActionKind::Exchange, s);
}

// --- Workers of the opponent

bool RuleChecks::CheckIfSelectValid(Square start, Square delta, bool checkfloor, bool checkdelta) const {
  const Square target = start + delta;
  if (!target.onBoard() || (checkdelta && !target.touches(start))) return false;
  const int owner = gm.WhoIsThisPawnOwner(target);
  if (owner == -1 || owner == gm.WhoIsThisPawnOwner(start)) return false;
  if (checkfloor && gm.Buildings[target] - gm.Buildings[start] > 1) return false;
  return gm.WhoIsThere(target) != God::Clio || !gm.tokens().CheckForInspirationToken(target);
}

bool RuleChecks::CheckIfEliminateValid(int playerid, Square start, Square delta) const {
  const Square target = start + delta;
  if (!CheckIfSelectValid(start, delta, false, false) || gm.tokens().CheckForInspirationToken(target)) return false;
  const int above = gm.Buildings[target] - gm.Buildings[start];
  const God god = gm.m_Players[std::size_t(playerid)].GodName;
  return (god == God::Medusa && above <= -1) || (god == God::Theseus && above == 2);
}

bool RuleChecks::CheckIfCanBePushedBack(Square worker) const {
  return gm.legal().first([&](const Action& a) { return a.is(ActionKind::Push) && a.otherFrom == worker; });
}

bool RuleChecks::CheckIfSwapValid(int playerid, Square s) const {
  const int owner = gm.WhoIsThisPawnOwner(s);
  return owner != -1 && owner != playerid;
}

bool RuleChecks::CheckIfICanBeLuredSouth(Square worker) const {
  return gm.legal().first([&](const Action& a) { return a.is(ActionKind::Force) && a.from == worker; });
}

// --- Extra workers

bool RuleChecks::CheckIfJasonCanPlacePawn(Square s) const { return gm.legal().has(ActionKind::Place, s); }

bool RuleChecks::CheckIfGaeaCanPlacePawnPossible(Square dome) const {
  return std::ranges::any_of(kAround, [&](Square delta) { return CheckIfGaeaCanPlacePawn(dome + delta); });
}

// --- How much is left to do

int RuleChecks::CheckifNumber(int playerid, Step kind, Square worker) const {
  const LegalActions& legal = gm.legal();
  switch (kind) {
    case Step::Build:
      return legal.count([](const Action& a) { return a.builds(); });
    case Step::Destroy:
      return legal.count([](const Action& a) { return a.is(ActionKind::Remove); });
    case Step::Eliminate:
      return int(std::ranges::count_if(
          kAround, [&](Square delta) { return CheckIfEliminateValid(gm.activeplayer, worker, delta); }));
    case Step::Move:
      return countMoves(playerid, worker);
    default:
      return 0;
  }
}

int RuleChecks::countMoves(int playerid, Square worker) const {
  const LegalActions& legal = gm.legal();
  const God god = gm.m_Players[std::size_t(playerid)].GodName;
  const bool asked = legal.mover == playerid && legal.awaiting(awaits::kMove);

  if (entersPath(playerid)) {
    if (!asked) return 0;
    const Continuations& next = continuations(gm.GodHermesMovePath.empty() ? cellOf(worker) : gm.GodHermesMovePath);
    return int(next.internalMoves.size() + next.terminalMoves.size());
  }
  if (god == God::Artemis && gm.GodArtemisNumberofMovement > 0) {
    const bool second = gm.GodArtemisNumberofMovement == 1 && gm.activeplayer != -1 && gm.activepawn != -1;
    return asked && second ? int(continuations(artemisPath(worker)).terminalMoves.size()) : 0;
  }

  const God active = gm.activeplayer == -1 ? God::Mortal : gm.active().GodName;
  const bool corners = active == God::Odysseus && !gm.HeroOdysseusCorneredEnemy[std::size_t(gm.activeplayer)];
  const bool buildsFirst = active == God::Prometheus || active == God::Achilles;
  const bool pushes = god == God::Minotaur || god == God::Harpies || god == God::Proteus;
  return legal.count([&](const Action& a) {
    if (a.is(ActionKind::Force)) return god == God::Charon || corners;
    if (a.builds()) return buildsFirst && a.builder.set();
    // A push keeps both workers in play: neither is marked as stuck.
    return (a.moves() || a.is(ActionKind::Exchange)) && (a.from == worker || (pushes && a.is(ActionKind::Push)));
  });
}

// --- Who stands near

namespace {
bool near(const Player& player, Square s, int distance) {
  return std::ranges::any_of(player.m_Pawns, [&](const auto& w) {
    return w && std::abs(w->x - s.x) <= distance && std::abs(w->z - s.z) <= distance;
  });
}
}  // namespace

bool RuleChecks::CheckIfNeighbourGod(God god, Square s) const {
  const int player = gm.CheckIfGodisPlaying(god);
  return player != -1 && !gm.tokens().CheckForInspirationToken(s) && near(gm.m_Players[std::size_t(player)], s, 1);
}

bool RuleChecks::nearOpponent(int playerid, God god, Square s) const {
  const Player& opponent = gm.m_Players[std::size_t(Match::other(playerid))];
  return opponent.StaticGodName == god && !gm.tokens().CheckForInspirationToken(s) && near(opponent, s, 1);
}
bool RuleChecks::CheckIfNeighbourAphrodite(int playerid, Square s) const {
  return nearOpponent(playerid, God::Aphrodite, s);
}
bool RuleChecks::CheckIfNeighbourLimus(int playerid, Square s) const { return nearOpponent(playerid, God::Limus, s); }

bool RuleChecks::CheckIfNeighbourPlayerId2(int playerid, Square s, bool myself) const {
  for (std::size_t p = 0; p < gm.m_Players.size(); ++p)
    if ((int(p) == playerid) == myself && near(gm.m_Players[p], s, 2)) return true;
  return false;
}

bool RuleChecks::CheckIfSomeoneisNeighbouringme(int playerid) const {
  for (std::size_t p = 0; p < gm.m_Players.size(); ++p) {
    if (int(p) == playerid) continue;
    for (PawnManager* w : gm.m_Players[p].m_Pawns)
      if (w && near(gm.m_Players[std::size_t(playerid)], w->square(), 1)) return true;
  }
  return false;
}

bool RuleChecks::CheckIfICanReachGod(God god, int playerid, int pawnid, Square start) const {
  return gm.isPlayingGod(god) && std::ranges::any_of(kAround, [&](Square delta) {
           return CheckIfNeighbourGod(god, start + delta) && CheckIfMovementValid(playerid, pawnid, start, delta, true);
         });
}

// --- What the opponent's god takes away

namespace {

// What could be done in this position beyond what is legal in the match's.
std::vector<Action> additional(const LegalActions& legal, KelvarionGame& freer) {
  std::vector<Action> more;
  freer.invalidateActions();
  for (int i = 0; i < freer.numActions(); ++i) {
    const std::string text = freer.actionDescription(i);
    if (!legal.contains(text)) more.push_back(parseAction(text));
  }
  return more;
}

// The opponent has no power, and what it has done to the mover is over.
void liftOtherPower(KelvarionGame& freer) {
  using namespace kelvarion;
  const auto mover = std::size_t(freer.mover), opponent = 3 - mover;
  uint32_t& all = freer.playerStateFlags[0];
  switch (freer.powers[opponent]) {
    case Powers::AEOLUS:
      all = (all & ~M_WIND) | (WIND_LULL << S_WIND);
      break;
    case Powers::ATHENA:
      all &= ~M_ATHENA_LOCK;
      break;
    case Powers::HIPPOLYTA:
      for (const int worker : freer.pieces[mover])
        if (worker >= 0) freer.setCell(worker, freer.board[std::size_t(worker)] & ~(BF_MAD << S_FLAGS));
      break;
    case Powers::PERSEPHONE:
      if (freer.state == States::MOVE_BUILDER_UP) freer.state = States::MOVE_BUILDER;
      break;
    default:
      break;
  }
  freer.powers[opponent] = Powers::MAN;
  freer.playerStateFlags[mover] &= ~M_CURSES;
  freer.workerOutOfPosition = 0;
  freer.invalidateActions();
}

}  // namespace

const std::vector<Action>& RuleChecks::movesPreventedByOtherPower() const {
  std::optional<std::vector<Action>>& known = cache().preventedByPower;
  if (known) return *known;
  KelvarionGame freer(*gm.api().currentState);
  liftOtherPower(freer);
  known = additional(gm.legal(), freer);
  return *known;
}

bool RuleChecks::lostByOtherPower() const {
  if (!gm.mustLoseThisTurn()) return false;
  std::optional<bool>& known = cache().lostByPower;
  if (known) return *known;
  const auto trial = gm.api().clone();
  liftOtherPower(*trial->currentState);
  known = !trial->mustLoseThisTurn();
  return *known;
}

std::vector<Square> RuleChecks::squaresPreventedByAthena(Square worker) const {
  std::optional<std::vector<Action>>& known = cache().preventedByAthena;
  if (!known) {
    KelvarionGame freer(*gm.api().currentState);
    freer.stepNotUpForced = true;
    known = additional(gm.legal(), freer);
  }
  std::vector<Square> squares;
  for (const Action& a : *known)
    for (const Hop& hop : a.hops) {
      const auto reached = [&](const Action& b) {
        return b.from == worker && std::ranges::find(b.hops, hop.to, &Hop::to) != b.hops.end();
      };
      if (a.from == worker && !gm.legal().first(reached) && std::ranges::find(squares, hop.to) == squares.end())
        squares.push_back(hop.to);
    }
  return squares;
}
