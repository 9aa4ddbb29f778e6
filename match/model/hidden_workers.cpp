// Rules of moving and building for a square on which a worker stands that the mover can't see. The engine takes
// Hecate's workers for ordinary ones and offers nothing there.
#include "match/model/checks.h"
#include "match/model/match.h"

bool RuleChecks::CheckIfMovementValidOld(int playerid, int pawnid, Square start, Square delta,
                                         bool SkipPersephoneCheck) const {
  const auto p = std::size_t(playerid);
  const God god = gm.m_Players[p].GodName;
  const Square target = start + delta;
  if (!target.onBoard()) return false;
  const int from = gm.Buildings[start], to = gm.Buildings[target], up = to - from;

  const bool longStep = god == God::Bellerophon && !gm.HeroBellerophonSteppedUp2Levels[p] && up == 2;
  if (god == God::Hermes && gm.GodHermesUsingPower ? up != 0 : up > 1 && !longStep) return false;
  if (to > 3 || !GodHypnusCanIMove(playerid, pawnid)) return false;

  // Pan jumps down past everything, unless a god binds all workers.
  const bool bound = gm.isPlayingGod(God::Adonis) || gm.isPlayingGod(God::Aphrodite) || gm.isPlayingGod(God::Hypnus);
  if (!(god == God::Pan && up <= -2 && !bound)) {
    if (delta == Square{gm.GodAeolusBlockedx, gm.GodAeolusBlockedz}) return false;
    if (god == God::Prometheus && gm.GodPrometheusBuildBeforeMove && up != 0) return false;
    if (up >= 1 && gm.GodAthenaSteppedUp[std::size_t(Match::other(playerid))]) return false;

    if (god != God::Adonis && !SkipPersephoneCheck && gm.AdonisPlayerId != -1 && gm.AdonisPawnId != -1 &&
        CheckIfICanReachGod(God::Adonis, playerid, pawnid, start)) {
      const bool chosen = playerid == gm.AdonisPlayerId && pawnid == gm.AdonisPawnId;
      if (!chosen || !CheckIfNeighbourGod(God::Adonis, target)) return false;
    }
    if (god == God::Artemis && target == Square{gm.GodArtemisInitialx, gm.GodArtemisInitialz}) return false;
    if (god != God::Clio && gm.tokens().CheckForInspirationToken(target)) return false;
    if (gm.tokens().CheckForTalusToken(target)) return false;
    if (god != God::Hades && gm.isPlayingGod(God::Hades) && up < 0) return false;

    if (god == God::Artemis) {
      if (gm.GodArtemisNumberofMovement >= 2) return false;
    } else if (god != God::Aphrodite && CheckIfNeighbourGod(God::Aphrodite, start) &&
               !CheckIfNeighbourGod(God::Aphrodite, target)) {
      return false;
    }
  }

  const bool free = SkipPersephoneCheck || god == God::Persephone || !gm.isPlayingGod(God::Persephone);
  if (free || up == 1 || !CheckIfCanStepUp(playerid, pawnid, start)) return true;
  return god == God::Artemis && gm.GodArtemisNumberofMovement == 0 && gm.isPlayingGod(God::Aphrodite) &&
         CheckIfNeighbourGod(God::Aphrodite, start) && CheckIfICanReachGod(God::Aphrodite, playerid, pawnid, target);
}

bool RuleChecks::CheckIfBuildValidOld(int playerid, Square start, Square delta) const {
  const God god = gm.m_Players[std::size_t(playerid)].GodName;
  const Square target = start + delta;
  if (!target.onBoard()) return false;
  const int height = gm.Buildings[target];
  if (height > 3 || gm.tokens().ExistBuilding(target)) return false;
  if (god == God::Hestia && gm.GodHestiaNumberofBuild == 1 && target.onEdge()) return false;
  if (god == God::Hephaestus && gm.GodHephaestusNumberofBuild == 1 &&
      (height > 2 || target != Square{gm.GodHephaestusBuiltx, gm.GodHephaestusBuiltz}))
    return false;
  if (god == God::Demeter && target == Square{gm.GodDemeterBuiltx, gm.GodDemeterBuiltz}) return false;
  if (god != God::Clio && gm.tokens().CheckForInspirationToken(target)) return false;
  if (gm.tokens().CheckForTalusToken(target)) return false;
  return god == God::Limus || !gm.isPlayingGod(God::Limus) || height > 2 || !CheckIfNeighbourGod(God::Limus, target);
}
