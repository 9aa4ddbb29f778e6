#include "match/catalogue/seat_color.h"

#include <algorithm>
#include <cmath>

std::string seatColorCode(runtime::Color color) {
  std::string code;
  for (const float part : {color.r, color.g, color.b}) {
    const std::string digits = std::to_string(std::lrint(std::clamp(part, 0.f, 1.f) * 255));
    code += std::string(3 - digits.size(), '0') + digits;
  }
  return code;
}

std::optional<runtime::Color> seatColor(std::string_view code) {
  if (code.size() != 9 || !std::ranges::all_of(code, [](char c) { return c >= '0' && c <= '9'; })) return {};
  const auto part = [&](std::size_t at) {
    return (code[at] - '0') * 100 + (code[at + 1] - '0') * 10 + code[at + 2] - '0';
  };
  if (std::max({part(0), part(3), part(6)}) > 255) return {};
  return runtime::Color::bytes(part(0), part(3), part(6));
}
