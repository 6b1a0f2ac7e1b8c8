/*
 * Answers the questions of IUnit from two sources. UnitView looks its entity up anew in every call
 * that needs it and falls back to a neutral value once the entity is gone, so a view can be kept
 * longer than its unit. ZarnTempUnit answers from a card together with the position and team
 * number that its owner writes into the public fields. GetLastPlayedUnit ranks both kinds side by
 * side through the interface.
 */
#include "sim/units/unit_view.h"

#include <algorithm>

#include "sim/schema/frame.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {

// ---- On the field

FPVector2 UnitView::GetPosition(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  return unit ? unit->GetXZPosition() : FPVector2{};
}

std::string_view UnitView::GetId(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  // The text belongs to the card; the returned view only borrows it.
  return unit ? std::string_view(unit->GetCard()->guid) : std::string_view();
}

bool UnitView::IsDeployed(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  return unit && unit->deployed;
}

EntityRefOf<Team> UnitView::GetTeam(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  return unit ? unit->team : EntityRefOf<Team>{};
}

ZarnPosition UnitView::GetRole(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  // The fallback is the enumeration's zero value, which looks like any other role. Ask IsValid
  // where the difference matters.
  return unit ? unit->GetAttributes()->Role() : ZarnPosition{};
}

std::string_view UnitView::GetArchetype(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  return unit ? std::string_view(unit->GetAttributes()->Archetype()) : std::string_view();
}

const AssetClass* UnitView::GetCurrentBehaviourType(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  return unit ? unit->GetCurrentBehaviourType() : nullptr;
}

bool UnitView::IsImmobilized(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  return unit && unit->IsImmobilized();
}

int UnitView::GetOrderPlayed(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  // With -1 a vanished unit ranks behind one with an order of 0 or more in GetLastPlayedUnit.
  return unit ? unit->orderPlayed : -1;
}

bool UnitView::IsFreeUnit(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  return unit && unit->IsFreeUnit();
}

FP UnitView::GetCreateTime(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  return unit ? unit->createTime : FP(-1);
}

bool UnitView::IsMoving(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  return unit && unit->movement.IsMoving();
}

bool UnitView::IsBeingBlocked(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  return unit && unit->IsBlocked();
}

bool UnitView::IsValid(Frame& f) const { return f.Get(m_unit) != nullptr; }

FPVector2 UnitView::GetDeployPosition(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  return unit ? Ground(unit->deploymentPosition) : FPVector2{};
}

bool UnitView::IsPastLineOfScrimmage(Frame& f) const {
  const ZarnUnit* unit = f.Get(m_unit);
  return unit && unit->IsPastLineOfScrimmage(f);
}

bool UnitView::IsInBackfield(Frame& f) const {
  // There is no check of its own here: for a vanished unit the question is put with the default
  // role, the origin and no team.
  return f.GetGameData().IsInBackfield(f, GetRole(f), GetPosition(f), GetTeam(f));
}

const IUnit* GetLastPlayedUnit(Frame& f, std::span<const IUnit* const> units) {
  // max_element keeps the first of equal values, so orders of 3, 7 and 7 give the second unit. An
  // empty span gives its end, which becomes null below.
  const auto last = std::ranges::max_element(units, {}, [&](const IUnit* unit) { return unit->GetOrderPlayed(f); });
  return last == units.end() ? nullptr : *last;
}

// ---- Still a card

FPVector2 ZarnTempUnit::GetPosition(Frame&) const { return position; }
// The card must be set by now; a default-constructed ZarnTempUnit has none.
std::string_view ZarnTempUnit::GetId(Frame&) const { return card->guid; }
bool ZarnTempUnit::IsDeployed(Frame&) const { return false; }
EntityRefOf<Team> ZarnTempUnit::GetTeam(Frame& f) const { return f.GetTeam(teamIdx).Ref(); }
ZarnPosition ZarnTempUnit::GetRole(Frame&) const {
  const UnitAttributes* unit = card->GetUnitAttributes();
  // A card may come without unit attributes and then gets the default role, as a vanished unit
  // does.
  return unit ? unit->Role() : ZarnPosition{};
}
std::string_view ZarnTempUnit::GetArchetype(Frame&) const {
  const UnitAttributes* unit = card->GetUnitAttributes();
  return unit ? std::string_view(unit->Archetype()) : std::string_view();
}
const AssetClass* ZarnTempUnit::GetCurrentBehaviourType(Frame&) const { return nullptr; }
bool ZarnTempUnit::IsImmobilized(Frame&) const { return false; }
// A card ranks as if it were played now. TransferBall takes this index less one for the last unit
// before a pass, so at an index of 7 that unit is 6 and the card is 7.
int ZarnTempUnit::GetOrderPlayed(Frame& f) const { return f.GetGameData().currentState.playerIncrementalIndex; }
bool ZarnTempUnit::IsFreeUnit(Frame&) const { return card->IsFreeUnit(); }
// The present time, so the card's unit would have an age of zero.
FP ZarnTempUnit::GetCreateTime(Frame& f) const { return f.Globals().simulationTime; }
bool ZarnTempUnit::IsMoving(Frame&) const { return false; }
bool ZarnTempUnit::IsBeingBlocked(Frame&) const { return false; }
// No entity stands behind a card that could vanish.
bool ZarnTempUnit::IsValid(Frame&) const { return true; }
FPVector2 ZarnTempUnit::GetDeployPosition(Frame&) const { return position; }
bool ZarnTempUnit::IsPastLineOfScrimmage(Frame& f) const {
  // Judged by the previewed position, so the answer changes as the position is moved.
  return f.GetGameData().IsPastLineOfScrimmage(f, position, GetTeam(f));
}
bool ZarnTempUnit::IsInBackfield(Frame& f) const {
  return f.GetGameData().IsInBackfield(f, GetRole(f), position, GetTeam(f));
}

}  // namespace Kalvon::ZarnVorda
