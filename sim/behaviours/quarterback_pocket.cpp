// The quarterback while he looks for a play: stepping about in the pocket, or running out of it.

#include "sim/behaviours/quarterback_behaviours.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/receivers.h"
#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {

namespace {

constexpr FP NearbyDistance = 2;                 // opponents this close push him away
constexpr FP DistanceToPreventSafety = FP_0_50;  // nearer to his own goal line he does not step back
constexpr FP TimeLookMax = FP_0_25;

void StartStanding(Frame& f, ZarnUnit& unit) {
  unit.LookOpponentGoal(f);
  unit.PlayAnimation(f, UnitAnimationTrigger::Idle);
}

// Both behaviours move through here. It takes the direction that the decision phase has stored on
// the unit, so a change of heading belongs there.
void Dodge(Frame& f, ZarnUnit& unit) {
  unit.AttemptToMove(f, unit.intendedDirection, 1, unit.GetMutableAttributeValue(UnitAttributeEnum::DodgeSpeed));
}

// He keeps an eye on the receiver who is covered best.
void SetLookAt(Frame& f, ZarnUnit& unit, QuarterbackInPocketState& state) {
  // Counts down and starts over at 0.25, so the receivers are not scored anew in each tick.
  state.timeLook -= f.DeltaTime();
  if (state.timeLook > 0) return;
  state.timeLook = TimeLookMax;

  const OpenReceivers receivers = GetReceiversCoverageScore(f, unit);
  if (receivers.IsEmpty()) return unit.SetHeadFacing(FacingState::None);
  // On equal scores the first receiver in the list wins. The check above must stay in front,
  // because the result is dereferenced and an empty list would give the end iterator.
  const OpenReceiverResult* covered = std::max_element(receivers.begin(), receivers.end(),
                                                       [](const auto& a, const auto& b) { return a.score < b.score; });
  unit.SetHeadFacingTarget(covered->receiver);
}

// Two limits hold along the length of the field, which is y in the flat vector and z in the world.
// He must be at least 0.5 from the end zone, and no further from his starting point than the
// allowed yards. With a limit of 10 units and a start at -5, he may still step back at -15 but not
// at -15.1.
bool MayStepBack(Frame& f, const ZarnUnit& unit, const QuarterbackInPocketState& state) {
  const FP z = unit.GetXZPosition().y;
  if (Abs(unit.GetTeamGameData(f).GetEndZoneClosestZ(f) - z) < DistanceToPreventSafety) return false;
  return Abs(state.startPosition.y - z) <= f.YardsToFieldUnits(f.Globals().constants->qBMaxBackwardsYards);
}

void SetHeading(Frame& f, ZarnUnit& unit, const QuarterbackInPocketState& state) {
  const FPVector2 position = unit.GetXZPosition();
  const ListOfUnits nearby = FindOpponents(
      f, unit, [&](const ZarnUnit& opponent) { return IsWithin(opponent.GetXZPosition(), position, NearbyDistance); });
  FPVector2 heading = ZarnGameData::GetOpponentsAwayDirection(f, position, nearby);
  // Team 0 plays towards higher z and the other team towards lower z, so the sign that means
  // backwards differs. When he may not step back, he slips sideways: for team 0 a heading of (0.6,
  // -0.8) becomes (0.6, 0), which is not normalised again.
  const bool backwards = unit.team.index == 0 ? heading.y < 0 : heading.y > 0;
  if (backwards && !MayStepBack(f, unit, state)) heading.y = 0;
  unit.intendedDirection = heading;
}

}  // namespace

// ---- In the pocket

void QuarterbackInPocketBehaviour::OnStart(Frame& f, ZarnUnit& unit, QuarterbackInPocketState& state) const {
  // MayStepBack measures from this point, so it must be set before the first decision phase.
  state.startPosition = unit.GetXZPosition();
  StartStanding(f, unit);
  const FP range = f.YardsToFieldUnits(unit.GetMutableAttributeValue(UnitAttributeEnum::LobPassMaxYards));
  f.Raise<EventTogglePassCone>(true, unit.Ref(), range);
}

// Takes back what the start did: the pass cone switched on there is switched off here. The two
// events must stay paired.
void QuarterbackInPocketBehaviour::OnStop(Frame& f, ZarnUnit& unit, QuarterbackInPocketState*) const {
  f.Raise<EventTogglePassCone>(false, unit.Ref(), FP(0));
  unit.StopMovement();
}

void QuarterbackInPocketBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit,
                                                         QuarterbackInPocketState& state) const {
  SetLookAt(f, unit, state);
  SetHeading(f, unit, state);
}

void QuarterbackInPocketBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, QuarterbackInPocketState&) const {
  Dodge(f, unit);
}

// ---- Rolling out; who starts at the edge of the field only stands there

void QuarterbackRollOutBehaviour::OnStart(Frame& f, ZarnUnit& unit, QuarterbackRollOutState&) const {
  StartStanding(f, unit);
}

void QuarterbackRollOutBehaviour::OnStop(Frame&, ZarnUnit& unit, QuarterbackRollOutState*) const {
  unit.StopMovement();
}

void QuarterbackRollOutBehaviour::OnUpdateDecisionPhase(Frame&, ZarnUnit& unit, QuarterbackRollOutState& state) const {
  // Normalising makes the picked side count as a direction, whatever its length. At the edge the
  // zero vector replaces the earlier heading, which would otherwise stay on the unit.
  unit.intendedDirection = state.reachedEdgeOfField ? FPVector2{} : Normalize(state.pickedSideDirection);
}

void QuarterbackRollOutBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, QuarterbackRollOutState&) const {
  Dodge(f, unit);
}

}  // namespace Kalvon::ZarnVorda
