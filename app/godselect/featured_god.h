// CharacterSelectFeaturedGod: the banner of the god of the week above the tiles, whom one press chooses.
#pragma once

#include <functional>

#include "match/catalogue/gods_list.h"
#include "runtime/app.h"
#include "runtime/widgets.h"

class CharacterSelectFeaturedGod : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Picture> image, frame;
    runtime::Given<runtime::Text> heroText, heroTimeLeft, name;
    runtime::Given<runtime::Button> keepBtn;
  };
  explicit CharacterSelectFeaturedGod(Parts parts) : parts_(std::move(parts)) {}

  void Init(const CharacterSelectData&, const runtime::Date& now, std::function<void()> keep);
  // Who has the god now, and whether the player who is choosing may take him. His colours show only on a banner that
  // was pressed.
  void SetChosen(bool byFirst, bool bySecond, bool banned);

 private:
  void KeepButtonPressed();
  Parts parts_;
  std::function<void()> keep_;
  bool kept_ = false;
};
