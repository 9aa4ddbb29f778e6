// What the game reaches outside, each with a line in the player's own file "services.cfg" in the data folder:
//
//   FeedbackPage=https://…
//
// Nothing of it is in the program. Without its line a service isn't offered.
#pragma once

#include <string>
#include <string_view>

namespace runtime {
class App;
}

std::string serviceSetting(const runtime::App&, std::string_view name);  // empty: there is no such line
