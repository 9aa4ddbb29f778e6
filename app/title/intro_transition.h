// IntroTransition: the title. The first time the publisher's splash, then the flight down to the island: pictures that
// move against each other, clouds that open, and the two main buttons. Then the scenery sways on.
//
// A tap or a key ends splash and flight: the title is there, and its buttons can be pressed.
#pragma once

#include "runtime/app.h"
#include "runtime/particles.h"
#include "runtime/widgets.h"

class CompanionMainMenu;

class IntroTransition : public runtime::Component {
 public:
  // The splash has been shown in this run.
  static inline const runtime::PerApp<bool> ZelmorSplashOver{false};

  template <class T>
  using Given = runtime::Given<T>;
  struct Pictures {  // from the back to the front. The sky stays where it is
    Given<runtime::Object> m_verticalLayer;
    Given<runtime::Object> m_titleSky, m_titleCloudBackHorizon, m_titleCloudBackLeft, m_titleCloudBackRight,
        m_titleWater, m_titleFarIsland, m_titleBoatRight, m_titleBoatLeft, m_titleAphrodite, m_titlePoseidon,
        m_titleIsland, m_titlePoseidonHand, m_titleBoatBottom, m_titleFGGrass, m_titleFGCloudLayer;
    Given<runtime::Object> m_verticalCloudLayer;
  };
  struct Parts {
    Pictures pictures;
    Given<runtime::CanvasGroup> mainButtons, m_minorButtonsLayer;  // both take no taps before they are seen
    Given<runtime::Object> m_btnSinglePlayer, m_btnCompanion;
    Given<runtime::Object> m_btnMusic, m_btnCredits, m_btnAchievements;
    Given<runtime::ParticleSystem> m_psSinglePlayer, m_psCompanion;
    Given<runtime::Object> m_kelvarionLogo, m_zelmorLogo, m_zelmorSplash;
    Given<CompanionMainMenu> m_companionMainMenu;
    bool (*picturesAreMissing)(runtime::App&) = nullptr;
  };
  explicit IntroTransition(Parts parts) : p(std::move(parts)) {}

  void awaken() override;
  void begin() override;
  void frameStep() override;

  bool comesUp() const { return comesUp_; }  // a tap or a key ends that

  void PlayTransition();         // the flight once more
  void PlayReverseTransition();  // up again, above the clouds
  void RunTransitionInstant();   // and there at once

 private:
  runtime::Sequence RunTransition(bool instant);
  runtime::Sequence RunZelmorTransition();
  runtime::Sequence picturesStand();
  runtime::Sequence ReverseTransition();
  runtime::Sequence LoadInitialMusic();
  void fly(bool down, double pace);  // 1: at leisure, 0: at once
  void showButtons(double fade);     // logo and small buttons
  void popUp(runtime::Object& button, double time = 2);
  void setReady(bool);
  void letPress(bool);  // the buttons
  void showTitleNow();
  void sway();

  Parts p;
  bool _skipTransition = false, comesUp_ = false;
  bool narrow_ = false;  // the screen when it was built: its buttons were made for that
  double swaysSince_ = -1, swayed_ = 0;
};
