// The fields of a command, one after the other, in the order in which they stand in its struct.
//
//   eachField(move, [](auto& field) { … });
//
// So a new field travels without another line.
#pragma once

#include <cstddef>
#include <type_traits>

namespace protocol {

struct Anything {
  template <class T>
  operator T() const;
};

template <class C, class... Found>
consteval std::size_t countFields() {
  if constexpr (requires { C{Found{}..., Anything{}}; })
    return countFields<C, Found..., Anything>();
  else
    return sizeof...(Found);
}

template <class C, class Visit>
void eachField(C& command, Visit visit) {
  constexpr std::size_t count = countFields<std::remove_const_t<C>>();
  const auto all = [&visit](auto&... fields) { (visit(fields), ...); };
  static_assert(count <= 5, "add a line below");
  if constexpr (count == 1) {
    auto& [a] = command;
    all(a);
  } else if constexpr (count == 2) {
    auto& [a, b] = command;
    all(a, b);
  } else if constexpr (count == 3) {
    auto& [a, b, c] = command;
    all(a, b, c);
  } else if constexpr (count == 4) {
    auto& [a, b, c, d] = command;
    all(a, b, c, d);
  } else if constexpr (count == 5) {
    auto& [a, b, c, d, e] = command;
    all(a, b, c, d, e);
  }
}

}  // namespace protocol
