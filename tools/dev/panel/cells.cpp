/*
 * Turns a board into one short text per square and back. A text holds a ground character, for the
 * height and a worker if there is one, and marks for tokens. Reading empties the workers and
 * tokens of the game first, then fills them square by square.
 */
#include "tools/dev/panel/cells.h"

#include <algorithm>
#include <string_view>

#include "match/model/token_lists.h"

namespace panel {

using legacy::KelvarionGame2;
using legacy::Worker;

namespace {

// A worker's letter also tells his height: 'A' to 'D' are heights 0 to 3 for player 0, 'Q' to 'T'
// for player 1. So 'R' is player 1 at height 1.
constexpr char kFirstLetter[] = {'A', 'Q'};

void readGround(char code, Square s, KelvarionGame2& game) {
  game.m_Board[s] = code >= '0' && code <= '7' ? code - '0' : 0;
  for (const int player : {0, 1}) {
    const int level = code - kFirstLetter[player];
    if (level < 0 || level > 3) continue;
    game.m_Board[s] = level;
    std::vector<Worker>& workers = game.side(player).m_Pawns;
    // With the side already full, the newest worker replaces the one read before him.
    if (workers.size() == kMostWorkers) workers.pop_back();
    workers.push_back({s, level});
  }
}

void readToken(char code, Square s, KelvarionGame2& game) {
  // A negative answer becomes 0, since the result is used as an index: the token then goes to
  // player 0.
  const auto owner = [&](God god) { return std::max(game.CheckIfGodisPlaying(god), 0); };
  switch (code) {
    case '!':
      game.WhirpoolTokenPosition[std::size_t(owner(God::Charybdis))].push_back(s);
      return;
    case '#':
      game.InspirationTokenPosition[std::size_t(owner(God::Clio))].push_back(s);
      return;
    case '$':
      game.TalusTokenPosition.push_back({s, owner(God::EuropaTalus)});
      return;
    case '?':
      game.GodTartatusLose = s;
      return;
    default:  // the far left one of four
      // One mark stands for a block of four squares; the other three follow from it, and `write`
      // puts out this one alone.
      game.GodMoeraeWin1 = s, game.GodMoeraeWin2 = s + Square{1, 0};
      game.GodMoeraeWin3 = s + Square{0, -1}, game.GodMoeraeWin4 = s + Square{1, -1};
      return;
  }
}

}  // namespace

void read(const Cells& cells, KelvarionGame2& game) {
  for (legacy::Side& side : game.m_Players) side.m_Pawns.clear();
  game.WhirpoolTokenPosition = game.InspirationTokenPosition = {};
  game.TalusTokenPosition.clear();
  game.GodTartatusLose = game.GodMoeraeWin1 = game.GodMoeraeWin2 = game.GodMoeraeWin3 = game.GodMoeraeWin4 = kNoSquare;
  int towers = 0;
  for (std::size_t i = 0; i < cells.size(); ++i) {
    // An empty text counts as height 0 without a worker.
    char ground = '0';  // the last one counts: one types an "A" behind the "0"
    for (const char c : cells[i]) {
      if (std::string_view("!#?|$").find(c) == std::string_view::npos)
        ground = c;
      else
        readToken(c, squareOf(i), game);
    }
    readGround(ground, squareOf(i), game);
    towers += ground == '4';
  }
  game.GodChronusNumberofDomes = game.isPlayingGod(God::Chronus) ? towers : 0;
}

Cells write(const KelvarionGame2& game) {
  Cells cells;
  for (std::size_t i = 0; i < cells.size(); ++i) {
    const Square s = squareOf(i);
    const int owner = game.WhoIsThisPawnOwner(s);
    std::string& text = cells[i];
    // Without a worker this is the digit of the height; player 1 at height 2 gives 'Q' + 2, which
    // is 'S'.
    text = char((owner == -1 ? '0' : kFirstLetter[owner]) + game.m_Board[s]);
    if (token::whirlpool(game, s)) text += '!';
    if (token::inspiration(game, s)) text += '#';
    if (s == game.GodTartatusLose) text += '?';
    if (s == game.GodMoeraeWin1) text += '|';
    if (token::talus(game, s)) text += '$';
  }
  return cells;
}

}  // namespace panel
