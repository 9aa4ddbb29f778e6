#include <gtest/gtest.h>

#include <set>

#include "engine/foundation/action.h"
#include "engine/foundation/bit_twiddling.h"
#include "engine/foundation/definitions.h"
#include "engine/foundation/domain.h"
#include "engine/foundation/enum_set.h"
#include "engine/foundation/fast_maths.h"
#include "engine/foundation/random.h"
#include "engine/foundation/topology.h"
#include "engine/rules/geometry.h"
#include "engine/rules/kelvarion_game.h"

namespace orvu {
namespace {

using Cells = std::vector<int>;

static_assert(Domain<KelvarionGame> && Heuristics<KelvarionGame>);

SquareAll board(const Value& config) {
  SquareAll result;
  result.init(config);
  return result;
}

TEST(Definitions, WritesTimesAndNumbers) {
  const std::pair<int64_t, const char*> times[] = {{-5, "-5ms"},           {999, "999ms"},        {1000, "1.00s"},
                                                   {1500, "1.50s"},        {60000, "1m0.00s"},    {61500, "1m1.50s"},
                                                   {3600000, "1h0m0.00s"}, {3661500, "1h1m1.50s"}};
  for (const auto& [ms, text] : times) EXPECT_EQ(Definitions::formatMs(ms), text);
  EXPECT_EQ(Definitions::twodp(50.0), "50");
  EXPECT_EQ(Definitions::twodp(0.1f), "0.1");
  EXPECT_EQ(Definitions::twodp(123456789012345678.0), "1.23456789012346E+17");
}

TEST(Topology, FiveByFive) {
  const SquareAll squares = board(map({{"size", 5}}));
  EXPECT_EQ(squares.CellCount(), 25);
  EXPECT_EQ(squares.cellToDescription(24), "e5");
  EXPECT_EQ(squares.cellToDescription(-1), "Off");
  EXPECT_EQ(squares.descriptionToCell("c3").cellId, 12);
  EXPECT_THROW(squares.descriptionToCell("C3"), std::out_of_range);
  EXPECT_EQ(squares.neighbours()[0], (Cells{5, 6, 1}));
  EXPECT_EQ(squares.neighbours()[12].size(), 8u);
  EXPECT_EQ(squares.Radials()[0][2], (Cells{6, 12, 18, 24}));
  EXPECT_EQ(squares.getCell(12).maxLineLengths, Cells(8, 5));
  EXPECT_EQ(squares.getCell(1).maxLineLengths, (Cells{2, 5, 4, 5, 2, 5, 4, 5}));
  EXPECT_DOUBLE_EQ(squares.getCell(3).worldPos[0], 0.2);
  EXPECT_EQ(squares.directionName(squares.opp(2)), "SW");

  const std::pair<const char*, Cells> sets[] = {{"NW-wards", {0, 1, 7}},
                                                {"W-wards", {0, 6, 7}},
                                                {"top-wards", {0, 1, 2}},
                                                {"left", {7}},
                                                {"diagonal", {0, 2, 4, 6}}};
  for (const auto& [name, directions] : sets) EXPECT_EQ(squares.findDirections(name).directions, directions) << name;
  const std::pair<const char*, Cells> regions[] = {{"N", {20, 21, 22, 23, 24}},
                                                   {"NW", {20}},
                                                   {"NW-wards", {0, 5, 10, 15, 20, 21, 22, 23, 24}},
                                                   {"NE-E-side", {4, 9, 14, 19, 24}}};
  for (const auto& [name, cells] : regions) EXPECT_EQ(squares.findRegion(name).cellIds, cells) << name;
}

TEST(Topology, HoldsTheTablesOfTheRules) {
  using namespace kelvarion;
  const SquareAll squares = board(map({{"size", 5}}));
  for (int cell = 0; cell < BOARD_SIZE; ++cell) {
    SCOPED_TRACE(cellName(cell));
    EXPECT_EQ(squares.cellToDescription(cell), cellName(cell));
    const Neighbours& neighbours = onboardNeighbours[cell];
    EXPECT_EQ(squares.neighbours()[cell], Cells(neighbours.begin(), neighbours.end()));
    for (int direction = 0; direction < 8; ++direction) {
      EXPECT_EQ(squares.Adjacencies()[cell][direction], GEO.nextCellInDirection[direction][cell]);
      EXPECT_EQ(squares.directionName(direction), DIRECTION_NAMES[direction]);
    }
  }
}

TEST(Topology, OtherSizesAndWrapping) {
  EXPECT_EQ(board({}).cellToDescription(63), "h8");
  EXPECT_EQ(board(map({{"size", 5}, {"rows", 3}})).Dimensions(), (Coords{5, 3}));
  for (int size : {0, -1, 27, 1000000000}) EXPECT_THROW(board(map({{"size", size}})), std::invalid_argument) << size;

  for (const Value& east : {Value(list({"e"})), Value(list({3, 8, -1})), Value(3), Value("E")}) {
    const SquareAll wrapped = board(map({{"size", 5}, {"wrapDirections", east}}));
    EXPECT_EQ(wrapped.Adjacencies()[4][3], 0);
    EXPECT_EQ(wrapped.Adjacencies()[0][7], -1);
  }
  EXPECT_EQ(board(map({{"size", 5}, {"wrapDirections", true}})).Radials()[4][3], (Cells{0, 1, 2, 3}));
}

TEST(Actions, CellsTextsAndLikeness) {
  const SquareAll squares = board(map({{"size", 5}}));
  EXPECT_EQ(Translate(1, 0, 6).notation(squares), "a1-b2");
  EXPECT_EQ(Translate(1, -1, 6).notation(squares), "Off-b2");
  EXPECT_EQ(Capture(1, 6).notation(squares), "xb2");

  const Pass pass(1);
  const Add add(1, 3);
  const Translate move(1, 0, 6), stay(1, 6, 6), further(1, 0, 7), other(2, 0, 7);
  const std::tuple<const ActionInstance*, const ActionInstance*, int> pairs[] = {
      {&move, &move, 0},
      {&move, &further, -1},
      {&move, &other, -2},
      {&pass, &pass, 0},
      {&move, nullptr, ActionInstance::NOT_COMPARABLE},
      {&add, &move, ActionInstance::NOT_COMPARABLE}};
  for (const auto& [a, b, likeness] : pairs) EXPECT_EQ(a->similar(b), likeness);
  EXPECT_EQ(pass.keyCells(), Cells{});
  EXPECT_EQ(stay.keyCells(), Cells{6});
  EXPECT_EQ(move.keyCells(), (Cells{0, 6}));

  const CompositeAction::Actions parts{std::make_shared<Option>(1, 11, "c3->d4"),
                                       std::make_shared<Option>(1, 2, "d4=>e5")};
  const CompositeAction both(1, parts, {}, 12, 24, {}, ","), named(1, parts, Cells{}, 12, 24, "both", ",");
  EXPECT_EQ(both.notation(squares), "c3->d4,d4=>e5");
  EXPECT_EQ(both.keyCells(), (Cells{12, 24}));
  EXPECT_EQ(named.notation(squares), "both");
  EXPECT_EQ(named.keyCells(), Cells{});
  EXPECT_EQ(both.similar(&named), 0);
}

TEST(Random, SameSeedSameDraws) {
  Random first(7), second(7), other(8);
  std::set<int> seen;
  bool differs = false;
  for (int i = 0; i < 1000; ++i) {
    const int draw = first.next(10);
    EXPECT_EQ(draw, second.next(10));
    differs |= draw != other.next(10);
    seen.insert(draw);
  }
  EXPECT_TRUE(differs);
  EXPECT_EQ(seen, (std::set<int>{0, 1, 2, 3, 4, 5, 6, 7, 8, 9}));
  EXPECT_NE(FastRandom::seed(), FastRandom::seed());

  Random a = HashGenerator::classRng("KelvarionGame"), b = HashGenerator::classRng("KelvarionGame");
  const auto table = HashGenerator::hashArray2D(a, 2, 3);
  EXPECT_EQ(table[0], HashGenerator::hashArray1D(b, 3));
  EXPECT_EQ(table[1], HashGenerator::hashArray1D(b, 3));
}

TEST(Helpers, BitsAndOrders) {
  using namespace BitTwiddling;
  EXPECT_EQ(countBits(0x01FFFFFF), 25);
  EXPECT_EQ(countBits(int64_t{-1}), 64);
  EXPECT_EQ(topBitPos(0x80), 7);
  EXPECT_EQ(topBitPos(-5), 31);
  EXPECT_EQ(topBitPos(0), 0);
  EXPECT_EQ(onlyBitPos(0x10), 4);
  EXPECT_EQ(nextPermutation(0b0111), 0b1011);
  EXPECT_EQ(nextPermutation(0b1011), 0b1101);
  EXPECT_TRUE(oppositeSigns(0, -1));
  EXPECT_FALSE(oppositeSigns(0, 5));

  EXPECT_EQ(FastMaths::weightSort(Cells{5, 1, 5, 0}), (Cells{3, 1, 0, 2}));
  TestRandom counting;  // draws 0, 1, 2, 3: each new index goes to the end
  EXPECT_EQ(FastMaths::randomPermutation(counting, 4), (Cells{0, 1, 2, 3}));
  Random random(1);
  Cells order = FastMaths::randomPermutation(random, 50);
  EXPECT_FALSE(std::is_sorted(order.begin(), order.end()));
  std::sort(order.begin(), order.end());
  for (int i = 0; i < 50; ++i) EXPECT_EQ(order[i], i);
}

TEST(EnumSet, KeepsNamedValuesInOrder) {
  const JavaEnum a("Letter", "a"), b("Letter", "b"), c("Letter", "c");
  const std::vector<JavaEnum> all{a, b, c};
  using Letters = EnumSet<JavaEnum>;
  const auto names = [](const Letters& letters) {
    std::string text;
    for (const JavaEnum& letter : letters) text += letter.ToString() + " ";
    return text;
  };
  EXPECT_EQ(names(Letters::Range(all, b, c)), "Letter.B Letter.C ");
  EXPECT_EQ(names(Letters::Range(all, a, a)), "Letter.A ");
  EXPECT_EQ(names(Letters::ComplementOf(all, Letters::Of({b}))), "Letter.A Letter.C ");
  EXPECT_THROW(Letters::Range(all, c, b), std::invalid_argument);
  EXPECT_THROW(Letters::Of({a, a}), std::invalid_argument);
}

}  // namespace
}  // namespace orvu
