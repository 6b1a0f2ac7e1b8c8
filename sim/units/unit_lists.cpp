/*
 * Splits, filters, sorts and sums up lists of unit references for the rest of the simulation. The
 * lists hold references, not units, so functions that need a unit's data look each one up in the
 * frame and skip or remove those that give nothing. Filters and sorting change the caller's list
 * in place, while the others leave it alone and return a new result. The search for the most open
 * unit builds on the one for the closest opponent, and counting by side builds on the split.
 */
#include "sim/units/unit_lists.h"

#include "sim/rules/match_data.h"
#include "sim/units/card_asset.h"
#include "sim/units/field_queries.h"
#include "sim/units/play_field.h"
#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {
namespace {

// The one place where references are resolved for reading, so that visitors can take a unit
// without testing for null.
template <class Visit>
void ForEachListed(Frame& f, const ListOfUnits& units, Visit visit) {
  for (EntityRefOf<ZarnUnit> reference : units) {
    if (ZarnUnit* unit = f.Get(reference)) visit(*unit);
  }
}

}  // namespace

UnitsBySide SplitByFieldSides(Frame& f, const ListOfUnits& units, bool useDeployPosition) {
  UnitsBySide sides;
  ForEachListed(f, units, [&](const ZarnUnit& unit) {
    // Sides are split at x = 0, not at the field's centre as in FilterByFieldSide, and without
    // tolerance. Each unit lands in exactly one list.
    const FP x = useDeployPosition ? unit.deploymentPosition.x : unit.transform.position.x;
    (x < 0 ? sides.left : x > 0 ? sides.right : sides.center).Add(unit.Ref());
  });
  return sides;
}

CountsBySide CountUnitsInFieldSides(Frame& f, const ListOfUnits& units) {
  const UnitsBySide sides = SplitByFieldSides(f, units);
  return {sides.left.Count(), sides.center.Count(), sides.right.Count()};
}

void FilterByFieldSide(Frame& f, FieldSideFilter side, ListOfUnits& units) {
  const FP middle = f.Globals().playField->Center.x;
  const FP tolerance = f.GetGameData().matchData->sideFilterTolerance;
  units.RemoveIf([&](EntityRefOf<ZarnUnit> reference) {
    const ZarnUnit* unit = f.Get(reference);
    if (!unit) return true;
    const FP x = unit->transform.position.x;
    // Removes only what lies clearly on the other side. With the middle at 0 and a tolerance of 2,
    // a unit at 1.5 is kept by both filters, while one at 3 is kept by Right alone.
    return side == FieldSideFilter::Left ? x > middle + tolerance : x < middle - tolerance;
  });
}

void OrderByPlayed(Frame& f, bool ascending, ListOfUnits& units) {
  // Units that are gone count as 0, like those without an order number, and so hold their place.
  auto order = [&](int index) {
    const ZarnUnit* unit = units.GetUnit(f, index);
    return unit ? unit->orderPlayed : 0;
  };
  for (int sorted = 1; sorted < units.Count(); ++sorted) {
    // An insertion sort, in which a 0 neither moves nor lets a later unit past: 5, 3, 0, 4, 1
    // becomes 3, 5, 0, 1, 4. The parts on either side of a 0 are sorted separately.
    for (int i = sorted; i > 0 && order(i) != 0 && order(i) < order(i - 1); --i) std::swap(units[i], units[i - 1]);
  }
  // Turns the whole list around, so for descending order the places of the zeros are mirrored too.
  if (!ascending) std::reverse(units.begin(), units.end());
}

void FilterPlayedBeforeDown(Frame& f, ListOfUnits& units) {
  units.RemoveIf([&](EntityRefOf<ZarnUnit> reference) {
    const ZarnUnit* unit = f.Get(reference);
    return !unit || (!unit->GetCard()->IsFreeUnit() && WasPlayedAfterDown(f, *unit));
  });
}

ListOfUnits GetHeighestLevelUnits(Frame& f, const ListOfUnits& units) {
  ListOfUnits best;
  int highest = -1;
  ForEachListed(f, units, [&](const ZarnUnit& unit) {
    const int level = unit.GetCard()->level;
    // A higher level discards all units collected so far: levels 3, 5, 5, 2 leave both units of
    // level 5, in list order. Starting at -1 lets level 0 count as well.
    if (level > highest) best.Clear(), highest = level;
    if (level == highest) best.Add(unit.Ref());
  });
  return best;
}

FPVector2 GetUnitsCenter(Frame& f, const ListOfUnits& units) {
  FPVector2 sum{};
  int count = 0;
  ForEachListed(f, units, [&](const ZarnUnit& unit) { sum = sum + unit.GetXZPosition(), ++count; });
  // Divides the raw integers, since count is a plain number and not a fixed-point one. The test
  // for 0 avoids a division by zero.
  return count == 0 ? sum : FPVector2{FP::FromRaw(sum.x.raw / count), FP::FromRaw(sum.y.raw / count)};
}

ZarnUnit* GetClosestOponent(Frame& f, const ZarnUnit& unit) {
  const EntityRefOf<Team> opponents = f.GetGameData().GetOpponentTeam(unit.team);
  return FindClosestUnit(f, unit.GetXZPosition(), [&](const ZarnUnit& other) { return other.team == opponents; });
}

ZarnUnit* GetMostOpenUnit(Frame& f, const ListOfUnits& units) {
  ZarnUnit* best = nullptr;
  FP farthest = 0;
  ForEachListed(f, units, [&](ZarnUnit& unit) {
    const ZarnUnit* opponent = GetClosestOponent(f, unit);
    // A unit without any opponent counts as distance 0 and is not chosen, since only a distance
    // above 0 replaces the best. The result is therefore null for an empty list or when no
    // opponents are on the field.
    const FP distance = opponent ? unit.DistanceFromUnit(*opponent) : FP(0);
    if (distance > farthest) best = &unit, farthest = distance;
  });
  return best;
}

FixedList<UnitAttributeSet, 40> GetUnitAttributeSets(const ListOfUnits& units, UnitAttributeEnum attribute) {
  FixedList<UnitAttributeSet, 40> sets;
  // Doesn't look the units up, so references to units that are gone get a term too.
  for (EntityRefOf<ZarnUnit> reference : units) sets.Add({reference, attribute});
  return sets;
}

GroupedCollection<EntityRefOf<ZarnUnit>> GroupByPosition(Frame& f, const ListOfUnits& units) {
  // Calls the template from the header with a function that gives no role for a unit that is gone,
  // which leaves it out of every group.
  return GroupByPosition(units, [&](EntityRefOf<ZarnUnit> reference) {
    const ZarnUnit* unit = f.Get(reference);
    return unit ? std::optional(unit->GetAttributes()->Role()) : std::nullopt;
  });
}

}  // namespace Kalvon::ZarnVorda
