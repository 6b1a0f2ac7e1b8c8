/*
 * Turns movement orders into steps of the transform. An order sets the desired velocity and the
 * distance left; Update then eases the velocity towards the wish, moves the owner and, once the
 * distance is used up, stops him and runs the arrival action. MovementSystem does this for each
 * entity that has both a Movement and a transform, unless the match is paused or systems may not
 * update.
 */
#include "sim/behaviours/movement.h"

#include "sim/behaviours/movement_system.h"
#include "sim/rules/game_action.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// Shares of the way to the desired velocity that a tick takes, whatever its length.
constexpr FP ACCEL_LERP = 0.34_fp;
constexpr FP STOP_LERP = 0.35_fp;

constexpr FP STOP_MAX_SPEED = 1;            // a desired speed up to this counts as stopping
constexpr FP SPEED_ACCEL_GIMMIE = 0.25_fp;  // so near to the desired velocity it is reached
constexpr FP SHORTEST_TIME = 0.01_fp;

}  // namespace

void Movement::Init(FP speed, FP newAcceleration) {
  originalSpeed = speed;
  acceleration = newAcceleration;
  velocity = desiredVelocity = {};
}

FP Movement::TimeToReachPosition(FPVector2 position, const Transform3D& transform, FP slowFactor) const {
  const FP speed = (IsMoving() ? Speed() : originalSpeed) * slowFactor;
  return speed > 0 ? Distance(Ground(transform.position), position) / speed : FPMax;
}

// With acceleration and no instant stop, only the wish is cleared, and Update lets the velocity
// fade out.
void Movement::Stop(bool instant) {
  desiredVelocity = {};
  useTimeOverride = false;
  if (instant || !UseAcceleration()) velocity = {};
}

// Sets a distance too large to be used up in practice, so a plain direction has no arrival.
void Movement::Move(FPVector2 direction, FP speedFactor, FP speed) {
  distanceToTravel = FPUsableMax;
  desiredVelocity = direction * speed * speedFactor;
  if (!UseAcceleration()) velocity = desiredVelocity;
}

// The override goes first, because Move asks UseAcceleration whether to take on the velocity at
// once.
void Movement::MoveDirection(FPVector2 direction, FP speedFactor, FP speed) {
  useTimeOverride = false;
  Move(direction, speedFactor, speed);
}

void Movement::GoToPosition(FPVector2 target, FP speed, const Transform3D& transform, AssetRef<GameAction> onReach) {
  onTargetPositionReach = onReach;
  FPVector2 delta = target - Ground(transform.position);
  Move(Normalize(delta), 1, speed);
  // Has to follow Move, which overwrites the distance.
  distanceToTravel = Length(delta);
}

void Movement::GoToPosition(FPVector2 target, const Transform3D& transform, AssetRef<GameAction> onReach) {
  GoToPosition(target, originalSpeed, transform, onReach);
}

void Movement::GoToPositionInTime(FPVector2 target, FP time, const Transform3D& transform,
                                  AssetRef<GameAction> onReach) {
  // Set before the speed, so that the velocity applies at once: 6 units in 0.5 seconds need 12 per
  // second from the first tick. A time of 0 or less counts as SHORTEST_TIME.
  useTimeOverride = true;
  FP distance = Distance(target, Ground(transform.position));
  GoToPosition(target, distance / (time > 0 ? time : SHORTEST_TIME), transform, onReach);
}

void Movement::Update(Frame& f, Entity& owner, FP deltaTime, Transform3D& transform) {
  if (UseAcceleration() && Distance(velocity, desiredVelocity) > SPEED_ACCEL_GIMMIE) {
    // A wish at right angles or backwards also counts as stopping, and so does a start from rest,
    // where the dot product is 0. A wish of 10 from rest therefore gives 3.5 in the first tick and
    // about 5.7 in the second.
    bool stops = Length(desiredVelocity) <= STOP_MAX_SPEED || Dot(velocity, desiredVelocity) <= 0;
    velocity = Lerp(velocity, desiredVelocity, stops ? STOP_LERP : ACCEL_LERP);
  } else {
    velocity = desiredVelocity;
  }

  translation = velocity * deltaTime;
  FP distance = Length(translation);
  bool arrives = distance >= distanceToTravel;
  // Cuts the last step to what is left, so the target is not overshot.
  if (arrives) translation = ClampLength(translation, distanceToTravel);
  transform.position += {translation.x, 0, translation.y};
  if (!arrives) {
    distanceToTravel -= distance;
    return;
  }

  distanceToTravel = 0;
  // Comes before the action, so that a new order given by the action is not wiped out again.
  Stop(false);
  if (onTargetPositionReach) onTargetPositionReach->Execute(f, owner.Ref());
}

void MovementSystem::Update(Frame& f) {
  if (!f.CanUpdateSystems() || f.IsMatchPaused()) return;
  f.Each<Movement, Transform3D>([&](Entity& entity, Movement& movement, Transform3D& transform) {
    movement.Update(f, entity, f.DeltaTime(), transform);
    if (auto* looker = f.Find<TargetLooker>(&entity)) looker->Update(f, movement, transform);
  });
}

}  // namespace Kalvon::ZarnVorda
