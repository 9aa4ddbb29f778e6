// How the title looks: the pictures that one flies through down to the island, the logo, the publisher's splash.
#pragma once

#include "app/title/intro_transition.h"

namespace scenes {

// Where the main buttons stand: a tenth above the lower edge of the screen, whatever its shape.
inline constexpr runtime::Vec2 kTitleButtons{0.5f, 0.115f}, kTitleLogo{0.5f, 0.9f};

IntroTransition::Pictures addTitlePictures(runtime::Object& screen);
bool titleIsMissing(runtime::App&);  // some of them are still being made
runtime::Object& addLogo(runtime::Object& ui);
runtime::Object& addPublisher(runtime::Object& parent, const struct Place&);
runtime::Object& addSplash(runtime::Object& screen);

}  // namespace scenes
