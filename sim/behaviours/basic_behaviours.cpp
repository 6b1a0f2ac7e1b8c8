/*
 * Keeps standing units in the right pose and walks others to a point. Standing is worked out anew
 * at the start and in every action phase, so the pose follows the game phase without any notice of
 * a change. Walking sets heading and animation at the start, takes up a changed heading in the
 * decision phase and moves in the action phase. What a walk needs lies in its state, which may be
 * changed while it runs.
 */
#include "sim/behaviours/basic_behaviours.h"

#include "sim/behaviours/ai_util.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr FP TiredStamina = FP_0_05 + FP_0_10;  // share of the unit's own stamina below which it stands tired

bool IsLineman(const ZarnUnit& unit) {
  ZarnPosition role = unit.GetAttributes()->Role();
  return role == ZarnPosition::DLine || role == ZarnPosition::OLine;
}

// With a base stamina of 200 the limit is about 30, however much the unit has left.
bool IsTired(const ZarnUnit& unit) {
  FP stamina = unit.GetAttributes()->GetBaseAttributeValue(UnitAttributeEnum::Stamina);
  return UnitStamina::GetCurrentStamina(unit) < stamina * TiredStamina;
}

// Whoever stands ready for the play. A snapper always has the ball.
UnitAnimationTrigger PreSnapStance(Frame& f, ZarnUnit& unit) {
  ZarnGameData& game = f.GetGameData();
  if (unit.IsBallSnapper(f) || unit.IsLongSnapper(f)) {
    game.GiveBallToUnit(f, unit.Ref(), true);
    return UnitAnimationTrigger::Hold;
  }
  if (unit.IsFieldGoalKicker() || unit.IsKickOffKicker()) return UnitAnimationTrigger::KickerIdle;
  if (IsTired(unit)) return UnitAnimationTrigger::SnapIdleTired;

  // The punting team's line has become the defence, and stands as the offence does on a snap.
  bool standsAsOffense = unit.IsPlayingOffense(f) != (game.OnPunt() && IsLineman(unit));
  // On a punt the two tests swap the stances of the linemen: one on defence gives false != true
  // and stands as offence, one on offence gives true != true and does not. Other units keep their
  // own side's stance.
  return standsAsOffense ? UnitAnimationTrigger::SnapIdleOffense : UnitAnimationTrigger::SnapIdle;
}

void StandIdle(Frame& f, ZarnUnit& unit) {
  const ZarnGameData& game = f.GetGameData();
  const GamePhase phase = game.currentState.gamePhase;
  const bool isHolder = unit.IsHolder();
  if (phase != GamePhase::DeadBall && !isHolder) unit.LookOpponentGoal(f, true);
  unit.StopMovement();

  UnitAnimationTrigger stance = UnitAnimationTrigger::Idle;
  const bool beforeSnap = phase == GamePhase::PreSnap || game.OnMainPhase();
  if (beforeSnap && !game.OnKickoff()) stance = PreSnapStance(f, unit);
  // Comes last so that the holder's pose replaces whatever was chosen above. The comparison relies
  // on the order of the phases. He faces the middle line: at x = 5 towards -x, at x = -5 towards
  // +x.
  if (isHolder && phase <= GamePhase::FieldGoalAttempt) {
    unit.SetFacingDirection({unit.transform.position.x > 0 ? -1 : 1, 0}, true);
    stance = UnitAnimationTrigger::BallHolder;
  }
  unit.PlayAnimation(f, stance);
}

void UpdateHeading(ZarnUnit& unit, const MoveToPositionState& state) {
  if (state.lookTarget.IsNone()) {
    unit.SetFacing(FacingState::Movement);
  } else {
    unit.SetFacingTarget(state.lookTarget);
  }
}

}  // namespace

void IdleBehaviour::OnStart(Frame& f, ZarnUnit& unit, IdleState&) const { StandIdle(f, unit); }
void IdleBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, IdleState&) const { StandIdle(f, unit); }

void MoveToPositionBehaviour::OnStart(Frame& f, ZarnUnit& unit, MoveToPositionState& state) const {
  UpdateHeading(unit, state);
  unit.targetLooker.inverseDirection = state.invertLookDirection;
  bool hasAnimation = state.moveAnimation != UnitAnimationTrigger::None;
  unit.PlayAnimation(f, hasAnimation ? state.moveAnimation : UnitAnimationTrigger::Idle);
}

void MoveToPositionBehaviour::OnStop(Frame&, ZarnUnit& unit, MoveToPositionState* state) const {
  unit.SetFacing(FacingState::None);
  if (state && state->invertLookDirection) unit.targetLooker.inverseDirection = false;
}

// Clearing the flag makes one change turn the unit once. Only the heading is renewed here;
// invertLookDirection and moveAnimation are read at the start.
void MoveToPositionBehaviour::OnUpdateDecisionPhase(Frame&, ZarnUnit& unit, MoveToPositionState& state) const {
  if (state.updateDirection) UpdateHeading(unit, state);
  state.updateDirection = false;
}

void MoveToPositionBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, MoveToPositionState& state) const {
  AIUtil::MoveOrStop(f, unit, state.targetPosition);
}

}  // namespace Kalvon::ZarnVorda
