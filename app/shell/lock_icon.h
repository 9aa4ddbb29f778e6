// The lock of the campaign: over a closed island, and on the tile of a god who is still to be won.
#pragma once

#include <string>

#include "match/catalogue/campaign.h"
#include "runtime/object.h"

class OdysseyLockIcon : public runtime::Component {
 public:
  // With a golden ring when its god is won in the campaign (pack "Odyssey").
  void Init(const std::string& pack, OdysseyLevelNodeState);
  void SwitchLockIcon();  // it is open now
};
