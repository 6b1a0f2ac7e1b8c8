// The systems of a match, in the order in which every tick runs them.

#include "sim/behaviours/movement_system.h"
#include "sim/behaviours/runner_tacklers_system.h"
#include "sim/rules/game_system.h"
#include "sim/rules/late_update_system.h"
#include "sim/rules/phase_system.h"
#include "sim/schema/frame.h"
#include "sim/units/buff_system.h"
#include "sim/units/entity_physics_system.h"
#include "sim/units/special_ability_system.h"
#include "sim/units/stamina_system.h"
#include "sim/units/unit_animator_system.h"
#include "sim/units/unit_spawn_system.h"

namespace Kalvon::ZarnVorda {

// Each call builds a new set and passes its ownership to the caller. Positions count from 0:
// StaminaSystem is number 7, and a system put in before it would make it 8 and shift all that
// follow, along with their bits.
std::vector<std::unique_ptr<MatchSystem>> CreateSystems() {
  std::vector<std::unique_ptr<MatchSystem>> systems;
  systems.push_back(std::make_unique<BuffSystem>());
  systems.push_back(std::make_unique<KalvonGameSystem>());
  systems.push_back(std::make_unique<GamePhaseSystem>());
  systems.push_back(std::make_unique<UnitSpawnSystem>());
  systems.push_back(std::make_unique<RunnerTacklersSystem>());
  systems.push_back(std::make_unique<EntityPhysicsSystem>());
  systems.push_back(std::make_unique<MovementSystem>());
  systems.push_back(std::make_unique<StaminaSystem>());
  // Not the last one despite its name: abilities and the animator still update after it in the
  // same tick.
  systems.push_back(std::make_unique<LateUpdateSystem>());
  // What its update changes, BuffSystem's update sees only in the next tick.
  systems.push_back(std::make_unique<SpecialAbilitySystem>());
  systems.push_back(std::make_unique<UnitAnimatorSystem>());
  return systems;
}

}  // namespace Kalvon::ZarnVorda
