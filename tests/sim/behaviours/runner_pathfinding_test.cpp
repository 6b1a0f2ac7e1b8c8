// Which gap the ball runner takes. He runs towards growing Z; the side lines lie at -6 and 6, the goal line at 10.

#include "sim/behaviours/runner_pathfinding.h"

#include <gtest/gtest.h>

#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

// One situation on the field and the point he should head for. The point is kept as text because
// it is compared with the output of ToString.
struct Lane {
  const char* what;
  std::vector<FPVector2> tacklers, blockers;
  const char* next;
  FPVector2 direction{};  // in which he runs already; none: he has just got the ball
  FPVector2 start{0, -2};
};

constexpr FPVector2 ToTheRight{FP_0_50, FP_0_50};

// A gap between one tackler and a side line is aimed at in its middle. With a tackler at X 1 the
// left gap runs from -6 to 1 and gives -2.5, the right one from 1 to 6 and gives 3.5. The wider
// left one wins unless he already runs to the right.
const Lane Lanes[] = {
    {"nobody ahead", {{0, -3}}, {}, "(0, 10)"},
    {"the wider side", {{1, 2}}, {}, "(-2.5, 2)"},
    {"the narrower side when he runs there already", {{1, 2}}, {}, "(3.5, 2)", ToTheRight},
    {"no gap between two who stand close", {{1, 2}, {1 + FP_0_25, 2}}, {}, "(-3.66667, 2)"},
    {"a gap between two who stand apart", {{-2, 2}, {2, 2}}, {}, "(0, 2)"},
    {"the first side of two equal ones", {{0, 2}}, {}, "(-3, 2)"},
    {"the side with the blockers", {{0, 2}}, {{2, 2}, {4, 2}}, "(3, 2)"},
    {"round a crowd that fills his side",
     {{4 + FP_0_50, 2}, {4.625_fp, 2}, {4.75_fp, 2}, {4.875_fp, 2}, {5, 2}},
     {},
     "(-4.25, 2)",
     ToTheRight},
    {"on towards the goal line when the gap is level with him", {{1, -1 - FP_0_50}}, {}, "(-2.5, 10)"},
    {"over the goal line when every gap is farther", {{1, 9}}, {}, "(0, 10)", {}, {0, 8}},
};

TEST(RunnerPathfinding, TakesTheBestGap) {
  for (const Lane& lane : Lanes) {
    // A new scene for each lane keeps the units of one lane out of the next.
    MatchScene scene;
    ZarnUnit& runner = scene.AddUnit(0, "RunningBackAllPurpose", lane.start);
    for (FPVector2 position : lane.tacklers) scene.AddUnit(1, "SafetyStrongSafety", position);
    for (FPVector2 position : lane.blockers) scene.AddUnit(0, "OffensiveLineRunBlocker", position);
    runner.intendedDirection = lane.direction;
    // The last argument is true just for lanes without a direction, those in which he has only now
    // got the ball.
    const FPVector2 next = RunnerPathfinding::GetNextPoint(scene.f, runner, lane.direction == FPVector2{});
    EXPECT_EQ(ToString(next), lane.next) << lane.what;
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
