// SharedProgress: one account's progress on several devices.
//
// What is won stays won, whoever won it. What rises and falls (glory, rating, the log of the matches at the table)
// can't be merged by looking at two values. So each device counts for itself what it has added, and passes on all
// counts that it knows. Then nothing is lost or counted twice, in whatever order devices sign in, lose the line or are
// killed.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

class SharedProgress {
 public:
  SharedProgress();  // as this device has kept it in its settings

  const std::string& device() const { return device_; }  // a name that it has drawn for itself
  std::string copy();                                    // of this device's progress, for the others
  void merge(const std::vector<std::string>& copies);    // those of all devices; the settings then hold the sum

  // The log here can't be read any more. Nobody has deleted its matches: they come back from the copies.
  static void logGotLost();

 private:
  using Sums = std::map<std::string, double, std::less<>>;
  struct Share {
    long edition = 0;
    Sums sums;
  };
  void read(std::string_view text, bool own);
  std::string text(bool own) const;
  void store() const;
  Sums valuesHere() const;
  void count();  // what has happened here since the last time
  double total(const std::string& key) const;
  std::string mergedSettings(const std::vector<std::string>& copies);
  std::string mergedLog(const std::vector<std::string>& copies) const;

  std::string device_;
  std::map<std::string, Share, std::less<>> shares_;  // by device
  // What was taken from or added to the sum because it went over a limit. They only grow, so that two devices that see
  // the same don't do it twice.
  Sums over_, under_;
  Sums seen_;  // the values here when they were last counted
};
