/*
 * Checks that a unit's position and the state entity that belongs to it change together.
 * ChangePosition replaces both, DestroyPosition clears both, and a request that names the current
 * position, none at all or a type that is no position leaves the position as it was. The last test
 * compares the positions that CreatePositions builds with the archetypes in the game data, so a
 * missing or doubled one shows up.
 */
#include "sim/positions/position_controller.h"

#include <set>

#include "positions_scene.h"
#include "sim/positions/cornerbacks/cornerbacks.h"
#include "sim/positions/defender.h"
#include "sim/positions/position_registry.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(PositionController, AUnitHasOneStateAtATime) {
  MatchScene scene;
  ZarnUnit& unit = scene.AddUnit(1, "CornerbackBallHawk", {0, 3});
  PositionController& controller = unit.positionController;
  const EntityRef first = controller.positionState;
  ASSERT_NE(scene.f.Get<CBBallHawkState>(first), nullptr);

  controller.ChangePosition(scene.f, unit, controller.position.Get());
  controller.ChangePosition(scene.f, unit, nullptr);
  EXPECT_EQ(controller.positionState, first);

  controller.ChangePosition(scene.f, unit, CornerbackVersatile::Class);
  // The old state is destroyed with the change, so a reference kept from before finds nothing.
  EXPECT_EQ(scene.f.Get(first), nullptr);
  EXPECT_NE(scene.f.Get<CBVersatileState>(controller.positionState), nullptr);
  EXPECT_NE(controller.GetCurrentPosition<CornerbackVersatile>(), nullptr);
  // The lookup wants the very class: asking for Cornerback finds nothing while a
  // CornerbackVersatile is in place.
  EXPECT_EQ(controller.GetCurrentPosition<Cornerback>(), nullptr);

  const EntityRef second = controller.positionState;
  scene.f.Destroy(second);
  controller.DestroyPosition(scene.f, unit);  // the state is gone already
  EXPECT_EQ(controller.GetPositionType(), nullptr);
  EXPECT_TRUE(controller.positionState.IsNone());
}

TEST(PositionController, ATypeThatIsNoPositionChangesNothing) {
  MatchScene scene;
  ZarnUnit& unit = scene.AddUnit(1, "CornerbackBallHawk", {0, 3});
  for (const AssetClass* type : {&Cornerback::Class, &IdleBehaviour::Class}) {
    unit.positionController.ChangePosition(scene.f, unit, *type);
    EXPECT_EQ(unit.positionController.GetPositionType(), &CornerbackBallHawk::Class);
  }
}

// A card names its unit's position; without one the unit would stand still for the whole match.
TEST(Positions, EveryArchetypeOfTheGameDataHasOne) {
  std::set<std::string, std::less<>> names;
  // insert reports false for a guid already in the set, so two positions under one name fail here.
  for (const auto& position : CreatePositions()) EXPECT_TRUE(names.insert(position->guid).second) << position->guid;
  const base::Value data = MatchAssets::GameData().Clone();
  for (const base::Value& row : data["archetypesCommonData"].Items()) {
    EXPECT_TRUE(names.contains(*row["archetype"].As<std::string_view>())) << *row["archetype"].As<std::string_view>();
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
