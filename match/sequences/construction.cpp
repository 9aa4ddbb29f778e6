#include "match/sequences/construction.h"

#include <algorithm>

#include "match/sequences/pieces.h"
#include "match/services/challenges.h"

namespace {

std::size_t seat(const Construction& c) { return std::size_t(c.playerid); }
runtime::Object& piece(const Construction& c) { return *c.gm.NewBase; }
runtime::Object& builder(const Construction& c) { return c.builder->object(); }

bool saidDome(const GameManager& gm, Square s) {
  const Action told = parseAction(gm.lastAction());
  return told.is(ActionKind::Dome) && told.to == s;
}

// --- How it looks

template <Sequence (*kShow)(runtime::Ref<runtime::Object>, runtime::Vec3, float)>
Sequence drop(const Construction& c) {
  return kShow(piece(c), c.top, c.rotation);
}
constexpr float kThrow = 0.6f;  // seconds
Sequence throwIt(const Construction& c) {
  Show::SpawnHeraclesThrowAbility(builder(c), c.top, kThrow);
  return ShowPiece::SpawnHeraclesLandAbility(piece(c), c.top, kThrow, 0);
}
Sequence hurl(const Construction& c) {
  Show::SpawnHeraclesThrowAbility(builder(c), c.top, kThrow);
  return ShowPiece::SpawnPolyphemusLandAbility(piece(c), c.top, kThrow, c.rotation);
}
Sequence riseBelow(const Construction& c) {
  const runtime::Vec3 builderEnd{c.top.x, c.gm.CalculateHeight(c.floor + 1), c.top.z};
  return ShowPiece::SpawnZeusAbility(builder(c), piece(c), builderEnd, c.top, c.rotation);
}
Sequence carry(const Construction& c) {
  return ShowPiece::SpawnAchillesAbility(builder(c), c.top, piece(c), c.rotation);
}

// The first row that fits.
struct Manner {
  God god = God::Mortal;
  bool (*fits)(const Construction&) = nullptr;
  const char* sound = nullptr;
  bool alone = false;  // it is heard instead of a block
  Sequence (*animation)(const Construction&) = drop<ShowPiece::SpawnBuilding>;
};
constexpr Manner kManners[] = {
    {God::Achilles, [](const Construction& c) { return c.gm.HeroAchillesBuildBeforeMoveNow[seat(c)]; },
     "event:/SFX/Creation/Achilles", false, carry},
    {God::Asteria, [](const Construction& c) { return c.gm.AsteriaBuildDome; }, "event:/SFX/Creation/Asteria", true,
     drop<ShowPiece::SpawnAsteriaAbility>},
    {God::Atlas, [](const Construction& c) { return c.dome && !c.completesTower(); }, "event:/SFX/Creation/Atlas", true,
     drop<ShowPiece::SpawnAtlasAbility>},
    {God::Demeter, [](const Construction& c) { return c.gm.GodDemeterNumberofBuild > 0; },
     "event:/SFX/Creation/Demeter", true, drop<ShowPiece::SpawnDemeterAbility>},
    {God::Graeae, [](const Construction&) { return true; }, "event:/SFX/Creation/Graeae", true},
    {God::Hephaestus, [](const Construction& c) { return c.gm.GodHephaestusNumberofBuild > 0; }, nullptr, false,
     drop<ShowPiece::SpawnHephaestusAbility>},
    {God::Heracles, [](const Construction& c) { return c.gm.HeroHeraclesBuildDomeNow[seat(c)]; },
     "event:/SFX/Creation/Heracles", false, throwIt},
    {God::Hestia, [](const Construction& c) { return c.gm.GodHestiaNumberofBuild > 0; }, "event:/SFX/Creation/Hestia",
     true, drop<ShowPiece::SpawnHestiaAbility>},
    {God::Morpheus, [](const Construction&) { return true; }, "event:/SFX/Creation/Morpheus", true,
     drop<ShowPiece::SpawnMorpheusAbility>},
    {God::Polyphemus,
     [](const Construction& c) {
       return c.gm.HeroPolyphemusBuildDome[seat(c)] && !c.gm.HeroPolyphemusBuildDomeOver[seat(c)];
     },
     "event:/SFX/Creation/Polyphemus", true, hurl},
    {God::Poseidon, [](const Construction& c) { return c.gm.GodPoseidonNumberofBuild > 0; },
     "event:/SFX/Water/Poseidon", true, drop<ShowPiece::SpawnPoseidonAbility>},
    {God::Prometheus, [](const Construction& c) { return c.gm.GodPrometheusBuildBeforeMove; },
     "event:/SFX/Creation/Prometius", false, drop<ShowPiece::SpawnPrometheusAbility>},
    {God::Selene, [](const Construction& c) { return c.gm.GodSeleneBuildDome; }, "event:/SFX/Creation/Selene", true,
     drop<ShowPiece::SpawnSeleneAbility>},
    {God::Terpsichore, [](const Construction& c) { return c.gm.m_Players[seat(c)].m_Pawns.size() == 2; }, nullptr,
     false, drop<ShowPiece::SpawnTerpsichoreBuilding>},
    {God::Zeus, [](const Construction& c) { return c.underBuilder(); }, "event:/SFX/Creation/Zeus", true, riseBelow}};
constexpr Manner kPlain;

const Manner& mannerOf(const Construction& c) {
  for (const Manner& row : kManners)
    if (row.god == c.god && row.fits(c)) return row;
  return kPlain;
}

// --- What the match remembers

void noteCastorPollux(const Construction& c) {
  if (!c.gm.GodCastorPolluxBothBuild) return;
  Show::SpawnCastorAndPolluxAbility(builder(c), true, c.pawnid);
  playEffect("event:/SFX/Musical/CastorPollux");
}

// His domes of one turn, in which only the first build may be something else.
void notePolyphemus(const Construction& c) {
  std::vector<Square>& domes = c.gm.PolyphemusDomesPositions[seat(c)];
  if (!c.gm.HeroPolyphemusBuildDome[seat(c)] || c.gm.HeroPolyphemusBuildDomeOver[seat(c)]) domes.clear();
  if (c.dome) domes.push_back(c.at);
}

struct Note {
  God god;
  void (*write)(const Construction&);
};
constexpr Note kNotes[] = {
    {God::Asteria,
     [](const Construction& c) {
       if (c.dome) c.gm.AsteriaDomeBuild[seat(c)][std::size_t(c.floor)] = true;
     }},
    {God::Atlas,
     [](const Construction& c) {
       if (!c.dome) c.gm.AtlasDidntBuildDome[seat(c)] = true;
     }},
    {God::CastorPollux, noteCastorPollux},
    {God::Dionysus,
     [](const Construction& c) {
       if (c.completesTower()) c.gm.start(ShowPiece::SpawnDionysusAbility(c.top));
     }},
    {God::Polyphemus, notePolyphemus},
    {God::Poseidon, [](const Construction& c) { c.gm.PoseidonNumberOfDomes += c.completesTower(); }},
    {God::Selene,
     [](const Construction& c) {
       if (c.pawnid != c.gm.GodSeleneFemaleWorker[seat(c)]) c.gm.SeleneBuildWithMaleWorker[seat(c)] = true;
     }},
    {God::Terpsichore, [](const Construction& c) { c.gm.TerpsichoreNumberOfDomes += c.completesTower(); }},
    {God::Zeus, [](const Construction& c) {
       if (c.underBuilder() && c.floor == 2) ++c.gm.AchievementZeusBuiltUnderItselfLevel3[seat(c)];
     }}};

// --- Challenges

// An opponent on the second level could have climbed this tower, and no other.
bool blocksVictory(const Construction& c) {
  const auto climbsElsewhere = [&](Square from) {
    return std::ranges::any_of(kAround, [&](Square by) {
      const Square s = from + by;
      return s != c.at && s.onBoard() && c.gm.Buildings[s] == 3;
    });
  };
  return c.completesTower() && std::ranges::any_of(kAround, [&](Square by) {
           const Square s = c.at + by;
           return s.onBoard() && c.gm.WhoIsThisPawnOwner(s) == Match::other(c.playerid) && c.gm.Buildings[s] == 2 &&
                  !climbsElsewhere(s);
         });
}

struct Feat {
  God god;
  bool (*met)(const Construction&);
};
constexpr Feat kFeats[] = {
    {God::Achilles,
     [](const Construction& c) { return c.gm.HeroAchillesBuildBeforeMove[seat(c)] && blocksVictory(c); }},
    {God::Graeae,
     [](const Construction& c) { return c.completesTower() && !c.gm.GraeaePawnMoved[seat(c)][std::size_t(c.pawnid)]; }},
    {God::Jason,
     [](const Construction& c) { return c.gm.HeroJasonThirdPawnTakenThisTurn[seat(c)] && blocksVictory(c); }}};

}  // namespace

Construction::Construction(GameManager& match, int player, int pawn, Square offset)
    : gm(match),
      playerid(player),
      pawnid(pawn),
      builder(match.worker(player, pawn)),
      god(match.m_Players[std::size_t(player)].GodName),
      start(builder->square()),
      at(wrapped(start + offset)),
      floor(match.Buildings[at]),
      dome(floor == 3 || saidDome(match, at)),
      top(match.pointOn(at)) {}

void Construction::lay() {
  constexpr float kOutOfSight = 50;
  const int kind = dome ? kDome : floor;
  runtime::Object& made = gm.app().createFrom(gm.*kPieces[kind].source, gm.app().find("Board"));
  made.setName(pieceName(kPieces[kind].name, at));
  made.setLocalPosition({top.x, top.y - kOutOfSight, top.z});
  gm.NewBase = made;
  if (floor == 0) gm.Rotations[at] = 90 * gm.app().chance(4);
  rotation = float(gm.Rotations[at]);
}

void Construction::settle() {
  ++gm.Buildings[at];
  raiseFlame(gm, at);
}

void rememberBuild(const Construction& c) {
  for (const Note& note : kNotes)
    if (note.god == c.god) note.write(c);
  for (const Feat& feat : kFeats)
    if (feat.god == c.god && feat.met(c)) c.gm.challenges().unlock(feat.god, c.playerid);
  if (c.dome || c.floor == 2) c.gm.DidIBuildLevel3OrDome[seat(c)] = true;
}

void playBuildSound(const Construction& c) {
  const Manner& manner = mannerOf(c);
  if (!manner.alone && builder(c).active()) playOnLanding("event:/SFX/Generic/Build");  // who is hidden makes no noise
  if (manner.sound) playEffect(manner.sound);
}

Sequence showBuild(const Construction& c) { return mannerOf(c).animation(c); }
