/*
 * Reads settings text into a tree of Value, looks things up in such trees, merges and copies them,
 * and writes them out again. JSONParser decodes the source once; nextValue picks a reader by the
 * first character, and object() and array() call nextValue again for what they hold. The readers
 * share index_, so each must leave it just behind what it consumed. The find functions run
 * searchValueForKey first, then check the kind and turn to a fallback value or a map of defaults.
 * Of the two writers, objectToString indents and escapes, while toJSONString leaves texts as they
 * stand.
 */
#include "engine/foundation/json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <concepts>
#include <iostream>

#include "engine/foundation/definitions.h"
#include "engine/foundation/errors.h"
#include "engine/foundation/utf8.h"

namespace orvu {

namespace {

bool isSpace(char32_t c) {
  return (c >= 0x09 && c <= 0x0D) || c == ' ' || c == 0x85 || c == 0xA0 || c == 0x1680 ||
         (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

bool isDigit(char32_t c) { return c >= '0' && c <= '9'; }
bool isHexLetter(char32_t c) { return (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F'); }
bool isHighSurrogate(char32_t c) { return c >= 0xD800 && c < 0xDC00; }
bool isLowSurrogate(char32_t c) { return c >= 0xDC00 && c < 0xE000; }

std::string toUtf8(std::u32string_view characters) {
  std::string text;
  for (char32_t c : characters) appendUtf8(text, c);
  return text;
}

}  // namespace

// Decoding up front makes index_ count characters rather than bytes, so context() can cut the text
// anywhere without splitting a character.
JSONParser::JSONParser(std::string_view source) : source_(fromUtf8(source)) {}

// The first character is already consumed when a reader takes over, so string(), object() and
// array() start behind their opening sign and word() gets only the remaining letters. Text after
// the value is left unread, without an error.
Value JSONParser::nextValue() {
  const char32_t c = skipSpaces();
  switch (c) {
    case '"':
      return string();
    case '{':
      return object();
    case '[':
      return array();
    case 't':
      return word("rue", "true", true);
    case 'f':
      return word("alse", "false", false);
    case 'n':
      return word("ull", "null", nullptr);
    case END:
      fail("Found unexpected  end of file " + where());
  }
  if (c != '-' && !isDigit(c)) fail("Found unexpected " + toUtf8({&c, 1}) + where());
  // number() needs its first character, be it a digit or the minus, so it goes back.
  ungetc(c);
  return number();
}

Map JSONParser::object() {
  // Maps and lists share this count. It goes down again at the closing bracket, so only depth adds
  // up, not the number of neighbours: 500 levels pass, the 501st throws.
  if (++nesting_ > MAX_NESTING) fail("Nested too deeply" + where());
  const Map result = map();
  for (char32_t c = skipSpaces(); c != '}'; c = skipSpaces()) {
    if (c != '"') fail("Expected a key, found " + (c == END ? "end of file" : toUtf8({&c, 1})) + where());
    const std::string key = string();
    if (skipSpaces() != ':') {
      // getc has already moved on, so the character just read stands at index_ - 1. At the end of
      // the text getc doesn't move, and this is then the last character.
      fail("Expected :, found " + (index_ == 0 ? "[BOS]" : toUtf8({&source_[index_ - 1], 1})) + where());
    }
    result->set(key, nextValue());
  }
  --nesting_;
  return result;
}

List JSONParser::array() {
  if (++nesting_ > MAX_NESTING) fail("Nested too deeply" + where());
  const List result = list();
  for (char32_t c = skipSpaces(); c != ']'; c = skipSpaces()) {
    // The character was taken only to look for the closing bracket. If it is END, ungetc does
    // nothing and nextValue meets END again and throws, so an unclosed list can't loop forever.
    ungetc(c);
    result->push_back(nextValue());
  }
  --nesting_;
  return result;
}

std::string JSONParser::string() {
  std::u32string result;
  for (char32_t c = getc(); c != '"'; c = getc()) {
    if (c == END) fail("Found unexpected end of file in a text" + where());
    // The loop tests for the closing quote only on what getc returns, so a quote that comes out of
    // an escape becomes part of the text and doesn't end it.
    if (c == '\\') c = interpret();
    if (isLowSurrogate(c) && !result.empty() && isHighSurrogate(result.back())) {
      c = 0x10000 + ((result.back() - 0xD800) << 10) + (c - 0xDC00);  // two escapes for one character
      result.pop_back();
    }
    result += c;
  }
  return toUtf8(result);
}

char32_t JSONParser::interpret() {
  const char32_t c = getc();
  switch (c) {
    case '"':
    case '/':
    case '\\':
      return c;
    case 'b':
      return '\b';
    case 'f':
      return '\f';
    case 'n':
      return '\n';
    case 'r':
      return '\r';
    case 't':
      return '\t';
    case 'u':
      // Yields one 16-bit unit, which may be half a character; string() does the pairing.
      return hexDigits();
  }
  fail("Found unexpected escape code " + (c == END ? "end of file" : toUtf8({&c, 1})) + where());
}

char32_t JSONParser::hexDigits() {
  char32_t code = 0;
  for (int i = 0; i < 4; ++i) {
    const char32_t c = getc();
    if (!isDigit(c) && !isHexLetter(c)) {
      fail("Expected 4 hexadecimal digits after \\u but found " + (c == END ? "end of file" : toUtf8({&c, 1})) +
           where());
    }
    // Setting bit 0x20 turns a capital letter into a small one, so both cases share one formula: E
    // becomes e, and e - a + 10 is 14.
    code = code * 16 + (isDigit(c) ? c - '0' : (c | 0x20) - 'a' + 10);
  }
  return code;
}

Decimal JSONParser::number() {
  std::u32string characters(1, getc());
  char32_t c = getc();
  // Gathers more than a number may hold, so that 12ab fails as a whole instead of being read as 12
  // with ab left over.
  for (; isDigit(c) || isHexLetter(c) || c == '+' || c == '-' || c == '.' || c == 'x'; c = getc()) characters += c;
  ungetc(c);

  const std::string text = toUtf8(characters);
  const char* const end = text.data() + text.size();
  // from_chars stops without an error at the first character that doesn't fit, so the end has to
  // be compared too: 1-2 is gathered whole, read as 1 and refused.
  const auto check = [&](std::from_chars_result read) {
    if (read.ec == std::errc::result_out_of_range) throw std::out_of_range("Number out of range: " + text);
    if (read.ec != std::errc() || read.ptr != end) fail("Tried to parse " + text + " as number" + where());
  };

  // Must come before the test for an exponent, since 0x1E holds that letter. from_chars takes no
  // prefix, so it is skipped. The 64 bits are reinterpreted as signed: 0xFFFFFFFFFFFFFFFF becomes
  // -1.
  if (text.starts_with("0x")) {
    uint64_t bits = 0;
    check(std::from_chars(text.data() + 2, end, bits, 16));
    return Decimal(static_cast<int64_t>(bits));
  }
  if (text.find_first_of(".eE") == std::string::npos) {
    int64_t whole = 0;
    check(std::from_chars(text.data(), end, whole));
    return Decimal(whole);
  }
  double real = 0;
  std::from_chars_result read = std::from_chars(text.data(), end, real);
  const size_t exponent = text.find_first_of("eE");
  // from_chars reports too large and too small alike and leaves real at 0. The minus behind the
  // exponent letter tells them apart: 1e-400 reads as 0, 1e400 throws.
  if (read.ec == std::errc::result_out_of_range && exponent != std::string::npos && text[exponent + 1] == '-') {
    read.ec = {};  // too close to 0 to tell
  }
  check(read);
  constexpr double limit = 7.9228162514264337e28;  // as much as a decimal number of 96 bits holds
  if (std::abs(real) > limit) throw std::out_of_range("Number out of range: " + text);
  // Rounds by way of text and reads the result back, so 0.12345678901234567 becomes
  // 0.123456789012346.
  const std::string digits = Definitions::twodp(real);  // 15 digits: what a double holds in any case
  std::from_chars(digits.data(), digits.data() + digits.size(), real);
  return Decimal(real);
}

// Checks the letters after the first one, which nextValue has consumed, and hands back the
// ready-made value. What follows the word isn't looked at.
Value JSONParser::word(std::string_view rest, std::string_view name, Value value) {
  for (char expected : rest) {
    if (getc() != static_cast<char32_t>(expected)) {
      fail("Expected " + std::string(name) + ", found something else. Context: " + context());
    }
  }
  return value;
}

char32_t JSONParser::getc() { return index_ < source_.size() ? source_[index_++] : END; }

// Takes back exactly one getc, so c must be what the last call returned. END is left out because
// getc didn't advance for it.
void JSONParser::ungetc(char32_t c) {
  if (c != END) --index_;
}

char32_t JSONParser::skipSpaces() {
  char32_t c = getc();
  while (c == ',' || isSpace(c)) c = getc();
  return c;
}

std::string JSONParser::where() const { return " at " + std::to_string(index_) + ". Context: " + context(); }

// The text around the position: 20 characters before it, ### and 20 more.
std::string JSONParser::context() const {
  constexpr size_t width = 20;
  const std::u32string_view source = source_;
  const size_t start = index_ > width ? index_ - width : 0;
  const std::string before = (start > 0 ? "..." : "") + toUtf8(source.substr(start, index_ - start));
  if (index_ >= source.size()) return before;
  const std::string here = before + "###" + toUtf8(source.substr(index_, 1));
  if (index_ + 1 >= source.size()) return here + "EOF";
  // The next character is already in the text, so 19 more complete the 20. index_ + width is the
  // first one not shown; if it exists the text goes on, otherwise |EOF marks its end.
  const std::string after = toUtf8(source.substr(index_ + 1, width - 1));
  return here + after + (index_ + width < source.size() ? "..." : "|EOF");
}

void JSONParser::fail(const std::string& what) const { throw JSONParserException(what); }

namespace JSONUtilities {

namespace {

std::optional<bool> asBoolean(const Value& value) {
  const bool* found = value.as<bool>();
  return found ? std::optional(*found) : std::nullopt;
}

// A double or float in the tree isn't converted, even if it is whole, so findInt and findLong
// treat it as missing.
std::optional<int64_t> asLong(const Value& value) {
  if (const int32_t* found = value.as<int32_t>()) return *found;
  if (const Decimal* found = value.as<Decimal>()) return found->whole();
  return std::nullopt;
}

// An int32_t doesn't count either: findDouble on a value set in code as the int 5 gives the
// fallback.
std::optional<double> asDouble(const Value& value) {
  if (const double* found = value.as<double>()) return *found;
  if (const Decimal* found = value.as<Decimal>()) return found->real();
  return std::nullopt;
}

std::optional<std::string> asText(const Value& value) {
  const std::string* found = value.as<std::string>();
  return found ? std::optional(*found) : std::nullopt;
}

// Treats a null map like one without the key. The reference points into the map, so it lasts no
// longer than the entry does.
const Value& defaultFor(const Map& defaults, std::string_view key) {
  const Value* found = defaults ? defaults->find(key) : nullptr;
  if (!found) throw std::out_of_range("No default for the setting " + std::string(key));
  return *found;
}

// std::get takes the exact kind and converts nothing. Since JSONParser stores numbers as Decimal,
// a map read from text can't supply defaults for numbers here.
template <class Kind>
Kind defaultFor(const Map& defaults, std::string_view key) {
  return std::get<Kind>(defaultFor(defaults, key).kind());
}

}  // namespace

std::optional<int32_t> asInt(const Value& value) {
  const std::optional<int64_t> found = asLong(value);
  // Casting there and back shows whether the number fits: 3000000000 turns into -1294967296,
  // differs, and counts as not found.
  if (!found || *found != static_cast<int32_t>(*found)) return std::nullopt;
  return static_cast<int32_t>(*found);
}

// Depth first. A null deeper down doesn't end the search, but a null of the map's own does:
// {"a":{"k":null},"b":{"k":5}} gives 5 for k, while {"k":null,"a":{"k":5}} gives null.
Value searchValueForKey(const Value& json, std::string_view key) {
  if (const Map* found = json.as<Map>()) {
    if (const Value* own = (*found)->find(key)) return *own;
    for (const auto& [name, value] : **found) {
      if (Value inner = searchValueForKey(value, key); !inner.isNull()) return inner;
    }
  } else if (const List* values = json.as<List>()) {
    for (const Value& value : **values) {
      if (Value inner = searchValueForKey(value, key); !inner.isNull()) return inner;
    }
  }
  return {};
}

bool containsKey(const Value& json, std::string_view key) { return !searchValueForKey(json, key).isNull(); }

// In this and the following look-ups the kind is checked only after the search. If the first value
// found is of the wrong kind, the fallback is used, even if a fitting one stands further on.
bool findBoolean(const Value& json, std::string_view key, bool fallback) {
  return asBoolean(searchValueForKey(json, key)).value_or(fallback);
}

int32_t findInt(const Value& json, std::string_view key, int32_t fallback) {
  return asInt(searchValueForKey(json, key)).value_or(fallback);
}

int64_t findLong(const Value& json, std::string_view key, int64_t fallback) {
  return asLong(searchValueForKey(json, key)).value_or(fallback);
}

double findDouble(const Value& json, std::string_view key, double fallback) {
  return asDouble(searchValueForKey(json, key)).value_or(fallback);
}

std::string findString(const Value& json, std::string_view key, std::string_view fallback) {
  return asText(searchValueForKey(json, key)).value_or(std::string(fallback));
}

bool findBoolean(const Value& json, std::string_view key, const Map& defaults) {
  const auto found = asBoolean(searchValueForKey(json, key));
  return found ? *found : defaultFor<bool>(defaults, key);
}

int32_t findInt(const Value& json, std::string_view key, const Map& defaults) {
  const auto found = asInt(searchValueForKey(json, key));
  return found ? *found : defaultFor<int32_t>(defaults, key);
}

int64_t findLong(const Value& json, std::string_view key, const Map& defaults) {
  const auto found = asLong(searchValueForKey(json, key));
  // The default for a long has to be stored as int32_t too, and is widened here.
  return found ? *found : defaultFor<int32_t>(defaults, key);
}

double findDouble(const Value& json, std::string_view key, const Map& defaults) {
  const auto found = asDouble(searchValueForKey(json, key));
  return found ? *found : defaultFor<double>(defaults, key);
}

std::string findString(const Value& json, std::string_view key, const Map& defaults) {
  const auto found = asText(searchValueForKey(json, key));
  return found ? *found : defaultFor<std::string>(defaults, key);
}

std::optional<std::vector<Value>> findList(const Value& json, std::string_view key, const Map& defaults) {
  Value found = searchValueForKey(json, key);
  // A key that is there but null is treated as absent, so it takes the default as well.
  if (found.isNull()) {
    if (!defaults) return std::nullopt;
    found = defaultFor(defaults, key);
  }
  // Copies the vector, so adding or removing elements in the result doesn't change the list in the
  // tree.
  if (const List* values = found.as<List>()) return **values;
  return std::vector<Value>{found};
}

std::optional<std::vector<std::string>> findTexts(const Value& json, std::string_view key, const Map& defaults) {
  const auto values = findList(json, key, defaults);
  if (!values) return std::nullopt;
  std::vector<std::string> texts;
  for (const Value& value : *values) texts.push_back(value.isNull() ? "" : std::get<std::string>(value.kind()));
  return texts;
}

Value valueForKey(const Value& json, std::string_view key) {
  const Map* found = json.as<Map>();
  const Value* own = found ? (*found)->find(key) : nullptr;
  return own ? *own : Value();
}

Value objectFromPath(const Value& json, std::string_view path) {
  Value current = json;
  // For "world.piece" the first round looks up the 5 characters before the point and goes on at 6;
  // the second ends at 11, the size, and sets start to 12, which stops the loop. A step that finds
  // nothing, or meets something other than a map, ends it early with null.
  for (size_t start = 0; !current.isNull() && start <= path.size();) {
    const size_t end = std::min(path.find_first_of(".\\", start), path.size());
    current = valueForKey(current, path.substr(start, end - start));
    start = end + 1;
  }
  return current;
}

Value objectFromPath(const Value& json, std::string_view path, const Map& defaults) {
  // The default stands under the whole path as a single key, not in nested maps. It is demanded
  // before json is looked at, so a missing default shows even when the setting itself is present.
  const Value* fallback = defaults ? defaults->find(path) : nullptr;
  if (!fallback) {
    throw NotSupportedException(std::string(path) + " missing.  Defaults must be present for all objects.");
  }
  const Value found = objectFromPath(json, path);
  return found.isNull() ? *fallback : found;
}

// Writes through the map's handle, so the caller's tree changes although json is const. Goes in
// the same order as searchValueForKey, but a key with a null value counts as found here. A key
// that is nowhere isn't added.
bool setParameter(const Value& json, std::string_view key, const Value& value) {
  if (const List* values = json.as<List>()) {
    return std::any_of((*values)->begin(), (*values)->end(),
                       [&](const Value& v) { return setParameter(v, key, value); });
  }
  const Map* found = json.as<Map>();
  if (!found) return false;
  if (Value* own = (*found)->find(key)) {
    *own = value;
    return true;
  }
  return std::any_of((*found)->begin(), (*found)->end(),
                     [&](const auto& e) { return setParameter(e.second, key, value); });
}

Map merge(const Map& parent, const Map& child) {
  if (!parent || !child) return parent ? parent : child;
  // The result can be ignored: both sides are maps, so the merge happens inside parent.
  mergeRecurse(parent, child);
  return parent;
}

// Returns what should stand in the parent's place: the parent itself, changed, if both are maps or
// both are lists, else the child. A null child therefore overwrites a value. If it throws, entries
// merged before that stay changed.
Value mergeRecurse(const Value& parent, const Value& child) {
  if (parent.isNull() || child.isNull()) return child;
  if (const List* values = child.as<List>()) {
    const List* into = parent.as<List>();
    if (!into) return child;
    // Lists merge by position, and a shorter child leaves the tail alone: [9] over [1,2,3] gives
    // [9,2,3].
    for (size_t i = 0; i < (*values)->size(); ++i) {
      const Value& value = (**values)[i];
      if (i < (*into)->size()) {
        (**into)[i] = mergeRecurse((**into)[i], value);
      } else {
        (*into)->push_back(value);
      }
    }
    return parent;
  }
  if (const Map* entries = child.as<Map>()) {
    const Map* into = parent.as<Map>();
    if (!into) return child;
    for (const auto& [key, value] : **entries) {
      const Value* present = (*into)->find(key);
      (*into)->set(key, present ? mergeRecurse(*present, value) : value);
    }
    return parent;
  }
  if (child.as<std::string>() || child.as<int32_t>() || child.as<bool>()) return child;
  // Reached only when the parent already holds a value in this place. Under a new key, or over a
  // null, the same kinds of number are taken over above without a throw.
  const char* kind = child.as<double>() ? "double" : child.as<float>() ? "float" : "decimal";
  throw NotSupportedException("Don't know what to do with " + std::string(kind) + ": " + objectToString(child));
}

// Builds new maps and lists at each level, so a merge or setParameter on the copy leaves the
// original as it was.
Value deepCopy(const Value& json) {
  if (const List* values = json.as<List>()) {
    const List copy = list();
    for (const Value& value : **values) copy->push_back(deepCopy(value));
    return copy;
  }
  if (const Map* entries = json.as<Map>()) {
    const Map copy = map();
    for (const auto& [key, value] : **entries) copy->set(key, deepCopy(value));
    return copy;
  }
  return json;
}

Value stringToJSON(std::string_view source) {
  // Empty text gives null without a message; stringToMap has no such exception and reports it.
  if (source.empty()) return {};
  try {
    return JSONParser(source).nextValue();
  } catch (const std::exception& e) {
    std::cerr << e.what() << '\n' << source << '\n';
    return {};
  }
}

Map stringToMap(std::string_view source) {
  try {
    const Value value = JSONParser(source).nextValue();
    if (const Map* found = value.as<Map>()) return *found;
    // Caught just below, so a value that isn't an object is reported like text that can't be read.
    throw JSONParserException("Expected an object");
  } catch (const std::exception& e) {
    std::cerr << e.what() << '\n' << source << '\n';
    return nullptr;
  }
}

namespace {

// Appends the text of a value whose container stands at this indent.
struct Writer {
  std::string& text;
  const std::string& pad;

  void operator()(std::monostate) const { text += "null"; }
  void operator()(bool value) const { text += value ? "true" : "false"; }
  void operator()(int32_t value) const { text += std::to_string(value); }
  // Covers float and double; the overload of twodp follows the type and so gives 7 or 15 digits.
  void operator()(std::floating_point auto value) const {
    text += std::isfinite(value) ? Definitions::twodp(value) : "null";  // no reader takes an infinity
  }
  void operator()(const Decimal& value) const { text += value.text(); }
  void operator()(const std::string& value) const { ((text += '"') += escape(value)) += '"'; }

  void operator()(const List& values) const {
    block('[', ']', *values, [&](const Value& value) { inner(value); });
  }
  void operator()(const Map& entries) const {
    // The key goes through the overload for texts, so it is quoted and escaped too. With an empty
    // pad, {"a":1} becomes a line end, {, a line end, a tab, "a":1, a line end and }.
    block('{', '}', *entries, [&](const ConfigMap::Entry& entry) {
      text += '\t';
      (*this)(entry.first);
      text += ':';
      inner(entry.second);
    });
  }

  void block(char open, char close, const auto& entries, auto writeEntry) const {
    ((text += '\n') += pad) += open;
    bool first = true;
    for (const auto& entry : entries) {
      if (!first) text += ',';
      first = false;
      (text += '\n') += pad;
      writeEntry(entry);
    }
    ((text += '\n') += pad) += close;
  }
  // The longer pad is a temporary that Writer only refers to. It lives until the visit is over, so
  // a Writer made this way mustn't be kept.
  void inner(const Value& value) const { std::visit(Writer{text, pad + '\t'}, value.kind()); }
};

}  // namespace

std::string objectToString(const Value& json, const std::string& pad) {
  std::string text;
  std::visit(Writer{text, pad}, json.kind());
  return text;
}

std::string escape(std::string_view text) {
  // The two strings run in parallel: a line end is number 5 in special, and number 5 in letters is
  // n. Whoever adds a character must add it to both at the same place, and to
  // JSONParser::interpret. Other control characters pass unchanged.
  constexpr std::string_view special = "\"\\/\b\f\n\r\t", letters = "\"\\/bfnrt";
  std::string result;
  for (char c : text) {
    const size_t which = special.find(c);
    if (which != std::string_view::npos) result += '\\';
    result += which == std::string_view::npos ? c : letters[which];
  }
  return result;
}

std::string toJSONString(const Value& json) {
  if (const std::string* text = json.as<std::string>()) return '"' + *text + '"';
  if (const List* values = json.as<List>()) {
    std::vector<std::string> elements;
    for (const Value& value : **values) elements.push_back(toJSONString(value));
    return stringArray(elements);
  }
  if (const Map* entries = json.as<Map>()) {
    std::vector<std::string> pairs;
    for (const auto& [key, value] : **entries) pairs.push_back(stringKV(key, value));
    return stringObject(pairs);
  }
  // Only plain values get here, and for them objectToString writes neither line ends nor
  // indentation.
  return objectToString(json);
}

namespace {

std::string joined(char open, const std::vector<std::string>& parts, char close) {
  std::string text(1, open);
  // Empty before the first part and a comma from then on, so an empty list gives just the two
  // brackets.
  const char* separator = "";
  for (const std::string& part : parts) {
    text += separator + part;
    separator = ",";
  }
  return text + close;
}

}  // namespace

// Calls toJSONString, which calls this again for each entry of a map, so nested maps come out
// whole. The key isn't escaped.
std::string stringKV(std::string_view key, const Value& value) {
  return '"' + std::string(key) + "\":" + toJSONString(value);
}

std::string stringObject(const std::vector<std::string>& pairs) { return joined('{', pairs, '}'); }
std::string stringArray(const std::vector<std::string>& elements) { return joined('[', elements, ']'); }

}  // namespace JSONUtilities
}  // namespace orvu
