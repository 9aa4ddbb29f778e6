// Glory that flies over the screen, one coin a point: to the meter when it is earned, from the pause menu's meter to
// the restart button when it is spent. The balance itself: match/catalogue/glory.h.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "runtime/app.h"
#include "runtime/path.h"
#include "runtime/widgets.h"

// One coin: it flashes, flies, lands with another flash, and is gone.
class GloryAnimationPip : public runtime::Component {
 public:
  enum class Pace { Even, Uneven };
  void Animate(runtime::Path way, Pace, std::function<void()> landed);

 private:
  runtime::Sequence AnimateCoroutine(std::function<void()> landed);
  runtime::Sequence flash();
};

// After a public online match: what it has earned. The points are the player's before he reads of them; the meter shows
// each one when it lands.
class OnlineGloryRewardMessagePopup : public runtime::Component {
 public:
  explicit OnlineGloryRewardMessagePopup(runtime::Text& text) : message(text) {}
  static inline const runtime::PerApp<int> UnderWay{0};  // earned, and not on the meter yet
  void Init(int amountGlory);
  void ContinuePressed();
  void onDestroyed() override { UnderWay = 0; }

 private:
  runtime::Sequence FinishCoroutine();
  void sendPip(runtime::Vec3 meter);
  runtime::Ref<runtime::Text> message;
  int _glory = 0;
  bool _finished = false;
};

// The points that a restart costs leave the meter and fly to its button.
class OdysseyGloryAnimation : public runtime::Component {
 public:
  explicit OdysseyGloryAnimation(runtime::CanvasGroup& ground) : m_BG(ground) {}
  void Init(const runtime::Object& target, int startPip, int numPips, const runtime::Object& pipPlaces);

 private:
  runtime::Sequence Animate(runtime::Vec3 target);
  runtime::Ref<runtime::CanvasGroup> m_BG;
  std::vector<runtime::Ref<GloryAnimationPip>> _pips;
  bool _init = false;
};
