#pragma once
// The component that says which position a unit plays, and where that position's state lies.

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct PositionController {
  AssetRef<Position> position;
  EntityRef positionState;

  using Fields = FieldList<&PositionController::position, &PositionController::positionState>;

  void Update(Frame& f, ZarnUnit& unit);

  // Takes leave of the old position, state included, before the new one starts. None, or the same one, changes nothing.
  void ChangePosition(Frame& f, ZarnUnit& unit, const Position* position);
  void ChangePosition(Frame& f, ZarnUnit& unit, const AssetClass& positionType);
  void DestroyPosition(Frame& f, ZarnUnit& unit);

  const AssetClass* GetPositionType() const;  // none without a position

  template <class T>
  T* GetCurrentPosition() const {  // exactly a T: a derived class gives none
    return GetPositionType() == &T::Class ? AssetDatabase::Find<T>(position.id) : nullptr;
  }
};

}  // namespace Kalvon::ZarnVorda
