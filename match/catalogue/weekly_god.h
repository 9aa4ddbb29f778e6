// The god of the week: the gods outside the basic set and the campaign take turns, seven days each.
#pragma once

#include <string>

#include "match/catalogue/gods_list.h"
#include "runtime/app.h"

namespace weekly_god {

int dayOfYear(const runtime::Date&);  // 1 to 366

// The year's blocks of seven days count from 0. Empty: no god takes turns.
inline int weekOf(int dayOfYear) { return dayOfYear / 7; }
std::string in(int week, const CharacterSelectRecord& = GodList());  // as the god list has his name

}  // namespace weekly_god
