#include "app/setup/select_players.h"

#include <algorithm>

#include "app/shell/search_notice.h"
#include "match/catalogue/gods.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/seat_color.h"
#include "match/catalogue/settings.h"
#include "match/services/account.h"
#include "match/services/screens.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/words.h"

namespace {

constexpr std::array kUsualColors{coat::kBlue, coat::kTan, coat::kOrange};

// At the table the names stand above the buttons, and below the cards while these are dealt.
constexpr float kAboveButtons = 210, kAtFoot = 70, kNamesApart = 610;

// The god as the settings and all other screens write him.
std::string handOffOf(std::string_view listName) {
  const auto god = findGod(&GodNames::list, listName);
  return god ? namesOf(*god).handOff : namesOf(God::Mortal).handOff;
}

std::string shownName(std::string_view handOff) {
  const CharacterSelectData* god = GodList().find(handOff);
  return god ? god->shownName() : std::string(handOff);
}

bool isOffered(std::string_view handOff) {
  const CharacterSelectData* god = GodList().find(handOff);
  return god && god->isavailable;
}

}  // namespace

// --- The screen

void SelectPlayers::begin() {
  if (setting::singleplayer())
    setUp_ = SetUp::OneDevice;
  else if (setting::multiplayer())
    setUp_ = SetUp::Online;
  else if (setting::companion())
    setUp_ = SetUp::Companion;

  const auto press = [this](runtime::Button& button, void (SelectPlayers::*handler)()) {
    button.pressed.add(this, [this, handler] {
      playClick();
      (this->*handler)();
    });
  };
  press(*parts_.start, &SelectPlayers::StartGame);
  press(*parts_.back, &SelectPlayers::onBackClick);
  press(*parts_.automatch, &SelectPlayers::AutoMatch);
  press(*parts_.createRoom, &SelectPlayers::CreateRoom);
  press(*parts_.getRoom, &SelectPlayers::GetRoom);
  press(*parts_.joinRoom, &SelectPlayers::JoinRoom);
  press(*parts_.randomGod, &SelectPlayers::SelectRandomGod);
  press(*parts_.secretSelection, &SelectPlayers::SecretSelectionGod);
  press(*parts_.iCutYouChoose, &SelectPlayers::ICutYouChose);
  press(*parts_.scrollGod, &SelectPlayers::ScrollGodsPower);
  press(*parts_.eliminationDraft, &SelectPlayers::EliminationDraft);
  for (int i = 0; i < 3; ++i) {
    const Seat& seat = parts_.seats[std::size_t(i)];
    seat.color->pressed.add(this, [=, this] { SelectColor(i + 1); });
    seat.cpu->changed.add(this, [=, this](bool human) { stepLevel(i, human); });
    seat.godChoice->changed.add(this, [=, this](bool chooses) { chooseByDie(i, chooses); });
    seat.selectGod->pressed.add(this, [=, this] { SelectGod("Player" + std::to_string(i + 1)); });
  }
  parts_.numberOfPlayers->changed.add(this, [this](int) { announce(""); });  // why the others couldn't start
  for (const auto& color : parts_.palette) color->pressed.add(this, [this, &color] { AssignColor(color->normalTint); });

  readSeats();
  arrange();
}

int SelectPlayers::seatsInPlay() const {
  return setUp_ == SetUp::Online ? 1 : parts_.numberOfPlayers->value() == 0 ? 2 : 3;
}

// As the last start, or the last search for a room, has left them.
void SelectPlayers::readSeats() {
  const bool online = setUp_ == SetUp::Online;
  const int players = online ? setting::onlineNumberOfPlayers() : setting::numberOfPlayers();
  if (setUp_ != SetUp::Companion) parts_.numberOfPlayers->setWithoutNotify(players == 3 ? 1 : 0);
  for (int i = 0; i < 3; ++i) {
    const Seat& seat = parts_.seats[std::size_t(i)];
    const setting::Seat kept = setting::seat(i);
    const bool chooses = kept.godChoice() == setting::GodChoice::Select;
    if (setUp_ == SetUp::OneDevice && !chooses) kept.godName = "";  // that one was dealt for the match before
    nameSeat(i, setUp_ == SetUp::OneDevice ? shownName(kept.godName()) : "");
    const bool own = kept.color.isStored() && setUp_ == SetUp::OneDevice;
    const auto color = own ? seatColor(kept.color()) : std::nullopt;
    seat.label->tint = freeColor(i, color.value_or(kUsualColors[std::size_t(i)]));
    seat.name->setWithoutNotify(kept.name());
    showLevel(i, int(kept.localCpu()));
    seat.godChoice->setWithoutNotify(chooses);
  }
  if (!online) return;
  const Seat& own = parts_.seats[0];
  own.label->text = runtime::say("Online Player") + " (" + std::to_string(setting::onlineRating()) + ")";
  own.label->tint = seatColor(setting::onlineColor()).value_or(kUsualColors[0]);
  const Account& account = Account::current();
  own.name->readOnly = account.signedIn();
  own.name->setWithoutNotify(account.signedIn() ? account.name() : setting::onlineName());
}

// This one, or where a seat before has it already, a usual one that is left.
runtime::Color SelectPlayers::freeColor(int seat, runtime::Color wanted) const {
  const auto taken = [&](runtime::Color color) {
    return std::any_of(parts_.seats.begin(), parts_.seats.begin() + seat,
                       [&](const Seat& other) { return seatColorCode(other.label->tint) == seatColorCode(color); });
  };
  return taken(wanted) ? *std::ranges::find_if_not(kUsualColors, taken) : wanted;
}

void SelectPlayers::nameSeat(int seat, std::string_view god) {
  std::string text = runtime::say("Player {}", {std::to_string(seat + 1)});
  if (!god.empty()) text += " (" + std::string(god) + ")";
  parts_.seats[std::size_t(seat)].label->text = std::move(text);
}

void SelectPlayers::arrange() {
  const auto see = [](const auto& part, bool visible) { part->object().setActive(visible); };
  const bool alone = setUp_ == SetUp::OneDevice, online = setUp_ == SetUp::Online, table = setUp_ == SetUp::Companion;
  const bool idle = choosing_.empty() && draft_ == Draft::None;
  for (int i = 0; i < 3; ++i) {
    const Seat& seat = parts_.seats[std::size_t(i)];
    const bool inPlay = i < seatsInPlay(), forms = inPlay && idle && !table;
    see(seat.row, inPlay && (table ? draft_ != Draft::Scrolling : idle));
    if (table)
      seat.row->setAnchored({kNamesApart * (float(i) - float(seatsInPlay() - 1) / 2), idle ? kAboveButtons : kAtFoot});
    see(seat.name, forms);
    see(seat.color, forms && alone && i > 0);  // the first player keeps his
    see(seat.cpu, forms && alone);
    see(seat.level, levels_[std::size_t(i)] > 0);
    see(seat.godChoice, forms && alone);
    see(seat.die, !seat.godChoice->on());
    see(seat.selectGod, forms && alone && seat.godChoice->on());
    see(seat.sameName, i == 1 && alone && sameNames());
    see(seat.sameColor, i == 1 && sameColors());
    see(seat.noGod, setting::seat(i).godName().empty());
  }
  for (const auto& color : parts_.palette) see(color, coloring_ > 0 && idle);
  see(parts_.numberOfPlayers, idle);
  see(parts_.start, alone && idle);
  for (const auto& button : {parts_.automatch, parts_.createRoom, parts_.getRoom, parts_.joinRoom}) see(button, online);
  see(parts_.roomList, online);
  for (const auto& button : {parts_.randomGod, parts_.secretSelection, parts_.iCutYouChoose, parts_.eliminationDraft})
    see(button, table && idle);
  see(parts_.scrollGod, table && (idle || draft_ == Draft::Scrolling));
}

void SelectPlayers::announce(std::string text) {
  parts_.godSelected->text = std::move(text);
  parts_.godSelectedDescription->text = "";
}

void SelectPlayers::frameStep() {
  if (setUp_ == SetUp::Online) listRooms();
  if (!choosing_.empty() && middleCardTaken()) return takeGod();
  if (draft_ == Draft::Scrolling) turnByHand();
  arrange();
}

// First out of what is open: the carousel, whose god isn't taken then, or a draft, which deals nobody anything.
void SelectPlayers::onBackClick() {
  if (choosing_.empty() && (draft_ == Draft::None || draft_ == Draft::Cleared)) return goTo(Screen::MainMenu);
  stopSequences();
  choosing_.clear();
  if (draft_ != Draft::None)
    for (int seat = 0; seat < 3; ++seat) nameSeat(seat);
  endDraft();
}

// --- Seats

void SelectPlayers::SelectColor(int playerid) {
  playClick();
  coloring_ = playerid;
}

void SelectPlayers::AssignColor(runtime::Color color) {
  playClick();
  if (coloring_ > 0) parts_.seats[std::size_t(coloring_ - 1)].label->tint = color;
  coloring_ = -1;
}

// Human, 1, 2, 3, 4, 5 and human again.
void SelectPlayers::stepLevel(int seat, bool human) {
  const int before = levels_[std::size_t(seat)];
  showLevel(seat, human && before == 5 ? 0 : before + 1);
}

void SelectPlayers::showLevel(int seat, int level) {
  levels_[std::size_t(seat)] = level;
  const Seat& shown = parts_.seats[std::size_t(seat)];
  shown.cpu->setWithoutNotify(level == 0);
  if (level > 0) shown.level->show("CPU" + std::to_string(level));
}

void SelectPlayers::chooseByDie(int seat, bool chooses) {
  if (chooses) return;
  nameSeat(seat);
  setting::seat(seat).godName = "";
}

void SelectPlayers::SelectGod(const std::string& PlayerId) {
  if (!choosing_.empty()) return takeGod();
  choosing_ = PlayerId;
  touching_ = false;  // the touch that opens it chooses nothing
  coloring_ = -1;
  const std::string god = setting::seat(PlayerId.back() - '1').godName();
  int card = 0;
  for (int i = 0; i < parts_.carousel->count(); ++i)
    if (handOffOf(parts_.carousel->card(i).name()) == god) card = i;
  parts_.carousel->open(card);
  arrange();
}

void SelectPlayers::takeGod() {
  playClick();
  const int seat = choosing_.back() - '1';
  const std::string god = handOffOf(parts_.carousel->card(parts_.carousel->chosen()).name());
  setting::seat(seat).godName = god;
  nameSeat(seat, shownName(god));
  choosing_.clear();
  parts_.carousel->close();
  arrange();
}

// --- The match

bool SelectPlayers::sameNames() const { return parts_.seats[0].name->value() == parts_.seats[1].name->value(); }
bool SelectPlayers::sameColors() const {
  return seatColorCode(parts_.seats[0].label->tint) == seatColorCode(parts_.seats[1].label->tint);
}

// Says why when the player can't see it himself.
bool SelectPlayers::refuseStart() {
  if (seatsInPlay() > 2) return announce(runtime::say("Two players only")), true;
  if (!askToStopSearch(app())) return true;
  for (int i = 0; i < 2; ++i) {
    const std::string god = setting::seat(i).godName();
    if (parts_.seats[std::size_t(i)].godChoice->on() && !god.empty() && !isOffered(god))
      return announce(runtime::say("This god can't be played here")), true;
  }
  return false;
}

void SelectPlayers::StartGame() {
  if (refuseStart()) return;
  setting::numberOfPlayers = 2;
  const auto& seats = parts_.seats;
  for (int i = 0; i < 2; ++i) {
    const Seat& seat = seats[std::size_t(i)];
    const setting::Seat kept = setting::seat(i);
    kept.name = seat.name->value();
    kept.color = seatColorCode(seat.label->tint);
    kept.localCpu = setting::Controller(levels_[std::size_t(i)]);
    kept.cpu = kept.localCpu();
    kept.godChoice = seat.godChoice->on() ? setting::GodChoice::Select : setting::GodChoice::Random;
  }
  if (sameNames() || sameColors()) return;
  for (int i = 0; i < 2; ++i)
    if (seats[std::size_t(i)].godChoice->on() && setting::seat(i).godName().empty()) return;
  const std::string first = setting::seat(0).godName(), second = setting::seat(1).godName();
  if (!first.empty() && !second.empty() && !Cards::CheckGodCompatible(first, second))
    return announce(runtime::say("Gods are not compatible"));
  for (int i = 0; i < 2; ++i) {
    if (!seats[std::size_t(i)].name->value().empty()) continue;
    const std::string name = "Player " + std::to_string(i + 1);
    seats[std::size_t(i)].name->setWithoutNotify(name);
    setting::seat(i).name = name;
  }
  // After a campaign match, a victory here would count for its island.
  setMode(Mode::OneDevice);
  setting::tutorialMode = false;
  setting::pickMode = setting::PickMode::Local;
  goTo(Screen::MenuMultiplayer);
}

// --- The older rooms

bool SelectPlayers::leavesForRooms() {
  if (!askToStopSearch(app())) return false;
  if (!app().post || !app().post->connected()) {
    announce(runtime::say("Online play needs a server."));
    return false;
  }
  return true;
}

void SelectPlayers::keepIdentity(bool withRating) {
  setting::onlineNumberOfPlayers = parts_.numberOfPlayers->value() == 0 ? 2 : 3;
  setting::onlineName = parts_.seats[0].name->value();
  if (withRating && !setting::onlineRating.isStored()) setting::onlineRating = 1500;
  setting::onlineColor = seatColorCode(parts_.seats[0].label->tint);
}

void SelectPlayers::AutoMatch() {
  if (!leavesForRooms()) return;
  keepIdentity(true);
  if (parts_.seats[0].name->value().empty()) return;
  setting::autoMatch = setting::Request::Asked;
  goTo(Screen::MenuMultiplayer);
}

void SelectPlayers::CreateRoom() {
  if (!leavesForRooms()) return;
  keepIdentity(true);
  if (parts_.seats[0].name->value().empty()) return;
  setting::createRoom = setting::Request::Asked;
  goTo(Screen::MenuMultiplayer);
}

void SelectPlayers::GetRoom() {
  if (!leavesForRooms()) return;
  keepIdentity(false);
  for (int i = 1; i <= setting::kRooms; ++i) {
    const setting::Room room = setting::room(i);
    room.name.forget(), room.networkId.forget(), room.size.forget();
  }
  setting::getRoomList = setting::Request::Asked;
  goTo(Screen::MenuMultiplayer);
}

void SelectPlayers::JoinRoom() {
  const std::size_t chosen = std::size_t(parts_.roomList->value());
  if (chosen >= roomNumbers_.size() || !leavesForRooms()) return;
  keepIdentity(false);
  setting::joinRoom = setting::Request::Asked;
  setting::roomId = roomNumbers_[chosen];
  goTo(Screen::MenuMultiplayer);
}

// The chosen room stays chosen when others come or go.
void SelectPlayers::listRooms() {
  const std::string_view wanted = parts_.numberOfPlayers->value() == 0 ? "- 2 players -" : "- 3 players -";
  std::vector<std::string> names;
  std::vector<int> numbers;
  for (int i = 1; i <= setting::kRooms; ++i) {
    const std::string name = setting::room(i).name();
    if (name.find(wanted) == std::string::npos) continue;
    names.push_back(name);
    numbers.push_back(i);
  }
  if (names == rooms_ && numbers == roomNumbers_) return;
  const std::size_t before = std::size_t(parts_.roomList->value());
  const std::string chosen = before < rooms_.size() ? rooms_[before] : "";
  const auto found = std::ranges::find(names, chosen);
  parts_.roomList->options = rooms_ = names;
  roomNumbers_ = numbers;
  parts_.roomList->setWithoutNotify(found == names.end() ? 0 : int(found - names.begin()));
}
