/*
 * Extends the line through two points until it meets a side line or an end line, using y = slope *
 * x + intercept. The sign of the target's coordinate picks the border, and the result is not
 * clamped along that border.
 */
#include "sim/positions/field_borders.h"

#include <fmt/format.h>

#include "sim/rules/match_log.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {

namespace {

FPVector2 NotFound(Frame& f, std::string_view operation, FPVector2 from, FPVector2 to) {
  Helpers::LogError(
      f, fmt::format("{} - Intersection not found from: {} to: {}", operation, ToString(from), ToString(to)));
  return to;
}

}  // namespace

FP GetSlope(FPVector2 point1, FPVector2 point2) { return (point2.y - point1.y) / (point2.x - point1.x); }

FPVector2 GetHorizontalIntersectionWithPlayfield(Frame& f, FPVector2 from, FPVector2 to) {
  // Equal x values would make GetSlope divide by zero, and such a line runs parallel to the side
  // lines.
  if (from.x == to.x) return NotFound(f, "GetHorizontalIntersectionWithPlayfield", from, to);
  const PlayField& field = *f.Globals().playField.operator->();
  const FP slope = GetSlope(from, to), intercept = from.y - slope * from.x;
  // From (0, 0) to (2, 1) the slope is 0.5; with a maximum x of 10 the result is (10, 5). A target
  // at x = 0 takes the minimum side.
  const FP x = to.x > 0 ? field.GetMax(f).x : field.GetMin(f).x;
  return {x, slope * x + intercept};
}

FPVector2 GetVerticalIntersectionWithPlayfield(Frame& f, FPVector2 from, FPVector2 to) {
  if (from.y == to.y) return NotFound(f, "GetVerticalIntersectionWithPlayfield", from, to);
  const PlayField& field = *f.Globals().playField.operator->();
  const FP y = to.y > 0 ? field.GetMax(f).y : field.GetMin(f).y;
  // A line straight along y has no slope to compute, but it does meet the end line, at its own x.
  if (from.x == to.x) return {from.x, y};
  const FP slope = GetSlope(from, to), intercept = from.y - slope * from.x;
  return {(y - intercept) / slope, y};
}

}  // namespace Kalvon::ZarnVorda
