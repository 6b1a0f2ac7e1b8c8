#pragma once
// One state of a unit's action machine: stand, cover, block, run with the ball. One behaviour serves every unit that
// runs it, so it remembers nothing itself: what changes lies in the unit and in the behaviour's state entity.
//
//   class DefeatBehaviour : public BehaviourOf<DefeatBehaviour, DefeatState> {
//     void OnStart(Frame& f, ZarnUnit& unit, DefeatState& state) const override;
//     void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, DefeatState& state) const override;
//   };
//
// In every tick all units decide before any of them acts.

#include <fmt/format.h>

#include "sim/behaviours/behaviour_states.h"
#include "sim/rules/match_log.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

// As the unit's controller sees a behaviour. A state is of the behaviour's own type.
class Behaviour : public AssetOf<Behaviour> {
 public:
  virtual std::int32_t StateType() const = 0;             // entity type of its states
  virtual Entity* CreateStateEntity(Frame& f) const = 0;  // none when the pool is full
  virtual void Start(Frame& f, ZarnUnit& unit, Entity& state) const = 0;
  virtual void Stop(Frame& f, ZarnUnit& unit, Entity* state) const = 0;  // none: the state is gone already
  virtual void GameDataCurrentStateChange(Frame& f, ZarnUnit& unit, Entity& state) const = 0;
  virtual void UpdateDecisionPhase(Frame& f, ZarnUnit& unit, Entity& state) const = 0;
  virtual void UpdateActionPhase(Frame& f, ZarnUnit& unit, Entity& state) const = 0;
};

template <class Self, class State>
class BehaviourOf : public AssetOf<Self, Behaviour> {
 public:
  std::int32_t StateType() const final { return State::Type; }
  Entity* CreateStateEntity(Frame& f) const final { return f.Create<State>(); }
  void Start(Frame& f, ZarnUnit& unit, Entity& state) const final { OnStart(f, unit, static_cast<State&>(state)); }
  void Stop(Frame& f, ZarnUnit& unit, Entity* state) const final { OnStop(f, unit, static_cast<State*>(state)); }
  void GameDataCurrentStateChange(Frame& f, ZarnUnit& unit, Entity& state) const final {
    OnGameDataCurrentStateChange(f, unit, static_cast<State&>(state));
  }
  void UpdateDecisionPhase(Frame& f, ZarnUnit& unit, Entity& state) const final {
    OnUpdateDecisionPhase(f, unit, static_cast<State&>(state));
  }
  void UpdateActionPhase(Frame& f, ZarnUnit& unit, Entity& state) const final {
    OnUpdateActionPhase(f, unit, static_cast<State&>(state));
  }

 protected:
  virtual void OnStart(Frame&, ZarnUnit&, State&) const {}
  virtual void OnStop(Frame&, ZarnUnit&, State*) const {}
  virtual void OnGameDataCurrentStateChange(Frame&, ZarnUnit&, State&) const {}  // ball carrier or runner changed
  virtual void OnUpdateDecisionPhase(Frame&, ZarnUnit&, State&) const {}
  virtual void OnUpdateActionPhase(Frame&, ZarnUnit&, State&) const {}
};

// Counts a time down while there is some left. True in the tick in which it runs out.
inline bool RunsOut(Frame& f, FP& time) {
  if (time <= 0) return false;
  time -= f.DeltaTime();
  return time <= 0;
}

// A behaviour that something forces a unit into: its state, made beforehand, is the unit's lock. The unit stays in it
// until the lock is released, and then until its position chooses another behaviour.
template <class Self, class State>
class LockBehaviourOf : public BehaviourOf<Self, State> {
 protected:
  static void ReleaseLock(Frame& f, ZarnUnit& unit) { unit.RemoveLockBehaviourState(f); }
};

// Forces the unit into the behaviour of this state, which the caller fills. None, and nothing happens, when something
// else has a hold on the unit or the pool is full.
template <class State>
State* LockInto(Frame& f, ZarnUnit& unit, std::string_view stateName) {
  if (!unit.lockBehaviourState.IsNone()) return nullptr;
  State* state = f.Create<State>();
  if (state) {
    unit.SetLockBehaviourState(f, state);
  } else {
    Helpers::LogError(f, fmt::format("No available entities for {}", stateName));
  }
  return state;
}

}  // namespace Kalvon::ZarnVorda
