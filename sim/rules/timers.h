#pragma once
// The match clock, and timers that run a game action when their time has passed.

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// The match clock: seconds left, counted down to 0.
struct Timer : EntityOf<Timer, 8, 2> {
  FP value;
  bool paused;
  AssetRef<TimerBehavior> behavior;
  using Fields = FieldList<&Timer::value, &Timer::paused, &Timer::behavior>;

  void SetPause(bool pause) { paused = pause; }
  void Update(Frame& f);
};

struct ZarnTimerComponent {
  FP time;
  bool paused;
  bool reUse;  // the timer's entity stays when the time has run out
  EntityRef entity;
  AssetRef<GameAction> action;
  using Fields = FieldList<&ZarnTimerComponent::time, &ZarnTimerComponent::paused, &ZarnTimerComponent::reUse,
                           &ZarnTimerComponent::entity, &ZarnTimerComponent::action>;

  void Init(FP seconds, EntityRef forEntity, bool pause, bool canBeUsedAgain);
  // True in the tick in which the time runs out; the action has been carried out then.
  bool Update(Frame& f);
};

struct ZarnTimer : EntityOf<ZarnTimer, 50, 40> {
  ZarnTimerComponent timer;
  using Fields = FieldList<&ZarnTimer::timer>;
};

// A timer that the presentation shows as a clock over a unit that is about to land.
struct ZarnDeployTimer : EntityOf<ZarnDeployTimer, 51, 22> {
  Transform3D transform;
  Prefab prefab;
  ZarnTimerComponent timer;
  using Fields = FieldList<&ZarnDeployTimer::transform, &ZarnDeployTimer::prefab, &ZarnDeployTimer::timer>;
};

// Runs `action` for `entity` after `seconds`. With all timers in use it runs at once, so that nothing waits for ever.
void StartTimer(Frame& f, FP seconds, EntityRef entity, AssetRef<GameAction> action);

}  // namespace Kalvon::ZarnVorda
