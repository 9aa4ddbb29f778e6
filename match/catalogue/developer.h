// Whether the program was started with the developers' tools ("--developer"). What they store counts only then.
#pragma once

#include "runtime/app.h"

inline const runtime::PerApp<bool> withDeveloperTools{false};
