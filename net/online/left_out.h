// LeftOut: accounts with whom a search has come to nothing: they didn't answer, had no place, or left before the two
// had met. Each is left out for a while, so that nobody can keep others from finding each other. Who was only unlucky
// may come again soon, who does it all the time may not.
#pragma once

#include <map>
#include <string>

class LeftOut {
 public:
  struct Times {
    double usual, often;  // real seconds
  };
  explicit LeftOut(Times times) : times_(times) {}

  void add(const std::string& account, double now) { all_[account] = {failures(account) + 1, now}; }
  int failures(const std::string& account) const {
    const auto found = all_.find(account);
    return found == all_.end() ? 0 : found->second.count;
  }
  bool has(const std::string& account, double now) const {
    constexpr int kOften = 4;
    const auto found = all_.find(account);
    return found != all_.end() &&
           now - found->second.last < (found->second.count < kOften ? times_.usual : times_.often);
  }

 private:
  struct Failures {
    int count;
    double last;
  };
  Times times_;
  std::map<std::string, Failures> all_;
};
