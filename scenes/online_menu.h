// The online panel of the mode selection, and the one for friends above it.
#pragma once

#include "app/online/online_menu.h"
#include "runtime/app.h"

namespace scenes {

OnlineMenu& addOnlineMenu(runtime::Object& screen, runtime::Picture& blocker);
void addOnlineMenuTemplates(runtime::App&);  // and the sprites

}  // namespace scenes
