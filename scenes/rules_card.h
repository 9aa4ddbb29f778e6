// The card before the guided match, and before the first one of whoever has never played: four rules, each with a
// picture of the game's own pieces.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addRulesCard(runtime::App&);  // the template; once, at the program's start

}  // namespace scenes
