// What the player sees when he has won something on the map, and what the reward icons of a challenge tell. All of them
// remove themselves. What is won is stored before any of it shows.
#pragma once

#include <string>
#include <vector>

#include "match/catalogue/gods.h"
#include "runtime/widgets.h"

// Tells in a sentence what a match earns.
class OdysseyRewardPopup : public runtime::Component {
 public:
  enum MessageType { Route, God, Trophy, Free };
  explicit OdysseyRewardPopup(runtime::Text& text) : message(text) {}
  void Init(MessageType, const std::string& godOrText);
  void ContinuePressed();

 private:
  runtime::Sequence leave();
  runtime::Ref<runtime::Text> message;
  bool _finished = false;
};

// The trophy rises, shines, and flies onto its island. A touch ends it: the trophy has arrived then.
class OdysseyTrophyVictory : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::CanvasGroup> m_BG, m_Glow;
    runtime::Given<runtime::Picture> m_TrophyImage;
  };
  explicit OdysseyTrophyVictory(Parts parts) : p(std::move(parts)) {}
  void Init(const runtime::Object& island) { start(Animate(&island)); }
  void frameStep() override;

 private:
  Parts p;
  runtime::Sequence Animate(runtime::Ref<const runtime::Object> island);
};

// Confetti, in bursts, as long as it is asked for.
class GodUnlockedParticles : public runtime::Component {
 public:
  void StartAnimation() { start(burst()); }
  void StopAnimation() { stopSequences(); }

 private:
  runtime::Sequence burst();
};
class GodUnlockedParticle : public runtime::Component {
 public:
  void begin() override { start(fly()); }

 private:
  runtime::Sequence fly();
};

// A god can be chosen from now on.
class GodUnlockPopup : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::CanvasGroup> backing;
    runtime::Given<runtime::Object> container;
    runtime::Given<runtime::Text> title, titleShadow, name;
    runtime::Given<runtime::Picture> portrait;
    runtime::Given<runtime::CanvasGroup> close;
    std::vector<runtime::Ref<GodUnlockedParticles>> particles;
  };
  explicit GodUnlockPopup(Parts parts) : p(std::move(parts)) {}
  void Init(God);
  void ClosePressed();

 private:
  runtime::Sequence open();
  runtime::Sequence leave();
  Parts p;
  bool closing_ = false;
};
