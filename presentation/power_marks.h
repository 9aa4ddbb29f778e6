// On the ring of hearts around workers of Eros: by it they are found when it has to go.
#pragma once

#include "runtime/object.h"

class ErosHeartEffect : public runtime::Component {};
