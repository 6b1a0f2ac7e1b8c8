#pragma once
// What can be asked of a list of units. Those that have left the match meanwhile are passed over.

#include <array>
#include <utility>

#include "sim/rules/list_of_units.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {

struct UnitsBySide {
  ListOfUnits left, center, right;  // X below 0, exactly 0, above 0
};
UnitsBySide SplitByFieldSides(Frame& f, const ListOfUnits& units, bool useDeployPosition = false);

struct CountsBySide {
  int left, center, right;
};
CountsBySide CountUnitsInFieldSides(Frame& f, const ListOfUnits& units);

// Keeps the units of one side. Those at the middle of the field belong to both.
enum class FieldSideFilter { Left, Right };
void FilterByFieldSide(Frame& f, FieldSideFilter side, ListOfUnits& units);

// Units with the order number 0 stay where they are, and nobody passes them.
void OrderByPlayed(Frame& f, bool ascending, ListOfUnits& units);

// Keeps stand-ins, and who was on the field when this down began.
void FilterPlayedBeforeDown(Frame& f, ListOfUnits& units);

ListOfUnits GetHeighestLevelUnits(Frame& f, const ListOfUnits& units);
FPVector2 GetUnitsCenter(Frame& f, const ListOfUnits& units);  // the origin for nobody
ZarnUnit* GetClosestOponent(Frame& f, const ZarnUnit& unit);
ZarnUnit* GetMostOpenUnit(Frame& f, const ListOfUnits& units);  // whose nearest opponent stands farthest away

FixedList<UnitAttributeSet, 40> GetUnitAttributeSets(const ListOfUnits& units, UnitAttributeEnum attribute);

// Units, views of them or card templates by their role, each role's in the order in which they came.
template <class Element>
class GroupedCollection {
 public:
  using Group = FixedList<Element, 40>;

  const Group& operator[](ZarnPosition role) const { return m_groups[static_cast<std::size_t>(role)]; }
  void AddElement(const Element& element, ZarnPosition role) { m_groups[static_cast<std::size_t>(role)].Add(element); }
  bool ContainsElement(const Element& element, ZarnPosition role) const { return (*this)[role].Contains(element); }
  bool RemoveElement(const Element& element, ZarnPosition role) {  // one copy of it
    bool removed = false;
    m_groups[static_cast<std::size_t>(role)].RemoveIf(
        [&](const Element& other) { return other == element && !std::exchange(removed, true); });
    return removed;
  }

 private:
  std::array<Group, static_cast<std::size_t>(ZarnPosition::OLine) + 1> m_groups;
};

// roleOf gives none for an element that has no role, such as a spell.
template <class Elements, class RoleOf>
auto GroupByPosition(const Elements& elements, RoleOf roleOf) {
  GroupedCollection<std::remove_cvref_t<decltype(*std::begin(elements))>> groups;
  for (const auto& element : elements) {
    if (const std::optional<ZarnPosition> role = roleOf(element)) groups.AddElement(element, *role);
  }
  return groups;
}
GroupedCollection<EntityRefOf<ZarnUnit>> GroupByPosition(Frame& f, const ListOfUnits& units);

}  // namespace Kalvon::ZarnVorda
