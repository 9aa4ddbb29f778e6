// Input: touches and keys frame by frame, and which widget or object a tap reaches.
#include "runtime/input.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "runtime/model.h"
#include "runtime/widgets.h"
#include "tests/runtime/teller.h"

namespace runtime {
namespace {

struct InputTest : testing::Test {
  Lines lines;
  Driver game;
  App& app = game.app();
  Input& input = app.input();

  Object& canvas() {
    Object* known = app.find("Canvas");
    if (known) return *known;
    Object& made = app.create("Canvas");
    made.add<Canvas>();
    return made;
  }
  // A picture on the canvas, its middle so far from the screen's.
  Object& widget(const char* name, Vec2 at, Vec2 size, Object* parent = nullptr) {
    Object& o = app.create(name, parent ? parent : &canvas());
    Box& box = o.add<Box>();
    box.size = size;
    box.setAnchored(at);
    o.add<Picture>();
    return o;
  }
  Button& button(const char* name, Vec2 at, Object* parent = nullptr) {
    Button& b = widget(name, at, {200, 100}, parent).add<Button>();
    b.pressed.add(this, [this, n = std::string(name)] { lines.push_back(n); });
    return b;
  }
  // A box on the board, told of by its hooks.
  Object& block(const char* name, Vec3 at) {
    if (!app.mainCamera()) {
      Object& eye = app.create("Main Camera");
      eye.add<Camera>();
      eye.setPosition({0, 0, -10});
    }
    Object& o = app.create(name);
    o.setPosition(at);
    o.add<Collider>().box = Bounds{{-1, -1, -1}, {1, 1, 1}};
    o.add<Teller>(lines, name);
    return o;
  }
  Lines pointerHooks() {
    std::erase_if(lines, [](const std::string& l) { return l.find("onPointer") == std::string::npos; });
    return taken(lines);
  }
  static constexpr Vec2 kMiddle{960, 540};
};

// --- What polling code sees

TEST_F(InputTest, EachTouchIsSeenToComeAndToGo) {
  using Phases = std::vector<int>;
  const auto phases = [&] {
    game.frames();
    Phases all;
    for (const Touch& t : input.touches()) all.push_back(t.finger * 10 + t.phase);
    return all;
  };
  input.touch(0, Touch::kBegan, {10, 10});
  input.touch(0, Touch::kMoved, {15, 10});
  input.touch(0, Touch::kEnded, {20, 10});  // all before one frame
  input.touch(0, Touch::kBegan, {30, 10});
  input.touch(3, Touch::kBegan, {50, 50});
  EXPECT_EQ(phases(), (Phases{Touch::kBegan, 30 + Touch::kBegan}));
  EXPECT_EQ(input.touches()[0].position, (Vec2{15, 10}));
  EXPECT_EQ(phases(), (Phases{Touch::kEnded, 30 + Touch::kStill}));
  input.touch(3, Touch::kMoved, {53, 54});
  EXPECT_EQ(phases(), (Phases{30 + Touch::kMoved, Touch::kBegan}));
  EXPECT_EQ(input.touches()[0].moved, (Vec2{3, 4}));
  input.releaseAll();
  EXPECT_EQ(phases(), (Phases{30 + Touch::kEnded, Touch::kEnded}));
  EXPECT_EQ(phases(), Phases{});
  input.touch(5, Touch::kEnded, {0, 0});  // never came
  EXPECT_EQ(phases(), Phases{});
}

TEST_F(InputTest, KeysGoDownOnceAndUpOnce) {
  input.key("Escape", true);
  input.key("Escape", true);  // the system repeats it
  game.frames();
  EXPECT_TRUE(input.pressed("Escape") && input.held("Escape"));
  game.frames();
  EXPECT_TRUE(!input.pressed("Escape") && input.held("Escape"));
  input.key("Escape", false);
  input.key("a", true);
  input.key("a", false);  // within one frame
  game.frames();
  EXPECT_FALSE(input.held("Escape"));
  EXPECT_TRUE(input.pressed("a") && !input.held("a"));
  game.frames();
  EXPECT_FALSE(input.pressed("a"));
}

// --- Whom a tap reaches

TEST_F(InputTest, ATapGoesToTheTopmostThatTakesIt) {
  button("lower", {0, 0});
  button("upper", {50, 0});
  Object& glow = widget("glow", {0, 0}, {400, 400});
  glow.get<Picture>()->takesTaps = false;
  Object& caption = widget("caption", {0, 0}, {100, 40}, app.find("upper"));  // part of the button
  caption.get<Picture>()->takesTaps = true;

  EXPECT_TRUE(game.tapAt(kMiddle));
  EXPECT_EQ(taken(lines), Lines{"upper"});
  EXPECT_TRUE(app.logLines().empty());
  EXPECT_TRUE(game.tap("lower"));  // its middle is covered by the other
  EXPECT_EQ(app.logLines().size(), 1u);
  EXPECT_EQ(taken(lines), Lines{"upper"});
  game.tapAt({960 - 90, 540});
  EXPECT_EQ(taken(lines), Lines{"lower"});
  EXPECT_FALSE(game.tapAt({10, 10}));

  app.find("upper")->setFirstSibling();
  game.tapAt(kMiddle);
  EXPECT_EQ(taken(lines), Lines{"lower"});
  EXPECT_EQ(input.under(kMiddle).size(), 3u);
}

TEST_F(InputTest, GroupsLetTapsThroughOrStopThem) {
  Object& below = widget("below", {0, 0}, {400, 400});
  button("board", {0, 0}, &below);
  Object& menu = widget("menu", {0, 0}, {600, 600});
  CanvasGroup& group = menu.add<CanvasGroup>();
  button("resume", {0, 0}, &menu);
  CanvasGroup& own = app.find("resume")->add<CanvasGroup>();
  own.ignoresParents = false;

  const struct {
    const char* what;
    bool interactable, takesTaps, ignores;
    Lines reached;
  } cases[] = {
      {"as usual", true, true, false, {"resume"}},
      {"only looked at", false, true, false, {}},
      {"passes taps on", true, false, false, {"board"}},
      {"passes taps on but for one", false, false, true, {"resume"}},
  };
  for (const auto& c : cases) {
    group.interactable = c.interactable;
    group.takesTaps = c.takesTaps;
    own.ignoresParents = c.ignores;
    game.run(0.7);  // no double tap
    game.tapAt(kMiddle);
    EXPECT_EQ(taken(lines), c.reached) << c.what;
  }
}

TEST_F(InputTest, TheBoardGetsATapOnlyWhereNoWidgetIs) {
  block("far", {0, 0, 5});
  block("near", {0, 0, 0});
  Object& panel = widget("panel", {0, 0}, {300, 300});
  game.tapWorld({0, 0, 0});
  EXPECT_EQ(pointerHooks(), Lines{});
  panel.setActive(false);
  game.tapWorld({0, 0, 0});
  EXPECT_EQ(pointerHooks(), (Lines{"near onPointerEnter", "near onPointerDown", "near onPointerUp"}));
  app.find("near")->destroy();
  game.tapWorld({0, 0, 0});
  EXPECT_EQ(pointerHooks(), (Lines{"far onPointerEnter", "far onPointerDown", "far onPointerUp"}));
  input.hover({0, 0});
  game.frames();
  EXPECT_EQ(pointerHooks(), Lines{"far onPointerExit"});
}

// Whoever drags over the board turns the view: nothing on it may take that for a tap.
TEST_F(InputTest, ATapEndsWhereItBegan) {
  struct Tap : Component {
    explicit Tap(std::vector<Vec2>& p) : points(p) {}
    void onTap(Vec2 point) override { points.push_back(point); }
    std::vector<Vec2>& points;
  };
  std::vector<Vec2> taps;
  block("tower", {0, 0, 0}).add<Tap>(taps);
  const float far = Touch::kSteady + 1;
  for (const std::vector<Vec2>& way : {std::vector<Vec2>{{0, 0}}, {{15, 15}}, {{0, far}}, {{far, 0}, {0, 0}}}) {
    input.touch(0, Touch::kBegan, kMiddle);
    game.frames();
    for (const Vec2 by : way) {
      input.touch(0, Touch::kMoved, kMiddle + by);
      game.frames();
    }
    input.touch(0, Touch::kEnded, kMiddle + way.back());
    game.frames();
  }
  EXPECT_EQ(taps, (std::vector{kMiddle, kMiddle}));
}

// --- Press, drag, release

TEST_F(InputTest, AClickIsPressedAndReleasedOnTheSameControl) {
  Button& b = button("play", {0, 0});
  b.object().add<Teller>(lines, "play");
  button("quit", {400, 0});
  const auto press = [&](Vec2 from, Vec2 to) {
    input.touch(0, Touch::kBegan, from);
    game.frames();
    input.touch(0, Touch::kMoved, to);
    game.frames();
    const bool held = b.held();
    input.touch(0, Touch::kEnded, to);
    game.frames();
    std::erase_if(lines, [](const std::string& l) {
      return l.find("onPointerE") != l.npos || l.ends_with("Step") || l.ends_with("Overlay");
    });
    return held;
  };
  press(kMiddle, kMiddle);
  taken(lines);
  EXPECT_TRUE(press(kMiddle, {1000, 560}));
  EXPECT_EQ(taken(lines), (Lines{"play onPointerDown", "play onPointerUp", "play"}));
  EXPECT_TRUE(press(kMiddle, {1360, 540}));  // let go on the other one
  EXPECT_EQ(taken(lines), (Lines{"play onPointerDown", "play onPointerUp"}));
  EXPECT_FALSE(b.held());
  b.interactable = false;
  EXPECT_FALSE(press(kMiddle, kMiddle));
  EXPECT_EQ(taken(lines), Lines{});

  // Hidden or destroyed while it is held, it gets no click.
  b.interactable = true;
  for (const bool destroyed : {false, true}) {
    input.touch(0, Touch::kBegan, kMiddle);
    game.frames();
    if (destroyed)
      b.object().destroy();
    else
      b.object().setActive(false);
    input.touch(0, Touch::kEnded, kMiddle);
    game.frames();
    EXPECT_EQ(std::ranges::count(lines, "play"), 0);
    if (destroyed) break;
    EXPECT_FALSE(b.held());
    b.object().setActive(true);
  }
}

// What comes under the finger after a tap isn't pressed by the second half of a double tap.
TEST_F(InputTest, ADoubleTapMeansOneButton) {
  Button& next = button("next", {0, 0});
  button("beside", {0, 110});
  game.tapAt(kMiddle);
  game.tapAt(kMiddle);
  game.tapAt(kMiddle + Vec2{0, 110});
  EXPECT_EQ(taken(lines), (Lines{"next", "next", "beside"}));
  for (const bool destroyed : {false, true}) {
    next.object().setActive(true);
    game.run(0.7);
    game.tapAt(kMiddle);
    if (destroyed)
      next.object().destroy();
    else
      next.object().setActive(false);
    button("start", {0, 0}).object().setName(destroyed ? "start2" : "start1");
    game.run(0.3);
    game.tapAt(kMiddle);
    EXPECT_EQ(taken(lines), Lines{"next"});
    game.run(0.3);
    game.tapAt(kMiddle);
    EXPECT_EQ(taken(lines), Lines{"start"});
    if (Object* start = app.find("start1")) start->destroy();
  }
}

TEST_F(InputTest, ASliderFollowsTheFinger) {
  Slider& slider = widget("volume", {0, 0}, {400, 50}).add<Slider>();
  slider.changed.add(this, [&](float v) { lines.push_back(std::to_string(int(std::lround(v * 100)))); });
  game.drag({860, 540}, {1060, 900}, 2);  // the finger may leave it
  EXPECT_EQ(taken(lines), (Lines{"25", "50", "75"}));
}

TEST_F(InputTest, ScrollingAListPressesNothingInIt) {
  Object& view = widget("list", {0, 0}, {400, 300});
  ScrollView& scroll = view.add<ScrollView>();
  Object& rows = widget("rows", {0, 0}, {400, 900}, &view);
  scroll.content = rows.get<Box>();
  button("row", {0, 0}, &rows);
  game.drag(kMiddle, {960, 580}, 2);
  EXPECT_EQ(taken(lines), Lines{});
  game.run(2);
  scroll.setPosition({0, 0.5f});
  game.tap("row");
  EXPECT_EQ(taken(lines), Lines{"row"});
}

TEST_F(InputTest, TypedTextGoesToTheFieldWithTheKeyboard) {
  TextField& name = widget("name", {0, 200}, {400, 60}).add<TextField>();
  TextField& mail = widget("mail", {0, 0}, {400, 60}).add<TextField>();
  name.finished.add(this, [&](const std::string& s) { lines.push_back("name " + s); });
  mail.finished.add(this, [&](const std::string& s) { lines.push_back("mail " + s); });
  game.type("lost");
  game.tap("name");
  EXPECT_EQ(input.focused(), &name.object());
  game.type("Zoë");
  game.key("Backspace");
  game.type("e");
  EXPECT_EQ(name.value(), "Zoe");
  game.tap("mail");
  EXPECT_EQ(taken(lines), Lines{"name Zoe"});
  game.type("z@x");
  game.key("Return");
  EXPECT_EQ(taken(lines), Lines{"mail z@x"});
  EXPECT_EQ(input.focused(), nullptr);
  game.type("lost");
  EXPECT_EQ(mail.value(), "z@x");
}

TEST_F(InputTest, TabLeadsToTheNextFieldThatCouldBeTapped) {
  auto field = [&](const char* name, Vec2 at) -> TextField& {
    TextField& made = widget(name, at, {200, 60}).add<TextField>();
    made.set("old");
    return made;
  };
  field("low", {0, -100}), field("right", {300, 0}), field("left", {-300, 0});
  field("locked", {0, 0}).readOnly = true;
  field("covered", {0, 200});
  widget("panel", {0, 200}, {400, 100});
  game.tap("left");
  for (const char* next : {"right", "low", "left"}) {
    game.key("Tab");
    game.type(next);
    EXPECT_EQ(game.object(next).get<TextField>()->value(), next) << "instead of what was there";
  }
  input.key("Left Shift", true);
  game.key("Tab");
  EXPECT_EQ(input.focused(), &game.object("low"));
}

TEST_F(InputTest, AListenerThatFailsLeavesTheRestAlone) {
  button("broken", {0, 0}).pressed.add(this, [] { throw std::runtime_error("no match"); });
  game.tap("broken");
  EXPECT_EQ(app.logLines(), Lines{"broken: no match"});
  game.tap("broken");
  EXPECT_EQ(app.logLines().size(), 2u);
}

// --- The driver, which all tests of screens use

TEST_F(InputTest, TheDriverReadsTheScreen) {
  button("btnPause", {0, 0});
  Object& caption = app.create("Text", app.find("btnPause"));
  caption.add<Text>().text = "PAUSE";
  EXPECT_EQ(game.text("btnPause"), "PAUSE");
  EXPECT_TRUE(game.shown("btnPause"));
  canvas().add<CanvasGroup>().opacity = 0;
  EXPECT_FALSE(game.shown("btnPause"));
  EXPECT_FALSE(game.shown("btnPlay"));
  EXPECT_THROW(game.tap("btnPlay"), std::runtime_error);
  canvas().setActive(false);
  EXPECT_THROW(game.tap("btnPause"), std::runtime_error);
  EXPECT_TRUE(game.runUntil([&] { return app.clock.time > 1; }));
  EXPECT_FALSE(game.runUntil([] { return false; }, 2));
  EXPECT_NEAR(app.clock.time, 3, 0.1);
}

}  // namespace
}  // namespace runtime
