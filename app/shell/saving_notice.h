// Tells the player, once, when his progress can't be kept: the disk is full, or the like. One for the whole run.
#pragma once

#include "runtime/object.h"
#include "runtime/store.h"

class SavingNotice : public runtime::Component {
 public:
  void begin() override;
  void onDestroyed() override;

 private:
  void tell();
  runtime::Sequence show(std::string words);
  runtime::Store::Saving told_ = runtime::Store::Saving::kWorks;
};
