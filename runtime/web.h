// Web: ways out of the game. A page in the system's browser, and whether there is a network at all.
#pragma once

#include <functional>
#include <string>

namespace runtime {

class Web {
 public:
  // False: that is no address of a web page, or there is no browser to show it.
  bool open(const std::string& address) const;
  // Whether this machine has a way out; not whether somebody answers there.
  bool hasNetwork() const;

  std::function<bool(const std::string& address)> browser;  // set by the window; without one no page opens
  std::function<bool()> network;                            // the system's, unless a test sets it
};

}  // namespace runtime
