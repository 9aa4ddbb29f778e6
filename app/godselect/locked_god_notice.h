// LockedGodNotice: why a god can't be chosen yet, and where he is won.
#pragma once

#include "match/catalogue/gods_list.h"
#include "runtime/widgets.h"

class LockedGodNotice : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Object> panel;
    runtime::Given<runtime::CanvasGroup> backing;
    runtime::Given<runtime::Text> title, text;  // the text's first child repeats it
    runtime::Given<runtime::Picture> portrait;
    runtime::Given<runtime::Button> close, toCampaign;
  };
  explicit LockedGodNotice(Parts parts) : parts_(std::move(parts)) {}

  void Open(const CharacterSelectData&);
  void Close();

 private:
  runtime::Sequence leave();
  Parts parts_;
};
