#include "app/companion/companion_log.h"

#include <algorithm>
#include <string>

#include "app/companion/log_question.h"
#include "app/companion/match_card.h"
#include "match/catalogue/gods_list.h"
#include "match/services/screens.h"
#include "presentation/popups.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/words.h"

using runtime::say;

namespace {

// "Castor & Pollux (Ann)".
std::string sideOf(std::string_view god, const std::string& player) {
  const CharacterSelectData* entry = GodList().find(god);
  const std::string name = entry ? entry->shownName() : std::string(god);
  return player.empty() ? name : name + " (" + player + ")";
}

}  // namespace

// --- One match

void CompanionLogContent::PopulateData(const CompanionLogData& match, std::function<void()> clear) {
  match_card::showGod(*parts_.winner, match.godWinner);
  match_card::showGod(*parts_.loser, match.godLoser);
  parts_.winnersName->text = match.Player1Name;
  parts_.losersName->text = match.Player2Name;
  parts_.balance->setWithoutNotify(float(6 - match.advantage));  // it is kept as it reads with the winner on the right
  match_card::showBalance(*parts_.balance);
  for (int star = 1; star <= 5; ++star)
    match_card::showStar(*parts_.stars[std::size_t(star - 1)], star <= match.rating);
  parts_.clear->pressed.add(this, std::move(clear));
}

// --- The screen

void CompanionLog::begin() {
  parts_.next->pressed.add(this, [this] { turnPage(1); });
  parts_.previous->pressed.add(this, [this] { turnPage(-1); });
  parts_.log->pressed.add(this, [this] { LogPressed(); });
  parts_.back->pressed.add(this, [this] { BackPressed(); });
  if (parts_.deleteAll) parts_.deleteAll->pressed.add(this, [this] { ClearLogPressed(); });
  read();
  SetPage(lastPage());
}

void CompanionLog::read() {
  _record = {};
  try {
    _record = companion_log::read();
    parts_.empty->object().setActive(_record.data.empty());
  } catch (const CompanionLogError& error) {
    parts_.empty->object().setActive(false);
    match_card::tell(app(), error, [this] {
      read();
      SetPage(0);
    });
  }
}

void CompanionLog::SetPage(int page) {
  page_ = std::clamp(page, 0, lastPage());
  parts_.previous->interactable = page_ > 0;
  parts_.next->interactable = page_ < lastPage();
  parts_.page->text = std::to_string(page_ + 1) + "/" + std::to_string(lastPage() + 1);
  for (std::size_t slot = 0; slot < parts_.slots.size(); ++slot) {
    runtime::Object& panel = *parts_.slots[slot];
    if (runtime::Object* before = panel.child(std::size_t(0))) before->destroy();
    const std::size_t place = std::size_t(page_) * 4 + slot;
    if (place >= _record.data.size()) continue;
    app()
        .createFrom("CompanionLogContent", &panel)
        .get<CompanionLogContent>()
        ->PopulateData(_record.data[place], [=, this] { ask(place); });
  }
}

void CompanionLog::turnPage(int by) {
  playClick();
  SetPage(page_ + by);
}

// The answer is about the match that was tapped, whatever is on show by then.
void CompanionLog::ask(std::size_t place) {
  playClick();
  const CompanionLogData& match = _record.data[place];
  ClearLogConfirmMessagePopup::ask(
      app(), {.words = say("DELETE THIS MATCH?"),
              .about = sideOf(match.godWinner, match.Player1Name) + " – " + sideOf(match.godLoser, match.Player2Name),
              .yes = say("DELETE"),
              .confirmed = [this, place, match] { ClearLog(place, match); }});
}

void CompanionLog::ClearLog(std::size_t place, const CompanionLogData& match) {
  change([&] { companion_log::remove(place, match); });
}

void CompanionLog::ClearLogPressed() {
  playClick();
  change(companion_log::removeAll);
}

void CompanionLog::change(const std::function<void()>& change) {
  if (auto* before = GenericPopupMessage::shown()) before->object().destroy();  // it may no longer be true
  try {
    change();
  } catch (const CompanionLogError& error) {
    match_card::tell(app(), error);
  }
  read();
  SetPage(page_);
}

// --- Leaving

void CompanionLog::BackPressed() {
  playClick();
  goTo(Screen::MainMenu);
}

void CompanionLog::LogPressed() {
  playClick();
  selectGods(setting::PickMode::ChooseGodChoose2);
}
