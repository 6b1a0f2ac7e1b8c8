// Ways over the grid. Of equally short ones always the same must come out, or two devices play different matches.

#include "sim/behaviours/grid_search.h"

#include <gtest/gtest.h>

namespace Kalvon::ZarnVorda {
namespace {

class GridSearch : public ::testing::Test {
 protected:
  static PathGrid Grid() {
    PathGrid grid;
    grid.width = 6;
    grid.height = 4;
    grid.offset = {-3, -2};
    grid.nodeSize = 1;
    return grid;
  }

  // The way as a map of the grid, the highest row first: cells of the path with their place in it.
  std::string Way(FPVector2 start, FPVector2 target, bool useDiagonals = false) {
    std::vector<std::string> rows(4, "......");
    char place = '0';
    for (FPVector2 point : search.FindPath(start, target, useDiagonals)) {
      Astar::Cell cell = *search.CellAt(point);
      rows[static_cast<std::size_t>(3 - cell.y)][static_cast<std::size_t>(cell.x)] = place++;
    }
    return rows[0] + "\n" + rows[1] + "\n" + rows[2] + "\n" + rows[3];
  }

  Astar search{Grid()};
};

TEST_F(GridSearch, FindsOneOfManyEquallyShortWays) {
  EXPECT_EQ(Way({-3, -2}, {2, 1}),
            "....7.\n"
            "....6.\n"
            "...45.\n"
            "0123..");
  EXPECT_EQ(Way({-3, -2}, {2, 1}, true),
            "......\n"
            "...34.\n"
            ".12...\n"
            "0.....");
  EXPECT_TRUE(search.FindPath({-3, -2}, {3, 1}, false).empty());  // outside
}

TEST_F(GridSearch, GoesRoundWhatCostsOrBars) {
  search.SetPenaltyToNode(Astar::PenaltyMode::BiggerOverride, {2, 0}, 20);
  search.SetPenaltyArea(Astar::PenaltyMode::BiggerOverride, 10, {2, 0}, 0, 0);
  EXPECT_EQ(Way({-3, -2}, {2, -2}),
            "......\n"
            "......\n"
            ".2345.\n"
            "01..6.");
  search.SetNotWalkableArea({2, 0}, 0, 3);
  EXPECT_EQ(Way({-3, -2}, {2, -2}),  // no way through: the last cell looked at
            "......\n"
            ".3....\n"
            ".2....\n"
            "01....");
  search.SetWalkableToNode(true, {2, 1});
  EXPECT_EQ(Way({-3, -2}, {2, -2}),
            "......\n"
            "......\n"
            ".23456\n"
            "01....");
  search.Clear();
  EXPECT_EQ(Way({-3, -2}, {2, -2}),
            "......\n"
            "......\n"
            "......\n"
            "01234.");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
