// Lines that meet the field's borders, and units picked by where their opponents stand.

#include "positions_scene.h"
#include "sim/positions/deception.h"
#include "sim/positions/field_borders.h"
#include "sim/positions/unit_choice.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(FieldBorders, AreMetOnTheSideOfTheSecondPoint) {
  MatchScene scene;
  const FPVector2 min = scene.f.Globals().playField->GetMin(scene.f),
                  max = scene.f.Globals().playField->GetMax(scene.f);
  auto sideLine = [&](FPVector2 from, FPVector2 to) {
    return GetHorizontalIntersectionWithPlayfield(scene.f, from, to);
  };
  auto endLine = [&](FPVector2 from, FPVector2 to) { return GetVerticalIntersectionWithPlayfield(scene.f, from, to); };

  // The line rises 1 for every 2 across, so it meets the side at max.x at a height of max.x / 2.
  // The second point sets the side: from {2, 0} to {0, 0} it is min.x.
  EXPECT_EQ(sideLine({0, 0}, {2, 1}), (FPVector2{max.x, max.x / 2}));
  EXPECT_EQ(sideLine({2, 0}, {0, 0}), (FPVector2{min.x, 0}));
  // A line that never reaches the border gives back its second point.
  EXPECT_EQ(sideLine({1, 0}, {1, 5}), (FPVector2{1, 5}));  // parallel: never
  EXPECT_EQ(endLine({0, 0}, {1, 2}), (FPVector2{max.y / 2, max.y}));
  EXPECT_EQ(endLine({1, 5}, {1, -1}), (FPVector2{1, min.y}));
  EXPECT_EQ(endLine({0, 1}, {5, 1}), (FPVector2{5, 1}));
}

TEST(UnitChoice, TheMostOpenUnitHasItsOpponentFarthestAway) {
  MatchScene scene;
  ListOfUnits receivers;
  for (const auto& [x, distance] : {std::pair{-5, 2}, {0, 3}, {5, 3}}) {
    receivers.Add(scene.AddUnit(0, "WideReceiverDeepReceiver", {x, 0}).Ref());
    scene.AddUnit(1, "CornerbackVersatile", {x, distance}).fallenType = FallenType::Tackler;
  }
  // The distances are 2, 3 and 3: of the two equal ones the first in the list wins. The defenders
  // count although fallenType marks them as tacklers.
  EXPECT_EQ(GetMostOpenUnit(scene.f, receivers)->Ref(), receivers[1]);
  EXPECT_EQ(GetMostOpenUnit(scene.f, {}), nullptr);
  // Three units added alike tie, and all of them are returned.
  EXPECT_EQ(GetHeighestLevelUnits(scene.f, receivers).Count(), 3);
  EXPECT_EQ(GetUnitsCenter(scene.f, receivers), FPVector2{});
  EXPECT_EQ(GetUnitsCenter(scene.f, {}), FPVector2{});
}

TEST(Deception, ReachesAsFarAsTheGameDataSay) {
  MatchScene scene;
  const FP reach = scene.f.YardsToFieldUnits(scene.f.Globals().constants->routeDeceptionYardsDistance);
  ZarnUnit& unit = scene.AddUnit(0, "WideReceiverDeepReceiver", {0, 0});
  ZarnUnit& opponent = scene.AddUnit(1, "CornerbackVersatile", {0, reach});
  EXPECT_TRUE(IsCloseToDeceiveInterceptor(scene.f, unit, opponent));
  // The reach itself still counts, and 0.01 beyond it does not, here with the two units passed in
  // the other order.
  opponent.transform.position.z += FP_0_01;
  EXPECT_FALSE(IsCloseToDeceiveInterceptor(scene.f, opponent, unit));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
