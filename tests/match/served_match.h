// ServedMatch: two devices that play over a real server, whose time can't be hurried. One of them has a line that can
// be cut.
#pragma once

#include <chrono>
#include <functional>
#include <string>
#include <thread>

#include "runtime/mqtt_post.h"
#include "tests/relay.h"
#include "tests/serve.h"
#include "two_devices.h"

class ServedMatch {
 public:
  ServedMatch(unsigned seed, const std::string& cutAccount)
      : line(server.address(cutAccount).port), match(God::Mortal, God::Mortal, seed, true, place(cutAccount)) {}

  Server server;
  Relay line;
  // A frame of the match is 50 ms long. While one waits for the network it must be that in earnest.
  std::function<bool()> inEarnest = [] { return false; };
  TwoDevices match;

 private:
  MeetingPlace place(const std::string& cutAccount) {
    const auto connect = [this, cutAccount](runtime::App& app, const std::string& account) {
      runtime::PostAddress address = server.address(account);
      if (account == cutAccount) address.port = line.port();
      return runtime::connectPost(app, address);
    };
    return {connect, [this] { std::this_thread::sleep_for(std::chrono::milliseconds(inEarnest() ? 50 : 5)); }};
  }
};
