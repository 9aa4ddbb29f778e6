#include "match/services/scores.h"

#include <charconv>
#include <cmath>
#include <sstream>

#include "match/catalogue/letters.h"
#include "runtime/utf8.h"

namespace {

constexpr std::size_t kLongestName = 40, kMostLines = 100;

std::string harmless(std::string_view text) {
  std::string name;
  for (std::size_t at = 0; at < text.size();)
    if (const char32_t c = runtime::nextCharacter(text, at); c >= 0x20 && (c < 0x7F || c > 0x9F))
      runtime::appendCharacter(name, c);
  name = WithoutMarks(name);
  return std::string(runtime::firstCharacters(name, kLongestName));
}

}  // namespace

std::vector<Score> scoresOf(const std::vector<runtime::Kept>& board) {
  std::vector<Score> scores;
  for (const runtime::Kept& kept : board) {
    std::istringstream lines(kept.text);
    std::size_t count = 0;
    for (std::string line; count < kMostLines && std::getline(lines, line); ++count) {
      double value = 0;
      const auto [end, error] = std::from_chars(line.data(), line.data() + line.size(), value);
      const auto read = std::size_t(end - line.data());
      if (error != std::errc() || !std::isfinite(value) || read >= line.size() || line[read] != ' ') continue;
      if (const std::string name = harmless(std::string_view(line).substr(read + 1)); !name.empty())
        scores.push_back({kept.account(), name, value});
    }
  }
  return scores;
}

std::vector<Score> ratingsOf(const std::vector<runtime::Kept>& board) {
  std::vector<Score> ratings;
  for (const runtime::Kept& kept : board)
    if (const auto own = scoresOf({kept}); !own.empty())
      ratings.push_back({kept.account(), kept.account(), own.front().value});
  return ratings;
}

std::string numberText(double value) {
  char text[40];
  return {text, std::to_chars(text, text + sizeof text, value).ptr};
}

std::string scoreLine(double value, const std::string& name) { return numberText(value) + " " + name; }
