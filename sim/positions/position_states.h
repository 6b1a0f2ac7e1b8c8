#pragma once
// What each unit's position remembers between ticks. Every unit has one state of its position's family or archetype;
// quarterbacks, backs, receivers and safeties have a second one of their archetype beside it.
// The order of a Fields list is the order in snapshots and replays: append only with a new layout.

#include "platform/simulation/entity.h"
#include "sim/positions/route.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

inline constexpr int PositionStateCapacity = 40;  // as many as there are units
template <class Self, std::int32_t Number>
using PositionStateOf = EntityOf<Self, Number, PositionStateCapacity>;

// Cornerbacks

struct CBBallHawkState : PositionStateOf<CBBallHawkState, 54> {
  EntityRefOf<ZarnUnit> targetUnit;  // given by the coach
  FP zoneWaitTime;
  bool tacklerLock;

  using Fields = FieldList<&CBBallHawkState::zoneWaitTime, &CBBallHawkState::tacklerLock, &CBBallHawkState::targetUnit>;
};

struct CBManToManExpertState : PositionStateOf<CBManToManExpertState, 55> {
  EntityRefOf<ZarnUnit> targetUnit;  // given by the coach

  using Fields = FieldList<&CBManToManExpertState::targetUnit>;
};

struct CBVersatileState : PositionStateOf<CBVersatileState, 56> {};

// Defensive line and linebackers

struct DLPassRusherState : PositionStateOf<DLPassRusherState, 57> {};
struct DLRunStopperState : PositionStateOf<DLRunStopperState, 58> {};
struct DLFreeUnitState : PositionStateOf<DLFreeUnitState, 59> {};
struct LBPassRusherState : PositionStateOf<LBPassRusherState, 60> {};

struct LBRunStopperState : PositionStateOf<LBRunStopperState, 61> {
  EntityRefOf<ZarnUnit> target;  // the running back to shadow, given by the coach

  using Fields = FieldList<&LBRunStopperState::target>;
};

struct LBZoneDefenderState : PositionStateOf<LBZoneDefenderState, 62> {};

// Safeties

struct SFState : PositionStateOf<SFState, 63> {
  EntityRef archetypeState;
  bool frontPlacement;

  using Fields = FieldList<&SFState::frontPlacement, &SFState::archetypeState>;
};

struct SFreeSafetyState : PositionStateOf<SFreeSafetyState, 64> {
  FPVector2 startPosition;

  using Fields = FieldList<&SFreeSafetyState::startPosition>;
};

struct SPreventState : PositionStateOf<SPreventState, 65> {
  FPVector2 startPosition;

  using Fields = FieldList<&SPreventState::startPosition>;
};

struct SPassRusherState : PositionStateOf<SPassRusherState, 66> {};
struct SStrongSafetyState : PositionStateOf<SStrongSafetyState, 67> {};
struct SFreeUnitState : PositionStateOf<SFreeUnitState, 68> {};

// Offensive line

struct OLPassProtectorState : PositionStateOf<OLPassProtectorState, 69> {};

struct OLRunBlockerState : PositionStateOf<OLRunBlockerState, 70> {
  FP timeWithoutTarget;
  EntityRefOf<ZarnUnit> receiverTarget;  // shielded receiver; survives into the next play

  using Fields = FieldList<&OLRunBlockerState::timeWithoutTarget, &OLRunBlockerState::receiverTarget>;
};

struct OLFreeUnitState : PositionStateOf<OLFreeUnitState, 71> {};

// Quarterbacks

struct QBState : PositionStateOf<QBState, 72> {
  QuarterbackPassingPlayState playState;
  FP startTime;  // when the snap was caught
  FPVector2 startPosition;
  FP passRadiusDistance, changeToBlockerTime;
  SafeLevel safeLevel;
  FP pocketIntegrityScore;  // 100: nobody near
  FP timeRemainingBeforePocketIntegrityCheck;
  FP passPressureScore;
  EntityRefOf<ZarnUnit> closestBlitzer;
  bool outsidePocket;
  FPVector2 pickedSideDirection;  // of the roll-out, across the field
  EntityRefOf<ZarnUnit> passTargetUnit;
  TransferType transferType;
  FP passStartTime;
  FPVector2 throwBallPosition;
  bool throwBallAway;
  FP timeWithoutReceivers, inPocketTimeElapsed, rollOutTimeElapsed;
  bool reachedFieldEdge;
  EntityRefOf<ZarnUnit> handOffTarget;
  EntityRef archetypeState;

  using Fields =
      FieldList<&QBState::playState, &QBState::startTime, &QBState::startPosition, &QBState::passRadiusDistance,
                &QBState::changeToBlockerTime, &QBState::safeLevel, &QBState::pocketIntegrityScore,
                &QBState::timeRemainingBeforePocketIntegrityCheck, &QBState::passPressureScore, &QBState::outsidePocket,
                &QBState::pickedSideDirection, &QBState::transferType, &QBState::passStartTime,
                &QBState::throwBallPosition, &QBState::throwBallAway, &QBState::timeWithoutReceivers,
                &QBState::inPocketTimeElapsed, &QBState::rollOutTimeElapsed, &QBState::reachedFieldEdge,
                &QBState::closestBlitzer, &QBState::passTargetUnit, &QBState::handOffTarget, &QBState::archetypeState>;
};

struct QBEscapeArtistState : PositionStateOf<QBEscapeArtistState, 73> {};
struct QBPocketPasserState : PositionStateOf<QBPocketPasserState, 74> {};
struct QBRunnerState : PositionStateOf<QBRunnerState, 75> {};
struct QBFreeUnitState : PositionStateOf<QBFreeUnitState, 76> {};

// Running backs

// The spot beside the wide receivers from which a back starts its route.
struct RBWaypointsRootState {
  bool reachedWaypointsRoot;
  FPVector2 waypointsRoot;

  using Fields = FieldList<&RBWaypointsRootState::reachedWaypointsRoot, &RBWaypointsRootState::waypointsRoot>;
};

struct RBAllPurposeState : PositionStateOf<RBAllPurposeState, 77> {
  RBWaypointsRootState waypointsRootState;
  bool actAsWideReceiver, actAsBlocker;
  FP changeBehaviourTime;  // left before the back runs a route

  using Fields = FieldList<&RBAllPurposeState::actAsWideReceiver, &RBAllPurposeState::actAsBlocker,
                           &RBAllPurposeState::changeBehaviourTime, &RBAllPurposeState::waypointsRootState>;
};

struct RBPowerRunnerState : PositionStateOf<RBPowerRunnerState, 78> {};

struct RBState : PositionStateOf<RBState, 79> {
  WaypointState waypointState;
  EntityRef archetypeState;
  bool frontPlacement;
  FPVector2 initialDirection;  // from the ball carrier to the back

  using Fields = FieldList<&RBState::frontPlacement, &RBState::initialDirection, &RBState::waypointState,
                           &RBState::archetypeState>;
};

struct RBSatelliteBackState : PositionStateOf<RBSatelliteBackState, 80> {
  RBWaypointsRootState waypointsRootState;

  using Fields = FieldList<&RBSatelliteBackState::waypointsRootState>;
};

// Wide receivers

struct WRState : PositionStateOf<WRState, 81> {
  WaypointState waypointState;
  EntityRef archetypeState;

  using Fields = FieldList<&WRState::waypointState, &WRState::archetypeState>;
};

struct WRAllPurposeState : PositionStateOf<WRAllPurposeState, 82> {};
struct WRDeepReceiverState : PositionStateOf<WRDeepReceiverState, 83> {};
struct WRPossessionReceiverState : PositionStateOf<WRPossessionReceiverState, 84> {};

}  // namespace Kalvon::ZarnVorda
