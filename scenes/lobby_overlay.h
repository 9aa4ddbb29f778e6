// What lies over the god selection when two players choose online, "LobbyOverlay".
#pragma once

#include "app/godselect/versus_panels.h"
#include "runtime/widgets.h"

namespace scenes {

void addOfferHint(runtime::Object& column);  // to the one who offers two gods

void addLobbyOverlay(runtime::Object& screen, CharacterSelectVersusPanels&);

}  // namespace scenes
