#include "match/model/square.h"

std::string cellOf(Square s) {
  if (!s.onBoard()) return "";
  return {char('a' + s.x + 2), char('1' + s.z + 2)};
}

Square squareOf(std::string_view cell) {
  if (cell.size() < 2) return kNoSquare;
  const Square s{cell[0] - 'a' - 2, cell[1] - '1' - 2};
  return s.onBoard() ? s : kNoSquare;
}

Square wrapped(Square s) {
  const auto back = [](int v) { return v > 2 ? v - 5 : v < -2 ? v + 5 : v; };
  return {back(s.x), back(s.z)};
}

namespace {
struct Direction {
  std::string_view name;
  Square offset;
};
constexpr Direction kCompass[] = {{"E", {-1, 0}},   {"W", {1, 0}},   {"N", {0, -1}},  {"S", {0, 1}},
                                  {"NE", {-1, -1}}, {"SE", {-1, 1}}, {"NW", {1, -1}}, {"SW", {1, 1}}};
}  // namespace

std::string OrientWind(Square direction) {
  for (const Direction& d : kCompass)
    if (d.offset == direction) return std::string(d.name);
  return "";
}

Square OrientWindInverse(std::string_view name) {
  for (const Direction& d : kCompass)
    if (d.name == name) return d.offset;
  return {0, 0};
}
