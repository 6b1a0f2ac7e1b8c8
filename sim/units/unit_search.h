#pragma once
// Searching the units of a match. A test says which of them count:
//
//   FindUnits(f, [&](const ZarnUnit& other) { return other.team == unit.team && !other.IsImmobilized(); })

#include "sim/rules/list_of_units.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

template <class Test>
ListOfUnits FindUnits(Frame& f, Test passes) {  // newest first
  ListOfUnits units;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (passes(unit)) units.Add(unit.Ref());
  }
  return units;
}

template <class Test>
ListOfUnits FindOpponents(Frame& f, const ZarnUnit& unit, Test passes) {
  const EntityRefOf<Team> team = f.GetGameData().GetOpponentTeam(unit.team);
  return FindUnits(f, [&](const ZarnUnit& other) { return other.team == team && passes(other); });
}

// The one nearest to a point; of equally near ones the newest.
template <class Test>
ZarnUnit* FindClosestUnit(Frame& f, FPVector2 position, Test passes) {
  ZarnUnit* closest = nullptr;
  FP shortest;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (!passes(unit)) continue;
    const FP distance = Distance(position, unit.GetXZPosition());
    if (closest && distance >= shortest) continue;
    closest = &unit;
    shortest = distance;
  }
  return closest;
}

// The unit of a list nearest to a point; of equally near ones the first.
inline ZarnUnit* ClosestOf(Frame& f, const ListOfUnits& units, FPVector2 position) {
  ZarnUnit* closest = nullptr;
  FP shortest = FPMax;
  for (EntityRefOf<ZarnUnit> reference : units) {
    ZarnUnit* unit = f.Get(reference);
    const FP distance = unit ? Distance(unit->GetXZPosition(), position) : FPMax;
    if (distance < shortest) closest = unit, shortest = distance;
  }
  return closest;
}

}  // namespace Kalvon::ZarnVorda
