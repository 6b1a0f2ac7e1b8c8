#pragma once
// A football player on the field, and everything that behaviours and positions ask of him.
//
// The components do the work: movement moves, the looker turns, the animator plays. Rules go through the unit, because
// only it knows what a falling, blocked or locked player may do.

#include <cstdint>
#include <span>
#include <string_view>

#include "platform/simulation/assets.h"
#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/behaviours/behaviour_controller.h"
#include "sim/behaviours/movement.h"
#include "sim/behaviours/unit_block_manager.h"
#include "sim/behaviours/unit_mark_manager.h"
#include "sim/behaviours/unit_tackle.h"
#include "sim/positions/position_controller.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"
#include "sim/units/buffs.h"
#include "sim/units/entity_physics.h"
#include "sim/units/special_ability_state.h"
#include "sim/units/stamina.h"
#include "sim/units/target_looker.h"
#include "sim/units/unit_animator.h"

namespace Kalvon::ZarnVorda {

class UnitAttributes;
struct ArchetypeCommonData;
struct ReceptionAnimationData;
struct ReceiverArchetypeData;
struct TeamGameData;

struct StunParameters {
  FP stunDuration;
  FP pushDistance;
  FP pushDuration;
  FPVector2 positionSource;  // the push leads away from here
  using Fields = FieldList<&StunParameters::stunDuration, &StunParameters::pushDistance, &StunParameters::pushDuration,
                           &StunParameters::positionSource>;
};

// The animation with which a unit is going to catch the ball that is on its way.
struct ReceptionParameters {
  bool active;
  ReceptionType type;
  FP timeDelay;  // until the animation begins
  FP timeDuration;
  FP timeReception;
  FP direction;
  UnitAnimationTrigger trigger;
  FP variantTrigger;
  std::uint8_t variantIndex;
  bool success;
  using Fields =
      FieldList<&ReceptionParameters::active, &ReceptionParameters::type, &ReceptionParameters::timeDelay,
                &ReceptionParameters::timeDuration, &ReceptionParameters::timeReception,
                &ReceptionParameters::direction, &ReceptionParameters::trigger, &ReceptionParameters::variantTrigger,
                &ReceptionParameters::variantIndex, &ReceptionParameters::success>;
};

struct ZarnUnit : EntityOf<ZarnUnit, 86, 40> {
  static constexpr int MutableAttributeCount = 30;  // those of UnitAttributeEnum, the rest is room for more

  Transform3D transform;
  Prefab prefab;
  BehaviourController behaviourController;
  TargetLooker targetLooker;
  Movement movement;
  EntityPhysics entityPhysics;
  UnitBlockManager unitBlockManager;
  UnitMarkManager unitMarkManager;
  UnitStamina unitStamina;
  UnitAnimator unitAnimator;
  UnitTackle unitTackle;
  PositionController positionController;
  BuffManager buffManager;
  SpecialAbilityManager specialAbilityManager;

  std::uint8_t cardEntityIndex;  // which of the card's units this is
  FPVector3 deploymentPosition;
  FPVector2 intendedDirection;
  AssetRef<CardData> cardData;
  bool hasBall;
  bool deployed;  // false while the unit falls onto the field
  bool attemptPassInterception;
  FallenType fallenType;
  bool hasDeploymentTime;  // carried, not read
  EntityRefOf<User> user;
  EntityRefOf<Team> team;  // none once the unit is out of play
  EntityRefOf<StatModifierList> speedModifiers;
  StunParameters stunParameters;
  std::uint8_t orderPlayed;  // all units of one card share it
  FP createTime;
  FP jukeTime;
  EntityRef lockBehaviourState;  // the state of the behaviour that the unit is forced into
  bool reactedToPass;
  bool firstDown;  // still in the play in which it was played
  FixedArray<FP, MutableAttributeCount> mutableAttributes;
  FP startZPositionAsBallRunner;
  bool knockDownPassChecked;
  std::uint8_t playedOnDown;
  bool unsure;  // carried, not read
  bool initialDelay;
  bool perfectTackler;   // takes the runner down without a roll
  bool perfectCoverage;  // as interceptor
  bool noIntercept;
  FP reactionDelayTime;
  ReceptionParameters receptionParameters;

  using Fields =
      FieldList<&ZarnUnit::transform, &ZarnUnit::prefab, &ZarnUnit::behaviourController, &ZarnUnit::targetLooker,
                &ZarnUnit::movement, &ZarnUnit::entityPhysics, &ZarnUnit::unitBlockManager, &ZarnUnit::unitMarkManager,
                &ZarnUnit::unitStamina, &ZarnUnit::unitAnimator, &ZarnUnit::unitTackle, &ZarnUnit::positionController,
                &ZarnUnit::buffManager, &ZarnUnit::specialAbilityManager, &ZarnUnit::cardEntityIndex,
                &ZarnUnit::deploymentPosition, &ZarnUnit::intendedDirection, &ZarnUnit::cardData, &ZarnUnit::hasBall,
                &ZarnUnit::deployed, &ZarnUnit::attemptPassInterception, &ZarnUnit::fallenType,
                &ZarnUnit::hasDeploymentTime, &ZarnUnit::user, &ZarnUnit::team, &ZarnUnit::speedModifiers,
                &ZarnUnit::stunParameters, &ZarnUnit::orderPlayed, &ZarnUnit::createTime, &ZarnUnit::jukeTime,
                &ZarnUnit::lockBehaviourState, &ZarnUnit::reactedToPass, &ZarnUnit::firstDown,
                &ZarnUnit::mutableAttributes, &ZarnUnit::startZPositionAsBallRunner, &ZarnUnit::knockDownPassChecked,
                &ZarnUnit::playedOnDown, &ZarnUnit::unsure, &ZarnUnit::initialDelay, &ZarnUnit::perfectTackler,
                &ZarnUnit::perfectCoverage, &ZarnUnit::noIntercept, &ZarnUnit::reactionDelayTime,
                &ZarnUnit::receptionParameters>;

  // ---- Life of a unit (unit.cpp)

  void Init(Frame& f);
  void InitAttributeValues();
  void PutOnField(Frame& f);
  void OnDeploy(Frame& f);  // it has landed
  void OnSetup();
  void UpdateDecisionPhase(Frame& f);
  void UpdateActionPhase(Frame& f);
  void LateUpdate(Frame& f);
  void ActivatePhysics(Frame& f);
  void OnStopPlay(Frame& f);
  void ReleaseBlockAndMarks(Frame& f);
  void SetInactive(Frame& f);  // out of play: no team, no role
  void OnDestroy(Frame& f);

  void AssignPosition(Frame& f);
  void ChangeBehaviour(Frame& f, const AssetClass& behaviour, bool forceStart = false);
  void ChangeBehaviour(Frame& f, const AssetClass& behaviour, InitStateEntity init, bool forceStart = false);
  void ChangeBehaviour(Frame& f, const AssetClass& behaviour, EntityRef state);

  // A lock forces the unit into a behaviour until it is released. There is one at a time: a second one is refused and
  // its state destroyed.
  void SetLockBehaviourState(Frame& f, Entity* state);
  void RemoveLockBehaviourState(Frame& f);
  void ReleaseRunStrugglingLock(Frame& f);

  // ---- Attributes

  const ZarnCardAsset* GetCard() const;         // never none: a unit without a card is an exception
  const UnitAttributes* GetAttributes() const;  // never none
  FP& GetMutableAttribute(UnitAttributeEnum attribute);
  FP GetMutableAttributeValue(UnitAttributeEnum attribute) const;  // 0 for a value below 0
  FP GetRevertedMutableAttributeValue(UnitAttributeEnum attribute) const;
  FP GetPower() const;  // 0 until the unit has landed
  StatModifierList* GetSpeedModifiers(Frame& f) const;

  // ---- State

  bool IsDead() const;
  bool IsMarked() const;
  bool IsMarking() const;
  bool IsBlocked() const;
  bool IsBlocking() const;
  bool HasFallen() const { return fallenType != FallenType::None; }
  void Fallen(FallenType fallen) { fallenType = fallen; }
  bool IsInTackleFailed() const;
  bool IsDeceived() const;
  bool IsBlockStruggling() const;
  bool IsCoveringAZone() const;
  bool IsCoveringAUnit() const;
  bool IsImmobilized(bool checkDeceived = true) const;
  FieldArea* GetCoverZone(Frame& f) const;
  BallRunnerState* GetBallRunnerState(Frame& f) const;
  const AssetClass* GetCurrentBehaviourType() const;
  bool IsChangingHorizontalDirection(FPVector2 newDirection) const;
  bool IsAtPosition(FPVector2 position) const;

  // ---- Card and role

  bool HasId(std::string_view id, bool ignoreLevel) const;
  bool IsKickOffKicker() const;
  bool IsFieldGoalKicker() const;
  bool IsHolder() const;
  bool IsDefaultSafety() const;
  bool IsDefaultQB() const;
  bool IsLongSnapper(Frame& f) const;
  bool IsFreeUnit() const;
  bool IsDefensePosition() const;
  static bool IsDefensePosition(ZarnPosition position);
  const ArchetypeCommonData& GetArchetypeData(Frame& f) const;
  const ReceiverArchetypeData& GetReceiverArchetypeData(Frame& f) const;  // all zero when the game data forgot it
  ZarnUnit* GetCoverageTarget(Frame& f) const;
  EntityRefOf<ZarnUnit> GetCBTarget(Frame& f) const;

  // ---- Team and ball

  bool HasATeam() const { return !team.IsNone(); }
  TeamGameData& GetTeamGameData(Frame& f) const;
  TeamGameData& GetOpponentTeamGameData(Frame& f) const;
  Coach* GetCoach(Frame& f) const;
  Coach* GetOpponentCoach(Frame& f) const;
  bool IsPlayingOffense(Frame& f) const;
  bool HasTheBall(Frame& f) const;
  bool IsBallRunner(Frame& f) const;
  bool IsBallCarrier(Frame& f) const;
  bool IsBallSnapper(Frame& f) const;
  bool IsBallRunnerCandidate(Frame& f) const;
  ZarnUnit* GetTacklerTarget(Frame& f) const;  // whom the unit goes for as tackler

  // ---- Animation and facing; no animation plays before the unit has landed (unit_facing.cpp)

  void PlayAnimation(Frame& f, UnitAnimationTrigger trigger);
  void PlayAnimation(Frame& f, UnitAnimationTrigger trigger, bool success, std::uint8_t variantIndex);
  void PlayAnimation(Frame& f, UnitAnimationTrigger trigger, FP variantTrigger, bool success,
                     std::uint8_t variantIndex);
  void PlayAnimation(Frame& f, UnitAnimationTrigger trigger, FP variantTrigger, FP direction, bool success,
                     std::uint8_t variantIndex);
  void PlayAnimationRandom(Frame& f, UnitAnimationTrigger trigger, FP variantTrigger, bool success, int variations);
  void PlayAnimationRandom(Frame& f, UnitAnimationTrigger trigger, bool success, int variations);
  void PlayMotionAnimation(Frame& f, FPVector2 origin, FPVector2 rotation, std::span<const AnimationMotionData> motion,
                           UnitAnimationTrigger trigger, FP variantTrigger, FP direction, bool success,
                           std::uint8_t variantIndex);
  void UpdateMoveAnimation(Frame& f);
  bool KeepLastAnimation() const;  // movement must not replace it
  void SetTackledAnimation(Frame& f, const ZarnUnit* tackler);
  void SetReceptionParameters(Frame& f, const ReceptionAnimationData& animation, FP transferTime,
                              FPVector2 ballPosition);
  void ResetReceptionParameters() { receptionParameters.active = false; }

  void SetFacing(FacingState state, bool immediately = false);
  void SetBodyFacing(FacingState state, bool immediately = false);
  void SetHeadFacing(FacingState state, bool immediately = false);
  void SetFacingTarget(EntityRefOf<ZarnUnit> target, bool immediately = false);
  void SetBodyFacingTarget(EntityRefOf<ZarnUnit> target, bool immediately = false);
  void SetHeadFacingTarget(EntityRefOf<ZarnUnit> target, bool immediately = false);
  void SetFacingPosition(FPVector2 position, bool immediately = false);
  void SetBodyFacingPosition(FPVector2 position, bool immediately = false);
  void SetHeadFacingPosition(FPVector2 position, bool immediately = false);
  void SetFacingDirection(FPVector2 direction, bool immediately = false);
  void LookOpponentGoal(Frame& f, bool immediately = false);

  // ---- Movement; a unit that has not landed stays where it is (unit_movement.cpp)

  void GoToPositionInTime(FPVector2 position, FP time, AssetRef<GameAction> onPositionReached = {});
  void GoToPosition(Frame& f, FPVector2 position, bool setMoveAnimation = true);
  void AttemptToMove(Frame& f, FPVector2 direction, bool setMoveAnimation = true);
  void AttemptToMove(Frame& f, FPVector2 direction, FP speedFactor, bool setMoveAnimation = true);
  void AttemptToMove(Frame& f, FPVector2 direction, FP speedFactor, FP speed, bool setMoveAnimation = true);
  void StopMovement(bool instant = false);

  FPVector2 PredictPosition(Frame& f, const ZarnUnit& target, FP predictionFactor) const;
  FPVector2 PredictDirection(Frame& f, const ZarnUnit& target, FP predictionFactor) const;

  // ---- Passing (unit_passing.cpp)

  FPVector2 GetTransferPosition(Frame& f, ZarnUnit& receiver, TransferType& transferType);
  FPVector2 TransferBall(Frame& f, TransferType type, ZarnUnit& target, bool wobblyThrow = false);
  void ThrowBall(Frame& f, TransferType type, ZarnUnit* target, FPVector2 passPosition, bool lookAtUnit,
                 bool wobblyThrow);
  FPVector2 ThrowBallAway(Frame& f, FPVector2 position, ZarnUnit* passTarget);

  // ---- Reaction delays: for a moment the defenders have not seen what the offence does (unit_reactions.cpp)

  bool HasInitialDelay(Frame& f) const;
  FP GetInitialDelay(Frame& f);
  void SetRunInitialDelay(Frame& f);
  void SetRunReactionDelay(Frame& f, const ZarnUnit* ballCarrier);
  void SetRunReactionDelayToOpponents(Frame& f);
  void SetPassReactionDelay(Frame& f, const ZarnUnit* unit, bool involved);
  void SetPassReactionDelay(Frame& f, bool involved);  // against whoever gets or has the ball
  void SetInvolvedReactionDelays(Frame& f, const ZarnUnit& passTarget);
  FP GetReactedToPassDelay(Frame& f, const ZarnUnit* unit, FP baseDelay);
  void SetReactionDelay(Frame& f, FP delay);

  // ---- Contact and coverage (unit_contact.cpp)

  void Stun(Frame& f, FP duration, FP pushDuration, FP pushDistance, const ZarnUnit& byUnit, bool applyDirectionPenalty,
            UnitAnimationTrigger animationOverride = UnitAnimationTrigger::None);
  void StartRunStruggle(Frame& f, const ZarnUnit& target);
  bool TryMarkUnit(Frame& f, ZarnUnit& target, FP markDistance);

  FP GetMarkPositionOffset(Frame& f) const;
  FPVector2 GetDirectionToCenter(Frame& f) const;
  FPVector2 GetCoverManPoint(Frame& f, Looseness looseness, const ZarnUnit& target) const;
  ZarnUnit* GetBallKicker(Frame& f) const;
  bool IsUnitTheClosestTackerToTarget(Frame& f, const ZarnUnit& target, const AssetClass& behaviourType) const;

  // ---- Where the unit stands (unit_field_queries.cpp)

  FPVector2 GetXZPosition() const { return Ground(transform.position); }
  bool IsPastLineOfScrimmage(Frame& f, FP extraYards = 0) const;
  bool IsInBackfield(Frame& f) const;
  bool IsBehindUnit(Frame& f, const ZarnUnit& unit) const;
  bool IsBehindPosition(Frame& f, FPVector2 position, EntityRefOf<Team> positionTeam) const;
  bool CrossedInitialLoS(Frame& f) const;
  bool CrossedLoS(Frame& f) const;
  FP DistanceFromLoS(Frame& f) const;
  FP GetZDirectionToGoal(Frame& f) const;
  FPVector2 GetPointToOpponentEndzone(Frame& f) const;
  FP OpponentGoalMiddlePositionOnZ(Frame& f) const;
  bool OverMidOpponentEndZone(Frame& f) const;
  FP DistanceFromGoal(Frame& f) const;
  FP DistanceFromOpponentGoal(Frame& f) const;
  FP YardsFromOpponentGoal(Frame& f) const;
  FP DistanceFromUnit(const ZarnUnit& otherUnit) const;
  FP DistanceFromPassTargetPosition(Frame& f) const;
  bool CloseToFieldBorder(Frame& f, FP distance) const;  // side lines only
  FP DistanceToClosestBorder(Frame& f) const;
  bool IsOnLeftSideOfField(Frame& f) const;
  bool IsOnRightSideOfField(Frame& f) const;
  bool IsUnitOutsideHorizontally(Frame& f) const;
  bool IsUnitOutsideHorizontally(Frame& f, FP distance) const;
  bool IsOutsidePocket(Frame& f) const;
};

}  // namespace Kalvon::ZarnVorda
