/*
 * Brings the rules engine to a random position in a match, copies it onto the earlier computer
 * player's board, and works out which boards the engine allows after one turn. The engine leads:
 * moves are made only there, and `follow` then rebuilds `legal` and `game` from its state, so it
 * has to run after the last move. Both versions of `written` give the same text for the same
 * board, two characters a square, so that the two sides can be compared. The search for one turn
 * runs on clones and leaves the engine where it is.
 */
#include "engine_position.h"

#include <algorithm>

using legacy::KelvarionGame2;

namespace {

// Squares run from -2 to 2 and the engine's cells from 0 to 4, hence + 2. A worker of player 1 on
// level 2 gives "2a", a dome "4 ".
std::string written(const ::api::JavaApiImpl& engine) {
  const ::api::StateForApi state = engine.getState();
  std::string text;
  eachSquare([&](Square s) {
    const auto& cell = state.boardCells[std::size_t(s.x + 2)][std::size_t(s.z + 2)];
    text += char('0' + (cell.isDome ? 4 : cell.height));
    text += " abc"[cell.owner];
  });
  return text;
}

// Ways to lose at once are left out: nobody looks for them.
void collect(const ::api::JavaApiImpl& engine, const ::api::StateForApi& start, std::set<std::string>& seen,
             std::set<std::string>& found) {
  const ::api::StateForApi state = engine.getState();
  if (state.winner == start.playerToMove || (state.winner == 0 && state.turnNumber != start.turnNumber))
    found.insert(written(engine));
  if (state.winner != 0 || state.turnNumber != start.turnNumber) return;
  const auto actions = engine.getAvailableMoves();
  // The same board can come up with different steps still open, so the key also holds the state's
  // description, the moves on offer and the length of the history.
  std::string position = written(engine) + state.stateDescription;
  for (const auto& action : actions) position += action.move + " ";
  if (!seen.insert(position + std::to_string(engine.history.size())).second) return;
  for (const auto& action : actions) {
    const auto next = engine.clone();
    next->applyMove(action.move);
    collect(*next, start, seen, found);
  }
}

}  // namespace

std::string written(const KelvarionGame2& game) {
  std::string text;
  eachSquare([&](Square s) {
    text += char('0' + std::min(game.m_Board[s], legacy::kFullTower));
    text += " abc"[game.WhoIsThisPawnOwner(s) + 1];
  });
  return text;
}

EnginePosition::EnginePosition(God first, God second, int turns, std::mt19937& chance) : gods_{first, second} {
  KelvarionGame::log = false;
  do {
    start();
    while (engine.getState().winner == 0 && engine.getState().turnNumber < turns) playAnything(chance);
  } while (engine.getState().winner != 0);
  follow();
}

void EnginePosition::start() {
  engine.init(::api::SearchType::MOBILE, nullptr, 300, 5, 8, 0, namesOf(gods_[0]).enginePower,
              namesOf(gods_[1]).enginePower);
}

// Needs at least one move on offer, since a remainder by zero is undefined; callers start a new
// match once somebody has won.
void EnginePosition::playAnything(std::mt19937& chance) {
  const auto actions = engine.getAvailableMoves();
  engine.applyMove(actions[chance() % actions.size()].move);
}

void EnginePosition::playUntil(ActionKind kind, std::mt19937& chance) {
  while (!LegalActions(engine).any(kind)) {
    if (engine.getState().winner != 0) start();
    playAnything(chance);
  }
  follow();
}

void EnginePosition::follow() {
  game = {};
  const ::api::StateForApi state = engine.getState();
  legal = LegalActions(engine);
  // The game points at this object's own list, so copies of the game are good only while this
  // object lives.
  game.offered = &legal;
  game.activeplayer = game.thinker = state.playerToMove - 1;
  game.m_Players = {{gods_[0], gods_[0], {}}, {gods_[1], gods_[1], {}}};
  for (const int player : {0, 1}) {
    const std::string& power = state.powerStates[std::size_t(player + 1)];
    const auto says = [&](std::string_view text) { return power.find(text) != std::string::npos; };
    // This empties the whole side, so it comes before the workers are added; the tokens below go
    // by the god that is left.
    if (says("Used")) game.side(player) = {};  // a power that is spent is none any more
    game.GodAthenaSteppedUp[std::size_t(player)] = says("Moved up last turn");
    constexpr std::string_view kWind = "Wind Direction=";
    if (!says(kWind)) continue;
    const Square wind = OrientWindInverse(power.substr(power.find(kWind) + kWind.size()));
    game.GodAeolusBlockedx = -wind.x, game.GodAeolusBlockedz = -wind.z;  // nobody walks against it
  }
  eachSquare([&](Square s) {
    const auto& cell = state.boardCells[std::size_t(s.x + 2)][std::size_t(s.z + 2)];
    game.m_Board[s] = cell.isDome ? 4 : cell.height;
    for (const int owner : {0, 1}) {
      if (cell.tokensAsCSV.find(std::to_string(owner + 1) + "=") == std::string::npos) continue;
      const God god = game.side(owner).GodName;
      if (god == God::Clio) game.InspirationTokenPosition[std::size_t(owner)].push_back(s);
      if (god == God::Charybdis) game.WhirpoolTokenPosition[std::size_t(owner)].push_back(s);
      if (god == God::EuropaTalus) game.TalusTokenPosition.push_back({s, owner});
    }
  });
  // Levels are read from m_Board, so the squares must be filled first. A piece with a negative row
  // is left out.
  for (const int player : {0, 1})
    for (const auto& piece : state.pieces[std::size_t(player + 1)])
      if (piece.row >= 0) {
        const Square at = squareOf(piece.cell);
        game.side(player).m_Pawns.push_back({at, game.m_Board[at]});
      }
}

std::set<std::string> EnginePosition::afterOneTurn() const {
  std::set<std::string> seen, found;
  collect(engine, engine.getState(), seen, found);
  return found;
}
