// The dive for the end zone.

#include "sim/behaviours/runner_behaviours.h"

namespace Kalvon::ZarnVorda {
namespace {

// The nearer the border, the smaller the sideways share of the jump, so that he doesn't leave the
// field before his time is up.
constexpr FP MinDistanceToBorder = 2;  // nearer to a side line he jumps the straighter the nearer it is
constexpr FP JumpAnimTime = 1;
constexpr FP JumpMaxDistance = 2 - FP_0_20;

}  // namespace

// Tackles are off from the first moment of the dive, and OnStop has to turn them on again.
// Direction and speed are fixed here, so later input can't bend the jump.
void AnticipatedTouchdownBehaviour::OnStart(Frame& f, ZarnUnit& unit, AnticipatedTouchdownState& state) const {
  unit.SetFacing(FacingState::Movement);
  unit.unitTackle.canBeTackled = false;
  f.GetGameData().currentState.touchdownUnit = unit.Ref();

  state.jumpDirection = unit.intendedDirection;
  if (unit.CloseToFieldBorder(f, MinDistanceToBorder)) {
    // The sideways part shrinks with the distance: 1 unit from the line gives 1 / 2 = 0.5 and so x
    // = 0.125 to the side he was heading for, while on the line itself x is 0 and he jumps
    // straight at the goal.
    FP x = Lerp(0, Sign(unit.intendedDirection.x) * FP_0_25, unit.DistanceToClosestBorder(f) / MinDistanceToBorder);
    state.jumpDirection = Normalize({x, unit.GetZDirectionToGoal(f)});
  }
  state.startTime = f.Globals().simulationTime;
  // 1.8 units in 1 second, so the speed is 1.8.
  state.jumpSpeed = JumpMaxDistance / JumpAnimTime;
  unit.PlayAnimation(f, UnitAnimationTrigger::Touchdown2);
  f.Raise<EventPlaySfx>(Sfxs::PlayPlayerDiveTD);
}

void AnticipatedTouchdownBehaviour::OnStop(Frame&, ZarnUnit& unit, AnticipatedTouchdownState*) const {
  unit.unitTackle.canBeTackled = true;
  unit.SetFacing(FacingState::None);
}

// The touchdown counts wherever the jump ends.
void AnticipatedTouchdownBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit,
                                                        AnticipatedTouchdownState& state) const {
  if (f.Globals().simulationTime - state.startTime < JumpAnimTime) {
    return unit.AttemptToMove(f, state.jumpDirection, 1, state.jumpSpeed, false);
  }
  // The behaviour can still be updated after the whistle, and without this test each further
  // update would signal the score again.
  if (f.GetGameData().currentState.gamePhase == GamePhase::DeadBall) return;
  unit.StopMovement();
  f.Raise<EventSpawnCelebrationEffect>(unit.GetXZPosition());
  f.Signal(&MatchSystem::Score, StopPlayType::Touchdown, unit.team, &unit);
}

}  // namespace Kalvon::ZarnVorda
