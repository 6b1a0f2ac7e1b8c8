/*
 * Pushes overlapping units apart in two passes over them. The first finds the pairs in contact and
 * gathers push directions and speeds in their EntityPhysics; the second averages the speeds, moves
 * the units and clears the directions. No unit moves before all contacts are known, so the order
 * of the units does not change who touches whom.
 */
#include "sim/units/entity_physics.h"

#include <array>
#include <bitset>

#include "sim/schema/frame.h"
#include "sim/units/entity_physics_system.h"

namespace Kalvon::ZarnVorda {
namespace {

using Contacts = std::array<std::bitset<ZarnUnit::MaxCount>, ZarnUnit::MaxCount>;  // by slot: who touches whom

// One-sided: a unit with both layers minds one that has a single layer, not the other way round. Either is enough for
// the pair to be found.
bool MindsLayersOf(const EntityPhysics& physics, const EntityPhysics& other) {
  // Layers 3 mind layers 1, as 1 & 3 is 1, but 1 does not mind 3, as 3 & 1 is not 3. A unit
  // without layers is never part of a pair.
  return physics.layer != 0 && other.layer != 0 && (other.layer & physics.layer) == other.layer;
}

bool IsColliding(const ZarnUnit& unit, const ZarnUnit& other) {
  FP reach = unit.entityPhysics.radius + other.entityPhysics.radius;
  // Squares are compared to spare a square root: radii 1 and 2 touch up to a squared distance of
  // 9, that one included.
  return SqrLength(unit.GetXZPosition() - other.GetXZPosition()) <= reach * reach;
}

void FindContacts(Frame& f, ZarnUnit& unit, Contacts& contacts) {
  EntityPhysics& physics = unit.entityPhysics;
  if (!physics.collisionsEnabled) return;
  physics.avgSpeed = 0;

  auto own = static_cast<std::size_t>(unit.Index());
  for (ZarnUnit& other : f.All<ZarnUnit>()) {
    auto others = static_cast<std::size_t>(other.Index());
    // Contacts are marked for both sides, so a pair found from one unit is skipped from the other
    // and not pushed twice.
    if (own == others || !other.entityPhysics.collisionsEnabled || contacts[own][others]) continue;
    if (!MindsLayersOf(physics, other.entityPhysics) || !IsColliding(unit, other)) continue;

    contacts[own].set(others);
    contacts[others].set(own);
    physics.AddCollisionSpeed(other.entityPhysics, other.movement.Speed());

    FPVector2 away = unit.GetXZPosition() - other.GetXZPosition();
    // Two units on the same spot have no direction between them; a fixed one along x still parts
    // them.
    away = away == FPVector2{} ? FPVector2{1, 0} : Normalize(away);
    physics.AddToPushDirection(away);
    other.entityPhysics.AddToPushDirection(-away);
  }
}

void Push(Frame& f, ZarnUnit& unit, const Contacts& contacts) {
  EntityPhysics& physics = unit.entityPhysics;
  if (physics.pushDirection != FPVector2{} && physics.initialized) {
    const auto touching = static_cast<int>(contacts[static_cast<std::size_t>(unit.Index())].count());
    // A unit at speed 4 that gathered 2 from its single contact gets (2 + 4) / 2 = 3.
    physics.avgSpeed = (physics.avgSpeed + unit.movement.Speed()) / (touching + 1);
    FPVector2 offset{};
    if (physics.canBePushed && physics.collisionsEnabled) {
      offset = physics.pushDirection * physics.config->pushForce * f.DeltaTime();
    }
    FPVector2 position = unit.GetXZPosition() + offset;
    unit.transform.position = {position.x, 0, position.y};
  }
  // Cleared for units that were not moved as well, or the old push would carry over into the next
  // tick.
  physics.pushDirection = {};
}

}  // namespace

void EntityPhysics::Init(FP collisionRadius) {
  canBePushed = true;
  radius = collisionRadius;
  collisionsEnabled = false;
}

// Normalising after each addition keeps many contacts from pushing harder than one, and gives
// later ones more weight.
void EntityPhysics::AddToPushDirection(FPVector2 direction) { pushDirection = Normalize(pushDirection + direction); }

void EntityPhysics::AddCollisionSpeed(const EntityPhysics& other, FP speed) {
  if (other.initialized) avgSpeed += speed;
}

FP EntityPhysics::CollisionSpeedFactor(FP speed) const {
  // An average of 3 at speed 4 gives 0.75; the check keeps a standing unit from dividing by zero.
  return avgSpeed == 0 || speed == 0 ? FP(1) : avgSpeed / speed;
}

void EntityPhysicsSystem::Update(Frame& f) {
  if (!f.CanUpdateSystems()) return;
  // A bitset starts with all bits clear, so contacts last for one update only.
  Contacts contacts;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) FindContacts(f, unit, contacts);
  for (ZarnUnit& unit : f.All<ZarnUnit>()) Push(f, unit, contacts);
}

}  // namespace Kalvon::ZarnVorda
