// GodCarousel: the gods' cards as a strip. One stands large in the middle, its neighbours small beside it, all others
// wait out of sight. It turns without an end.
#pragma once

#include <string>

#include "match/catalogue/cards.h"
#include "runtime/object.h"
#include "runtime/sequence.h"
#include "runtime/widgets.h"

class GodCarousel : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<Cards> cards;
    runtime::Given<runtime::Object> screen;     // the canvas, whose first child is the background
    runtime::Given<runtime::Object> middle;     // "CardSelected": above all others
    runtime::Given<runtime::Text> name, power;  // of the card in the middle
    float foot = 0;                             // of the screen, which stays free
  };
  explicit GodCarousel(Parts parts) : parts_(std::move(parts)) {}

  int count() const { return int(parts_.cards->GodCards.size()); }
  int chosen() const { return chosen_; }  // the card in the middle
  std::string nameOf(int card) const;     // as the player reads it
  runtime::Object& card(int) const;
  int cardAt(runtime::Vec2 screenPoint) const;  // of those that can be seen; -1: none

  void open(int card);
  void close();
  bool isOpen() const { return isOpen_; }
  bool isTurning() const { return turning_; }
  // By so many cards, forward if positive, one after the other and each as much faster. Nothing while it turns.
  void turn(int by);
  runtime::Sequence turnTo(int card);  // the shorter way, in less than three seconds

  // A card by itself, small, its middle at a place from the upper left of a 1920 × 1080 screen.
  void deal(int card, runtime::Vec2 middle);
  runtime::Sequence turnOver(int card);  // from its back, in a second
  runtime::Sequence takeChosen();        // turns it on its back, and begins with the first one again

  static constexpr float kRatio = 1.7140266f;  // of a card's height to its width

 private:
  runtime::Sequence run(int by);
  void layOut(float place);  // between two cards while it turns
  void show(runtime::Object& card, runtime::Vec2 upperLeft, float width);
  runtime::Sequence spin(int card, float towardsUs);
  float height() const;
  float largeWidth() const;

  Parts parts_;
  int chosen_ = 0;
  bool isOpen_ = false, turning_ = false;
};
