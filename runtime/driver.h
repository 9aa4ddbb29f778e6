// Driver: plays an app without a window, on its own clock, as a player would. For tests.
//
//   Driver game;
//   game.app().addScene(...);
//   game.open("MenuMultiplayer");
//   game.tap("btnPause");
//   game.run(0.5);
//   EXPECT_EQ(game.text("Title"), "PAUSE");
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "runtime/app.h"

namespace runtime {

class Driver {
 public:
  explicit Driver(AppOptions = {.randomSeed = 1});
  App& app() { return *app_; }

  void open(std::string_view scene);  // loads it and runs its first frame
  void frames(int count = 1);         // 60 a second
  void run(double seconds);
  bool runUntil(const std::function<bool()>& condition, double longest = 60);  // false: time was up
  double frameLength = 1.0 / 60;

  // Taps go through the same input as a player's: what covers the widget gets them (and is logged). False: nothing
  // there takes taps. A hidden object can't be tapped: std::runtime_error.
  bool tap(std::string_view object);
  bool tapAt(Vec2 screenPoint);
  bool tapWorld(Vec3 worldPoint);
  void drag(Vec2 from, Vec2 to, int frames = 10);
  void type(std::string_view utf8);
  void key(std::string_view name);

  Object& object(std::string_view name);      // throws std::runtime_error when it isn't there
  std::string text(std::string_view object);  // of the text on it or below it
  bool shown(std::string_view object);        // active, and not faded out by a group
  void picture(const std::filesystem::path& file, int width = 1280, int height = 720);

 private:
  std::unique_ptr<App> app_;
};

}  // namespace runtime
