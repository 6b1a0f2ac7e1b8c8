#pragma once
// What carries units and ball across the field. Whoever wants something moved says where to or in which direction;
// MovementSystem takes the step, once per tick.

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct Movement {
  FPVector2 velocity;  // field units per second
  FPVector2 desiredVelocity;
  FPVector2 translation;  // of the last tick
  bool blocked;
  bool useTimeOverride;  // on the way to arrive at a given time: no acceleration
  FP distanceToTravel;   // 0 keeps the owner where he is
  FP originalSpeed;
  FP acceleration;  // only its sign matters
  AssetRef<GameAction> onTargetPositionReach;
  using Fields = FieldList<&Movement::velocity, &Movement::desiredVelocity, &Movement::translation, &Movement::blocked,
                           &Movement::useTimeOverride, &Movement::distanceToTravel, &Movement::originalSpeed,
                           &Movement::acceleration, &Movement::onTargetPositionReach>;

  void Init(FP speed, FP acceleration);

  bool IsMoving() const { return velocity != FPVector2{}; }
  bool UseAcceleration() const { return acceleration > 0 && !useTimeOverride; }
  FP Speed() const { return Length(velocity); }
  FPVector2 Direction() const { return Normalize(velocity); }
  bool IsDesiredMoving() const { return desiredVelocity != FPVector2{}; }
  FPVector2 DesiredDirection() const { return Normalize(desiredVelocity); }
  FP TimeToReachPosition(FPVector2 position, const Transform3D& transform, FP slowFactor) const;  // FPMax for never

  void Stop(bool instant);
  void Move(FPVector2 direction, FP speedFactor, FP speed);
  void MoveDirection(FPVector2 direction, FP speedFactor, FP speed);  // also ends a way with a given time

  // The action is carried out on arrival.
  void GoToPosition(FPVector2 target, FP speed, const Transform3D& transform, AssetRef<GameAction> onReach = {});
  void GoToPosition(FPVector2 target, const Transform3D& transform, AssetRef<GameAction> onReach = {});
  void GoToPositionInTime(FPVector2 target, FP time, const Transform3D& transform, AssetRef<GameAction> onReach = {});

  void Update(Frame& f, Entity& owner, FP deltaTime, Transform3D& transform);
};

}  // namespace Kalvon::ZarnVorda
