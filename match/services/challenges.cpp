#include "match/services/challenges.h"

#include <algorithm>
#include <vector>

#include "match/catalogue/achievements.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/reports.h"
#include "runtime/app.h"

namespace {

// Where a player's workers stand. Who couldn't go on has lost them to the other one's victory: they stood where his
// last turn began.
std::vector<Square> workersOf(const GameManager& gm, int playerid) {
  const auto p = std::size_t(playerid);
  std::vector<Square> squares;
  if (gm.ended == Ending::NoMove && playerid != gm.winner()) {
    for (const TurnStart::Worker& w : gm.m_Game.m_Players[p].m_Pawns) squares.push_back(w.at);
    return squares;
  }
  for (const auto& w : gm.m_Players[p].m_Pawns)
    if (w && w->square().onBoard()) squares.push_back(w->square());
  return squares;
}

// Who has the god, and whom he plays against.
struct Table {
  const GameManager& gm;
  const Challenges& board;
  int player, opponent;
  std::size_t p, o;
};

// From the level where the turn's first step began to the one it has reached.
template <int from>
bool climbedToTheTop(const Table& t) {
  return t.gm.AchievementInitialLevel == from && t.gm.AchievementFinalLevel == 3;
}

bool bothAtTheTop(const Table& t) {
  const std::vector<Square> workers = workersOf(t.gm, t.player);
  return workers.size() == 2 && std::ranges::all_of(workers, [&](Square s) { return t.gm.Buildings[s] == 3; });
}

bool talusAtTheTop(const Table& t) {
  const Square talus = t.gm.tokens().GetTalusToken(t.player);
  return talus.onBoard() && t.gm.Buildings[talus] == 3;
}

bool noCoinLeft(const Table& t) {
  return std::ranges::all_of(t.gm.InspirationTokenPosition, [](const auto& coins) { return coins.empty(); });
}

enum class When { kAlways, kWon };
struct Challenge {
  God god;
  When when;
  bool (*met)(const Table&);
};
constexpr When kAlways = When::kAlways, kWon = When::kWon;

// Some watch what was done ("didn't"): the flag says that the feat is spoilt.
constexpr Challenge kChallenges[] = {
    {God::Aeolus, kWon, [](const Table& t) { return t.gm.AeolusWindPlaced[t.p] <= 1; }},
    {God::Ares, kAlways, [](const Table& t) { return t.board.StraighLineOfFiveBlocks(); }},
    {God::Artemis, kAlways, climbedToTheTop<1>},
    {God::Asteria, kAlways,
     [](const Table& t) { return std::ranges::all_of(t.gm.AsteriaDomeBuild[t.p], [](bool built) { return built; }); }},
    {God::Atalanta, kAlways, climbedToTheTop<0>},
    {God::Atlas, kWon, [](const Table& t) { return !t.gm.AtlasDidntBuildDome[t.p]; }},
    {God::Bellerophon, kAlways, climbedToTheTop<1>},
    {God::CastorPollux, kWon, [](const Table& t) { return !t.gm.CastorPolluxDidntUseBoth[t.p]; }},
    {God::Clio, kWon, noCoinLeft},
    {God::Demeter, kWon, [](const Table& t) { return t.board.AtLeastOneBlockPerCell(); }},
    {God::EuropaTalus, kWon, talusAtTheTop},
    {God::Gaea, kWon, [](const Table& t) { return t.gm.m_Players[t.p].m_Pawns.size() <= 3; }},
    {God::Hephaestus, kWon, [](const Table& t) { return !t.gm.HephaestusDidntBuildTwice[t.p]; }},
    {God::Hera, kAlways, [](const Table& t) { return t.board.CenterAllDomed(); }},
    {God::Heracles, kWon, [](const Table& t) { return t.board.AnyPawnSurroundedByDomes(t.player); }},
    {God::Hermes, kWon, [](const Table& t) { return t.board.AnyPawnInInitialPosition(t.player); }},
    {God::Hestia, kWon, [](const Table& t) { return !t.gm.HestiaMovedInTheCenter[t.p]; }},
    {God::Hypnus, kAlways, [](const Table& t) { return t.board.Pawns2LevelsDifference(t.opponent); }},
    {God::Iris, kWon, [](const Table& t) { return t.gm.IrisJumped[t.p]; }},
    {God::Limus, kWon, [](const Table& t) { return !t.gm.DidIBuildLevel3OrDome[t.o]; }},
    {God::Medusa, kWon, [](const Table& t) { return workersOf(t.gm, t.opponent).empty(); }},
    {God::Morpheus, kWon, [](const Table& t) { return t.gm.GodMorpheusNumberofNectarTokens[t.p] > 5; }},
    {God::Pan, kAlways, [](const Table& t) { return t.board.PanHas3WinningMoves(t.player); }},
    {God::Pegasus, kAlways, bothAtTheTop},
    {God::Persephone, kWon, [](const Table& t) { return t.board.PawnAtGroundLevel(t.opponent); }},
    {God::Polyphemus, kAlways, [](const Table& t) { return t.board.StraightLineOfThreeDomes(t.player); }},
    {God::Poseidon, kAlways, [](const Table& t) { return t.gm.PoseidonNumberOfDomes > 2; }},
    {God::Selene, kWon, [](const Table& t) { return !t.gm.SeleneBuildWithMaleWorker[t.p]; }},
    {God::Terpsichore, kAlways, [](const Table& t) { return t.gm.TerpsichoreNumberOfDomes > 1; }},
    {God::Triton, kAlways, climbedToTheTop<0>},
    {God::Urania, kWon, [](const Table& t) { return t.gm.UraniaUsedPower; }},
    {God::Zeus, kAlways, [](const Table& t) { return t.gm.AchievementZeusBuiltUnderItselfLevel3[t.p] == 3; }},
};

}  // namespace

void Challenges::step() {
  // A gift is no feat.
  const bool gaveUp = gm.ended == Ending::GaveUp || gm.ended == Ending::TimeUp;
  const bool won = gm.GameEnd && gm.winner() != -1 && !gaveUp;
  const int player = won ? gm.winner() : gm.activeplayer;  // who has resigned is still active
  if (player == -1) return;
  const auto row = std::ranges::find(kChallenges, gm.m_Players[std::size_t(player)].GodName, &Challenge::god);
  if (row == std::end(kChallenges) || (row->when == kWon && !won)) return;
  const int opponent = Match::other(player);
  if (row->met({gm, *this, player, opponent, std::size_t(player), std::size_t(opponent)})) unlock(row->god, player);
}

bool Challenges::CanISubmitAnAchievement(int playerid) const {
  if (playerid == -1 || !Reports::signedIn()) return false;
  if (gm.Odyssey && !gm.isRealComputer(playerid)) return true;
  return gm.Multiplayer && !setting::privateRoom() && playerid == gm.OriginalLocalPlayerId;
}

void Challenges::unlock(God god, int playerid) {
  if (!CanISubmitAnAchievement(playerid)) return;
  auto reported = reported_[std::size_t(playerid)][std::size_t(god)];
  if (reported) return;
  reported = true;
  gm.app().note(namesOf(god).card + " Challenge!");
  gm.reports().achieved(silverTrophy(god));
}

void Challenges::ResetAchievementsVariables(bool restartgame) {
  const int player = gm.activeplayer;
  for (ChallengeTrackers* trackers : std::initializer_list<ChallengeTrackers*>{&gm, &gm.StartTurn}) {
    if (restartgame) *trackers = {};
    trackers->AchievementInitialLevel = trackers->AchievementFinalLevel = -1;
    if (player == -1) continue;
    const auto p = std::size_t(player), o = std::size_t(Match::other(player));
    switch (gm.active().GodName) {
      case God::Apollo:
        trackers->ApolloSwappedPawn[p] = -1;
        break;
      case God::Charon:
        trackers->CharonFerriedPawn[p] = -1;
        break;
      case God::Dionysus:
        trackers->DionysusControlledPawn[p] = -1;
        break;
      case God::Medea:
        trackers->MedeaRemovedBlockPawn[o] = -1;
        break;
      case God::Iris:
        trackers->IrisJumped[p] = false;
        break;
      default:
        break;
    }
  }
}

// --- Tests on the board

bool Challenges::StraighLineOfFiveBlocks() const {
  const auto equal = [&](Square first, Square step) {
    const int height = gm.Buildings[first];
    for (int i = 1; i < 5; ++i)
      if (gm.Buildings[first + Square{step.x * i, step.z * i}] != height) return false;
    return height > 0;
  };
  for (int i = -2; i <= 2; ++i)
    if (equal({i, -2}, {0, 1}) || equal({-2, i}, {1, 0})) return true;
  return equal({-2, -2}, {1, 1}) || equal({-2, 2}, {1, -1});
}

bool Challenges::StraightLineOfThreeDomes(int playerid) const {
  const std::vector<Square>& domes = gm.PolyphemusDomesPositions[std::size_t(playerid)];
  const auto domed = [&](Square s) { return std::ranges::find(domes, s) != domes.end(); };
  return std::ranges::any_of(domes, [&](Square s) {
    return std::ranges::any_of(kAround, [&](Square step) { return domed(s + step) && domed(s - step); });
  });
}

bool Challenges::AtLeastOneBlockPerCell() const {
  bool all = true;
  eachSquare([&](Square s) { all = all && gm.Buildings[s] != 0; });
  return all;
}

bool Challenges::CenterAllDomed() const {
  bool all = true;
  eachSquare([&](Square s) { all = all && (s.onEdge() || gm.Buildings[s] >= 4); });
  return all;
}

bool Challenges::AnyPawnSurroundedByDomes(int playerid) const {
  return std::ranges::any_of(workersOf(gm, playerid), [&](Square worker) {
    return std::ranges::all_of(kAround, [&](Square step) {
      const Square s = worker + step;
      return !s.onBoard() || gm.Buildings[s] >= 4;
    });
  });
}

bool Challenges::AnyPawnInInitialPosition(int playerid) const {
  const auto& moved = gm.HermesMovedFromInitialPosition[std::size_t(playerid)];
  const std::size_t workers = gm.m_Players[std::size_t(playerid)].m_Pawns.size();
  for (std::size_t i = 0; i < std::min(workers, moved.size()); ++i)
    if (!moved[i]) return true;
  return false;
}

bool Challenges::Pawns2LevelsDifference(int playerid) const {
  const std::vector<Square> workers = workersOf(gm, playerid);
  return std::ranges::any_of(workers, [&](Square upper) {
    return std::ranges::any_of(workers, [&](Square lower) { return gm.Buildings[upper] - gm.Buildings[lower] == 2; });
  });
}

// He wins by stepping up to the top, and by jumping down to the ground. A square counts for each worker beside it.
bool Challenges::PanHas3WinningMoves(int playerid) const {
  std::ptrdiff_t moves = 0;
  for (const Square worker : workersOf(gm, playerid)) {
    if (gm.Buildings[worker] != 2) continue;
    moves += std::ranges::count_if(kAround, [&](Square step) {
      const Square s = worker + step;
      return s.onBoard() && (gm.Buildings[s] == 0 || gm.Buildings[s] == 3) && !gm.workerAt(s);
    });
  }
  return moves >= 3;
}

bool Challenges::PawnAtGroundLevel(int playerid) const {
  return std::ranges::any_of(workersOf(gm, playerid), [&](Square s) { return gm.Buildings[s] == 0; });
}
