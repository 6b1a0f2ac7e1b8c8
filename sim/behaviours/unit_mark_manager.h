#pragma once
// Which units a unit marks, and which mark it.

#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct UnitMarkManager {
  FixedArray<EntityRefOf<ZarnUnit>, 3> markedUnits;  // empty places lie anywhere between the others
  FixedArray<EntityRefOf<ZarnUnit>, 3> markers;
  FP nextAttackTime;
  using Fields = FieldList<&UnitMarkManager::markedUnits, &UnitMarkManager::markers, &UnitMarkManager::nextAttackTime>;

  bool IsMarking() const;
  bool IsMarked() const;
  bool ContainsMarkedUnit(EntityRefOf<ZarnUnit> unit) const;
  int GetMarkerIndex(EntityRefOf<ZarnUnit> unit) const;  // -1 for a unit that does not mark this one

  // `unit` is the one whose manager this is.
  void MarkUnit(Frame& f, ZarnUnit& unit, ZarnUnit& target);
  void ReleaseMark(Frame& f, ZarnUnit& unit, ZarnUnit& markedUnit);
  void ReleaseAllMarkedUnits(Frame& f, ZarnUnit& unit);
};

}  // namespace Kalvon::ZarnVorda
