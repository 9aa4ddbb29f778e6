// Enumerations whose values are objects with a name, and sorted sets of them. Nothing in the game uses them yet.
#pragma once

#include <algorithm>
#include <cctype>
#include <set>
#include <stdexcept>
#include <string>
#include <utility>

namespace orvu {

// Base of one such value. Its class lists all of them in Values(), by name.
class JavaEnum {
 public:
  JavaEnum(std::string type, std::string name) : Name(std::move(name)), type_(std::move(type)) {}

  const std::string Name;

  std::string ToString() const {  // "Colour.RED"
    std::string text = type_ + "." + Name;
    std::transform(text.begin() + type_.size(), text.end(), text.begin() + type_.size(),
                   [](unsigned char c) { return std::toupper(c); });
    return text;
  }
  friend bool operator<(const JavaEnum& a, const JavaEnum& b) { return a.Name < b.Name; }

 private:
  std::string type_;
};

// A sorted set. Adding what it already holds throws std::invalid_argument.
template <class T>
class EnumSet : public std::set<T> {
 public:
  static EnumSet NoneOf() { return {}; }
  static EnumSet AllOf(const auto& values) {
    EnumSet set;
    for (const T& value : values) set.Add(value);
    return set;
  }
  static EnumSet Of(std::initializer_list<T> items) { return AllOf(items); }
  static EnumSet CopyOf(const EnumSet& set) { return set; }
  static EnumSet ComplementOf(const auto& values, const EnumSet& set) {
    EnumSet rest;
    for (const T& value : values) {
      if (!set.contains(value)) rest.Add(value);
    }
    return rest;
  }
  // The values from one to the other, both included. Throws std::invalid_argument if they don't come in this order.
  static EnumSet Range(const auto& values, const T& from, const T& to) {
    const auto isSame = [](const T& x) { return [&x](const T& y) { return !(x < y) && !(y < x); }; };
    if (isSame(from)(to)) return Of({from});
    const auto first = std::find_if(values.begin(), values.end(), isSame(from));
    const auto last = std::find_if(first, values.end(), isSame(to));
    if (last == values.end()) throw std::invalid_argument("No such range of values");
    return AllOf(std::set<T>(first, std::next(last)));
  }

  void Add(const T& item) {
    if (!this->insert(item).second) throw std::invalid_argument("The set already holds this value");
  }
  void Add(const EnumSet& other) {
    for (const T& item : other) Add(item);
  }
  void Remove(const EnumSet& other) {
    for (const T& item : other) this->erase(item);
  }
};

}  // namespace orvu
