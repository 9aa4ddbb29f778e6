// Where tokens lie: questions about the lists in BoardTokens, and removals from them.
//
// A match asks through `gm.tokens()`, which also knows the objects on the board. A computer player that looks ahead has
// lists of its own.
#pragma once

#include <algorithm>
#include <vector>

#include "match/model/turn_state.h"

namespace token {

inline bool lies(const std::vector<Square>& squares, Square s) {
  return std::ranges::find(squares, s) != squares.end();
}

inline int whirlpoolOwner(const BoardTokens& tokens, Square s) {  // -1: none lies there
  for (std::size_t p = 0; p < tokens.WhirpoolTokenPosition.size(); ++p)
    if (lies(tokens.WhirpoolTokenPosition[p], s)) return int(p);
  return -1;
}
inline bool whirlpool(const BoardTokens& tokens, Square s) { return whirlpoolOwner(tokens, s) != -1; }

inline Square otherWhirlpool(const BoardTokens& tokens, Square s) {
  const int owner = whirlpoolOwner(tokens, s);
  if (owner == -1) return kNoSquare;
  for (const Square other : tokens.WhirpoolTokenPosition[std::size_t(owner)])
    if (other != s) return other;
  return kNoSquare;
}

inline bool inspiration(const BoardTokens& tokens, Square s) {
  return std::ranges::any_of(tokens.InspirationTokenPosition, [&](const auto& squares) { return lies(squares, s); });
}

inline bool talus(const BoardTokens& tokens, Square s) {
  return std::ranges::find(tokens.TalusTokenPosition, s, &TalusToken::at) != tokens.TalusTokenPosition.end();
}

inline void remove(PerPlayer<std::vector<Square>>& lists, Square s) {
  for (auto& squares : lists) std::erase(squares, s);
}

}  // namespace token
