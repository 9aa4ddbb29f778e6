// Brings the god selection back when a film has ended by itself. Whoever is being guided goes on at once.
#pragma once

#include "runtime/object.h"

class CompanionVersusTutorial : public runtime::Component {
 public:
  void onShown() override;
  void onHidden() override;
  void VideoFinished();
};
