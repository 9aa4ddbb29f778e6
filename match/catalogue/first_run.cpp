#include "match/catalogue/first_run.h"

#include <string>

#include "match/catalogue/campaign.h"
#include "match/catalogue/settings.h"

void WriteStartDefaults() {
  for (const setting::Number& volume : {setting::musicVolume, setting::soundVolume})
    if (!volume.isStored()) volume = 1;

  // Before the first match somebody may need the rules; who has played already doesn't.
  if (!setting::rulesRead.isStored())
    setting::rulesRead = setting::guidedGameDone() || setting::odysseyLevel.isStored();
  campaign::openFirstNode();
}

void ForgetRequests() {
  using namespace setting;
  for (const auto& request : {startServer, game, autoMatch, createRoom, getRoomList, joinRoom}) request = Request::None;
  stopServer = Stop::None;
}

void WriteMatchDefaults() {
  const auto mend = [](const auto& entry, auto value) {
    if (!entry.isStored() || entry.isDamaged()) entry = value;
  };
  for (const setting::Flag& mode : {setting::multiplayer, setting::companion, setting::odyssey, setting::tutorialMode})
    mend(mode, false);
  mend(setting::singleplayer, true);
  mend(setting::pickMode, setting::PickMode::Local);
  mend(setting::numberOfPlayers, 2);
  for (int i = 0; i < 2; ++i) {
    const setting::Seat seat = setting::seat(i);
    mend(seat.name, "Player " + std::to_string(i + 1));
    mend(seat.color, seat.usualColor);
    mend(seat.cpu, setting::Controller::Human);
    mend(seat.godName, namesOf(God::Mortal).handOff);
    mend(seat.godChoice, setting::GodChoice::Select);
  }
}
