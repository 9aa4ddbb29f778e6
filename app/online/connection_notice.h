// ConnectionNotice: tells on every screen what the connection is doing: a search goes on while one plays something
// else, or one of the two devices has lost its line. It lives on the object "NetworkManager".
#pragma once

#include <string>

#include "runtime/widgets.h"

class ConnectionNotice : public runtime::Component {
 public:
  void awaken() override;
  void frameStep() override;
  void onDestroyed() override;

 private:
  std::string words() const;
  double connectedAt_ = 0;
  runtime::Ref<runtime::Object> shown_;
};
