// What the game reaches outside: servers, accounts and pages are lines in the player's own file "services.cfg" in the
// data folder, such as
//
//   page.feedback = https://…
//
// Nothing of it is in the program. Without its line a service isn't offered.
#pragma once

#include "runtime/settings_file.h"

namespace runtime {
class App;
}

runtime::SettingsFile serviceSettings(const runtime::App&);
