// How a match on the table is shown, in the form and in the log.
#pragma once

#include <functional>
#include <string_view>

#include "app/companion/companion_log_file.h"
#include "runtime/widgets.h"

namespace match_card {

void showGod(runtime::Picture&, std::string_view name);  // a god that nobody knows has no portrait
void showStar(runtime::Picture&, bool full);
void showBalance(runtime::Slider&);  // on its handle, which leans to the stronger side
// Once: while it is read, no second one comes. Where a new log can be begun, the player is asked, and then it goes on.
void tell(runtime::App&, const CompanionLogError&, std::function<void()> goOn = {});

}  // namespace match_card
