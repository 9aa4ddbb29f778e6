#include "tools/dev/panel/engine_turn.h"

#include <array>
#include <memory>
#include <stdexcept>

#include "engine/api/java_api_impl.h"
#include "match/model/orvu_integration.h"
#include "runtime/words.h"

using kelvarion::States;
using legacy::KelvarionGame2;

namespace panel {

namespace {

// The engine counts players from 1; the first one is to move.
int seatOf(const KelvarionGame2& game, int player) { return player == 1 ? game.activeplayer : 1 - game.activeplayer; }
const legacy::Side& sideOf(const KelvarionGame2& game, int player) { return game.side(seatOf(game, player)); }

int cellAt(Square s) { return s.x + 2 + 5 * (s.z + 2); }

std::string powerOf(const legacy::Side& side) {
  const std::string& power = namesOf(side.GodName).playedAs;
  return power.empty() ? "MAN" : power;
}

// The first turn of a match of these gods, wherever their workers stand.
::api::JavaApiImpl newMatch(const KelvarionGame2& game) {
  ::api::JavaApiImpl engine;
  engine.init(::api::SearchType::MOBILE, nullptr, OrvuIntegration::speed(), 5, 8, 0, powerOf(sideOf(game, 1)),
              powerOf(sideOf(game, 2)));
  const auto isSetUp = [&] {
    const States state = engine.currentState->state;
    return state != States::ADD_BUILDER && state != States::SETUP;
  };
  while (engine.getState().winner == 0 && !isSetUp()) engine.applyMove(engine.getAvailableMoves().front().move);
  if (engine.getState().winner != 0) throw std::runtime_error(runtime::say("Gods are not compatible"));
  return engine;
}

int heightOf(int code) {
  constexpr int kDome = 4;
  if (code == legacy::kFullTower) return 3 + kDome;
  return code >= legacy::kDomeOnGround ? code - legacy::kDomeOnGround + kDome : code;
}

// The third worker of Jason's, and Gaea's later ones, stand there because the power has placed them.
void addLateWorkers(KelvarionGame& position, int player, std::size_t typed, std::vector<uint32_t>& workers) {
  using namespace kelvarion;
  uint32_t& word = position.playerStateFlags[std::size_t(player)];
  while (workers.size() < typed && int(workers.size()) < position.workerCount(player)) {
    workers.push_back((workers.front() & ~M_INDEX) | uint32_t(workers.size()) << S_INDEX);
    if (position.powers[std::size_t(player)] == Powers::JASON) word |= F_HERO;
    if (position.powers[std::size_t(player)] != Powers::GAEA) continue;
    word = (word & ~M_COUNT) | uint32_t(workers.size());
    if (int(workers.size()) == position.workerCount(player)) position.playerStateFlags[0] &= ~F_GAEA;
  }
}

// The workers are lifted, the ground is changed, and they come back where they have been typed.
void setUp(KelvarionGame& position, const KelvarionGame2& game) {
  using namespace kelvarion;
  while (position.mover != 1) position.nullMove();  // Bia always begins
  std::array<std::vector<uint32_t>, 3> workers;
  for (const int player : {1, 2})
    for (int8_t& cell : position.pieces[std::size_t(player)]) {
      if (cell < 0) continue;
      const uint32_t word = position.board[std::size_t(cell)];
      workers[std::size_t(player)].push_back(word & M_WORKER_BITS);
      position.setCell(cell, word & ~M_WORKER_BITS);
      cell = -1;
    }
  int built = 0;
  eachSquare([&](Square s) {
    const int cell = cellAt(s), height = heightOf(game.m_Board[s]);
    position.setCell(cell, (position.board[std::size_t(cell)] & ~M_HEIGHT) | uint32_t(height));
    position.completeTowerCount = int8_t(position.completeTowerCount + (height == 7));
    built += height;
  });
  position.turnNumber += built - built % 2;  // openings are thought of in another way
  for (const int player : {1, 2}) {
    const auto& typed = sideOf(game, player).m_Pawns;
    auto& own = workers[std::size_t(player)];
    addLateWorkers(position, player, typed.size(), own);
    if (typed.size() > own.size())
      throw std::runtime_error(runtime::say("{} has {} Workers at most",
                                            {namesOf(sideOf(game, player).GodName).card, std::to_string(own.size())}));
    for (std::size_t i = 0; i < typed.size(); ++i) {
      const int cell = cellAt(typed[i].at);
      position.pieces[std::size_t(player)][i] = int8_t(cell);
      position.setCell(cell, position.board[std::size_t(cell)] | own[i]);
    }
  }
  position.invalidateActions();
}

void readBack(const ::api::StateForApi& state, KelvarionGame2& game) {
  eachSquare([&](Square s) {
    const auto& cell = state.boardCells[std::size_t(s.x + 2)][std::size_t(s.z + 2)];
    game.m_Board[s] = !cell.isDome ? cell.height : cell.height == 7 ? legacy::kFullTower : cell.height + 1;
  });
  for (const int player : {1, 2}) {
    auto& workers = game.side(seatOf(game, player)).m_Pawns;
    workers.clear();
    for (const auto& piece : state.pieces[std::size_t(player)])
      if (const Square at{piece.row - 2, piece.col - 2}; piece.row >= 0) workers.push_back({at, game.m_Board[at]});
  }
}

}  // namespace

EngineTurn playEngineTurn(KelvarionGame2& game, std::string_view level) {
  ::api::JavaApiImpl engine = newMatch(game);
  setUp(*engine.currentState, game);
  engine.initialState = std::make_shared<KelvarionGame>(*engine.currentState);  // what is tried is taken back to here
  engine.history.clear();

  EngineTurn turn;
  ::api::StateForApi state = engine.getState();
  for (const int number = state.turnNumber; state.winner == 0 && state.turnNumber == number;) {
    const std::vector<std::string> steps = OrvuIntegration::bestSteps(engine, level);
    if (steps.empty()) throw std::runtime_error(runtime::say("The engine finds no action"));
    state = engine.applyMove(steps.front());
    turn.steps.push_back({steps.front(), state.stateDescription});
  }
  readBack(state, game);
  if (state.winner > 0) turn.winner = seatOf(game, state.winner);
  return turn;
}

}  // namespace panel
