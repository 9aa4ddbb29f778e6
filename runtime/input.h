// Input: what the player's fingers, mouse and keys do in this frame. The mouse is touch 0; Escape is the back key.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/math.h"
#include "runtime/ref.h"
#include "runtime/signal.h"

namespace runtime {

class App;
class Component;
class Control;
class Object;

struct Touch {
  static constexpr float kSteady = 24;  // a finger that moved further is dragging; it taps nothing

  enum Phase { kBegan, kMoved, kStill, kEnded } phase = kBegan;
  int finger = 0;
  Vec2 position;       // screen units: 1920 wide, y up from the lower edge
  Vec2 moved;          // since the last frame
  Vec2 start;          // where it came down
  double since = 0;    // and when, on the frame clock
  bool taken = false;  // by a widget, even if that is gone when the finger lifts: it means nothing else

  bool isTap() const;  // it lifts now, and didn't drag
};

class Input {
 public:
  explicit Input(App&);

  const std::vector<Touch>& touches() const { return touches_; }
  Vec2 pointer() const { return pointer_; }  // last known place
  bool pressed(std::string_view key) const;  // went down in this frame: "Escape", "Return", "a", "Left" …
  bool anyPressed() const { return !pressed_.empty(); }
  bool held(std::string_view key) const;

  // Everything under a point that takes taps, topmost first: widgets, then colliders from near to far.
  std::vector<Object*> under(Vec2 screenPoint) const;
  Object* focused() const;  // the text field that receives what is typed

  // Seconds in which people tap twice: so soon, a second tap in the same place was meant for what stood there before.
  static constexpr double kDoubleTap = 0.35;
  // Of a frame no more is counted: what was pressed while a screen opened wasn't meant for that screen either.
  static constexpr double kLongFrame = 0.1;
  // A control has appeared, or does something else now. Where the last tap has just been, it counts a moment later.
  void isNew(const Control&);
  // What the last tap does is seen only after a while: so long people tap again, too.
  void lastTapTakes(double seconds);

  Signal<> clicked;  // somebody has pressed a button or another control, and it has done what it does

  float wheel() const { return wheel_; }  // steps turned in this frame, upwards positive

  // From the window or a test; they count from the next frame on. A finger that comes and goes in between is seen to
  // come in one frame and to go in the next.
  void touch(int finger, Touch::Phase, Vec2 screenPoint);
  void hover(Vec2 screenPoint);
  void key(std::string_view name, bool down);  // a repeated "down" reaches text fields only
  void type(std::string_view utf8);
  void wheel(float steps);
  void releaseAll();  // the window lost the player's attention

 private:
  friend class App;
  struct Event {
    enum Kind { kTouch, kHover, kKey, kText, kWheel } kind;
    int finger = 0;
    Touch::Phase phase = Touch::kMoved;
    Vec2 point = {};
    std::string text = {};
    bool down = false;
    float steps = 0;
  };
  // What a finger went down on: a control, or any other object.
  struct Target {
    Ref<Object> object;
    Ref<Control> control;
  };
  struct Press {
    int finger;
    Target target;
    Vec2 start;
    bool clicks = true;  // false: the list around it began to scroll
    bool taps = true;
  };
  // The last control that was tapped. What takes its place under the finger, were it the world behind, counts only a
  // moment later: the second tap of a double tap was meant for the first one.
  struct LastTap {
    Ref<Control> control;
    Rect place;
    Vec2 point;
    double ago = 1000;
    double takes = 0;
  };
  bool isMeantForLast(const Control*, Vec2 screenPoint) const;
  void fix();       // step 1 of a frame
  void dispatch();  // step 2
  bool touchNow(const Event&);
  Target targetAt(Vec2 screenPoint);
  void press(Touch&);
  void drag(Press&, const Touch&);
  void release(Press, const Touch&);
  void pointAt(Target);
  void focus(Control*);
  void focusNext();
  template <class... Arguments>
  void call(Object&, void (Component::*hook)(Arguments...), Arguments...);

  App& app_;
  std::vector<Event> waiting_;
  std::vector<Touch> touches_;
  std::vector<Event> typed_;
  std::vector<std::string> pressed_, held_;
  float wheel_ = 0;
  Vec2 pointer_, pointedAt_;
  bool pointerKnown_ = false;
  std::vector<Press> presses_;
  LastTap lastTap_;
  Ref<Object> hovered_;
  Ref<Control> focused_;
  std::vector<Object*> found_;
};

}  // namespace runtime
