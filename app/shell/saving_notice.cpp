#include "app/shell/saving_notice.h"

#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/widgets.h"
#include "runtime/words.h"

using runtime::localized;
using runtime::Store;

void SavingNotice::begin() {
  app().store().savingChanged.add(this, [this] { tell(); });
  tell();
}

void SavingNotice::onDestroyed() { app().store().savingChanged.remove(this); }

void SavingNotice::tell() {
  const Store::Saving now = app().store().saving();
  if (now == told_) return;
  told_ = now;
  switch (now) {
    case Store::Saving::kWorks:
      return;
    case Store::Saving::kDiskFull:
      return start(show(localized("The disk is full: progress isn't being saved.",
                                  "Il disco è pieno: i progressi non vengono salvati.")));
    case Store::Saving::kRefused:
      return start(show(localized("Progress isn't being saved: the disk refuses it.",
                                  "I progressi non vengono salvati: il disco li rifiuta.")));
    case Store::Saving::kReadsOnly:
      return start(show(localized("The game is open twice: this one saves nothing.",
                                  "Il gioco è aperto due volte: questo non salva nulla.")));
  }
}

// On every screen, also while a match stands still.
runtime::Sequence SavingNotice::show(std::string words) {
  if (!app().hasTemplate("SavingNotice")) co_return;
  runtime::Object& notice = app().createFrom("SavingNotice");
  notice.makePersistent();
  notice.getInChildren<runtime::Text>()->text = std::move(words);
  runtime::Object& plate = *notice.child(std::size_t(0));
  runtime::tween::anchoredY(plate, -80, 0.4).curve(runtime::ease::outBack).realTime();
  co_await runtime::realSeconds(7);
  runtime::tween::anchoredY(plate, 90, 0.4).curve(runtime::ease::inBack).realTime();
  co_await runtime::realSeconds(0.5);
  notice.destroy();
}
