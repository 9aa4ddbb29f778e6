#include "presentation/sounds.h"

#include "match/catalogue/settings.h"
#include "runtime/app.h"
#include "runtime/sound.h"
#include "runtime/store.h"

bool soundIsReady() { return runtime::App::current().store().text("FMODLoad") == "True"; }

void playEffect(std::string_view event) {
  if (soundIsReady() && !effectsAreSilent) runtime::App::current().sound().play(event, setting::soundVolume());
}
