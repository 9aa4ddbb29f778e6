// What a search needs to know of a game, and how games end.
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace orvu {

// A position that can be copied, asked for its legal actions, changed by one of them, and judged when it is over.
// Players are numbered from 1; actions go by their index in the list, or by their text in any letter case.
template <class T>
concept Domain = std::copyable<T> && requires(T game, const T constant, int n, std::string_view text) {
  { constant.numAgents() } -> std::same_as<int>;
  { constant.getOwner() } -> std::same_as<int>;  // the player to act
  { constant.getPlayerName(n) } -> std::same_as<std::string>;
  { constant.getInitialStateDescription() } -> std::same_as<std::string>;
  { game.stateDescription() } -> std::same_as<std::string>;

  { game.numActions() } -> std::same_as<int>;
  { game.actionDescription(n) } -> std::same_as<std::string>;
  { game.actionIndex(text) } -> std::same_as<int>;  // -1 if it isn't legal
  game.generateActions()[n];
  game.applyNthAction(n);
  game.applyAction(text);                          // throws if it isn't legal
  { game.tryAction(text) } -> std::same_as<bool>;  // false, and nothing changed, if it isn't legal

  { game.isTerminal() } -> std::same_as<bool>;
  { constant.mcScore(n) } -> std::same_as<int>;  // MC_WIN, MC_LOSS or MC_DRAW
  { constant.historyCount() } -> std::same_as<int>;
  constant.actionHistory()[n];
  { constant.Hash() } -> std::same_as<int64_t>;
  { game.actionHash(n) } -> std::same_as<int64_t>;  // of the position after it
};

// A domain that can also judge positions that aren't over.
template <class T>
concept Heuristics = requires(T game, const T constant, int player) {
  { constant.calcHeuristics()[player] } -> std::convertible_to<int>;  // larger is better for that player
  { constant.isStable() } -> std::same_as<bool>;                      // may be judged as it stands
  game.nullMove();                                                    // gives up the rest of the turn
};

namespace Game {

inline constexpr int EMPTY = 0;
inline constexpr int PLAYER_1 = 1, WHITE = 1;
inline constexpr int PLAYER_2 = 2, BLACK = 2;

// What a game's `winner` holds when it isn't a player.
inline constexpr int STILL_PLAYING = 0;
inline constexpr int ALL_DRAW = -1;
inline constexpr int ALL_WIN = -2;
inline constexpr int ALL_LOSE = -3;
inline constexpr int ABANDONED = -4;  // too long, or an action failed
inline constexpr int OTHER = -5;
inline constexpr int DRAW_REPETITION = -6;

// By minus that code.
inline constexpr std::array<std::string_view, 7> STATE_DESCRIPTIONS{
    "Draw", "Draw", "All win", "All lose", "Game abandoned", "Mixed state", "Draw by repetition"};

}  // namespace Game
}  // namespace orvu
