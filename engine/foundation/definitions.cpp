/*
 * Turns numbers and durations into text with std::to_chars, whose decimal point doesn't depend on
 * the locale. formatMs splits a duration into hours and minutes and leaves the remainder to
 * seconds().
 */
#include "engine/foundation/definitions.h"

#include <algorithm>
#include <charconv>

namespace orvu::Definitions {

namespace {

template <class Real>
std::string general(Real value, int digits) {
  char text[32];
  char* end = std::to_chars(text, text + sizeof text, value, std::chars_format::general, digits).ptr;
  std::replace(text, end, 'e', 'E');
  return {text, end};
}

std::string seconds(int64_t ms) {
  char text[32];
  char* end = std::to_chars(text, text + sizeof text, static_cast<double>(ms) / 1000, std::chars_format::fixed, 2).ptr;
  return std::string(text, end) + "s";
}

}  // namespace

std::string twodp(double value) { return general(value, 15); }
// Widened to double, 0.1f would come out as 0.100000001490116.
std::string twodp(float value) { return general(value, 7); }

std::string formatMs(int64_t ms) {
  constexpr int64_t second = 1000, minute = 60 * second, hour = 60 * minute;
  if (ms < second) return std::to_string(ms) + "ms";
  if (ms < minute) return seconds(ms);
  // For 3725040 ms, 125040 / 60000 gives 2 minutes and the remaining 5040 ms give 5.04s, so the
  // result is 1h2m5.04s.
  const std::string rest = std::to_string(ms % hour / minute) + "m" + seconds(ms % minute);
  return ms < hour ? rest : std::to_string(ms / hour) + "h" + rest;
}

}  // namespace orvu::Definitions
