// The script of a match, `TutorialListofMoves`: actions that are played one after the other.
#pragma once

#include <string_view>

// Stands in it where the next action isn't known yet. The computer waits until it is.
inline constexpr std::string_view kScriptWaits = "...";
