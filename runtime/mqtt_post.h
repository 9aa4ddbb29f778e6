// MqttPost: the place where devices meet is an MQTT broker, reached over TLS with the account's own key. `./serve`
// starts one for friends.
//
// The library's work is done by a thread of its own: it connects, tries again every two seconds, sends and reads. No
// frame waits for the network.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "runtime/post.h"

namespace runtime {

class App;

struct PostAddress {
  static constexpr int kUsualPort = 18830;
  std::string account, key;  // the key in hexadecimal digits
  std::string host;
  int port = kUsualPort;

  // "ann:KEY@192.168.1.5", with ":PORT" if it isn't the usual one. Nothing: it can't be read.
  static std::optional<PostAddress> read(std::string_view text);
  std::string text() const;
};

std::unique_ptr<Post> connectPost(App&, PostAddress);

}  // namespace runtime
