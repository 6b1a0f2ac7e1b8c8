/*
 * Takes exhausted units off the field and lets the losers show defeat after a short random wait.
 * Both behaviours count a timer in their state down by the tick's time.
 */
#include "sim/behaviours/end_of_play_behaviours.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr FP DestroyEntityTime = 2;
constexpr FP FadeOutStartTime = 1;
constexpr FP FadeOutDuration = 0.75_fp;
constexpr FP MaxDefeatDelay = FP_0_50;

}  // namespace

// ---- Out of stamina

void DeadBehaviour::OnStart(Frame& f, ZarnUnit& unit, DeadState& state) const {
  state.time = DestroyEntityTime;
  if (unit.HasATeam()) unit.SetInactive(f);
  if (!unit.KeepLastAnimation()) unit.PlayAnimation(f, UnitAnimationTrigger::TiredIdle);
  // Follows SetInactive, so targets and sides are assigned anew with this unit already out of
  // play.
  f.GetGameData().AssignPlayersTargets(f);
  f.GetGameData().AssignRunningBackSides(f);
}

void DeadBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit&, DeadState& state) const { state.time -= f.DeltaTime(); }

void DeadBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, DeadState& state) const {
  // The flag keeps the event to one per unit. Starting with 1 second left, the fade of 0.75 ends
  // before the unit is destroyed.
  if (!state.deadEvent && state.time <= FadeOutStartTime) {
    state.deadEvent = true;
    f.Raise<EventFadeOutZranUnit>(unit.Ref(), FadeOutDuration);
  }
  if (state.time <= 0) {
    // Its own cleanup needs the unit alive, so Destroy comes last.
    unit.OnDestroy(f);
    f.Destroy(&unit);
  }
}

// ---- Conceded or lost

void DefeatBehaviour::OnStart(Frame& f, ZarnUnit& unit, DefeatState& state) const {
  state.offset = f.RNG().NextFP(0, MaxDefeatDelay);
  unit.StopMovement();
}

void DefeatBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, DefeatState& state) const {
  if (state.offset > 0) state.offset -= f.DeltaTime();
  if (state.offset <= 0) unit.PlayAnimation(f, UnitAnimationTrigger::Defeat);
}

}  // namespace Kalvon::ZarnVorda
