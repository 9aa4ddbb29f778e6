// The searches behind the computer players: they find what a full look at every line finds, take a win at once, keep to
// their limits, and can be stopped.
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/api/benchmark.h"
#include "engine/api/java_api_impl.h"
#include "engine/api/search/alpha_beta.h"
#include "engine/foundation/json.h"

namespace api {
namespace {

using Moves = std::vector<std::string>;

const Moves WIN_IN_ONE = {"b2",      "a5",      "d2",      "e5",      "b2->b1",  "Tile-c2", "d2->d1",
                          "Tile-c1", "b1->b2",  "Tile-c1", "d1->d2",  "Tile-c3", "b2->c2",  "Tile-c3",
                          "d2->d3",  "Tile-d2", "c2->c1",  "Tile-d2", "d3->e3",  "Tile-d2"};

class SearchTest : public ::testing::Test {
 protected:
  SearchTest() { KelvarionGame::SetLog(false); }

  static JavaApiImpl newGame(std::string_view power1 = {}, std::string_view power2 = {}, const Moves& moves = {}) {
    JavaApiImpl api;
    api.init(SearchType::MOBILE, SearchStrength::NOVICE, -1, -1, power1, power2);
    api.applyHistory(moves);
    return api;
  }

  // Random moves from the start; begins again when the game ends on the way.
  JavaApiImpl randomPosition(std::string_view power1, std::string_view power2, size_t moves) {
    for (;;) {
      JavaApiImpl api = newGame(power1, power2);
      while (api.getState().winner == 0 && api.history.size() < moves) {
        const auto legal = api.getAvailableMoves();
        api.applyMove(legal[random_.next(static_cast<int>(legal.size()))].move);
      }
      if (api.getState().winner == 0) return api;
    }
  }

  static bool isLegal(const JavaApiImpl& api, const std::optional<std::string>& move) {
    return move && std::ranges::count(api.getAvailableMoves(), *move, &MoveDescriptor::move) > 0;
  }

  orvu::Random random_{3};
};

// Every line to the full depth, without any cleverness.
int32_t lookAtEverything(KelvarionGame& position, int player, int depth, int maxDepth, orvu::Random& random) {
  if (position.isTerminal()) {
    const int result = position.mcScore(player);
    return result > 0   ? search::WIN - depth * search::WIN_DILUTION_FACTOR
           : result < 0 ? search::LOSS + depth * search::WIN_DILUTION_FACTOR
                        : 0;
  }
  if (depth == maxDepth) {
    const auto scores = position.calcHeuristics();
    return scores[player] - scores[3 - player];
  }
  const bool own = position.getOwner() == player;
  int32_t best = own ? search::LOSS : search::WIN;
  for (int action : position.recommendedMoveOrder(random)) {
    KelvarionGame child(position, action);
    const int32_t value = lookAtEverything(child, player, depth + 1, maxDepth, random);
    best = own ? std::max(best, value) : std::min(best, value);
  }
  return best;
}

TEST_F(SearchTest, WithoutAGameThereIsNoMove) {
  JavaApiImpl api;
  EXPECT_EQ(api.getBestMove(), std::nullopt);
  EXPECT_TRUE(api.searchMoves().empty());
}

TEST_F(SearchTest, FindsWhatALookAtEveryLineFinds) {
  const orvu::Map variants[] = {orvu::map(), orvu::map({{"useBounds", true}}), orvu::map({{"useWindowing", true}}),
                                orvu::map({{"overkill", true}, {"fullOrdering", true}}),
                                orvu::map({{"useGameOrder", false}, {"useHistory", false}})};
  for (auto [power1, power2] : {std::pair{"MAN", "MAN"}, {"APOLLO", "MINOTAUR"}, {"ATHENA", "PAN"}}) {
    for (size_t moves : {9, 20, 33, 46}) {
      const JavaApiImpl api = randomPosition(power1, power2, moves);
      KelvarionGame& game = *api.currentState;
      const int32_t expected = lookAtEverything(game, game.mover, 0, 3, random_);
      for (const SearchType* type : {SearchType::MOBILE, SearchType::DESKTOP}) {
        for (const orvu::Map& variant : variants) {
          const auto search = type->getSearch();
          const orvu::Map params = orvu::JSONUtilities::merge(search->Defaults(), variant);
          params->set("searchDepth", 3);
          params->set("maxSearchSecs", -1.0);
          params->set("exitEarlyOnScore", false);
          search->init(params);
          search->search(nullptr, game);
          const auto* root = search->RootNode();
          if (search::isProven(root->value)) {  // may have been found, and left at, before the full depth
            EXPECT_EQ(root->value > 0, expected > 0);
            continue;
          }
          if (type == SearchType::DESKTOP && game.numActions() == 1) continue;  // not searched at all
          EXPECT_EQ(root->value, expected) << power1 << " " << search->ToString() << " after " << moves;
        }
      }
    }
  }
}

TEST_F(SearchTest, EveryStrengthTakesAWinInOne) {
  for (const SearchType* type : {SearchType::MOBILE, SearchType::DESKTOP}) {
    for (const SearchStrength* strength :
         {SearchStrength::EXTREMELY_CARELESS, SearchStrength::CARELESS, SearchStrength::LESS_CARELESS,
          SearchStrength::BEGINNER, SearchStrength::NOVICE, SearchStrength::COMPETENT, SearchStrength::MASTER,
          SearchStrength::EXPERT}) {
      JavaApiImpl api = newGame({}, {}, WIN_IN_ONE);
      api.setSearch(type, strength, -1, -1);
      EXPECT_EQ(api.getBestMove(), "c1->d2") << strength->key;
      EXPECT_EQ(api.Search->rawRootNode()->value, search::WIN - search::WIN_DILUTION_FACTOR);
      const auto moves = api.searchMoves();
      ASSERT_EQ(moves.size(), 8u);
      EXPECT_EQ(moves[0].move, "c1->d2");
      EXPECT_NEAR(moves[0].value, 1, 1e-4);
    }
  }
}

TEST_F(SearchTest, EqualSeedsGiveEqualSearches) {
  JavaApiImpl api = newGame("APOLLO", "PAN", {"b2", "a5", "d2", "e5"});
  auto think = [&](uint32_t seed) {
    api.setSearch(SearchType::MOBILE, SearchStrength::CARELESS, -1, -1);
    api.Search->seed(seed);
    std::string text;
    for (const MoveDetails& move : api.searchMoves()) text += move.move + std::to_string(move.visits) + " ";
    return text;
  };
  const std::string first = think(1);
  EXPECT_EQ(think(1), first);
  EXPECT_NE(think(2), first);
}

// After 300 actions a game is abandoned. Just before, no limit is needed.
TEST_F(SearchTest, EndsWithTheGame) {
  for (const SearchType* type : {SearchType::MOBILE, SearchType::DESKTOP}) {
    JavaApiImpl api = newGame({}, {}, {"b2", "a5", "d2", "e5"});
    api.setSearch(type, nullptr, -1, -1);
    api.currentState->histCount = KelvarionGame::MAX_MOVES - 3;
    EXPECT_TRUE(isLegal(api, api.getBestMove()));
    EXPECT_EQ(api.Search->RootNode()->value, 0);
    EXPECT_EQ(api.Search->Stats().depth, 3);
    api.currentState->histCount = KelvarionGame::MAX_MOVES;
    api.getBestMove();
  }
}

// A clock that stands while others have the processor makes the computer as strong on a busy device.
TEST_F(SearchTest, KeepsItsLimitByTheClockThatIsGiven) {
  JavaApiImpl api = newGame("APOLLO", "PAN", {"b2", "a5", "d2", "e5"});
  for (const int limit : {100, 200}) {
    int time = 0;  // a millisecond each time it is read
    api.clock = [&time] { return std::chrono::steady_clock::time_point(std::chrono::milliseconds(++time)); };
    api.setSearch(SearchType::MOBILE, nullptr, limit / 1000.0, -1);
    EXPECT_TRUE(isLegal(api, api.getBestMove()));
    EXPECT_GT(time, limit / 2);
    EXPECT_LE(time, limit + 5);
  }
}

TEST_F(SearchTest, ClonesThinkAtTheSameTime) {
  JavaApiImpl api = newGame("APOLLO", "HERMES", {"b2", "a5", "d2", "e5"});
  const auto clone = api.clone();
  std::optional<std::string> answer;
  {
    std::jthread other([&] { answer = clone->getBestMove(); });
    EXPECT_TRUE(isLegal(api, api.getBestMove()));
  }
  EXPECT_TRUE(isLegal(api, answer));
}

TEST_F(SearchTest, CanBeStoppedFromAnotherThread) {
  for (const SearchType* type : {SearchType::MOBILE, SearchType::DESKTOP}) {
    JavaApiImpl api = newGame("APOLLO", "PAN", {"b2", "a5", "d2", "e5"});
    api.setSearch(type, nullptr, -1, -1);  // would think for ever
    std::stop_source stop;
    api.stopToken = stop.get_token();
    const std::string before = api.getBackupData();
    std::jthread stopper([&] {
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
      stop.request_stop();
    });
    EXPECT_TRUE(isLegal(api, api.getBestMove()));
    EXPECT_TRUE(isLegal(api, api.getBestMove()));  // at once: it stays stopped
    EXPECT_EQ(api.getBackupData(), before);
  }
}

// Hermes may give up beside other moves when Aphrodite binds him. Out of time, the computer draws one of the others.
TEST_F(SearchTest, NeverGivesUpByLot) {
  int found = 0;
  for (int i = 0; i < 200 && found < 3; ++i) {
    JavaApiImpl api = newGame("HERMES", "APHRODITE");
    while (api.getState().winner == 0 && found < 3) {
      const auto legal = api.getAvailableMoves();
      if (legal.size() > 1 && std::ranges::count(legal, "Resign", &MoveDescriptor::move)) {
        ++found;
        api.setSearch(SearchType::MOBILE, nullptr, 1e-9, -1);
        for (int k = 0; k < 30; ++k) {
          EXPECT_NE(api.getBestMove(), "Resign");
          EXPECT_FALSE(api.Search->IsSearchValid());
        }
      }
      api.applyMove(legal[random_.next(static_cast<int>(legal.size()))].move);
    }
  }
  EXPECT_GT(found, 0);
}

// Follows a search and ends it after some reports.
class Follower : public search::WorkerListener {
 public:
  void startWork(int endPoint) override { log += "start " + std::to_string(endPoint); }
  void reportProgress(int) override {}
  void reportProgress(std::string_view text, const std::vector<int>&, int) override {
    if (text.starts_with("its=")) ++reports;
  }
  void endWork(std::string_view text) override { log += ", " + std::string(text.substr(0, 14)); }
  bool isStopRequested() override { return reports == 2; }

  std::string log;
  int reports = 0;
};

TEST_F(SearchTest, TellsAListener) {
  JavaApiImpl api = newGame({}, {}, {"b2", "a5", "d2", "e5"});
  api.setSearch(SearchType::MOBILE, nullptr, -1, -1);
  Follower follower;
  EXPECT_TRUE(isLegal(api, api.getBestMove(&follower)));
  EXPECT_EQ(follower.log, "start 1000, Selected move ");
  EXPECT_EQ(follower.reports, 2);
}

TEST_F(SearchTest, NamesItsSettings) {
  JavaApiImpl api = newGame();
  EXPECT_EQ(api.Search->ToString(), "Mobileαβ + oqka (depth=4)");
  api.setSearch(SearchType::DESKTOP, nullptr, 0.5, 6);
  EXPECT_EQ(api.Search->ToString(), "αβ + focqBK (depth=6, t=0.5s)");
}

// --- What a search keeps

// The rule in plain words: look on from the key's home until a free slot or the key turns up; a new entry goes home,
// or, if there is no free slot, before its home.
struct SlowTable {
  explicit SlowTable(int size) : slots(size_t{1} << size) {}

  int& count(uint64_t key) {
    ++requests;
    const size_t last = slots.size() - 1, home = key & last, stop = (home - 1) & last;
    size_t slot = home;
    for (; slot != stop && slots[slot].used; slot = (slot + 1) & last) {
      if (slots[slot].key == key) return slots[slot].count;
      ++misses;
    }
    if (slot != stop) slot = home;
    ++records;
    slots[slot] = {true, key, 0};
    return slots[slot].count;
  }

  struct Slot {
    bool used = false;
    uint64_t key = 0;
    int count = 0;
  };
  std::vector<Slot> slots;
  int requests = 0, misses = 0, records = 0;
};

TEST(HashTable, KeepsTheSameEntriesAsTheSlowRule) {
  orvu::Random random(1);
  for (int size : {1, 4, 7, 10}) {
    for (int keys : {10, 1000, 20000}) {  // far from full, nearly full, full
      SlowTable slow(size);
      search::hash::HashTable<search::hash::ABMoveHashEntry> table(size);
      std::vector<uint64_t> known(keys);
      for (uint64_t& key : known) key = random.getLong();
      for (int i = 0; i < 50000; ++i) {
        const uint64_t key = known[random.next(keys)];
        ASSERT_EQ(table.getOrCreate(key).histValue++, slow.count(key)++);
      }
      EXPECT_EQ(table.report(), "HashTable misses: " + std::to_string(slow.misses) + ", requests: " +
                                    std::to_string(slow.requests) + ", records: " + std::to_string(slow.records));
    }
  }
}

TEST(Node, DescribesItsValue) {
  search::node::Node root(1, nullptr, 0, 3);
  root.setValue(0, 0, search::LOSS, search::WIN);
  root.setValue(5, 1, search::LOSS, search::WIN);
  EXPECT_EQ(root.numShifts, 1);
  EXPECT_EQ(root.valueDescription().substr(0, 2), "53");
  root.setValue(search::WIN - 200000, 2, search::LOSS, search::WIN);
  EXPECT_EQ(root.valueDescription(), "Win in 1 h=[5,w2,]");
  EXPECT_EQ(root.conciseDescription(1), "99%");
  EXPECT_EQ(root.conciseDescription(2), "0%");
  root.setValue(search::LOSS + 300000, 150, search::LOSS, search::WIN);
  EXPECT_EQ(root.valueHistory.size(), 200u);
  EXPECT_EQ(root.meanValue(), search::node::meanValue(search::LOSS + 300000));

  for (auto [value, mean] : {std::pair{0, 0.f}, {search::WIN, 1.f}, {search::LOSS, -1.f}, {-search::WIN, -1.f}}) {
    EXPECT_EQ(search::node::meanValue(value), mean);
  }
}

TEST(Reports, SummariseAnAction) {
  using search::node::NodeStats;
  search::node::Node node(1, nullptr, 4, 0);
  node.setValue(search::WIN, 0, 0, 0);
  EXPECT_EQ(NodeStats(node, "c3").evaluationSummary(1, 2), "win");
  EXPECT_EQ(NodeStats(node, "c3").evaluationSummary(2, 2), "loss");
  EXPECT_EQ(NodeStats(node, "c3").knownValue(), 1);
  node.setValue(search::LOSS, 0, 0, 0);
  EXPECT_EQ(NodeStats(node, "c3").evaluationSummary(1, 2), "loss");
  EXPECT_EQ(NodeStats(node, "c3").evaluationSummary(2, 2).substr(0, 17), "joint win (#2#3#4");
  EXPECT_EQ(NodeStats(node, "c3").knownValue(), -1);
  node.setValue(0, 0, 0, 0);
  EXPECT_EQ(NodeStats(node, "c3").evaluationSummary(2, 2), "50%");

  for (auto [its, text] : {std::pair{1023, "1023"}, {1024, "1K"}, {(1 << 20) - 1, "1023K"}, {1 << 20, "1M"}}) {
    EXPECT_EQ(search::util::itsDescription(its), text);
  }
}

// The fastest and the slowest quarter of the samples don't count.
TEST(DeviceSpeed, IsCountedByTheClockThatIsGiven) {
  int readings = 0;  // two a sample; the n-th sample takes n ms
  benchmark::Benchmark speed([&readings] {
    const int sample = readings++ / 2 + 1;
    return std::chrono::microseconds(readings % 2 ? 0 : sample * 1000);
  });
  speed.run(SearchType::MOBILE, 8, 2, "MAN", "MAN");
  EXPECT_EQ(readings, 16);
  EXPECT_EQ(speed.iters, 4 * 20);
  EXPECT_EQ(speed.micros, (3 + 4 + 5 + 6) * 1000);
  EXPECT_DOUBLE_EQ(speed.itersPerSec(), 80 / 0.018);
}

}  // namespace
}  // namespace api
