/*
 * Describes the gaps between the defenders ahead of a runner, and between the outermost ones and
 * the side lines. CalculateTacklerSegments builds the list from left to right, and each segment
 * then answers questions about its centre, width and nearest point. Segments hold references to
 * units, not positions, so most answers follow the units as they move.
 */
#include "sim/behaviours/tackler_segment.h"

#include "platform/simulation/log.h"
#include "sim/rules/geometry.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"
#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {

TacklerSegment::TacklerSegment(const ZarnUnit& firstUnit, const ZarnUnit& secondUnit)
    : m_unit1Ref(firstUnit.Ref()), m_unit2Ref(secondUnit.Ref()) {
  // Keeps the unit with the smaller x first, in whichever order the two were passed.
  if (firstUnit.GetXZPosition().x >= secondUnit.GetXZPosition().x) std::swap(m_unit1Ref, m_unit2Ref);
}

TacklerSegment::TacklerSegment(const ZarnUnit& onlyUnit, bool leftSide)
    : m_unit1Ref(onlyUnit.Ref()), m_toTheLeft(leftSide) {}

ZarnUnit* TacklerSegment::GetUnit1(Frame& f) const { return f.Get(m_unit1Ref); }
ZarnUnit* TacklerSegment::GetUnit2(Frame& f) const { return f.Get(m_unit2Ref); }

FPVector2 TacklerSegment::FirstPoint(Frame& f) const {
  const ZarnUnit* unit = GetUnit1(f);
  return unit ? unit->GetXZPosition() : FPVector2{};
}

FPVector2 TacklerSegment::GetCenter(Frame& f) {
  // Computed on the first call and then kept, so later movement does not change it. With a lone
  // unit at x 4 and the left line at x -20, the centre is at x -8.
  if (!m_center) {
    const PlayField& field = *f.Globals().playField;
    const FPVector2 first = FirstPoint(f), sideLine{(m_toTheLeft ? field.GetMin(f) : field.GetMax(f)).x, first.y};
    m_center = (first + (GetUnit2(f) ? GetUnit2(f)->GetXZPosition() : sideLine)) / 2;
  }
  return *m_center;
}

FP TacklerSegment::GetDistance(Frame& f) const {
  // Without a first unit there is nothing to measure from, so the width is 0 and the error is
  // logged.
  if (!GetUnit1(f)) {
    SimulationLog().Error("TacklerSegment: First unit cannot be null!");
    return 0;
  }
  const FPVector2 first = FirstPoint(f);
  if (const ZarnUnit* second = GetUnit2(f)) return Distance(first, second->GetXZPosition());
  const PlayField& field = *f.Globals().playField;
  return Min(field.TopRightCorner().x - first.x, first.x - field.BottomLeftCorner().x);
}

FPVector2 TacklerSegment::GetSecondPoint(Frame& f) const {
  const ZarnUnit* second = GetUnit2(f);
  return second ? second->GetXZPosition() : f.Globals().playField->GetClosestEdgeWithoutBorder(f, FirstPoint(f));
}

FPVector2 TacklerSegment::GetClosestPointToSegment(Frame& f, FPVector2 position) const {
  return ZarnVorda::GetClosestPointToSegment(FirstPoint(f), GetSecondPoint(f), position);
}

FP TacklerSegment::GetDistanceToSegment(Frame& f, const ZarnUnit& unit) const {
  return Distance(unit.GetXZPosition(), GetClosestPointToSegment(f, unit.GetXZPosition()));
}

ListOfSegments CalculateTacklerSegments(Frame& f, const ZarnUnit& runner) {
  ListOfUnits ahead = FindOpponents(f, runner, [&](const ZarnUnit& other) { return !other.IsBehindUnit(f, runner); });
  // The gaps are formed between neighbours, so the order by x is essential. The stable sort keeps
  // defenders with the same x in the order in which they were found.
  SortStable(ahead.Items(), [&](EntityRefOf<ZarnUnit> a, EntityRefOf<ZarnUnit> b) {
    return f.Get(a)->GetXZPosition().x < f.Get(b)->GetXZPosition().x;
  });

  ListOfSegments gaps;
  const ZarnUnit* previous = nullptr;
  // Defenders at x -4 and 2 give three gaps: left line to -4, -4 to 2, and 2 to the right line.
  // With nobody ahead the list stays empty.
  for (EntityRefOf<ZarnUnit> reference : ahead) {
    const ZarnUnit& defender = *f.Get(reference);
    gaps.Add(previous ? TacklerSegment(*previous, defender) : TacklerSegment(defender, true));
    previous = &defender;
  }
  if (previous) gaps.Add(TacklerSegment(*previous, false));
  return gaps;
}

}  // namespace Kalvon::ZarnVorda
