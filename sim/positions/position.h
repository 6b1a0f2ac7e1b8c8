#pragma once
// The football brain of one kind of unit. One position serves every unit that plays it, so it remembers nothing
// itself: what changes lies in the unit and in the unit's position state. The match asks a unit's position through
// this class, without knowing which one it is.

#include <cstdint>
#include <optional>
#include <span>

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class FieldPositionArea;
class IUnit;
struct PlayCall;

class Position : public AssetOf<Position> {
 public:
  void Init(Frame& f, ZarnUnit& unit) const;                // gives the unit a new position state
  void Destroy(Frame& f, ZarnUnit& unit) const;             // and takes it away again
  virtual void Update(Frame& f, ZarnUnit& unit) const = 0;  // decides what the unit does in this tick

  virtual void OnPreSnapStart(Frame& f, ZarnUnit& unit) const = 0;  // once per play, when the units have been placed

  virtual bool CanDeceiveAsBallRunner(Frame& f) const = 0;
  virtual bool CanInterceptAPass(Frame& f) const = 0;
  virtual bool KeepPocketAsBlocker(Frame& f, const ZarnUnit& unit) const = 0;  // with nobody to block

  // Where a ball of that speed must be thrown so that it meets the running unit.
  virtual FPVector2 GetPassTargetPosition(Frame& f, const ZarnUnit& unit, FP ballSpeed) const = 0;

  // Pass or run, and to whom? The carrier may still be a card, and so may the units in tempUnits, the newest last.
  virtual PlayCall GetPlayType(Frame& f, const IUnit& ballCarrier, std::span<const IUnit* const> tempUnits) const = 0;

  virtual std::optional<FPVector2> GetCurrentWaypoint(Frame& f, const ZarnUnit& unit) const = 0;  // of his route
  virtual std::int32_t GetCurrentPositionWaypoint(Frame& f, ZarnUnit& unit) const = 0;  // every call uses up an entry

  // The zone that a zone defender holds; none for a role without zones.
  const FieldPositionArea* GetClosestCoverageArea(Frame& f, const ZarnUnit& unit) const;

 protected:
  virtual EntityRef CreateStateEntity(Frame& f) const = 0;
  virtual void OnInit(Frame&, ZarnUnit&) const {}
  virtual void OnDestroy(Frame&, ZarnUnit&) const {}
};

}  // namespace Kalvon::ZarnVorda
