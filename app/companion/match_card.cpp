#include "app/companion/match_card.h"

#include <string>

#include "app/companion/log_question.h"
#include "match/catalogue/gods_list.h"
#include "presentation/popups.h"
#include "runtime/app.h"
#include "runtime/words.h"

namespace match_card {

void showGod(runtime::Picture& picture, std::string_view name) {
  const CharacterSelectData* god = GodList().find(name);
  if (!god && !name.empty()) god = GodList().find(namesOf(God::Random).handOff);  // of a later version: a question mark
  picture.visible = god != nullptr;
  if (god) picture.show(god->selectPortrait);
}

void showStar(runtime::Picture& picture, bool full) { picture.show(full ? "star.full" : "star.empty"); }

void showBalance(runtime::Slider& balance) {
  balance.handle->object().get<runtime::Picture>()->show("balance." + std::to_string(int(balance.value())));
}

void tell(runtime::App& app, const CompanionLogError& error, std::function<void()> goOn) {
  if (error.isDamaged && goOn)
    return ClearLogConfirmMessagePopup::ask(app, {.words = runtime::say("BEGIN A NEW LOG?"),
                                                  .about = error.what(),
                                                  .yes = runtime::say("BEGIN"),
                                                  .confirmed = [&app, goOn = std::move(goOn)] {
                                                    try {
                                                      companion_log::putAside();
                                                    } catch (const CompanionLogError& again) {
                                                      return tell(app, again);
                                                    }
                                                    goOn();
                                                  }});
  if (GenericPopupMessage::shown()) return;
  app.createFrom("PopupMessagePrefab", app.find("Canvas")).get<GenericPopupMessage>()->Enable(error.what(), true);
}

}  // namespace match_card
