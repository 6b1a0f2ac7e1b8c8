/*
 * Adds up one attribute value per listed unit, then a bonus from their average level.
 */
#include "sim/rules/attributes_sum.h"

#include "sim/positions/safeties/safeties.h"
#include "sim/rules/constants_data.h"
#include "sim/schema/frame.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {

FP GetAttributesSum(Frame& f, std::span<const UnitAttributeSet> sets, bool checkDefaultSafetyDebuff) {
  FP sum = 0;
  int units = 0, levels = 0;
  for (const UnitAttributeSet& set : sets) {
    const ZarnUnit* unit = f.Get(set.unitRef);
    if (!unit) continue;
    FP value = unit->GetRevertedMutableAttributeValue(set.attribute);
    // The debuff is applied to each value before the sum, so its floor of 0 holds per unit.
    if (checkDefaultSafetyDebuff && unit->IsDefaultSafety()) value = SafetyPrevent::ApplyStatsDebuff(f, value);
    sum += value;
    levels += unit->GetAttributes()->Level();
    ++units;
  }
  if (units == 0) return 0;
  // Converting first keeps the fraction: levels 3 and 4 average 3.5, and a factor of 2 adds 7.
  return sum + FP(levels) / units * f.Globals().constants->multipleSkillsFactor;
}

}  // namespace Kalvon::ZarnVorda
