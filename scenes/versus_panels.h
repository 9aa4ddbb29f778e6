// The curtain before a match: both gods face to face. The screen that starts the match raises one, the match has
// another.
#pragma once

#include "app/godselect/versus_panels.h"

namespace scenes {

CharacterSelectVersusPanels& versusPanels(runtime::App&, bool inMatch = false);
CharacterSelectVersusPanels& versusPanelsOn(runtime::Object& canvas, std::string name);

}  // namespace scenes
