// The two gods face to face, over the whole screen, before a match begins.
//
// One copy is raised by the screen that starts the match. A second one in the match's scene covers the change of scene:
// it shows at once, slides away when both have been read for long enough or one of them was tapped, and then is `done`,
// which the match waits for. Two devices begin together, so there nobody waits for a reader.
#pragma once

#include <string>
#include <vector>

#include "match/model/curtain.h"
#include "runtime/particles.h"
#include "runtime/widgets.h"

class CharacterSelectVersusPanels : public Curtain {
 public:
  void Enable();
  runtime::Sequence untilSeen();  // after that the match may open
  void Disable() { start(DisableCoroutine()); }
  void goOn();                 // the player has read it
  void BlockRaycasts();        // still unseen, it already catches all taps
  void SetupScene() override;  // the gods of the settings

  void begin() override;

  bool godsAreKnown = false;  // the players have just chosen both from the cards

  // Set by the scene.
  struct Side {
    runtime::Ref<runtime::Picture> back;
    runtime::Ref<runtime::Text> description, name;
  };
  Side player1, player2;
  bool setupOnLoad = false, disableAfterLoad = false;
  std::vector<runtime::Ref<runtime::ParticleSystem>> particles;
  runtime::Ref<runtime::Picture> versusParticle;  // the emblem between them
  runtime::Ref<runtime::Text> hint;               // on a ribbon: what a tap does
  std::vector<runtime::Ref<runtime::Object>> objectsTohide;

 private:
  void show(float opacity, bool takesTaps);
  runtime::Sequence ParticleCoroutine();
  runtime::Sequence DisableCoroutine();
  runtime::Sequence liftNextFrame();
  void beginReading(double readableIn);
  double readingTime() const;
};
