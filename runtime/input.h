// Input: what the player's fingers, mouse and keys do in this frame. The mouse is touch 0; Escape is the back key.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/math.h"
#include "runtime/ref.h"

namespace runtime {

class App;
class Object;

struct Touch {
  enum Phase { kBegan, kMoved, kStill, kEnded } phase = kBegan;
  int finger = 0;
  Vec2 position;  // screen units: 1920 wide, y up from the lower edge
  Vec2 moved;     // since the last frame
};

class Input {
 public:
  explicit Input(App&);

  const std::vector<Touch>& touches() const { return touches_; }
  Vec2 pointer() const { return pointer_; }  // last known place
  bool pressed(std::string_view key) const;  // went down in this frame: "Escape", "Return", "a", "Left" …
  bool held(std::string_view key) const;
  bool released(std::string_view key) const;

  // Everything under a point that takes taps, topmost first: widgets, then colliders from near to far.
  std::vector<Object*> under(Vec2 screenPoint) const;
  Object* focused() const { return focused_; }  // the text field that receives what is typed

  // From the window or a test; they count from the next frame on.
  void touch(int finger, Touch::Phase, Vec2 screenPoint);
  void hover(Vec2 screenPoint);
  void key(std::string_view name, bool down);
  void type(std::string_view utf8);
  void wheel(float steps);

 private:
  friend class App;
  struct Waiting;
  void fix();       // step 1 of a frame
  void dispatch();  // step 2
  App& app_;
  std::vector<Touch> touches_;
  Vec2 pointer_;
  Ref<Object> focused_;
  std::shared_ptr<Waiting> waiting_;
};

}  // namespace runtime
