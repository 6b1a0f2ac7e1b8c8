/*
 * Fills a list with the frame's units and looks its entries up again as units.
 */
#include "sim/rules/list_of_units.h"

#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

void ListOfUnits::LoadWithAllUnits(Frame& f) {
  for (ZarnUnit& unit : f.All<ZarnUnit>()) Add(unit.Ref());
}

ZarnUnit* ListOfUnits::GetUnit(Frame& f, int index) const { return f.Get((*this)[index]); }

}  // namespace Kalvon::ZarnVorda
