#include "legacy/ai/board/rules.h"

#include <algorithm>

#include "match/model/actions.h"
#include "match/model/token_lists.h"

namespace legacy {

namespace {

// One step, and all that the rules ask about it.
struct Stepping {
  const KelvarionGame2& game;
  PawnName pawn;
  Square start, delta;
  StepRules rules;
  God god = game.side(pawn.player).GodName;
  Square target = TransformUraniaCoordinates(god, start, delta);

  int from() const { return game.m_Board[start]; }
  int to() const { return game.m_Board[target]; }
  int up() const { return to() - from(); }
  std::size_t seat() const { return std::size_t(pawn.player); }

  bool reaches(God, Square from) const;
  bool canStepUp() const;

  bool mayEnter() const;
  // Each of these forbids it.
  bool climbs() const;
  bool hypnotised() const;
  bool bound() const;
  bool stayedBelow() const;

  // Ways to treat the worker on the target
  bool ferries() const;
  bool corners() const;
};

// Charon sets the worker down behind him.
bool Stepping::ferries() const {
  const Square behind = start - delta;
  return god == God::Charon && !game.GodCharonJumped && behind.onBoard() && game.isFree(behind) &&
         game.m_Board[behind] < kFullTower && CheckIfSelectValid(game, start, delta, false, true);
}

bool Stepping::corners() const {
  return god == God::Odysseus && !game.HeroOdysseusCorneredEnemy[seat()] && CheckIfCornersAreFree(game) &&
         !game.isFree(target) && game.WhoIsThere(start) != game.WhoIsThere(target);
}

// Onto a square with a worker, or a free one.
bool Stepping::mayEnter() const {
  if (game.isFree(target)) return true;
  // Hidden workers keep nobody away: who steps there finds out.
  if (god != God::Hecate && game.WhoIsThere(target) == God::Hecate) return true;
  switch (god) {
    case God::Apollo:
      return CheckIfSelectValid(game, start, delta, true, true);
    case God::Minotaur:
      return CheckIfCanBePushedBack(game, target);
    case God::Charon:
      return ferries();
    case God::Odysseus:
      return rules.OdysseusCanSelectPawns && corners();
    default:
      return false;
  }
}

// Higher than it can, or, for Hermes on his way, off his level.
bool Stepping::climbs() const {
  if (rules.SkipCharybdisCheck) return false;
  const bool walksFar = god == God::Hermes && game.GodHermesUsingPower;
  if (walksFar) return up() != 0;
  if (up() < 2) return false;
  return !(god == God::Bellerophon && up() == 2 && !game.HeroBellerophonSteppedUp2Levels[seat()]) && !corners() &&
         !ferries();
}

// By Hypnus: who stands higher than all his fellows.
bool Stepping::hypnotised() const {
  if (god == God::Hypnus || !game.isPlayingGod(God::Hypnus)) return false;
  int top = -1;
  const auto& workers = game.side(pawn.player).m_Pawns;
  for (int w = 0; w < int(workers.size()); ++w) {
    const Square at = workers[std::size_t(w)].at;
    if (w != pawn.pawn && at.onBoard()) top = std::max(top, game.m_Board[at]);
  }
  return top != -1 && from() > top;
}

bool Stepping::reaches(God other, Square square) const {
  return game.isPlayingGod(other) && std::ranges::any_of(kAround, [&](Square d) {
           return CheckIfNeighbourGod(game, other, square + d) &&
                  CheckIfMovementValid(game, pawn, square, d,
                                       {.SkipPersephoneCheck = true, .OdysseusCanSelectPawns = true});
         });
}

bool Stepping::canStepUp() const {
  return std::ranges::any_of(kAround, [&](Square d) {
    const Square higher = TransformUraniaCoordinates(god, start, d);
    return higher.onBoard() && game.m_Board[higher] == from() + 1 &&
           CheckIfMovementValid(game, pawn, start, d, {.SkipPersephoneCheck = true, .OdysseusCanSelectPawns = true});
  });
}

// By what lies on the board and by the powers of others.
bool Stepping::bound() const {
  const auto near = [&](God other, Square s) { return CheckIfNeighbourGod(game, other, s); };
  const Square wind{game.GodAeolusBlockedx, game.GodAeolusBlockedz};
  if (game.isPlayingGod(God::Aeolus) && target - start == wind &&
      !(god == God::Apollo && CheckIfSelectValid(game, start, delta, true, true)))
    return true;
  if (god == God::Prometheus && game.GodPrometheusBuildBeforeMove && up() != 0) return true;
  if (up() >= 1 && game.GodAthenaSteppedUp[1 - seat()]) return true;

  const PawnName chosen{game.AdonisPlayerId, game.AdonisPawnId};
  if (god != God::Adonis && !rules.SkipPersephoneCheck && chosen.set() && reaches(God::Adonis, start) &&
      !(pawn == chosen && near(God::Adonis, target)))
    return true;

  const Square first{game.GodArtemisInitialx, game.GodArtemisInitialz};
  if (god == God::Artemis && target == first) return true;
  if ((god != God::Clio && token::inspiration(game, target)) || token::talus(game, target)) return true;
  if (god != God::Hades && game.isPlayingGod(God::Hades) && up() < 0) return true;

  if (god == God::Aphrodite) return false;
  if (god != God::Artemis) return near(God::Aphrodite, start) && !near(God::Aphrodite, target);
  // She may leave with the first of her two steps and come back with the second.
  const int steps = game.GodArtemisNumberofMovement;
  return steps >= 2 || (steps == 1 && near(God::Aphrodite, first) && !near(God::Aphrodite, target));
}

// Persephone's opponents climb when they can.
bool Stepping::stayedBelow() const {
  if (rules.SkipPersephoneCheck || god == God::Persephone || !game.isPlayingGod(God::Persephone)) return false;
  if (up() == 1 || !canStepUp()) return false;
  const bool mustReturn = god == God::Artemis && game.GodArtemisNumberofMovement == 0 &&
                          CheckIfNeighbourGod(game, God::Aphrodite, start) && reaches(God::Aphrodite, target);
  return !mustReturn;
}

}  // namespace

bool CheckIfMovementValid(const KelvarionGame2& game, PawnName pawn, Square start, Square delta, StepRules rules) {
  const Stepping step{game, pawn, start, delta, rules};
  if (!start.onBoard() || !step.target.onBoard()) return false;
  if (rules.TartarusKnowsWhereAbyssIs && step.target == game.GodTartatusLose) return false;
  if (!step.mayEnter() || step.climbs() || step.to() > 3 || step.hypnotised()) return false;

  // Pan jumps down past everything, unless a god binds all workers.
  const bool allBound =
      game.isPlayingGod(God::Adonis) || game.isPlayingGod(God::Aphrodite) || game.isPlayingGod(God::Hypnus);
  const bool jumps = step.god == God::Pan && step.up() <= -2 && !allBound;
  return (jumps || !step.bound()) && !step.stayedBelow();
}

bool CheckIfBuildValid(const KelvarionGame2& game, int playerid, Square start, Square delta) {
  const God god = game.side(playerid).GodName;
  const Square target = TransformUraniaCoordinates(god, start, delta);
  if (!target.onBoard()) return false;
  const int height = game.m_Board[target];
  if (height > 3) return false;
  if (const auto there = game.WhoIsThere(target)) {
    const bool hidden = god != God::Hecate && there == God::Hecate;
    const bool underHimself = god == God::Zeus && delta == Square{0, 0} && height <= 2;
    if (!hidden && !underHimself) return false;
  }
  if (god == God::Hestia && game.GodHestiaNumberofBuild == 1 && target.onEdge()) return false;
  if (god == God::Hephaestus && game.GodHephaestusNumberofBuild == 1 &&
      (height > 2 || target != Square{game.GodHephaestusBuiltx, game.GodHephaestusBuiltz}))
    return false;
  if (god == God::Demeter && target == Square{game.GodDemeterBuiltx, game.GodDemeterBuiltz}) return false;
  if ((god != God::Clio && token::inspiration(game, target)) || token::talus(game, target)) return false;
  return god == God::Limus || height > 2 || !CheckIfNeighbourGod(game, God::Limus, target);
}

// --- Workers of the opponent

bool CheckIfSelectValid(const KelvarionGame2& game, Square start, Square delta, bool checkfloor, bool checkdelta) {
  const Square target = start + delta;
  const int owner = game.WhoIsThisPawnOwner(target);
  if (owner == -1 || owner == game.WhoIsThisPawnOwner(start) || (checkdelta && !target.touches(start))) return false;
  if (checkfloor && game.m_Board[target] - game.m_Board[start] > 1) return false;
  return game.WhoIsThere(target) != God::Clio || !token::inspiration(game, target);
}

bool CheckIfEliminateValid(const KelvarionGame2& game, int playerid, Square start, Square delta) {
  if (!CheckIfSelectValid(game, start, delta, false, false) || token::inspiration(game, start + delta)) return false;
  const int up = game.m_Board[start + delta] - game.m_Board[start];
  const God god = game.side(playerid).GodName;
  return (god == God::Medusa && up <= -1) || (god == God::Theseus && up == 2);
}

bool CheckIfSwapValid(const KelvarionGame2& game, int playerid, Square s) {
  const int owner = game.WhoIsThisPawnOwner(s);
  return owner != -1 && owner != playerid;
}

// --- Who stands near

namespace {
bool isNear(const Side& side, Square s) {
  return std::ranges::any_of(side.m_Pawns, [&](const Worker& w) { return w.at.touches(s); });
}
}  // namespace

bool CheckIfNeighbourGod(const KelvarionGame2& game, God god, Square s) {
  const int player = game.CheckIfGodisPlaying(god);
  return player != -1 && isNear(game.side(player), s) && !token::inspiration(game, s);
}

bool CheckIfNeighbourPlayerId(const KelvarionGame2& game, int playerid, Square s, bool myself) {
  for (int p = 0; p < int(game.m_Players.size()); ++p)
    if ((p == playerid) == myself && isNear(game.side(p), s)) return true;
  return false;
}

bool CheckIfSomeoneisNeighbouringme(const KelvarionGame2& game, int playerid) {
  return std::ranges::any_of(game.side(playerid).m_Pawns,
                             [&](const Worker& w) { return CheckIfNeighbourPlayerId(game, playerid, w.at, false); });
}

// On the ground only. One sees it on the board, so her workers also come where no match is behind it.
bool CheckIfGaeaCanPlacePawn(const KelvarionGame2& game, Square s) { return game.isFree(s) && game.m_Board[s] == 0; }

// --- What the rules engine offers

namespace {
template <class Test>
bool offers(const KelvarionGame2& game, Test test) {
  return game.offered && game.offered->first(test) != nullptr;
}
bool offers(const KelvarionGame2& game, ActionKind kind, Square to) {
  return offers(game, [&](const Action& a) { return a.is(kind) && a.to == to; });
}
}  // namespace

bool CheckIfCanBePushedBack(const KelvarionGame2& game, Square worker) {
  return offers(game, [&](const Action& a) { return a.is(ActionKind::Push) && a.otherFrom == worker; });
}

Square luredTo(const KelvarionGame2& game, Square worker) {
  const Action* lure =
      game.offered ? game.offered->first([&](const Action& a) { return a.is(ActionKind::Force) && a.from == worker; })
                   : nullptr;
  return lure ? lure->to : kNoSquare;
}

bool CheckIfCornersAreFree(const KelvarionGame2& game) {
  return offers(game, [](const Action& a) { return a.is(ActionKind::Force) && a.to.onCorner(); });
}

bool CheckIfCanPlacePawn(const KelvarionGame2& game, Square s) { return offers(game, ActionKind::Place, s); }
bool CheckIfRemoveBlockValid(const KelvarionGame2& game, Square s) { return offers(game, ActionKind::Remove, s); }

bool CheckIfICanPlaceTalusToken(const KelvarionGame2& game, Square s) {
  return offers(game, ActionKind::Talus, s) || offers(game, ActionKind::Exchange, s);
}

}  // namespace legacy
