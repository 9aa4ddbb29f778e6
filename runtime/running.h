// For code that drives an app from outside of its frames, as a film does with the app it runs in.
#pragma once

namespace runtime {

class App;

// Makes an app the current one while its code runs. Outside of all calls the last one that ran stays current, so that a
// test reads the values of the app it has just driven.
class Running {
 public:
  explicit Running(App&);
  ~Running();
  Running(const Running&) = delete;

 private:
  App* before_;
};

void silenceLog(App&);  // its lines are kept, but not written to standard error

}  // namespace runtime
