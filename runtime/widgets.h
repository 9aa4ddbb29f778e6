// Widgets: what the player reads and presses.
//
// A widget is an object below a Canvas with a Box (its rectangle) and one or more of the components here. The canvas is
// 1920 units wide and as high as the window's shape asks; y runs up. Children are drawn after their parents, later
// siblings over earlier ones.
//
// Setting a value from code calls the listeners, at once, only when the value changed; `setWithoutNotify` calls none.
#pragma once

#include <algorithm>
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "runtime/object.h"
#include "runtime/painter.h"
#include "runtime/signal.h"

namespace runtime {

class Bitmap;
class Stage;

// Its object is kept in the middle of the screen, scaled so that world positions of widgets are screen units.
class Canvas : public Component {
 public:
  int order = 0;           // higher ones on top
  float unitsWide = 1920;  // of its own; drawing scales
  void awaken() override { place(); }
  void begin() override { place(); }
  void frameStep() override { place(); }
  void place() const;
};

// The rectangle of a widget: pinned to its parent's between two anchors (0 to 1), moved by `anchored`, as large as
// `size` beyond the distance of the anchors. Its place is that of its pivot. Object::localPosition is another view of
// the same value.
class Box : public Component {
 public:
  Vec2 anchorLow{0.5f, 0.5f}, anchorHigh{0.5f, 0.5f}, pivot{0.5f, 0.5f};
  Vec2 size{100, 100};
  Vec2 anchored() const;
  void setAnchored(Vec2);
  Rect rect() const;       // in canvas units, without rotation and scale of its own object
  Vec2 wholeSize() const;  // with the stretch between the anchors
  // Where it lies on the screen, turned and scaled: lower left, upper left, upper right, lower right.
  std::array<Vec2, 4> corners() const;
  void stretch(float margin = 0);  // fills the parent

  Rect localRect() const;  // in its own space, where the pivot is (0, 0)
  void awaken() override { place(); }
  // Follows its anchors after the parent, or the window, has changed. All functions here do it first, and drawing.
  void place() const;
  void placeBelow(const Object& parent) const;  // when all above is in place already
  std::array<Vec2, 4> cornersInPlace() const;   // when it is in place itself

 private:
  mutable Vec2 reference_, placed_;  // the point of the anchors that `anchored` counts from; the last local position
  mutable const Object* parent_ = nullptr;
};

// Shows, fades and blocks a whole branch.
class CanvasGroup : public Component {
 public:
  float opacity = 1;
  bool interactable = true;
  bool takesTaps = true;
  bool ignoresParents = false;
};

class Graphic : public Component {
 public:
  Color tint;
  bool visible = true;
  bool takesTaps = true;
};

// Marks: <size=40>…</size>, <color=#RRGGBB>…</color>, <b>…</b>; "\n" starts a line. Long lines wrap at the box.
class Text : public Graphic {
 public:
  Text() { takesTaps = false; }
  std::string text;
  Font font = Font::kText;
  float size = 30;
  bool automaticSize = false;  // as large as fits, between these
  float smallest = 18, largest = 60;
  Align align = Align::kCentre;
  float vertical = 0.5f;  // 0 lower edge, 1 upper edge
  bool wraps = true;
  bool plain = false;    // no marks: for what players, files and other devices have written
  bool oneLine = false;  // smaller where it doesn't fit, down to `smallest`, and then cut short
  Color shadow{0, 0, 0, 0};

  // What a text field shows in it.
  struct Editing {
    bool on = false;  // what lies outside the box isn't drawn
    Vec2 scroll;      // by which the text is moved
    bool hasCaret = false;
    std::size_t caret = 0, markedFrom = 0, markedTo = 0;  // bytes of the text
  } editing;

  float shownSize() const;  // the size that automaticSize chose
  Vec2 extent() const;      // width and height of the text as it is set in its box, for what must fit around it

  // The text as set lines, worked out again only when something above has changed.
  struct Layout;
  const Layout& layout() const;

 private:
  mutable std::shared_ptr<Layout> layout_;
};

// Shows a sprite, or a picture made of pixels: one that other code fills, a view of things in space, or the sprite
// itself, drawn once and then only shown moved, turned, scaled, tinted and faded.
class Picture : public Graphic {
 public:
  const Sprite* sprite = nullptr;        // none: a plain rectangle
  const Sprite* override = nullptr;      // shown instead while set
  bool keepPixels = false;               // for sprites of many shapes, above all when they move
  bool isSolid = false;                  // nothing shows through what is kept: that saves half the work
  Ref<Stage> stage;                      // instead of a sprite; drawn once, see-through where nothing stands
  std::shared_ptr<const Bitmap> bitmap;  // instead of all these, stretched over the box
  float bitmapRadius = 0;                // of its corners
  void drawAnew() { kept = nullptr; }    // what is kept has changed
  enum Fills { kWhole, kUp, kRight, kRadial } fills = kWhole;
  float fillAmount = 1;
  // Only what lies at x * cut.x + y * cut.y + cut.z >= 0 of each is seen, from its pivot.
  std::vector<Vec3> cuts;
  void show(std::string_view spriteName);

  struct Kept;
  mutable std::shared_ptr<Kept> kept;  // the renderer's
};

// Common to everything that can be pressed.
class Control : public Component {
 public:
  bool interactable = true;
  Color normalTint, hoverTint, pressedTint{0.82f, 0.82f, 0.82f, 1}, disabledTint{0.9f, 0.9f, 0.9f, 0.6f};
  // Shown by the picture on the same object while it is held, or can't be used. Then nothing darkens or turns grey.
  const Sprite *pressedSprite = nullptr, *disabledSprite = nullptr;
  bool usable() const;  // active, interactable, and so are the groups above
  bool hovered() const { return hovered_; }
  bool held() const { return held_; }
  void onPointerDown() override { held_ = true; }
  void onPointerUp() override { held_ = false; }
  void onPointerEnter() override { hovered_ = true; }
  void onPointerExit() override { hovered_ = false; }
  virtual void clicked() {}                      // pressed and released on it
  virtual void dragged(Vec2 /*screenPoint*/) {}  // while held, first at the press
  virtual void typed(std::string_view /*utf8*/) {}
  virtual void keyed(std::string_view /*key*/) {}
  virtual void keyboardLost() {}  // another widget, or none, receives what is typed from now on

 private:
  bool hovered_ = false, held_ = false;
};

class Button : public Control {
 public:
  Signal<> pressed;
  void clicked() override { pressed(); }
};

class Toggle : public Control {
 public:
  Signal<bool> changed;
  Ref<Graphic> mark;  // shown while on
  bool on() const { return on_; }
  void set(bool);
  void setWithoutNotify(bool);
  void clicked() override { set(!on_); }

 private:
  bool on_ = false;
};

class Slider : public Control {
 public:
  Signal<float> changed;
  float low = 0, high = 1;
  bool whole = false;     // whole numbers only
  Ref<Box> handle, fill;  // move along, grow from the left, within their parents
  float value() const { return value_; }
  void set(float);
  void setWithoutNotify(float);
  void dragged(Vec2) override;
  void lateFrameStep() override;

 private:
  float value_ = 0;
};

class DropDown : public Control {
 public:
  Signal<int> changed;
  std::vector<std::string> options;
  Ref<Text> label;
  const Sprite* listSprite = nullptr;  // behind the open list, a little larger
  int value() const { return value_; }
  void set(int);
  void setWithoutNotify(int);
  void clicked() override;  // opens the list above everything else; a tap beside it closes it
  void lateFrameStep() override;

 private:
  int value_ = 0;
  std::string shown_;  // what it has written on its label
  Ref<Object> list_;
};

// A line to write in, or several. Its text stays within the label's box. With the mouse, or Shift and the arrows, one
// marks a part of it; Ctrl with A, C, X and V as everywhere.
class TextField : public Control {
 public:
  Signal<std::string> changed, entered;  // entered: by Return
  Signal<std::string> finished;          // by Return, or the field lost the keyboard
  Ref<Text> label;
  std::string hint;
  std::size_t longest = 1000;  // characters
  bool severalLines = false;   // Return starts a new one
  bool readOnly = false;       // one can still mark and copy
  const std::string& value() const { return value_; }
  void set(std::string);
  void setWithoutNotify(std::string);
  void markAll();
  void onPointerDown() override;
  void dragged(Vec2) override;
  void typed(std::string_view) override;
  void keyed(std::string_view) override;
  void keyboardLost() override;
  void lateFrameStep() override;

 private:
  std::size_t markedFrom() const { return std::min(caret_, anchor_); }
  std::size_t markedTo() const { return std::max(caret_, anchor_); }
  void insert(std::string_view);  // instead of what is marked
  void edited(std::string value, std::size_t caret);
  void moveCaret(std::size_t);
  std::size_t caretBeside(int lines) const;
  void command(std::string_view key);
  void scrollToCaret(bool focused);
  std::string value_;
  std::size_t caret_ = 0, anchor_ = 0;  // bytes; what lies between them is marked
  bool editing_ = false, pressed_ = false;
};

// Its content, one child object higher or wider than it, moves by drag and wheel, runs on a little and stays within its
// edges. What lies outside is not drawn and takes no taps.
class ScrollView : public Component {
 public:
  Ref<Box> content;
  bool horizontal = false, vertical = true;
  bool runsOn = true;  // when the finger lets go
  struct Limits {
    float low, high;
  };
  std::optional<Limits> limits;  // of the content's anchored y, instead of its edges
  float fade = 0;                // what goes on below fades out over so many units, instead of being cut off
  float fadeNow() const;         // less of it near the end
  Vec2 position() const;         // 0 to 1 from the upper left
  void setPosition(Vec2);
  void stop() { speed_ = {}; }  // running on
  void frameStep() override;

 private:
  struct Room;  // how far the content has moved, and how far it may
  Room room() const;
  void move(Vec2 offset);
  Vec2 speed_;
  int finger_ = -1;  // that drags it
};

class ProgressBar : public Component {
 public:
  Ref<Box> fill;
  float value = 0;
  void lateFrameStep() override;
};

// Appends every widget that takes taps at this point, topmost first. A tap on a part of a control belongs to the
// control: look for it with getInParents<Control>.
void addWidgetsUnder(App&, Vec2 screenPoint, std::vector<Object*>& found);

}  // namespace runtime
