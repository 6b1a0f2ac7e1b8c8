#pragma once
// Units that stand too close push each other apart a little every tick.

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class EntityPhysicsConfig : public AssetOf<EntityPhysicsConfig> {
 public:
  FP pushForce;  // distance per second
};

struct EntityPhysics {
  AssetRef<EntityPhysicsConfig> config;
  bool collisionsEnabled;
  bool initialized;         // on the field; only then the unit is moved
  FP avgSpeed;              // of the unit and of those who touched him in this tick
  FPVector2 pushDirection;  // normalised
  FP radius;
  bool canBePushed;
  std::int32_t layer;  // PhysicsLayer bits
  using Fields = FieldList<&EntityPhysics::config, &EntityPhysics::collisionsEnabled, &EntityPhysics::initialized,
                           &EntityPhysics::avgSpeed, &EntityPhysics::pushDirection, &EntityPhysics::radius,
                           &EntityPhysics::canBePushed, &EntityPhysics::layer>;

  void Init(FP radius);
  void AddLayer(PhysicsLayer added) { layer |= static_cast<std::int32_t>(added); }
  void RemoveLayer(PhysicsLayer removed) { layer &= ~static_cast<std::int32_t>(removed); }

  void AddToPushDirection(FPVector2 direction);

  void AddCollisionSpeed(const EntityPhysics& other, FP speed);  // only of a unit that is on the field
  FP CollisionSpeedFactor(FP speed) const;                       // average over this speed; 1 when either is 0
};

}  // namespace Kalvon::ZarnVorda
