// The engine's door. One facade holds one game: its start, its position, the moves between them, and the search that
// plays the computer's moves. Moves, squares and powers go in and out as text.
//
//   api::JavaApiImpl engine;
//   engine.init(api::SearchType::MOBILE, api::SearchStrength::MASTER, -1, -1, "APOLLO", "PAN");
//   engine.applyMove("c3");
//   std::optional<std::string> answer = engine.getBestMove();
//
// A facade belongs to one thread at a time. Whoever wants to think or to try something takes a clone.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

#include "engine/api/language.h"
#include "engine/api/records.h"
#include "engine/api/search/search.h"
#include "engine/rules/kelvarion_game.h"

namespace api {

using language::SearchStrength;
using language::SearchType;

// Where the match keeps the answers of mustLoseThisTurn, which are dear and asked for often.
struct MustLoseCache {
  std::function<std::optional<bool>()> find;  // the answer for the match's position, if it is known
  std::function<void(bool)> add;
};

class JavaApiImpl {
 public:
  static constexpr double BASELINE_ITERS_PER_SEC = 300;  // speed of the device for which the strengths' times are meant
  static constexpr double SHORTEST_SEARCH = 0.01;        // seconds, on however fast a device
  static constexpr std::string_view VERSION = "v.119";

  JavaApiImpl();
  virtual ~JavaApiImpl();
  JavaApiImpl(JavaApiImpl&&) noexcept;
  JavaApiImpl& operator=(JavaApiImpl&&) noexcept;

  // The same game at the same point, with the same settings. Its searches draw their own random numbers; the cache of
  // must-lose answers and the stop token stay behind.
  std::unique_ptr<JavaApiImpl> clone() const;

  // --- Setting up. Both powers none or empty: a game without gods; one of them: that player is "MAN".
  // itersPerSec is the device's speed, as measured by the benchmark; not above 0 = unknown.
  StateForApi init(const SearchType*, const SearchStrength*, double itersPerSec, double secsOverride, int depthOverride,
                   int dropOverride, std::string_view optionalPower1 = {}, std::string_view optionalPower2 = {});
  StateForApi init(const SearchType*, const SearchStrength*, double secsOverride, int depthOverride,
                   std::string_view optionalPower1 = {}, std::string_view optionalPower2 = {});

  // A strength brings its own limits. Without one (nullptr) the overrides hold: seconds and depth, -1 = no limit, and
  // the percentage of moves that are overlooked.
  void setSearch(const SearchType*, const SearchStrength*, double secsOverride, int depthOverride,
                 int dropOverride = 0);

  // --- Playing. A move that isn't legal throws NotSupportedException and changes nothing.
  StateForApi applyMove(std::string_view move);
  StateForApi undo();
  StateForApi undoWholeTurn();  // to the first position of the turn
  StateForApi redo();
  StateForApi applyHistory(const std::vector<std::string>& moves);  // from the start position on

  // --- Asking
  StateForApi getState() const;
  StateForApi getPositionAfterMove(std::string_view move) const;
  std::vector<MoveDescriptor> getAvailableMoves() const;  // in the order of the rules; none on any error
  const std::vector<std::string>& getHistory() const { return history; }

  // How a path that begins with movePrefix ("c3", "c3->d4") can go on.
  IncrementalMovesForApi getIncrementalMoves(int player, std::string_view movePrefix) const;
  bool mustLoseThisTurn() const;  // whatever the player to move does
  MustLoseCache mustLoseCache;

  // --- Thinking. Takes as long as the settings allow. Another thread may end it at any moment through the stop token;
  // then the best move so far counts.
  std::optional<std::string> getBestMove(search::WorkerListener* = nullptr);  // none on any error
  std::vector<MoveDetails> searchMoves(search::WorkerListener* = nullptr);    // the best move first
  std::stop_token stopToken;
  search::Clock clock;  // for the time limits of searches that are set from now on; none: the usual one

  // --- Saving
  std::string getBackupData() const;
  StateForApi restore(std::string_view jsonString);

  // --- Powers
  static std::vector<std::string> getPowerList();
  static std::optional<PowerDetailsForApi> getPowerDetails(std::string_view powerName);
  static std::vector<std::string> getBalancedPowerCombination(std::string_view filter, double minUnfair,
                                                              double maxUnfair, int64_t seed);
  static std::string validatePowerCombination(const std::vector<std::string>& powerList);  // "" = allowed

  static std::string getVersion() { return std::string(VERSION); }
  void unlock(std::string_view token) { unlockTokens.emplace_back(token); }

  // --- The game itself, to read. All but the lists are missing until init.
  std::vector<std::string> history;       // moves played since the start, as they were given
  std::vector<std::string> redoBuffer;    // moves taken back, the latest last
  std::vector<std::string> unlockTokens;  // carried along in saved games
  std::shared_ptr<const KelvarionGame> initialState;
  std::unique_ptr<KelvarionGame> currentState;
  std::unique_ptr<search::Search> Search;
  const SearchType* searchType = nullptr;
  const SearchStrength* searchStrength = nullptr;  // none when depth and time were given
  int depth = -1;
  int drop = 0;
  double secs = -1;
  double timeRatio = 1;             // what the device's speed makes of a strength's time
  double ips = -1;                  // that speed
  std::vector<std::string> powers;  // as given to init, or none

 private:
  KelvarionGame& game() const;  // throws before init
  void startSearch(const SearchType* type, double maxSecs, int maxDepth, int dropPercentage);
  void resetToInitialState();
  void takeBack();
  void apply(KelvarionGame& state, std::string_view move) const;
};

}  // namespace api
