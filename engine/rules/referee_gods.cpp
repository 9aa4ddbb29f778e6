// Referee: the actions that only one god, or a few, bring about.
#include "engine/rules/referee.h"

namespace kelvarion {

using enum Powers;

// True if the phase that the action names comes next; false if this is settled.
bool Referee::godAction(const Action& action) {
  switch (action.type) {
    case ActionType::GERAS_PASS:
      // Counted before chronusVictory() looks, since Chronus is passed over while he still owes a
      // pass.
      gerasModifyPasses(g_.findOpposingPower(g_.mover, GERAS), -1);
      // Set before the victory test, which may replace it with END_OF_TURN; returning false keeps
      // applyOneAction() from writing the action's phase over that.
      g_.state = action.nextState;
      chronusVictory();  // it may have been waiting for this pass
      // A pass takes no step, so arrivalWins() doesn't run to lift her lock.
      if (own() == ATHENA) athenaUnlock(g_.mover);
      return false;
    case ActionType::MNEMOSYNE_OPTIONS:
      mnemosyneOptions(action);
      return true;
    case ActionType::MNEMOSYNE_TOKEN:
      mnemosyneToken(action);
      return true;
    case ActionType::SELECT_WORKER:
      return selectWorker(action.to);
    case ActionType::PLACE_TOKEN:
      placeToken(action);
      return true;
    case ActionType::CHELONE_OPTIONS:
      setCounter(g_.counter(g_.mover) + action.value);
      return true;
    case ActionType::SISYPHUS_PUSH:
      return sisyphusPush(action);
    case ActionType::MOVE_CARYATIDS:
      moveCaryatids(action);
      return true;
    case ActionType::MOVE_TALUS:
      moveTalus(action);
      return true;
    case ActionType::MOVE_WIND:
      setWind(action.value);
      return true;
    case ActionType::NEMESIS_SWAP:
      nemesisSwap(action);
      return true;
    case ActionType::PANDORA_OPEN:
      useHeroicPower();
      takeTopsOff([&](int cell) { return g_.ownerAt(cell) != g_.mover; });
      return true;
    case ActionType::SPECIAL_TURN:
      useHeroicPower();
      return true;
    case ActionType::DIRECTION_OPTIONS:
      setCounter(action.value);
      return true;
    default:
      throw std::logic_error("Unknown action " + std::string(action.typeName()) + " encountered");
  }
}

// Mnemosyne goes back to where her tokens lie, and takes them up.
void Referee::mnemosyneOptions(const Action& action) {
  // Bits 0 and 1 send workers 0 and 1 back to their tokens, bit 2 takes a block off the third
  // token's square. With 5, worker 0 returns, the block goes, and slot 1 alone keeps its token.
  const int choice = action.value;
  PowerRecord after = record();
  after.length = 3;
  if (choice & 4) {
    const uint32_t word = g_.board[after[2]];
    // At height 0 the subtraction would borrow from the bits above the height.
    g_.setCell(after[2], (word & M_HEIGHT) ? word - 1 : word);
  }
  for (int i : {0, 1}) {
    if (!(choice >> i & 1)) continue;
    const int from = g_.pieces[g_.mover][i];
    occupy(from, g_.board[from], after[i], true);
    vacate(from);
  }
  // Comes last, since the steps above still read the squares that are now set to -1.
  for (int i = 0; i < 3; ++i) {
    if (!(choice >> i & 1)) continue;
    removeToken(after[i]);
    after.values[i] = -1;
  }
  record() = after;
}

void Referee::mnemosyneToken(const Action& action) {
  if (action.from >= 0) removeToken(action.from);
  // The value is both token style and record slot, which lets mnemosyneOptions() match its bits to
  // tokens.
  const uint32_t token = static_cast<uint32_t>(g_.mover | action.value << S_TOKEN_STYLE);
  g_.setCell(action.to, g_.board[action.to] | token << S_FLAGS);
  record().values[action.value] = action.to;
  record().length = 3;
}

void Referee::removeToken(int cell) { g_.setCell(cell, g_.board[cell] & ~(M_TOKEN_INFO << S_FLAGS)); }

bool Referee::selectWorker(int cell) {
  const uint32_t word = g_.board[cell];
  const int owner = Owner(word), index = pieceIdx(word);
  switch (own()) {
    case MELPOMENE:  // and on to the next opponent
      g_.setCell(cell, word | BF_TRAGIC << S_FLAGS);
      // Skips the mover: for mover 2, owner 1 gives 3. The result may lie past the last player.
      setCounter(owner + 1 == g_.mover ? owner + 2 : owner + 1);
      return true;
    case MANIAE:
      g_.setCell(cell, word | BF_MAD << S_FLAGS);
      useHeroicPower();
      return true;
    case SISYPHUS:  // a dome, pulled onto the square that he has left
      // The dome comes off first so that no tower counts twice. With four complete towers, moving
      // a dome from one to another full stack goes 4, 3, 4; the other order would touch 5 and
      // could hand Chronus the game.
      takeDomeOff(cell);
      // noteStep() left the square in the counter. The result is negated because a win for Chronus
      // has already set the phase.
      return !putDomeOn(g_.counter(g_.mover));
    case PANDORA:
      useHeroicPower();
      takeTopsOff([&](int other) { return other != cell; });
      return true;
    case ADONIS:  // one of his own first, then one of the opponent
      useHeroicPower();
      // The record left by the first choice marks the second. Own worker 1 is stored as 8, and an
      // opponent's worker 1 makes it 9.
      if (record().present()) {
        g_.playerStateFlags[owner] |= F_ADONIS;
        record().values[0] |= index;
      } else {
        record() = {{static_cast<int16_t>(index << 3)}, 1};
      }
      return true;
    default:
      return true;
  }
}

void Referee::placeToken(const Action& action) {
  const int cell = action.to;
  const uint32_t word = g_.board[cell];
  const uint32_t token = static_cast<uint32_t>(g_.mover) << S_FLAGS;
  // Drops owner and index without updating pieces, so no worker may stand here.
  const uint32_t bare = word & (M_HEIGHT | M_BUILD_KEEP_FLAGS << S_FLAGS);
  switch (own()) {
    case DAEDALUS:
    case ARIADNE:
      g_.setCell(cell, word | (action.value ? BF_ORTHO : BF_DIAG) << S_FLAGS);
      setCounter(g_.counter(g_.mover) + 1);
      return;
    case KHIONE: {  // the token tells which worker left it
      const uint32_t style = static_cast<uint32_t>(pieceIdx(g_.board[g_.last])) & 3;
      g_.setCell(cell, bare | token | style << S_TOKEN_STYLE << S_FLAGS);
      return;
    }
    case CARYATIDS:
    case CARYATIDS2:  // a block that can move
      setCounter(cell);
      g_.setCell(cell, (word & ~(M_HEIGHT | M_OWNER | M_INDEX)) | token | 1);
      return;
    case CHARYBDIS: {
      // Read before the record is overwritten. If slot 0 is free, the square in slot 1 moves to
      // slot 0 and the new one takes slot 1.
      const int16_t staying = record().values[1 - g_.charybdisFreeToken(g_.mover)];
      record() = {{staying, static_cast<int16_t>(cell)}, 2};
      g_.setCell(cell, bare | token);
      return;
    }
    default:
      g_.setCell(cell, bare | token);
  }
}

// --- Domes that come off again

void Referee::takeDomeOff(int cell) {
  // Asked while the dome is still on; afterwards the height no longer shows a complete tower.
  if (g_.heightAt(cell) == static_cast<int>(COMPLETE_TOWER_HEIGHT)) --g_.completeTowerCount;
  g_.setCell(cell, g_.board[cell] & ~DOME_HEIGHT);
}

bool Referee::putDomeOn(int cell) {
  raise(cell, DOME_HEIGHT, 0);
  if (g_.heightAt(cell) != static_cast<int>(COMPLETE_TOWER_HEIGHT)) return false;
  ++g_.completeTowerCount;
  return chronusVictory();
}

template <class Test>
void Referee::takeTopsOff(Test test) {
  g_.completeTowerCount = 0;
  for (int cell = 0; cell < BOARD_SIZE; ++cell) {
    const uint32_t word = g_.board[cell], height = word & M_HEIGHT;
    // Bare ground and a lone dome stay. Height 3 becomes 2, while a dome on two blocks leaves the
    // two. A worker standing there stays on the lowered square.
    if (height == 0 || height == DOME_HEIGHT || !test(cell) || g_.protectedCell(g_.mover, cell)) continue;
    g_.setCell(cell, word - (height > DOME_HEIGHT ? DOME_HEIGHT : 1));
  }
}

bool Referee::sisyphusPush(const Action& action) {
  const int from = action.from, to = action.to;
  takeDomeOff(to);
  const uint32_t worker = g_.board[from];
  // Forced, so noteStep() doesn't overwrite the counter and climbing to the third level doesn't
  // win by itself.
  occupy(from, worker, to, true);
  vacate(from);
  g_.last = action.to;
  return !putDomeOn(action.third);
}

// --- Things that move

void Referee::moveCaryatids(const Action& action) {
  const uint32_t from = g_.board[action.from], to = g_.board[action.to];
  constexpr uint32_t LASTING = M_BUILD_KEEP_FLAGS << S_FLAGS, TRAITS = M_WORKER_FLAGS << S_FLAGS;
  const uint32_t passenger = Owner(from) != 0 ? from & (M_OWNER | M_INDEX | TRAITS) : 0;
  // The passenger's place is changed directly; without occupy(), nothing that an arrival causes
  // takes place.
  if (passenger != 0) g_.pieces[Owner(from)][pieceIdx(from)] = action.to;
  // Needs a height of at least 1, as the unsigned subtraction would otherwise wrap into the other
  // fields.
  g_.setCell(action.from, ((from & M_HEIGHT) - 1) | (from & LASTING & ~TRAITS));
  g_.setCell(action.to,
             ((to & M_HEIGHT) + 1) | (to & LASTING) | passenger | static_cast<uint32_t>(g_.mover) << S_FLAGS);
  setCounter(action.to);
}

void Referee::moveTalus(const Action& action) {
  constexpr uint32_t BARE = M_HEIGHT | M_BUILD_KEEP_FLAGS << S_FLAGS;
  // A negative square means that there is no earlier one to clear.
  if (action.from >= 0) g_.setCell(action.from, g_.board[action.from] & BARE);
  g_.setCell(action.to, (g_.board[action.to] & BARE) | static_cast<uint32_t>(g_.mover) << S_FLAGS);
  setCounter(action.to);
}

void Referee::setWind(int direction) {
  const int before = directionCells[g_.wind()], now = directionCells[direction];
  // The old mark goes before the new one is set, so choosing the same direction again keeps the
  // mark. Board and global word must agree, because the next call finds the mark through the word.
  g_.setCell(before, g_.board[before] & ~(BF_WIND << S_FLAGS));
  g_.setCell(now, g_.board[now] | BF_WIND << S_FLAGS);
  g_.playerStateFlags[0] = (g_.playerStateFlags[0] & ~M_WIND) | static_cast<uint32_t>(direction) << S_WIND;
}

void Referee::nemesisSwap(const Action& action) {
  const int own0 = action.from, own1 = action.value, to0 = action.to, to1 = action.third;
  const uint32_t worker0 = g_.board[own0], worker1 = g_.board[own1], other0 = g_.board[to0], other1 = g_.board[to1];
  // Each square is both left and entered, so all four words are saved and all squares emptied
  // before anyone arrives; vacating later would remove the newcomers. Here action.value is a
  // square too, that of the second own worker.
  for (int cell : {to0, to1, own0, own1}) vacate(cell);
  occupy(own0, worker0, to0, true);
  occupy(own1, worker1, to1, true);
  occupy(to0, other0, own0, true);
  occupy(to1, other1, own1, true);
}

}  // namespace kelvarion
