#pragma once
// The rectangle of the field in which a user may drop cards; it moves with every play.

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct RectDeploymentData : EntityOf<RectDeploymentData, 5, 4> {
  EntityRefOf<User> owner;
  FPVector2 origin;  // centre
  FPVector2 size;
  AssetRef<DeploymentArea> behavior;
  using Fields = FieldList<&RectDeploymentData::origin, &RectDeploymentData::size, &RectDeploymentData::owner,
                           &RectDeploymentData::behavior>;
};

}  // namespace Kalvon::ZarnVorda
