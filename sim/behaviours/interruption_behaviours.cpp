/*
 * Holds a unit back after a hit, a deception or a slow reaction, and steers a deep defender. The
 * first three behaviours are locks: a countdown in their state is worked down in the action phase
 * and ends in ReleaseLock. Stun subtracts the tick before it tests the time, while the other two
 * test first and so last one tick longer for the same time. The last behaviour holds no lock: its
 * decision phase stores a target, and its action phase moves towards it.
 */
#include "sim/behaviours/interruption_behaviours.h"

#include "sim/behaviours/ai_util.h"
#include "sim/rules/constants_data.h"

namespace Kalvon::ZarnVorda {

// ---- Stunned: pushed away, with the eyes on where he was hit

void StunBehaviour::OnStart(Frame& f, ZarnUnit& unit, StunState& state) const {
  const StunParameters& stun = unit.stunParameters;
  state.time = stun.stunDuration;
  FPVector2 position = unit.GetXZPosition();
  FPVector2 away = Normalize(position - stun.positionSource);
  // The push has its own duration apart from the stun's, so the unit can come to rest while still
  // stunned.
  unit.GoToPositionInTime(position + away * stun.pushDistance, stun.pushDuration);
  bool hasAnimation = state.animationOverride != UnitAnimationTrigger::None;
  unit.PlayAnimation(f, hasAnimation ? state.animationOverride : UnitAnimationTrigger::Stun);
  unit.SetFacingPosition(position);
}

void StunBehaviour::OnStop(Frame&, ZarnUnit& unit, StunState*) const { unit.StopMovement(); }

void StunBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, StunState& state) const {
  ZarnGameData& game = f.GetGameData();
  const GameState& play = game.currentState;
  state.time -= f.DeltaTime();
  bool touchdown = play.gamePhase == GamePhase::DeadBall && play.stopType == StopPlayType::Touchdown;
  // A touchdown ends the stun early, whatever time is left.
  if (state.time > 0 && !touchdown) return;
  ReleaseLock(f, unit);
  unit.Fallen(FallenType::None);
  game.AssignPlayersTargets(f);
}

// ---- Deceived: runs the other way than the ball runner

void DeceivedBehaviour::OnStart(Frame& f, ZarnUnit& unit, DeceivedState& state) const {
  const ZarnUnit* runner = f.GetGameData().GetBallRunner(f);
  if (!runner) return;
  state.time = f.Globals().constants->fooledTime;
  // Taken once at the start, so later turns of the runner do not change the way he is fooled into.
  state.initialDirection = -runner->intendedDirection;
  unit.SetFacing(FacingState::Movement);
}

void DeceivedBehaviour::OnStop(Frame&, ZarnUnit& unit, DeceivedState*) const { unit.SetFacing(FacingState::None); }

void DeceivedBehaviour::OnGameDataCurrentStateChange(Frame& f, ZarnUnit& unit, DeceivedState&) const {
  if (f.GetGameData().currentState.gamePhase != GamePhase::PlayResolution) ReleaseLock(f, unit);
}

void DeceivedBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, DeceivedState& state) const {
  if (state.time <= 0) return ReleaseLock(f, unit);
  unit.AttemptToMove(f, state.initialDirection);
  state.time -= f.DeltaTime();
}

// ---- Late to react: goes on with what he was doing

void ReactionDelayBehaviour::OnStart(Frame&, ZarnUnit&, ReactionDelayState& state) const { state.time = state.delay; }

void ReactionDelayBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, ReactionDelayState& state) const {
  // Runs before the time is tested, so the unit is still carried on in the tick that releases the
  // lock.
  if (unit.movement.IsMoving()) {
    unit.AttemptToMove(f, unit.intendedDirection);
  } else {
    unit.StopMovement();
  }
  if (state.time <= 0) return ReleaseLock(f, unit);
  state.time -= f.DeltaTime();
}

// ---- Prevent: the deep safety lets nobody get behind him

void PreventBehaviour::OnStart(Frame&, ZarnUnit& unit, PreventState&) const { unit.SetFacing(FacingState::Ball); }

void PreventBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, PreventState& state) const {
  constexpr int PREVENT_DEPTH = 35;  // yards behind the line
  const FP depth = f.YardsToFieldUnits(PREVENT_DEPTH);
  const FP attack = AIUtil::GetEndzoneDirection(f, false);
  const FPVector2 post = {AIUtil::GetBallTarget(f).x, AIUtil::GetSrimmageOffsetY(f, unit, depth)};

  const ZarnUnit* threat = f.Get(AIUtil::GetMostDangerousOffensiveUnit(f));
  if (!threat) {
    state.targetPosition = post;
    return;
  }
  const FPVector2 position = threat->GetXZPosition();
  // The comparison flips with the sign of attack, so one test serves both directions of play.
  if ((attack > 0) == (post.y < position.y)) {  // he is past the post already
    state.targetPosition = position;
    return;
  }
  // The nearer he comes, the more the safety shades towards him.
  const FP nearness = Clamp(FP(1) - attack * (post.y - position.y) / depth, 0, 1);
  // With attack 1, a depth of 35, the post at y 40 and the threat at y 12, nearness is 1 - 28 / 35
  // = 0.2, so x moves a fifth of the way towards him. A threat a full depth or more short of the
  // post gives 0. The y stays that of the post, because a threat past it was handled above.
  state.targetPosition = {Lerp(post.x, position.x, nearness),
                          attack > 0 ? Max(post.y, position.y) : Min(post.y, position.y)};
}

void PreventBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, PreventState& state) const {
  AIUtil::MoveOrStop(f, unit, state.targetPosition);
}

}  // namespace Kalvon::ZarnVorda
