#include "app/shell/loading_screen.h"

#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using namespace runtime;

void LoadingScreen::frameStep() {
  constexpr double kPatience = 0.3;
  if (app().sceneHeldFor() >= kPatience && !app().find("LoadingCanvas(Clone)")) app().createFrom("LoadingCanvas");
}

Sequence LoadingRotate::turnOver() {
  object().setLocalScale(0.1f);
  for (;;) {
    // What is below in the pictures is above at first.
    object().setLocalAngles({0, 0, 180});
    for (std::size_t i = 0; i < sands.size(); ++i) sands[i]->opacity = i == 0;
    for (std::size_t i = 0; i + 1 < sands.size(); ++i) {
      // One comes before the other goes, so that the sand never pales.
      tween::opacity(sands[i]->object(), 0, 0.4).curve(ease::inQuad).realTime();
      tween::opacity(sands[i + 1]->object(), 1, 0.4).curve(ease::outQuad).realTime();
      co_await realSeconds(0.4);
    }
    tween::rotateZ(object(), 360, 0.35).curve(ease::inOutBack).realTime();
    co_await realSeconds(0.4);
  }
}

Sequence LoadingText::Animate() {
  for (;;)
    for (const int dots : {1, 2, 3}) {
      object().get<Text>()->text = say("LOADING") + std::string(std::size_t(dots), '.');
      co_await realSeconds(dots == 3 ? 1 : 0.5);
    }
}
