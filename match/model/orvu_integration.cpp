#include "match/model/orvu_integration.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <functional>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/settings.h"
#include "match/model/computer_player.h"
#include "runtime/jobs.h"

using api::JavaApiImpl;
using api::SearchStrength;
using api::SearchType;
using api::StateForApi;

namespace {

using Steps = std::vector<std::string>;

// --- What the position says

// Heroes have a power for one moment of the match. Its state is one of the player's notes: "Lost,Hero Power=Unused".
bool heroPowerIs(std::string_view state, const StateForApi& position, int player) {
  const std::string notes = "," + position.powerStates[std::size_t(player)] + ",";
  return notes.find(",Hero Power=" + std::string(state) + ",") != std::string::npos;
}
bool canBeHeroic(const StateForApi& position, int player) { return heroPowerIs("Unused", position, player); }

// Of the player's highest worker. Who stands at the top has little left to climb.
int maxAdjustedHeight(const StateForApi& position, int player) {
  int highest = 0;
  for (const api::PiecesForApi& piece : position.pieces[std::size_t(player)]) {
    if (piece.row < 0) continue;
    const int height = position.boardCells[std::size_t(piece.row)][std::size_t(piece.col)].height;
    highest = std::max(highest, height >= 3 ? 1 : height);
  }
  return highest;
}

// Turns of some gods have more actions, so one has to look further.
struct Extra {
  std::string_view power;
  int depth;
};
constexpr Extra kExtraDepth[] = {
    {"Morpheus", 1}, {"Prometheus", 1}, {"Dionysus", 2},    {"Europa_talus", 1}, {"Aeolus", 1},   {"Charybdis", 1},
    {"Nemesis", 1},  {"Poseidon", 2},   {"Terpsichore", 2}, {"Polyphemus", 1},   {"Heracles", 2}, {"Odysseus", 1},
    {"Achilles", 1}, {"Jason", 1},      {"Medea", 1},       {"Theseus", 1},      {"Demeter", 1},  {"Hestia", 1},
    {"Ares", 1},     {"Gaea", 1},       {"Charon", 1},      {"Siren", 1}};

int minDepth(const StateForApi& position) {
  int extra = 0;
  for (const int player : {1, 2}) {
    const auto found = std::ranges::find(kExtraDepth, position.powers[std::size_t(player)], &Extra::power);
    if (found != std::end(kExtraDepth) && !heroPowerIs("Used", position, player)) extra += found->depth;
  }
  return 4 + std::min(extra, 2);
}

bool placesBeforeMaenads(const StateForApi& position) {
  const auto other = std::size_t(3 - position.playerToMove);
  const auto waits = [](const api::PiecesForApi& piece) { return piece.row < 0; };
  return position.powers[other] == "Maenads" && std::ranges::all_of(position.pieces[other], waits);
}

bool standSideBySide(const std::vector<api::PiecesForApi>& workers) {
  for (const api::PiecesForApi& a : workers)
    for (const api::PiecesForApi& b : workers)
      if (&a != &b && a.row >= 0 && b.row >= 0 && std::abs(a.row - b.row) <= 1 && std::abs(a.col - b.col) <= 1)
        return true;
  return false;
}

// --- Searching

class Thinker {
 public:
  explicit Thinker(JavaApiImpl& engine) : engine_(engine) {}

  // Careless players are more careful on the ground than up on the towers, and see the worst of their blunders.
  Steps adaptive(const SearchStrength* strength) {
    const bool careless = strength == SearchStrength::CARELESS;
    if (!careless && strength != SearchStrength::NOVICE) return filtered(strength);
    const std::array<const SearchStrength*, 3> byHeight =
        careless ? std::array{SearchStrength::NOVICE, SearchStrength::CARELESS, SearchStrength::EXTREMELY_CARELESS}
                 : std::array{SearchStrength::NOVICE, SearchStrength::LESS_CARELESS, SearchStrength::CARELESS};
    const StateForApi position = engine_.getState();
    const int player = position.playerToMove;
    const SearchStrength* adapted = byHeight[std::size_t(maxAdjustedHeight(position, player))];
    const Steps steps = filtered(adapted);
    if (adapted->drop <= 0 || stopped() || steps.empty()) return steps;
    return isBlunder(steps.front(), player) ? filtered(SearchStrength::BEGINNER) : steps;
  }

 private:
  bool stopped() const { return engine_.stopToken.stop_requested(); }

  Steps best() {
    const std::string move = engine_.getBestMove().value_or("");
    return move.empty() ? Steps{} : withPlan(move);
  }

  // The move that the search has just chosen, and the rest of the turn as it saw it. Who overlooks things forgets his
  // plan, too. A hero's ends before the step that would spend his power: that one wants a thought of its own.
  Steps withPlan(const std::string& move) {
    Steps steps{move};
    const search::node::Node& root = *engine_.Search->rawRootNode();
    const std::vector<int>& line = root.pvHistory[std::size_t(root.historyDepth)];
    KelvarionGame position(*engine_.currentState);
    const int player = position.getOwner();
    const bool hero = canBeHeroic(StateForApi(position), player);
    if (engine_.drop > 0 || line.empty() || line[0] != position.actionIndex(move)) return steps;
    for (std::size_t next = 1; next < line.size(); ++next) {
      position.applyNthAction(line[next - 1]);
      if (position.isTerminal() || position.getOwner() != player || line[next] >= position.numActions()) break;
      if (hero && spendsPower(position, line[next], player)) break;
      steps.push_back(position.actionDescription(line[next]));
    }
    return steps;
  }

  // Of two workers side by side the Maenads catch one in their first turn. No search sees so far from here.
  Steps apart(int player) {
    std::vector<api::MoveDetails> candidates = engine_.searchMoves();
    if (candidates.empty()) return best();
    std::ranges::stable_sort(candidates.begin() + 1, candidates.end(), std::greater(), &api::MoveDetails::value);
    const auto found = std::ranges::find_if(candidates, [&](const api::MoveDetails& c) {
      return !standSideBySide(engine_.getPositionAfterMove(c.move).pieces[std::size_t(player)]);
    });
    return found == candidates.end() ? best() : Steps{found->move};
  }

  static bool spendsPower(KelvarionGame position, int action, int player) {
    position.applyNthAction(action);
    return !canBeHeroic(StateForApi(position), player);
  }

  void setSearch(const SearchStrength* strength, const StateForApi& position) {
    constexpr int kOpeningTurns = 6;
    if (strength->depth != -1 && position.turnNumber <= kOpeningTurns)
      engine_.setSearch(SearchType::MOBILE, nullptr, 0.5, 8);
    else if (strength->depth == 4)
      engine_.setSearch(SearchType::MOBILE, nullptr, -1, minDepth(position), strength->drop);
    else
      engine_.setSearch(SearchType::MOBILE, strength, -1, -1);
  }

  Steps filtered(const SearchStrength* strength) {
    const StateForApi position = engine_.getState();
    const int player = position.playerToMove;
    setSearch(strength, position);
    if (placesBeforeMaenads(position)) return apart(player);
    if (!canBeHeroic(position, player)) return best();

    // A hero keeps his power for later, unless spending it now is safe. For who has lost there is no later.
    const std::vector<api::MoveDetails> candidates = engine_.searchMoves();
    if (!candidates.empty() && rootValue() < search::PROVEN_LOSS) return {candidates.front().move};
    for (const api::MoveDetails& c : candidates) {
      if (stopped()) return {};
      const bool chosen = &c == &candidates.front();  // after a trial the search knows another position
      if (canBeHeroic(engine_.getPositionAfterMove(c.move), player)) return chosen ? withPlan(c.move) : Steps{c.move};
      if (!losesAfter(c.move, strength, position)) return {c.move};
    }
    return candidates.empty() ? Steps{} : Steps{candidates.front().move};
  }

  // Plays a move for as long as this lives.
  class Trial {
   public:
    explicit Trial(JavaApiImpl& engine) : engine_(engine) {}
    ~Trial() {
      while (applied_-- > 0) engine_.undo();
    }
    Trial(const Trial&) = delete;
    StateForApi apply(const std::string& move) {
      StateForApi after = engine_.applyMove(move);
      ++applied_;
      return after;
    }

   private:
    JavaApiImpl& engine_;
    int applied_ = 0;
  };

  int32_t rootValue() const {
    const auto* root = engine_.Search->rawRootNode();
    return root ? root->value : 0;
  }

  // Is the game lost soon after this move, or won soon by the other?
  bool isBlunder(const std::string& move, int player) {
    Trial trial(engine_);
    const StateForApi after = trial.apply(move);
    if (after.winner != 0) return after.winner != player;
    filtered(SearchStrength::BEGINNER);
    const int32_t value = rootValue();
    const double distance = 1.0 / search::WIN_DILUTION_FACTOR;
    if (after.playerToMove == player)
      return value < search::PROVEN_LOSS && (double(value) - search::LOSS) * distance < 5;
    return value >= search::PROVEN_WIN && (double(search::WIN) - value) * distance < 3;
  }

  // Plays the turn to its end as a beginner would, and looks what comes of it.
  bool losesAfter(const std::string& move, const SearchStrength* strength, const StateForApi& before) {
    Trial trial(engine_);
    StateForApi now = trial.apply(move);
    engine_.setSearch(SearchType::MOBILE, SearchStrength::BEGINNER, -1, -1);
    while (now.winner == 0 && now.turnNumber == before.turnNumber) {
      const std::string next = engine_.getBestMove().value_or("");
      if (stopped() || next.empty()) return false;
      now = trial.apply(next);
    }
    if (now.winner != 0) return now.winner != before.playerToMove;
    setSearch(strength, before);
    engine_.getBestMove();
    const int32_t value = rootValue();
    return now.playerToMove == before.playerToMove ? value < search::PROVEN_LOSS : value >= search::PROVEN_WIN;
  }

  JavaApiImpl& engine_;
};

struct Level {
  std::string_view name;
  const SearchStrength* const* strength;
};
const Level kLevels[] = {{"CPU1", &SearchStrength::CARELESS},
                         {"CPU2", &SearchStrength::NOVICE},
                         {"CPU3", &SearchStrength::COMPETENT},
                         {"CPU4", &SearchStrength::MASTER},
                         {"CPU5", &SearchStrength::EXPERT}};

}  // namespace

std::vector<std::string> OrvuIntegration::bestSteps(JavaApiImpl& engine, std::string_view level, std::stop_token stop) {
  const auto found = std::ranges::find(kLevels, level, &Level::name);
  engine.stopToken = stop;
  // Others who compute at the same time make it slower, not weaker.
  engine.clock = [] { return std::chrono::steady_clock::time_point(runtime::timeComputed()); };
  Steps steps = Thinker(engine).adaptive(found == std::end(kLevels) ? SearchStrength::CARELESS : *found->strength);
  return stop.stop_requested() ? Steps{} : steps;
}

// With it the engine makes a level equally strong everywhere: a slow device thinks longer, a fast one shorter.
double OrvuIntegration::speed() { return computersHurry ? 1e7 : setting::benchmark(); }

std::string OrvuIntegration::quickMove(JavaApiImpl& engine, std::stop_token stop) {
  engine.stopToken = stop;
  engine.setSearch(SearchType::MOBILE, nullptr, 0.1, 2);
  return engine.getBestMove().value_or("");
}
