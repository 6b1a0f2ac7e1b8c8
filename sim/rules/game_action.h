#pragma once
// What a timer or a movement does when it has come to its end.

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class GameAction : public AssetOf<GameAction> {
 public:
  virtual void Execute(Frame& f, EntityRef entity) const = 0;
};

// A falling unit reaches the ground.
class UnitDeployCompletedAction : public AssetOf<UnitDeployCompletedAction, GameAction> {
 public:
  void Execute(Frame& f, EntityRef entity) const override;
};

// A dropped card stops being a preview.
class UnitOnCompleteGhost : public AssetOf<UnitOnCompleteGhost, GameAction> {
 public:
  void Execute(Frame& f, EntityRef entity) const override;
};

// Nobody has come for the ball in time.
class OnCompleteTransferAction : public AssetOf<OnCompleteTransferAction, GameAction> {
 public:
  void Execute(Frame& f, EntityRef entity) const override;
};

// The match clock's behaviour; it has no settings.
class TimerBehavior : public AssetOf<TimerBehavior> {};

}  // namespace Kalvon::ZarnVorda
