// The card that tells a god's power during the match.
#pragma once

#include "presentation/power_card.h"

namespace scenes {

PowerCard& addPowerCard(runtime::Object& screen);

}  // namespace scenes
