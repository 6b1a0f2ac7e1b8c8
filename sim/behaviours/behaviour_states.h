#pragma once
// What each behaviour remembers between ticks: one state per unit that runs it, destroyed when it stops.
// The order of a Fields list is the order in snapshots and replays; a new state is all zero.

#include <cstdint>

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/behaviours/unit_path.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// ---- Standing, walking, covering

struct IdleState : EntityOf<IdleState, 40, 40> {
  FP time;
  using Fields = FieldList<&IdleState::time>;
};

struct MoveToPositionState : EntityOf<MoveToPositionState, 12, 40> {
  EntityRefOf<ZarnUnit> lookTarget;  // none: look where the way leads
  FPVector2 targetPosition;
  bool updateDirection;  // the state was changed in place: look again
  bool invertLookDirection;
  UnitAnimationTrigger moveAnimation;  // None means Idle
  using S = MoveToPositionState;
  using Fields =
      FieldList<&S::targetPosition, &S::updateDirection, &S::invertLookDirection, &S::moveAnimation, &S::lookTarget>;
};

// No behaviour uses these two; their pools belong to the layout of the frame.
struct MoveToUnitState : EntityOf<MoveToUnitState, 10, 40> {
  EntityRefOf<ZarnUnit> target;
  using Fields = FieldList<&MoveToUnitState::target>;
};

struct FollowUnitState : EntityOf<FollowUnitState, 11, 40> {
  EntityRefOf<ZarnUnit> target;
  using Fields = FieldList<&FollowUnitState::target>;
};

struct CoverState {
  Looseness looseness;           // how far the man may get away
  EntityRefOf<ZarnUnit> target;  // the man
  FPVector2 targetPoint;         // where to stand
  using Fields = FieldList<&CoverState::looseness, &CoverState::targetPoint, &CoverState::target>;
};

struct CoverManState : EntityOf<CoverManState, 13, 40> {
  FP targetPositionOffset;
  CoverState coverState;
  using Fields = FieldList<&CoverManState::targetPositionOffset, &CoverManState::coverState>;
};

struct CoverZoneState : EntityOf<CoverZoneState, 14, 40> {
  AssetRef<FieldArea> zoneToCover;
  FPVector2 zoneSizeOverride;
  bool overrideZoneSize;  // takes the place of the area's own size
  CoverState coverState;
  using Fields = FieldList<&CoverZoneState::zoneSizeOverride, &CoverZoneState::overrideZoneSize,
                           &CoverZoneState::zoneToCover, &CoverZoneState::coverState>;
};

struct PreventState : EntityOf<PreventState, 15, 40> {
  FPVector2 targetPosition;
  using Fields = FieldList<&PreventState::targetPosition>;
};

// ---- Quarterback

struct QuarterbackInPocketState : EntityOf<QuarterbackInPocketState, 17, 2> {
  FPVector2 startPosition;
  FP timeLook;  // seconds to the next choice of where to look
  bool behindScrimmage;
  using Fields = FieldList<&QuarterbackInPocketState::startPosition, &QuarterbackInPocketState::timeLook,
                           &QuarterbackInPocketState::behindScrimmage>;
};

struct QuarterbackRollOutState : EntityOf<QuarterbackRollOutState, 18, 2> {
  FPVector2 startPosition;
  FPVector2 pickedSideDirection;
  bool reachedEdgeOfField;
  using Fields = FieldList<&QuarterbackRollOutState::startPosition, &QuarterbackRollOutState::pickedSideDirection,
                           &QuarterbackRollOutState::reachedEdgeOfField>;
};

struct QuarterbackTransferBallState : EntityOf<QuarterbackTransferBallState, 19, 2> {
  EntityRefOf<ZarnUnit> target;  // himself when he runs with the ball
  FPVector2 position;            // where to throw without a target
  TransferType transferType;
  FP passTime;        // seconds until the ball leaves the hand
  FP time;            // seconds left of the animation
  bool transferMove;  // he keeps running
  bool wobblyThrow;
  using S = QuarterbackTransferBallState;
  using Fields =
      FieldList<&S::position, &S::transferType, &S::passTime, &S::time, &S::transferMove, &S::wobblyThrow, &S::target>;
};

// ---- Snap, kick, catch

struct SnapperState : EntityOf<SnapperState, 28, 2> {
  FP time;
  FP startTime;
  using Fields = FieldList<&SnapperState::time, &SnapperState::startTime>;
};

struct HolderState : EntityOf<HolderState, 36, 1> {
  FP delay;
  using Fields = FieldList<&HolderState::delay>;
};

struct KickerState : EntityOf<KickerState, 29, 2> {
  FP delay;          // seconds before the animation starts
  FP time;           // seconds left
  FP timeKick;       // seconds until the foot meets the ball
  FP timeReception;  // seconds until a punter takes the snap; negative: not used
  KickType kick;
  FPVector2 position;   // at the start
  FPVector2 direction;  // at the start
  std::uint8_t animIndex;
  using S = KickerState;
  using Fields = FieldList<&S::delay, &S::time, &S::timeKick, &S::timeReception, &S::kick, &S::position, &S::direction,
                           &S::animIndex>;
};

struct CatchSnapState : EntityOf<CatchSnapState, 37, 1> {
  FP delay;  // seconds before the animation starts
  UnitAnimationTrigger animTrigger;
  std::uint8_t animVariantIndex;
  using Fields = FieldList<&CatchSnapState::delay, &CatchSnapState::animTrigger, &CatchSnapState::animVariantIndex>;
};

struct CatchSnapEndState : EntityOf<CatchSnapEndState, 39, 1> {
  FP time;  // seconds left of the step back
  FP timeAnim;
  using Fields = FieldList<&CatchSnapEndState::time, &CatchSnapEndState::timeAnim>;
};

struct GoGetBallState : EntityOf<GoGetBallState, 22, 40> {
  UnitPath path;
  bool shortReception;
  bool canBeMarked;
  FP distanceToBallCarrier;
  FP catchSpeedFactor;
  FPVector2 ballTargetPoint;
  FP kickDelay;
  std::int32_t animationVariation;
  using S = GoGetBallState;
  using Fields = FieldList<&S::path, &S::shortReception, &S::canBeMarked, &S::distanceToBallCarrier,
                           &S::catchSpeedFactor, &S::ballTargetPoint, &S::kickDelay, &S::animationVariation>;
};

// Only one catch is under way at any time.
struct ReceiveBallState : EntityOf<ReceiveBallState, 38, 1> {
  EntityRefOf<ZarnUnit> transferUnit;  // who hands the ball over; none for a pass
  TransferType transferType;           // None: that of the ball
  FP transferTime;
  FPVector2 targetPosition;
  FP delay;     // seconds before the animation starts
  FP time;      // seconds left
  FP animTime;  // seconds until the catch
  bool receptionMove;
  bool receptionForward;
  ReceptionType reception;
  UnitAnimationTrigger animTrigger;
  FP animDirection;
  std::uint8_t animVariantIndex;
  using S = ReceiveBallState;
  using Fields = FieldList<&S::transferType, &S::transferTime, &S::targetPosition, &S::delay, &S::time, &S::animTime,
                           &S::receptionMove, &S::receptionForward, &S::reception, &S::animTrigger, &S::animDirection,
                           &S::animVariantIndex, &S::transferUnit>;
};

struct MissCatchState : EntityOf<MissCatchState, 32, 40> {
  FPVector2 targetPosition;
  FP time;      // seconds left
  FP timeMove;  // seconds that the dive travels
  ReceptionType reception;
  using Fields = FieldList<&MissCatchState::targetPosition, &MissCatchState::time, &MissCatchState::timeMove,
                           &MissCatchState::reception>;
};

struct KnockDownState : EntityOf<KnockDownState, 45, 40> {
  TransferType transferType;
  FP transferTime;  // seconds until the ball arrives
  ReceptionType type;
  FPVector2 lookDirection;
  FPVector2 targetPosition;
  FP delay;     // seconds before the animation starts
  FP time;      // seconds left
  FP animTime;  // seconds until the hand meets the ball
  std::uint8_t variantIndex;
  using S = KnockDownState;
  using Fields = FieldList<&S::transferType, &S::transferTime, &S::type, &S::lookDirection, &S::targetPosition,
                           &S::delay, &S::time, &S::animTime, &S::variantIndex>;
};

// ---- Ball runner and tacklers

struct BallRunnerState : EntityOf<BallRunnerState, 41, 2> {
  UnitPath path;
  FP currentSpeed;
  bool useTackleResistance;
  FPVector2 segmentInfluence;
  FPVector2 tacklerInfluence;
  std::uint8_t dashPhase;
  FP dashTime;
  FP dashLerp;
  FP startTime;
  TackleInteractionType tackleInteraction;  // High while a tackler struggles with him
  EntityRefOf<ZarnUnit> tackler;            // the struggling one
  bool struggled;                           // the end of the struggle is still to be announced
  FPVector2 targetPoint;
  FPVector2 startPos;
  std::int32_t direction;  // -1 or 1 across the field; 0 at the start
  bool pathfindingFirstTime;
  using S = BallRunnerState;
  using Fields =
      FieldList<&S::path, &S::currentSpeed, &S::useTackleResistance, &S::segmentInfluence, &S::tacklerInfluence,
                &S::dashPhase, &S::dashTime, &S::dashLerp, &S::startTime, &S::tackleInteraction, &S::struggled,
                &S::targetPoint, &S::startPos, &S::direction, &S::pathfindingFirstTime, &S::tackler>;
};

struct JukeState : EntityOf<JukeState, 34, 2> {
  FP time;  // seconds left
  JukeType juke;
  EntityRefOf<ZarnUnit> jukeTarget;  // the evaded tackler
  bool jukeForward;
  using Fields = FieldList<&JukeState::time, &JukeState::juke, &JukeState::jukeForward, &JukeState::jukeTarget>;
};

struct AnticipatedTouchdownState : EntityOf<AnticipatedTouchdownState, 23, 2> {
  FP startTime;
  FP jumpSpeed;
  FPVector2 jumpDirection;
  using Fields = FieldList<&AnticipatedTouchdownState::startTime, &AnticipatedTouchdownState::jumpSpeed,
                           &AnticipatedTouchdownState::jumpDirection>;
};

struct TackleUnitState : EntityOf<TackleUnitState, 20, 40> {
  UnitPath path;
  bool doDamage;
  EntityRefOf<ZarnUnit> target;
  bool deceptionChecked;  // the runner has had his try to juke this tackler
  bool agilityChecked;    // and his try to dodge him
  using S = TackleUnitState;
  using Fields = FieldList<&S::path, &S::doDamage, &S::deceptionChecked, &S::agilityChecked, &S::target>;
};

struct TackleFailedState : EntityOf<TackleFailedState, 31, 40> {
  EntityRefOf<ZarnUnit> target;  // the runner
  FP delay;                      // seconds before the dive
  FP time;                       // seconds left
  FP timeStand;                  // seconds until he stands up
  bool jukeTimeValid;            // the delay is the runner's juke time
  using S = TackleFailedState;
  using Fields = FieldList<&S::delay, &S::time, &S::timeStand, &S::jukeTimeValid, &S::target>;
};

struct RunStruggleState : EntityOf<RunStruggleState, 21, 40> {
  UnitPath path;
  EntityRefOf<ZarnUnit> target;  // the runner
  FP struggleVfxCooldown;
  using Fields = FieldList<&RunStruggleState::path, &RunStruggleState::struggleVfxCooldown, &RunStruggleState::target>;
};

struct TackledState : EntityOf<TackledState, 42, 40> {
  FP time;  // seconds until he may stand up
  using Fields = FieldList<&TackledState::time>;
};

// ---- Blocking

struct BlockUnitState : EntityOf<BlockUnitState, 16, 40> {
  EntityRefOf<ZarnUnit> target;  // whom to engage
  EntityRefOf<ZarnUnit> lastTarget;
  EntityRefOf<ZarnUnit> protectTarget;
  FPVector2 pocketPoint;
  EntityRefOf<ZarnUnit> pocketTarget;  // the threat that the pocket faces
  FPVector2 startingDirection;
  bool onBlock;
  bool keepPocket;
  FP effectCooldown;
  bool wait;  // stands still for one tick
  FP blockDistance;
  using S = BlockUnitState;
  using Fields =
      FieldList<&S::target, &S::lastTarget, &S::protectTarget, &S::pocketPoint, &S::pocketTarget, &S::startingDirection,
                &S::onBlock, &S::keepPocket, &S::effectCooldown, &S::wait, &S::blockDistance>;
};

struct BlockStrugglingState : EntityOf<BlockStrugglingState, 33, 40> {
  FP nextAttackTime;  // seconds to the next loss of stamina
  FP time;            // seconds left of the round
  FP vfxCooldown;
  FPVector2 intendedDirection;
  using Fields = FieldList<&BlockStrugglingState::nextAttackTime, &BlockStrugglingState::time,
                           &BlockStrugglingState::vfxCooldown, &BlockStrugglingState::intendedDirection>;
};

struct BlockBreakState : EntityOf<BlockBreakState, 43, 40> {
  FP time;  // seconds left
  FPVector2 initialDirection;
  FPVector2 targetPosition;
  EntityRefOf<ZarnUnit> target;
  UnitAnimationTrigger animation;
  bool isRight;
  using S = BlockBreakState;
  using Fields = FieldList<&S::time, &S::initialDirection, &S::targetPosition, &S::target, &S::animation, &S::isRight>;
};

struct PancakeBlockState : EntityOf<PancakeBlockState, 44, 40> {
  FP time;  // seconds left
  using Fields = FieldList<&PancakeBlockState::time>;
};

// ---- Interruptions, and the end of a play

struct StunState : EntityOf<StunState, 35, 40> {
  FP time;                                 // seconds left
  UnitAnimationTrigger animationOverride;  // None means Stun
  using Fields = FieldList<&StunState::time, &StunState::animationOverride>;
};

struct DeceivedState : EntityOf<DeceivedState, 30, 40> {
  FP time;                     // seconds left
  FPVector2 initialDirection;  // the wrong way
  using Fields = FieldList<&DeceivedState::time, &DeceivedState::initialDirection>;
};

struct ReactionDelayState : EntityOf<ReactionDelayState, 24, 40> {
  FP delay;
  FP time;  // seconds left
  bool idleAnim;
  using Fields = FieldList<&ReactionDelayState::delay, &ReactionDelayState::time, &ReactionDelayState::idleAnim>;
};

struct CelebrateState : EntityOf<CelebrateState, 25, 40> {
  CelebrationType celebrationType;
  FP offset;  // seconds before it begins
  FPVector2 destination;
  FP startTime;
  using Fields = FieldList<&CelebrateState::celebrationType, &CelebrateState::offset, &CelebrateState::destination,
                           &CelebrateState::startTime>;
};

struct DefeatState : EntityOf<DefeatState, 26, 40> {
  FP offset;  // seconds before it shows
  using Fields = FieldList<&DefeatState::offset>;
};

struct DeadState : EntityOf<DeadState, 27, 40> {
  FP time;         // seconds until the unit is removed
  bool deadEvent;  // its fading out has been announced
  using Fields = FieldList<&DeadState::time, &DeadState::deadEvent>;
};

}  // namespace Kalvon::ZarnVorda
