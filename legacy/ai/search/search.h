// How the earlier computer player finds its step: it looks some steps ahead, in the plain game without gods.
//
//   legacy::Search search;
//   search.AILevel = 6;
//   search.Think(position);             // for the player to act
//   if (search.BestAction) play(*search.BestAction);
//
// A turn is two steps, a move and a build, and the player thinks before each of them.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "legacy/ai/search/board.h"
#include "legacy/ai/search/cache.h"

namespace legacy {

enum class SearchMode {
  AlphaBeta,
  NegaMax,
  PVS,                  // later steps are only asked whether they are better
  AlphaBetaSSS,         // asks "is it worth as much as that?", from the highest value down
  IterativeDeepening,   // deeper and deeper until time is up, asking the same from the last level's value on
  IterativeDeepening2,  // the same with NegaMax
};

// What is known of a position: its value, or a bound of it, as seen by a search of that depth.
struct TTEntry {
  enum typelist { EXACT_VALUE, LOWERBOUND, UPPERBOUND };

  int value = 0;
  int depth = 0;
  typelist type = EXACT_VALUE;
};

// The on-board squares around a square.
struct Neighbours {
  std::array<Coord, 8> squares{};
  int count = 0;

  const Coord* begin() const { return squares.data(); }
  const Coord* end() const { return squares.data() + count; }
};
const Neighbours& AdjacentSpaces(int x, int z);

class Search {
 public:
  static constexpr int MATE = 1'000'000;  // a won position; a good one can be worth more

  // --- Settings
  SearchMode AISearch = SearchMode::NegaMax;
  int AILevel = 8;         // steps to look ahead
  int AISeconds = 10;      // for the modes that deepen; 0 = no limit
  bool SortMoves = true;   // good steps first,
  int SortMovesLevel = 4;  // in so many levels from the top
  bool UseKillers = true;
  bool UseHashTable = true;

  std::function<void(float)> onProgress;          // 0 to 100
  std::function<void(const std::string&)> onLog;  // a line for developers
  std::function<double()> clock;                  // seconds; without one the system's steady clock

  // --- Thinking
  int Think(const Kelvarion& position);  // the value for the player to act
  std::optional<Actions> BestAction;     // none: there is no step, or (not with NegaMax) each one loses
  void CleanHashTable();                 // forgets what earlier searches have found

  // --- The rules, on a board that is changed in place
  std::vector<Actions> GetListAction(Kelvarion& game, int level);  // level: steps still to look ahead
  void ApplyAction(Kelvarion& game, const Actions& step);
  void RollbackAction(Kelvarion& game, const Actions& step);  // the last one that was applied

  // How good the position is for a player, without looking ahead: workers count more the higher they stand, the more
  // they can climb, and, those of others, the farther they are away.
  int Score(const Kelvarion& game, int playerid);
  ZobristKey::Key ZobristKeyValue = 0;  // of the board that is being searched, while UseHashTable

  // --- How much work it was, for inspection
  std::int64_t NumHashUsed = 0;
  std::int64_t NumKillerUsed = 0;
  std::int64_t GenerateMove = 0;
  std::int64_t ApplyMove = 0;
  std::int64_t RollbackMove = 0;
  std::int64_t ScoreNum = 0;
  std::array<std::int64_t, 8> Negamax{};  // positions with 1 to 8 steps still to look ahead

 private:
  struct Node {
    bool root = false;
    ZobristKey::Key key = 0;
    std::vector<Actions> steps;
    std::optional<int> value;  // there is nothing to search
  };

  int AlphaBeta(Kelvarion& game, int depth, int alpha, int beta);
  int NegaMax(Kelvarion& game, int depth, int alpha, int beta);
  int PVS(Kelvarion& game, int depth, int alpha, int beta);
  int AlphaBetaSSS(int depth);
  int MTDf(int first, int depth);
  int Deepen(const std::function<int(int result, int level)>& search);

  Node Open(Kelvarion& game, int depth, int& alpha, int& beta, int view);
  int Close(const Node& node, int depth, int alpha, int beta, int value);
  void CutOff(const Actions& step);
  Kelvarion Restart(int depth);
  ZobristKey::Key TableKey(const Kelvarion& game) const;
  ZobristKey::Key KillerKey(StatusAi type) const;
  int View(const Kelvarion& game) const { return game.activeplayer == rootPlayer_ ? 1 : -1; }
  void Progress(float percent);
  void Advance(const Node& node);
  void Log(const std::string& line) const;
  double Now() const;

  Kelvarion start_;
  ZobristKey::Key startKey_ = 0;
  int rootPlayer_ = 0;
  int rootDepth_ = 0;
  double startTime_ = 0;
  float progress_ = 0;
  Cache<TTEntry> gameMoves_{1 << 21};
  Cache<Actions> killers_{1 << 18};
};

// The squared distance between a worker and the nearest one of playerme, of whom one may be left out (-1: none). 10000
// if there is nobody to measure.
int MinSquareDistanceFromMe(const Kelvarion& game, int playerme, int playerid, int pawnid, int excludepawnid);

// An older judgement of a position, by the squares within reach.
int ScoreOld(const Kelvarion& game, int activeplayer);

}  // namespace legacy
