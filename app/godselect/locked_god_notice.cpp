#include "app/godselect/locked_god_notice.h"

#include "match/services/screens.h"
#include "presentation/sounds.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using namespace runtime;

void LockedGodNotice::Open(const CharacterSelectData& god) {
  const std::string name = upper(god.inSentence());
  parts_.title->text = say("CHARACTER\nLOCKED");
  parts_.text->text = say("UNLOCK {} IN ODYSSEY MODE!", {name});
  if (const Object* twin = parts_.text->object().child(std::size_t(0))) twin->get<Text>()->text = parts_.text->text;
  parts_.portrait->show(god.fullPortrait);

  parts_.close->pressed.add(this, [this] { Close(); });
  parts_.toCampaign->object().setActive(setting::pickMode() != setting::PickMode::Odyssey && exists(Screen::Odyssey));
  parts_.toCampaign->pressed.add(this, [this] {
    playClick();
    goTo(Screen::Odyssey);
    object().destroy();
  });
  parts_.panel->setLocalScale(0);
  tween::scale(*parts_.panel, 0.8f, 1).curve(ease::outBack);
  parts_.backing->opacity = 0;
  tween::opacity(parts_.backing->object(), 1, 0.5);
}

void LockedGodNotice::Close() {
  playClick();
  parts_.close->pressed.remove(this);
  parts_.toCampaign->pressed.remove(this);
  start(leave());
}

Sequence LockedGodNotice::leave() {
  tween::scale(*parts_.panel, 0, 0.5).curve(ease::inBack);
  tween::opacity(parts_.backing->object(), 0, 0.5);
  co_await seconds(0.5);
  object().destroy();
}
