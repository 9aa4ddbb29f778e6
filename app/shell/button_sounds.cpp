#include "app/shell/button_sounds.h"

#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/input.h"

void ButtonSounds::begin() {
  app().input().clicked.add(this, [this] {
    if (app().sound().latest() == before_) playClick();
  });
}

void ButtonSounds::lateFrameStep() { before_ = app().sound().latest(); }

void ButtonSounds::onDestroyed() { app().input().clicked.remove(this); }
