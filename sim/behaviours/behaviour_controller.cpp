#include "sim/behaviours/behaviour_controller.h"

#include <fmt/format.h>

#include "sim/behaviours/behaviour.h"

namespace Kalvon::ZarnVorda {

const AssetClass* BehaviourController::GetBehaviourType() const {
  const Behaviour* running = behaviour.Get();
  return running ? &running->GetClass() : nullptr;
}

const Behaviour* BehaviourController::GetBehaviour(Frame& f, const AssetClass& type) {
  return static_cast<Behaviour*>(f.Globals().behaviours->GetAssetObject(type));
}

void BehaviourController::ChangeBehaviour(Frame& f, ZarnUnit& unit, const Behaviour* next, bool forceStart) {
  ChangeBehaviour(
      f, unit, next, [](Frame&, Entity&) {}, forceStart);
}

void BehaviourController::ChangeBehaviour(Frame& f, ZarnUnit& unit, const Behaviour* next, InitStateEntity init,
                                          bool forceStart) {
  if (!next || (behaviour.Get() == next && !forceStart)) return;
  DestroyBehaviour(f, unit);

  // A stopped state keeps its place until the tick ends, so a small pool may be full. The unit then does nothing for a
  // tick, and its position tries again.
  Entity* state = next->CreateStateEntity(f);
  if (!state) {
    SimulationLog().Warning(fmt::format("No available entities for {}", next->GetClass().name));
    return;
  }
  init(f, *state);
  Start(f, unit, *next, *state);
}

void BehaviourController::ChangeBehaviour(Frame& f, ZarnUnit& unit, const Behaviour* next, EntityRef state) {
  if (!next || behaviourState == state) return;
  Entity* entity = f.Get(state);
  if (!entity) return;
  DestroyBehaviour(f, unit);
  Start(f, unit, *next, *entity);
}

// While a behaviour starts, the controller has no state: the behaviour works on the one that it is given.
void BehaviourController::Start(Frame& f, ZarnUnit& unit, const Behaviour& next, Entity& state) {
  behaviour = &next;
  next.Start(f, unit, state);
  if (behaviour.Get() == &next) {
    behaviourState = state.Ref();
  } else {
    f.Destroy(&state);  // it has changed the unit's behaviour itself
  }
}

void BehaviourController::DestroyBehaviour(Frame& f, ZarnUnit& unit) {
  const Behaviour* running = behaviour.Get();
  if (!running) return;
  Entity* state = f.Get(behaviourState);
  running->Stop(f, unit, state);
  behaviourState = {};
  behaviour = nullptr;
  if (state) {
    f.Destroy(state);
  } else {
    SimulationLog().Error("[Behaviour] Error try to Destroy null Entity Fix me");
  }
}

void BehaviourController::UpdateDecisionPhase(Frame& f, ZarnUnit& unit) {
  Entity* state = f.Get(behaviourState);
  if (state && behaviour) behaviour->UpdateDecisionPhase(f, unit, *state);
}
void BehaviourController::UpdateActionPhase(Frame& f, ZarnUnit& unit) {
  Entity* state = f.Get(behaviourState);
  if (state && behaviour) behaviour->UpdateActionPhase(f, unit, *state);
}
void BehaviourController::OnGameDataCurrentStateChange(Frame& f, ZarnUnit& unit) {
  Entity* state = f.Get(behaviourState);
  if (state && behaviour) behaviour->GameDataCurrentStateChange(f, unit, *state);
}

}  // namespace Kalvon::ZarnVorda
