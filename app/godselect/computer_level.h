// CharacterSelectAIButton: who plays a seat, a person or the computer at one of its five levels.
#pragma once

#include "runtime/widgets.h"

class CharacterSelectAIButton : public runtime::Component {
 public:
  struct Parts {
    int player = 0;
    runtime::Given<runtime::Text> text;
    runtime::Given<runtime::Picture> arrowNext, arrowPrev;  // their colour tells the level, too
  };
  explicit CharacterSelectAIButton(Parts parts) : parts_(std::move(parts)) {}

  void begin() override;
  void ButtonPressed(int dir);  // 1 or −1: one level up or down, and round

 private:
  void show(int level);
  Parts parts_;
};
