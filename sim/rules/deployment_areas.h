/*
 * Holds what a user's area keeps in the simulation, while the rules stay in the behaviour asset.
 * Init has to run before the two queries, because they go through the behaviour and the field
 * without a check.
 */
#pragma once
// Where a user may drop cards. What the area looks like is up to its behaviour asset.

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct BaseDeploymentArea : EntityOf<BaseDeploymentArea, 2, 4> {
  // Made by the behaviour in Init and handed back to it with each query.
  EntityRef deploymentAreaEntity;
  AssetRef<DeploymentArea> behavior;
  AssetRef<PlayField> playField;
  using Fields = FieldList<&BaseDeploymentArea::deploymentAreaEntity, &BaseDeploymentArea::behavior,
                           &BaseDeploymentArea::playField>;

  void Init(Frame& f, const DeploymentArea* areaBehavior, AssetRef<PlayField> field, User& user);
  FPVector2 GetClosestDeployPosition(Frame& f, FPVector2 desiredPosition) const;
  bool IsPositionValid(Frame& f, FPVector2 desiredPosition) const;
};

// Has no rectangle, as its behaviour works with the whole field and doesn't read this entity.
struct FullScreenDeploymentData : EntityOf<FullScreenDeploymentData, 3, 4> {
  EntityRefOf<User> owner;
  AssetRef<DeploymentArea> behavior;
  using Fields = FieldList<&FullScreenDeploymentData::owner, &FullScreenDeploymentData::behavior>;
};

struct VerticalDeploymentData : EntityOf<VerticalDeploymentData, 4, 4> {
  EntityRefOf<User> owner;
  AssetRef<DeploymentArea> behavior;
  // The middle of the area, not a corner; the behaviour reads only y of this and of the size.
  FPVector2 origin;
  FPVector2 size;
  using Fields = FieldList<&VerticalDeploymentData::owner, &VerticalDeploymentData::behavior,
                           &VerticalDeploymentData::origin, &VerticalDeploymentData::size>;
};

}  // namespace Kalvon::ZarnVorda
