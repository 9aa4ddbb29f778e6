// The names that an outside game service knows its achievements and boards by. Its ids belong to each installation:
// they are lines in "services.cfg", such as
//
//   achievement_pan_challenge = …
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace runtime {
class App;
}

namespace service_ids {

std::vector<std::string> names();
std::string of(const runtime::App&, std::string_view name);  // empty: not a name, or without an id here

}  // namespace service_ids
