#include "match/catalogue/weekly_god.h"

#include <algorithm>
#include <chrono>

namespace weekly_god {

int dayOfYear(const runtime::Date& date) {
  using namespace std::chrono;
  const sys_days day = year(date.year) / date.month / date.day, first = year(date.year) / January / 1;
  return int((day - first).count()) + 1;
}

std::string in(int week, const CharacterSelectRecord& gods) {
  std::vector<std::string> candidates;
  for (const CharacterSelectData& god : gods.data)
    if (god.isavailable && god.Pack != "Base" && god.Pack != "Odyssey" && god.name != "Mortal")
      candidates.push_back(god.name);
  if (candidates.empty()) return {};
  std::ranges::sort(candidates);
  const auto count = int(candidates.size());
  return candidates[std::size_t((week + count - 1) % count)];
}

}  // namespace weekly_god
