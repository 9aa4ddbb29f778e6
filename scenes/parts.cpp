/*
 * Builds the widgets of a screen in layers. Everything but a canvas starts as a child object with
 * a Box; picture and text add their component to it, and the controls begin with a picture, hang
 * further pictures and texts below it and add the control itself. Each builder but canvas returns
 * the component, from which object() leads back to the object that further children need.
 */
#include "scenes/parts.h"

#include <algorithm>

namespace scenes {

using namespace runtime;

Object& canvas(App& app, std::string name, int order, float unitsWide) {
  Object& made = app.create(std::move(name));
  auto& screen = made.add<Canvas>();
  screen.order = order;
  screen.unitsWide = unitsWide;
  // Runs only once order and width are set.
  screen.place();
  return made;
}

Box& widget(Object& parent, std::string name, const Place& place) {
  return asWidget(parent.app().create(std::move(name), &parent), place);
}

Box& asWidget(Object& o, const Place& place) {
  Box& box = o.add<Box>();
  // Both anchors share one point, so the box keeps its own size whatever the parent's is.
  box.anchorLow = box.anchorHigh = place.anchor;
  box.size = place.size;
  box.setAnchored(place.middle);
  return box;
}

Picture& picture(Object& parent, std::string name, const Place& place, std::string_view sprite, Color tint) {
  auto& made = widget(parent, std::move(name), place).object().add<Picture>();
  made.show(sprite);
  made.tint = tint;
  return made;
}

Text& text(Object& parent, std::string name, const Place& place, const Label& label, float size, Color color,
           Font font) {
  auto& made = widget(parent, std::move(name), place).object().add<Text>();
  made.text = label.text;
  made.size = size;
  made.tint = color;
  made.font = font;
  // A label without words keeps its plain text and gets no Caption.
  if (!label.words.empty()) made.object().add<Caption>(label.words);
  return made;
}

Text& page(Object& parent, std::string name, const Place& place, Color ink, float finer) {
  // The sheet is enlarged by 1 / finer and then scaled by finer, so it covers the same area: 600
  // units at 0.3 become 2000, shown as 600 again. Letters of 60 to 96 units thus look like 18 to
  // 28.8. The factor must not be zero.
  Object& sheet = widget(parent, name + "Page", {place.anchor, place.middle, place.size * (1 / finer)}).object();
  sheet.setLocalScale(finer);
  Text& words = text(sheet, std::move(name), {kCentre, {0, 0}, place.size * (1 / finer)}, "", 96, ink);
  words.automaticSize = true;
  words.smallest = 60, words.largest = 96;
  return words;
}

Button& button(Object& parent, std::string name, const Place& place, const Label& caption, std::string_view sprite) {
  Object& made = picture(parent, std::move(name), place, sprite).object();
  const bool light = sprite == "button.light";
  // The margin grows with the height: a button of 360 by 100 has 22, which leaves 294 by 56 for
  // the caption and letters of at most 42. From about 105 units of height on, the limit of 44
  // holds.
  const float room = place.size.y * 0.22f;
  Text& words = text(made, "Text", {kCentre, {0, 0}, {place.size.x - 3 * room, place.size.y - 2 * room}}, caption, 30,
                     light ? color::kInk : color::kMarble, Font::kTitle);
  words.automaticSize = true;
  words.smallest = 18;
  words.largest = std::min(place.size.y * 0.42f, 44.f);
  return made.add<Button>();
}

Button& iconButton(Object& parent, std::string name, const Place& place, std::string_view icon) {
  Object& made = picture(parent, std::move(name), place, "button.round").object();
  // The icon lets taps through to the round picture below it.
  picture(made, "Icon", {kCentre, {0, 0}, place.size * 0.44f}, icon, color::kMarble).takesTaps = false;
  return made.add<Button>();
}

Toggle& toggle(Object& parent, std::string name, const Place& place, const Label& caption) {
  Object& made = picture(parent, std::move(name), place, "dim", {1, 1, 1, 0}).object();  // all of it takes taps
  const float side = place.size.y;
  Object& box = picture(made, "Background", {kLeft, {side / 2, 0}, {side, side}}, "toggle").object();
  Picture& mark = picture(box, "Checkmark", {kCentre, {0, 0}, {side * 0.8f, side * 0.8f}}, "check");
  mark.takesTaps = false;
  // The label begins 1.3 sides from the left and ends at the right edge: at 400 by 60 it is 322
  // wide around 239, so it runs from 78 to 400.
  Text& label = text(made, "Label", {kLeft, {side * 0.65f + place.size.x / 2, 0}, {place.size.x - side * 1.3f, side}},
                     caption, side * 0.55f);
  label.align = Align::kLeft;
  auto& control = made.add<Toggle>();
  control.mark = mark;
  control.setWithoutNotify(false);
  return control;
}

Slider& slider(Object& parent, std::string name, const Place& place) {
  Object& made = picture(parent, std::move(name), place, "dim", {1, 1, 1, 0}).object();
  const float thick = place.size.y * 0.26f;
  Object& track = picture(made, "Track", {kCentre, {0, 0}, {place.size.x, thick}}, "slider.track").object();
  // The fill starts at the track's left end without width; the slider gets its box, and the
  // handle's, below.
  Picture& fill = picture(track, "Fill", {{0, 0.5f}, {0, 0}, {0, thick}}, "slider.fill");
  Picture& handle =
      picture(track, "Handle", {{0, 0.5f}, {0, 0}, {place.size.y * 0.8f, place.size.y * 0.8f}}, "slider.handle");
  auto& control = made.add<Slider>();
  control.fill = fill.object().get<Box>();
  control.handle = handle.object().get<Box>();
  return control;
}

DropDown& dropDown(Object& parent, std::string name, const Place& place, std::vector<std::string> options) {
  Object& made = picture(parent, std::move(name), place, "field").object();
  const float side = place.size.y;
  picture(made, "Arrow", {kRight, {-side / 2, 0}, {side * 0.4f, side * 0.4f}}, "icon.down", color::kSoftInk).takesTaps =
      false;
  auto& control = made.add<DropDown>();
  // Moved left to leave room for the arrow: at 400 by 60 the label runs from 21 to 337, and the
  // arrow from 358 to 382.
  control.label =
      text(made, "Label", {kCentre, {-side * 0.35f, 0}, {place.size.x - side * 1.4f, side}}, "", side * 0.42f);
  control.listSprite = findSprite("panel");
  control.options = std::move(options);
  // Entry 0 is chosen after the options are in place, and without notice, as it is only the
  // starting state.
  control.setWithoutNotify(0);
  return control;
}

TextField& textField(Object& parent, std::string name, const Place& place, std::string hint) {
  Object& made = picture(parent, std::move(name), place, "field").object();
  const float side = place.size.y;
  auto& control = made.add<TextField>();
  control.label = text(made, "Label", {kCentre, {0, 0}, {place.size.x - side * 0.6f, side}}, "", side * 0.42f);
  control.label->align = Align::kLeft;
  control.label->wraps = false;
  control.hint = std::move(hint);
  return control;
}

}  // namespace scenes
