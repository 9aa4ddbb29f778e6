// Settings as trees: ordered maps with text keys, lists, and plain values. Games, boards, searches and evaluators are
// all set up from one; json.h reads them from text, writes them and looks things up in them.
//
//   Map config = map({{"topology", map({{"size", 5}})}, {"gods", true}, {"namedGods", list({"Apollo", "Pan"})}});
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace orvu {

class Value;
class ConfigMap;

// Lists and maps are shared: whoever holds the tree sees a change. JSONUtilities::deepCopy makes one of its own.
using List = std::shared_ptr<std::vector<Value>>;
using Map = std::shared_ptr<ConfigMap>;

// A number as it came from text, which doesn't tell an int from a double: whole ones are exact to 64 bits, others have
// 15 digits.
class Decimal {
 public:
  explicit Decimal(int64_t whole) : value_(whole) {}
  explicit Decimal(double real) : value_(real) {}

  std::optional<int64_t> whole() const;  // none if there is a fraction, or more than 64 bits
  double real() const;
  std::string text() const;

 private:
  std::variant<int64_t, double> value_;
};

// One value of a tree. Kinds are never converted: an int 3 isn't the double 3.
class Value {
 public:
  using Kinds = std::variant<std::monostate, bool, int32_t, double, float, std::string, Decimal, List, Map>;

  Value();  // null
  Value(std::nullptr_t);
  Value(std::same_as<bool> auto value) : Value(Kinds(value)) {}
  Value(int32_t value);
  Value(double value);
  Value(float value);
  Value(const char* value);
  Value(std::string_view value);
  Value(std::string value);
  Value(Decimal value);
  Value(List value);
  Value(Map value);
  Value(const Value& other);
  Value(Value&& other) noexcept;
  Value& operator=(const Value& other);
  Value& operator=(Value&& other) noexcept;
  ~Value();

  bool isNull() const { return std::holds_alternative<std::monostate>(kind_); }

  // The value if it is of that kind, else nullptr. A list or map is never an empty pointer.
  template <class Kind>
  const Kind* as() const {
    return std::get_if<Kind>(&kind_);
  }
  const Kinds& kind() const { return kind_; }

 private:
  explicit Value(Kinds kind);

  Kinds kind_;
};

// Keeps its entries in the order in which their keys came first.
class ConfigMap {
 public:
  using Entry = std::pair<std::string, Value>;

  ConfigMap() = default;
  ConfigMap(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) set(entry.first, entry.second);
  }

  const Value* find(std::string_view key) const;  // nullptr if there is none
  Value* find(std::string_view key);
  void set(std::string_view key, Value value);  // an existing key keeps its place

  size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

 private:
  std::vector<Entry> entries_;
};

inline Map map(std::initializer_list<ConfigMap::Entry> entries = {}) { return std::make_shared<ConfigMap>(entries); }
inline List list(std::initializer_list<Value> values = {}) { return std::make_shared<std::vector<Value>>(values); }

// A list of texts, for names and action histories.
template <class Texts>
List listOf(const Texts& texts) {
  return std::make_shared<std::vector<Value>>(texts.begin(), texts.end());
}

}  // namespace orvu
