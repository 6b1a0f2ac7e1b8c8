// The scorer dances, his team-mates run to him, everybody else strikes a pose.

#include "sim/behaviours/ball.h"
#include "sim/behaviours/end_of_play_behaviours.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

// Upper bound of the random wait after a field goal, in seconds.
constexpr FP MaxPoseDelay = FP_0_33;
constexpr FP MaxRunDelay = FP_0_50;
// Three times 0.2 makes a run of 0.6 seconds.
constexpr FP DanceRunTime = FP_0_20 * 3;  // before the second part of Touchdown3
constexpr FP LeastDistanceToCorner = 2;

// Distances to the scorer
constexpr FP TooClose = 1.5_fp;
// A team-mate between TooClose and this distance stops and poses beside the scorer.
constexpr FP Close = 2;
// A team-mate farther away than this does not run to the scorer: he poses or runs on towards the
// goal.
constexpr FP Far = 6;

// Sets the type to Static as well as playing the pose, so later action phases only turn the unit
// to the scorer and no new pose is drawn.
void ChangeToStaticCelebration(Frame& f, ZarnUnit& unit, CelebrateState& state, bool closeToTargetUnit) {
  using enum UnitAnimationTrigger;
  constexpr UnitAnimationTrigger Poses[] = {VictoryStatic1, VictoryStatic2, VictoryStatic3};
  constexpr UnitAnimationTrigger PosesNextToScorer[] = {VictoryStatic1, VictoryStatic3};
  unit.StopMovement();
  state.celebrationType = CelebrationType::Static;
  // The upper bound of NextInt is exclusive: (0, 2) gives index 0 or 1 for the two poses beside
  // the scorer, (0, 3) gives 0 to 2 for the full set.
  unit.PlayAnimation(f, closeToTargetUnit ? PosesNextToScorer[f.RNG().NextInt(0, 2)] : Poses[f.RNG().NextInt(0, 3)]);
}

// Who holds the ball has scored, when nobody else is known to.
ZarnUnit* GetScorer(Frame& f) {
  GameState& state = f.GetGameData().currentState;
  if (ZarnUnit* scorer = f.Get(state.touchdownUnit)) return scorer;
  if (ZarnUnit* holder = f.Get(state.unitHasBall)) return holder;
  ZarnUnit* carrier = f.GetGameData().GetBallCarrier(f);
  // Stored because RunToScorer and the static pose look the scorer up in touchdownUnit.
  if (carrier) state.touchdownUnit = carrier->Ref();
  return carrier;
}

// Picks one of two dances by a coin toss. Both need a spot on the middle line of the end zone, and
// Celebrate carries the dance on from the type and destination set here.
void StartScorerDance(Frame& f, ZarnUnit& unit, CelebrateState& state) {
  const FPVector2 position = unit.GetXZPosition();
  const PlayField& field = *f.Globals().playField;
  // Keeps the spot at least 2 from either side of the field. With a right edge at 25, a scorer at
  // x = 24.5 gets 23, and Touchdown1 then adds 0.5 outwards for 23.5.
  const FP x = Clamp(position.x, field.BottomLeftCorner().x + LeastDistanceToCorner,
                     field.TopRightCorner().x - LeastDistanceToCorner);
  // Points to the nearer side, taking x = 0 as the middle; a scorer exactly there goes to the
  // negative side.
  const FP outwards = position.x > 0 ? 1 : -1;
  const FP z = unit.OpponentGoalMiddlePositionOnZ(f);

  if (f.RNG().NextInt(0, 2) == 1) {
    state.celebrationType = CelebrationType::Touchdown3;
    unit.PlayAnimation(f, UnitAnimationTrigger::Touchdown3Start);
    // Close to the border the run goes inwards instead, so that it does not carry him off the
    // field.
    state.destination = {x + (unit.CloseToFieldBorder(f, 3) ? -outwards : outwards), z};
    // Celebrate runs along this direction for DanceRunTime and does not check the destination, so
    // the direction has to be set here.
    unit.intendedDirection = Normalize(state.destination - position);
  } else {
    state.celebrationType = CelebrationType::Touchdown1;
    state.destination = {x + FP_0_50 * outwards, z};
    unit.movement.GoToPosition(state.destination, unit.transform);
  }
  f.Raise<EventSpawnCelebrationEffect>(position);
}

void StartTouchdownCelebration(Frame& f, ZarnUnit& unit, CelebrateState& state) {
  const ZarnUnit* scorer = GetScorer(f);
  const UnitAnimationTrigger animation = unit.unitAnimator.animTrigger;
  // A unit already in one of these animations gets neither a new animation nor a run here, even if
  // it is the scorer.
  if (animation == UnitAnimationTrigger::Touchdown2 || animation == UnitAnimationTrigger::Touchdown4) {
    state.celebrationType = CelebrationType::Touchdown2;
  } else if (scorer != &unit) {
    state.celebrationType = CelebrationType::GoToTarget;
    // A random wait for each team-mate, so that they don't all turn to the scorer in the same
    // tick.
    state.offset = f.RNG().NextFP(0, MaxRunDelay);
  } else {
    StartScorerDance(f, unit, state);
  }
}

FPVector2 DirectionToGoal(Frame& f, const ZarnUnit& unit) { return {0, unit.GetZDirectionToGoal(f)}; }

// The scorer counts too, as does any other unit of the same team within a distance of 1.
bool IsTeamMateNearby(Frame& f, const ZarnUnit& unit) {
  for (const ZarnUnit& other : f.All<ZarnUnit>()) {
    if (&other != &unit && other.team == unit.team && IsWithin(other.GetXZPosition(), unit.GetXZPosition(), 1)) {
      return true;
    }
  }
  return false;
}

// Decides anew in each action phase by the distance to the scorer, until a pose or the far run
// changes the type and ends these calls.
void RunToScorer(Frame& f, ZarnUnit& unit, CelebrateState& state) {
  const ZarnUnit* scorer = f.Get(f.GetGameData().currentState.touchdownUnit);
  if (!scorer) return ChangeToStaticCelebration(f, unit, state, false);
  const FPVector2 way = scorer->GetXZPosition() - unit.GetXZPosition();
  const FP distance = Length(way);
  // Past the middle of the end zone nobody runs on, whatever the distance; it only selects the set
  // of poses.
  if (unit.OverMidOpponentEndZone(f)) return ChangeToStaticCelebration(f, unit, state, distance < Close);

  // Backs away from the scorer, to leave him room. The type stays, so the next action phase
  // measures again.
  if (distance < TooClose) return unit.AttemptToMove(f, -Normalize(way));
  if (distance > TooClose && distance < Close) return ChangeToStaticCelebration(f, unit, state, true);
  if (distance > Far) {
    // Both outcomes change the type, so the coin is tossed once and not in every tick.
    if (f.RNG().NextInt(0, 2) == 0) return ChangeToStaticCelebration(f, unit, state, false);
    state.celebrationType = CelebrationType::DynamicFarFromTarget;
    return unit.PlayAnimation(f, UnitAnimationTrigger::Victory2);
  }
  // Somebody of the team already stands here: posing now keeps the runners from pushing into one
  // another.
  if (distance != Far && IsTeamMateNearby(f, unit)) return ChangeToStaticCelebration(f, unit, state, true);
  unit.PlayAnimation(f, UnitAnimationTrigger::Victory1);
  unit.AttemptToMove(f, Normalize(way), false);
}

void Celebrate(Frame& f, ZarnUnit& unit, CelebrateState& state) {
  switch (state.celebrationType) {
    case CelebrationType::Touchdown1:
      // Either sign of arrival will do, since the movement may end short of the destination, for
      // instance at 0.3 from it.
      if (!unit.movement.IsMoving() || Distance(unit.GetXZPosition(), state.destination) < FP_0_20) {
        unit.PlayAnimation(f, UnitAnimationTrigger::Touchdown1);
      }
      return;
    case CelebrationType::Touchdown3:
      // Measured from startTime, which OnStart sets before it chooses the dance.
      if (f.Globals().simulationTime - state.startTime >= DanceRunTime) {
        unit.PlayAnimation(f, UnitAnimationTrigger::Touchdown3End);
        unit.StopMovement();
      } else {
        unit.movement.MoveDirection(unit.intendedDirection, 1, unit.GetMutableAttributeValue(UnitAttributeEnum::Speed));
      }
      return;
    case CelebrationType::Static:
      if (const ZarnUnit* scorer = f.Get(f.GetGameData().currentState.touchdownUnit)) {
        unit.SetFacingPosition(scorer->GetXZPosition());
      }
      return;
    case CelebrationType::GoToTarget:
      return RunToScorer(f, unit, state);
    case CelebrationType::DynamicFarFromTarget:
      // The run to the goal ends in a pose at the middle of the end zone.
      if (unit.OverMidOpponentEndZone(f)) return ChangeToStaticCelebration(f, unit, state, false);
      return unit.AttemptToMove(f, DirectionToGoal(f, unit), false);
    default:
      // A type without a case of its own, such as Touchdown2, becomes a static pose on its first
      // pass here.
      return ChangeToStaticCelebration(f, unit, state, false);
  }
}

}  // namespace

void CelebrateBehaviour::OnStart(Frame& f, ZarnUnit& unit, CelebrateState& state) const {
  state.startTime = f.Globals().simulationTime;
  const StopPlayType stopType = f.GetGameData().currentState.stopType;
  if (stopType == StopPlayType::Touchdown) {
    StartTouchdownCelebration(f, unit, state);
  } else if (stopType == StopPlayType::Tackle && !f.GetGameData().sackedQB) {
    unit.StopMovement();
  } else {
    if (stopType == StopPlayType::FieldGoal) {
      f.Raise<EventSpawnCelebrationEffect>(unit.GetXZPosition());
      state.offset = f.RNG().NextFP(0, MaxPoseDelay);
    }
    ChangeToStaticCelebration(f, unit, state, false);
  }
  unit.SetFacing(FacingState::Movement);
}

void CelebrateBehaviour::OnStop(Frame&, ZarnUnit& unit, CelebrateState*) const {
  unit.SetFacing(FacingState::None);
  unit.StopMovement();
}

void CelebrateBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, CelebrateState& state) const {
  ZarnGameData& game = f.GetGameData();
  // While the wait lasts nothing below runs. The tick that brings the offset to 0 or less goes
  // straight on to the celebration: 0.05 left with a tick of 0.1 ends the wait at once.
  if (state.offset > 0) {
    if (state.celebrationType == CelebrationType::GoToTarget) {
      // A runner keeps his last direction during the wait, so he doesn't freeze on the spot. With
      // a zero direction he heads for the goal.
      const bool knowsWhere = unit.intendedDirection != FPVector2{};
      unit.AttemptToMove(f, knowsWhere ? unit.intendedDirection : DirectionToGoal(f, unit));
    }
    state.offset -= f.DeltaTime();
    if (state.offset > 0) return;
  }

  // Comes before the other cases, so the thrower poses whatever OnStart has chosen for him. The
  // ball must exist here, as its pointer is used unchecked.
  if (game.GetBall(f)->thrower == unit.Ref()) {
    unit.StopMovement();
    state.celebrationType = CelebrationType::Static;
    return unit.PlayAnimation(f, UnitAnimationTrigger::VictoryQB1);
  }
  const GameState& play = game.currentState;
  // The ball changed sides during the play and this unit holds it. A change on downs doesn't
  // count.
  if (unit.HasTheBall(f) && play.switchTeamsDuringPlay && !play.onTurnOverOnDowns) {
    return unit.PlayAnimation(f, UnitAnimationTrigger::VictoryCB1);
  }
  Celebrate(f, unit, state);
}

}  // namespace Kalvon::ZarnVorda
