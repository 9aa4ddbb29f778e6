// Text fields as one types, marks, copies and pastes; and the texts that have to stay in their boxes.
#include <gtest/gtest.h>

#include "runtime/driver.h"
#include "runtime/input.h"
#include "runtime/text.h"
#include "runtime/utf8.h"
#include "runtime/widgets.h"

namespace runtime {
namespace {

struct TextFieldTest : testing::Test {
  Driver game;
  App& app = game.app();
  Object& canvas = app.create("Canvas");
  TextField* field = nullptr;

  TextFieldTest() {
    canvas.add<Canvas>();
    Object& o = app.create("field", &canvas);
    o.add<Box>().size = {300, 200};
    o.add<Picture>();
    field = &o.add<TextField>();
    Object& label = app.create("label", &o);
    label.add<Box>().size = {280, 200};
    field->label = label.add<Text>();
    field->label->align = Align::kLeft;
    game.frames();
    game.tap("field");
  }
  // Keys by name; "Ctrl+v" and "Shift+Left" hold the first one meanwhile. What is no key is typed.
  void press(std::initializer_list<const char*> keys) {
    for (const std::string key : keys) {
      const std::size_t plus = key.find('+');
      const std::string held = plus == key.npos ? "" : "Left " + key.substr(0, plus);
      if (!held.empty()) app.input().key(held, true);
      game.key(plus == key.npos ? key : key.substr(plus + 1));
      if (!held.empty()) app.input().key(held, false);
    }
    game.frames();
  }
};

TEST_F(TextFieldTest, TheCaretGoesWhereTheKeysLead) {
  game.type("Zoë");
  press({"Left", "Backspace"});
  EXPECT_EQ(field->value(), "Zë");
  game.type("o");
  press({"Home", "Delete"});
  game.type("N");
  press({"End"});
  game.type("!");
  EXPECT_EQ(field->value(), "Noë!");
  press({"Shift+Left", "Shift+Left"});
  game.type("a");
  EXPECT_EQ(field->value(), "Noa");
}

TEST_F(TextFieldTest, CopiesAndPastes) {
  game.type("one two");
  press({"Ctrl+a", "Ctrl+c", "End", "Ctrl+v"});
  EXPECT_EQ(field->value(), "one twoone two");
  app.clipboard.setText("  \n 123456 \r\nand more");
  press({"Ctrl+a", "Ctrl+x", "Ctrl+v"});
  EXPECT_EQ(field->value(), "one twoone two");  // cut, so that it is what was copied last
  app.clipboard.setText("  \n 123456 \r\nand more");
  press({"Ctrl+a", "Ctrl+v"});
  EXPECT_EQ(field->value(), "123456");  // the first line without its blanks
  field->severalLines = true;
  press({"Ctrl+a", "Ctrl+v"});
  EXPECT_EQ(field->value(), "  \n 123456 \nand more");
  field->readOnly = true;
  press({"Ctrl+x", "Backspace", "Ctrl+v", "Return"});
  game.type("x");
  EXPECT_EQ(field->value(), "  \n 123456 \nand more");
}

TEST_F(TextFieldTest, ReturnStartsALineWhereThereAreSeveral) {
  int finished = 0;
  field->finished.add(this, [&](const std::string&) { ++finished; });
  field->severalLines = true;
  game.type("ab");
  press({"Return"});
  game.type("cd");
  EXPECT_EQ(field->value(), "ab\ncd");
  press({"Up"});
  game.type("!");
  press({"Down", "End"});
  game.type("?");
  EXPECT_EQ(field->value(), "ab!\ncd?");
  EXPECT_EQ(finished, 0);
  EXPECT_EQ(app.input().focused(), &field->object());
}

TEST_F(TextFieldTest, LongTextsStayInTheirBoxWithTheCaretInSight) {
  const Rect room = field->label->object().get<Box>()->localRect();
  auto caret = [&] {
    return field->label->layout().placeOf(field->label->editing.caret) + field->label->editing.scroll;
  };
  game.type(std::string(60, 'w'));
  EXPECT_LE(caret().x, room.x + room.width);
  EXPECT_GT(caret().x, room.x + room.width - 20);
  press({"Home"});
  EXPECT_NEAR(caret().x, room.x, 0.5f);

  field->severalLines = true;  // the word is broken, and there are more lines than fit
  press({"End"});
  for (int i = 0; i < 6; ++i) press({"Return"});
  game.type("end");
  game.frames();
  EXPECT_LE(field->label->extent().x, room.width);
  EXPECT_GE(caret().y, room.y);
  EXPECT_LE(caret().y, room.y + room.height);
}

TEST_F(TextFieldTest, NeverTakesMoreThanItHoldsNorWhatIsNoText) {
  field->longest = 5;
  game.type("äöü\x01\n\xFFß?");
  EXPECT_EQ(field->value(), "äöü\uFFFDß");
  press({"Home"});
  game.type("x");
  EXPECT_EQ(field->value(), "äöü\uFFFDß");
}

TEST_F(TextFieldTest, PlainTextsShowMarksAndOneLineShrinks) {
  Text& text = *field->label;
  field->destroy();
  text.plain = true;
  text.text = "<b>x</b> & <size=90>";
  ASSERT_EQ(text.layout().pieces.size(), 1u);
  EXPECT_EQ(text.layout().pieces[0].text, text.text);
  text.oneLine = true;
  text.size = 40;
  text.text = "A name that\nis a little long";
  EXPECT_LT(text.shownSize(), 40);
  EXPECT_EQ(text.layout().lines.size(), 1u);
  text.text = std::string(200, 'm');
  EXPECT_EQ(text.shownSize(), text.smallest);
  EXPECT_LE(text.extent().x, 280);
  EXPECT_TRUE(text.layout().pieces[0].text.ends_with("m…"));
}

TEST(Utf8, ReadsDamagedTextsToo) {
  const struct {
    std::string_view text;
    std::size_t characters, utf16;
  } cases[] = {{"", 0, 0},
               {"può", 3, 3},
               {"𝄞a", 2, 3},
               {"\xC3", 1, 1},
               {"\xC3(", 2, 2},
               {"\xED\xA0\x80", 3, 3},
               {"\xC0\xAF", 2, 2},
               {"\xF4\x90\x80\x80", 4, 4},
               {"a\xF0\x9D\x84", 4, 4}};
  for (const auto& c : cases) {
    EXPECT_EQ(countCharacters(c.text), c.characters) << c.text;
    EXPECT_EQ(utf16Length(c.text), c.utf16) << c.text;
    std::size_t back = 0;
    for (std::size_t at = c.text.size(); at > 0; at = characterBefore(c.text, at)) ++back;
    EXPECT_EQ(back, c.characters) << c.text;
  }
  EXPECT_EQ(firstCharacters("più tardi", 3), "più");
  std::string all;
  for (const char32_t c : {U'a', U'ò', U'€', U'𝄞'}) appendCharacter(all, c);
  EXPECT_EQ(all, "aò€𝄞");
}

}  // namespace
}  // namespace runtime
