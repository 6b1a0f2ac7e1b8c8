// Units that stand too close push each other apart.

#include <gtest/gtest.h>

#include "sim/units/entity_physics_system.h"
#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(EntityPhysics, TwoUnitsGiveWayToEachOther) {
  // Run once with a blocker that gives way and once with one that cannot be pushed.
  for (const bool firm : {false, true}) {
    MatchScene scene;
    ZarnUnit& blocker = scene.AddUnit(0, "OffensiveLineRunBlocker", {0, 0});
    ZarnUnit& catcher = scene.AddUnit(1, "CornerbackVersatile", {FP_0_25, 0});
    for (ZarnUnit* unit : {&blocker, &catcher}) unit->entityPhysics.collisionsEnabled = true;
    // The blocker is on two layers and the catcher on none, so the first update must move nobody
    // although they overlap.
    blocker.entityPhysics.AddLayer(PhysicsLayer::Blockers);
    blocker.entityPhysics.AddLayer(PhysicsLayer::Catchers);
    blocker.entityPhysics.canBePushed = !firm;
    blocker.movement.velocity = {0, 2};
    catcher.movement.velocity = {0, 4};

    EntityPhysicsSystem().Update(scene.f);
    EXPECT_EQ(catcher.GetXZPosition(), (FPVector2{FP_0_25, 0}));  // no layer yet

    catcher.entityPhysics.AddLayer(PhysicsLayer::Catchers);
    EntityPhysicsSystem().Update(scene.f);
    const FP way = catcher.GetXZPosition().x - FP_0_25;
    EXPECT_GT(way, 0);
    // If both can be pushed they move equally far in opposite directions; a firm blocker stays at
    // 0.
    EXPECT_EQ(blocker.GetXZPosition().x, firm ? FP(0) : -way);
    EXPECT_EQ(blocker.entityPhysics.avgSpeed, 3);  // he has found the other one, not the other way round
    EXPECT_EQ(catcher.entityPhysics.avgSpeed, 2);
    // An average speed of 2 against a wanted speed of 4 gives a factor of one half.
    EXPECT_EQ(catcher.entityPhysics.CollisionSpeedFactor(4), FP_0_50);

    blocker.entityPhysics.RemoveLayer(PhysicsLayer::Catchers);
    EntityPhysicsSystem().Update(scene.f);
    // Without a common layer the two no longer meet, so the catcher keeps the distance he had.
    EXPECT_EQ(catcher.GetXZPosition().x - FP_0_25, way);
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
