// The values of an enumeration, as the compiler knows them. So a table with a row for each value can say that none is
// missing:
//
//   static_assert(std::size(kRows) == countOf<PowerButton>());
//
// The values count from 0, without a gap.
#pragma once

#include <array>
#include <cstddef>
#include <string_view>
#include <utility>

namespace runtime {

// "MainMenu" for Screen::MainMenu; empty for a number without a name. The compiler writes the value into the name of
// this function: "… value = Screen::MainMenu]", or "… value = (Screen)13]".
template <auto value>
consteval std::string_view enumeratorName() {
  constexpr std::string_view kBefore = "value = ";
  std::string_view name = __PRETTY_FUNCTION__;
  name.remove_prefix(name.find(kBefore) + kBefore.size());
  name = name.substr(0, name.find_first_of(";]"));
  name.remove_prefix(name.find_last_of(":)") + 1);
  return name.front() >= '0' && name.front() <= '9' ? std::string_view() : name;
}

template <class Enum, std::size_t from = 0>
consteval std::size_t countOf() {
  if constexpr (enumeratorName<static_cast<Enum>(from)>().empty())
    return from;
  else
    return countOf<Enum, from + 1>();
}

// In their order.
template <class Enum>
consteval auto enumeratorNames() {
  return []<std::size_t... i>(std::index_sequence<i...>) {
    return std::array{enumeratorName<static_cast<Enum>(i)>()...};
  }
  (std::make_index_sequence<countOf<Enum>()>());
}

}  // namespace runtime
