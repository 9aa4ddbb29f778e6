#include "app/godselect/companion_versus_tutorial.h"

#include "app/godselect/character_select_scene.h"
#include "runtime/app.h"

void CompanionVersusTutorial::onShown() {
  app().event("OnVideoFinished").add(this, [this] { VideoFinished(); });
}

void CompanionVersusTutorial::onHidden() { app().event("OnVideoFinished").remove(this); }

void CompanionVersusTutorial::VideoFinished() {
  if (auto* screen = app().findComponent<CharacterSelectScene>()) screen->TutorialClosed();
}
