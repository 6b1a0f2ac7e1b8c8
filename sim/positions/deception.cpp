/*
 * Answers two separate questions about a runner and his opponent: whether they are near enough for
 * a deception, and whether an attempt succeeds. The first compares positions and changes nothing;
 * the second rolls anew at each call, so a caller should keep its result.
 */
#include "sim/positions/deception.h"

#include "sim/behaviours/archetypes_data.h"
#include "sim/rules/constants_data.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

bool IsCloseToDeceiveInterceptor(Frame& f, const ZarnUnit& unit, const ZarnUnit& opponent) {
  const FP reach = f.YardsToFieldUnits(f.Globals().constants->routeDeceptionYardsDistance);
  return IsWithin(unit.GetXZPosition(), opponent.GetXZPosition(), reach);
}

bool RollDeception(Frame& f, const ZarnUnit& unit, const ZarnUnit& opponent) {
  const RatingsList odds =
      f.Globals().archetypesData->InteractionsData().GetInteractionOdds(f, Interaction::Deception, &opponent);
  const FP deception = unit.GetMutableAttributeValue(UnitAttributeEnum::DeceptionSkill);
  const FP insight = opponent.GetMutableAttributeValue(UnitAttributeEnum::InsightSkill);
  // The odds are looked up for the opponent, then weighed with the runner's deception against the
  // opponent's insight. A result of 0 already counts as success; a negative one is failure.
  return RandomnessData::RollInteractionSuccess(f, odds, deception, insight) >= 0;
}

}  // namespace Kalvon::ZarnVorda
