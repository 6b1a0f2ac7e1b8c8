/*
 * Ties together the parts of a unit: attributes, behaviour, position, blocks, marks and physics.
 * Most of the work is passed on to controllers and managers, while this code keeps them consistent
 * when a unit enters, stops a play, leaves its team or is destroyed. Behaviour states, position
 * states and speed modifiers are entities of their own, held by reference and looked up in the
 * frame on use. Roles around the ball are not stored in the unit but in the game state, so
 * questions about them compare references there.
 */
#include "sim/units/unit.h"

#include <fmt/format.h>

#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/behaviours.h"
#include "sim/positions/position.h"
#include "sim/rules/field_areas.h"
#include "sim/schema/frame.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {

// ---- Life of a unit

void ZarnUnit::Init(Frame& f) {
  InitAttributeValues();
  // A separate entity that belongs to this unit, which is why OnDestroy has to destroy it.
  speedModifiers = RefTo(f.Create<StatModifierList>());
  unitTackle.Init();
  entityPhysics.Init(FP_0_20);
}

void ZarnUnit::InitAttributeValues() {
  const UnitAttributes& attributes = *GetAttributes();
  // The enum value is the array index, here and in GetMutableAttribute, so the mutable attributes
  // must be the first entries of the enum. The card's values are copied, and changes during the
  // match touch only the copy.
  for (int i = 0; i < MutableAttributeCount; ++i) {
    mutableAttributes[i] = attributes.GetBaseAttributeValue(static_cast<UnitAttributeEnum>(i));
  }
}

void ZarnUnit::PutOnField(Frame& f) {
  ChangeBehaviour(f, IdleBehaviour::Class);
  entityPhysics.initialized = true;
}

void ZarnUnit::OnDeploy(Frame& f) {
  f.Raise<EventPlaySfx>(Sfxs::PlayPlayerSpawn);
  // Set before the signal, so that handlers already meet a deployed unit. Until now its GetPower
  // was 0 and it had no tackler target; the special abilities also wait for this flag.
  deployed = true;
  f.Signal(&MatchSystem::OnUnitDeploy, *this);
  f.Raise<EventUnitDeployed>(Ref());
}

void ZarnUnit::OnSetup() {
  attemptPassInterception = false;
  fallenType = FallenType::None;
  startZPositionAsBallRunner = 0;
  entityPhysics.radius = FP_0_20;  // a struggle has widened it
}

void ZarnUnit::UpdateDecisionPhase(Frame& f) { behaviourController.UpdateDecisionPhase(f, *this); }
void ZarnUnit::UpdateActionPhase(Frame& f) { behaviourController.UpdateActionPhase(f, *this); }

void ZarnUnit::LateUpdate(Frame& f) {
  // Asked for in every tick until OnDeploy has run.
  if (!deployed) unitAnimator.PlayAnimation(f, UnitAnimationTrigger::DeployFall, 0, 0, true, 0);

  const AssetClass* behaviour = GetCurrentBehaviourType();
  // Behaviours are compared by the address of their class object, so each one that counts as
  // catching must be listed here.
  bool catches = behaviour == &GoGetBallBehaviour::Class || behaviour == &ReceiveBallBehaviour::Class ||
                 behaviour == &MissCatchBehaviour::Class;
  // Data about a reception lives only as long as one of these behaviours runs. A new catching
  // behaviour missing from the list would lose it in every tick.
  if (!catches) ResetReceptionParameters();

  ActivatePhysics(f);
}

// Between plays nobody may stand in another's place; during a play only those who fight for a place push.
void ZarnUnit::ActivatePhysics(Frame& f) {
  // Layers are built up from nothing each time, so none is left over from an earlier behaviour or
  // phase. Collisions stay off unless at least one layer is added below.
  entityPhysics.layer = 0;
  entityPhysics.collisionsEnabled = false;
  auto collideWith = [this](PhysicsLayer layer) {
    entityPhysics.collisionsEnabled = true;
    entityPhysics.AddLayer(layer);
  };

  GamePhase phase = f.GetGameData().currentState.gamePhase;
  if (phase == GamePhase::Setup || phase == GamePhase::PreSnap || phase == GamePhase::DeadBall) {
    collideWith(PhysicsLayer::Catchers);
    collideWith(PhysicsLayer::Blockers);
    return;
  }

  // Not exclusive with the checks below: a blocked unit that goes for the ball collides with both
  // Blockers and Catchers.
  if (IsBlocked() || IsBlocking()) collideWith(PhysicsLayer::Blockers);
  const AssetClass* behaviour = GetCurrentBehaviourType();
  if (behaviour == &BlockUnitBehaviour::Class || behaviour == &TackleUnitBehaviour::Class) {
    collideWith(PhysicsLayer::Blockers);
  } else if (behaviour == &GoGetBallBehaviour::Class || behaviour == &CoverManBehaviour::Class) {
    collideWith(PhysicsLayer::Catchers);
  }
}

void ZarnUnit::OnStopPlay(Frame& f) {
  reactedToPass = false;
  firstDown = false;
  initialDelay = false;
  knockDownPassChecked = false;
  // Speed changes do not outlast the play, even if they have time left.
  if (StatModifierList* modifiers = GetSpeedModifiers(f)) modifiers->Clear();
  ReleaseBlockAndMarks(f);
  reactionDelayTime = 0;
}

void ZarnUnit::ReleaseBlockAndMarks(Frame& f) {
  unitBlockManager.ReleaseBlock(f, *this);
  unitMarkManager.ReleaseAllMarkedUnits(f, *this);
}

void ZarnUnit::SetInactive(Frame& f) {
  ReleaseBlockAndMarks(f);

  ZarnGameData& game = f.GetGameData();
  // Fetched before the unit leaves its team, because GetCoach goes through the team, which is
  // cleared two steps further down.
  Coach* coach = GetCoach(f);
  game.RemoveUnitFromTeam(f, *this);
  team = {};

  const GameState& state = game.currentState;
  // The game state and the coach refer to units by reference, so every role this unit holds is
  // given up, and roles held by others are left alone.
  if (state.ballSnapper == Ref()) game.SetBallSnapper(f, nullptr);
  if (state.ballRunner == Ref()) game.SetBallRunner(f, nullptr);
  if (state.ballCarrier == Ref()) game.SetBallCarrier(f, nullptr);
  if (state.ballRunnerCandidate == Ref()) game.SetBallRunnerCandidate(f, nullptr);
  if (coach) {
    if (coach->playTargetUnit == Ref()) coach->playTargetUnit = {};
    if (coach->lastPlayedUnit == Ref()) coach->lastPlayedUnit = {};
  }

  StopMovement();
}

void ZarnUnit::OnDestroy(Frame& f) {
  // Must come before the behaviour is destroyed, as it compares the lock with the running
  // behaviour's state to decide who has to destroy it.
  RemoveLockBehaviourState(f);
  behaviourController.DestroyBehaviour(f, *this);
  f.Destroy(f.Get(speedModifiers));
  positionController.DestroyPosition(f, *this);
}

void ZarnUnit::AssignPosition(Frame& f) {
  // The position follows from the archetype in the unit's attributes.
  positionController.ChangePosition(f, *this, AssetDatabase::Find<Position>(GetAttributes()->Archetype()));
}

void ZarnUnit::ChangeBehaviour(Frame& f, const AssetClass& behaviour, bool forceStart) {
  behaviourController.ChangeBehaviour(f, *this, BehaviourController::GetBehaviour(f, behaviour), forceStart);
}
void ZarnUnit::ChangeBehaviour(Frame& f, const AssetClass& behaviour, InitStateEntity init, bool forceStart) {
  behaviourController.ChangeBehaviour(f, *this, BehaviourController::GetBehaviour(f, behaviour), init, forceStart);
}
void ZarnUnit::ChangeBehaviour(Frame& f, const AssetClass& behaviour, EntityRef state) {
  behaviourController.ChangeBehaviour(f, *this, BehaviourController::GetBehaviour(f, behaviour), state);
}

// ---- Locks

void ZarnUnit::SetLockBehaviourState(Frame& f, Entity* state) {
  if (!state) {
    SimulationLog().Error("[FIX ME] null reference to state on lock behaviour, please report this replay =)");
    return;
  }
  // The first lock wins. The unit takes charge of the state passed in, so a rejected one is
  // destroyed here and the caller must not use it after this call.
  if (!lockBehaviourState.IsNone()) {
    SimulationLog().Error(fmt::format("[Behaviour] {} Unit is in lock behaviour {}", GetCard()->fullName,
                                      EntityTypeName(lockBehaviourState.type)));
    f.Destroy(state);
    return;
  }
  lockBehaviourState = state->Ref();
}

// A state whose behaviour has begun belongs to that behaviour, which destroys it when it stops. Nobody else knows of a
// state that still waits, so it goes with its lock: some pools hold a single one.
void ZarnUnit::RemoveLockBehaviourState(Frame& f) {
  EntityRef running = behaviourController.behaviourState;
  const Behaviour* behaviour = behaviourController.behaviour.Get();
  // A behaviour that is already set but has no state yet, and whose state type matches the lock,
  // is about to take over the waiting state. Destroying it now would pull it away during the
  // start.
  bool isStarting = running.IsNone() && behaviour && behaviour->StateType() == lockBehaviourState.type;
  // Three cases: a lock that is the running state is left to its behaviour, one that is just being
  // taken over is left as well, and one that still waits is destroyed here.
  if (lockBehaviourState != running && !isStarting) f.Destroy(lockBehaviourState);
  lockBehaviourState = {};
}

void ZarnUnit::ReleaseRunStrugglingLock(Frame& f) {
  // In any other behaviour the lock stays, since it may have been set for something else.
  if (GetCurrentBehaviourType() == &RunStrugglingBehaviour::Class) RemoveLockBehaviourState(f);
}

// ---- Attributes

const UnitAttributes* ZarnUnit::GetAttributes() const {
  // A card can describe several units, and the index picks this one. A missing entry throws, so
  // callers can use the result without checking for null.
  if (const UnitAttributes* attributes = GetCard()->GetUnitAttributes(cardEntityIndex)) return attributes;
  throw SimulationError(fmt::format("{} has no unit {}", GetCard()->guid, cardEntityIndex));
}

FP& ZarnUnit::GetMutableAttribute(UnitAttributeEnum attribute) {
  // Gives the stored value itself for writing, without any limit. It can drop below zero.
  return mutableAttributes[static_cast<int>(attribute)];
}

FP ZarnUnit::GetMutableAttributeValue(UnitAttributeEnum attribute) const {
  // Reads never go below zero: a stored -3 is reported as 0, while the stored value stays and
  // later additions start from -3.
  return Max(mutableAttributes[static_cast<int>(attribute)], 0);
}

FP ZarnUnit::GetRevertedMutableAttributeValue(UnitAttributeEnum attribute) const {
  return GetAttributes()->RevertAttributeValue(attribute, GetMutableAttributeValue(attribute));
}

// A unit that has not landed yet has no power, whatever its attribute says.
FP ZarnUnit::GetPower() const { return deployed ? GetMutableAttributeValue(UnitAttributeEnum::Power) : FP(0); }
StatModifierList* ZarnUnit::GetSpeedModifiers(Frame& f) const { return f.Get(speedModifiers); }

// ---- State

bool ZarnUnit::IsDead() const { return UnitStamina::GetCurrentStamina(*this) <= 0; }
bool ZarnUnit::IsMarked() const { return unitMarkManager.IsMarked(); }
bool ZarnUnit::IsMarking() const { return unitMarkManager.IsMarking(); }
bool ZarnUnit::IsBlocked() const { return unitBlockManager.IsBlocked(); }
bool ZarnUnit::IsBlocking() const { return unitBlockManager.IsBlocking(); }

bool ZarnUnit::IsInTackleFailed() const { return GetCurrentBehaviourType() == &TackleFailedBehaviour::Class; }
bool ZarnUnit::IsDeceived() const { return GetCurrentBehaviourType() == &DeceivedBehaviour::Class; }
bool ZarnUnit::IsBlockStruggling() const { return GetCurrentBehaviourType() == &BlockStrugglingBehaviour::Class; }
bool ZarnUnit::IsCoveringAZone() const { return GetCurrentBehaviourType() == &CoverZoneBehaviour::Class; }
bool ZarnUnit::IsCoveringAUnit() const { return GetCurrentBehaviourType() == &CoverManBehaviour::Class; }

// A unit that blocks counts as immobilized just like the one it blocks. Being deceived counts only
// if the caller asks for it.
bool ZarnUnit::IsImmobilized(bool checkDeceived) const {
  return IsBlocked() || HasFallen() || IsInTackleFailed() || (checkDeceived && IsDeceived()) || IsBlockStruggling() ||
         IsBlocking();
}

FieldArea* ZarnUnit::GetCoverZone(Frame& f) const {
  // The running state is taken for a CoverZoneState only after the behaviour has been checked, and
  // outside of zone cover there is no zone.
  if (!IsCoveringAZone()) return nullptr;
  CoverZoneState* state = f.Get<CoverZoneState>(behaviourController.behaviourState);
  return state ? state->zoneToCover.Get() : nullptr;
}

BallRunnerState* ZarnUnit::GetBallRunnerState(Frame& f) const {
  if (GetCurrentBehaviourType() != &BallRunnerBehaviour::Class) return nullptr;
  return f.Get<BallRunnerState>(behaviourController.behaviourState);
}

const AssetClass* ZarnUnit::GetCurrentBehaviourType() const { return behaviourController.GetBehaviourType(); }

bool ZarnUnit::IsChangingHorizontalDirection(FPVector2 newDirection) const {
  // Moving straight ahead, with an x of 0 on either side, is no change: from 0.4 to -0.2 is one,
  // from 0.4 to 0 is not.
  return intendedDirection.x != 0 && newDirection.x != 0 && Sign(intendedDirection.x) != Sign(newDirection.x);
}

bool ZarnUnit::IsAtPosition(FPVector2 position) const { return IsWithin(GetXZPosition(), position, FP_0_33); }

// ---- Card and role

const ZarnCardAsset* ZarnUnit::GetCard() const { return &*AssetRef<ZarnCardAsset>{cardData.id}; }

bool ZarnUnit::HasId(std::string_view id, bool ignoreLevel) const {
  std::string_view cardId = GetCard()->guid;
  // The part from the first underscore on is cut off when the level is ignored, so "abc_3" matches
  // "abc". An id without an underscore is compared whole, because substr then takes everything.
  return id == (ignoreLevel ? cardId.substr(0, cardId.find('_')) : cardId);
}

bool ZarnUnit::IsKickOffKicker() const { return HasId(ZarnGameData::KICKOFF_KICKER, true); }
bool ZarnUnit::IsFieldGoalKicker() const { return HasId(ZarnGameData::KICKER, true); }
bool ZarnUnit::IsHolder() const { return HasId(ZarnGameData::HOLDER, true); }
bool ZarnUnit::IsDefaultSafety() const { return HasId(ZarnGameData::DEFAULT_SAFETY, true); }
bool ZarnUnit::IsDefaultQB() const { return HasId(ZarnGameData::DEFAULT_QB, true); }

bool ZarnUnit::IsLongSnapper(Frame& f) const {
  return !IsPlayingOffense(f) && f.GetGameData().OnPunt() && HasId(ZarnGameData::LONG_SNAPPER, true);
}

bool ZarnUnit::IsFreeUnit() const { return GetCard()->IsFreeUnit(); }
bool ZarnUnit::IsDefensePosition() const { return IsDefensePosition(GetAttributes()->Role()); }

bool ZarnUnit::IsDefensePosition(ZarnPosition position) {
  // Depends on the order of the enum: everything from OQuarterback to OLine is offense, and values
  // on either side are defense. A new position must be inserted on the right side of these bounds.
  return position < ZarnPosition::OQuarterback || position > ZarnPosition::OLine;
}

const ArchetypeCommonData& ZarnUnit::GetArchetypeData(Frame& f) const {
  return f.Globals().archetypesData->CommonAttributes()[GetAttributes()->Archetype()];
}

const ReceiverArchetypeData& ZarnUnit::GetReceiverArchetypeData(Frame& f) const {
  return f.Globals().archetypesData->ReceiverData()[GetAttributes()->Archetype()];
}

EntityRefOf<ZarnUnit> ZarnUnit::GetCBTarget(Frame& f) const {
  EntityRef state = positionController.positionState;
  // Only these two position states are asked for a target, and the type is checked before the
  // state is fetched as such. For any other position the result is an empty reference.
  if (state.type == CBBallHawkState::Type) {
    if (auto* ballHawk = f.Get<CBBallHawkState>(state)) return ballHawk->targetUnit;
  } else if (state.type == CBManToManExpertState::Type) {
    if (auto* expert = f.Get<CBManToManExpertState>(state)) return expert->targetUnit;
  }
  return {};
}

ZarnUnit* ZarnUnit::GetCoverageTarget(Frame& f) const { return f.Get(GetCBTarget(f)); }

// ---- Team and ball

TeamGameData& ZarnUnit::GetTeamGameData(Frame& f) const { return f.GetGameData().GetTeamGameData(team); }
TeamGameData& ZarnUnit::GetOpponentTeamGameData(Frame& f) const {
  return f.GetGameData().GetOpponentTeamGameData(team);
}
Coach* ZarnUnit::GetCoach(Frame& f) const { return f.Get(GetTeamGameData(f).coach); }
Coach* ZarnUnit::GetOpponentCoach(Frame& f) const { return f.Get(GetOpponentTeamGameData(f).coach); }

bool ZarnUnit::IsPlayingOffense(Frame& f) const {
  const Coach* coach = GetCoach(f);
  // A unit without a coach counts as not playing offense.
  return coach && coach->isPlayingOffense;
}

bool ZarnUnit::HasTheBall(Frame& f) const { return f.GetGameData().currentState.unitHasBall == Ref(); }
bool ZarnUnit::IsBallRunner(Frame& f) const { return f.GetGameData().currentState.ballRunner == Ref(); }
bool ZarnUnit::IsBallCarrier(Frame& f) const { return f.GetGameData().currentState.ballCarrier == Ref(); }
bool ZarnUnit::IsBallSnapper(Frame& f) const { return f.GetGameData().currentState.ballSnapper == Ref(); }
bool ZarnUnit::IsBallRunnerCandidate(Frame& f) const {
  return f.GetGameData().currentState.ballRunnerCandidate == Ref();
}

ZarnUnit* ZarnUnit::GetTacklerTarget(Frame& f) const {
  if (!deployed) return nullptr;
  ZarnGameData& game = f.GetGameData();
  // On a field goal the kicker is the target, ahead of anyone who has a role with the ball.
  if (game.OnFieldGoal()) return GetBallKicker(f);
  // Goes from the runner to the candidate and then to the carrier, and the first one found is
  // taken. With none of them the result is whatever the last lookup gives, so callers must expect
  // null.
  if (ZarnUnit* runner = game.GetBallRunner(f)) return runner;
  if (ZarnUnit* candidate = game.GetBallRunnerCandidate(f)) return candidate;
  return game.GetBallCarrier(f);
}

}  // namespace Kalvon::ZarnVorda
