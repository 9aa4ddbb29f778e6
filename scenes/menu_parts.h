// What several menu screens share.
#pragma once

#include "runtime/app.h"
#include "runtime/widgets.h"
#include "scenes/parts.h"

namespace scenes {

runtime::Object& menuCamera(runtime::App&);  // "Main Camera" with `MenuScript`: the first object of a menu scene

// A round arrow on every screen; words beside it name a place that isn't the last screen. The back key presses it, too.
runtime::Button& wayBack(runtime::Object& parent, std::string name, const Place&, const Label& leadsTo = "");

// The card with the ways to achievements and ratings, on a canvas of its own; `enable` opens it.
void achievementsPanel(runtime::App&, runtime::Button& enable);

void addLockIcon(runtime::App&);  // "OdysseyLockIconPrefab"

// How much glory there is, in the middle of the parent.
void addGlorySprites();
runtime::Object& gloryMeter(runtime::Object& parent);

void leaveSoon(runtime::Object& notice);  // after three seconds

}  // namespace scenes
