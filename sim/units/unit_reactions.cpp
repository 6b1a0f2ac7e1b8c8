// How long a defender needs to see what the offence does.

#include <fmt/format.h>

#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/odds.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/match_log.h"
#include "sim/rules/match_type.h"
#include "sim/schema/frame.h"
#include "sim/units/card_asset.h"
#include "sim/units/unit.h"

namespace Kalvon::ZarnVorda {

bool ZarnUnit::HasInitialDelay(Frame& f) const { return GetArchetypeData(f).initialDelay; }

// Besides drawing a delay between 0 and the maximum, this marks the unit's initialDelay, so it is
// no plain getter.
FP ZarnUnit::GetInitialDelay(Frame& f) {
  initialDelay = true;
  return f.RNG().NextFP(0, f.Globals().constants->maxInitialDelay);
}

void ZarnUnit::SetRunInitialDelay(Frame& f) { SetReactionDelay(f, GetInitialDelay(f)); }

// Runs share the calculation with passes, so reacting to a run sets reactedToPass too.
void ZarnUnit::SetRunReactionDelay(Frame& f, const ZarnUnit* ballCarrier) {
  SetReactionDelay(f, GetReactedToPassDelay(f, ballCarrier, GetArchetypeData(f).runDefenderDelay));
}

void ZarnUnit::SetRunReactionDelayToOpponents(Frame& f) {
  EntityRefOf<Team> opponents = f.GetGameData().GetOpponentTeam(team);
  for (ZarnUnit& defender : f.All<ZarnUnit>()) {
    // Here this unit is the carrier whose deception each defender is measured against. Blocked
    // defenders keep the delay they have.
    if (defender.team == opponents && !defender.IsBlocked()) defender.SetRunReactionDelay(f, this);
  }
}

void ZarnUnit::SetPassReactionDelay(Frame& f, const ZarnUnit* unit, bool involved) {
  const ArchetypeCommonData& archetype = GetArchetypeData(f);
  SetReactionDelay(f, GetReactedToPassDelay(
                          f, unit, involved ? archetype.involvedDefenderDelay : archetype.uninvolvedDefenderDelay));
}

void ZarnUnit::SetPassReactionDelay(Frame& f, bool involved) {
  ZarnGameData& game = f.GetGameData();
  const ZarnUnit* candidate = game.GetBallRunnerCandidate(f);
  // A runner candidate goes before the carrier. Should both be null, the calculation logs it and
  // returns 0, which SetReactionDelay does not store.
  SetPassReactionDelay(f, candidate ? candidate : game.GetBallCarrier(f), involved);
}

void ZarnUnit::SetInvolvedReactionDelays(Frame& f, const ZarnUnit& passTarget) {
  constexpr FP InvolvedDistance = 3;
  EntityRefOf<Team> opponents = f.GetGameData().GetOpponentTeam(team);
  for (ZarnUnit& defender : f.All<ZarnUnit>()) {
    if (defender.team != opponents) continue;
    // Being involved depends on the distance to the receiver at the time of the call; TransferBall
    // calls this before the ball is thrown.
    if (!IsWithin(defender.GetXZPosition(), passTarget.GetXZPosition(), InvolvedDistance)) continue;
    defender.SetPassReactionDelay(f, &passTarget, true);
  }
}

// The better the defender reads the play, and the worse the other one hides it, the shorter the delay.
FP ZarnUnit::GetReactedToPassDelay(Frame& f, const ZarnUnit* unit, FP baseDelay) {
  if (!unit) {
    Helpers::LogError(f, "[ZarnUnit.GetReactedToPassDelay] Can't set pass reaction unit is null");
    return 0;
  }
  // Set before the early return, so a unit counts as having reacted even if passes cause no delay
  // in this match type or the base delay is 0. Only a null unit leaves the flag as it was.
  reactedToPass = true;
  if (!f.Globals().matchTypeData->enablePassReaction || baseDelay <= 0) return 0;

  FP factor = RandomnessData::GetChangeFactor(f, unit->GetMutableAttributeValue(UnitAttributeEnum::DeceptionSkill),
                                              GetMutableAttributeValue(UnitAttributeEnum::InsightSkill));
  // The factor scales the archetype's base delay: 0.5 with a factor of 1.2 gives 0.6.
  FP delay = baseDelay * factor;
  if (IsLoggingEnabled(f)) {
    Helpers::LogError(f, fmt::format("[PASS] {} setting reaction time: {} delta {}", GetCard()->fullName,
                                     ToString(delay), ToString(factor)));
  }
  return delay;
}

void ZarnUnit::SetReactionDelay(Frame& f, FP delay) {
  // A delay of zero or less does not clear anything: an earlier reactionDelayTime stays in place.
  if (delay > 0) {
    reactionDelayTime = delay;
  } else {
    Helpers::Log(f, "[ZarnUnit.SetReactionDelay] Can't set pass reaction, because delay is zero");
  }
}

}  // namespace Kalvon::ZarnVorda
