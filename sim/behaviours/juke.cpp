// The runner's move around a tackler who has missed him.

#include "sim/behaviours/animation_data.h"
#include "sim/behaviours/odds.h"
#include "sim/behaviours/runner_behaviours.h"
#include "sim/rules/list_of_units.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

// As the dot product of unit vectors, -0.75 is an angle of about 139 degrees off the goal
// direction.
constexpr FP JukeDotFrontMin = -FP_0_50 - FP_0_25;  // nobody steps aside for a tackler this far behind him
// 0.30 is about 73 degrees: a sidestep that points closer to the tackler than that is refused.
constexpr FP JukeDotSideMin = FP_0_05 + FP_0_25;    // nor towards the tackler
constexpr FP JukeSpeedForwardModifier = 1 + FP_0_25;

// The pointer is used after FindJukes has returned, so the animation must outlive the list.
struct Candidate {
  const JukeAnimationData* animation;
  FP direction;  // 0: forward, 1: to the side as authored, -1: to the other side
};
constexpr int MaxCandidates = 32;
using Candidates = FixedList<Candidate, MaxCandidates>;

// A tackler straight ahead gives 0 for both sides, and both are allowed. One at 45 degrees gives
// about 0.71 for the side he is on, which is refused, and -0.71 for the other. Without a tackler
// the vector is zero and both tests pass.
bool GetSideValid(FPVector2 toTackler, FPVector2 goalDirection, FP side) {
  if (Dot(goalDirection, toTackler) < JukeDotFrontMin) return false;
  return Dot(Normalize(TurnAlong({side, 0}, goalDirection)), toTackler) <= JukeDotSideMin;
}

Candidates FindJukes(Frame& f, const ZarnUnit& runner, const JukeState& state, FPVector2 goalDirection) {
  const FPVector2 position = runner.GetXZPosition();
  const ZarnUnit* tackler = f.Get(state.jukeTarget);
  const FPVector2 toTackler = tackler ? Normalize(tackler->GetXZPosition() - position) : FPVector2{};
  const PlayField& field = *f.Globals().playField;

  Candidates candidates;
  for (const JukeAnimationData& animation : f.AnimationData()->GetJukeAnimations(state.juke)) {
    // One animation can add two candidates, so the search ends unless two places are free.
    if (candidates.Count() > MaxCandidates - 2) break;
    // Forward jukes skip the tests for tackler and field border; SetJukeAnimation bends their way
    // into the field later.
    if (animation.direction == JukeDirection::Front) {
      candidates.Add({&animation, 0});
      continue;
    }
    for (FP side : {FP(1), FP(-1)}) {
      const FPVector2 motion = animation.TotalMotion();
      const FPVector2 end = position + TurnAlong({motion.x * side, motion.y}, goalDirection);
      if (GetSideValid(toTackler, goalDirection, side) && !field.IsOutOfBounds(f, end)) {
        candidates.Add({&animation, side});
      }
    }
  }
  return candidates;
}

void SetJukeAnimation(Frame& f, ZarnUnit& unit, JukeState& state) {
  const FPVector2 goalDirection = f.GetGameData().GetDirectionToOpponentEndZone(f, unit);
  if (unit.intendedDirection == FPVector2{}) unit.intendedDirection = goalDirection;

  const Candidates candidates = FindJukes(f, unit, state, goalDirection);
  // Cleared before the early return, so that no time from an earlier juke remains when nothing
  // fits.
  unit.jukeTime = 0;
  if (candidates.IsEmpty()) return;
  // A side animation that fits both ways is in the list twice and so counts double: against a
  // forward one of equal weight it is drawn two times in three. A single candidate costs no random
  // draw.
  const Candidate& chosen =
      candidates[RollIndexByWeight(f, candidates.Count(), [&](int i) { return candidates[i].animation->weight; })];
  const JukeAnimationData& animation = *chosen.animation;
  const FP variantTrigger = static_cast<std::int32_t>(state.juke);
  unit.jukeTime = animation.actionTime;
  state.time = animation.duration;

  const FPVector2 position = unit.GetXZPosition();
  if (animation.direction == JukeDirection::Side) {
    // The animation's own motion carries him here. This branch does not set jukeForward, which is
    // what makes the action phase move him as well.
    unit.StopMovement(true);
    unit.PlayMotionAnimation(f, position, goalDirection, animation.motion, animation.trigger, variantTrigger,
                             chosen.direction, true, animation.variantIndex);
    return unit.SetFacingDirection(goalDirection, true);
  }

  // He looks where he was running, and runs where the field does not end.
  unit.SetFacingDirection(unit.intendedDirection, true);
  // Uses the same modifier as the action phase, so the estimated end fits the run: 0.8 seconds at
  // speed 5 give 5 field units. If that end is clamped at the border, the new direction bends
  // towards the clamped point.
  const FP distance = animation.duration * unit.movement.originalSpeed * JukeSpeedForwardModifier;
  const FPVector2 end = f.Globals().playField->ClampPosition(position + unit.intendedDirection * distance);
  unit.intendedDirection = Normalize(end - position);
  state.jukeForward = true;
  unit.PlayAnimation(f, animation.trigger, variantTrigger, 0, true, animation.variantIndex);
}

}  // namespace

void JukeBehaviour::OnStart(Frame& f, ZarnUnit& unit, JukeState& state) const {
  SetJukeAnimation(f, unit, state);
  f.Raise<EventPlaySfx>(Sfxs::PlayMissedTackle);
}

// Without an animation there is no time to wait for: he runs on at once.
void JukeBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, JukeState& state) const {
  if (state.jukeForward) unit.AttemptToMove(f, unit.intendedDirection, JukeSpeedForwardModifier, false);
  state.time -= f.DeltaTime();
  if (state.time <= 0) ReleaseLock(f, unit);
}

}  // namespace Kalvon::ZarnVorda
