// A file of translations in the format that translators' tools read (.po): each text behind `msgid`, its translation
// behind `msgstr`, and `msgctxt` before them where the same words have two meanings.
#pragma once

#include <map>
#include <string>
#include <string_view>

namespace runtime {

class Translation {
 public:
  Translation() = default;
  explicit Translation(const std::string& fileName);  // throws, with file and line, when it can't be understood

  const std::string* find(std::string_view english, std::string_view context = "") const;  // null: it isn't there

  static std::string key(std::string_view english, std::string_view context);
  using Table = std::map<std::string, std::string, std::less<>>;
  const Table& table() const { return table_; }

 private:
  Table table_;
};

}  // namespace runtime
