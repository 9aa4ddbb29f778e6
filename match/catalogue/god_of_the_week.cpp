#include "match/catalogue/god_of_the_week.h"

#include <algorithm>
#include <chrono>
#include <vector>

#include "match/catalogue/gods_list.h"
#include "match/catalogue/letters.h"

std::string GodOfTheWeek(const CharacterSelectRecord& gods, int block) {
  std::vector<std::string> featured;
  for (const CharacterSelectData& god : gods.data)
    if (god.isavailable && god.Pack != "Base" && god.Pack != "Odyssey" && god.name != "Mortal")
      featured.push_back(god.name);
  if (featured.empty()) return {};
  std::ranges::sort(featured, {}, PlainLetters);
  const std::size_t place = std::size_t(block) % featured.size();
  return place == 0 ? featured.back() : featured[place - 1];
}

int DayOfYear(const runtime::Date& date) {
  using namespace std::chrono;
  const year_month_day day{year(date.year), month(unsigned(date.month)), std::chrono::day(unsigned(date.day))};
  return int((sys_days(day) - sys_days(day.year() / January / 1)).count()) + 1;
}
