// Generator: tokens, movable pieces and the wind. An optional action comes after the pass that declines it.
#include "engine/rules/generator.h"

namespace kelvarion {

using enum Powers;

namespace {

uint32_t tokenAt(const Position& g, int cell) { return Flags(g.board[cell]) & M_TOKEN_INFO; }

}  // namespace

void Generator::addToken(int cell, int style, States next) {
  add(ActionType::PLACE_TOKEN, cell, KEYS.thashes[player_ | style << S_TOKEN_STYLE][cell] ^ turn_, next);
}

// At the start of her turn Mnemosyne may take back what her tokens remember: a worker's last move, the last build.
void Generator::mnemosyneUndo() {
  const PowerRecord& record = g_.extendedPlayerState[player_];
  auto tokenHash = [&](int style) { return KEYS.thashes[player_ | style << S_TOKEN_STYLE][record[style]]; };
  auto remembers = [&](int style) {
    return record[style] >= 0 && tokenAt(g_, record[style]) == static_cast<uint32_t>(player_ | style << S_TOKEN_STYLE);
  };

  std::array<bool, 3> possible{};
  std::array<int64_t, 3> change{};
  for (int i : {0, 1}) {
    const int man = g_.pieces[player_][i];
    possible[i] = remembers(i) && man >= 0 && g_.ownerAt(record[i]) == 0;
    if (possible[i]) change[i] = moveWorker(player_, man, record[i]) ^ tokenHash(i);
  }
  possible[2] = remembers(2) && g_.heightAt(record[2]) >= 1;
  if (possible[2]) {
    const int height = g_.heightAt(record[2]);
    change[2] = changeHeight(record[2], height, height - 1) ^ tokenHash(2);
  }

  // By worker 0, then worker 1, then the build.
  for (int choice : {0, 4, 2, 6, 1, 5, 3, 7}) {
    int64_t all = 0;
    bool allPossible = true;
    for (int i = 0; i < 3; ++i) {
      if (!(choice >> i & 1)) continue;
      allPossible = allPossible && possible[i];
      all ^= change[i];
    }
    if (allPossible) {
      add(ActionType::MNEMOSYNE_OPTIONS, -1, all, States::MOVE_BUILDER).value = choice;
    }
  }
}

// A worker of hers may leave its token on the square that it has left; the record tells who moved and from where.
void Generator::mnemosyneWorkerToken() {
  addPassAction(false, States::BUILD);
  const PowerRecord& record = g_.extendedPlayerState[player_];
  addMnemosyneToken(record[3], record[4], States::BUILD);
}

void Generator::mnemosyneBuildToken() {
  addPassAction();
  addMnemosyneToken(2, g_.extendedPlayerState[player_][3], States::END_OF_TURN);
}

// A token of each style exists once: it comes from where it lay, unless something has buried it since.
void Generator::addMnemosyneToken(int style, int cell, States next) {
  if (tokenAt(g_, cell) != 0) return;
  const uint32_t token = static_cast<uint32_t>(player_ | style << S_TOKEN_STYLE);
  const int old = g_.extendedPlayerState[player_][style];
  const bool moves = old >= 0 && tokenAt(g_, old) == token;
  const int64_t change = KEYS.thashes[token][cell] ^ (moves ? KEYS.thashes[token][old] : 0);
  Action& action = add(ActionType::MNEMOSYNE_TOKEN, cell, change ^ (next == States::END_OF_TURN ? turn_ : 0), next);
  action.from = moves ? old : -1;
  action.value = style;
}

void Generator::charybdisPlaceToken() {
  addPassAction();
  if (g_.charybdisFreeToken(player_) < 0) return;
  for (int cell = 0; cell < BOARD_SIZE; ++cell) {
    if (tokenAt(g_, cell) == 0 && !g_.isObstructed(player_, cell)) addToken(cell, 0);
  }
}

void Generator::talusMoves() {
  addPassAction();
  const int from = counter() == OFF_BOARD ? -1 : counter();
  if (g_.last < 0) return;
  for (int cell : onboardNeighbours[g_.last]) {
    if ((g_.board[cell] & M_DOMED_OR_OCCUPIED) || tokenAt(g_, cell) != 0) continue;
    const int64_t leaves = from < 0 ? 0 : KEYS.thashes[player_][from];
    add(ActionType::MOVE_TALUS, cell, leaves ^ KEYS.thashes[player_][cell] ^ turn_, States::END_OF_TURN).from = from;
  }
}

// The Caryatids go one square, level or down, with whoever stands on them.
void Generator::caryatidsMoves() {
  addPassAction();
  const int from = counter(), highest = std::min(2, g_.heightAt(from)), passenger = g_.ownerAt(from);
  const Neighbours& around = (own_ == CARYATIDS ? onboardOrthogonalNeighbours : onboardNeighbours)[from];
  for (int cell : around) {
    if (g_.heightAt(cell) > highest || g_.ownerAt(cell) != 0 || tokenAt(g_, cell) != 0) continue;
    const int64_t carried = passenger == 0 ? 0 : moveWorker(passenger, from, cell);
    add(ActionType::MOVE_CARYATIDS, cell, carried ^ KEYS.thashes[player_][from] ^ KEYS.thashes[player_][cell] ^ turn_,
        States::END_OF_TURN)
        .from = from;
  }
}

// The token's style is the worker's index.
void Generator::khionePlace() {
  addPassAction();
  if (g_.last < 0) return;
  const int style = pieceIdx(g_.board[g_.last]);
  for (int cell : onboardNeighbours[g_.last]) {
    if (tokenAt(g_, cell) == 0 && !g_.isObstructed(player_, cell)) addToken(cell, style);
  }
}

// The flood takes one of the lowest free squares.
void Generator::oceanusPlace() {
  uint32_t free = 0;
  int lowest = 3;
  for (int cell = 0; cell < BOARD_SIZE; ++cell) {
    if ((g_.board[cell] & M_DOMED_OR_OCCUPIED) || tokenAt(g_, cell) != 0) continue;
    free |= 1u << cell;
    lowest = std::min(lowest, g_.heightAt(cell));
  }
  for (int cell = 0; cell < BOARD_SIZE; ++cell) {
    if ((free >> cell & 1) && g_.heightAt(cell) == lowest) addToken(cell, 0);
  }
}

void Generator::aeolusWind() {
  const int wind = g_.wind();
  const int lull = static_cast<int>(WIND_LULL);
  auto choose = [&](int direction) {
    add(ActionType::MOVE_WIND, -1, KEYS.thashes[player_][wind] ^ KEYS.thashes[player_][direction] ^ turn_,
        States::END_OF_TURN)
        .value = direction;
  };
  auto chooseAny = [&] {
    for (int direction = 0; direction < 8; ++direction) choose(direction);
  };
  if (own_ != AEOLUS_OLD) addPassAction();
  if (own_ == AEOLUS_OLD || wind == lull) return chooseAny();
  if (own_ == AEOLUS) return choose(lull);
  choose((wind + 7) % 8);
  choose((wind + 1) % 8);
}

}  // namespace kelvarion
