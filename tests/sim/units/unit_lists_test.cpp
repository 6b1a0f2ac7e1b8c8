/*
 * Checks the helpers that sort, filter and measure units, the gaps between tacklers and the
 * geometry of the field against results worked out by hand. The fixture is itself a match scene
 * with three attackers and one defender. The tests move these units or set the fields that a
 * helper reads, then call it on the frame, so the expected numbers rest on the starting positions
 * below.
 */
#include "sim/units/unit_lists.h"

#include <gmock/gmock.h>

#include "sim/behaviours/tackler_segment.h"
#include "sim/rules/geometry.h"
#include "sim/units/field_queries.h"
#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

class UnitLists : public testing::Test, public MatchScene {
 protected:
  // The body runs after all members are initialised, so the units declared further down already
  // exist here.
  UnitLists() {
    for (const ZarnUnit* unit : {&left, &middle, &right}) offense.Add(unit->Ref());
  }

  ZarnUnit& left = AddUnit(0, "WideReceiverAllPurpose", {-4, 0});
  ZarnUnit& middle = AddUnit(0, "RunningBackPowerRunner", {0, -3});
  ZarnUnit& right = AddUnit(0, "WideReceiverDeepReceiver", {3, 0});
  ZarnUnit& defender = AddUnit(1, "CornerbackVersatile", {-4, 1});
  ListOfUnits offense;
};

TEST_F(UnitLists, AreSplitSortedAndGrouped) {
  const auto [onTheLeft, inTheMiddle, onTheRight] = CountUnitsInFieldSides(f, ListOfUnits(f));
  EXPECT_EQ(std::tuple(onTheLeft, inTheMiddle, onTheRight), std::tuple(2, 1, 1));
  // The defender at (-4, 1) is 1 away from left, about 5.7 from middle and 7.1 from right.
  EXPECT_EQ(GetMostOpenUnit(f, offense), &right);
  // The x values add up to -1, and a third of that is -21845 raw, cut towards zero.
  EXPECT_EQ(GetUnitsCenter(f, offense), (FPVector2{FP::FromRaw(-21845), -1}));

  auto groups = GroupByPosition(f, offense);
  EXPECT_TRUE(groups.RemoveElement(left.Ref(), ZarnPosition::OWideReceiver));
  EXPECT_THAT(groups[ZarnPosition::OWideReceiver].Items(), testing::ElementsAre(right.Ref()));

  left.orderPlayed = 2, middle.orderPlayed = 3, right.orderPlayed = 1;
  OrderByPlayed(f, false, offense);
  EXPECT_THAT(offense.Items(), testing::ElementsAre(middle.Ref(), left.Ref(), right.Ref()));
}

TEST_F(UnitLists, AUnitAtTheMiddleIsOnBothSides) {
  auto on = [&](FieldSideFilter side) {
    // The filter changes the list it is given, so each question works on a copy.
    ListOfUnits units = offense;
    FilterByFieldSide(f, side, units);
    return std::vector(units.begin(), units.end());
  };
  middle.transform.position.x = FP_0_05;
  EXPECT_THAT(on(FieldSideFilter::Left), testing::ElementsAre(left.Ref(), middle.Ref()));
  middle.transform.position.x = -FP_0_05;
  EXPECT_THAT(on(FieldSideFilter::Right), testing::ElementsAre(middle.Ref(), right.Ref()));
  middle.transform.position.x = -FP_0_10;
  EXPECT_THAT(on(FieldSideFilter::Right), testing::ElementsAre(right.Ref()));
}

TEST_F(UnitLists, AGapLiesBetweenTwoOfThemOrBesideASideLine) {
  // Given in the wrong order on purpose: the segment itself puts the unit with the smaller x
  // first.
  TacklerSegment between(right, left);
  EXPECT_EQ(between.GetUnit1(f), &left);
  EXPECT_EQ(between.GetDistance(f), 7);
  EXPECT_EQ(between.GetCenter(f), (FPVector2{-FP_0_50, 0}));
  EXPECT_EQ(Round(between.GetDistanceToSegment(f, middle)), 3);

  TacklerSegment beside(right, false);
  const FP sideLine = f.Globals().playField->GetMax(f).x;
  EXPECT_EQ(beside.GetCenter(f).x, (3 + sideLine) / 2);
  // The point's x of 0 lies before the segment's start at 3, so the closest point is that end.
  EXPECT_EQ(beside.GetClosestPointToSegment(f, {0, 5}), right.GetXZPosition());
}

TEST_F(UnitLists, TheGapsAheadOfARunnerReachFromSideLineToSideLine) {
  ZarnUnit& outside = AddUnit(1, "CornerbackVersatile", {2, 4});
  AddUnit(1, "CornerbackVersatile", {0, -6});  // beaten
  const FP sideLine = f.Globals().playField->GetMax(f).x;

  std::vector<FP> middles;
  for (TacklerSegment& gap : CalculateTacklerSegments(f, middle)) middles.push_back(gap.GetCenter(f).x);
  // The defenders ahead stand at x = -4 and x = 2, which leaves three gaps. The one between them
  // has its middle at (-4 + 2) / 2 = -1.
  EXPECT_THAT(middles, testing::ElementsAre((-4 - sideLine) / 2, FP(-1), (2 + sideLine) / 2));

  // Now he is past the last defender, and no gap is left at all, not even one from side line to
  // side line.
  middle.transform.position.z = outside.transform.position.z + 1;
  EXPECT_TRUE(CalculateTacklerSegments(f, middle).IsEmpty());
}

TEST_F(UnitLists, AUnitKnowsTheBallAndTheBlocksAroundHim) {
  Ball& ball = *Game().GetBall(f);
  ball.transform.position = {0, 0, 1};
  ball.movement.velocity = {0, -5};
  EXPECT_EQ(Round(DistanceFromBall(f, middle)), 4);
  middle.intendedDirection = GetDirectionToBall(f, middle);
  EXPECT_TRUE(IsLookingBall(f, middle));
  middle.intendedDirection = {0, -1};
  EXPECT_FALSE(IsLookingBall(f, middle));

  left.unitBlockManager.SetupNewTarget(f, left, defender);
  EXPECT_THAT(CloseUnitsOnBlockInteraction(f, left, 20).Items(), testing::ElementsAre(defender.Ref()));
  // left is 7 away and just within 7.05, while the defender, at the root of 50 or about 7.07, is
  // just outside.
  EXPECT_THAT(CloseUnitsOnBlockInteraction(f, right, FP(7) + FP_0_05).Items(), testing::ElementsAre(left.Ref()));
  EXPECT_NE(GetAnimationDirectionBlockInteraction({}, left, {}),
            GetAnimationDirectionBlockInteraction({}, defender, {}));
}

TEST_F(UnitLists, AManIsCoveredFromTheBallFromTheGoalOrFromTheSide) {
  Game().SetBallCarrier(f, &left);
  // Two units from right towards the carrier at (-4, 0): 3 - 2 = 1.
  EXPECT_LT(Distance(GetCoverPoint(f, defender, right, 2, true, true), {1, 0}), FP_0_05);
  EXPECT_GT(GetCoverPoint(f, defender, right, 2, true, false).y, 0);
  EXPECT_EQ(GetCoverPoint(f, defender, right, 2, false, false), (FPVector2{3, 1}));
}

TEST_F(UnitLists, AUnitIsMeasuredFromTheLineAndByWhenItCame) {
  const FP line = Game().GetLineOfScrimmage(f)->Z();
  // Both teams stand on the same side of the line and both get 5, so the sign does not turn with
  // the team.
  left.transform.position.z = defender.transform.position.z = line + f.YardsToFieldUnits(5);
  EXPECT_EQ(Round(YardsFromLoS(f, left)), 5);
  EXPECT_EQ(Round(YardsFromLoS(f, defender)), 5);

  Game().currentState.lastDownStartTime = 10;
  Game().currentState.snapStartTime = 12;
  for (const auto& [time, afterDown, afterSnap] : {std::tuple(9, false, false), {11, true, false}, {13, true, true}}) {
    left.createTime = time;
    EXPECT_EQ(std::pair(WasPlayedAfterDown(f, left), WasPlayedAfterSnap(f, left)), std::pair(afterDown, afterSnap))
        << time;
  }
}

TEST_F(UnitLists, AContactExhaustsWhomItCostsMoreThanHeHas) {
  // He has exactly what one contact costs. Using up everything is not yet exhaustion; only a cost
  // above it is.
  UnitStamina::SetCurrentStamina(left, defender.GetPower());
  EXPECT_FALSE(IsGoingToDie(left, defender, 1));
  EXPECT_TRUE(IsGoingToDie(left, defender, 2));
  left.unitStamina.invulnerable = true;
  EXPECT_FALSE(IsGoingToDie(left, defender, 2));
}

TEST(FieldQueries, ARangeOfCellsHoldsItsLastOneWhole) {
  const PlayField field(25, 10, 2);  // x from -10 to 10, z from -25 to 25
  // Row r begins at -25 + 2r, so the middle row 12 of 25 begins at -1.
  EXPECT_EQ(MidRowZ(field), -1);
  EXPECT_EQ(GetRowByRoundedFieldPosition(field, -24), 1);
  // (25 + 25) / 2 would be row 25, one past the end, and is held at the last row, 24.
  EXPECT_EQ(GetRowByRoundedFieldPosition(field, 25), 24);
  // Rows 1 and 2 reach from -23 to -19, with the far edge included.
  EXPECT_TRUE(IsPositionInRows(field, {10, -19}, 1, 2));
  EXPECT_FALSE(IsPositionInRows(field, {11, -19}, 1, 2));
  EXPECT_FALSE(IsPositionInRows(field, {0, -18}, 1, 2));
  EXPECT_TRUE(IsPositionInColumns(field, {-8, 25}, 0, 0));
  EXPECT_FALSE(IsPositionInColumns(field, {-7, 25}, 0, 0));
  // Both sides are equally far from x = 0, and the positive one wins.
  EXPECT_EQ(GetClosestSideEdgeToPosition(field, {0, 3}), (FPVector2{10, 3}));
}

TEST_F(UnitLists, LinesMeetEachOtherCirclesAndTheBorders) {
  // The lines have no ends: (4, 4) lies beyond both pairs of points.
  EXPECT_EQ(LineLineIntersection({0, 0}, {1, 1}, {4, 0}, {4, 1}), (FPVector2{4, 4}));
  EXPECT_FALSE(LineLineIntersection({0, 0}, {1, 1}, {1, 0}, {2, 1}));
  // On y = 0 the circle is met at x = -4 and x = 4, but only -4 lies between the two points.
  EXPECT_THAT(FindLineCircleIntersectionPoint({0, 3}, 5, {-8, 0}, {0, 0}).Items(),
              testing::ElementsAre(FPVector2{-4, 0}));
  const FPVector2 corner = f.Globals().playField->GetMax(f);
  EXPECT_EQ(GetHorizontalIntersectionWithPlayfield(f, {0, 1}, {1, 2}), (FPVector2{corner.x, corner.x + 1}));
  EXPECT_EQ(GetVerticalIntersectionWithPlayfield(f, {2, 0}, {2, 1}), (FPVector2{2, corner.y}));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
