/*
 * Draws an arc between two points as a cubic Bézier curve. UpdateLine derives the two inner
 * control points from start, end and height, then samples the curve into the line renderer, up to
 * the share that is to be seen.
 */
#include "client/match/effects/curved_line.h"

#include "platform/engine/draw/renderers.h"

namespace Kalvon::ZarnVorda {
namespace {

engine::LineRenderer& LineOf(const Component& owner) { return *Ref(owner.GetObject().Get<engine::LineRenderer>()); }

}  // namespace

DEFINE_FIELDS(CurvedLine, Component, start, end, height, points);

// The curve does not reach the control points: with a height of 2 its middle lies 1.5 above the
// straight line.
void CurvedLine::CalculateCurvePoints(Vec3 start, Vec3 end, float height, Vec3& startB, Vec3& endB) {
  const Vec3 inwards = engine::Normalised(end - start) * 0.25f;
  startB = start + Vec3(0, height, 0) + inwards;
  endB = end + Vec3(0, height, 0) - inwards;
}

Vec3 CurvedLine::GetRealPositionAt(float t, std::span<const Vec3> controlPoints) {
  std::vector<Vec3> rest(controlPoints.begin(), controlPoints.end());
  // Each round blends neighbours and drops the last, so four points become three, two and one. An
  // empty span makes at() throw.
  for (; rest.size() > 1; rest.pop_back()) {
    for (std::size_t i = 0; i + 1 < rest.size(); ++i) rest[i] = engine::Lerp(rest[i], rest[i + 1], t);
  }
  return rest.at(0);
}

void CurvedLine::UpdateLine(float percent) {
  progress = std::clamp(percent, 0.0f, 1.0f);
  std::array controlPoints{start, start, end, end};
  CalculateCurvePoints(start, end, height, controlPoints[1], controlPoints[2]);

  engine::LineRenderer& line = LineOf(*this);
  const float samples = static_cast<float>(points);
  // Rounded up: a quarter of 10 samples gives 3 points, at 0, 0 and 0.1.
  line.SetPointCount(static_cast<int>(std::ceil(samples * progress)));
  for (int i = 0; i < line.PointCount(); ++i) {
    line.SetPoint(i, GetRealPositionAt(static_cast<float>(std::max(i - 1, 0)) / samples, controlPoints));
  }
}

void CurvedLine::SetColor(Colour colour) { LineOf(*this).OwnMaterial().SetColour("_Color", colour); }
Colour CurvedLine::GetColor() const { return LineOf(*this).OwnMaterial().GetColour("_Color"); }

}  // namespace Kalvon::ZarnVorda
