// How widgets are gone through, in the order in which they are drawn. For the runtime's own sources.
#pragma once

#include <algorithm>
#include <vector>

#include "runtime/app.h"
#include "runtime/widgets.h"

namespace runtime {

// What the groups and scroll views above a widget say about it.
struct WidgetState {
  float opacity = 1;
  bool takesTaps = true;
  Rect clip{-1e6f, -1e6f, 2e6f, 2e6f};  // screen units
  float fade = 0;                       // above its lower edge
  float shift = 0;                      // a pressed button sinks a little, with all that is on it
  float gray = 0;                       // and one that can't be pressed loses its colour
};

// A widget's depth changes only its size, around the middle of the screen.
inline float depthScale(float z) { return 2400 / std::max(2400 + z, 100.f); }
inline Vec2 onScreen(const App& app, Vec3 world, float scale) {
  const Vec2 middle{App::kScreenWidth / 2, app.screenHeight() / 2};
  return middle + (Vec2{world.x, world.y} - middle) * scale;
}

Rect boundsOf(const Box&);  // on the screen

template <class Visit>
void visitWidgets(Object& object, WidgetState state, Visit& visit) {
  if (!object.activeSelf()) return;
  Box* box = nullptr;
  ScrollView* scroll = nullptr;
  for (const auto& component : object.components()) {
    if (component->destroyed() || !component->enabled()) continue;
    if (auto* b = component->as<Box>()) {
      box = b;
      if (object.parent() && !object.get<Canvas>()) box->placeBelow(*object.parent());
    } else if (auto* group = component->as<CanvasGroup>()) {
      if (group->ignoresParents) state.opacity = 1, state.takesTaps = true;
      state.opacity *= std::clamp(group->opacity, 0.f, 1.f);
      state.takesTaps = state.takesTaps && group->takesTaps;
    } else if (auto* view = component->as<ScrollView>()) {
      scroll = view;
    } else if (auto* button = component->as<Button>()) {
      if (!button->usable())
        state.gray = button->disabledSprite ? 0 : 0.8f;
      else if (button->held() && button->hovered() && !(button->pressedTint == button->normalTint))
        state.shift -= 4;
    }
  }
  visit(object, box, state);
  if (scroll && box) {
    const Rect view = boundsOf(*box), outer = state.clip;
    const float x = std::max(view.x, outer.x), y = std::max(view.y, outer.y);
    state.clip = {x, y, std::max(0.f, std::min(view.x + view.width, outer.x + outer.width) - x),
                  std::max(0.f, std::min(view.y + view.height, outer.y + outer.height) - y)};
    state.fade = y == view.y ? scroll->fadeNow() * object.worldScale().y : 0;
  }
  for (Object* child : object.children()) visitWidgets(*child, state, visit);
}

// Calls visit(Object&, Box*, const WidgetState&) for every active object on a canvas, from the lowest to the topmost.
// Those without a box only hold others, or particles. `canvases` is scratch space.
template <class Visit>
void visitWidgets(App& app, std::vector<Canvas*>& canvases, Visit visit) {
  canvases.clear();
  app.each<Canvas>([&](Canvas& canvas) {
    const Object* above = canvas.object().parent();
    if (canvas.enabled() && !(above && above->getInParents<Canvas>())) canvases.push_back(&canvas);
  });
  // Few, and mostly in order already.
  for (std::size_t i = 1; i < canvases.size(); ++i)
    for (std::size_t j = i; j > 0 && canvases[j - 1]->order > canvases[j]->order; --j)
      std::swap(canvases[j - 1], canvases[j]);
  for (Canvas* canvas : canvases) {
    canvas->place();
    visitWidgets(canvas->object(), WidgetState{}, visit);
  }
}

}  // namespace runtime
