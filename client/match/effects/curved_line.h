#pragma once
// An arc through the air, drawn by the line renderer of its object.

#include <span>

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class CurvedLine : public Component {
  DECLARE_FIELDS();

 public:
  static void CalculateCurvePoints(Vec3 start, Vec3 end, float height, Vec3& startB, Vec3& endB);  // the inner two
  static Vec3 GetRealPositionAt(float t, std::span<const Vec3> controlPoints);

  void UpdateLine(float percent);  // nothing else redraws it. The full line stops two samples short of its end
  void SetColor(Colour colour);
  Colour GetColor() const;

  Vec3 start{0}, end{0};
  float progress = 1, height = 2;
  int points = 10;
};

}  // namespace Kalvon::ZarnVorda
