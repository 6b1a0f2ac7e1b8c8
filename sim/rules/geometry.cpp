/*
 * Works out where segments, lines, circles and the field's borders meet, without any state of its
 * own. The two playfield functions read the border from the field asset in Globals and log and
 * return `to` through WithoutIntersection when the line never reaches it; the others work on their
 * arguments alone.
 */
#include "sim/rules/geometry.h"

#include <fmt/format.h>

#include "sim/rules/match_log.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

FPVector2 WithoutIntersection(Frame& f, std::string_view operation, FPVector2 from, FPVector2 to) {
  if (IsLoggingEnabled(f)) {
    Helpers::LogError(
        f, fmt::format("{} - Intersection not found from: {} to: {}", operation, ToString(from), ToString(to)));
  }
  return to;
}

}  // namespace

FPVector2 GetClosestPointToSegment(FPVector2 start, FPVector2 end, FPVector2 point) {
  const FPVector2 way = end - start;
  const FP squared = Dot(way, way);
  // The share of the way is held within 0 to 1, so a point beyond an end gives that end. From
  // (0,0) to (4,0), the point (3,5) gives 12/16 and so (3,0). Without length there is nothing to
  // divide by.
  return squared == 0 ? start : start + way * Clamp(Dot(point - start, way) / squared, 0, 1);
}

std::optional<FPVector2> LineLineIntersection(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2) {
  const FP across = Cross(a2 - a1, b2 - b1);
  if (across == 0) return std::nullopt;
  return a1 + (a2 - a1) * Cross(b1 - a1, b2 - b1) / across;
}

FixedList<FPVector2, 2> FindLineCircleIntersectionPoint(FPVector2 centre, FP radius, FPVector2 start, FPVector2 end) {
  FixedList<FPVector2, 2> points;
  const FPVector2 direction = Normalize(end - start);
  const FP along = Dot(centre - start, direction), aside = Cross(direction, centre - start);
  if (start == end || Abs(aside) > radius) return points;
  // With radius 5 and the centre 3 aside, half the chord is 4.
  const FP halfChord = Sqrt(radius * radius - aside * aside);
  for (FP distance : {along - halfChord, along + halfChord}) {
    const FPVector2 point = start + direction * distance;
    // Drops crossings beyond the segment's ends. A line that just touches the circle gives the
    // same point twice, listed once.
    if (distance >= 0 && distance <= Distance(start, end) && !points.Contains(point)) points.Add(point);
  }
  return points;
}

FP GetSlope(FPVector2 point1, FPVector2 point2) { return (point2.y - point1.y) / (point2.x - point1.x); }

FPVector2 GetHorizontalIntersectionWithPlayfield(Frame& f, FPVector2 from, FPVector2 to) {
  if (from.x == to.x) return WithoutIntersection(f, "GetHorizontalIntersectionWithPlayfield", from, to);
  const PlayField& field = *f.Globals().playField;
  // The sign of to.x picks the border, not the direction of the way: going from 5 to 2 still gives
  // the max side.
  const FP x = (to.x > 0 ? field.GetMax(f) : field.GetMin(f)).x;
  return {x, from.y + GetSlope(from, to) * (x - from.x)};
}

FPVector2 GetVerticalIntersectionWithPlayfield(Frame& f, FPVector2 from, FPVector2 to) {
  if (from.y == to.y) return WithoutIntersection(f, "GetVerticalIntersectionWithPlayfield", from, to);
  const PlayField& field = *f.Globals().playField;
  const FP y = (to.y > 0 ? field.GetMax(f) : field.GetMin(f)).y;
  return {from.x + (to.x - from.x) * (y - from.y) / (to.y - from.y), y};
}

}  // namespace Kalvon::ZarnVorda
