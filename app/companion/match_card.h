// How a match on the table is shown, in the form and in the log.
#pragma once

#include <string_view>

#include "app/companion/companion_log_file.h"
#include "runtime/widgets.h"

namespace match_card {

void showGod(runtime::Picture&, std::string_view name);  // a god that nobody knows has no portrait
void showStar(runtime::Picture&, bool full);
void showBalance(runtime::Slider&);                  // on its handle, which leans to the stronger side
void tell(runtime::App&, const CompanionLogError&);  // once: while it is read, no second one comes

}  // namespace match_card
