// The god of the week: each seven-day block of the year features one god of the packs, in turn.
#pragma once

#include <string>

#include "runtime/app.h"

struct CharacterSelectRecord;

// `block` is the day of the year ÷ 7. Empty when no god can be featured.
std::string GodOfTheWeek(const CharacterSelectRecord&, int block);

int DayOfYear(const runtime::Date&);  // 1 January is 1
