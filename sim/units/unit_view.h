#pragma once
// Units seen alike, whether they stand on the field or are still cards: what the searches and the previews of a dragged
// card ask about them.

#include <span>
#include <string_view>

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class IUnit {
 public:
  virtual ~IUnit() = default;
  virtual EntityRefOf<ZarnUnit> Ref() const { return {}; }  // none for a card
  virtual FPVector2 GetPosition(Frame& f) const = 0;
  virtual std::string_view GetId(Frame& f) const = 0;  // card name, "_", level
  virtual bool IsDeployed(Frame& f) const = 0;
  virtual EntityRefOf<Team> GetTeam(Frame& f) const = 0;
  virtual ZarnPosition GetRole(Frame& f) const = 0;
  virtual std::string_view GetArchetype(Frame& f) const = 0;
  virtual const AssetClass* GetCurrentBehaviourType(Frame& f) const = 0;
  virtual bool IsImmobilized(Frame& f) const = 0;
  virtual int GetOrderPlayed(Frame& f) const = 0;
  virtual bool IsFreeUnit(Frame& f) const = 0;
  virtual FP GetCreateTime(Frame& f) const = 0;
  virtual bool IsMoving(Frame& f) const = 0;
  virtual bool IsBeingBlocked(Frame& f) const = 0;
  virtual bool IsValid(Frame& f) const = 0;
  virtual FPVector2 GetDeployPosition(Frame& f) const = 0;
  virtual bool IsPastLineOfScrimmage(Frame& f) const = 0;
  virtual bool IsInBackfield(Frame& f) const = 0;
};

// A unit on the field. One that no longer exists is not valid, has no team and stands at the origin.
class UnitView final : public IUnit {
 public:
  UnitView() = default;
  UnitView(EntityRefOf<ZarnUnit> unit) : m_unit(unit) {}
  EntityRefOf<ZarnUnit> Ref() const override { return m_unit; }

  FPVector2 GetPosition(Frame& f) const override;
  std::string_view GetId(Frame& f) const override;
  bool IsDeployed(Frame& f) const override;
  EntityRefOf<Team> GetTeam(Frame& f) const override;
  ZarnPosition GetRole(Frame& f) const override;
  std::string_view GetArchetype(Frame& f) const override;
  const AssetClass* GetCurrentBehaviourType(Frame& f) const override;
  bool IsImmobilized(Frame& f) const override;
  int GetOrderPlayed(Frame& f) const override;
  bool IsFreeUnit(Frame& f) const override;
  FP GetCreateTime(Frame& f) const override;
  bool IsMoving(Frame& f) const override;
  bool IsBeingBlocked(Frame& f) const override;
  bool IsValid(Frame& f) const override;
  FPVector2 GetDeployPosition(Frame& f) const override;
  bool IsPastLineOfScrimmage(Frame& f) const override;
  bool IsInBackfield(Frame& f) const override;

 private:
  EntityRefOf<ZarnUnit> m_unit{};
};

// The first of those that came latest; none of nobody.
const IUnit* GetLastPlayedUnit(Frame& f, std::span<const IUnit* const> units);

// A card as if its first unit stood at a point: how would the play look with it? Never part of the frame.
class ZarnTempUnit final : public IUnit {
 public:
  ZarnTempUnit() = default;
  explicit ZarnTempUnit(const ZarnCardAsset* card) : card(card) {}

  const ZarnCardAsset* card = nullptr;
  FPVector2 position{};
  int teamIdx = 0;  // number of the team in the frame

  FPVector2 GetPosition(Frame& f) const override;
  std::string_view GetId(Frame& f) const override;
  bool IsDeployed(Frame& f) const override;
  EntityRefOf<Team> GetTeam(Frame& f) const override;
  ZarnPosition GetRole(Frame& f) const override;
  std::string_view GetArchetype(Frame& f) const override;
  const AssetClass* GetCurrentBehaviourType(Frame& f) const override;
  bool IsImmobilized(Frame& f) const override;
  int GetOrderPlayed(Frame& f) const override;
  bool IsFreeUnit(Frame& f) const override;
  FP GetCreateTime(Frame& f) const override;
  bool IsMoving(Frame& f) const override;
  bool IsBeingBlocked(Frame& f) const override;
  bool IsValid(Frame& f) const override;
  FPVector2 GetDeployPosition(Frame& f) const override;
  bool IsPastLineOfScrimmage(Frame& f) const override;
  bool IsInBackfield(Frame& f) const override;
};

}  // namespace Kalvon::ZarnVorda
