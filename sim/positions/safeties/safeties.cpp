/*
 * Decides what a safety does in each phase of a play. InitUnit compares where he stands with the
 * default place of the central linebacker and stores the answer in frontPlacement; the pick-a-play
 * phase reads it to choose between OnFront and OnBackfield. Archetypes that mark a man go through
 * GoToTarget, which asks GetCoverTarget for him and falls back on OnCoverTargetNotFound. A forward
 * step has to come before InitUnit, because the placement is taken from where he stands at that
 * moment.
 */
#include "sim/positions/safeties/safeties.h"

#include "sim/behaviours/ai_util.h"
#include "sim/positions/man_cover.h"
#include "sim/positions/position_moves.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/field_areas.h"
#include "sim/units/unit_attributes.h"
#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {

namespace {

bool IsRunningBack(const ZarnUnit& unit) { return unit.GetAttributes()->Role() == ZarnPosition::ORunningBack; }
bool IsReceiverOrBack(const ZarnUnit& unit) {
  return IsRunningBack(unit) || unit.GetAttributes()->Role() == ZarnPosition::OWideReceiver;
}

// The behaviour is checked before its state is read as CoverManState. A target that no longer
// resolves counts as none, so GoToTarget then looks for a new man.
bool HasCoverTarget(Frame& f, const ZarnUnit& unit) {
  if (!IsMarking(unit)) return false;
  const CoverManState* state = f.Get<CoverManState>(unit.behaviourController.behaviourState);
  return state && f.Get(state->coverState.target);
}

// Towards the line of scrimmage, on scrimmage plays only.
void StepForward(Frame& f, ZarnUnit& unit) {
  if (!f.GetGameData().OnSnap()) return;
  const FP offset = f.Globals().constants->safetyPassRusherFrontOffset;
  FPVector3& position = unit.transform.position;
  // Team 0 adds the offset to z and the other team subtracts it, so one constant serves both
  // directions of play. The height is reset to 0.
  position = {position.x, 0, position.z + (unit.team.index == 0 ? offset : -offset)};
}

}  // namespace

void Safety::OnInit(Frame& f, ZarnUnit& unit) const {
  FamilyOf::OnInit(f, unit);
  // Virtual, so an archetype's own start position is stored here as well.
  InitUnit(f, unit);
}

void Safety::OnPreSnapStart(Frame& f, ZarnUnit& unit) const { InitUnit(f, unit); }

void Safety::InitUnit(Frame& f, ZarnUnit& unit) const {
  SFState* state = StateOf(f, unit);
  const Coach* coach = unit.GetCoach(f);
  // Without a state or a coach the placement keeps its former value.
  if (!state || !coach) return;
  const FPVector2 spot = coach->LineRelativeToFieldPosition(f, f.Globals().fieldAreasData->CentralLBDefaultPos());
  state->frontPlacement = !unit.IsBehindPosition(f, spot, coach->team);
}

void Safety::OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const {
  const SFState* state = StateOf(f, unit);
  if (!state) return;
  state->frontPlacement ? OnFront(f, unit) : OnBackfield(f, unit);
}

// The man he already covers is checked first, so a nearer one does not make him switch.
// GetCoverTarget is asked again on each call for as long as he has nobody.
void Safety::GoToTarget(Frame& f, ZarnUnit& unit) const {
  if (HasCoverTarget(f, unit)) return;
  if (const ZarnUnit* target = GetCoverTarget(f, unit)) return CoverUnit(f, unit, target);
  OnCoverTargetNotFound(f, unit);
}

void Safety::OnCoverTargetNotFound(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, TackleUnitBehaviour::Class);
}

void Safety::CoverZone(Frame& f, ZarnUnit& unit) const { unit.ChangeBehaviour(f, CoverZoneBehaviour::Class); }

// ---- Free safety

void SafetyFreeSafety::InitUnit(Frame& f, ZarnUnit& unit) const {
  Safety::InitUnit(f, unit);
  // Taken again at every pre-snap start, so the spot belongs to the current play.
  if (SFreeSafetyState* own = ArchetypeStateOf(f, unit)) own->startPosition = unit.GetXZPosition();
}

// Distances count from the start position, not from where he has moved since. Testing the closest
// man alone is enough: if he is outside the radius, so is everyone else.
const ZarnUnit* SafetyFreeSafety::GetCoverTarget(Frame& f, const ZarnUnit& unit) const {
  const SFreeSafetyState* own = ArchetypeStateOf(f, unit);
  if (!own) return nullptr;
  const ZarnUnit* closest = FindClosestUnit(f, own->startPosition, IsReceiverOrBack);
  const FP radius = f.Globals().constants->safetyZoneDefenderCheckRadius;
  return closest && IsWithin(own->startPosition, closest->GetXZPosition(), radius) ? closest : nullptr;
}

// ---- Pass rusher

void SafetyPassRusher::OnPreSnapStart(Frame& f, ZarnUnit& unit) const {
  // Step first: the base call then judges the placement from the new position, and the step can
  // turn a backfield placement into a front one.
  StepForward(f, unit);
  Safety::OnPreSnapStart(f, unit);
}

void SafetyPassRusher::OnFront(Frame& f, ZarnUnit& unit) const { unit.ChangeBehaviour(f, TackleUnitBehaviour::Class); }

// Receivers and backs who have not crossed the line are left out, however near they are. There is
// no limit on the distance; with nobody across the line he covers a zone.
const ZarnUnit* SafetyPassRusher::GetCoverTarget(Frame& f, const ZarnUnit& unit) const {
  return FindClosestUnit(f, unit.GetXZPosition(), [&](const ZarnUnit& other) {
    return IsReceiverOrBack(other) && other.IsPastLineOfScrimmage(f);
  });
}

// ---- Strong safety

// The step depends on where he stood in the last play; only then the new placement is taken.
void SafetyStrongSafety::OnPreSnapStart(Frame& f, ZarnUnit& unit) const {
  const SFState* state = StateOf(f, unit);
  if (state && state->frontPlacement) StepForward(f, unit);
  Safety::OnPreSnapStart(f, unit);
}

const ZarnUnit* SafetyStrongSafety::GetCoverTarget(Frame& f, const ZarnUnit& unit) const {
  return FindClosestUnit(f, unit.GetXZPosition(),
                         [&](const ZarnUnit& other) { return IsRunningBack(other) && other.IsPastLineOfScrimmage(f); });
}

// In front he tackles, as the base class does; in the backfield, or without a state, he covers a
// zone.
void SafetyStrongSafety::OnCoverTargetNotFound(Frame& f, ZarnUnit& unit) const {
  const SFState* state = StateOf(f, unit);
  state && state->frontPlacement ? Safety::OnCoverTargetNotFound(f, unit) : CoverZone(f, unit);
}

// ---- Free unit

void SafetyFreeUnit::OnInit(Frame& f, ZarnUnit& unit) const {
  Safety::OnInit(f, unit);
  unit.perfectTackler = true;
  unit.noIntercept = true;
}

// With more than 30 yards between scrimmage and end zone he plays deep. He leaves the prevent
// behaviour only when the ball's target is beyond his line, which lies one yard off scrimmage.
// With a positive direction, a line at 41 and a ball at 45, he goes for the ball while it flies
// and tackles during play resolution. In other phases he stays deep.
void SafetyFreeUnit::PickOffense(Frame& f, ZarnUnit& unit) const {
  constexpr FP preventDepth = 30, coverOffset = 1;  // yards
  const GamePhase phase = f.GetGameData().currentState.gamePhase;

  if (AIUtil::GetScrimmageToEndzoneDistance(f) > f.YardsToFieldUnits(preventDepth)) {
    const FP ball = AIUtil::GetBallTarget(f).y;
    const FP line = AIUtil::GetSrimmageOffsetY(f, unit, f.YardsToFieldUnits(coverOffset));
    const bool beyond = AIUtil::GetEndzoneDirection(f, unit) > 0 ? line < ball : ball <= line;
    if (beyond && phase == GamePhase::BallFlying) return unit.ChangeBehaviour(f, GoGetBallBehaviour::Class);
    if (beyond && phase == GamePhase::PlayResolution) return unit.ChangeBehaviour(f, TackleUnitBehaviour::Class);
    return unit.ChangeBehaviour(f, PreventBehaviour::Class);
  }

  // The calls name Safety because this method is itself reached from the overrides; a virtual call
  // would come straight back here without end.
  if (phase == GamePhase::PlayResolution) return Safety::OnPlayResolutionPhase(f, unit);
  if (phase == GamePhase::BallFlying) return Safety::OnBallFlyingPhase(f, unit);
  CoverZone(f, unit);
}

// ---- Prevent

void SafetyPrevent::InitUnit(Frame& f, ZarnUnit& unit) const {
  Safety::InitUnit(f, unit);
  if (SPreventState* own = ArchetypeStateOf(f, unit)) own->startPosition = unit.GetXZPosition();
}

void SafetyPrevent::CoverZone(Frame& f, ZarnUnit& unit) const {
  // A zone that he already covers is kept, so repeated calls do not start the behaviour anew.
  if (unit.IsCoveringAZone()) return;
  auto init = [](Frame& f, Entity& entity) {
    const ConstantsData& constants = *f.Globals().constants;
    // The cast holds only while this callback is used with CoverZoneBehaviour, whose state it
    // fills in.
    auto& state = static_cast<CoverZoneState&>(entity);
    state.overrideZoneSize = true;
    state.zoneSizeOverride = {constants.preventZoneSizeX, constants.preventZoneSizeY};
  };
  unit.ChangeBehaviour(f, CoverZoneBehaviour::Class, init, true);
}

// On a run he first shifts sideways and keeps his depth. With a limit of 15, a runner at (10, 40)
// and himself at (4, 60), the depths differ by 20, so he moves to (10, 60); at 15 or less he
// tackles. Pass plays, a missing target and a runner he is already behind lead straight to the
// tackle.
void SafetyPrevent::OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const {
  const Coach* offense = f.GetGameData().GetOffenseCoach(f);
  const ZarnUnit* target = offense && offense->playType != PlayType::Pass ? unit.GetTacklerTarget(f) : nullptr;
  if (target && !unit.IsBehindUnit(f, *target)) {
    const FPVector2 runner = target->GetXZPosition(), own = unit.GetXZPosition();
    if (Abs(own.y - runner.y) > f.Globals().constants->preventRunTackleDistance) {
      return MoveToPosition(f, unit, {runner.x, own.y}, target);
    }
  }
  unit.ChangeBehaviour(f, TackleUnitBehaviour::Class);
}

// The constant is added, so it has to be negative to weaken him: 5 with -8 gives 0, not -3. At
// exactly the limit distance the change already applies.
FP SafetyPrevent::ApplyStatsDebuff(Frame& f, FP statValue) {
  const ConstantsData& constants = *f.Globals().constants;
  if (f.YardsToFieldUnits(constants.preventStatsDebuffYards) < AIUtil::GetScrimmageToEndzoneDistance(f)) {
    return statValue;
  }
  return Max(statValue + constants.preventStatsDebuff, 0);
}

}  // namespace Kalvon::ZarnVorda
