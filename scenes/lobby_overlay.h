// What lies over the god selection when two players choose online, "LobbyOverlay".
#pragma once

#include "app/godselect/versus_panels.h"
#include "runtime/widgets.h"

namespace scenes {

void addLobbyOverlay(runtime::Object& screen, runtime::Object& panels, CharacterSelectVersusPanels&);

}  // namespace scenes
