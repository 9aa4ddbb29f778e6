// Widgets: where they lie on any screen, how text is set, and when controls tell of a change.
#include "runtime/widgets.h"

#include <gtest/gtest.h>

#include "runtime/driver.h"
#include "runtime/font.h"
#include "runtime/input.h"

namespace runtime {
namespace {

// `app`, `canvas` and `screen` are built in this order, each from the one before. The canvas is
// 1920 units wide unless a test changes that, and the numbers in the tests rest on it.
struct WidgetsTest : testing::Test {
  Driver game;
  App& app = game.app();
  Object& canvas = app.create("Canvas");
  Canvas& screen = canvas.add<Canvas>();

  // Hangs the box below the canvas unless a parent is given, and changes only its size, so anchors
  // and pivot keep their defaults.
  Box& box(const char* name, Vec2 size, Object* parent = nullptr) {
    Box& b = app.create(name, parent ? parent : &canvas).add<Box>();
    b.size = size;
    return b;
  }
  template <class T>
  T& control(const char* name) {
    return box(name, {200, 60}).object().add<T>();
  }
};

// Compares with a tolerance of 0.01, as the places come from float arithmetic, and on failure
// prints both rectangles instead of a bare "false".
testing::AssertionResult near(Rect a, Rect b) {
  auto close = [](float x, float y) { return std::abs(x - y) < 0.01f; };
  if (close(a.x, b.x) && close(a.y, b.y) && close(a.width, b.width) && close(a.height, b.height))
    return testing::AssertionSuccess();
  return testing::AssertionFailure() << a.x << ", " << a.y << ", " << a.width << " x " << a.height << " instead of "
                                     << b.x << ", " << b.y << ", " << b.width << " x " << b.height;
}

TEST_F(WidgetsTest, StayPinnedToTheirAnchorsInEveryWindow) {
  struct Case {
    Vec2 low, high, pivot, size, anchored;
    Rect wide, square;  // at 16:9 and at 4:3
  };
  // The canvas keeps its width of 1920 and is 1080 high at 16:9, 1440 at 4:3. In the first case x
  // is 960 + 10 - 100 = 870 and y is 540 + 20 - 50 = 510, or 720 + 20 - 50 = 690 in the squarer
  // window. Between anchors that lie apart, the size is added to their distance: 1920 - 40 = 1880.
  const Case cases[] = {
      {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {200, 100}, {10, 20}, {870, 510, 200, 100}, {870, 690, 200, 100}},
      {{0, 0}, {0, 0}, {0, 0}, {200, 100}, {10, 20}, {10, 20, 200, 100}, {10, 20, 200, 100}},
      {{1, 1}, {1, 1}, {0.5f, 0.5f}, {80, 80}, {-55, -50}, {1825, 990, 80, 80}, {1825, 1350, 80, 80}},
      {{0, 0}, {1, 1}, {0.5f, 0.5f}, {-40, -40}, {0, 0}, {20, 20, 1880, 1040}, {20, 20, 1880, 1400}},
      {{0, 1}, {1, 1}, {0.5f, 1}, {0, 50}, {0, 0}, {0, 1030, 1920, 50}, {0, 1390, 1920, 50}},
  };
  for (const Case& c : cases) {
    Box& b = box("widget", c.size);
    b.anchorLow = c.low;
    b.anchorHigh = c.high;
    b.pivot = c.pivot;
    b.setAnchored(c.anchored);
    Box& inside = box("inside", {0, 0}, &b.object());
    // A child stretched with a margin of 5 has no place of its own, so it shows whether a change
    // of the window reaches the boxes further down.
    inside.stretch(5);
    // Wide comes twice, so that going back to the first shape has to give the first numbers again,
    // with nothing left over from the other.
    for (const bool wide : {true, false, true}) {
      app.setAspect(wide ? 16.f / 9 : 4.f / 3);
      const Rect expected = wide ? c.wide : c.square;
      EXPECT_TRUE(near(b.rect(), expected));
      EXPECT_TRUE(near(inside.rect(), {expected.x + 5, expected.y + 5, expected.width - 10, expected.height - 10}));
      EXPECT_EQ(b.anchored(), c.anchored);
    }
  }
}

TEST_F(WidgetsTest, LocalAndWorldPositionAreViewsOfTheSamePlace) {
  // Twice as many units as the screen's 1920, so one unit is half a step on the screen. The anchor
  // at the lower right puts the middle of the box at (3840 - 300, 150) = (3540, 150). Less the
  // canvas's middle (1920, 1080) that is (1620, -930), and halved it is (1770, 75) on the screen.
  screen.unitsWide = 3840;
  Box& b = box("widget", {400, 200});
  b.anchorLow = b.anchorHigh = {1, 0};
  b.setAnchored({-300, 150});
  EXPECT_EQ(b.object().localPosition(), (Vec3{1620, -930, 0}));  // from the canvas's middle, in its units
  EXPECT_EQ(b.object().position(), (Vec3{1770, 75, 0}));         // on the screen
  // Writing goes the same way back: 1920 + 1520 - 3840 = -400. For the world position below, 2 *
  // 1770 - 3840 = -300 and 2 * 85 = 170.
  b.object().setLocalPosition({1520, -930, 0});
  EXPECT_EQ(b.anchored(), (Vec2{-400, 150}));
  b.object().setPosition({1770, 85, 0});
  EXPECT_EQ(b.anchored(), (Vec2{-300, 170}));

  // Put below another widget it stays where it was on the screen.
  Box& other = box("other", {1000, 1000});
  other.setAnchored({-500, 0});
  b.object().setParent(&other.object());
  EXPECT_EQ(b.object().position(), (Vec3{1770, 85, 0}));
  // The rectangle is in canvas units, unlike the position: 2 * 1770 - 200 = 3340 and 2 * 85 - 100
  // = 70.
  EXPECT_TRUE(near(b.rect(), {3340, 70, 400, 200}));
}

TEST_F(WidgetsTest, TextWrapsAndFitsItsBox) {
  Box& b = box("text", {300, 400});
  Text& text = b.object().add<Text>();
  text.text = "You may step onto the square of an opponent next to you.";
  text.size = 30;
  const Vec2 wrapped = text.extent();
  EXPECT_LE(wrapped.x, 300);
  // More than 60 at a size of 30 means that the text takes several lines; without wrapping it is
  // one line, wider than the box.
  EXPECT_GT(wrapped.y, 60);
  text.wraps = false;
  EXPECT_GT(text.extent().x, 300);
  EXPECT_LT(text.extent().y, 30);

  // With the automatic size, the text's own size of 30 no longer counts: the shown one is sought
  // between `smallest` and `largest` so that the wrapped text fits the box. The checks leave half
  // a unit for rounding.
  text.wraps = text.automaticSize = true;
  text.smallest = 10;
  text.largest = 200;
  const float size = text.shownSize();
  EXPECT_GT(size, 30);
  EXPECT_LE(text.extent().x, 300.5f);
  EXPECT_LE(text.extent().y, 400.5f);
  // Half the box in both directions takes the same line breaks at about half the size. Lines break
  // at whole words, hence the tolerance of 2.
  b.size = {150, 200};
  EXPECT_NEAR(text.shownSize(), size / 2, 2);
  text.text = "You";
  // A short word would fit at a larger size, so here the upper limit decides.
  text.largest = 24;
  EXPECT_EQ(text.shownSize(), 24);
  text.text = "";
  EXPECT_EQ(text.extent().x, 0);
}

TEST_F(WidgetsTest, MarksChangeThePartBetweenThem) {
  Text& text = box("text", {2000, 400}).object().add<Text>();
  text.size = 20;
  // The width shows how a mark was read: one taken for a mark adds no room of its own, while one
  // taken for text makes the line wider.
  auto widthOf = [&](const char* marked) {
    text.text = marked;
    return text.extent().x;
  };
  const float plain = widthOf("Apollo");
  EXPECT_NEAR(widthOf("<size=40>Apollo</size>"), 2 * plain, 0.5f);
  EXPECT_NEAR(widthOf("<color=#FF8800>Apollo</color>"), plain, 0.01f);
  EXPECT_GT(widthOf("<b>Apollo</b>"), plain);
  EXPECT_GT(widthOf("<size=0>Apollo"), plain);  // no mark, but text
  EXPECT_GT(widthOf("1 < 2 > 0"), 0);
}

TEST(Fonts, HaveTheLettersOfBothLanguages) {
  for (const Font font : {Font::kTitle, Font::kText, Font::kTextBold}) {
    const Glyphs missing = glyphsOf(font, "\xE2\x98\x83");  // a snowman
    for (const char* letter : {"A", "z", "à", "è", "é", "ì", "ò", "ù", "À", "È", "’", "!", "7"}) {
      const Glyphs found = glyphsOf(font, letter);
      ASSERT_EQ(found.glyphs.size(), 1u) << letter;
      if (!missing.glyphs.empty()) EXPECT_NE(found.glyphs[0].outline, missing.glyphs[0].outline) << letter;
    }
    EXPECT_GT(glyphsOf(font, "  a").width, glyphsOf(font, "a").width);
    // These bytes aren't valid UTF-8. Measuring them has to return all the same.
    EXPECT_GE(glyphsOf(font, "\xFF\xC3").width, 0);  // no text at all
  }
}

// Names are written in any letters. The frame stands for what no font has.
TEST(Fonts, LoseNoLetterOfAName) {
  for (const Font font : {Font::kTitle, Font::kText, Font::kTextBold}) {
    const Glyphs frame = glyphsOf(font, "\xF3\xBF\xBF\xBD");  // a letter of private use
    ASSERT_EQ(frame.glyphs.size(), 1u);
    // The frame has to take visible room, so that a reader notices that a letter is lacking.
    EXPECT_GT(frame.width, 0.3f);
    // The numbers count letters, not bytes, and a blank places no glyph: "Zoë Žižek" gives 3 + 5 =
    // 8.
    for (const auto& [name, letters] : {std::pair{"Łukasz", 6}, {"Zoë Žižek", 8}, {"Ελένη", 5}, {"Јован Щукин", 10}}) {
      const Glyphs found = glyphsOf(font, name);
      EXPECT_EQ(int(found.glyphs.size()), letters) << name;
      for (const Glyphs::Placed& glyph : found.glyphs) EXPECT_NE(glyph.outline, frame.glyphs[0].outline) << name;
    }
    EXPECT_EQ(glyphsOf(font, "a\xE2\x80\x8D").width, glyphsOf(font, "a").width) << "a joiner takes no room";
  }
}

TEST_F(WidgetsTest, ControlsTellOnlyOfAChange) {
  auto& toggle = control<Toggle>("toggle");
  auto& slider = control<Slider>("slider");
  auto& choice = control<DropDown>("choice");
  auto& field = control<TextField>("field");
  choice.options = {"one", "two", "three"};
  int told = 0;
  toggle.changed.add(this, [&](bool) { ++told; });
  slider.changed.add(this, [&](float) { ++told; });
  choice.changed.add(this, [&](int) { ++told; });
  field.changed.add(this, [&](const std::string&) { ++told; });

  // Each of these differs from the value that the control starts with, so each tells once. The
  // same calls again change nothing and have to stay silent.
  toggle.set(true), slider.set(0.5f), choice.set(1), field.set("a");
  EXPECT_EQ(told, 4);
  toggle.set(true), slider.set(0.5f), choice.set(1), field.set("a");
  EXPECT_EQ(told, 4);
  // The values do change here, as the checks below show, but no listener hears of it.
  toggle.setWithoutNotify(false), slider.setWithoutNotify(1), choice.setWithoutNotify(2), field.setWithoutNotify("b");
  EXPECT_EQ(told, 4);
  EXPECT_FALSE(toggle.on());
  EXPECT_EQ(slider.value(), 1);
  EXPECT_EQ(choice.value(), 2);
  EXPECT_EQ(field.value(), "b");
}

TEST_F(WidgetsTest, ValuesStayWithinTheirLimits) {
  auto& slider = control<Slider>("slider");
  slider.low = 1;
  slider.high = 5;
  slider.whole = true;
  // With `whole` set the value is rounded, 3.4 to 3 and 3.6 to 4, and then kept between 1 and 5.
  // What is no number leaves a valid value too: 5, which is both the upper limit and what the case
  // before has set.
  for (const auto& [set, expected] :
       std::vector<std::pair<float, float>>{{3.4f, 3}, {3.6f, 4}, {-7, 1}, {99, 5}, {std::nanf(""), 5}}) {
    slider.set(set);
    EXPECT_EQ(slider.value(), expected) << set;
  }
  auto& choice = control<DropDown>("choice");
  // Without options there is no entry 3, and the value stays at 0.
  choice.set(3);
  EXPECT_EQ(choice.value(), 0);
  auto& field = control<TextField>("field");
  // The limit counts letters, not bytes: "è" takes two bytes in UTF-8, and cutting after three
  // bytes would split one. Backspace likewise takes away a whole letter.
  field.longest = 3;
  field.set("èèèè");
  EXPECT_EQ(field.value(), "èèè");
  field.keyed("Backspace");
  EXPECT_EQ(field.value(), "èè");
}

TEST_F(WidgetsTest, ADropDownOffersItsOptions) {
  auto& choice = control<DropDown>("choice");
  choice.object().add<Picture>();
  for (int i = 0; i < 65; ++i) choice.options.push_back("God " + std::to_string(i));
  ASSERT_TRUE(game.tap("choice"));
  ASSERT_TRUE(app.find("DropDownList"));
  game.tap("God 3");
  EXPECT_EQ(choice.value(), 3);
  EXPECT_FALSE(app.find("DropDownList"));

  game.tap("choice");
  // A tap outside closes the list and leaves the choice as it was.
  game.tapAt({5, 5});  // beside it
  EXPECT_FALSE(app.find("DropDownList"));
  EXPECT_EQ(choice.value(), 3);

  game.tap("choice");
  // The open list has to go with its control, or a tap on one of its entries would reach a
  // drop-down that no longer exists.
  choice.object().destroy();  // while its list is open
  game.tap("God 4");
  EXPECT_FALSE(app.find("DropDownList"));
}

TEST_F(WidgetsTest, AScrollViewStaysWithinItsContent) {
  Box& view = box("view", {400, 300});
  view.object().add<Picture>();
  auto& scroll = view.object().add<ScrollView>();
  Box& content = box("content", {400, 1000}, &view.object());
  // Pinned by its top edge, the content moves up as one scrolls, and its anchored y is the way
  // scrolled. With 1000 units in a view of 300 that runs from 0 to 700, which position() gives as
  // 0 to 1.
  content.anchorLow = content.anchorHigh = content.pivot = {0.5f, 1};
  content.setAnchored({0, 0});
  scroll.content = content;
  Box& last = box("last", {400, 100}, &content.object());
  last.anchorLow = last.anchorHigh = last.pivot = {0.5f, 0};
  last.object().add<Picture>();
  last.object().add<Button>();

  EXPECT_EQ(scroll.position().y, 0);
  // It lies at the lower end of the content, outside the view, and what is cut off mustn't take a
  // tap.
  EXPECT_FALSE(game.tap("last"));  // not in view
  game.drag({960, 480}, {960, 600});
  EXPECT_GT(content.anchored().y, 100);
  // After the drag the content may run on by itself; the time lets it come to rest, and it mustn't
  // end up beyond 700.
  game.run(2);
  EXPECT_LT(content.anchored().y, 700.5f);
  // Five drags of 240 are 1200 units, more than the 700 there are, so the content is pulled
  // against its end and has to settle there.
  for (int i = 0; i < 5; ++i) game.drag({960, 420}, {960, 660});
  game.run(3);
  EXPECT_NEAR(content.anchored().y, 700, 1);
  EXPECT_EQ(scroll.position().y, 1);
  EXPECT_TRUE(game.tap("last"));
  // The wheel acts on what lies under the pointer, so the pointer has to be put over the view
  // first.
  app.input().hover({960, 540});
  app.input().wheel(100);
  game.frames(2);
  EXPECT_EQ(scroll.position().y, 0);
  scroll.setPosition({0, 0.5f});
  EXPECT_NEAR(content.anchored().y, 350, 0.5f);
}

TEST_F(WidgetsTest, AScrollViewKeepsToTheLimitsOfItsOwner) {
  Box& outside = box("view", {400, 300});
  outside.object().add<Picture>();
  ScrollView& view = outside.object().add<ScrollView>();
  Box& map = box("map", {400, 3000}, &outside.object());
  view.content = map;
  // The owner's limits replace those that follow from the size of the content, and are given as
  // anchored y.
  view.limits = {{-500, -200}};
  game.run(2);
  EXPECT_NEAR(map.anchored().y, -200, 1);  // where it was, at 0, lies beyond them
  game.drag({960, 600}, {960, 400}, 5);
  EXPECT_LT(map.anchored().y, -300);
  const float left = map.anchored().y;
  // The drag leaves the map in motion. After stop() it has to remain where it is.
  view.stop();
  game.frames(5);
  EXPECT_NEAR(map.anchored().y, left, 0.5f);
  // Position 0 now stands for the lower limit, -500, and no longer for an anchored y of 0.
  view.setPosition({0, 0});
  EXPECT_NEAR(map.anchored().y, -500, 0.5f);
}

TEST_F(WidgetsTest, AnEmptiedDropDownShowsNoOldEntry) {
  auto& list = control<DropDown>("list");
  list.label = box("label", {200, 60}, &list.object()).object().add<Text>();
  list.options = {"room 1"};
  list.set(0);
  EXPECT_EQ(list.label->text, "room 1");
  list.options.clear();
  // Clearing the options calls nothing on the control, so the label can only follow in the next
  // frame.
  game.frames();
  EXPECT_EQ(list.label->text, "");
}

}  // namespace
}  // namespace runtime
