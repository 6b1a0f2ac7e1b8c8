#pragma once
// Who blocks whom, and the struggle between the two. Both ends of a block always point at each other.

#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct UnitBlockManager {
  StruggleType currentStruggleType;
  EntityRefOf<ZarnUnit> blockTarget;  // whom this unit blocks
  EntityRefOf<ZarnUnit> blocker;      // who blocks this unit
  FP translationSpeed;                // of the pair
  BlockResolutionType resolution;     // of the running round, drawn when it began
  FP initialStruggleTime;
  using Fields = FieldList<&UnitBlockManager::currentStruggleType, &UnitBlockManager::blockTarget,
                           &UnitBlockManager::blocker, &UnitBlockManager::translationSpeed,
                           &UnitBlockManager::resolution, &UnitBlockManager::initialStruggleTime>;

  bool IsBlocking() const { return !blockTarget.IsNone(); }
  bool IsBlocked() const { return !blocker.IsNone(); }
  ZarnUnit* GetBlockTarget(Frame& f) const;
  ZarnUnit* GetBlocker(Frame& f) const;
  ZarnUnit* GetOpponent(Frame& f) const;  // the one or the other

  // `unit` is the one whose manager this is.
  void SetupNewTarget(Frame& f, ZarnUnit& unit, ZarnUnit& target);  // the struggle begins, and may be over at once
  void ResolveStruggle(Frame& f, ZarnUnit& unit);  // of the two only the blocker's call decides anything
  void EndStruggleEarly() { currentStruggleType = StruggleType::None; }  // with his next action, without an outcome
  void ReleaseBlock(Frame& f, ZarnUnit& unit);

 private:
  void CleanBlockState(Frame& f, ZarnUnit& unit);
};

}  // namespace Kalvon::ZarnVorda
