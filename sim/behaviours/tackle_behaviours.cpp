/*
 * Drives a defender through a tackle: he chases the ball, dives past a runner who got away,
 * wrestles with him or lies on the ground. While chasing, wrestling or closing in before a dive, a
 * unit steers by its target's current position. The dive and the time on the ground run on timers
 * in the state object. The missed tackle and the wrestling hold a lock and must release it
 * themselves, while the chase and the fall have none to release.
 */
#include "sim/behaviours/tackle_behaviours.h"

#include "sim/behaviours/ai_util.h"
#include "sim/rules/match_data.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr FP TacklePredictionDistance = 3;

// A missed tackle: the dive past the runner, lying, standing up.
constexpr FP DiveBeyond = FP_0_50;
// The dive takes 0.4 s, standing up starts at 1.4 s and the unit is free again at 2.4 s, all
// counted from the start of the dive.
constexpr FP DiveTime = FP_0_20 * 2;
constexpr FP TimeUntilStandUp = DiveTime + 1;
constexpr FP TimeUntilRecovered = DiveTime + 2;

constexpr FP RecoveryTime = 2;
constexpr FP SackedRecoveryTime = 5;

// No runner, or a runner without a ball runner state, counts as not struggling.
bool IsStruggling(Frame& f, const ZarnUnit* runner) {
  const BallRunnerState* state = runner ? runner->GetBallRunnerState(f) : nullptr;
  return state && state->tackleInteraction == TackleInteractionType::High;
}

// A little past the runner.
void DiveForRunner(Frame& f, ZarnUnit& unit) {
  // If the runner is 2 away, the dive covers 2.5 in DiveTime. Without a runner it covers 1 in the
  // direction in which the unit was already heading.
  const FPVector2 position = unit.GetXZPosition();
  FPVector2 direction = unit.intendedDirection;
  FP distance = 1;
  if (const ZarnUnit* runner = f.GetGameData().GetBallRunner(f)) {
    direction = Normalize(runner->GetXZPosition() - position);
    distance = unit.DistanceFromUnit(*runner) + DiveBeyond;
  }
  unit.SetFacingDirection(direction, true);
  unit.GoToPositionInTime(position + direction * distance, DiveTime);
  unit.PlayAnimation(f, UnitAnimationTrigger::TackleFailedStart);
}

}  // namespace

// ---- After the ball

void TackleUnitBehaviour::OnStart(Frame& f, ZarnUnit& unit, TackleUnitState& state) const {
  state.target = f.GetGameData().currentState.ballCarrier;
  state.doDamage = true;
  // Cleared here and in OnStop, so that a check made in one chase does not count in the next.
  state.deceptionChecked = state.agilityChecked = false;
  state.path.Reset();
  unit.SetBodyFacing(FacingState::None);
}

// The state can be null, but the body facing has to be reset in that case too.
void TackleUnitBehaviour::OnStop(Frame&, ZarnUnit& unit, TackleUnitState* state) const {
  if (state) {
    state->deceptionChecked = state->agilityChecked = false;
    state->target = {};
  }
  unit.SetBodyFacing(FacingState::None);
}

// The carrier can change during a play, so the target is chosen anew. A ball runner candidate goes
// before the current carrier.
void TackleUnitBehaviour::OnGameDataCurrentStateChange(Frame& f, ZarnUnit&, TackleUnitState& state) const {
  ZarnGameData& game = f.GetGameData();
  const ZarnUnit* candidate = game.GetBallRunnerCandidate(f);
  state.target = RefTo(candidate ? candidate : game.GetBallCarrier(f));
}

// Without a target the old direction stays; the action phase stops the unit in that case.
void TackleUnitBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, TackleUnitState&) const {
  if (const ZarnUnit* target = unit.GetTacklerTarget(f)) {
    unit.intendedDirection = unit.PredictDirection(f, *target, TacklePredictionDistance);
  }
}

void TackleUnitBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, TackleUnitState&) const {
  const ZarnGameData& game = f.GetGameData();
  const bool immobilized = unit.IsImmobilized();
  // An immobilized unit skips this branch and goes on to the code below, where it is moved with
  // the last argument false.
  if (game.OnFieldGoal() && !immobilized && !f.Get(game.currentState.unitHasBall)) {  // the kick is up
    unit.StopMovement();
    return unit.SetFacing(FacingState::Ball);
  }
  const ZarnUnit* target = unit.GetTacklerTarget(f);
  if (!target) {
    unit.StopMovement();
    return unit.SetBodyFacing(FacingState::None);
  }
  unit.SetBodyFacing(FacingState::Movement);
  unit.AttemptToMove(f, unit.intendedDirection, AIUtil::GetPursuitSpeedFactor(f, unit, *target), !immobilized);
}

// ---- Evaded

void TackleFailedBehaviour::OnStart(Frame&, ZarnUnit& unit, TackleFailedState& state) const {
  state.delay = FP_0_01;
  unit.SetBodyFacing(FacingState::Movement);
}

// The phase PlayResolution is the only one in which a missed tackle may go on; a change to another
// frees the unit.
void TackleFailedBehaviour::OnGameDataCurrentStateChange(Frame& f, ZarnUnit& unit, TackleFailedState&) const {
  if (f.GetGameData().currentState.gamePhase != GamePhase::PlayResolution) ReleaseLock(f, unit);
}

// He dives when the runner's juke begins. Without a timed juke he dives at once: a delay of 0 would leave him standing.
void TackleFailedBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, TackleFailedState& state) const {
  const ZarnUnit* target = f.Get(state.target);
  // A negative jukeTime means that none is known yet. The flag makes sure the time is taken over
  // once and does not restart the countdown in every tick.
  if (!state.jukeTimeValid && target && target->jukeTime >= 0) {
    state.delay = Max(target->jukeTime, FP_0_01);
    state.jukeTimeValid = true;
  }

  if (state.delay > 0) {
    state.delay -= f.DeltaTime();
    // Until the dive he keeps running at the target. With a jukeTime of 0.3 and ticks of 0.05 that
    // lasts about six ticks; the tick that uses up the delay goes on to the dive.
    if (state.delay > 0) return target ? AIUtil::MoveOrStop(f, unit, target->GetXZPosition()) : unit.StopMovement();
    DiveForRunner(f, unit);
    // Set before the two checks below, which therefore count the tick of the dive as well.
    state.time = TimeUntilRecovered;
    state.timeStand = TimeUntilStandUp;
  }

  if (RunsOut(f, state.timeStand)) unit.PlayAnimation(f, UnitAnimationTrigger::TackleFailedEnd);
  if (RunsOut(f, state.time)) ReleaseLock(f, unit);
}

// ---- Wrestling

void RunStrugglingBehaviour::OnStop(Frame&, ZarnUnit&, RunStruggleState* state) const {
  if (!state) return;
  // Lets the next struggle show its effect at once.
  state->struggleVfxCooldown = 0;
  state->target = {};
}

void RunStrugglingBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, RunStruggleState& state) const {
  const ZarnUnit* target = f.Get(state.target);
  if (!target) return;
  const FPVector2 own = unit.GetXZPosition(), other = target->GetXZPosition();
  // Aims at a point 0.5 from the target on the unit's own side. From (0, 0) with the target at (2,
  // 0) that is (1.5, 0), so he closes in. With the target at (0.3, 0) it is (-0.2, 0), so he backs
  // off.
  unit.intendedDirection = Normalize(other + Normalize(own - other) * FP_0_50 - own);
}

void RunStrugglingBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, RunStruggleState& state) const {
  const ZarnUnit* target = f.Get(state.target);
  ZarnGameData& game = f.GetGameData();
  // Asks the current ball runner, not the stored target, whether the struggle is still on.
  if (!target || !IsStruggling(f, game.GetBallRunner(f))) return ReleaseLock(f, unit);

  unit.PlayAnimation(f, UnitAnimationTrigger::DefenseDelay);
  unit.SetFacingTarget(target->Ref());
  // Sound and effect come together, halfway between the two, and then not again until the cooldown
  // is used up.
  if (state.struggleVfxCooldown <= 0) {
    const FPVector2 own = unit.GetXZPosition(), other = target->GetXZPosition();
    f.Raise<EventPlaySfx>(Sfxs::PlayBlock);
    f.Raise<EventSpawnBlockEffect>((own + other) / 2, Normalize(own - other));
    state.struggleVfxCooldown = game.matchData->struggleVfxCooldown;
  } else {
    state.struggleVfxCooldown -= f.DeltaTime();
  }
  unit.AttemptToMove(f, unit.intendedDirection, false);
}

// ---- On the ground

void TackledBehaviour::OnStart(Frame& f, ZarnUnit& unit, TackledState& state) const {
  ZarnGameData& game = f.GetGameData();
  // Set before the early return below, so that a tackler who only cheers gets up on time too.
  state.time = game.sackedQB ? SackedRecoveryTime : RecoveryTime;
  // After a sack the tackler's movement is not stopped and no tackle animation is played; the
  // defence's crowd cheers instead.
  if (unit.fallenType == FallenType::Tackler && game.sackedQB) {
    f.Raise<EventPlayCheer>(TeamNumber(game.GetDefenseTeamGameData().team), CheerSystem::Medium);
    return;
  }
  unit.StopMovement();
  if (unit.fallenType == FallenType::Tackled) unit.SetTackledAnimation(f, f.Get(game.currentState.runnerTackler));
  if (unit.fallenType == FallenType::Tackler) unit.PlayAnimation(f, UnitAnimationTrigger::Tackle);
}

void TackledBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, TackledState& state) const {
  state.time -= f.DeltaTime();
  // Ends the fall by changing the unit's fallen type; there is no lock to release. The time stays
  // at or below 0, so this repeats for as long as the behaviour keeps running.
  if (state.time <= 0) unit.Fallen(FallenType::None);
}

}  // namespace Kalvon::ZarnVorda
