#include "match/sequences/strides.h"

#include "match/catalogue/seat_color.h"
#include "match/services/challenges.h"
#include "presentation/board_effects.h"

namespace {

using runtime::Object;

Object& mover(const WorkerStep& s) { return s.worker->object(); }
Object& other(const WorkerStep& s) { return s.second->object(); }
std::size_t seat(const WorkerStep& s) { return std::size_t(s.playerid); }

// --- When a god steps in his own way

bool movesSecond(const WorkerStep& s) { return bool(s.second); }
bool crosses(const WorkerStep& s) { return s.crossesEdge(); }
bool isPair(const WorkerStep& s) { return s.hasTwoWorkers(); }
bool climbsTwo(const WorkerStep& s) { return s.climb() == 2; }
bool climbsMore(const WorkerStep& s) { return s.climb() > 1; }
bool isSecondStep(const WorkerStep& s) { return s.gm.GodArtemisNumberofMovement == 1; }
bool reachesEdge(const WorkerStep& s) { return s.target.onEdge(); }
bool usesHermes(const WorkerStep& s) { return s.gm.GodHermesUsingPower; }
bool isFast(const WorkerStep& s) {
  return s.gm.HeroAtalantaWantsToMoveFast[seat(s)] && !s.gm.HeroAtalantaMovedFast[seat(s)];
}
bool jumpsOver(const WorkerStep& s) { return s.gm.IrisJumped[seat(s)]; }
bool winsDownwards(const WorkerStep& s) { return s.climb() == -2 && s.gm.legal().winner != -1; }
bool nearsPartner(const WorkerStep& s) {
  const PawnManager* partner = s.gm.otherWorker(s.playerid, s.pawnid);
  return partner && std::abs(partner->x - s.end().x) <= 2 && std::abs(partner->z - s.end().z) <= 2;
}

// --- How it looks

Sequence hop(const WorkerStep& s) { return Show::MovePawn(mover(s), s.startPoint, s.targetPoint); }
Sequence push(const WorkerStep& s) {
  const runtime::Vec3 pushedTo = s.gm.pointOn(s.secondTo);
  return Show::MovePawnMinotaurAttack(mover(s), s.startPoint, s.targetPoint, other(s), s.targetPoint, pushedTo);
}
Sequence run(const WorkerStep& s) {
  const bool isBlue = s.gm.m_Players[seat(s)].PlayerColor == coat::kBlue;
  return Show::MovePawnAtalantaAbility(mover(s), s.startPoint, s.targetPoint, isBlue);
}
Sequence fly(const WorkerStep& s) {
  return Show::MovePawnHermesAbility(mover(s), s.playerid, s.startPoint, s.targetPoint);
}
Sequence dance(const WorkerStep& s) { return Show::MovePawnTerpsichore(mover(s), s.startPoint, s.targetPoint); }
Sequence ride(const WorkerStep& s) { return Show::MovePawnBellerophonAbility(mover(s), s.targetPoint); }
template <Sequence (*kShow)(runtime::Ref<Object>, runtime::Vec3, runtime::Vec3)>
Sequence travel(const WorkerStep& s) {
  return kShow(mover(s), s.startPoint, s.targetPoint);
}

// --- What is seen besides

Sequence swapPlaces(const WorkerStep& s) {
  s.gm.ApolloSwappedPawn[seat(s)] = s.second->pawnid;
  Show::SpawnApolloAbility(mover(s), other(s));
  return Show::MovePawn(other(s), s.targetPoint, s.startPoint);
}
Sequence drag(const WorkerStep& s) {
  return Show::MovePawnScyllaAbility(other(s), s.gm.pointOn(s.secondFrom), s.startPoint);
}
Sequence followProteus(const WorkerStep& s) {
  return Show::MovePawnProteus(other(s), s.gm.pointOn(s.secondFrom), s.startPoint);
}
Sequence showHearts(const WorkerStep& s) {
  Show::SpawnErosAbility(s.gm.worker(s.playerid, 0)->object(), s.gm.worker(s.playerid, 1)->object());
  return {};
}

struct Stride {
  God god = God::Mortal;
  bool (*fits)(const WorkerStep&) = nullptr;
  const char* sound = nullptr;
  bool alone = false;  // it is heard instead of a step
  Sequence (*animation)(const WorkerStep&) = hop;
  Sequence (*besides)(const WorkerStep&) = nullptr;
};
constexpr Stride kStrides[] = {
    {God::Apollo, movesSecond, "event:/SFX/Musical/Apolo", false, hop, swapPlaces},
    {God::Artemis, isSecondStep, "event:/SFX/Whoosh/Artemis", true, travel<Show::MovePawnArtemisAbility>},
    {God::Atalanta, isFast, "event:/SFX/Whoosh/Atalanta", true, run},
    {God::Bellerophon, climbsTwo, "event:/SFX/Musical/Bellerophone", true, ride},
    {God::Eros, nearsPartner, "event:/SFX/Hazardous/Eros", true, hop, showHearts},
    {God::Hermes, usesHermes, "event:/SFX/Whoosh/Hermes", false, fly},
    {God::Iris, jumpsOver, "event:/SFX/Whoosh/Iris", false, travel<Show::MovePawnIrisAbility>},
    {God::Minotaur, movesSecond, "event:/SFX/Attacking/Minotaur", false, push},
    {God::Pan, winsDownwards, "event:/SFX/Musical/Pan_Win", true},
    {God::Pegasus, climbsMore, "event:/SFX/Musical/Pegasus", true, travel<Show::MovePawnPegasusAbility>},
    {God::Proteus, movesSecond, "event:/SFX/Attacking/Proteus", false, hop, followProteus},
    {God::Scylla, movesSecond, "event:/SFX/Attacking/Scylla", false, hop, drag},
    {God::Terpsichore, isPair, nullptr, false, dance},
    {God::Triton, reachesEdge, "event:/SFX/Water/Triton", true, travel<Show::MovePawnTritonAbility>},
    {God::Urania, crosses, "event:/SFX/Whoosh/Urania", false, travel<Show::MovePawnUraniaAbility>},
};

constexpr Stride kPlain;  // of everybody else, and of whoever uses no power

const Stride& strideOf(const WorkerStep& s) {
  for (const Stride& row : kStrides)
    if (row.god == s.god && row.fits(s)) return row;
  return kPlain;
}

// --- What the match remembers

void noteGraeae(const WorkerStep& s) {
  s.gm.GraeaePawnMoved[seat(s)][std::size_t(s.pawnid)] = true;
  Show::SpawnGraeaeAbility(mover(s));
}

void noteIris(const WorkerStep& s) {
  const auto between = [](int by) { return std::abs(by) == 2 ? by / 2 : by; };
  const Square over = s.start + Square{between(s.offset.x), between(s.offset.z)};
  if (over != s.target && s.gm.WhoIsThisPawnOwner(over) != s.playerid) s.gm.IrisJumped[seat(s)] = true;
}

void noteCastorPollux(const WorkerStep& s) {
  if (s.gm.GodCastorPolluxBothMove) {
    Show::SpawnCastorAndPolluxAbility(mover(s), false, s.pawnid);
    playEffect("event:/SFX/Musical/CastorPollux");
  } else if (!s.gm.GodCastorPolluxBothBuild) {
    s.gm.CastorPolluxDidntUseBoth[seat(s)] = true;
  }
}

void noteUrania(const WorkerStep& s) {
  if (s.crossesEdge()) s.gm.UraniaUsedPower = true;
}

void noteHermes(const WorkerStep& s) { s.gm.HermesMovedFromInitialPosition[seat(s)][std::size_t(s.pawnid)] = true; }

struct Note {
  God god;
  void (*write)(const WorkerStep&);
};
constexpr Note kNotes[] = {{God::CastorPollux, noteCastorPollux},
                           {God::Graeae, noteGraeae},
                           {God::Hermes, noteHermes},
                           {God::Iris, noteIris},
                           {God::Urania, noteUrania}};

// --- Challenges

bool passesWhirlpool(const WorkerStep& s, std::size_t leg) {
  return s.gm.tokens().CheckForOtherWhirpoolToken(s.hops[leg - 1].to) == s.hops[leg].to;
}

bool comesOutOnTop(const WorkerStep& s) {
  for (std::size_t leg = 1; leg < s.hops.size(); ++leg)
    if (passesWhirlpool(s, leg) && s.gm.Buildings[s.hops[leg].to] == 3 &&
        s.gm.tokens().CheckForWhirpoolTokenOwner(s.hops[leg].to) == s.playerid)
      return true;
  return false;
}

bool slidesAcross(const WorkerStep& s) {
  for (std::size_t leg = 1; leg < s.hops.size(); ++leg) {
    const Square from = leg == 1 && !s.crossesEdge() ? s.start : s.hops[leg - 1].to, to = s.hops[leg].to;
    if (passesWhirlpool(s, leg)) continue;
    if ((std::abs(to.x) == 2 && from.x == -to.x) || (std::abs(to.z) == 2 && from.z == -to.z)) return true;
  }
  return false;
}

bool lowersSecond(const WorkerStep& s) {
  return s.second && s.gm.Buildings[s.secondFrom] == s.gm.Buildings[s.secondTo] + 2;
}

struct Feat {
  God god;
  bool (*met)(const WorkerStep&);
};
// The mover's own,
constexpr Feat kByMover[] = {
    {God::Bia, [](const WorkerStep& s) { return s.victim && s.gm.Buildings[s.victim->square()] == s.targetfloor + 2; }},
    {God::Charybdis, comesOutOnTop},
    {God::Minotaur, lowersSecond},
    {God::Prometheus, [](const WorkerStep& s) { return s.gm.PrometheusLevel2BuildBefore == s.target; }},
    {God::Proteus, [](const WorkerStep& s) { return s.second && s.second->HasNoMoves; }},
    {God::Scylla,
     [](const WorkerStep& s) { return s.second && s.gm.Buildings[s.secondFrom] + 2 == s.gm.Buildings[s.secondTo]; }}};
// and his opponent's.
constexpr Feat kByOpponent[] = {
    {God::Adonis, [](const WorkerStep& s) { return s.climb() == -2 && s.gm.AdonisPlayerId != -1; }},
    {God::Eris, [](const WorkerStep& s) { return s.gm.GodDionysusEndImpersonate && s.targetfloor == 3; }},
    {God::Harpies, slidesAcross}};

void checkChallenges(const WorkerStep& s) {
  const int opponent = Match::other(s.playerid);
  for (const Feat& feat : kByMover)
    if (feat.god == s.god && feat.met(s)) s.gm.challenges().unlock(feat.god, s.playerid);
  for (const Feat& feat : kByOpponent)
    if (feat.god == s.gm.m_Players[std::size_t(opponent)].GodName && feat.met(s))
      s.gm.challenges().unlock(feat.god, opponent);
}

std::vector<runtime::Vec3> slide(const WorkerStep& s, Square from, Square to) {
  std::vector<runtime::Vec3> points;
  const Square by = directionOf(to - from);
  for (Square at = from; at != to;) points.push_back(s.gm.pointOn(at = at + by));
  return points;
}

}  // namespace

void rememberStep(const WorkerStep& s) {
  if (s.gm.GodDionysusEndImpersonate) s.gm.DionysusControlledPawn[std::size_t(Match::other(s.playerid))] = s.pawnid;
  for (const Note& note : kNotes)
    if (note.god == s.god) note.write(s);
  checkChallenges(s);
}

std::vector<Shown> showStep(const WorkerStep& s) {
  const Stride& stride = strideOf(s);
  if (!stride.alone && mover(s).active()) playOnLanding("event:/SFX/Generic/Move");  // who is hidden makes no noise
  if (stride.sound) playEffect(stride.sound);
  std::vector<Shown> shown;
  shown.emplace_back(s.gm, stride.animation(s));
  if (stride.besides) shown.emplace_back(s.gm, stride.besides(s));
  return shown;
}

Shown showLeg(const WorkerStep& s, std::size_t leg) {
  const Square from = s.hops[leg - 1].to, to = s.hops[leg].to;
  if (passesWhirlpool(s, leg)) {
    playEffect("event:/SFX/Water/Charybdis");
    return {s.gm, Show::MovePawnCharybdisWhirlpool(mover(s), {}, mover(s).localPosition(), s.gm.pointOn(to), false)};
  }
  s.gm.effects().SetGlowingTabHarpies(s.gm.activeplayer, true);
  return {s.gm, Show::MovePawnHarpiesAbility(mover(s), s.gm.pointOn(from), slide(s, from, to), false)};
}
