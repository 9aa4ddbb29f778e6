// Sounds of the match: one-shots at the volume of the settings, once the sound banks are loaded.
#pragma once

#include <string_view>

#include "runtime/app.h"

inline const runtime::PerApp<bool> effectsAreSilent{false};  // while the tutorial plays its opening

void playEffect(std::string_view event);                                   // "event:/SFX/Generic/Move"
inline void playClick() { playEffect("event:/SFX/Generic/Select Icon"); }  // of every button
bool soundIsReady();

// A step's knock, a block's thud: heard when what has just been set going touches the ground.
void playOnLanding(std::string_view event);     // a literal
void touchGround();                             // nothing, if nothing waits
inline const runtime::PerApp<int> landings{0};  // so often has something touched it
