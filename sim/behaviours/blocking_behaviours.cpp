/*
 * Leads a blocker to his man, or to the place from which he shields a team-mate, until a block
 * begins. The decision phase turns the target, the protected unit and the threat held in
 * BlockUnitState into intendedDirection and, for a pocket, pocketPoint. The action phase reads
 * both, so it depends on a decision made before it. It then tries to block, moves, or holds the
 * pocket. The struggle itself is handed over to UnitBlockManager or, against a defender who is
 * already struggling with a runner, to StartRunStruggle.
 */
#include "sim/behaviours/blocking_behaviours.h"

#include <fmt/format.h>

#include "sim/behaviours/ai_util.h"
#include "sim/behaviours/tackle_behaviours.h"
#include "sim/positions/position.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/match_log.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr FP PredictionDistance = 3;
constexpr FP BlockDistance = 1;
constexpr FP BlockMinDistance = FP_0_20;
constexpr FP BlockAngle = 85;  // degrees between the defender's way and the way to the blocker
constexpr FP PocketPointContactDistance = FP_0_20;

// Leaves before any formatting unless logging is on and the unit has the one archetype that is
// traced. The distance is appended only if one is given.
void LogBehavior(Frame& f, const ZarnUnit& unit, std::string_view text, std::optional<FP> distance = {}) {
  if (!IsLoggingEnabled(f) || unit.GetAttributes()->Archetype() != "OffensiveLinePassProtector") return;
  Helpers::Log(f, fmt::format("[blocker] {}{}", text, distance ? ToString(*distance) : ""));
}

bool OnPickAPlay(Frame& f) { return f.GetGameData().currentState.gamePhase == GamePhase::PickAPlay; }
FPVector2 Direction(const ZarnUnit& from, const ZarnUnit& to) {
  return Normalize(to.GetXZPosition() - from.GetXZPosition());
}

// ---- Where to

// Blockers keep behind the line of scrimmage, the farther outside the deeper.
FPVector2 GetAdjustedDesiredPosition(Frame& f, const ZarnUnit& unit, FPVector2 desired) {
  const FP x = unit.transform.position.x;
  // Grows with the square of the unit's own x, not of the desired one: x = 0 gives 0.33, x = 1
  // gives 0.5, and from x = 2 outwards it stays at 2.
  const FP margin = Clamp(FP_0_50 * x * x, FP_0_33, 2);
  const FP line = f.GetGameData().currentState.loSInitialZPosition;
  // Team 0 plays towards rising z and so stays below the line, the other team above it. With the
  // line at 10 and a margin of 0.5, the limits are 9.5 and 10.5.
  return {desired.x, unit.team.index == 0 ? Min(desired.y, line - margin) : Max(desired.y, line + margin)};
}

// The pocket lies between the passer and the threat, and never opens towards the own goal.
FPVector2 GetPocketPoint(Frame& f, const ZarnUnit& unit, const ZarnUnit& protect, const ZarnUnit* threat) {
  // Without a threat the blocker's own bearing from the passer serves as the direction.
  FPVector2 direction = Direction(protect, threat ? *threat : unit);
  // A threat on the very spot of the passer gives no direction, so the blocker's bearing is used
  // here too.
  if (direction == FPVector2{}) direction = Direction(protect, unit);
  // A backward direction is flattened to the side: for team 0, (0.6, -0.8) becomes (1, 0).
  if (unit.team.index == 0 ? direction.y < 0 : direction.y > 0) direction = Normalize({direction.x, 0});
  // A blocker behind the passer gets the point mirrored to the back, so he need not run through
  // the passer: (0.6, 0.8) becomes (0.6, -0.8).
  if (unit.IsBehindUnit(f, protect)) direction.y = -direction.y;
  return protect.GetXZPosition() + direction * f.Globals().constants->blockerPocketDistance;
}

// Ahead of the protected runner, or a little past the line of scrimmage as long as nobody runs.
FPVector2 GetLanePoint(Frame& f, const ZarnUnit& unit, const ZarnUnit& protect) {
  ZarnGameData& game = f.GetGameData();
  const FP x = protect.transform.position.x;
  // Once play is past PickAPlay the point lies at the depth of the opponent's end zone, in the
  // lane of the protected unit.
  if (!OnPickAPlay(f)) return {x, unit.GetPointToOpponentEndzone(f).y};
  const FP ahead = f.YardsToFieldUnits(f.Globals().constants->noTargetBlockerMaxUpYards);
  return {x, game.GetLineOfScrimmage(f)->transform.position.z + game.GetDirectionToOpponentEndZone(f, unit).y * ahead};
}

// ---- Engaging: only who stands in a defender's way can block him

bool CanBlock(const ZarnUnit& unit, const ZarnUnit& target) {
  // Both must be free and deployed: one blocker holds one defender at a time.
  if (unit.IsBlocking() || target.IsBlocked() || !unit.deployed || !target.deployed) return false;
  const FP distance = unit.DistanceFromUnit(target);
  // Distances from 0.20 to 1 count, both ends included. A blocker straight ahead of the defender
  // is at 0 degrees and can engage; one level with him is at 90 and cannot.
  return distance <= BlockDistance && distance >= BlockMinDistance &&
         Angle(Normalize(target.intendedDirection), Direction(target, unit)) < BlockAngle;
}

// True means that the unit is engaged, whether from now or from before, and that the caller must
// not move it any more in this tick.
bool CheckBlock(Frame& f, ZarnUnit& unit, ZarnUnit& target) {
  if (unit.IsBlocking()) return true;
  if (!f.GetGameData().IsLive() || !CanBlock(unit, target)) return false;  // the whistle may come within a tick
  // A defender in a run struggle is joined there through StartRunStruggle instead of being set up
  // as a new block target.
  if (target.GetCurrentBehaviourType() == &RunStrugglingBehaviour::Class) {
    unit.SetFacing(FacingState::Movement);
    unit.StartRunStruggle(f, target);
  } else {
    unit.unitBlockManager.SetupNewTarget(f, unit, target);
    unit.SetFacingTarget(target.Ref());
  }
  return true;
}

// ---- Moving

void Move(Frame& f, ZarnUnit& unit, const ZarnUnit* protect) {
  // With somebody to protect, the pace is matched to him; otherwise the blocker moves at factor 1.
  const FP speedFactor = protect ? AIUtil::GetPursuitSpeedFactor(f, unit, *protect) : FP(1);
  unit.AttemptToMove(f, unit.intendedDirection, speedFactor);
}

void KeepPocket(Frame& f, ZarnUnit& unit, const ZarnUnit* protect, FPVector2 pocketPoint) {
  const FP distance = Distance(unit.GetXZPosition(), pocketPoint);
  // Without this stop the full-length direction would carry him to and fro across the point.
  if (distance < PocketPointContactDistance) {
    LogBehavior(f, unit, "A - protecting pocket, stopped - ", distance);
    unit.StopMovement();
    // Faces outwards, with his back to the protected unit.
    return protect ? unit.SetFacingDirection(Direction(*protect, unit)) : unit.SetFacing(FacingState::Movement);
  }
  if (!protect) {
    LogBehavior(f, unit, "A - no protect, no target");
    unit.SetFacing(FacingState::Movement);
    return unit.AttemptToMove(f, unit.intendedDirection);
  }
  const bool inPocket = unit.DistanceFromUnit(*protect) < f.Globals().constants->blockerPocketDistance;
  // Close to the passer or in front of him he shuffles in the protection pose; from farther behind
  // he runs with the normal animation.
  if (inPocket || !unit.IsBehindUnit(f, *protect)) {
    LogBehavior(f, unit, "A - moving in the pocket - ", distance);
    unit.SetFacing(FacingState::None);
    unit.PlayAnimation(f, UnitAnimationTrigger::PocketProtection);
    // The false keeps plain running from replacing the PocketProtection animation.
    unit.AttemptToMove(f, unit.intendedDirection, false);
  } else {
    LogBehavior(f, unit, "A - moving to pocket - ", distance);
    unit.SetFacing(FacingState::Movement);
    unit.AttemptToMove(f, unit.intendedDirection);
  }
}

// The kick is up: everybody watches.
void OnFieldGoal(Frame& f, ZarnUnit& unit) {
  const GameState& state = f.GetGameData().currentState;
  // As long as a unit holds the ball nothing changes, not even the movement.
  if (f.Get(state.unitHasBall)) return;
  const FP toBall = f.GetGameData().GetBall(f)->Position().y - unit.transform.position.z;
  // He turns to the ball only if it lies the way he was heading along the field; otherwise his
  // facing stays as it was.
  if (Sign(toBall) == Sign(unit.intendedDirection.y)) unit.SetFacing(FacingState::Ball);
  unit.StopMovement();
}

}  // namespace

void BlockUnitBehaviour::OnStart(Frame& f, ZarnUnit& unit, BlockUnitState& state) const {
  unit.unitBlockManager.ReleaseBlock(f, unit);  // whoever it held when something tore it away
  // Asked once, so the answer holds for as long as this behaviour runs.
  state.keepPocket = unit.positionController.position->KeepPocketAsBlocker(f, unit);
}

void BlockUnitBehaviour::OnStop(Frame&, ZarnUnit& unit, BlockUnitState*) const {
  unit.StopMovement();
  // Takes back the broad radius that BlockStrugglingBehaviour gives a blocker.
  unit.entityPhysics.radius = FP_0_20;
}

// A target goes before the pocket, the pocket before a threat, and a threat before the open lane.
// With neither a target nor a protected unit, intendedDirection stays as it was.
void BlockUnitBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, BlockUnitState& state) const {
  const FPVector2 position = unit.GetXZPosition();
  if (const ZarnUnit* target = f.Get(state.target)) {
    LogBehavior(f, unit, "D - go to target predicted location");
    FPVector2 predicted = unit.PredictPosition(f, *target, PredictionDistance);
    if (OnPickAPlay(f)) predicted = GetAdjustedDesiredPosition(f, unit, predicted);
    unit.intendedDirection = Normalize(predicted - position);
    return;
  }

  const ZarnUnit* protect = f.Get(state.protectTarget);
  if (!protect) return;
  const ZarnUnit* threat = f.Get(state.pocketTarget);
  if (OnPickAPlay(f) && state.keepPocket) {
    LogBehavior(f, unit, "D - go towards pocket");
    // Kept in the state because KeepPocket measures its distance to it in the action phase.
    state.pocketPoint = GetAdjustedDesiredPosition(f, unit, GetPocketPoint(f, unit, *protect, threat));
    unit.intendedDirection = Normalize(state.pocketPoint - position);
  } else if (threat) {
    // The new target takes effect in the next action phase; for this decision he still heads
    // between the two.
    if (CanBlock(unit, *threat)) state.target = state.pocketTarget;
    // Aims for the midpoint: a threat at (0, 4) and a protected unit at (0, 0) send him to (0, 2).
    unit.intendedDirection = Normalize((threat->GetXZPosition() + protect->GetXZPosition()) / 2 - position);
  } else {
    unit.intendedDirection = Normalize(GetLanePoint(f, unit, *protect) - position);
  }
}

void BlockUnitBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, BlockUnitState& state) const {
  const ZarnGameData& game = f.GetGameData();
  if (game.OnFieldGoal() && game.currentState.ballKicked) return OnFieldGoal(f, unit);

  // The old block must be released before CheckBlock, which answers true for any unit that is
  // still blocking and would leave him on the former man.
  if (state.target != state.lastTarget) {
    state.lastTarget = state.target;
    unit.unitBlockManager.ReleaseBlock(f, unit);
  }
  const ZarnUnit* protect = f.Get(state.protectTarget);
  if (ZarnUnit* target = f.Get(state.target)) {
    if (CheckBlock(f, unit, *target)) return;
    unit.SetFacingTarget(target->Ref());
    Move(f, unit, protect);
    LogBehavior(f, unit, "A - moving to target");
  } else if (state.wait) {
    unit.SetFacing(FacingState::None);
    unit.StopMovement();
    // Cleared at once, so each request to wait costs one action update.
    state.wait = false;
  } else if (OnPickAPlay(f) && state.keepPocket) {
    KeepPocket(f, unit, protect, state.pocketPoint);
  } else {
    unit.SetFacing(FacingState::Movement);
    Move(f, unit, protect);
  }
}

}  // namespace Kalvon::ZarnVorda
