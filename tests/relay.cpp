#include "tests/relay.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <stdexcept>
#include <utility>

namespace {

sockaddr_in here(int port) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  address.sin_port = htons(std::uint16_t(port));
  return address;
}

}  // namespace

Relay::Relay(int server) : server_(server) {
  listenAgain(true);
  thread_ = std::jthread([this](const std::stop_token& stop) { run(stop); });
}

Relay::~Relay() {
  thread_.request_stop();
  thread_.join();
  for (const Way& way : ways_) close(way.device), close(way.server);
  if (door_ >= 0) close(door_);
}

// While the line is cut, whoever calls is turned away.
void Relay::listenAgain(bool open) {
  if (open == (door_ >= 0)) return;
  if (!open) {
    close(std::exchange(door_, -1));
    return;
  }
  door_ = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  const int yes = 1;
  setsockopt(door_, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  sockaddr_in address = here(port_);
  socklen_t size = sizeof address;
  if (bind(door_, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(door_, 64) != 0 ||
      getsockname(door_, reinterpret_cast<sockaddr*>(&address), &size) != 0)
    throw std::runtime_error("no port for the test's line");
  port_ = ntohs(address.sin_port);
}

void Relay::accept() {
  const int device = ::accept4(door_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
  if (device < 0) return;
  const int server = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const sockaddr_in address = here(server_);
  if (::connect(server, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) {
    close(device), close(server);
    return;
  }
  const int yes = 1;
  for (const int end : {device, server}) setsockopt(end, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
  ways_.push_back({device, server});
}

// False: the other end has gone.
bool Relay::take(int from, std::string& into) {
  char bytes[65536];
  while (into.size() < sizeof bytes) {
    const ssize_t count = recv(from, bytes, sizeof bytes, MSG_DONTWAIT);
    if (count <= 0) return count < 0 && (errno == EAGAIN || errno == EINTR);
    into.append(bytes, std::size_t(count));
  }
  return true;
}

void Relay::give(int to, std::string& what) {
  const ssize_t count = what.empty() ? 0 : send(to, what.data(), what.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
  if (count > 0) what.erase(0, std::size_t(count));
}

void Relay::pass(Way& way, State state) {
  way.over = state == State::Closed;  // with all that was under way
  if (state == State::Silent || way.over) return;
  const bool waits = state == State::Unanswered && way.turns == 3;
  bool open = take(way.device, way.toServer);
  if (!way.toServer.empty() && way.turns % 2 == 0 && way.turns < 3) ++way.turns;
  give(way.server, way.toServer);
  open = take(way.server, way.toDevice) && open;
  if (!way.toDevice.empty() && way.turns == 1) ++way.turns;
  if (waits)
    holds_ = holds_ || !way.toDevice.empty();
  else
    give(way.device, way.toDevice);
  way.over = !open && way.toDevice.empty() && way.toServer.empty();
}

void Relay::run(const std::stop_token& stop) {
  while (!stop.stop_requested()) {
    const State state = state_;
    listenAgain(state == State::Open || state == State::Unanswered);
    if (state != State::Unanswered) holds_ = false;
    if (door_ >= 0) accept();
    for (Way& way : ways_) pass(way, state);
    ways_.remove_if([](const Way& way) {
      if (way.over) close(way.device), close(way.server);
      return way.over;
    });
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}
