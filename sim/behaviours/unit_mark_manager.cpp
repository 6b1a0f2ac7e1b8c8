/*
 * Keeps two lists of three places in step: whom a unit marks, and who marks it. Marking writes to
 * both units and releasing clears both. A place is emptied without moving the others up, so a
 * marker keeps its index for as long as it marks.
 */
#include "sim/behaviours/unit_mark_manager.h"

#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

using Places = FixedArray<EntityRefOf<ZarnUnit>, 3>;

int PlaceOf(const Places& places, EntityRefOf<ZarnUnit> unit) {
  for (int i = 0; i < places.Size(); ++i) {
    if (places[i] == unit) return i;
  }
  return -1;
}

// The fourth one is not taken.
void Add(Places& places, EntityRefOf<ZarnUnit> unit) {
  // Searching for an empty reference finds the first free place.
  if (int free = PlaceOf(places, {}); free >= 0) places[free] = unit;
}

void Remove(Places& places, EntityRefOf<ZarnUnit> unit) {
  if (int place = PlaceOf(places, unit); place >= 0) places[place] = {};
}

bool IsAnySet(const Places& places) {
  for (EntityRefOf<ZarnUnit> unit : places) {
    if (!unit.IsNone()) return true;
  }
  return false;
}

}  // namespace

bool UnitMarkManager::IsMarking() const { return IsAnySet(markedUnits); }
bool UnitMarkManager::IsMarked() const { return IsAnySet(markers); }
bool UnitMarkManager::ContainsMarkedUnit(EntityRefOf<ZarnUnit> unit) const {
  // Without the first test an empty reference would match a free place and count as marked.
  return !unit.IsNone() && PlaceOf(markedUnits, unit) >= 0;
}
int UnitMarkManager::GetMarkerIndex(EntityRefOf<ZarnUnit> unit) const { return PlaceOf(markers, unit); }

void UnitMarkManager::MarkUnit(Frame& f, ZarnUnit& unit, ZarnUnit& target) {
  unit.SetFacingTarget(target.Ref());
  // The facing is renewed on each call, but the link and its event are made once.
  if (ContainsMarkedUnit(target.Ref())) return;
  Add(markedUnits, target.Ref());
  Add(target.unitMarkManager.markers, unit.Ref());
  f.Raise<EventShowMarkingLink>(unit.Ref(), target.Ref());
}

void UnitMarkManager::ReleaseMark(Frame& f, ZarnUnit& unit, ZarnUnit& markedUnit) {
  Remove(markedUnit.unitMarkManager.markers, unit.Ref());
  Remove(markedUnits, markedUnit.Ref());
  f.Raise<EventRemoveMarkingLink>(unit.Ref());
}

void UnitMarkManager::ReleaseAllMarkedUnits(Frame& f, ZarnUnit& unit) {
  for (int i = markedUnits.Size() - 1; i >= 0; --i) {
    if (ZarnUnit* marked = f.Get(markedUnits[i])) {
      ReleaseMark(f, unit, *marked);
    } else {
      // A unit that can't be found has no list to clear, so only the own place is emptied, without
      // an event.
      markedUnits[i] = {};
    }
  }
}

}  // namespace Kalvon::ZarnVorda
