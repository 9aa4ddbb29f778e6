/*
 * Looks ahead by single steps, a move or a build, and picks the step for the player to act. Think
 * keeps the position and its key and runs one of several searches, all built on AlphaBeta, NegaMax
 * or PVS. Those three take their steps or a ready value from Open, change one board in place with
 * ApplyAction and RollbackAction, and store the result through Close. Board, statuses, active
 * player and ZobristKeyValue must therefore be undone in reverse order before a node goes on. The
 * position table and the killers last until CleanHashTable.
 */
#include "legacy/ai/search/search.h"

#include <algorithm>
#include <bit>
#include <chrono>
#include <limits>
#include <sstream>
#include <stdexcept>

namespace legacy {

namespace {

// Far above the largest squared distance on the board, which is 4 * 4 + 4 * 4 = 32.
constexpr int kNobodyNear = 10'000;

struct Timeout : std::runtime_error {
  Timeout() : std::runtime_error("Timeout") {}
};

Neighbours neighboursOf(int x, int z) {
  Neighbours around;
  for (int dx = -1; dx <= 1; ++dx)
    for (int dz = -1; dz <= 1; ++dz) {
      const Coord n{x + dx, z + dz};
      if ((dx || dz) && n.x >= 0 && n.x < kSide && n.z >= 0 && n.z < kSide) around.squares[around.count++] = n;
    }
  return around;
}

// Leaves room for a change of sign.
int limited(std::int64_t value) {
  constexpr std::int64_t most = std::numeric_limits<int>::max();
  return int(std::clamp(value, -most, most));
}

// Who has a worker on the top level; -1: nobody.
int winnerOf(const Kelvarion& game) {
  int winner = -1;
  for (std::size_t player = 0; player < game.Player.size(); ++player)
    for (const Pawns& pawn : game.Player[player].Pawn)
      if (game.Board[pawn.x][pawn.z] == kTop) winner = int(player);
  return winner;
}

}  // namespace

const Neighbours& AdjacentSpaces(int x, int z) {
  // Built at the first call and kept, so the returned reference stays valid. The square must be on
  // the board.
  static const auto table = [] {
    std::array<Neighbours, kSquares> all;
    for (int square = 0; square < kSquares; ++square) {
      const auto [column, row] = Deserialize(square);
      all[square] = neighboursOf(column, row);
    }
    return all;
  }();
  return table[Serialize(x, z)];
}

// --- The rules

std::vector<Actions> Search::GetListAction(Kelvarion& game, int level) {
  ++GenerateMove;
  const int player = game.activeplayer;
  std::vector<Pawns>& pawns = game.Player[player].Pawn;

  // Who has moved must build; otherwise each worker may move.
  int first = 0, last = int(pawns.size()) - 1;
  for (int w = 0; w < int(pawns.size()); ++w)
    if (pawns[w].PlayerStatus != StatusAi::NEW) first = last = w;

  // level is the depth left, counted from AILevel: with AILevel 4 and SortMovesLevel 2, steps are
  // sorted at levels 4 and 3.
  const bool sorted = SortMoves && AILevel - level < SortMovesLevel;
  const bool own = player == rootPlayer_;
  std::vector<Actions> steps;
  steps.reserve(16);
  for (int w = first; w <= last; ++w) {
    if (pawns[w].PlayerStatus == StatusAi::MOVE) pawns[w].PlayerStatus = StatusAi::NEW;
    // A copy, because scoring a step below moves the worker itself for a moment.
    const Pawns pawn = pawns[w];
    const bool moves = pawn.PlayerStatus == StatusAi::NEW;
    // No steps at all, which Open takes as a loss for the player to act.
    if (!moves && pawn.PlayerStatus != StatusAi::BUILD) return {};

    // A move climbs one level at most but may go down any number: from height 1 to 2, 1 or 0. A
    // build may start from height 3, which makes a dome.
    const int highest = moves ? game.Board[pawn.x][pawn.z] + 1 : kTop;
    for (const auto [x, z] : AdjacentSpaces(pawn.x, pawn.z)) {
      if (game.Occupied[x][z] || game.Board[x][z] > highest) continue;
      Actions step{moves ? StatusAi::MOVE : StatusAi::BUILD, player, w, pawn.x, pawn.z, x, z};
      auto place = steps.end();
      if (sorted) {
        ApplyAction(game, step);
        step.score = Score(game, rootPlayer_);
        RollbackAction(game, step);
        // Scores are the thinker's, so the thinker's steps go from high to low and the opponent's
        // from low to high; good steps first bring earlier cuts. Equal scores keep their order,
        // and a killer stays in front.
        place = std::find_if(steps.begin(), steps.end(), [&](const Actions& other) {
          return !other.isKiller && (own ? other.score < step.score : other.score > step.score);
        });
      }
      if (UseKillers) {
        // The rollback has restored the key of this position, so this finds the step that caused a
        // cut here. The comparison rejects one stored for something else.
        if (const Actions* killer = killers_.find(KillerKey(step.ActionType));
            killer && CompareActions(*killer, step)) {
          ++NumKillerUsed;
          step.isKiller = true;
          place = steps.begin();
        }
      }
      steps.insert(place, step);
    }
  }
  return steps;
}

void Search::ApplyAction(Kelvarion& game, const Actions& step) {
  ++ApplyMove;
  Pawns& pawn = game.Player[step.playerid].Pawn[step.pawnid];
  // A move takes the worker from NEW through MOVE to BUILD. A build takes it through END back to
  // NEW, and passes the turn on the way.
  if (pawn.PlayerStatus == StatusAi::NEW) pawn.GoToNextStatus();
  const int target = Serialize(step.x, step.z);
  if (step.ActionType == StatusAi::BUILD) {
    const int height = ++game.Board[step.x][step.z];
    // The height has already grown, so the square changes from height - 1 to height. No worker
    // stands on it.
    if (UseHashTable)
      ZobristKeyValue =
          ZobristKey::UpdateZobristKey(ZobristKeyValue, target, GetPiece(height - 1, -1), GetPiece(height, -1));
    pawn.GoToNextStatus();
    if (pawn.PlayerStatus == StatusAi::END) {
      game.activeplayer = (game.activeplayer + 1) % int(game.Player.size());
      pawn.GoToNextStatus();
    }
  } else if (step.ActionType == StatusAi::MOVE) {
    pawn.x = step.x;
    pawn.z = step.z;
    pawn.GoToNextStatus();
    game.Occupied[step.startx][step.startz] = false;
    game.Occupied[step.x][step.z] = true;
    if (UseHashTable) {
      // Two squares change, and both need a new piece: the start loses the worker and the target
      // gains it. Heights stay the same.
      const int from = game.Board[step.startx][step.startz], to = game.Board[step.x][step.z];
      ZobristKeyValue = ZobristKey::UpdateZobristKey(ZobristKeyValue, Serialize(step.startx, step.startz),
                                                     GetPiece(from, step.playerid), GetPiece(from, -1));
      ZobristKeyValue =
          ZobristKey::UpdateZobristKey(ZobristKeyValue, target, GetPiece(to, -1), GetPiece(to, step.playerid));
    }
  } else {
    Log("Error!!!");
  }
}

void Search::RollbackAction(Kelvarion& game, const Actions& step) {
  ++RollbackMove;
  // Restores without a saved state: a build can only have begun in BUILD, and a move counts as
  // begun in NEW. The step must be the last one applied.
  Pawns& pawn = game.Player[step.playerid].Pawn[step.pawnid];
  const int target = Serialize(step.x, step.z);
  if (step.ActionType == StatusAi::BUILD) {
    const int height = --game.Board[step.x][step.z];
    pawn.PlayerStatus = StatusAi::BUILD;
    // ApplyAction has passed the turn on, so the player comes from the step.
    game.activeplayer = step.playerid;
    if (UseHashTable)
      ZobristKeyValue =
          ZobristKey::UpdateZobristKey(ZobristKeyValue, target, GetPiece(height + 1, -1), GetPiece(height, -1));
  } else if (step.ActionType == StatusAi::MOVE) {
    pawn = {step.startx, step.startz, StatusAi::NEW};
    game.Occupied[step.startx][step.startz] = true;
    game.Occupied[step.x][step.z] = false;
    if (UseHashTable) {
      const int from = game.Board[step.startx][step.startz], to = game.Board[step.x][step.z];
      ZobristKeyValue =
          ZobristKey::UpdateZobristKey(ZobristKeyValue, target, GetPiece(to, step.playerid), GetPiece(to, -1));
      ZobristKeyValue = ZobristKey::UpdateZobristKey(ZobristKeyValue, Serialize(step.startx, step.startz),
                                                     GetPiece(from, -1), GetPiece(from, step.playerid));
    }
  } else {
    Log("Error!!!");
  }
}

// --- Judging a position

int MinSquareDistanceFromMe(const Kelvarion& game, int playerme, int playerid, int pawnid, int excludepawnid) {
  const Pawns& other = game.Player[playerid].Pawn[pawnid];
  const std::vector<Pawns>& mine = game.Player[playerme].Pawn;
  int nearest = kNobodyNear;
  for (int w = 0; w < int(mine.size()); ++w) {
    const int dx = mine[w].x - other.x, dz = mine[w].z - other.z;
    // With excludepawnid -1 every worker counts. If none is left to count, the result stays 10000.
    if (w != excludepawnid) nearest = std::min(nearest, dx * dx + dz * dz);
  }
  return nearest;
}

int Search::Score(const Kelvarion& game, int playerid) {
  constexpr std::array<int, kTop> kHeightWeight{1, 100, 10'000};
  ++ScoreNum;
  std::int64_t sum = 0;
  for (int player = 0; player < int(game.Player.size()); ++player) {
    const bool own = player == playerid;
    const std::vector<Pawns>& pawns = game.Player[player].Pawn;
    for (int w = 0; w < int(pawns.size()); ++w) {
      const int height = game.Board[pawns[w].x][pawns[w].z];
      // One worker on the top level decides the score, whatever has been summed up so far.
      if (height == kTop) return own ? MATE : -MATE;
      // Heights above the top have no entry in kHeightWeight.
      if (height > kTop) continue;
      int ways = 0;
      for (const auto [x, z] : AdjacentSpaces(pawns[w].x, pawns[w].z)) {
        const int climb = game.Board[x][z] - height;
        // An own worker on height 1 in a corner, beside free squares of heights 2, 1 and 0, gets
        // 20 + 11 + 10 = 41 ways, worth 41 * 100 = 4,100.
        ways += game.Occupied[x][z] ? 10 : climb == 1 ? 20 : climb == 0 ? 11 : 10;
      }
      // Opponents weigh more the farther they are from the player's workers, so coming closer
      // raises the score. A squared distance of 16 gives the factor 4; one of 1 would give 0 and
      // is raised to 1.
      const int distance = own ? 1 : std::max(1, MinSquareDistanceFromMe(game, playerid, player, w, -1) / 4);
      // Needs 64 bits: without workers of the player's own the factor is 2,500, and 2,500 * 10,000
      // * 160 is 4,000,000,000.
      sum += std::int64_t{own ? 1 : -1} * distance * kHeightWeight[height] * ways;
    }
  }
  return limited(sum);
}

int ScoreOld(const Kelvarion& game, int activeplayer) {
  std::int64_t total = 0;
  std::vector<std::uint32_t> reach(game.Player.size());  // a bit for each square
  for (std::size_t player = 0; player < reach.size(); ++player) {
    const bool own = int(player) == activeplayer;
    int mobility = 0, climb = 0;
    for (const Pawns& pawn : game.Player[player].Pawn) {
      if (game.Board[pawn.x][pawn.z] == kTop) return own ? Search::MATE : -Search::MATE;
      for (const auto [x, z] : AdjacentSpaces(pawn.x, pawn.z)) {
        const int height = game.Board[x][z];
        if (height > kTop) continue;
        ++mobility;
        const std::uint32_t square = 1u << Serialize(x, z);
        // Mobility has counted the square for each worker that touches it, even when occupied.
        // Reach and climb take a free square once for the player, though two workers may touch it.
        if (game.Occupied[x][z] || (reach[player] & square)) continue;
        reach[player] |= square;
        climb += (height + 1) * (height + 1);
      }
      ++mobility;
    }
    const int workers = int(game.Player[player].Pawn.size());
    // A single worker in the corner of an empty board has mobility 4, climb 3 and reach 3: 120 +
    // 627 + 81 + 93 = 921.
    const int value = mobility * 30 + climb * 209 + std::popcount(reach[player]) * 27 + workers * 93;
    total += own ? value : -value;
  }
  // A second pass, since the squares that one player alone can reach are known only when reach is
  // complete for everyone.
  for (std::size_t player = 0; player < reach.size(); ++player) {
    std::uint32_t others = 0;
    for (std::size_t other = 0; other < reach.size(); ++other)
      if (other != player) others |= reach[other];
    const int alone = std::popcount(reach[player] & ~others) * 14;
    total += int(player) == activeplayer ? alone : -alone;
  }
  return limited(total);
}

// --- Thinking

int Search::Think(const Kelvarion& position) {
  start_ = position;
  rootPlayer_ = position.activeplayer;
  // Has to be set before Restart, which starts ZobristKeyValue from it.
  startKey_ = UseHashTable ? ZobristKey::ComputeBoardZobristKey(PrintBoard(position)) : 0;
  startTime_ = Now();
  BestAction.reset();
  NumHashUsed = NumKillerUsed = 0;
  Progress(0);

  Kelvarion game = Restart(AILevel);
  switch (AISearch) {
    case SearchMode::AlphaBeta:
      return AlphaBeta(game, AILevel, -MATE, MATE);
    case SearchMode::NegaMax:
      return NegaMax(game, AILevel, -MATE, MATE);
    case SearchMode::PVS:
      return PVS(game, AILevel, -MATE, MATE);
    case SearchMode::AlphaBetaSSS:
      return AlphaBetaSSS(AILevel);
    case SearchMode::IterativeDeepening:
      // The value of one level is the first guess for the next.
      return Deepen([this](int result, int level) { return MTDf(result, level); });
    case SearchMode::IterativeDeepening2:
      return Deepen([this](int, int level) {
        Kelvarion again = Restart(level);
        return NegaMax(again, level, -MATE, MATE);
      });
  }
  return 0;
}

void Search::CleanHashTable() {
  gameMoves_.clear();
  killers_.clear();
}

// A fresh copy: a search that was broken off leaves its own in the middle of a line.
Kelvarion Search::Restart(int depth) {
  ZobristKeyValue = startKey_;
  // Open recognises the root by this depth, so each deeper pass has to set it anew.
  rootDepth_ = depth;
  return start_;
}

// Values are seen by the player who thinks.
int Search::AlphaBeta(Kelvarion& game, int depth, int alpha, int beta) {
  // Open may narrow alpha and beta. The loop then moves copies of them, because Close needs the
  // bounds as they were before the first step.
  const Node node = Open(game, depth, alpha, beta, 1);
  if (node.value) return *node.value;
  const bool maximises = View(game) == 1;
  // One beyond the range of values, so that the first step replaces it even when it loses.
  int best = maximises ? -MATE - 1 : MATE + 1;
  int a = alpha, b = beta;
  for (const Actions& step : node.steps) {
    ApplyAction(game, step);
    const int value = AlphaBeta(game, depth - 1, a, b);
    RollbackAction(game, step);
    best = maximises ? std::max(best, value) : std::min(best, value);
    if (maximises ? best > a : best < b) {
      (maximises ? a : b) = best;
      if (node.root) BestAction = step;
    }
    Advance(node);
    if (a >= b) {
      CutOff(step);
      break;
    }
  }
  return Close(node, depth, alpha, beta, best);
}

// Values are seen by the player to act. After a move the same player builds, so the view changes only with the player.
int Search::NegaMax(Kelvarion& game, int depth, int alpha, int beta) {
  const bool deepens = AISearch == SearchMode::IterativeDeepening || AISearch == SearchMode::IterativeDeepening2;
  // Without a BestAction the search goes on past the limit, so running out of time can't leave
  // Think empty-handed. 0 seconds means no limit.
  if (deepens && AISeconds != 0 && BestAction && Now() - startTime_ >= AISeconds) throw Timeout();
  if (depth >= 1 && depth <= int(Negamax.size())) ++Negamax[depth - 1];

  const int view = View(game);
  const Node node = Open(game, depth, alpha, beta, view);
  if (node.value) return *node.value;
  int best = -MATE - 1;
  int a = alpha;
  for (const Actions& step : node.steps) {
    ApplyAction(game, step);
    // When the player changes, the window is turned round: (10, 50) becomes (-50, -10), and a
    // value of -30 there is 30 here. Between a move and its build nothing is turned.
    const int value = View(game) == view ? NegaMax(game, depth - 1, a, beta) : -NegaMax(game, depth - 1, -beta, -a);
    RollbackAction(game, step);
    // Some step is better than none, even when all of them lose.
    if (node.root && (&step == &node.steps.front() || value > best)) BestAction = step;
    Advance(node);
    best = std::max(best, value);
    a = std::max(a, value);
    if (a >= beta) {
      CutOff(step);
      break;
    }
  }
  return Close(node, depth, alpha, beta, best);
}

int Search::PVS(Kelvarion& game, int depth, int alpha, int beta) {
  const int view = View(game);
  const Node node = Open(game, depth, alpha, beta, view);
  if (node.value) return *node.value;
  int a = alpha;
  for (const Actions& step : node.steps) {
    ApplyAction(game, step);
    int value;
    if (View(game) == view) {
      value = PVS(game, depth - 1, a, beta);
    } else if (&step == &node.steps.front()) {
      // The first step gets the whole window, as its value is the measure for the later ones.
      value = -PVS(game, depth - 1, -beta, -a);
    } else {
      // With a = 30 the window is (-31, -30), which has no whole number inside, so the answer is
      // cheap: above 30 or not. A value that falls between a and beta is then searched again in a
      // wider window.
      value = -PVS(game, depth - 1, -a - 1, -a);  // only: is it better?
      if (a < value && value < beta) value = -PVS(game, depth - 1, -beta, -value);
    }
    RollbackAction(game, step);
    if (node.root && value > a) BestAction = step;
    Advance(node);
    a = std::max(a, value);
    if (a >= beta) {
      CutOff(step);
      break;
    }
  }
  // Returns a and not the best value found, so a node where no step helps gives back alpha, which
  // Close stores as an upper bound.
  return Close(node, depth, alpha, beta, a);
}

// Comes down from the highest value. Each pass asks whether the value reaches bound; if not, the
// answer becomes the next bound, and if so, bound is the value, as the pass before showed that it
// can't be higher.
int Search::AlphaBetaSSS(int depth) {
  constexpr int kPasses = 64;
  int bound = MATE;
  for (int pass = 1;; ++pass) {
    Kelvarion game = Restart(depth);
    // Opens the window down to -MATE, so that the loop ends after 64 passes with a value and not
    // another bound.
    const bool last = pass == kPasses;  // asks for the value itself
    const int value = AlphaBeta(game, depth, last ? -MATE : bound - 1, bound);
    if (value >= bound) return bound;
    if (last || value <= -MATE) return value;
    bound = value;
  }
}

// Closes in on the value from a first guess, by asking again and again on which side of it the value lies.
int Search::MTDf(int first, int depth) {
  int value = std::clamp(first, -MATE, MATE);
  int lower = -MATE, upper = MATE;
  while (lower < upper) {
    // If 30 is known as the lower bound, asking for 30 again would bring nothing new, so 31 is
    // asked. An answer of 30 then makes both bounds equal and ends the loop.
    const int bound = value == lower ? value + 1 : value;
    const std::optional<Actions> before = BestAction;
    Kelvarion game = Restart(depth);
    value = NegaMax(game, depth, bound - 1, bound);
    if (value >= bound) {
      lower = value;
    } else {
      upper = value;
      if (before) BestAction = before;  // "worth less than that" says nothing about which step is best
    }
  }
  return value;
}

int Search::Deepen(const std::function<int(int result, int level)>& search) {
  int result = 0;
  std::optional<Actions> prior;
  for (int level = 1; level <= AILevel; ++level) {
    NumHashUsed = NumKillerUsed = 0;
    try {
      result = search(result, level);
      // Reached only when the level was searched to its end. After a timeout result, too, still
      // holds the value of the level before.
      prior = BestAction;
    } catch (const std::exception&) {  // time is up: the last whole level holds
      if (prior) BestAction = prior;
      // Sets the key back, which a broken-off search leaves in the middle of a line; the returned
      // copy isn't needed.
      Restart(level);
    }
    const double elapsed = Now() - startTime_;
    Log("USEDHash=" + std::to_string(NumHashUsed));
    Log((AISearch == SearchMode::IterativeDeepening ? "USEDKiller=" : "USEDKillers=") + std::to_string(NumKillerUsed));
    std::ostringstream line;
    line << "Level=" << level << " seconds=" << elapsed << "(" << AISeconds
         << ")---BestAction:" << (BestAction ? "FOUND" : "NULL");
    Log(line.str());
    if (AISeconds != 0 && elapsed >= AISeconds && BestAction) break;
  }
  return result;
}

// --- What all searches do before and after they look at the steps. view: 1 where values are seen by the player who
// thinks, -1 by the other.

Search::Node Search::Open(Kelvarion& game, int depth, int& alpha, int& beta, int view) {
  // Depth falls by one with each step, so rootDepth_ marks the first call of a pass alone.
  Node node{.root = depth == rootDepth_, .key = TableKey(game), .steps = {}, .value = {}};
  // The root looks for its step, which the table doesn't know.
  if (const TTEntry* known = UseHashTable && !node.root ? gameMoves_.find(node.key) : nullptr;
      known && known->depth >= depth) {
    ++NumHashUsed;
    // An entry from a search at least as deep may only be a bound. It then narrows the caller's
    // window, and settles the node if nothing is left between alpha and beta.
    if (known->type == TTEntry::LOWERBOUND) alpha = std::max(alpha, known->value);
    if (known->type == TTEntry::UPPERBOUND) beta = std::min(beta, known->value);
    if (known->type == TTEntry::EXACT_VALUE || alpha >= beta) {
      node.value = known->value;
      return node;
    }
  }

  if (depth <= 0) {
    // Score sees the position as the thinker does; view turns it for a search that sees it as the
    // player to act.
    node.value = view * Score(game, rootPlayer_);
  } else if (const int winner = winnerOf(game); winner != -1) {
    node.value = view * (winner == rootPlayer_ ? MATE : -MATE);
  } else {
    node.steps = GetListAction(game, depth);
    // If the opponent of the thinker is stuck, View is -1 and the thinker sees MATE; with view -1
    // the stuck player sees -MATE.
    if (node.steps.empty()) node.value = view * View(game) * -MATE;  // who can't act loses
  }
  if (node.value && UseHashTable) gameMoves_.put(node.key, {*node.value, depth, TTEntry::EXACT_VALUE});
  if (!node.value && node.root) Progress(0);
  return node;
}

int Search::Close(const Node& node, int depth, int alpha, int beta, int value) {
  // With the window (10, 50), 5 means at most 5, 60 means at least 60, and 30 is the value itself.
  // Steps skipped by a cut could have changed the first two kinds of answer only on their open
  // side.
  if (UseHashTable)
    gameMoves_.put(node.key, {value, depth,
                              value <= alpha  ? TTEntry::UPPERBOUND
                              : value >= beta ? TTEntry::LOWERBOUND
                                              : TTEntry::EXACT_VALUE});
  if (node.root) Progress(100);
  return value;
}

void Search::CutOff(const Actions& step) {
  // Called after the rollback, so the key is that of the position where the step was chosen. A
  // newer killer takes the place of an older one.
  if (UseKillers) killers_.put(KillerKey(step.ActionType), step);
}

// One board can have several values: by whose step it is and which worker must build, and also by who thinks and how
// the search sees values, as the table outlives a search.
ZobristKey::Key Search::TableKey(const Kelvarion& game) const {
  if (!UseHashTable) return 0;
  ZobristKey::Key key = ZobristKeyValue ^ ZobristKey::PlayerKey(game.activeplayer);
  for (const Pawns& pawn : game.Player[game.activeplayer].Pawn)
    if (pawn.PlayerStatus == StatusAi::BUILD) key ^= ZobristKey::MustBuildKey(Serialize(pawn.x, pawn.z));
  const bool fixedView = AISearch == SearchMode::AlphaBeta || AISearch == SearchMode::AlphaBetaSSS;
  // Thinker 0 uses number 24 or 23 and thinker 1 uses 22 or 21. These stay clear of 0 and 1, the
  // numbers of the active player, whose keys would otherwise cancel out.
  return key ^ ZobristKey::PlayerKey(kSquares - 1 - 2 * rootPlayer_ - fixedView);
}

// Without the hash table ZobristKeyValue stays 0, so one killer for moves and one for builds serve
// the whole tree.
ZobristKey::Key Search::KillerKey(StatusAi type) const { return ZobristKeyValue + ZobristKey::Key(type); }

void Search::Progress(float percent) {
  progress_ = percent;
  if (onProgress) onProgress(progress_);
}

void Search::Advance(const Node& node) {
  // Each step of the root counts for an equal share; after a cut, Close fills up the rest.
  if (node.root) Progress(progress_ + 100.0f / float(node.steps.size()));
}

void Search::Log(const std::string& line) const {
  if (onLog) onLog(line);
}

double Search::Now() const {
  // A given clock must count in seconds, as its differences are compared with AISeconds.
  if (clock) return clock();
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace legacy
