// Settings trees (config_map.h) and text: a lenient reader, writers, and the look-ups by which everything in the engine
// reads its settings.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/foundation/config_map.h"

namespace orvu {

// Says what was found where, with the text around it.
class JSONParserException : public std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Reads one value and leaves the rest alone. Commas count as blanks, so a missing or extra one does no harm. Numbers
// become Decimal.
class JSONParser {
 public:
  static constexpr int MAX_NESTING = 500;  // text from outside mustn't use up the stack

  explicit JSONParser(std::string_view source);  // UTF-8

  Value nextValue();  // throws JSONParserException, and std::out_of_range for a number that is too large

 private:
  static constexpr char32_t END = 0xFFFFFFFF;

  Map object();
  List array();
  std::string string();
  Decimal number();
  Value word(std::string_view rest, std::string_view name, Value value);
  char32_t interpret();
  char32_t hexDigits();

  char32_t getc();
  void ungetc(char32_t c);
  char32_t skipSpaces();

  std::string context() const;
  std::string where() const;
  [[noreturn]] void fail(const std::string& what) const;

  std::u32string source_;
  size_t index_ = 0;
  int nesting_ = 0;
};

namespace JSONUtilities {

// The value of the key wherever it stands in the tree: a map's own entry goes first, even if it is null, then each of
// its values in turn. Null if there is none.
Value searchValueForKey(const Value& json, std::string_view key);
bool containsKey(const Value& json, std::string_view key);  // and not null

std::optional<int32_t> asInt(const Value& value);  // of an int, or of a number from text that is one

// The value searched for, if it is of that kind, else the fallback. Numbers from text count as int or as double,
// whatever they are asked for, if they fit.
bool findBoolean(const Value& json, std::string_view key, bool fallback);
int32_t findInt(const Value& json, std::string_view key, int32_t fallback);
int64_t findLong(const Value& json, std::string_view key, int64_t fallback);
double findDouble(const Value& json, std::string_view key, double fallback);
std::string findString(const Value& json, std::string_view key, std::string_view fallback);

// The same with the fallback in a map of defaults. Throws std::out_of_range if it is needed and not there,
// std::bad_variant_access if it is of another kind.
bool findBoolean(const Value& json, std::string_view key, const Map& defaults);
int32_t findInt(const Value& json, std::string_view key, const Map& defaults);
int64_t findLong(const Value& json, std::string_view key, const Map& defaults);
double findDouble(const Value& json, std::string_view key, const Map& defaults);
std::string findString(const Value& json, std::string_view key, const Map& defaults);

// A new list of the elements, or of the one value that isn't a list. None if the key isn't there and there are no
// defaults. findTexts throws std::bad_variant_access for an element that is neither text nor null.
std::optional<std::vector<Value>> findList(const Value& json, std::string_view key, const Map& defaults = nullptr);
std::optional<std::vector<std::string>> findTexts(const Value& json, std::string_view key,
                                                  const Map& defaults = nullptr);

Value valueForKey(const Value& json, std::string_view key);      // the map's own entry only
Value objectFromPath(const Value& json, std::string_view path);  // "world.piece"; a backslash parts it as well
Value objectFromPath(const Value& json, std::string_view path, const Map& defaults);  // needs a default for the path

bool setParameter(const Value& json, std::string_view key, const Value& value);  // replaces the first one; false: none
Map merge(const Map& parent, const Map& child);  // lays the child over the parent, in place
Value mergeRecurse(const Value& parent, const Value& child);
Value deepCopy(const Value& json);

// Null if the text can't be read; the reason goes to the error output. Whoever needs the reason uses JSONParser.
Value stringToJSON(std::string_view source);
Map stringToMap(std::string_view source);

std::string objectToString(const Value& json, const std::string& pad = "");  // a line an entry; begins with a line end
std::string escape(std::string_view text);

// Without any blanks, and with texts as they stand: for short self-descriptions, not for text that is read again.
std::string toJSONString(const Value& json);
std::string stringKV(std::string_view key, const Value& value);
std::string stringObject(const std::vector<std::string>& pairs);
std::string stringArray(const std::vector<std::string>& elements);

}  // namespace JSONUtilities
}  // namespace orvu
