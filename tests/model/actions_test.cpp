#include "match/model/actions.h"

#include <gtest/gtest.h>

namespace {

Square at(const char* cell) { return squareOf(cell); }

TEST(Squares, AreWrittenInThreeWays) {
  EXPECT_EQ(cellOf({0, 0}), "c3");
  EXPECT_EQ(cellOf({-2, 2}), "a5");
  EXPECT_EQ(cellOf({3, 0}), "");
  eachSquare([](Square s) { EXPECT_EQ(squareOf(cellOf(s)), s); });
  for (const char* none : {"", "c", "f3", "c6", "cx", "C3"}) EXPECT_FALSE(squareOf(none).set()) << none;
  EXPECT_EQ(wrapped({3, -3}), (Square{-2, 2}));
  for (const Square d : kAround) EXPECT_EQ(OrientWindInverse(OrientWind(d)), d);
  EXPECT_EQ(OrientWind({1, 0}), "W");
  EXPECT_EQ(OrientWind({2, 0}), "");
  EXPECT_EQ(OrientWindInverse("ne"), (Square{0, 0}));
}

struct Read {
  const char* text;
  ActionKind kind;
  const char *from, *to, *end;
  const char *builder = "", *otherFrom = "", *otherTo = "";
};
const Read kTexts[] = {
    {"c3", ActionKind::Place, "", "c3", "c3"},
    {"c3->d4", ActionKind::Step, "c3", "d4", "d4"},
    {"c3->d4,d4=>b2", ActionKind::Step, "c3", "d4", "b2"},
    {"c3->d4=>b2", ActionKind::Step, "c3", "d4", "b2"},
    {"a1->b2->c3", ActionKind::Path, "a1", "b2", "c3"},
    {"a1->b2=>d4->c3", ActionKind::Path, "a1", "b2", "c3"},
    {"c3->d4&d4=>e4", ActionKind::Push, "c3", "d4", "d4", "", "d4", "e4"},
    {"c3->d4&b2=>c3", ActionKind::Push, "c3", "d4", "d4", "", "b2", "c3"},
    {"c3->d4&b2=>c3,d4=>e5", ActionKind::Push, "c3", "d4", "e5", "", "b2", "c3"},
    {"c3=>d4", ActionKind::Force, "c3", "d4", "d4"},
    {"c3-d4", ActionKind::Exchange, "c3", "d4", "d4"},
    {"c3-d4,d4=>e5", ActionKind::Exchange, "c3", "d4", "e5"},
    {"(a1,b2)<->(d4,e5)", ActionKind::Swap, "a1", "d4", "", "", "b2", "e5"},
    {"Tile-c3", ActionKind::Block, "", "c3", "c3"},
    {"Tile-c3 using b2", ActionKind::Block, "", "c3", "c3", "b2"},
    {"Dome-c3 using b2", ActionKind::Dome, "", "c3", "c3", "b2"},
    {"Tilex2-c3", ActionKind::DoubleBlock, "", "c3", "c3"},
    {"-c3", ActionKind::Remove, "", "c3", "c3"},
    {"Kill-c3", ActionKind::Kill, "", "c3", "c3"},
    {"Token-c3", ActionKind::Token, "", "c3", "c3"},
    {"Off-c3", ActionKind::Talus, "", "c3", "c3"},
    {"Select c3", ActionKind::Select, "", "c3", "c3"},
    {"Heroic Build", ActionKind::HeroicBuild, "", "", ""},
    {"Lull", ActionKind::Lull, "", "", ""},
    {"Pass", ActionKind::Pass, "", "", ""},
    {"Resign", ActionKind::Resign, "", "", ""},
};

TEST(Actions, AreTakenApart) {
  for (const Read& r : kTexts) {
    const Action a = parseAction(r.text);
    EXPECT_EQ(a.text, r.text);
    EXPECT_EQ(a.kind, r.kind) << r.text;
    EXPECT_EQ(a.from, at(r.from)) << r.text;
    EXPECT_EQ(a.to, at(r.to)) << r.text;
    EXPECT_EQ(a.end, at(r.end)) << r.text;
    EXPECT_EQ(a.builder, at(r.builder)) << r.text;
    EXPECT_EQ(a.otherFrom, at(r.otherFrom)) << r.text;
    EXPECT_EQ(a.otherTo, at(r.otherTo)) << r.text;
  }
  EXPECT_EQ(parseAction("NE").kind, ActionKind::Wind);
  EXPECT_EQ(parseAction("NE").direction, OrientWindInverse("NE"));
  const std::vector<Hop> hops{{at("d4"), false}, {at("e5"), true}};
  EXPECT_EQ(parseHops("->d4=>e5"), hops);
  EXPECT_EQ(writeHops(hops), "->d4=>e5");
  EXPECT_EQ(beforeLastStep("a1->b2=>c3->d4=>e5"), "a1->b2=>c3");
}

TEST(Actions, WhatIsNoneReadsAsNone) {
  for (const char* text : {"", "c9", "c3->", "c3->d4&", "c3->d4x", "Tile-", "Tile-c3 using", "Tile-c3 by b2",
                           "(a1)<->(b2)", "c3=>d4=>e5x", "Null"})
    EXPECT_EQ(parseAction(text).kind, ActionKind::None) << text;
}

TEST(Actions, TellWhoActs) {
  const std::pair<const char*, const char*> cases[] = {
      {"c3->d4", "c3"}, {"Tile-c3 using b2", "b2"}, {"Tile-c3", ""}, {"b2=>d4", "c3"}, {"c3=>d4", ""}, {"c3-d4", "c3"}};
  for (const auto& [text, cell] : cases) EXPECT_EQ(cellOf(parseAction(text).doer()), cell) << text;
}

}  // namespace
