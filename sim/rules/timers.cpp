/*
 * Counts the match clock and the action timers down by the tick's length, stopping at 0.
 * StartTimer fills a timer entity, and the update that brings it to 0 runs its action.
 */
#include "sim/rules/timers.h"

#include "sim/rules/game_action.h"
#include "sim/rules/match_log.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

void Timer::Update(Frame& f) {
  if (!paused) value = Max(0, value - f.DeltaTime());
}

void ZarnTimerComponent::Init(FP seconds, EntityRef forEntity, bool pause, bool canBeUsedAgain) {
  // A timer of no length still waits for its next update.
  time = seconds > 0 ? seconds : FP::FromRaw(1);
  entity = forEntity;
  paused = pause;
  reUse = canBeUsedAgain;
}

bool ZarnTimerComponent::Update(Frame& f) {
  // A time of 0 means already run out, so the action runs once per Init. This is why Init never
  // stores 0.
  if (paused || time <= 0) return false;
  time = Max(0, time - f.DeltaTime());
  if (time > 0) return false;
  if (const GameAction* toDo = action.Get()) toDo->Execute(f, entity);
  return true;
}

void StartTimer(Frame& f, FP seconds, EntityRef entity, AssetRef<GameAction> action) {
  if (ZarnTimer* timer = f.Create<ZarnTimer>()) {
    timer->timer.action = action;
    timer->timer.Init(seconds, entity, false, false);
    return;
  }
  Helpers::LogError(f, "No available entities for zarnTimer");
  if (const GameAction* toDo = action.Get()) toDo->Execute(f, entity);
}

}  // namespace Kalvon::ZarnVorda
