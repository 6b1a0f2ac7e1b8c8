/*
 * Checks by counting that picks, shuffles and percentage rolls drawn from a match frame come out
 * evenly.
 */
#include "sim/behaviours/odds.h"

#include <gtest/gtest.h>

#include <array>
#include <map>

#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(Odds, EveryElementAndEveryOrderIsAsLikelyAsTheOthers) {
  MatchScene scene;
  std::vector<int> none;
  EXPECT_EQ(RollArray(scene.f, none), nullptr);

  constexpr int Rolls = 6000;
  std::map<int, int> elements;
  std::map<std::array<int, 3>, int> orders;
  int quarters = 0, percents = 0;
  for (int i = 0; i < Rolls; ++i) {
    // Built anew in each round, so that every shuffle starts from 1, 2, 3.
    std::array cards{1, 2, 3};
    ++elements[*RollArray(scene.f, cards)];
    Shuffle(scene.f, cards);
    ++orders[cards];
    quarters += RollPercentage(scene.f, FP_0_25);
    percents += RollPercentage(scene.f, 25);
  }
  // An element that never came up has no entry, but the other two would then share 6000 rolls and
  // one would miss 2000 by far more than 200.
  for (const auto& [element, count] : elements) EXPECT_NEAR(count, Rolls / 3, 200) << element;
  EXPECT_EQ(orders.size(), 6u);
  for (const auto& [order, count] : orders) EXPECT_NEAR(count, Rolls / 6, 150) << order[0] << order[1];
  EXPECT_NEAR(quarters, Rolls / 4, 170);
  EXPECT_NEAR(percents, Rolls / 4, 170);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
