// A component that writes down which of its hooks run, for tests on their order.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "runtime/driver.h"

namespace runtime {

using Lines = std::vector<std::string>;

struct Teller : Component {
  Teller(Lines& l, std::string n) : lines(l), name(std::move(n)) {}
  void awaken() override { tell("awaken"); }
  void begin() override { tell("begin"); }
  void frameStep() override { tell("frameStep"); }
  void lateFrameStep() override { tell("lateFrameStep"); }
  void drawOverlay() override { tell("drawOverlay"); }
  void onShown() override { tell("onShown"); }
  void onHidden() override { tell("onHidden"); }
  void onDestroyed() override { tell("onDestroyed"); }
  void onQuit() override { tell("onQuit"); }
  void onPauseChanged(bool paused) override { tell(paused ? "paused" : "resumed"); }
  void onPointerDown() override { tell("onPointerDown"); }
  void onPointerUp() override { tell("onPointerUp"); }
  void onPointerEnter() override { tell("onPointerEnter"); }
  void onPointerExit() override { tell("onPointerExit"); }

  // Tells, then does what the test wants to happen in this hook.
  void tell(const std::string& hook) {
    lines.push_back(name.empty() ? hook : name + " " + hook);
    if (const auto found = then.find(hook); found != then.end()) found->second();
  }
  std::map<std::string, std::function<void()>> then;
  Lines& lines;
  std::string name;
};

// What was told since the last call.
inline Lines taken(Lines& lines) { return std::exchange(lines, {}); }

}  // namespace runtime
