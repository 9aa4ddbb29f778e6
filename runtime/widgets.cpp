#include "runtime/widgets.h"

#include <algorithm>

#include "runtime/input.h"
#include "runtime/text.h"
#include "runtime/utf8.h"
#include "runtime/widget_tree.h"

namespace runtime {

// --- Places

void Canvas::place() const {
  const Vec3 middle{App::kScreenWidth / 2, app().screenHeight() / 2, 0};
  const float scale = App::kScreenWidth / std::max(unitsWide, 1.f);
  Object& o = object();
  if (o.parent() && o.parent()->getInParents<Canvas>()) return;  // part of another canvas
  if (!(o.localPosition() == middle)) o.setLocalPosition(middle);
  if (!(o.localScale() == Vec3{scale, scale, scale})) o.setLocalScale(scale);
}

namespace {

// The room that an object gives its children, in its own space. Without a box it is a point.
Rect roomIn(const Object& parent) {
  if (const Canvas* canvas = parent.get<Canvas>()) {
    const float width = canvas->unitsWide, height = width / parent.app().aspect();
    if (!(parent.parent() && parent.parent()->getInParents<Canvas>())) return {-width / 2, -height / 2, width, height};
  }
  if (const Box* box = parent.get<Box>()) return box->localRect();
  return {};
}

}  // namespace

void Box::place() const {
  const Object* above = object().parent();
  if (const Canvas* canvas = object().get<Canvas>()) return canvas->place();
  if (!above) return;
  for (const Object* o = above; o; o = o->parent()) {
    if (const Canvas* canvas = o->get<Canvas>()) {
      canvas->place();
      break;
    }
    if (const Box* box = o->get<Box>()) {
      box->place();
      break;
    }
  }
  placeBelow(*above);
}

void Box::placeBelow(const Object& parent) const {
  const Object* above = &parent;
  const Rect room = roomIn(parent);
  const Vec2 anchor = anchorLow + Vec2{(anchorHigh.x - anchorLow.x) * pivot.x, (anchorHigh.y - anchorLow.y) * pivot.y};
  const Vec2 reference{room.x + room.width * anchor.x, room.y + room.height * anchor.y};
  const Vec3 now = object().localPosition();
  // Moved to another parent it stays where it was put; otherwise it follows its anchors.
  const bool movedOver = parent_ && parent_ != above && !(placed_ == Vec2{now.x, now.y});
  if (!movedOver && !(reference == reference_))
    object().setLocalPosition(now + Vec3{reference.x - reference_.x, reference.y - reference_.y, 0});
  reference_ = reference;
  parent_ = above;
  placed_ = {object().localPosition().x, object().localPosition().y};
}

Vec2 Box::anchored() const {
  place();
  return placed_ - reference_;
}

void Box::setAnchored(Vec2 to) {
  place();
  placed_ = reference_ + to;
  object().setLocalPosition({placed_.x, placed_.y, object().localPosition().z});
}

Vec2 Box::wholeSize() const {
  const Object* above = object().parent();
  if (object().get<Canvas>()) {
    const Rect room = roomIn(object());
    if (room.width > 0) return {room.width, room.height};
  }
  if (!above || anchorLow == anchorHigh) return size;
  const Rect room = roomIn(*above);
  return {size.x + (anchorHigh.x - anchorLow.x) * room.width, size.y + (anchorHigh.y - anchorLow.y) * room.height};
}

Rect Box::localRect() const {
  const Vec2 whole = wholeSize();
  return {-pivot.x * whole.x, -pivot.y * whole.y, whole.x, whole.y};
}

Rect Box::rect() const {
  place();
  const Canvas* canvas = object().getInParents<Canvas>();
  const float units = canvas ? canvas->unitsWide / App::kScreenWidth : 1;
  const Object* above = object().parent();
  const Vec3 at = object().position() * units, scale = above ? above->worldScale() * units : Vec3{1, 1, 1};
  const Rect own = localRect();
  return {at.x + own.x * scale.x, at.y + own.y * scale.y, own.width * scale.x, own.height * scale.y};
}

std::array<Vec2, 4> Box::corners() const {
  place();
  return cornersInPlace();
}

std::array<Vec2, 4> Box::cornersInPlace() const {
  const Rect r = localRect();
  const float scale = depthScale(object().position().z);
  auto corner = [&](float x, float y) { return onScreen(app(), object().toWorld({x, y, 0}), scale); };
  return {corner(r.x, r.y), corner(r.x, r.y + r.height), corner(r.x + r.width, r.y + r.height),
          corner(r.x + r.width, r.y)};
}

void Box::stretch(float margin) {
  anchorLow = {0, 0};
  anchorHigh = {1, 1};
  size = {-2 * margin, -2 * margin};
  setAnchored({0, 0});
}

Rect boundsOf(const Box& box) {
  const auto corners = box.corners();
  Vec2 low = corners[0], high = low;
  for (Vec2 c : corners) {
    low = {std::min(low.x, c.x), std::min(low.y, c.y)};
    high = {std::max(high.x, c.x), std::max(high.y, c.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// --- What lies under a point

namespace {

bool holds(const Box& box, Vec2 point) {
  const auto corners = box.cornersInPlace();
  int sides = 0;  // inside when the point lies on the same side of all four edges
  for (std::size_t i = 0; i < 4; ++i) {
    const Vec2 a = corners[i], b = corners[(i + 1) % 4];
    const float side = (b.x - a.x) * (point.y - a.y) - (b.y - a.y) * (point.x - a.x);
    if (side == 0 && a == b) return false;
    sides += side > 0 ? 1 : side < 0 ? -1 : 0;
  }
  return std::abs(sides) >= 3;
}

}  // namespace

void addWidgetsUnder(App& app, Vec2 point, std::vector<Object*>& found) {
  const auto first = std::ptrdiff_t(found.size());
  std::vector<Canvas*> canvases;
  visitWidgets(app, canvases, [&](Object& object, const Box* box, const WidgetState& state) {
    if (!box || !state.takesTaps || !state.clip.contains(point)) return;
    for (const auto& component : object.components()) {
      const auto* graphic = component->as<Graphic>();
      if (!graphic || graphic->destroyed() || !graphic->enabled() || !graphic->visible || !graphic->takesTaps) continue;
      if (holds(*box, point)) found.push_back(&object);
      break;
    }
  });
  std::reverse(found.begin() + first, found.end());
}

void Picture::show(std::string_view name) { sprite = name.empty() ? nullptr : findSprite(name); }

// --- Controls

bool Control::usable() const {
  if (!interactable || !enabled() || !object().active()) return false;
  for (const Object* o = &object(); o; o = o->parent())
    if (const CanvasGroup* group = o->get<CanvasGroup>()) {
      if (!group->interactable) return false;
      if (group->ignoresParents) break;
    }
  return true;
}

void Toggle::setWithoutNotify(bool on) {
  on_ = on;
  if (mark) mark->visible = on;
}
void Toggle::set(bool on) {
  if (on == on_) return setWithoutNotify(on);
  setWithoutNotify(on);
  changed(on_);
}

void Slider::setWithoutNotify(float value) {
  if (!std::isfinite(value)) return;
  if (whole) value = std::round(value);
  value_ = std::clamp(value, low, std::max(low, high));
}
void Slider::set(float value) {
  const float before = value_;
  setWithoutNotify(value);
  if (value_ != before) changed(value_);
}
void Slider::dragged(Vec2 point) {
  const Box* box = object().get<Box>();
  if (!box) return;
  const Rect r = box->localRect();
  if (r.width <= 0) return;
  set(low + (object().toLocal({point.x, point.y, object().position().z}).x - r.x) / r.width * (high - low));
}
void Slider::lateFrameStep() {
  const float share = high > low ? std::clamp((value_ - low) / (high - low), 0.f, 1.f) : 0;
  if (handle) handle->anchorLow.x = handle->anchorHigh.x = share;
  if (fill) fill->anchorHigh.x = share;
}

void ProgressBar::lateFrameStep() {
  if (fill) fill->anchorHigh.x = std::clamp(value, 0.f, 1.f);
}

// --- Drop-down

void DropDown::setWithoutNotify(int value) {
  value_ = options.empty() ? 0 : std::clamp(value, 0, int(options.size()) - 1);
  shown_ = options.empty() ? "" : options[std::size_t(value_)];
  if (label) label->text = shown_;
}
void DropDown::lateFrameStep() {  // emptied, it shows no old entry
  if (options.empty() && !shown_.empty()) setWithoutNotify(0);
}
void DropDown::set(int value) {
  const int before = value_;
  setWithoutNotify(value);
  if (value_ != before) changed(value_);
}

void DropDown::clicked() {
  const Canvas* canvas = object().getInParents<Canvas>();
  const Box* own = object().get<Box>();
  if (list_ || !canvas || !own || options.empty()) return;
  const Rect place = own->rect();
  const float rowHeight = std::max(place.height, 40.f), shown = std::min(float(options.size()), 7.f);
  const float canvasHeight = canvas->unitsWide / app().aspect();

  // Covers the whole canvas, so that a tap beside the list closes it.
  Object& cover = app().create("DropDownList", &canvas->object());
  cover.add<Box>().stretch();
  cover.add<Picture>().tint = {0, 0, 0, 0};
  cover.add<Button>().pressed.add(&cover, [&cover] { cover.destroy(); });
  list_ = cover;

  Object& panel = app().create("List", &cover);
  Box& box = panel.add<Box>();
  box.anchorLow = box.anchorHigh = {0, 0};
  box.size = {place.width, rowHeight * shown};
  const float below = place.y - box.size.y / 2;  // above instead where the screen ends
  box.setAnchored({place.centre().x, below > box.size.y / 2 ? below
                                                            : std::min(place.y + place.height + box.size.y / 2,
                                                                       canvasHeight - box.size.y / 2)});
  if (listSprite) {
    Object& frame = app().create("Frame", &cover);
    Box& around = frame.add<Box>();
    around.anchorLow = around.anchorHigh = {0, 0};
    around.size = box.size + Vec2{20, 20};
    around.setAnchored(box.anchored());
    frame.add<Picture>().sprite = listSprite;
    frame.setFirstSibling();
  }
  panel.add<Picture>().tint = Color::hex(0xF6F1E5);
  ScrollView& view = panel.add<ScrollView>();
  Object& rows = app().create("Rows", &panel);
  Box& all = rows.add<Box>();
  all.anchorLow = {0, 1};
  all.anchorHigh = all.pivot = {1, 1};
  all.size = {0, rowHeight * float(options.size())};
  all.setAnchored({0, 0});
  view.content = all;

  for (std::size_t i = 0; i < options.size(); ++i) {
    Object& row = app().create(options[i], &rows);
    Box& line = row.add<Box>();
    line.anchorLow = {0, 1};
    line.anchorHigh = {1, 1};
    line.pivot = {0.5f, 1};
    line.size = {0, rowHeight};
    line.setAnchored({0, -rowHeight * float(i)});
    row.add<Picture>().tint = int(i) == value_ ? Color::hex(0xE2D3B4) : Color::hex(0xF6F1E5);
    row.add<Button>().pressed.add(&cover, [&cover, i, self = Ref<DropDown>(this)] {
      cover.destroy();
      if (self) self->set(int(i));
    });
    Object& caption = app().create("Text", &row);
    caption.add<Box>().stretch(8);
    Text& text = caption.add<Text>();
    text.text = options[i];
    text.tint = Color::hex(0x1C2A38);
    text.size = label ? label->size : rowHeight * 0.5f;
  }
  if (const float left = float(options.size()) - shown; left > 0)
    view.setPosition({0, std::clamp((float(value_) - shown / 2) / left, 0.f, 1.f)});
}

// --- Text field

void TextField::setWithoutNotify(std::string value) {
  value.resize(bytesOfCharacters(value, longest));
  if (value == value_) return;
  value_ = std::move(value);
  caret_ = anchor_ = value_.size();
}
void TextField::set(std::string value) {
  const std::string before = value_;
  setWithoutNotify(std::move(value));
  if (value_ != before) changed(value_);
}

void TextField::edited(std::string value, std::size_t caret) {
  if (readOnly) return;
  editing_ = true;
  const std::string before = std::exchange(value_, std::move(value));
  caret_ = anchor_ = std::min(caret, value_.size());
  if (value_ != before) changed(value_);
}

void TextField::insert(std::string_view text) {
  std::string fits;
  const std::size_t others =
      countCharacters(value_) - countCharacters(value_.substr(markedFrom(), markedTo() - markedFrom()));
  std::size_t room = longest > others ? longest - others : 0;
  for (std::size_t at = 0; at < text.size() && room > 0;) {
    const char32_t letter = nextCharacter(text, at);
    if (letter == '\t') {
      fits += ' ';
    } else if (letter >= ' ' && letter != 0x7F) {
      appendCharacter(fits, letter);
    } else if (letter == '\n' && severalLines) {
      fits += '\n';
    } else {
      continue;
    }
    --room;
  }
  const std::size_t from = markedFrom();
  edited(value_.substr(0, from) + fits + value_.substr(markedTo()), from + fits.size());
}

void TextField::typed(std::string_view utf8) { insert(utf8); }

void TextField::moveCaret(std::size_t to) {
  caret_ = to;
  const Input& input = app().input();
  if (!input.held("Left Shift") && !input.held("Right Shift")) anchor_ = caret_;
}

// The place above or below the caret.
std::size_t TextField::caretBeside(int lines) const {
  if (!label || label->text != value_) return caret_;
  const Text::Layout& layout = label->layout();
  const int line = int(layout.lineOf(caret_)) + lines;
  if (line < 0) return 0;
  if (line >= int(layout.lines.size())) return value_.size();
  return layout.indexAt({layout.placeOf(caret_).x, layout.lines[std::size_t(line)].start.y});
}

void TextField::keyed(std::string_view key) {
  const Input& input = app().input();
  if (input.held("Left Ctrl") || input.held("Right Ctrl") || input.held("Left GUI")) return command(key);
  const bool marked = caret_ != anchor_;
  std::size_t next = caret_;
  if (next < value_.size()) nextCharacter(value_, next);
  if (key == "Backspace" || key == "Delete") {
    if (!marked) anchor_ = key == "Delete" ? next : characterBefore(value_, caret_);
    if (caret_ != anchor_) insert({});
  } else if (key == "Left") {
    moveCaret(characterBefore(value_, caret_));
  } else if (key == "Right") {
    moveCaret(next);
  } else if (key == "Up" || key == "Down") {
    moveCaret(caretBeside(key == "Up" ? -1 : 1));
  } else if (key == "Home") {
    moveCaret(value_.rfind('\n', caret_ == 0 ? 0 : caret_ - 1) == value_.npos || caret_ == 0
                  ? 0
                  : value_.rfind('\n', caret_ - 1) + 1);
  } else if (key == "End") {
    moveCaret(std::min(value_.find('\n', caret_), value_.size()));
  } else if (key == "Return" && severalLines) {
    insert("\n");
  } else if (key == "Return") {
    editing_ = false;
    finished(value_);
    entered(value_);
  }
}

void TextField::markAll() {
  anchor_ = 0;
  caret_ = value_.size();
}

void TextField::command(std::string_view key) {
  const std::string marked = value_.substr(markedFrom(), markedTo() - markedFrom());
  if (key == "a") {
    markAll();
  } else if (key == "c" || key == "x") {
    if (marked.empty()) return;
    app().clipboard.setText(marked);
    if (key == "x") insert({});
  } else if (key == "v") {
    std::string text = app().clipboard.text();
    std::erase(text, '\r');
    if (!severalLines) {  // what was copied often brings blanks and the end of its line
      text.erase(0, std::min(text.find_first_not_of(" \t\n"), text.size()));
      text.resize(std::min(text.find('\n'), text.size()));
      text.resize(text.find_last_not_of(" \t") + 1);
    }
    if (!text.empty()) insert(text);
  }
}

void TextField::keyboardLost() {
  anchor_ = caret_;
  if (std::exchange(editing_, false)) finished(value_);
}

void TextField::onPointerDown() {
  Control::onPointerDown();
  pressed_ = true;
}

void TextField::dragged(Vec2 point) {
  const bool first = std::exchange(pressed_, false);
  if (label && label->text == value_) {
    const Vec3 at = label->object().toLocal({point.x, point.y, label->object().position().z});
    caret_ = label->layout().indexAt(Vec2{at.x, at.y} - label->editing.scroll);
  }
  if (first) anchor_ = caret_;
}

void TextField::lateFrameStep() {
  if (!label) return;
  const bool focused = app().input().focused() == &object(), empty = value_.empty() && !focused;
  const std::string& shown = empty ? hint : value_;
  if (label->text != shown) label->text = shown;
  label->tint.a = empty ? 0.55f : 1;
  label->plain = true;
  label->wraps = severalLines;
  if (severalLines) label->vertical = 1;
  Text::Editing& editing = label->editing;
  editing.on = true;
  editing.hasCaret = focused && !readOnly;
  editing.caret = caret_;
  editing.markedFrom = focused ? markedFrom() : 0;
  editing.markedTo = focused ? markedTo() : 0;
  scrollToCaret(focused);
}

// A text that is larger than its box shows the part around the caret, or its beginning.
void TextField::scrollToCaret(bool focused) {
  const Box* box = label->object().get<Box>();
  if (!box) return;
  const Text::Layout& layout = label->layout();
  const Rect room = box->localRect();
  const Vec2 caret = layout.placeOf(std::min(caret_, label->text.size()));
  const Text::Layout::Line &first = layout.lines.front(), &last = layout.lines.back();
  const float ascent = layout.size * 0.95f, descent = layout.size * 0.3f, thin = layout.size * 0.08f;
  Vec2& scroll = label->editing.scroll;
  const float left = first.start.x, right = std::max(left + layout.extent.x, caret.x) + thin;
  if (severalLines || right - left <= room.width) {
    scroll.x = 0;
  } else {
    if (!focused) scroll.x = room.x - left;
    scroll.x = std::clamp(scroll.x, room.x + room.width - thin - caret.x - (focused ? 0 : 1e6f), 1e6f);
    if (focused) scroll.x = std::min(scroll.x, std::max(room.x - caret.x, room.x + room.width - thin - caret.x));
    scroll.x = std::clamp(scroll.x, room.x + room.width - right, room.x - left);
  }
  const float high = first.start.y + ascent, low = last.start.y - descent;
  if (!severalLines || high - low <= room.height) {
    scroll.y = 0;
  } else {
    if (focused) {
      scroll.y = std::max(scroll.y, room.y - (caret.y - descent));
      scroll.y = std::min(scroll.y, room.y + room.height - (caret.y + ascent));
    } else {
      scroll.y = 0;
    }
    scroll.y = std::clamp(scroll.y, std::min(room.y + room.height - high, 0.f), room.y - low);
  }
}

// --- Scroll view

struct ScrollView::Room {
  Vec2 offset;  // of the content's upper left corner from the view's, to the left and up
  Vec2 most, least;
};

ScrollView::Room ScrollView::room() const {
  const Box* own = object().get<Box>();
  if (!own || !content) return {};
  content->place();
  const Rect view = own->localRect(), inside = content->localRect();
  const Vec3 at = content->object().localPosition(), scale = content->object().localScale();
  Room now{{view.x - (at.x + inside.x * scale.x), at.y + (inside.y + inside.height) * scale.y - (view.y + view.height)},
           {horizontal ? std::max(0.f, inside.width * scale.x - view.width) : 0,
            vertical ? std::max(0.f, inside.height * scale.y - view.height) : 0},
           {}};
  if (limits) {
    const float from = now.offset.y - content->anchored().y;
    now.least.y = from + limits->low;
    now.most.y = from + std::max(limits->low, limits->high);
  }
  return now;
}

void ScrollView::move(Vec2 offset) {
  const Vec2 by = offset - room().offset;
  if (content && !(by == Vec2{}))
    content->setAnchored(content->anchored() + Vec2{horizontal ? -by.x : 0, vertical ? by.y : 0});
}

float ScrollView::fadeNow() const {
  if (fade <= 0) return 0;
  const Room now = room();
  return std::clamp(now.most.y - now.offset.y, 0.f, fade);
}

Vec2 ScrollView::position() const {
  const Room now = room();
  auto share = [](float offset, float least, float most) {
    return most > least ? std::clamp((offset - least) / (most - least), 0.f, 1.f) : 0;
  };
  return {share(now.offset.x, now.least.x, now.most.x), share(now.offset.y, now.least.y, now.most.y)};
}

void ScrollView::setPosition(Vec2 to) {
  speed_ = {};
  const Room now = room();
  move({mix(now.least.x, now.most.x, std::clamp(to.x, 0.f, 1.f)),
        mix(now.least.y, now.most.y, std::clamp(to.y, 0.f, 1.f))});
}

void ScrollView::frameStep() {
  const Box* own = object().get<Box>();
  const auto seconds = float(app().clock.realFrame);
  if (!own || !content || seconds <= 0) return;
  const Input& input = app().input();
  auto isOver = [&](Vec2 point) {
    if (!holds(*own, point)) return false;
    std::vector<Object*> under;
    addWidgetsUnder(app(), point, under);
    for (const Object* o = under.empty() ? nullptr : under.front(); o; o = o->parent())
      if (o == &object()) return true;
    return false;
  };
  const float units = 1 / std::max(object().worldScale().x, 1e-3f);  // screen units to its own
  Room now = room();
  const Vec2 before = now.offset;

  bool dragged = false;
  for (const Touch& touch : input.touches()) {
    if (touch.phase == Touch::kBegan && finger_ < 0 && isOver(touch.position)) finger_ = touch.finger;
    if (touch.finger != finger_) continue;
    dragged = touch.phase != Touch::kEnded;
    // Beyond its edges the content follows the finger only by a third.
    auto follow = [&](float& offset, float least, float most, float by) {
      offset += (offset < least && by < 0) || (offset > most && by > 0) ? by / 3 : by;
    };
    follow(now.offset.x, now.least.x, now.most.x, -touch.moved.x * units);
    follow(now.offset.y, now.least.y, now.most.y, touch.moved.y * units);
  }
  if (!dragged) finger_ = -1;
  if (input.wheel() != 0 && isOver(input.pointer())) {
    now.offset.y = std::clamp(now.offset.y - input.wheel() * 120, now.least.y, now.most.y);
    speed_ = {};
  }
  if (dragged) {
    const Vec2 pace = (now.offset - before) * (1 / seconds);
    speed_ = speed_ + (pace - speed_) * std::min(1.f, seconds * 20);
  } else {
    if (!runsOn) speed_ = {};
    now.offset = now.offset + speed_ * seconds;
    speed_ = speed_ * std::exp(-4 * seconds);
    auto settle = [&](float& offset, float least, float most, float& speed) {
      const float inside = std::clamp(offset, least, most);
      if (inside != offset) speed = 0;
      offset = std::abs(inside - offset) < 0.5f ? inside : mix(offset, inside, 1 - std::exp(-14 * seconds));
      if (std::abs(speed) < 5) speed = 0;
    };
    settle(now.offset.x, now.least.x, now.most.x, speed_.x);
    settle(now.offset.y, now.least.y, now.most.y, speed_.y);
  }
  move(now.offset);
}

}  // namespace runtime
