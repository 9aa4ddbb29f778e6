// The loading screen: it covers a change of screens that takes long, because a host has yet to stop or another device
// isn't ready. When a match begins, both gods are seen on it.
#pragma once

#include <vector>

#include "runtime/widgets.h"

// Lives as long as the game and raises the screen, 0.3 seconds after the change could have happened. The next scene
// then replaces it with the old one.
class LoadingScreen : public runtime::Component {
 public:
  void frameStep() override;
};

// An hourglass that turns whenever it has run out.
class LoadingRotate : public runtime::Component {
 public:
  explicit LoadingRotate(std::vector<runtime::Ref<runtime::CanvasGroup>> pictures) : sands(std::move(pictures)) {}
  void onShown() override { start(turnOver()); }

 private:
  runtime::Sequence turnOver();
  std::vector<runtime::Ref<runtime::CanvasGroup>> sands;  // one after the other, as the sand runs
};

// "LOADING" with one to three dots.
class LoadingText : public runtime::Component {
 public:
  void begin() override { start(Animate()); }

 private:
  runtime::Sequence Animate();
};
