// The engine's own errors. Each says what was wrong with what.
#pragma once

#include <stdexcept>

namespace orvu {

// Asked for something that isn't possible: an action that isn't legal, an unknown strength.
class NotSupportedException : public std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Asked for something that this kind of object doesn't offer.
class NotImplementedException : public std::logic_error {
  using std::logic_error::logic_error;
};

}  // namespace orvu
