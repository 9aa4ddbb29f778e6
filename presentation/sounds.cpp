#include "presentation/sounds.h"

#include "match/catalogue/settings.h"
#include "presentation/speaker.h"
#include "runtime/app.h"
#include "runtime/running.h"
#include "runtime/sound.h"
#include "runtime/store.h"

bool soundIsReady() { return runtime::App::current().store().text("FMODLoad") == "True"; }

void playEffect(std::string_view event) {
  if (effectsAreSilent) return;
  runtime::App& heard = speaker.get() ? *speaker.get() : runtime::App::current();
  const runtime::Running there(heard);
  if (soundIsReady()) heard.sound().play(event, setting::soundVolume());
}
