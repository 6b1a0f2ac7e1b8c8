// Carrying the ball up the field.

#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/runner_behaviours.h"
#include "sim/behaviours/runner_data.h"
#include "sim/behaviours/runner_pathfinding.h"
#include "sim/rules/match_type.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr FP DistanceRunForward = FP_0_50;  // this near to the side line or level with his target he runs straight on

// Where a dive for the end zone may begin, and how near an opponent must be.
constexpr FP MinYardsFromEndzoneToAnticipated = 3;
constexpr FP MaxYardsFromEndzoneToAnticipated = 6;
// Compared with positions directly, so it is in field units, unlike the two limits above, which
// are in yards.
constexpr FP OpponentNearby = 1 + FP_0_50;

// Runs at the end of the behaviour and again in every tick of a struggle, so it has to bear
// repetition: it sets plain values and reads speed and dash time afresh from the unit.
void StopDash(Frame& f, ZarnUnit& unit, BallRunnerState& state) {
  state.useTackleResistance = false;
  state.dashLerp = 0;
  state.dashPhase = 0;
  state.dashTime = unit.GetMutableAttributeValue(UnitAttributeEnum::DashTime);
  state.currentSpeed = unit.GetMutableAttributeValue(UnitAttributeEnum::Speed);
  f.Raise<EventToggleDashEffect>(false, unit.Ref(), FP(0));
}

// Only the colour of his dash tells it.
StrengthTier StrengthTierOf(const ZarnUnit& unit) {
  // The limits belong to the upper tier: 79 is Weak, 80 and 119 are Normal, 120 is Strong.
  const FP strength = unit.GetRevertedMutableAttributeValue(UnitAttributeEnum::StrengthSkill);
  return strength < 80 ? StrengthTier::Weak : strength < 120 ? StrengthTier::Normal : StrengthTier::Strong;
}

// In some match types every tackle is evaded.
bool AlwaysEvades(Frame& f) {
  const UnitInteractionsOdds& odds = f.Globals().matchTypeData->InteractionsOdds();
  return odds.GetInteractionOdds(f, Interaction::Tackle)[0].rating >= 100 &&
         odds.GetInteractionOdds(f, Interaction::TackleStrength)[0].rating >= 100;
}

// Units of either team count, his own blockers included; only the runner himself and those behind
// him are passed over.
bool SeesAnybodyAhead(Frame& f, const ZarnUnit& runner) {
  const FPVector2 position = runner.GetXZPosition();
  const FP visionRadius = f.Globals().runnerData->GetDefinition(f, runner).visionRadius;
  for (const ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (&unit == &runner || unit.IsBehindPosition(f, position, runner.team)) continue;
    if (IsWithin(position, unit.GetXZPosition(), visionRadius)) return true;
  }
  return false;
}

bool OnAnticipatedTouchdown(Frame& f, const ZarnUnit& runner) {
  const FP yards = runner.YardsFromOpponentGoal(f);
  if (yards < MinYardsFromEndzoneToAnticipated || yards > MaxYardsFromEndzoneToAnticipated) return false;
  // He must run more towards the goal than across the field. With a goal direction of 1, a heading
  // of (0.6, 0.8) passes, as 0.8 exceeds about 0.707, and (0.8, 0.6) does not. This relies on
  // intendedDirection having length one.
  if (runner.intendedDirection.y * runner.GetZDirectionToGoal(f) <= SinDegrees(45)) return false;

  const EntityRefOf<Team> opponents = f.GetGameData().GetOpponentTeam(runner.team);
  for (const ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (unit.team != opponents || !unit.deployed) continue;
    if (IsWithin(runner.GetXZPosition(), unit.GetXZPosition(), OpponentNearby)) return true;
  }
  return false;
}

}  // namespace

void BallRunnerBehaviour::OnStart(Frame& f, ZarnUnit& unit, BallRunnerState& state) const {
  state.path.Reset();
  state.pathfindingFirstTime = true;
  state.dashTime = unit.GetMutableAttributeValue(UnitAttributeEnum::DashTime);
  state.currentSpeed = unit.GetMutableAttributeValue(UnitAttributeEnum::Speed);
  state.startTime = f.Globals().simulationTime;
  unit.intendedDirection = f.GetGameData().GetDirectionToOpponentEndZone(f, unit);
  unit.SetFacing(FacingState::Movement);
  if (AlwaysEvades(f)) unit.unitTackle.canBeTackled = false;
  f.Raise<EventToggleDashEffect>(true, unit.Ref(), FP(static_cast<int>(StrengthTierOf(unit))));
}

void BallRunnerBehaviour::OnStop(Frame& f, ZarnUnit& unit, BallRunnerState* state) const {
  // Without a state there is no dash to reset, but the facing must be released all the same.
  if (state) {
    StopDash(f, unit, *state);
    state->tackleInteraction = TackleInteractionType::None;
  }
  unit.SetFacing(FacingState::None);
}

void BallRunnerBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, BallRunnerState& state) const {
  state.targetPoint = RunnerPathfinding::GetNextPoint(f, unit, state.pathfindingFirstTime);
  state.pathfindingFirstTime = false;

  const FPVector2 position = unit.GetXZPosition();
  FPVector2 direction = Normalize(state.targetPoint - position);
  // A heading with no sideways part leaves the last side in place.
  if (direction.x != 0) state.direction = Whole(Sign(direction.x));

  const FPVector2 edge = f.Globals().playField->GetClosestEdgeWithoutBorder(f, position);
  const bool reachesEdge = IsWithin(position, edge, DistanceRunForward);
  const bool reachesTarget = Abs(state.targetPoint.y - position.y) <= DistanceRunForward;
  // With somebody ahead he swerves harder: (0.6, 0.8) becomes (1, 0.8), about (0.78, 0.62) once
  // normalized. If he was heading straight, he turns towards the nearest edge.
  if (SeesAnybodyAhead(f, unit)) direction.x = Sign(direction.x != 0 ? direction.x : edge.x - position.x);
  // Comes after the swerve and changes y alone. Level with his target, y would be close to 0 and
  // he would run across the field; the full goal direction keeps him moving forward.
  if (reachesEdge || reachesTarget) direction.y = unit.GetZDirectionToGoal(f);
  unit.intendedDirection = Normalize(direction);
}

void BallRunnerBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, BallRunnerState& state) const {
  const bool struggles = state.tackleInteraction == TackleInteractionType::High;
  // The dive is tried before the score, and not during a struggle. If another lock holds the unit
  // or the pool is full, LockInto returns null and he simply runs on.
  if (!struggles && OnAnticipatedTouchdown(f, unit) &&
      LockInto<AnticipatedTouchdownState>(f, unit, "anticipated touchdown")) {
    return;
  }
  if (f.GetGameData().IsPlayerOverOpponentEndZone(f, unit)) {
    return f.Signal(&MatchSystem::Score, StopPlayType::Touchdown, unit.team, &unit);
  }

  FP speedFactor = 1;
  if (struggles) {
    speedFactor = unit.GetArchetypeData(f).runStruggleSpeedDebuff;
    // Puts currentSpeed back to the plain Speed, so that the struggle's factor is not applied to a
    // dash speed.
    StopDash(f, unit, state);
    unit.PlayAnimation(f, UnitAnimationTrigger::OffenseDelay);
  } else if (state.struggled) {
    f.Raise<EventOnTackleFailed>(state.tackler, unit.Ref(), TackleFailType::Break);
    f.Signal(&MatchSystem::OnBrokenTackle, f.Get(state.tackler), unit);
    unit.PlayAnimation(f, UnitAnimationTrigger::Idle);
  }
  // Keeps this tick's answer for the next one. The broken tackle is therefore announced once, in
  // the first tick after the struggle in which he still runs; later ticks find false here.
  state.struggled = struggles;
  unit.AttemptToMove(f, unit.intendedDirection, speedFactor, state.currentSpeed, !struggles);
}

}  // namespace Kalvon::ZarnVorda
