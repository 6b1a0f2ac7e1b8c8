#pragma once
// The line from which a play starts.

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct ScrimmageLine : EntityOf<ScrimmageLine, 49, 1> {
  Transform3D transform;
  Prefab prefab;
  using Fields = FieldList<&ScrimmageLine::transform, &ScrimmageLine::prefab>;

  FP Z() const { return transform.position.z; }
  int GetRow(Frame& f) const;
};

}  // namespace Kalvon::ZarnVorda
