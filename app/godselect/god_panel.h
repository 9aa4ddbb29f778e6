// GodPanel: one player's side of the god selection. It shows the god that he has chosen, and writes his name into the
// settings, where the match will find it.
#pragma once

#include <array>
#include <string>

#include "match/catalogue/gods_list.h"
#include "runtime/widgets.h"

class GodPanel : public runtime::Component {
 public:
  struct Parts {
    int player = 0;
    runtime::Ref<runtime::Text> name = {};      // its parent repeats it as its shadow
    runtime::Given<runtime::Text> description;  // content of the scroll view above it
    runtime::Given<runtime::Picture> portrait, portraitBack, power;
    runtime::Given<runtime::Button> trophyGold, trophySilver, tutorial;
    runtime::Given<runtime::Object> computer;  // the button for who plays
    runtime::Given<runtime::Object> sets;      // the check boxes, shown with the random tile
  };
  explicit GodPanel(Parts parts) : parts_(std::move(parts)) {}

  void show(const CharacterSelectData&, bool instant);
  void showNobody();  // the guided first match begins so
  void showNobody(const std::string& heading, const std::string& words);
  void frameStep() override;  // the text follows the window's shape
  void SetHeroName(const std::string& name, const std::string& displayname);
  const Parts& parts() const { return parts_; }

 private:
  void SetPortrait(const std::string& sprite, bool instant);
  void SetDescription(const std::string& description);
  void SetGodPowerImage(const CharacterSelectData&);
  void SetAchievementTrophies(const CharacterSelectData&);
  void SetTutorial(const CharacterSelectData&);
  Parts parts_;
  runtime::Vec2 room_;  // that the text was set for
};
