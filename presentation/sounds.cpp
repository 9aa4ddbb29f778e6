#include "presentation/sounds.h"

#include <utility>

#include "match/catalogue/settings.h"
#include "presentation/speaker.h"
#include "runtime/app.h"
#include "runtime/running.h"
#include "runtime/sound.h"
#include "runtime/store.h"

bool soundIsReady() { return runtime::App::current().store().text("FMODLoad") == "True"; }

namespace {
const runtime::PerApp<std::string_view> waiting{""};
}

void playOnLanding(std::string_view event) { waiting = event; }

void touchGround() {
  ++landings.get();
  const std::string_view event = std::exchange(waiting.get(), {});
  if (!event.empty()) playEffect(event);
}

void playEffect(std::string_view event) {
  if (effectsAreSilent) return;
  runtime::App& heard = speaker.get() ? *speaker.get() : runtime::App::current();
  const runtime::Running there(heard);
  if (soundIsReady()) heard.sound().play(event, setting::soundVolume());
}
