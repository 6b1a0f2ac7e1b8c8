/*
 * Compares units by distance or level and averages their positions. References are resolved one by
 * one, and those that yield no unit are skipped, so callers may pass lists that have gone stale.
 */
#include "sim/positions/unit_choice.h"

#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {

ZarnUnit* GetClosestOponent(Frame& f, const ZarnUnit& unit) {
  const EntityRefOf<Team> opponents = f.GetGameData().GetOpponentTeam(unit.team);
  return FindClosestUnit(f, unit.GetXZPosition(), [&](const ZarnUnit& other) { return other.team == opponents; });
}

ZarnUnit* GetMostOpenUnit(Frame& f, const ListOfUnits& units) {
  ZarnUnit* mostOpen = nullptr;
  FP longest = 0;  // who stands on his opponent is not open at all
  for (EntityRefOf<ZarnUnit> reference : units) {
    ZarnUnit* unit = f.Get(reference);
    const ZarnUnit* opponent = unit ? GetClosestOponent(f, *unit) : nullptr;
    if (!opponent) continue;
    const FP distance = unit->DistanceFromUnit(*opponent);
    // On equal distances the earlier unit stays: 3, 7, 7 gives the second. If nobody has an
    // opponent at a distance above 0, the result is null.
    if (distance <= longest) continue;
    longest = distance;
    mostOpen = unit;
  }
  return mostOpen;
}

// One pass is enough, because a higher level empties the list before the unit is added. Levels 2,
// 5, 3, 5 leave both fives in their old order.
ListOfUnits GetHeighestLevelUnits(Frame& f, const ListOfUnits& units) {
  ListOfUnits highest;
  int level = -1;
  for (EntityRefOf<ZarnUnit> reference : units) {
    const ZarnUnit* unit = f.Get(reference);
    const UnitAttributes* attributes = unit ? unit->GetAttributes() : nullptr;
    if (!attributes || attributes->Level() < level) continue;
    if (attributes->Level() > level) highest.Clear();
    level = attributes->Level();
    highest.Add(reference);
  }
  return highest;
}

FPVector2 GetUnitsCenter(Frame& f, const ListOfUnits& units) {
  FPVector2 sum{};
  int count = 0;
  for (EntityRefOf<ZarnUnit> reference : units) {
    if (const ZarnUnit* unit = f.Get(reference)) {
      sum += unit->GetXZPosition();
      ++count;
    }
  }
  // Only resolved units are in the sum and the count; the test avoids a division by zero.
  return count == 0 ? sum : sum / FP(count);
}

}  // namespace Kalvon::ZarnVorda
