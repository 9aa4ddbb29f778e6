// A match as it runs in the game, without a window.
//
//   MatchTable match({God::Pan}, {God::Mortal, "CPU3"});
//   match.tap({0, 0});
//   match.rest();
//
// Players act by taps and buttons only, and every frame is one of the game's. TapPlayer plays whole actions so.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "match/game_manager.h"
#include "runtime/app.h"
#include "tools/dev/replay/finger.h"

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
  double frameTime = 1.0 / 20;
  std::function<void()> meanwhile;  // in each frame, before it: another device
  // Until nothing moves and nobody's hourglass runs, the next player's turn included. False: it never came to rest.
  bool rest();
  void letThink();  // the computer does so in a thread of its own, which needs its time

  void run(runtime::Sequence);  // frames until it has ended; what it throws arrives here

  // With the finger: the worker who stands there, or else the square.
  void tap(Square s) { run(finger_->tap(s)); }
  void touch(runtime::Vec2 screenPoint) { run(finger_->touch(screenPoint)); }
  std::optional<runtime::Vec2> visiblePoint(Square s) { return finger_->visiblePoint(s); }
  void look(runtime::Vec2 angles) { finger_->look(angles); }
  replay::Finger& finger() { return *finger_; }
  bool press(std::string_view button);  // false: it isn't offered
  bool offers(std::string_view button) const;

  void open();            // the scene anew, with another match
  void sitDown();         // at the match that a screen has opened
  void hurryComputers();  // another match, in which they take no time to speak of

 private:
  int seed_;
  std::unique_ptr<replay::Finger> finger_;
};
