#pragma once
// Where a user's cards may land, and to which point a drop is moved.

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "platform/simulation/vectors.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class DeploymentArea : public AssetOf<DeploymentArea> {
 public:
  virtual EntityRef CreateEntity(Frame& f, User& user) const = 0;  // what the area keeps for one user
  virtual FPVector2 GetClosestDeployPosition(Frame& f, FPVector2 desiredPosition, const PlayField& field,
                                             EntityRef data) const = 0;
  virtual bool IsPositionValid(Frame&, FPVector2, const PlayField&, EntityRef) const { return true; }
};

// The user's rectangle, which moves with every play.
class RectDeploymentArea : public AssetOf<RectDeploymentArea, DeploymentArea> {
 public:
  EntityRef CreateEntity(Frame& f, User& user) const override;
  FPVector2 GetClosestDeployPosition(Frame& f, FPVector2 desiredPosition, const PlayField& field,
                                     EntityRef data) const override;
};

class FullScreenDeploymentArea : public AssetOf<FullScreenDeploymentArea, DeploymentArea> {
 public:
  EntityRef CreateEntity(Frame& f, User& user) const override;
  FPVector2 GetClosestDeployPosition(Frame& f, FPVector2 desiredPosition, const PlayField& field,
                                     EntityRef data) const override;
};

// Limited along the field only.
class VerticalDeploymentArea : public AssetOf<VerticalDeploymentArea, DeploymentArea> {
 public:
  EntityRef CreateEntity(Frame& f, User& user) const override;
  FPVector2 GetClosestDeployPosition(Frame& f, FPVector2 desiredPosition, const PlayField& field,
                                     EntityRef data) const override;
};

}  // namespace Kalvon::ZarnVorda
