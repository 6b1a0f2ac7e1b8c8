/*
 * Describes what happens to units and ball as small typed events that carry data from the
 * simulation to the presentation. Each hands EventOf its own type, its number and whether it is
 * synced, and Fields names the payload members in declaration order, so a new member needs an
 * entry there too. Units travel as references, which the receiver has to resolve, while positions
 * are values fixed when the event is raised. The numbers have gaps, and 40 to 45 belong to the
 * sound events.
 */
#pragma once
// Events that let the presentation show what units and ball do.

#include "platform/simulation/assets.h"
#include "platform/simulation/events.h"
#include "platform/simulation/vectors.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Names no unit, so the effect is placed by position and direction alone.
struct EventSpawnBlockEffect : EventOf<EventSpawnBlockEffect, 10, false> {
  FPVector2 position, direction;
  using Fields = FieldList<&EventSpawnBlockEffect::position, &EventSpawnBlockEffect::direction>;
};

struct EventSpawnCelebrationEffect : EventOf<EventSpawnCelebrationEffect, 11, false> {
  FPVector2 position;
  using Fields = FieldList<&EventSpawnCelebrationEffect::position>;
};

// Nothing raises it; its number and payload stay.
struct EventSpawnDustEffect : EventOf<EventSpawnDustEffect, 12, false> {
  FPVector2 position;
  using Fields = FieldList<&EventSpawnDustEffect::position>;
};

// Synced, unlike the spawned effects above. It carries its own duration, and no event here takes
// the circle away again.
struct EventShowKickTargetCircle : EventOf<EventShowKickTargetCircle, 14, true> {
  FPVector2 position;
  FP duration;
  using Fields = FieldList<&EventShowKickTargetCircle::position, &EventShowKickTargetCircle::duration>;
};

// One event serves both switching on and switching off; active tells which.
struct EventToggleDashEffect : EventOf<EventToggleDashEffect, 17, true> {
  bool active;
  EntityRefOf<ZarnUnit> unit;
  FP tackleResistance;
  using Fields =
      FieldList<&EventToggleDashEffect::active, &EventToggleDashEffect::unit, &EventToggleDashEffect::tackleResistance>;
};

// The link runs from unit to target. EventRemoveMarkingLink ends it.
struct EventShowMarkingLink : EventOf<EventShowMarkingLink, 19, true> {
  EntityRefOf<ZarnUnit> unit, target;
  using Fields = FieldList<&EventShowMarkingLink::unit, &EventShowMarkingLink::target>;
};

// Carries no target, so the receiver has to find the link by the unit it was shown for.
struct EventRemoveMarkingLink : EventOf<EventRemoveMarkingLink, 20, true> {
  EntityRefOf<ZarnUnit> unit;
  using Fields = FieldList<&EventRemoveMarkingLink::unit>;
};

// Works as a switch like EventToggleDashEffect; radius is sent in both cases.
struct EventTogglePassCone : EventOf<EventTogglePassCone, 21, true> {
  bool active;
  EntityRefOf<ZarnUnit> unit;
  FP radius;
  using Fields = FieldList<&EventTogglePassCone::active, &EventTogglePassCone::unit, &EventTogglePassCone::radius>;
};

struct EventFadeOutZranUnit : EventOf<EventFadeOutZranUnit, 23, false> {
  EntityRefOf<ZarnUnit> unit;
  FP time;
  using Fields = FieldList<&EventFadeOutZranUnit::unit, &EventFadeOutZranUnit::time>;
};

// Nothing raises it; its number and payload stay.
struct EventActiveFallUnit : EventOf<EventActiveFallUnit, 34, true> {
  EntityRefOf<ZarnUnit> unit;
  bool fall;
  using Fields = FieldList<&EventActiveFallUnit::unit, &EventActiveFallUnit::fall>;
};

// Gives only the new position, not the old one or a time, so there is nothing here to interpolate
// from.
struct EventRelocateUnit : EventOf<EventRelocateUnit, 35, false> {
  EntityRefOf<ZarnUnit> unit;
  FPVector2 position;
  using Fields = FieldList<&EventRelocateUnit::unit, &EventRelocateUnit::position>;
};

struct EventUnitDeployed : EventOf<EventUnitDeployed, 36, false> {
  EntityRefOf<ZarnUnit> unit;
  using Fields = FieldList<&EventUnitDeployed::unit>;
};

// Unsynced. The place is a three-dimensional point, where the other events here use FPVector2, and
// no unit reference comes with it.
struct EventShowDiceRoll : EventOf<EventShowDiceRoll, 46, false> {
  FPVector3 unitPos;
  std::uint8_t teamIdx;
  FP roll;  // 0 to 100
  using Fields = FieldList<&EventShowDiceRoll::unitPos, &EventShowDiceRoll::teamIdx, &EventShowDiceRoll::roll>;
};

// One payload for every UnitAnimationTrigger, so variant, direction and success travel with each
// trigger.
struct EventUnitAnimation : EventOf<EventUnitAnimation, 47, true> {
  EntityRefOf<ZarnUnit> unit;
  UnitAnimationTrigger trigger;
  FP variantTrigger;
  std::uint8_t variantIndex;
  FP animDirection;
  bool animSuccess;
  using Fields = FieldList<&EventUnitAnimation::unit, &EventUnitAnimation::trigger, &EventUnitAnimation::variantTrigger,
                           &EventUnitAnimation::variantIndex, &EventUnitAnimation::animDirection,
                           &EventUnitAnimation::animSuccess>;
};

// Tells the receiving unit of the transfer and its timing. The path of the ball is in
// EventTransferBallToUnit.
struct EventUnitWillCatchBall : EventOf<EventUnitWillCatchBall, 48, true> {
  EntityRefOf<ZarnUnit> unit;
  TransferType transfer;
  FP transitionTime;
  using Fields = FieldList<&EventUnitWillCatchBall::unit, &EventUnitWillCatchBall::transfer,
                           &EventUnitWillCatchBall::transitionTime>;
};

// Holds both the end points and the units at either end: the points stay as they were when the
// event was raised, while the referenced units can move on.
struct EventTransferBallToUnit : EventOf<EventTransferBallToUnit, 49, true> {
  FPVector2 startPoint, endPoint;
  FP time;
  TransferType transferType;
  EntityRefOf<ZarnUnit> startUnit, endUnit;
  using Fields = FieldList<&EventTransferBallToUnit::startPoint, &EventTransferBallToUnit::endPoint,
                           &EventTransferBallToUnit::time, &EventTransferBallToUnit::transferType,
                           &EventTransferBallToUnit::startUnit, &EventTransferBallToUnit::endUnit>;
};

// Names neither kicker nor receiver; the flight is given by two points and a time. The field goal
// flag is separate from the kick type.
struct EventKickBall : EventOf<EventKickBall, 50, true> {
  FPVector2 startPoint, endPoint;
  FP time;
  bool isFieldGoal;
  KickType kickType;
  using Fields = FieldList<&EventKickBall::startPoint, &EventKickBall::endPoint, &EventKickBall::time,
                           &EventKickBall::isFieldGoal, &EventKickBall::kickType>;
};

// Shaped like a transfer without an end unit, since the ball goes to a point and not to somebody.
struct EventFumble : EventOf<EventFumble, 51, true> {
  FPVector2 startPoint, endPoint;
  FP time;
  EntityRefOf<ZarnUnit> startUnit;
  using Fields =
      FieldList<&EventFumble::startPoint, &EventFumble::endPoint, &EventFumble::time, &EventFumble::startUnit>;
};

// Has no payload: despite its name it doesn't say which unit gets the ball.
struct EventGiveBallToUnit : EventOf<EventGiveBallToUnit, 52, true> {};

// Both sides are references, so the receiver looks up their positions itself and gets only the
// angle ready-made.
struct EventTackle : EventOf<EventTackle, 55, true> {
  EntityRefOf<ZarnUnit> unit, target;
  FP angle;
  using Fields = FieldList<&EventTackle::unit, &EventTackle::target, &EventTackle::angle>;
};

struct EventShowWaypoint : EventOf<EventShowWaypoint, 58, false> {
  EntityRefOf<ZarnUnit> unit;
  FPVector2 waypoint;
  using Fields = FieldList<&EventShowWaypoint::unit, &EventShowWaypoint::waypoint>;
};

}  // namespace Kalvon::ZarnVorda
