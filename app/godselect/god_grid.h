// GodGrid: the tiles of the gods on offer, four in a row, and the search among them.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "match/catalogue/gods_list.h"
#include "runtime/widgets.h"

// One tile. Pressed and released without a drag it says so.
class CharacterSelectButton : public runtime::Control {
 public:
  struct Parts {
    runtime::Given<runtime::Picture> portrait, frame;
    runtime::Given<runtime::Text> name;
    runtime::Given<runtime::CanvasGroup> hero;  // his mark
  };
  explicit CharacterSelectButton(Parts parts) : parts_(std::move(parts)) {}

  void Init(const CharacterSelectData&, int index, bool locked);
  void SetFrame(bool byFirst, bool bySecond, bool banned);  // who has chosen it; banned for the one who is choosing
  bool matches(const std::string& plainWords) const { return letters_.find(plainWords) != std::string::npos; }
  bool isCalled(const std::string& plainWords) const { return name_.find(' ' + plainWords) != std::string::npos; }

  void onPointerDown() override;
  void clicked() override;

  int id = -1;  // the god's place in the list
  std::function<void(CharacterSelectButton&)> pressed;
  bool isLocked() const { return locked_; }
  bool isBanned() const { return banned_; }

 private:
  Parts parts_;
  std::string letters_;  // what a search looks at
  std::string name_;     // with a space before each of its words
  bool locked_ = false, banned_ = false, hasBothTrophies_ = false;
  runtime::Vec2 downPosition_;
};

class GodGrid : public runtime::Component {
 public:
  void clear();
  CharacterSelectButton& add(const CharacterSelectData&, int index, bool locked);
  void layOut();  // those that the search leaves, whose name begins with its words before all others
  bool Search(const std::string& words);  // false: nobody is left
  const std::vector<runtime::Ref<CharacterSelectButton>>& tiles() const { return tiles_; }
  CharacterSelectButton* tile(int id) const;
  void leaveFree(float below);  // for a line under the tiles

  float banner = 0;  // room for the god of the week

 private:
  std::vector<runtime::Ref<CharacterSelectButton>> tiles_;
  std::string searched_;
};
