/*
 * Implements the settings tree: numbers read from text, values of one kind each, and maps that
 * keep their order. A map is a plain list of entries searched from the front, and setting a key
 * goes through the same search, which keeps keys unique.
 */
#include "engine/foundation/config_map.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/foundation/definitions.h"

namespace orvu {

// 3.0 gives 3, while 2.5 gives none. NaN fails the comparison with itself and infinity fails the
// range check, so the cast sees only numbers that fit.
std::optional<int64_t> Decimal::whole() const {
  if (const int64_t* exact = std::get_if<int64_t>(&value_)) return *exact;
  const double value = std::get<double>(value_);
  constexpr double limit = 9223372036854775808.0;  // 2^63: the first that doesn't fit
  if (std::trunc(value) != value || value < -limit || value >= limit) return std::nullopt;
  return static_cast<int64_t>(value);
}

// Whole numbers beyond 2^53 may be rounded here, as a double has no room for all their digits.
double Decimal::real() const {
  return std::visit([](auto value) { return static_cast<double>(value); }, value_);
}

std::string Decimal::text() const {
  if (const int64_t* exact = std::get_if<int64_t>(&value_)) return std::to_string(*exact);
  return Definitions::twodp(std::get<double>(value_));
}

Value::Value() = default;
Value::Value(std::nullptr_t) {}
Value::Value(int32_t value) : kind_(value) {}
Value::Value(double value) : kind_(value) {}
Value::Value(float value) : kind_(value) {}
Value::Value(const char* value) : kind_(std::string(value)) {}
Value::Value(std::string_view value) : kind_(std::string(value)) {}
Value::Value(std::string value) : kind_(std::move(value)) {}
Value::Value(Decimal value) : kind_(value) {}
// An empty pointer becomes null, which keeps the promise that a stored list or map can be followed
// without a check.
Value::Value(List value) : kind_(value ? Kinds(std::move(value)) : Kinds()) {}
Value::Value(Map value) : kind_(value ? Kinds(std::move(value)) : Kinds()) {}
// Takes the kind as it is, without that check for empty pointers.
Value::Value(Kinds kind) : kind_(std::move(kind)) {}
Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;

// The pointer holds only until a new key is added, which may move the entries.
const Value* ConfigMap::find(std::string_view key) const {
  const auto found = std::find_if(entries_.begin(), entries_.end(), [&](const Entry& e) { return e.first == key; });
  return found == entries_.end() ? nullptr : &found->second;
}

Value* ConfigMap::find(std::string_view key) { return const_cast<Value*>(std::as_const(*this).find(key)); }

// Setting a, b and then a again leaves a first, with its new value.
void ConfigMap::set(std::string_view key, Value value) {
  if (Value* present = find(key)) {
    *present = std::move(value);
  } else {
    entries_.emplace_back(std::string(key), std::move(value));
  }
}

}  // namespace orvu
