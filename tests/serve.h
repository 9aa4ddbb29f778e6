// `./serve`, started by a test as a player would.
#pragma once

#include <gtest/gtest.h>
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

// A port that nobody uses now.
inline int freePort() {
  const int way = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_storage place{};
  place.ss_family = AF_INET;
  socklen_t size = sizeof place;
  bind(way, reinterpret_cast<sockaddr*>(&place), 16);
  getsockname(way, reinterpret_cast<sockaddr*>(&place), &size);
  const auto* bytes = reinterpret_cast<const unsigned char*>(&place) + 2;
  close(way);
  return bytes[0] * 256 + bytes[1];
}

// For Ann, Bob and Eve, until it goes.
class Server {
 public:
  Server() : folder_(testing::TempDir() + "serve" + std::to_string(getpid())) { start(); }
  ~Server() {
    stop();
    std::filesystem::remove_all(folder_);
  }
  void start() {
    process_ = fork();
    if (process_ == 0) {
      setpgid(0, 0);
      prctl(PR_SET_PDEATHSIG, SIGTERM);  // nobody waits for it when the test crashes
      freopen("/dev/null", "w", stdout);
      execl("./serve", "./serve", "--port", port_.c_str(), "--folder", folder_.c_str(), "ann", "bob", "eve", nullptr);
      _exit(1);
    }
  }
  void stop(int signal = SIGTERM) {  // properly: it keeps what waits for somebody
    kill(process_, signal);
    waitpid(process_, nullptr, 0);
  }
  const std::string& folder() const { return folder_; }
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
