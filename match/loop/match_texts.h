// What a match says, in the player's language.
#pragma once

#include <string_view>

#include "match/model/texts.h"

MatchTexts matchTexts(std::string_view language);
