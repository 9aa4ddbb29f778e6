// A file of translations in the format that translators' tools read (.po): each text behind `msgid`, its translation
// behind `msgstr`, and `msgctxt` before them where the same words have two meanings.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

namespace runtime {

class Translation {
 public:
  Translation() = default;
  explicit Translation(const std::string& fileName);  // throws, with file and line, when it can't be understood

  const std::string* find(std::string_view english, std::string_view context = "") const;  // null: it isn't there

  static std::string key(std::string_view english, std::string_view context);
  struct Hash {
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
  };
  using Table = std::unordered_map<std::string, std::string, Hash, std::equal_to<>>;
  const Table& table() const { return table_; }

 private:
  Table table_;
};

}  // namespace runtime
