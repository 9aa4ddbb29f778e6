// InternetDate: today's date as a web server says it, asked for once in a run and kept as a setting. The server's
// address is in the player's own file of services ("date.server"); without it the date stays unknown.
#pragma once

#include "runtime/app.h"

class InternetDate : public runtime::Component {
 public:
  void GetInternetTime();

  runtime::Date InternetTime{1, 1, 1, 0, 0, 0, 0};  // local
  bool InternetTimeRead = false;

  void frameStep() override;

 private:
  void answered(const std::string& header);
};
