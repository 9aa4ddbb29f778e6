#include "app/companion/companion_log_match_popup.h"

#include "app/companion/companion_log_file.h"
#include "app/companion/match_card.h"
#include "app/shell/sliding_card.h"
#include "match/catalogue/settings.h"
#include "match/services/screens.h"
#include "presentation/menu_music.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/sound.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using namespace runtime;

namespace {

constexpr float kHidden = 1440;
constexpr double kFade = 0.5;

std::string whatIsMissing(bool hasWinner, bool hasStars) {
  if (hasWinner && hasStars) return "";
  if (hasWinner) return say("Now give the match its stars.");
  if (hasStars) return say("Now tap the god who won.");
  return say("First tap the winner and give the match its stars.");
}

}  // namespace

void CompanionLogMatchPopup::onShown() {
  parts_.dark->takesTaps = parts_.card->takesTaps = false;
  for (const int player : {0, 1})
    parts_.players[std::size_t(player)].winner->pressed.add(this, [this, player] { WinnerPressed(player); });
  for (int star = 1; star <= 5; ++star)
    parts_.stars[std::size_t(star - 1)]->pressed.add(this, [this, star] { StarPressed(star); });
  parts_.balance->changed.add(this, [this](float) {
    playEffect("event:/SFX/Generic/Previous");
    match_card::showBalance(*parts_.balance);
  });
  parts_.log->pressed.add(this, [this] { LogMatch(); });
  parts_.skip->pressed.add(this, [this] { BackPressed(); });
  parts_.exit->pressed.add(this, [this] { Disable(); });
}

void CompanionLogMatchPopup::Enable() {
  playClick();
  tween::opacity(parts_.screensExit->object(), 0, kFade);
  SetupPopup();
  parts_.dark->takesTaps = true;
  tween::opacity(parts_.dark->object(), 1, kFade);
  SlideIn(*parts_.card);
}

void CompanionLogMatchPopup::SetupPopup() {
  for (const int player : {0, 1})
    for (Picture* picture :
         {parts_.players[std::size_t(player)].god.get(), parts_.players[std::size_t(player)].powerGod.get()})
      match_card::showGod(*picture, setting::seat(player).godName());
  updateLogButton();
}

void CompanionLogMatchPopup::Disable() {
  playClick();
  tween::opacity(parts_.screensExit->object(), 1, kFade);
  parts_.dark->takesTaps = false;
  tween::opacity(parts_.dark->object(), 0, kFade);
  SlideAway(*parts_.card, kHidden);
}

void CompanionLogMatchPopup::WinnerPressed(int player) {
  playEffect("event:/SFX/Generic/Select God");
  winner_ = player;
  for (const int each : {0, 1}) {
    const Side& side = parts_.players[std::size_t(each)];
    for (Picture* frame : {side.frame.get(), side.powerFrame.get()})
      frame->show(each == player ? "frame_yellow" : "frame_white");
  }
  updateLogButton();
}

void CompanionLogMatchPopup::StarPressed(int star) {
  playClick();
  rating_ = star;
  for (int each = 1; each <= 5; ++each)
    match_card::showStar(*parts_.stars[std::size_t(each - 1)]->object().get<Picture>(), each <= star);
  updateLogButton();
}

void CompanionLogMatchPopup::updateLogButton() {
  parts_.log->interactable = winner_ && rating_;
  parts_.missing->text = whatIsMissing(winner_.has_value(), rating_.has_value());
}

void CompanionLogMatchPopup::LogMatch() {
  playClick();
  const int winner = *winner_, loser = 1 - winner;
  const int balance = int(parts_.balance->value());
  const auto nameOf = [&](int player) { return parts_.players[std::size_t(player)].name->value(); };
  try {
    companion_log::add({.godWinner = upper(setting::seat(winner).godName()),
                        .godLoser = upper(setting::seat(loser).godName()),
                        .advantage = winner == 0 ? 6 - balance : balance,
                        .rating = *rating_,
                        .Player1Name = nameOf(winner),
                        .Player2Name = nameOf(loser)});
  } catch (const CompanionLogError& error) {
    return match_card::tell(app(), error, [this] { LogMatch(); });
  }
  if (Emitter* music = musicPlayer(app(), "MusicHelperMenu")) music->setParameter("VS", 0);
  goTo(Screen::CompanionLog);
}

// Back to where the pair came from.
void CompanionLogMatchPopup::BackPressed() {
  playClick();
  const bool cameToLog = setting::logMatchPressed();
  goTo(Screen::MainMenu);
  if (!cameToLog) setting::doLoadSelectGodsPressed = true;
}
