#include "app/shell/lock_icon.h"

#include "runtime/widgets.h"
#include "runtime/words.h"

void OdysseyLockIcon::Init(const std::string& pack, OdysseyLevelNodeState state) {
  object().get<runtime::Picture>()->show(runtime::upper(pack) == "ODYSSEY" ? "om_lockIcon_odyssey"
                                                                           : "Odyssey_LockStarting");
  if (state == OdysseyLevelNodeState::AVAILABLE) SwitchLockIcon();
}

void OdysseyLockIcon::SwitchLockIcon() {
  object().get<runtime::Picture>()->show("om_lockIcon_color_odyssey");
  object().setLocalPosition({0, -60, 0});
  object().setLocalScale(1);
}
