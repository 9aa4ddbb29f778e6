// A match as it runs in the game, without a window.
//
//   MatchTable match({God::Pan}, {God::Mortal, "CPU3"});
//   match.tap({0, 0});
//   match.rest();
//
// Players act by taps and buttons only, and every frame is one of the game's. TapPlayer plays whole actions so.
#pragma once

#include <functional>
#include <optional>
#include <random>
#include <string>
#include <string_view>

#include "match/game_manager.h"
#include "runtime/app.h"

struct Chair {
  God god = God::Mortal;
  std::string player = "Human";  // or "CPU1" to "CPU5"
};

class MatchTable {
 public:
  // The log is written when there is a folder for it.
  explicit MatchTable(Chair first = {}, Chair second = {}, int seed = 1, const std::string& dataFolder = "");

  runtime::App app;
  GameManager* gm = nullptr;

  void frames(int count = 1);
  std::function<void()> meanwhile;  // in each frame, before it: another device
  // Until nothing moves and nobody's hourglass runs, the next player's turn included. False: it never came to rest.
  bool rest();
  void letThink();  // the computer does so in a thread of its own, which needs its time

  // Touches the worker who stands there, or else the square, at some point where it can be seen. Turns the view when
  // there is none.
  void tap(Square);
  void touch(runtime::Vec2 screenPoint);
  std::optional<runtime::Vec2> visiblePoint(Square);  // in the present view, another one each time
  void look(runtime::Vec2 angles);                    // down and round; the match begins at (0, -75)
  bool press(std::string_view button);                // false: it isn't offered
  bool offers(std::string_view button) const;

  void open();            // the scene anew, with another match
  void hurryComputers();  // another match, in which they take no time to speak of

 private:
  runtime::Vec3 view() const;
  runtime::Vec3 view_;  // as it was left
  std::mt19937 aim_;
};
