// Brings the god selection back when a film has ended by itself.
#pragma once

#include "runtime/object.h"

class CompanionVersusTutorial : public runtime::Component {
 public:
  void onShown() override;
  void onHidden() override;
  void VideoFinished();
};
