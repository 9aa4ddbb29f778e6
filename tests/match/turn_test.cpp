#include <gtest/gtest.h>

#include "match_table.h"

namespace {

TEST(Turn, GoesRound) {
  MatchTable match;
  GameManager& gm = *match.gm;
  for (const char* cell : {"a1", "b1", "d5", "e5"}) {
    match.tap(squareOf(cell));
    ASSERT_TRUE(match.rest()) << cell;
    EXPECT_EQ(gm.lastAction(), cell);
  }
  ASSERT_EQ(gm.activeplayer, 0);
  match.tap(squareOf("a1"));
  match.frames(2);
  match.tap(squareOf("a2"));
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(gm.lastAction(), "a1->a2");
  match.tap(squareOf("a1"));
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(gm.lastAction(), "Tile-a1");
  EXPECT_EQ(gm.activeplayer, 1);
  EXPECT_EQ(gm.differenceFromEngine(), "");
}

}  // namespace
