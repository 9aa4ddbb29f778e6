// SettingsFile: what somebody has written down by hand for this game, such as its mail server. One setting a line:
//
//   mail.host = mail.example.org
//
// Lines that begin with # don't count. As there are passwords in it, only its owner may read the file; where others
// can, reading it takes that away.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace runtime {

class SettingsFile {
 public:
  explicit SettingsFile(const std::filesystem::path&);  // one that isn't there has no settings
  std::string text(std::string_view name) const;        // empty: not set
  int whole(std::string_view name, int otherwise) const;
  std::vector<std::string> list(std::string_view name) const;  // parted by commas
  bool isUnreadable() const { return unreadable_; }            // it is there, and nobody knows what it says

 private:
  std::map<std::string, std::string, std::less<>> settings_;
  bool unreadable_ = false;
};

}  // namespace runtime
