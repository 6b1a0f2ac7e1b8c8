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

  // `unit` is the one whose manager this is.
  void SetupNewTarget(Frame& f, ZarnUnit& unit, ZarnUnit& target);
  void ReleaseBlock(Frame& f, ZarnUnit& unit);
  void CleanBlockState(Frame& f, ZarnUnit& unit);

  void StartStruggle(Frame& f, ZarnUnit& unit);
  void ResolveStruggle(Frame& f, ZarnUnit& unit);
  void EndStruggleEarly() { currentStruggleType = StruggleType::None; }
};

}  // namespace Kalvon::ZarnVorda
