// What the account has earned, and the best players: screens over all others, which they leave as they are.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addAccountScreens(runtime::App&);  // the templates "Trophies" and "Ratings"

}  // namespace scenes
