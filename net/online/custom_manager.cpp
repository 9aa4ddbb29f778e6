#include "net/online/custom_manager.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <sstream>

#include "match/catalogue/md5.h"
#include "match/catalogue/settings.h"
#include "match/catalogue/version.h"
#include "match/commands/step_line.h"
#include "match/game_manager.h"
#include "match/services/lobby.h"
#include "match/services/turn_clock.h"
#include "net/online/player_script.h"
#include "net/protocol/message.h"
#include "runtime/app.h"
#include "runtime/utf8.h"

namespace {

constexpr double kLongestJoin = 5;                     // real seconds
constexpr std::string_view kOwnLine = "line";          // a letter to oneself
constexpr std::string_view kOtherVersion = "version";  // one to an older or newer game, which reads it for good
constexpr std::size_t kMostRooms = 20, kLongestName = 100;

// One line, of a length that can be shown.
std::string cleaned(std::string_view text) {
  std::string line(runtime::firstCharacters(std::string(text), kLongestName));
  std::erase_if(line, [](unsigned char c) { return c < ' ' || c == 127; });
  return line;
}

template <class T>
bool readNumber(const std::string& text, T& number) {
  const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
  return fault == std::errc() && end == text.data() + text.size();
}

template <class Byte>
void put(std::vector<Byte>& out, std::uint64_t value, int bytes) {
  for (int i = 0; i < bytes; ++i) out.push_back(Byte(value >> 8 * i));
}
std::uint64_t get(std::span<const std::byte>& in, int bytes) {
  std::uint64_t value = 0;
  for (int i = 0; i < bytes; ++i) value |= std::uint64_t(in[std::size_t(i)]) << 8 * i;
  in = in.subspan(std::size_t(bytes));
  return value;
}
std::vector<std::byte> idOf(const OnlineRoom& room) {
  std::vector<std::byte> id;
  put(id, room.networkId, 8);
  return id;
}
// Host and guest of a private room show each other that they know its code, without telling it: a stranger may offer a
// room that looks like a friend's. Six digits could be guessed from a long digest, so it is one of 256 only, another
// one for each two accounts, and nobody may try often.
void addProof(std::vector<std::byte>& letter, const std::string& code, const OnlineRoom& room, const std::string& from,
              const std::string& to) {
  if (code.empty()) return;
  const std::string all = code + ":" + std::to_string(room.networkId) + ":" + from + ":" + to;
  for (const char digit : Md5(all).substr(0, 2)) letter.push_back(std::byte(digit));
}
std::vector<std::byte> requestFor(const OnlineRoom& room, const std::string& code, const std::string& guest) {
  std::vector<std::byte> request = idOf(room);
  addProof(request, code, room, guest, room.account);
  return request;
}
std::vector<std::byte> answerOf(const OnlineRoom& room, const std::string& code, const std::string& guest,
                                std::uint64_t match) {
  std::vector<std::byte> answer;
  put(answer, match, 8);
  addProof(answer, code, room, room.account, guest);
  return answer;
}
constexpr std::size_t kHead = 8 + 4 + 1 + 1;  // match, number, kind, seat

// Who says something about himself says nothing about the other one.
Command signedBy(int seat, Command command) {
  if (auto* own = std::get_if<command::AlignNameandColorsELO>(&command)) own->player = seat;
  if (auto* own = std::get_if<command::UpdateTurn>(&command)) own->player = seat;
  if (auto* own = std::get_if<command::StopServer>(&command)) own->player = seat;
  return command;
}

std::span<const std::uint8_t> plain(std::span<const std::byte> bytes) {
  return {reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()};
}

}  // namespace

// --- Rooms

std::string OnlineRoom::text() const {
  return cleaned(name) + "\n" + std::to_string(networkId) + "\n" + std::to_string(players) + "\n" +
         std::to_string(size);
}

std::optional<OnlineRoom> OnlineRoom::read(const std::string& account, const std::string& text) {
  std::istringstream in(text);
  std::string name, id, players, size;
  OnlineRoom room{account, {}};
  if (!std::getline(in, name) || !std::getline(in, id) || !std::getline(in, players) || !std::getline(in, size))
    return {};
  if (!readNumber(id, room.networkId) || !readNumber(players, room.players) || !readNumber(size, room.size)) return {};
  room.name = cleaned(name);
  return room;
}

std::string OnlineRoom::version() const {
  const std::size_t end = name.find_first_not_of("0123456789.");
  return end != name.npos && name[end] == ' ' ? name.substr(0, end) : "";
}

std::string OnlineRoom::hint(const std::string& code, std::uint64_t networkId) {
  return Md5(std::to_string(networkId) + ":" + code).substr(0, 1);
}

void CustomManager::awaken() {
  if (post()) post()->arrived.add(this, [this](const runtime::Letter& letter) { arrived(letter); });
}

void CustomManager::onDestroyed() {
  stop();
  if (post()) post()->arrived.remove(this);
}

void CustomManager::listRooms(std::function<bool(const OnlineRoom&)> wanted,
                              std::function<int(const OnlineRoom&)> distance) {
  rooms.reset();
  if (!post()) return;
  post()->read(*this, "rooms/+", [=, this](const std::optional<std::vector<runtime::Kept>>& kept) {
    if (!kept) return;
    std::vector<OnlineRoom> found;
    otherVersion.reset();
    for (const runtime::Kept& entry : *kept) {
      auto room = OnlineRoom::read(entry.account(), entry.text);
      if (!room || !room->isFree() || room->account == post()->account() || !wanted(*room)) continue;
      if (room->version().empty() || room->version() == kVersion)
        found.push_back(std::move(*room));
      else
        otherVersion = std::move(room);
    }
    if (!found.empty()) otherVersion.reset();
    std::ranges::stable_sort(found, std::greater(), distance);
    if (found.size() > kMostRooms) found.erase(found.begin(), found.end() - std::ptrdiff_t(kMostRooms));
    rooms = std::move(found);
  });
}

void CustomManager::tellVersion() {
  const std::string own = std::string(kVersion) + " ";
  if (otherVersion) post()->send(otherVersion->account, kOtherVersion, std::as_bytes(std::span(own)));
}

void CustomManager::createRoom(const std::string& name, int size, const std::string& code) {
  if (!post()) return;
  role_ = Role::Host;
  room_ = {post()->account(), name, app().randomSource(), 1, size};
  code_ = code;
  wrongCodes_.clear();
  if (!code.empty()) room_.name += OnlineRoom::hint(code, room_.networkId);
  match_ = app().randomSource();
  showRoom(1);
  ownPlayer_ = createPlayer(true);
  app().note("Host has started");
}

void CustomManager::showRoom(int players) {
  room_.players = players;
  post()->keepWhileHere(room_.text());
}

void CustomManager::joinRoom(const OnlineRoom& room, const std::string& code) {
  if (!post()) return;
  role_ = Role::Joining;
  joinFailed_ = false;
  code_ = code;
  joinAskedAt_ = app().clock.realTime;
  other_.clear();
  room_ = room;
  post()->send(room.account, "join", requestFor(room, code, post()->account()));
}

void CustomManager::closeRoom() {
  if (role_ != Role::Host || isJoined()) return;
  post()->keepWhileHere("");
  if (ownPlayer_) ownPlayer_->destroy();
  role_ = Role::None;
}

bool CustomManager::hasMissed() const {
  const double longest = 2 * kLongestJoin;  // the guest's first letter answers the host's
  return isJoined() && (left_ || broken_ || (taken_ == 0 && app().clock.realTime - connectedAt_ > longest));
}

bool CustomManager::otherHasLeft() const {
  return left_ && inbox_.empty() && !(matchRuns() && GameManager::current()->line().isBehind());
}

void CustomManager::giveUp() {
  (isHost() ? guests_ : hosts_).add(isHost() ? other_ : room_.account, app().clock.realTime);
  stop();
}

void CustomManager::stop() {
  if (role_ == Role::None) return;
  if (isJoined()) letter(Kind::Goodbye);
  if (role_ == Role::Joining && post()) post()->send(room_.account, "leave", idOf(room_));  // he may have let us in
  if (post()) post()->keepWhileHere(""), post()->hearOnly("");
  for (const auto& player : {ownPlayer_, otherPlayer_})
    if (player) player->destroy();
  app().note(role_ == Role::Host ? "Host has stopped" : "Client has stopped");
  role_ = Role::None;
  other_.clear();
  inbox_.clear();
  ready_.clear();
  rooms.reset();
  otherVersion.reset();
  joinFailed_ = left_ = false;
}

// --- Finding each other

void CustomManager::arrived(const runtime::Letter& letter) {
  if (letter.topic == "join") return joinAsked(letter);
  if (letter.topic == "match") return matchLetter(letter);
  if (letter.topic == kOwnLine && letter.from == post()->account()) return watch_.hasLine(app().clock.realTime);
  if (letter.topic == kOtherVersion && isHost() && !isJoined()) {
    const OnlineRoom room{letter.from,
                          cleaned({reinterpret_cast<const char*>(letter.bytes.data()), letter.bytes.size()})};
    if (!room.version().empty()) otherVersion = room;
    return;
  }
  if (letter.topic == "leave" && isHost() && letter.from == other_ && taken_ == 0 && letter.bytes == idOf(room_))
    return otherLeaves();
  if (role_ != Role::Joining || joinFailed_ || letter.from != room_.account) return;
  if (letter.topic == "full") joinFailed_ = true;
  if (letter.topic != "joined" || letter.bytes.size() < 8) return;
  std::span<const std::byte> rest = letter.bytes;
  const std::uint64_t match = get(rest, 8);
  if (letter.bytes != answerOf(room_, code_, post()->account(), match)) {  // he isn't the friend
    joinFailed_ = true;
    return;
  }
  role_ = Role::Client;
  ownPlayer_ = createPlayer(true);
  connect(letter.from, match);
  room_.size = 0;  // offers no place; the other one sees that this device is there
  showRoom(0);
  app().note("Connected successfully to server, now to set up other stuff for the client...");
}

void CustomManager::otherLeaves() {
  left_ = true;
  if (otherPlayer_) otherPlayer_->destroy();
}

bool CustomManager::mayComeIn(const runtime::Letter& letter) {
  constexpr int kMostWrong = 3;
  if (role_ != Role::Host || isJoined()) return false;
  if (code_.empty()) return letter.bytes == idOf(room_) && !guests_.has(letter.from, app().clock.realTime);
  int& wrong = wrongCodes_[letter.from];
  if (wrong < kMostWrong && letter.bytes == requestFor(room_, code_, letter.from)) return true;
  ++wrong;
  return false;
}

// The first one comes in; the rest look for another room. Who asks all the time gets no answer each time: the letters
// of a player wait behind them.
void CustomManager::joinAsked(const runtime::Letter& letter) {
  if (!mayComeIn(letter)) {
    const double now = app().clock.realTime;
    const auto [last, isFirst] = turnedAway_.try_emplace(letter.from, now);
    if (!isFirst && now - last->second < kLongestJoin) return;
    last->second = now;
    return post()->send(letter.from, "full", {});
  }
  post()->send(letter.from, "joined", answerOf(room_, code_, letter.from, match_));
  showRoom(room_.size);
  connect(letter.from, match_);
  app().note("A client connected to the server: " + letter.from);
  app().note("Client is set to the ready state (ready to receive state updates): " + letter.from);
  app().note("Client has requested to get his player added to the game");
}

void CustomManager::connect(const std::string& other, std::uint64_t match) {
  other_ = other;
  match_ = match;
  sent_ = taken_ = 0;
  broken_ = leaving_ = left_ = shown_ = false;
  connectedAt_ = app().clock.realTime;
  watch_.begin(connectedAt_);
  awaited_.clear();
  rights_ = {};
  otherPlayer_ = createPlayer(false);
  post()->hearOnly(other);
  greet();
  // A killed program is noticed at once, a pulled cable after a while.
  post()->watch(*this, "rooms/" + other, [this, other](std::string_view room) {
    if (other != other_) return;
    if (!room.empty()) shown_ = true;
    if (shown_) seeOther(!room.empty());
  });
}

runtime::Object& CustomManager::createPlayer(bool own) {
  runtime::Object& player = app().create("Player(Clone)");
  player.setTag("Player");
  player.makePersistent();
  player.add<PlayerScript>(*this, own);
  return player;
}

void CustomManager::seeOther(bool here) {
  here = here && !broken_;
  if (!otherPlayer_ || otherPlayer_->activeSelf() == here) return;
  app().note(here ? "The other device is back" : "The other device is silent");
  otherPlayer_->setActive(here);
}

// --- Letters of a match

void CustomManager::letter(Kind kind, int seat, std::span<const std::uint8_t> content) {
  std::vector<std::byte> bytes;
  put(bytes, match_, 8);
  put(bytes, ++sent_, 4);
  put(bytes, std::uint64_t(kind), 1);
  put(bytes, std::uint64_t(seat), 1);
  for (const std::uint8_t byte : content) bytes.push_back(std::byte(byte));
  post()->send(other_, "match", bytes);
}

void CustomManager::matchLetter(const runtime::Letter& letter) {
  std::span<const std::byte> rest = letter.bytes;
  if (!isJoined() || letter.from != other_ || rest.size() < kHead || get(rest, 8) != match_) return;
  const auto count = std::uint32_t(get(rest, 4));
  if (count != taken_ + 1) {  // something is lost: this match can't go on
    if (!std::exchange(broken_, true)) app().log("Letters of the other device are missing");
    return seeOther(false);
  }
  taken_ = count;
  watch_.heardOther(app().clock.realTime);
  seeOther(true);
  const auto kind = Kind(get(rest, 1));
  const int seat = int(get(rest, 1));
  const bool fromHost = role_ == Role::Client;
  std::string fault;
  switch (kind) {
    case Kind::Command:
    case Kind::Call: {
      auto message = protocol::read(plain(rest), fault);
      const auto wanted = fromHost ? protocol::Direction::FromHost : protocol::Direction::ToHost;
      if (message && message->direction != wanted)
        fault = protocol::arrivedAtWrongSide(message->command, message->direction);
      if (message && fromHost && isForged(message->command, std::clamp(seat, 0, 1), plain(rest)))
        fault = "this player hasn't sent " + protocol::textOf(message->command, message->direction);
      if (!message || !fault.empty()) return app().log("Refused from the other device: " + fault);
      if (fromHost)
        deliver(std::move(message->command), std::clamp(seat, 0, 1));
      else
        take(std::move(message->command), 1 - this->seat(), false);
      return;
    }
    case Kind::Ready:
      if (fromHost) deliver(command::UpdatePlayerId{}, seat);
      return;
    case Kind::Scene: {
      // Never out of a running match, which somebody may be losing.
      if (!fromHost || matchRuns() || Screen(seat) != Screen::Kelvarion) return;
      app().note("Server triggered scene change and we've done the same, do any extra work here for the client...");
      // The host's lobby may close a moment before this one, which would have asked for the start.
      if (setting::game() != setting::Request::Served) setting::game = setting::Request::Asked;
      return goTo(Screen::Kelvarion);
    }
    case Kind::Here:
      if (GameManager* gm = GameManager::current(); gm && rest.size() == 4)
        gm->turnClock().hearCount(std::bit_cast<float>(std::uint32_t(get(rest, 4))));
      return;
    case Kind::Goodbye:
      app().note(fromHost ? "Client disconnected from server: " + other_
                          : "A client disconnected from the server: " + other_);
      return otherLeaves();
  }
}

void CustomManager::frameStep() {
  const double now = app().clock.realTime;
  if (role_ == Role::Joining && now - joinAskedAt_ > kLongestJoin) joinFailed_ = true;
  std::deque<Arrived> arrived;
  arrived.swap(inbox_);
  for (Arrived& one : arrived) deliver(std::move(one.command), one.seat);
  if (!isJoined()) return;
  if (now - greetedAt_ > LineWatch::kGreetsEvery) greet();
  if (!line().whole) seeOther(false);
}

// With what this device has counted of the other player's time.
void CustomManager::greet() {
  greetedAt_ = app().clock.realTime;
  std::vector<std::uint8_t> count;
  const GameManager* gm = GameManager::current();
  if (const auto seconds = gm && gm->Multiplayer ? gm->turnClock().countOfOther() : std::nullopt)
    put(count, std::bit_cast<std::uint32_t>(*seconds), 4);
  letter(Kind::Here, 0, count);
  if (watch_.asksItself(greetedAt_)) post()->send(post()->account(), kOwnLine, {});
}

LineState CustomManager::line() const {
  LineState state = watch_.state(app().clock.realTime, post()->connected());
  state.whole = state.whole && otherPlayer_ && otherPlayer_->activeSelf();
  return state;
}

// Who closes the window has left the match.
void CustomManager::onQuit() {
  if (matchRuns()) GameManager::current()->online().leave();
  stop();
}

// --- Commands

int CustomManager::seat() const {
  const bool host = isHost();
  if (!setting::privateRoom()) return host ? 0 : 1;
  const auto drawn = host ? setting::privateRoomRoleForPlayerOne() : setting::privateRoomRoleForPlayerTwo();
  if (drawn == setting::Drawn::None) return host ? 0 : 1;
  return drawn == setting::Drawn::Id1 ? 0 : 1;
}

void CustomManager::changeScene(Screen screen) {
  if (!isHost() || !isJoined()) return;
  if (screen == Screen::Kelvarion) ready_.clear();
  letter(Kind::Scene, int(screen));
}

bool CustomManager::send(Command command) {
  if (!isJoined()) return false;
  if (std::holds_alternative<command::StopServer>(command)) {
    greet();  // his time may have run out while he had no line: he must hear that first
    leaving_ = true;
  }
  if (isHost()) {
    take(std::move(command), seat(), true);
    return true;
  }
  std::string fault;
  const auto bytes = protocol::write({protocol::Direction::ToHost, 1, command}, fault);
  if (!bytes) {
    app().log(fault);
    return false;
  }
  letter(Kind::Command, seat(), *bytes);
  const auto asRead = protocol::read(*bytes, fault);
  if (auto back = protocol::write({protocol::Direction::FromHost, 1, signedBy(seat(), asRead->command)}, fault))
    awaited_.push_back(std::move(*back));
  return true;
}

// The host may write any seat beside a command. A guest knows what he has sent himself; some of it the host may have
// left out.
bool CustomManager::isForged(const Command& command, int seat, std::span<const std::uint8_t> call) {
  using protocol::Sender;
  if (std::holds_alternative<command::StopServer>(command)) return false;  // `deliver` knows who has left
  const int own = this->seat();
  const Sender sender = protocol::senderOf(command);
  const int speaker = sender == Sender::First    ? 0
                      : sender == Sender::Second ? 1
                      : sender == Sender::Client ? own
                      : sender == Sender::Host   ? 1 - own
                                                 : seat;
  if (speaker != own) return false;
  const auto sent = std::ranges::find_if(awaited_, [&](const auto& one) { return std::ranges::equal(one, call); });
  if (sent == awaited_.end()) return true;
  awaited_.erase(awaited_.begin(), sent + 1);
  return false;
}

void CustomManager::take(Command command, int seat, bool hosts) {
  using protocol::Sender;
  const Sender sender = protocol::senderOf(command);
  const bool wrong = sender == Sender::Nobody || (sender == Sender::Host && !hosts) ||
                     (sender == Sender::Client && hosts) || (sender == Sender::First && seat != 0) ||
                     (sender == Sender::Second && seat != 1);
  if (wrong)
    return app().log("Refused from seat " + std::to_string(seat) + ": " +
                     protocol::textOf(command, protocol::Direction::ToHost));
  command = signedBy(seat, std::move(command));

  if (std::holds_alternative<command::UpdatePlayerId>(command)) {
    ready_.insert(seat);
    inbox_.push_back({command::UpdatePlayerId{}, int(ready_.size())});
    return letter(Kind::Ready, int(ready_.size()));
  }
  // The host alone draws, and sends what he has drawn.
  if (std::holds_alternative<command::AssignGod>(command) ||
      std::holds_alternative<command::InitializeTycheDeck>(command))
    return inbox_.push_back({std::move(command), seat});
  // An undo may begin the match anew. Then both report again.
  if (std::holds_alternative<command::UndoPressed>(command) || std::holds_alternative<command::ResetGame>(command))
    ready_.clear();
  relay(std::move(command), seat);
}

void CustomManager::relay(Command command, int seat) {
  std::string fault;
  const auto bytes = protocol::write({protocol::Direction::FromHost, 1, command}, fault);
  if (!bytes) return app().log(fault);
  letter(Kind::Call, seat, *bytes);
  inbox_.push_back({std::move(command), seat});  // the host's own comes with the next frame, as the other's
}

// --- What arrives from the host, on both devices

bool CustomManager::hearsLobby(const Command& command) {
  const auto drawn = [](const std::string& role) {
    return role == "Id1" ? setting::Drawn::Id1 : role == "Id2" ? setting::Drawn::Id2 : setting::Drawn::None;
  };
  Lobby* lobby = app().findComponent<Lobby>();
  if (const auto* roles = std::get_if<command::SetRolesPrivateRoom>(&command)) {
    setting::privateRoomRoleForPlayerTwo = drawn(roles->role);
  } else if (const auto* die = std::get_if<command::RollingDie>(&command)) {
    setting::rollingDie = die->value == "true";
  } else if (const auto* offer = std::get_if<command::Player1Finished>(&command)) {
    if (lobby) lobby->SetOverlayPlayer2Second(offer->first, offer->second, offer->israndom1, offer->israndom2);
  } else if (const auto* pick = std::get_if<command::AssignGodToGame>(&command)) {
    if (lobby) lobby->AssignGodToGame(pick->first, pick->second);
  } else if (std::holds_alternative<command::StartGameKelvarion>(command)) {
    if (lobby) lobby->SetGameStartVariable();
  } else {
    return false;
  }
  return true;
}

bool CustomManager::matchRuns() {
  const GameManager* gm = GameManager::current();
  return gm && gm->Multiplayer;
}

void CustomManager::deliver(Command command, int seat) {
  if (!matchRuns() && hearsLobby(command)) return;
  GameManager* gm = GameManager::current();
  if (!gm || !gm->Multiplayer) return;
  if (std::holds_alternative<command::UpdatePlayerId>(command)) {
    gm->ServerPlayerId = seat;
    return;
  }
  // Who leaves may have won with the step that has come just before.
  if (std::holds_alternative<command::StopServer>(command) && gm->line().holds<command::CallAi>())
    return inbox_.push_back({std::move(command), seat});
  const auto allows = [self = runtime::Ref<CustomManager>(*this)](const Command& asked, int from) {
    if (!self) return false;
    const int hostSeat = self->isHost() ? self->seat() : 1 - self->seat();
    const std::string why = self->rights_.refusal(*GameManager::current(), asked, from, hostSeat);
    const bool late = std::holds_alternative<command::UpdateTimerLeft>(asked);  // it comes with every change of turn
    if (!why.empty() && !late)
      self->app().log("Refused from seat " + std::to_string(from) + ", " + why + ": " +
                      protocol::textOf(asked, protocol::Direction::FromHost));
    return why.empty();
  };
  if (!gm->line().allows) {  // a new match
    gm->line().allows = allows;
    rights_ = {};
  }
  // Nobody leaves for another one.
  if (auto* leaves = std::get_if<command::StopServer>(&command); leaves && !leaving_) leaves->player = 1 - this->seat();
  // Who has played it is certain; what he says about it isn't.
  if (auto* told = std::get_if<command::CallAi>(&command); told && (told->client == 0 || told->client == 1))
    told->client = seat, told->original = true;
  if (wayOf(command) == Way::Aside && !allows(command, seat)) return;
  gm->line().arrived(std::move(command), seat);
}
