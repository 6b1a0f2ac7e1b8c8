#pragma once
// The component that says which behaviour a unit runs, and where that behaviour's state lies.

#include "platform/simulation/assets.h"
#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Fills a new state before the behaviour starts with it.
using InitStateEntity = FunctionRef<void(Frame&, Entity& state)>;

struct BehaviourController {
  AssetRef<Behaviour> behaviour;
  EntityRef behaviourState;
  using Fields = FieldList<&BehaviourController::behaviour, &BehaviourController::behaviourState>;

  const AssetClass* GetBehaviourType() const;  // none without a behaviour

  // The match's one instance of exactly this class.
  static const Behaviour* GetBehaviour(Frame& f, const AssetClass& type);

  // The old behaviour stops, and its state is destroyed, before the new one starts. The behaviour that runs already
  // goes on untouched unless it is forced to start again. None changes nothing.
  void ChangeBehaviour(Frame& f, ZarnUnit& unit, const Behaviour* next, bool forceStart = false);
  void ChangeBehaviour(Frame& f, ZarnUnit& unit, const Behaviour* next, InitStateEntity init, bool forceStart = false);
  // With a state that is there already; nothing happens when it is not.
  void ChangeBehaviour(Frame& f, ZarnUnit& unit, const Behaviour* next, EntityRef state);
  void DestroyBehaviour(Frame& f, ZarnUnit& unit);

  void UpdateDecisionPhase(Frame& f, ZarnUnit& unit);
  void UpdateActionPhase(Frame& f, ZarnUnit& unit);
  void OnGameDataCurrentStateChange(Frame& f, ZarnUnit& unit);

 private:
  void Start(Frame& f, ZarnUnit& unit, const Behaviour& next, Entity& state);
};

}  // namespace Kalvon::ZarnVorda
