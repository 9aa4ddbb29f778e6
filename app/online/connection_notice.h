// ConnectionNotice: tells on every screen what the connection is doing: a search goes on while one plays something
// else, or the other one's device has fallen silent and is waited for. It lives on the object "NetworkManager".
#pragma once

#include <string>

#include "runtime/widgets.h"

class ConnectionNotice : public runtime::Component {
 public:
  void frameStep() override;
  void onDestroyed() override;

 private:
  std::string words() const;
  runtime::Ref<runtime::Object> shown_;
};
