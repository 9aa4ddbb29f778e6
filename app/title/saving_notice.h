// Tells the player, once, when his progress can't be kept, because the disk is full or the like, and when some of it
// was lost. One for the whole run.
#pragma once

#include <deque>
#include <string>

#include "runtime/object.h"
#include "runtime/store.h"

class SavingNotice : public runtime::Component {
 public:
  void begin() override;
  void onDestroyed() override;

  void lateFrameStep() override;

 private:
  void tellOfLosses();
  void tell();
  void tellNext(std::string words);  // after what is being said
  runtime::Sequence sayAll();
  runtime::Sequence show(std::string words);
  runtime::Store::Saving told_ = runtime::Store::Saving::kWorks;
  std::deque<std::string> waiting_;
  runtime::Ref<runtime::Object> plate_;  // with what is being said
};
