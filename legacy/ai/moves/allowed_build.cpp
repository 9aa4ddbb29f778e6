#include <algorithm>
#include <functional>
#include <limits>
#include <optional>

#include "legacy/ai/board/rules.h"
#include "legacy/ai/moves/evaluate.h"
#include "legacy/ai/moves/generators.h"
#include "match/model/token_lists.h"

namespace legacy {

namespace {

// What a use of the power must gain to be worth looking at.
constexpr int kAdonisGain = 300'000;
constexpr int kMedeaGain = 200'000;

class Builds {
 public:
  Builds(const KelvarionGame2& board, int pawnid, bool all)
      : game(board), thorough(all), mover{game.activeplayer, pawnid}, god(game.active().GodName) {}

  std::vector<Build> list() {
    withoutTheMover();
    if (god == God::Graeae && thorough) {
      graeae();
      return std::move(builds_);
    }
    for (const Square block : kAround) {
      if (god == God::Zeus && block == Square{0, 1}) tryBlock({0, 0});  // under himself
      tryBlock(block);
    }
    return std::move(builds_);
  }

 private:
  void withoutTheMover();
  void graeae();
  void tryBlock(Square block) {
    if (canBuild(game, mover, block)) withBuild(block);
  }
  void withBuild(Square block);

  void adonis(Square block, const KelvarionGame2& built);
  std::optional<int> bestReply(const KelvarionGame2& built, PawnName) const;
  void medea(Square block, const KelvarionGame2& built);
  void nemesis(Square block);
  void talus(Square block);
  void charybdis(Square block, const KelvarionGame2& built);
  void polyphemus(Square block, const KelvarionGame2& built);
  void aeolus(Square block);
  void eliminate();

  // Further blocks, one after the other. As their order doesn't matter, none lies before the last one.
  using Chain = std::vector<Square>;
  using Found = std::function<void(const Chain&)>;
  void furtherBlocks(const KelvarionGame2& built, PawnName by, Square last, int most, Chain& chain, const Found&);
  void further(const KelvarionGame2& built, Square block, int most) {
    Chain chain;
    furtherBlocks(built, mover, block, most, chain, [&](const Chain& c) {
      if (god != God::Demeter || c[0] != block) add(block).further = c;
    });
  }

  static bool canBuild(const KelvarionGame2& board, PawnName pawn, Square delta) {
    return CheckIfBuildValid(board, pawn.player, board.worker(pawn).at, delta);
  }
  Square here() const { return game.worker(mover).at; }
  PawnName other() const { return {mover.player, mover.pawn == 0 ? 1 : 0}; }  // of two
  Build& add(Square block = kNoSquare) {
    builds_.emplace_back().block = block;
    return builds_.back();
  }

  const KelvarionGame2& game;
  const bool thorough;
  const PawnName mover;
  const God god;
  std::vector<Build> builds_;
};

// --- Builds that don't need the worker which has moved

void Builds::withoutTheMover() {
  if (god == God::Morpheus) add();  // he saves it for later
  if (god == God::Heracles) {
    auto domes = CheckifThereIsAnOpponentAtLevel2ThatCanWin(game, mover.player);
    std::erase_if(domes, [&](Square s) { return !s.touches(here()); });
    if (domes.size() >= 2) add().HeraclesDomes = std::move(domes);  // for one a block is enough
  }
  if (god == God::Selene && game.SeleneFemaleWorker() != -1)
    for (const Square dome : kAround)
      if (canBuild(game, {mover.player, game.SeleneFemaleWorker()}, dome)) add(dome).GodSeleneDome = true;
}

// Who hasn't moved builds.
void Builds::graeae() {
  for (int w = 0; w < int(game.active().m_Pawns.size()); ++w)
    for (const Square block : kAround)
      if (w != mover.pawn && canBuild(game, {mover.player, w}, block)) add(block).pawntobuild = w;
}

// --- The normal build, and what gods add to it

void Builds::withBuild(Square block) {
  const Square target = TransformUraniaCoordinates(god, here(), block);
  const KelvarionGame2 built = withBlock(game, target);
  const bool two = game.hasTwoWorkers();
  if (god == God::Terpsichore && thorough && two) {  // both of hers build
    Chain chain;
    return furtherBlocks(built, other(), kAround.front(), 1, chain, [&](const Chain& c) { add(block).byOther = c; });
  }
  add(block);
  switch (god) {
    case God::EuropaTalus:
      return talus(block);
    case God::Charybdis:
      return charybdis(block, built);
    case God::Polyphemus:
      return polyphemus(block, built);
    case God::Medusa:
    case God::Theseus:
      return eliminate();
    case God::Atlas:  // on level 2 a dome spoils more than it helps
      if (game.m_Board[target] <= 1) add(block).GodAtlasDome = true;
      return;
    case God::Hephaestus:
      if (canBuild(built, mover, block) && built.m_Board[target] <= 2) add(block).further = {block};
      return;
    case God::Ares:
      for (const Square d : kAround)
        if (two && CheckIfRemoveBlockValid(game, game.worker(other()).at + d))
          add(block).GodAresDestroy = game.worker(other()).at + d;
      return;
    case God::Medea:
      if (two) medea(block, built);
      return;
    default:
      break;
  }
  if (!thorough) return;
  switch (god) {
    case God::Adonis:
      return adonis(block, built);
    case God::Nemesis:
      return nemesis(block);
    case God::Aeolus:
      return aeolus(block);
    case God::Morpheus:  // one nectar is for the normal build
      return further(built, block, std::min(game.GodMorpheusNumberofNectarTokens[std::size_t(mover.player)] - 1, 2));
    case God::Demeter:
      return further(built, block, 1);
    case God::Hestia:
      for (const Square d : kAround)
        if (!(here() + d).onEdge() && canBuild(built, mover, d)) add(block).further = {d};
      return;
    case God::Poseidon: {
      if (!two || game.worker(other()).level != 0) return;
      Chain chain;
      return furtherBlocks(built, other(), kAround.front(), 3, chain, [&](const Chain& c) { add(block).byOther = c; });
    }
    default:
      return;
  }
}

void Builds::furtherBlocks(const KelvarionGame2& built, PawnName by, Square last, int most, Chain& chain,
                           const Found& found) {
  if (most <= 0) return;
  for (auto d = std::ranges::find(kAround, last); d != kAround.end(); ++d) {
    if (!canBuild(built, by, *d)) continue;
    chain.push_back(*d);
    found(chain);
    furtherBlocks(withBlock(built, built.worker(by).at + *d), by, *d, most - 1, chain, found);
    chain.pop_back();
  }
}

// The best that a worker of an opponent can do next, as a value for us.
std::optional<int> Builds::bestReply(const KelvarionGame2& built, PawnName pawn) const {
  const Worker before = built.worker(pawn);
  const God opponent = built.side(pawn.player).GodName;
  std::optional<int> best;
  for (const Square step : kAround) {
    if (!CheckIfMovementValid(built, pawn, before.at, step, {.OdysseusCanSelectPawns = true})) continue;
    KelvarionGame2 next = built;
    const Square to = TransformUraniaCoordinates(opponent, before.at, step);
    next.worker(pawn) = {to, built.m_Board[to]};
    static_cast<ActionResult&>(next) = {};
    const int level = next.worker(pawn).level;
    if (before.level == 2 && level == 3 && !next.HeraForbids(pawn.player, to)) next.SteppedUpOneLevel = pawn;
    if (opponent == God::Pan && level == before.level - 2) next.PanSteppingDown2 = pawn.pawn;
    const int value = evaluate(next, mover.player);
    best = std::min(best.value_or(std::numeric_limits<int>::max()), value);
  }
  return best;
}

// Whom he selects, must stay near him.
void Builds::adonis(Square block, const KelvarionGame2& built) {
  if (game.HeroAdonisUsedPower[std::size_t(mover.player)]) return;
  for (const PawnName pawn : game.opponentsOf(mover.player)) {
    KelvarionGame2 selected = built;
    selected.AdonisPlayerId = pawn.player, selected.AdonisPawnId = pawn.pawn;
    const auto with = bestReply(selected, pawn), without = bestReply(built, pawn);
    if (with && without && *with >= *without + kAdonisGain) add(block).AdonisSelectPawn = pawn;
  }
}

// All removals that are worth it, at once.
void Builds::medea(Square block, const KelvarionGame2& built) {
  std::vector<Square> removals;
  const int before = evaluate(built, mover.player);
  for (const Square d : kAround) {
    const Square s = game.worker(other()).at + d;
    if (!CheckIfRemoveBlockValid(game, s)) continue;
    KelvarionGame2 lower = built;
    --lower.m_Board[s];
    if (const PawnName pawn = lower.pawnAt(s); pawn.set()) --lower.worker(pawn).level;
    if (evaluate(lower, mover.player) >= before + kMedeaGain) removals.push_back(d);
  }
  if (!removals.empty()) add(block).MedeaRemoveBlocks = std::move(removals);
}

void Builds::nemesis(Square block) {
  if (!game.hasTwoWorkers() || CheckIfSomeoneisNeighbouringme(game, mover.player)) return;
  const auto opponents = game.opponentsOf(mover.player);
  for (const PawnName first : opponents)
    for (const PawnName second : opponents)
      if (first != second) add(block).NemesisSwap = {first, second};
}

// A token that can be placed is placed: the first place belongs to the normal build.
void Builds::talus(Square block) {
  for (const Square d : kAround) {
    if (!CheckIfICanPlaceTalusToken(game, here() + d)) continue;
    if (builds_.back().TalusToken.set()) add(block);
    builds_.back().TalusToken = d;
  }
}

// A whirlpool that she alone can use soon; if there is none, any.
void Builds::charybdis(Square block, const KelvarionGame2& built) {
  const std::size_t normal = builds_.size() - 1;
  Square any;
  eachSquare([&](Square s) {
    if (!CheckIfBuildValid(built, mover.player, s, {0, 0}) || token::whirlpool(game, s)) return;
    if (!any.set()) any = s;
    const bool mine = CheckIfNeighbourPlayerId(built, mover.player, s, true) &&
                      !CheckIfNeighbourPlayerId(built, mover.player, s, false) && s.touches(here()) &&
                      CheckIfMovementValid(built, mover, here(), s - here(),
                                           {.TartarusKnowsWhereAbyssIs = true, .OdysseusCanSelectPawns = true});
    if (!mine) return;
    if (!builds_[normal].Whirpools.set())
      builds_[normal].Whirpools = s;
    else if (thorough)
      add(block).Whirpools = s;
  });
  if (!builds_[normal].Whirpools.set()) builds_[normal].Whirpools = any;
}

void Builds::polyphemus(Square block, const KelvarionGame2& built) {
  constexpr std::size_t kDomes = 2;
  auto domes = CheckifThereIsAnOpponentAtLevel2ThatCanWin(built, mover.player);
  if (domes.empty()) return;
  domes.resize(std::min(domes.size(), kDomes));
  std::erase(domes, here() + block);
  add(block).HeraclesDomes = std::move(domes);
}

void Builds::aeolus(Square block) {
  constexpr Square kUsual{1, 1};
  builds_.back().wind = kUsual;
  for (const Square wind : kAround)
    if (wind != kUsual) add(block).wind = wind;
}

void Builds::eliminate() {
  for (const Square d : kAround)
    if (CheckIfEliminateValid(game, mover.player, here(), d)) builds_.back().eliminate = d;
}

}  // namespace

std::vector<Build> AllowedBuild(const KelvarionGame2& game, int pawnid, bool thorough) {
  return Builds(game, pawnid, thorough).list();
}

std::vector<Square> CheckifThereIsAnOpponentAtLevel2ThatCanWin(const KelvarionGame2& game, int playerid) {
  std::vector<Square> threats;
  for (const PawnName pawn : game.opponentsOf(playerid)) {
    const Worker& w = game.worker(pawn);
    if (w.level != 2) continue;
    for (const Square d : kAround) {
      const Square s = w.at + d;
      if (!s.onBoard() || !game.isFree(s)) continue;
      if (game.m_Board[s] == 3 || (game.m_Board[s] == 0 && game.side(pawn.player).GodName == God::Pan))
        threats.push_back(s);
    }
  }
  return threats;
}

}  // namespace legacy
