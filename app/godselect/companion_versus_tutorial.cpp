#include "app/godselect/companion_versus_tutorial.h"

#include "app/godselect/character_select_scene.h"
#include "app/shell/film_player.h"

void CompanionVersusTutorial::onShown() {
  OnVideoFinished->add(this, [this] { VideoFinished(); });
}

void CompanionVersusTutorial::onHidden() { OnVideoFinished->remove(this); }

void CompanionVersusTutorial::VideoFinished() {
  if (auto* screen = app().findComponent<CharacterSelectScene>()) screen->TutorialClosed();
}
