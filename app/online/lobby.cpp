#include "app/online/lobby.h"

#include "match/catalogue/cards.h"
#include "match/catalogue/gods.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "presentation/menu_music.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/sound.h"
#include "runtime/words.h"

using namespace runtime;
using setting::Drawn;

namespace {

bool isPrivateHost() { return setting::privateRoom() && setting::privateRoomRole() == setting::Role::Server; }
bool isPrivateGuest() { return setting::privateRoom() && setting::privateRoomRole() == setting::Role::Client; }

const CharacterSelectData& shownEntry(const std::string& god, bool random) {
  const CharacterSelectData* entry = GodList().find(random ? "Random" : god);
  return entry ? *entry : GodList().data.front();
}

// Gods that players may choose, and that may face each other. Without one the other device found none.
bool mayBeOffered(const std::string& first, const std::string& second) {
  std::vector<std::string> listed;
  for (const std::string& name : {first, second}) {
    if (name.empty()) continue;
    const auto god = findGod(&GodNames::handOff, name);
    if (!god || !entryOf(*god).isavailable) return false;
    listed.push_back(namesOf(*god).list);
  }
  return listed.size() < 2 || Cards::CheckGodCompatible(listed[0], listed[1]);
}

}  // namespace

MultiplayerLobby::Part MultiplayerLobby::part() const {
  if (setting::privateRoom()) {
    const Drawn drawn =
        isPrivateHost() ? setting::privateRoomRoleForPlayerOne() : setting::privateRoomRoleForPlayerTwo();
    return drawn == Drawn::Id1 ? Part::Offers : drawn == Drawn::Id2 ? Part::Picks : Part::Unknown;
  }
  const setting::LobbySide side = setting::multiplayerLobby();
  return side == setting::LobbySide::Player1   ? Part::Offers
         : side == setting::LobbySide::Player2 ? Part::Picks
                                               : Part::Unknown;
}

void MultiplayerLobby::send(Command command) {
  if (CommandSender* sender = CommandSender::ofThisDevice()) sender->send(std::move(command));
}

void MultiplayerLobby::begin() {
  p.m_btnForfeit->pressed.add(this, [this] { ForfeitPressed(); });
  p.m_btnStartMatch->pressed.add(this, [this] { StartGame(); });
  for (const int index : {1, 2})
    p.gods[std::size_t(index - 1)].button->pressed.add(this, [=, this] { GodPressed(index); });
  p.m_btnStartMatch->interactable = false;
  show(nullptr);
  if (isPrivateHost()) {  // the die: the clock's second
    const bool offers = app().clock.utcMilliseconds() / 1000 % 2 == 0;
    setting::privateRoomRoleForPlayerOne = offers ? Drawn::Id1 : Drawn::Id2;
  }
  if (part() != Part::Unknown)
    roleIsKnown();
  else if (isPrivateGuest())
    start(SetoverlayPlayerWaiting());
}

// --- Who offers, who picks?

void MultiplayerLobby::roleIsKnown() {
  if (!isPrivateHost()) alignedroles = true;
  if (part() == Part::Offers)
    SetOverlayPlayer1First();
  else
    SetOverlayPlayer2First();
  if (isPrivateGuest()) send(command::RollingDie{"false"});
}

void MultiplayerLobby::frameStep() {
  if (alignedroles || !setting::privateRoom()) return;
  if (isPrivateGuest()) {
    if (part() != Part::Unknown) roleIsKnown();
    return;
  }
  // The host tells his guest once both are surely there.
  constexpr double kSurely = 5;
  const double now = app().clock.realTime;
  if (app().allByTag("Player").size() != 2)
    bothHereSince_ = -1;
  else if (bothHereSince_ < 0)
    bothHereSince_ = now;
  else if (now - bothHereSince_ > kSurely && CommandSender::ofThisDevice()) {
    alignedroles = true;
    send(command::SetRolesPrivateRoom{part() == Part::Offers ? "Id2" : "Id1"});
  }
}

Sequence MultiplayerLobby::SetoverlayPlayerWaiting() {
  show(&*p.overlayPlayerWaiting);
  co_await until([] { return CommandSender::ofThisDevice() != nullptr; });
  if (!alignedroles) send(command::RollingDie{"true"});
}

// --- What one sees

// Null: the god selection below.
void MultiplayerLobby::show(const Object* view) {
  for (const auto& overlay :
       {p.overlayPlayer1Second, p.overlayPlayer2First, p.overlayPlayer2Second, p.overlayPlayerWaiting})
    overlay->setActive(&*overlay == view);
  p.canvas->opacity = view ? 1 : 0;
  p.canvas->takesTaps = view != nullptr;
}

void MultiplayerLobby::SetOverlayPlayer1First() { show(nullptr); }
void MultiplayerLobby::SetOverlayPlayer2First() { show(&*p.overlayPlayer2First); }

void MultiplayerLobby::SetOverlayPlayer2Second(const std::string& first, const std::string& second, bool israndom1,
                                               bool israndom2) {
  if (starting_ || !mayBeOffered(first, second)) return;
  offer_ = {first, second};
  picked_ = startAsked_ = false;
  const std::array shown{&shownEntry(first, israndom1), &shownEntry(second, israndom2)};
  for (std::size_t i = 0; i < shown.size(); ++i) {
    const CharacterSelectData& entry = *shown[i];
    const God& god = p.gods[i];
    p.offered[i]->show(entry.selectPortrait);
    god.portrait->show(entry.selectPortrait);
    god.frame->show("frame_white");
    god.name->text = upper(entry.shownName());
    god.description->text = entry.description;
    god.power->visible = !entry.godPowerImage.empty();
    if (god.power->visible) god.power->show(entry.godPowerImage);
  }
  if (isPrivateGuest() && !alignedroles) roleIsKnown();
  if (part() == Part::Offers) return show(&*p.overlayPlayer1Second);
  if (part() != Part::Picks) return;
  show(&*p.overlayPlayer2Second);
  playEffect("event:/SFX/Musical/Apolo");
}

// --- The pick, and the start

void MultiplayerLobby::GodPressed(int index) {
  if (starting_ || startAsked_) return;
  playEffect("event:/SFX/Generic/Select God");
  const std::size_t picked = std::size_t(index - 1);
  send(command::AssignGodToGame{offer_[1 - picked], offer_[picked]});
  p.gods[picked].frame->show("frame_yellow");
  p.gods[1 - picked].frame->show("frame_white");
  p.m_btnStartMatch->interactable = true;
}

void MultiplayerLobby::AssignGodToGame(const std::string& first, const std::string& second) {
  const bool known = (first == offer_[0] && second == offer_[1]) || (first == offer_[1] && second == offer_[0]);
  if (starting_ || !known) return;  // only what was on offer
  setting::seat(0).godName = first;
  setting::seat(1).godName = second;
  picked_ = true;
}

void MultiplayerLobby::StartGame() {
  playClick();
  p.m_btnStartMatch->interactable = false;
  startAsked_ = true;
  send(command::StartGameKelvarion{});
}

void MultiplayerLobby::SetGameStartVariable() {
  if (picked_ && !std::exchange(starting_, true)) start(SetGameStartVariableCoroutine());
}

Sequence MultiplayerLobby::SetGameStartVariableCoroutine() {
  co_await seconds(1);
  p.versusPanels->BlockRaycasts();
  setting::loadingCanvas = setting::Loading::Play;
  p.versusPanels->Enable();
  if (Emitter* music = musicPlayer(app(), "Music")) music->setParameter("VS", 1);
  app().log("Music - VS = 1");
  co_await seconds(2);
  setting::game = setting::Request::Asked;
}

void MultiplayerLobby::ForfeitPressed() {
  playClick();
  setting::stopServer = setting::Stop::StopIt;
}
