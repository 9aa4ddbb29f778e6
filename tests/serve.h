// `./serve`, started by a test as a player would.
#pragma once

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>

#include "runtime/mqtt_post.h"

// A port that nobody uses now, and that nobody takes while its server is down: it lies below those from which outgoing
// connections are given theirs, and tests that run side by side begin at different ones.
inline int freePort() {
  static int next = getpid();
  for (int tries = 0; tries < 1000; ++tries) {
    const int port = 20000 + next++ % 12000, way = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(static_cast<uint16_t>(port));
    const bool free = bind(way, reinterpret_cast<sockaddr*>(&place), sizeof place) == 0;
    close(way);
    if (free) return port;
  }
  return 0;
}

// For Ann, Bob and Eve, until it goes.
class Server {
 public:
  Server() : folder_(testing::TempDir() + "serve" + std::to_string(getpid())) { start(); }
  ~Server() {
    stop();
    std::filesystem::remove_all(folder_);
  }
  void start(bool tellsPort = true) {
    process_ = fork();
    if (process_ == 0) {
      setpgid(0, 0);
      signal(SIGHUP, SIG_DFL);           // tests under `nohup` ignore it, and would pass that on
      prctl(PR_SET_PDEATHSIG, SIGTERM);  // nobody waits for it when the test crashes
      freopen("/dev/null", "w", stdout);
      execl("./serve", "./serve", "--folder", folder_.c_str(), "ann", "bob", "eve", tellsPort ? "--port" : nullptr,
            port_.c_str(), nullptr);
      _exit(1);
    }
  }
  void stop(int signal = SIGTERM) {  // properly: it keeps what waits for somebody
    kill(process_, signal);
    waitpid(process_, nullptr, 0);
  }
  const std::string& folder() const { return folder_; }
  long memory() const {  // of the broker, in megabytes
    const auto first = [](const std::string& file, const std::string& before) {
      std::ifstream in(file);
      std::string word;
      while (in >> word && !before.empty() && word != before) {
      }
      if (!before.empty()) in >> word;
      return in ? std::stol(word) : 0;
    };
    const std::string shell = std::to_string(process_);
    const long broker = first("/proc/" + shell + "/task/" + shell + "/children", "");
    return first("/proc/" + std::to_string(broker) + "/status", "VmRSS:") / 1024;
  }
  int port() const { return std::stoi(port_); }
  runtime::PostAddress address(const std::string& account) const {
    for (int tenths = 0; tenths < 100; ++tenths) {
      std::ifstream in(folder_ + "/keys");
      for (std::string line; std::getline(in, line);)
        if (line.starts_with(account + ":") && line.size() > 60)
          return {account, line.substr(account.size() + 1), "127.0.0.1", port()};
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    return {};
  }

 private:
  std::string folder_, port_ = std::to_string(freePort());
  pid_t process_ = 0;
};
