// Who plays an app's effects: a film inside the game is heard through the game around it, at its volume.
#pragma once

#include "runtime/app.h"

inline const runtime::PerApp<runtime::App*> speaker{nullptr};  // none: the app itself
