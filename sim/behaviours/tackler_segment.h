#pragma once
// A gap in the defence: between two defenders, or between one and a side line. Whoever ranks gaps fills its figures.

#include <optional>

#include "sim/rules/list_of_units.h"

namespace Kalvon::ZarnVorda {

class TacklerSegment {
 public:
  TacklerSegment() = default;
  TacklerSegment(const ZarnUnit& firstUnit, const ZarnUnit& secondUnit);  // the left one becomes unit 1
  TacklerSegment(const ZarnUnit& onlyUnit, bool leftSide);

  ZarnUnit* GetUnit1(Frame& f) const;
  ZarnUnit* GetUnit2(Frame& f) const;  // none beside a side line

  FPVector2 GetCenter(Frame& f);   // as it was when first asked for
  FP GetDistance(Frame& f) const;  // from end to end; for a lone defender to the nearer side line
  FPVector2 GetSecondPoint(Frame& f) const;
  FPVector2 GetClosestPointToSegment(Frame& f, FPVector2 position) const;
  FP GetDistanceToSegment(Frame& f, const ZarnUnit& unit) const;

  FP score = 0, distance = 0, width = 0;
  FP closestToSegment = 0;
  EntityRefOf<ZarnUnit> closestUnit{};
  ListOfUnits unitsBehind;

 private:
  FPVector2 FirstPoint(Frame& f) const;

  EntityRefOf<ZarnUnit> m_unit1Ref{}, m_unit2Ref{};
  bool m_toTheLeft = false;
  std::optional<FPVector2> m_center;
};

// The gaps between the defenders ahead of a runner, from side line to side line by growing x.
// None when nobody is ahead.
using ListOfSegments = FixedList<TacklerSegment, 41>;
ListOfSegments CalculateTacklerSegments(Frame& f, const ZarnUnit& runner);

}  // namespace Kalvon::ZarnVorda
