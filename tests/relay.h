// Relay: the line between devices and a server on this machine, for tests that cut it.
//
//   Relay line(port);  // connect to line.port() instead
//   line.fallSilent(); …  line.mend();
#pragma once

#include <atomic>
#include <list>
#include <string>
#include <thread>

class Relay {
 public:
  explicit Relay(int server);
  ~Relay();
  int port() const { return port_; }

  void hangUp() { state_ = State::Closed; }      // both ends notice at once, and nobody gets through
  void fallSilent() { state_ = State::Silent; }  // a pulled cable: nobody notices, nobody gets through
  void mend() { state_ = State::Open; }
  // Devices get through, but what the server answers to their sign-in waits here for `mend`.
  void holdAnswers() { state_ = State::Unanswered; }
  bool holdsAnswer() const { return holds_; }

 private:
  enum class State { Open, Silent, Closed, Unanswered };
  struct Way {  // of one device
    int device, server;
    std::string toServer = {}, toDevice = {};
    int turns = 0;  // the device has spoken, the server, the device again: now it waits for the answer
    bool over = false;
  };
  void run(const std::stop_token&);
  void listenAgain(bool open);
  void accept();
  void pass(Way&, State);
  static bool take(int from, std::string& into);
  static void give(int to, std::string& what);

  const int server_;
  int door_ = -1, port_ = 0;
  std::atomic<State> state_ = State::Open;
  std::atomic<bool> holds_ = false;
  std::list<Way> ways_;
  std::jthread thread_;
};
