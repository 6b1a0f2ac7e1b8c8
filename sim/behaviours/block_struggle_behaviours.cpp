// The struggle between a blocker and a defender, and what the winner does after it.

#include "sim/behaviours/blocking_behaviours.h"
#include "sim/behaviours/struggle_data.h"
#include "sim/rules/constants_data.h"

namespace Kalvon::ZarnVorda {
namespace {

// The reload starts on the tick after a hit, since that tick sets the timer without counting it
// down. At a tick of 0.25 s, four ticks bring it to zero and the fifth lands the next hit.
constexpr FP SecondsBetweenAttacks = 1;
constexpr FP BlockVfxCooldown = FP_0_25;
constexpr FP PhysicsRadius = FP_0_50;  // of the blocker, who makes himself broad
constexpr FP BlockDistanceMax = 1.5_fp;
constexpr FP BlockBreakTime = 0.6_fp;
constexpr FP BlockBreakSpeed = 3;
constexpr FP PancakeTime = 0.75_fp;

// Drifted too far apart, the two cannot go on with another round.
bool HaveDriftedApart(ZarnUnit& unit, ZarnUnit& opponent) {
  // At exactly 1.5 the two already count as apart.
  if (unit.DistanceFromUnit(opponent) < BlockDistanceMax) return false;
  for (ZarnUnit* one : {&unit, &opponent}) {
    BlockResolutionType& resolution = one->unitBlockManager.resolution;
    // A planned re-engagement is turned into a disengagement on both sides, because each unit
    // carries its own resolution. Other outcomes stay as they were drawn.
    if (resolution == BlockResolutionType::BlockerReengages) resolution = BlockResolutionType::TargetDisengages;
  }
  return true;
}

}  // namespace

// Runs for both units of the block, and each registers the buff on its own speed modifiers. A unit
// without a modifier list, or a definition with no buff time, goes without.
void BlockStrugglingBehaviour::OnStart(Frame& f, ZarnUnit& unit, BlockStrugglingState&) const {
  const StruggleType type = unit.unitBlockManager.currentStruggleType;
  if (type == StruggleType::None) return;
  const StruggleTypeDefinition& definition = f.Globals().struggleTypeData->GetDefinition(type);
  StatModifierList* speed = unit.GetSpeedModifiers(f);
  if (speed && definition.struggleStartBuffTime > 0) {
    speed->RegisterMultiplyModifier(definition.struggleStartSpeedBuff, definition.struggleStartBuffTime);
  }
}

// The blocker pushes away from the team-mate whom he protects.
void BlockStrugglingBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, BlockStrugglingState&) const {
  // The defender leaves here with his intendedDirection unchanged.
  if (!unit.IsBlocking()) return;
  const Coach* coach = unit.GetCoach(f);
  if (const ZarnUnit* protect = coach ? coach->GetProtectTarget(f) : nullptr) {
    // With the protected unit at (0, 0) and the blocker at (0, 2) this gives (0, 1), straight away
    // from the protected unit.
    unit.intendedDirection = Normalize(unit.GetXZPosition() - protect->GetXZPosition());
  }
}

// The exits come first: without an opponent or a struggle type the block is released, and with the
// time up or the pair apart it is resolved. Neither exit deals damage or moves the unit in that
// tick.
void BlockStrugglingBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, BlockStrugglingState& state) const {
  UnitBlockManager& block = unit.unitBlockManager;
  ZarnUnit* opponent = block.GetOpponent(f);
  if (!opponent || block.currentStruggleType == StruggleType::None) return block.ReleaseBlock(f, unit);
  // The distance is measured only while time is left, so a struggle that runs its full time keeps
  // its resolution even if the two stand far apart.
  if (state.time <= 0 || HaveDriftedApart(unit, *opponent)) return block.ResolveStruggle(f, unit);

  if (state.nextAttackTime <= 0) {
    UnitStamina::ReceiveBlockDamage(f, *opponent, unit);
    state.nextAttackTime = SecondsBetweenAttacks;
  } else {
    state.nextAttackTime -= f.DeltaTime();
  }
  state.time -= f.DeltaTime();

  if (unit.IsBlocking()) {
    // Set again on each tick of the struggle; BlockUnitBehaviour::OnStop puts it back to 0.20.
    unit.entityPhysics.radius = PhysicsRadius;
    unit.PlayAnimationRandom(f, UnitAnimationTrigger::BlockOffense, true, 2);
    if (state.vfxCooldown <= 0) {
      const FPVector2 own = unit.GetXZPosition(), other = opponent->GetXZPosition();
      // Raised on the blocker's side alone, so a pair shows one effect and not two. It sits
      // halfway between them and points at the blocker: from (0, 0) and (0, 1) come the point (0,
      // 0.5) and the direction (0, -1).
      f.Raise<EventSpawnBlockEffect>((own + other) / 2, Normalize(own - other));
      state.vfxCooldown = BlockVfxCooldown;
    } else {
      state.vfxCooldown -= f.DeltaTime();
    }
  } else {
    unit.PlayAnimationRandom(f, UnitAnimationTrigger::BlockDefense, true, 2);
  }
  unit.AttemptToMove(f, unit.intendedDirection);
}

// ---- Broken free: round the beaten blocker, at speed

void BlockBreakBehaviour::OnStart(Frame& f, ZarnUnit& unit, BlockBreakState& state) const {
  state.time = BlockBreakTime;
  state.animation = UnitAnimationTrigger::BreakBlocking;
  // If the target is gone, position and direction keep the values that the state came with.
  if (const ZarnUnit* target = f.Get(state.target)) {
    state.targetPosition = target->GetXZPosition();
    state.initialDirection = Normalize(state.targetPosition - unit.GetXZPosition());
  }
}

// The debuff is set when the break ends, so it does not slow the burst itself.
void BlockBreakBehaviour::OnStop(Frame& f, ZarnUnit& unit, BlockBreakState*) const {
  f.GetGameData().SetBlockBreakSpeedDebuff(f, unit);
}

void BlockBreakBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, BlockBreakState& state) const {
  if (state.time <= 0) return ReleaseLock(f, unit);
  const FP angle = f.Globals().constants->blockBreakAngle;
  unit.PlayAnimation(f, state.animation);
  // Always turned from the direction stored at the start, not from the last one, so the angle does
  // not add up: with 30 degrees he runs at 30 on every tick, not at 30, 60, 90.
  unit.intendedDirection = RotateDegrees(state.initialDirection, state.isRight ? -angle : angle);
  unit.AttemptToMove(f, unit.intendedDirection, BlockBreakSpeed, false);
  state.time -= f.DeltaTime();
}

// ---- Put him on the ground: a moment of triumph

void PancakeBlockBehaviour::OnStart(Frame& f, ZarnUnit& unit, PancakeBlockState& state) const {
  state.time = PancakeTime;
  unit.PlayAnimation(f, UnitAnimationTrigger::PancakeBlock);
}

void PancakeBlockBehaviour::OnStop(Frame& f, ZarnUnit& unit, PancakeBlockState*) const {
  f.GetGameData().SetBlockBreakSpeedDebuff(f, unit);
}

void PancakeBlockBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, PancakeBlockState& state) const {
  unit.StopMovement();
  unit.PlayAnimation(f, UnitAnimationTrigger::PancakeBlock);
  // Checked after the stop and the animation, so the unit also stands still on the tick that
  // releases the lock.
  if (state.time <= 0) return ReleaseLock(f, unit);
  state.time -= f.DeltaTime();
}

}  // namespace Kalvon::ZarnVorda
