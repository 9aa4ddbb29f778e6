#include "runtime/mqtt_post.h"

#include <mosquitto.h>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#if LIBMOSQUITTO_VERSION_NUMBER < 2001000  // later ones have it in mosquitto.h
#include <mqtt_protocol.h>
#endif

#include <algorithm>
#include <atomic>
#include <charconv>
#include <chrono>
#include <condition_variable>
#include <csignal>
#include <deque>
#include <map>
#include <random>
#include <set>
#include <thread>

#include "runtime/post_box.h"

namespace runtime {

namespace {

using std::chrono::milliseconds;
using std::chrono::steady_clock;

constexpr int kOnceAtLeast = 1;       // quality of service: letters are counted, so that none counts twice
constexpr int kKeepAlive = 10;        // seconds; a silent device is noticed after 1.5 times that
constexpr milliseconds kPause(2000);  // between two attempts: in a match somebody waits
constexpr auto kLongestRead = std::chrono::seconds(10);
constexpr std::uint32_t kSessionLasts = 3600;
constexpr std::string_view kEcho = "echo";  // topic of a letter to oneself: all that was asked for before has arrived

// A number at the head of a letter.
void write(std::vector<std::byte>& out, std::uint64_t value) {
  for (int shift = 0; shift < 64; shift += 8) out.push_back(std::byte(value >> shift));
}
std::optional<std::uint64_t> number(std::span<const std::byte>& in) {
  if (in.size() < 8) return {};
  std::uint64_t value = 0;
  for (int i = 0; i < 8; ++i) value |= std::uint64_t(in[std::size_t(i)]) << 8 * i;
  in = in.subspan(8);
  return value;
}

std::uint64_t draw() { return std::random_device()() | std::uint64_t(std::random_device()()) << 32; }

// Does anybody answer there? The library would wait eight seconds, deaf to everything else.
bool answers(const PostAddress& to, const std::stop_token& stop) {
  addrinfo wanted{};
  wanted.ai_socktype = SOCK_STREAM;
  addrinfo* found = nullptr;
  if (getaddrinfo(to.host.c_str(), std::to_string(to.port).c_str(), &wanted, &found) != 0) return false;
  bool reached = false;
  for (const addrinfo* a = found; a && !reached && !stop.stop_requested(); a = a->ai_next) {
    const int way = socket(a->ai_family, a->ai_socktype | SOCK_NONBLOCK | SOCK_CLOEXEC, a->ai_protocol);
    if (way < 0) continue;
    reached = ::connect(way, a->ai_addr, a->ai_addrlen) == 0;
    for (int tenths = 0; !reached && errno == EINPROGRESS && tenths < 50 && !stop.stop_requested(); ++tenths) {
      pollfd state{way, POLLOUT, 0};
      errno = EINPROGRESS;
      if (poll(&state, 1, 100) <= 0) continue;
      int fault = 0;
      socklen_t size = sizeof fault;
      getsockopt(way, SOL_SOCKET, SO_ERROR, &fault, &size);
      reached = fault == 0;
      break;
    }
    close(way);
  }
  freeaddrinfo(found);
  return reached;
}

class MqttPost : public PostBox {
 public:
  MqttPost(App& app, PostAddress address);
  ~MqttPost() override;

  bool connected() const override { return connected_ && signedIn_; }
  std::string trouble() const override;
  void returnHere() override;
  void send(std::string_view to, std::string_view topic, std::span<const std::byte>) override;
  void hearOnly(std::string_view account) override;
  void keep(std::string_view shelf, std::string_view text, std::function<void(bool)>) override;
  void keepWhileHere(std::string_view text) override;
  void read(Component& owner, std::string_view shelves, std::function<void(std::optional<std::vector<Kept>>)>) override;
  void watch(Component& owner, std::string_view shelf, std::function<void(std::string_view)>) override;
  void deliver() override;
  void finish(double longest) override;

 private:
  struct Read {
    std::uint64_t id;
    Ref<Component> owner;
    std::string shelves;
    std::function<void(std::optional<std::vector<Kept>>)> answer;
    steady_clock::time_point end;
    std::map<std::string, std::string> found = {};
  };
  struct Watch {
    Ref<Component> owner;
    std::string shelf;
    std::function<void(std::string_view)> tell;
  };

  void open();
  void close();

  // On the network's thread
  void run(const std::stop_token&);
  void connect(const std::stop_token&);
  void welcomed();
  void onMessage(const mosquitto_message&);
  void onSent(int id, int reason);
  void onSubscribed(int id, std::span<const int> granted);

  // In a frame
  void letterArrived(std::string from, std::vector<std::byte>);
  void shelfArrived(const std::string& shelf, const std::string& text, bool stored);
  void echoed(std::uint64_t id);
  void refuseRead(const std::string& shelves);
  void listen();
  void subscribe(const std::string& shelves);
  void letGoOf(const std::string& shelves);
  void publish(std::string topic, std::span<const std::byte>, bool retained, std::function<void(bool)> done = {});
  void handOver();
  std::string here() const { return "save/" + account() + "/here"; }  // the shelf with the run that is signed in
  std::string ownRoom() const { return "rooms/" + account(); }
  void signIn() { keep(here(), std::to_string(run_) + (insists_ ? "!" : ""), {}); }
  void signedInElsewhere(bool insists);

  const PostAddress address_;
  std::uint64_t run_ = 0;
  mosquitto* client_ = nullptr;
  std::atomic<bool> connected_ = false, refused_ = false, elsewhere_ = false;
  bool answered_ = false;   // the server has just let this device in; for the network's thread alone
  bool signedIn_ = false;   // in this run
  bool insists_ = false;    // on being the account's device: its player has said so, or plays
  bool isCurrent_ = false;  // what it hears of `here()` happens now, and not while its line was lost
  std::uint64_t sent_ = 0, reads_ = 0;
  std::map<std::string, std::pair<std::uint64_t, std::uint64_t>> seen_;  // of each sender: his run, his last number
  std::vector<Read> reading_;
  std::vector<Watch> watches_;
  // It waits here until there is a connection that the server has answered. Before that the library would send it at
  // once, ahead of older ones that it has to repeat.
  struct Outgoing {
    std::string topic;
    std::vector<std::byte> bytes;
    bool retained;
    std::function<void(bool)> done;
  };
  std::deque<Outgoing> outgoing_;

  std::mutex guard_;  // of what both threads use
  std::condition_variable allSent_;
  std::map<int, std::function<void(bool)>> sending_;
  std::map<int, std::string> subscribing_;
  std::string partner_;                // the only one who is heard
  std::set<std::string> letterBoxes_;  // all that the session may be subscribed to
  std::string room_;
  std::jthread thread_;
};

MqttPost::MqttPost(App& app, PostAddress address) : PostBox(app, address.account), address_(std::move(address)) {
  static const int ready = [] {
    std::signal(SIGPIPE, SIG_IGN);  // a server that hangs up must not end the game
    return mosquitto_lib_init();
  }();
  (void)ready;
  open();
}

MqttPost::~MqttPost() { close(); }

void MqttPost::open() {
  // The session's name is new in each run: it holds no letters of the last one, but all of a lost connection.
  // Nobody else knows it: whoever signs in under the same name takes the session over. The number of the run stands in
  // each letter.
  run_ = draw();
  client_ = mosquitto_new(("game-" + std::to_string(draw())).c_str(), false, this);
  mosquitto_threaded_set(client_, true);
  mosquitto_int_option(client_, MOSQ_OPT_PROTOCOL_VERSION, MQTT_PROTOCOL_V5);
  mosquitto_int_option(client_, MOSQ_OPT_TCP_NODELAY, 1);
  mosquitto_tls_psk_set(client_, address_.key.c_str(), account().c_str(), nullptr);
  mosquitto_will_set_v5(client_, ownRoom().c_str(), 0, nullptr, kOnceAtLeast, true, nullptr);
  mosquitto_connect_v5_callback_set(client_, [](mosquitto*, void* self, int reason, int, const mosquitto_property*) {
    static_cast<MqttPost*>(self)->answered_ = reason == 0;
  });
  mosquitto_disconnect_v5_callback_set(client_, [](mosquitto*, void* self, int, const mosquitto_property*) {
    static_cast<MqttPost*>(self)->connected_ = false;
  });
  mosquitto_message_v5_callback_set(
      client_, [](mosquitto*, void* self, const mosquitto_message* message, const mosquitto_property*) {
        static_cast<MqttPost*>(self)->onMessage(*message);
      });
  mosquitto_publish_v5_callback_set(client_, [](mosquitto*, void* self, int id, int reason, const mosquitto_property*) {
    static_cast<MqttPost*>(self)->onSent(id, reason);
  });
  mosquitto_subscribe_v5_callback_set(
      client_, [](mosquitto*, void* self, int id, int count, const int* granted, const mosquitto_property*) {
        static_cast<MqttPost*>(self)->onSubscribed(id, {granted, std::size_t(count)});
      });
  thread_ = std::jthread([this](const std::stop_token& stop) { run(stop); });
}

void MqttPost::close() {
  thread_.request_stop();
  thread_.join();
  mosquitto_destroy(client_);
}

void MqttPost::returnHere() {
  if (!elsewhere_) return;
  close();
  for (auto& [id, done] : std::exchange(sending_, {}))
    if (done) later([done = std::move(done)] { done(false); });
  for (Outgoing& one : std::exchange(outgoing_, {}))
    if (one.done) later([done = std::move(one.done)] { done(false); });
  subscribing_.clear();
  letterBoxes_.clear();
  elsewhere_ = signedIn_ = false;
  insists_ = true;
  open();
}

std::string MqttPost::trouble() const {
  if (elsewhere_) return kSignedInElsewhere;
  if (connected_) return "";
  return refused_ ? kNotKnown : "The server doesn't answer.";
}

// --- The network's thread

void MqttPost::run(const std::stop_token& stop) {
  while (!stop.stop_requested() && !elsewhere_) {
    connect(stop);
    while (!stop.stop_requested() && !elsewhere_ && mosquitto_loop(client_, 100, 1) == MOSQ_ERR_SUCCESS)
      if (std::exchange(answered_, false)) welcomed();  // by now the library has repeated what was under way
    {
      const std::lock_guard lock(guard_);  // nobody is handing over a letter for the lost connection any more
      connected_ = answered_ = false;
    }
    later([this] { isCurrent_ = false; });  // before anything that the next connection brings
    const auto next = steady_clock::now() + kPause;
    while (!stop.stop_requested() && !elsewhere_ && steady_clock::now() < next)
      std::this_thread::sleep_for(milliseconds(50));
  }
  mosquitto_disconnect(client_);
  mosquitto_loop(client_, 100, 1);
}

void MqttPost::connect(const std::stop_token& stop) {
  if (!answers(address_, stop)) {
    refused_ = false;
    return;
  }
  refused_ = true;  // whoever answers and doesn't let us in doesn't know the key
  mosquitto_property* session = nullptr;
  mosquitto_property_add_int32(&session, MQTT_PROP_SESSION_EXPIRY_INTERVAL, kSessionLasts);
  mosquitto_connect_bind_v5(client_, address_.host.c_str(), address_.port, kKeepAlive, nullptr, session);
  mosquitto_property_free_all(&session);
}

void MqttPost::welcomed() {
  {
    const std::lock_guard lock(guard_);
    listen();
    refused_ = false;
    connected_ = true;  // before the frame that signs in: its number mustn't wait
  }
  later([this] {
    handOver();
    if (!std::exchange(signedIn_, true)) signIn();
    subscribe(here());  // after it is kept: else the last run's number would sign this device out
    for (const Watch& w : watches_) subscribe(w.shelf);
    subscribe(ownRoom());
    if (!room_.empty()) keepWhileHere(std::string(room_));
  });
}

void MqttPost::onMessage(const mosquitto_message& message) {
  const std::string topic = message.topic;
  const auto* bytes = static_cast<const std::byte*>(message.payload);
  const std::size_t size = std::size_t(message.payloadlen);
  if (topic.starts_with("to/")) {
    later([this, from = topic.substr(topic.rfind('/') + 1), letter = std::vector(bytes, bytes + size)]() mutable {
      letterArrived(std::move(from), std::move(letter));
    });
  } else {
    later([this, topic, text = std::string(reinterpret_cast<const char*>(bytes), size), stored = message.retain] {
      shelfArrived(topic, text, stored);
    });
  }
}

void MqttPost::onSent(int id, int reason) {
  std::function<void(bool)> done;
  {
    const std::lock_guard lock(guard_);
    const auto found = sending_.find(id);
    if (found == sending_.end()) return;
    done = std::move(found->second);
    sending_.erase(found);
    if (sending_.empty()) allSent_.notify_all();
  }
  if (done) later([done = std::move(done), kept = reason < 128] { done(kept); });
}

void MqttPost::onSubscribed(int id, std::span<const int> granted) {
  const bool refused = std::ranges::any_of(granted, [](int grant) { return grant >= 128; });
  const std::lock_guard lock(guard_);
  const auto found = subscribing_.find(id);
  if (found == subscribing_.end()) return;
  if (refused) later([this, shelves = found->second] { refuseRead(shelves); });
  subscribing_.erase(found);
}

// --- Sending

void MqttPost::publish(std::string topic, std::span<const std::byte> bytes, bool retained,
                       std::function<void(bool)> done) {
  outgoing_.push_back({std::move(topic), {bytes.begin(), bytes.end()}, retained, std::move(done)});
  handOver();
}

// To the library, which sends all in this order, and again after a lost connection.
void MqttPost::handOver() {
  const std::lock_guard lock(guard_);
  for (; connected_ && !outgoing_.empty(); outgoing_.pop_front()) {
    Outgoing& next = outgoing_.front();
    int id = 0;
    const int result = mosquitto_publish_v5(client_, &id, next.topic.c_str(), int(next.bytes.size()), next.bytes.data(),
                                            kOnceAtLeast, next.retained, nullptr);
    if (result == MOSQ_ERR_SUCCESS || result == MOSQ_ERR_NO_CONN)
      sending_[id] = std::move(next.done);
    else if (next.done)
      later([done = std::move(next.done)] { done(false); });
  }
}

void MqttPost::send(std::string_view to, std::string_view topic, std::span<const std::byte> bytes) {
  if (!isAccount(to)) return;
  std::vector<std::byte> letter;
  write(letter, run_);
  write(letter, ++sent_);
  write(letter, topic.size());
  for (const char c : topic) letter.push_back(std::byte(c));
  letter.insert(letter.end(), bytes.begin(), bytes.end());
  publish("to/" + std::string(to) + "/" + account(), letter, false);
}

void MqttPost::hearOnly(std::string_view account) {
  const std::lock_guard lock(guard_);
  partner_ = account;
  if (connected_) listen();
}

// First to what is wanted, and then no more to the rest: so no letter is lost between them. The session outlives a lost
// connection, and so do its subscriptions.
void MqttPost::listen() {
  const std::string own = "to/" + account() + "/";
  const std::set<std::string> wanted =
      partner_.empty() ? std::set{own + "#"} : std::set{own + partner_, own + account()};
  for (const std::string& box : wanted) mosquitto_subscribe(client_, nullptr, box.c_str(), kOnceAtLeast);
  letterBoxes_.insert(wanted.begin(), wanted.end());
  for (const std::string& box : letterBoxes_)
    if (!wanted.contains(box)) mosquitto_unsubscribe(client_, nullptr, box.c_str());
}

void MqttPost::letterArrived(std::string from, std::vector<std::byte> bytes) {
  std::span<const std::byte> rest = bytes;
  const auto run = number(rest), count = number(rest), length = number(rest);
  if (!length || *length > rest.size()) return;
  auto& [lastRun, last] = seen_[from];
  if (lastRun != *run) lastRun = *run, last = 0;
  if (*count <= last) return;  // it came twice
  last = *count;
  Letter letter{std::move(from), std::string(reinterpret_cast<const char*>(rest.data()), *length), {}};
  rest = rest.subspan(*length);
  if (letter.topic == kEcho && letter.from == account()) {
    if (const auto id = number(rest)) echoed(*id);
    return;
  }
  letter.bytes.assign(rest.begin(), rest.end());
  arrived(letter);
}

// --- Shelves

void MqttPost::keep(std::string_view shelf, std::string_view text, std::function<void(bool)> done) {
  if (!mayKeep(shelf)) {
    if (done) later([done = std::move(done)] { done(false); });
    return;
  }
  publish(std::string(shelf), std::as_bytes(std::span(text)), true, std::move(done));
}

void MqttPost::keepWhileHere(std::string_view text) {
  room_ = text;
  keep(ownRoom(), text, {});
}

void MqttPost::subscribe(const std::string& shelves) {
  const std::lock_guard lock(guard_);
  int id = 0;
  if (mosquitto_subscribe(client_, &id, shelves.c_str(), kOnceAtLeast) == MOSQ_ERR_SUCCESS) subscribing_[id] = shelves;
}

void MqttPost::letGoOf(const std::string& shelves) {
  const bool wanted = std::ranges::any_of(watches_, [&](const Watch& w) { return w.shelf == shelves; }) ||
                      std::ranges::any_of(reading_, [&](const Read& r) { return r.shelves == shelves; });
  if (!wanted) mosquitto_unsubscribe(client_, nullptr, shelves.c_str());
}

// "All kept entries have come" has no event of its own. But they come in order: so a letter to oneself follows them.
void MqttPost::read(Component& owner, std::string_view shelves,
                    std::function<void(std::optional<std::vector<Kept>>)> answer) {
  if (!mayRead(shelves) || !connected()) return later(owner, [answer = std::move(answer)] { answer(std::nullopt); });
  reading_.push_back({++reads_, owner, std::string(shelves), std::move(answer), steady_clock::now() + kLongestRead});
  subscribe(reading_.back().shelves);
  std::vector<std::byte> id;
  write(id, reads_);
  send(account(), kEcho, id);
}

void MqttPost::echoed(std::uint64_t id) {
  const auto found = std::ranges::find(reading_, id, &Read::id);
  if (found == reading_.end()) return;
  Read read = std::move(*found);
  reading_.erase(found);
  letGoOf(read.shelves);
  std::vector<Kept> kept;
  for (auto& [shelf, text] : read.found) kept.push_back({shelf, std::move(text)});
  if (read.owner) read.answer(std::move(kept));
}

void MqttPost::refuseRead(const std::string& shelves) {
  for (std::size_t i = 0; i < reading_.size(); ++i) {
    if (reading_[i].shelves != shelves) continue;
    const Read read = std::move(reading_[i]);
    reading_.erase(reading_.begin() + std::ptrdiff_t(i--));
    if (read.owner) read.answer(std::nullopt);
  }
}

// Whoever only opens the game doesn't end the match that goes on here: his device hears so, and can ask him. But a
// laptop that wakes up with an old match ends no new one.
void MqttPost::signedInElsewhere(bool insists) {
  if (room_.empty() || insists || !isCurrent_) {
    elsewhere_ = true;
    return;
  }
  insists_ = true;
  signIn();
}

void MqttPost::shelfArrived(const std::string& shelf, const std::string& text, bool stored) {
  if (shelf == here() && !text.empty() && !text.starts_with(std::to_string(run_)))
    signedInElsewhere(text.ends_with('!'));
  if (shelf == here() && stored) isCurrent_ = true;  // the answer to having subscribed: all that was missed came before
  // An earlier run or another device of this account takes it down late: when its lost line is noticed, or back.
  if (shelf == ownRoom() && !room_.empty() && !elsewhere_ && text != room_) keepWhileHere(std::string(room_));
  for (Read& read : reading_) {
    if (!covers(read.shelves, shelf)) continue;
    if (text.empty())
      read.found.erase(shelf);
    else
      read.found[shelf] = text;
  }
  for (const Watch& w : std::vector<Watch>(watches_))
    if (w.shelf == shelf && w.owner) w.tell(text);
}

void MqttPost::watch(Component& owner, std::string_view shelf, std::function<void(std::string_view)> tell) {
  // The broker tells of an entry, but not of none.
  watches_.push_back({owner, std::string(shelf), tell});
  subscribe(watches_.back().shelf);
  read(owner, shelf, [tell = std::move(tell)](const std::optional<std::vector<Kept>>& found) {
    if (found && found->empty()) tell("");
  });
}

void MqttPost::deliver() {
  PostBox::deliver();
  const auto now = steady_clock::now();
  for (std::size_t i = 0; i < reading_.size(); ++i) {
    if (reading_[i].end > now) continue;
    const Read read = std::move(reading_[i]);
    reading_.erase(reading_.begin() + std::ptrdiff_t(i--));
    letGoOf(read.shelves);
    if (read.owner) read.answer(std::nullopt);
  }
}

void MqttPost::finish(double longest) {
  if (!connected_) return;
  handOver();
  if (!room_.empty()) keepWhileHere("");  // the last will isn't sent after a proper goodbye
  std::unique_lock lock(guard_);
  allSent_.wait_for(lock, std::chrono::duration<double>(longest), [this] { return sending_.empty(); });
}

}  // namespace

// --- How one gets there

std::optional<PostAddress> PostAddress::read(std::string_view text) {
  const std::size_t colon = text.find(':'), at = text.find('@');
  if (colon == text.npos || at == text.npos || at < colon) return {};
  PostAddress address{std::string(text.substr(0, colon)), std::string(text.substr(colon + 1, at - colon - 1)),
                      std::string(text.substr(at + 1))};
  if (const std::size_t port = address.host.rfind(':'); port != std::string::npos) {
    const char *from = address.host.data() + port + 1, *end = address.host.data() + address.host.size();
    const auto [stopped, fault] = std::from_chars(from, end, address.port);
    if (fault != std::errc() || stopped != end || address.port < 1 || address.port > 65535) return {};
    address.host.resize(port);
  }
  const bool hexadecimal = std::ranges::all_of(address.key, [](unsigned char c) { return std::isxdigit(c) != 0; });
  if (!PostBox::isAccount(address.account) || address.key.size() < 32 || !hexadecimal || address.host.empty())
    return {};
  return address;
}

std::string PostAddress::text() const {
  return account + ":" + key + "@" + host + (port == kUsualPort ? "" : ":" + std::to_string(port));
}

std::unique_ptr<Post> connectPost(App& app, PostAddress address) {
  return std::make_unique<MqttPost>(app, std::move(address));
}

}  // namespace runtime
