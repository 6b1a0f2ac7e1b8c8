#pragma once
// Offensive linemen block from the snap to the whistle; whom, the coach decides.

#include "sim/positions/base_position.h"

namespace Kalvon::ZarnVorda {

class OffensiveLine : public AssetOf<OffensiveLine, ZarnBasePosition> {
 protected:
  void OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const override;
  void OnBallFlyingPhase(Frame& f, ZarnUnit& unit) const override;
  void OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const override;
};

class OffensiveLinePassProtector : public PositionOf<OffensiveLinePassProtector, OffensiveLine, OLPassProtectorState> {
};
class OffensiveLineFreeUnit : public PositionOf<OffensiveLineFreeUnit, OffensiveLine, OLFreeUnitState> {};

// Does not hold the pocket. With nobody to block for a while he runs ahead and shields a receiver.
class OffensiveLineRunBlocker : public PositionOf<OffensiveLineRunBlocker, OffensiveLine, OLRunBlockerState> {
 public:
  bool KeepPocketAsBlocker(Frame&, const ZarnUnit&) const override { return false; }

 protected:
  void OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const override;
};

}  // namespace Kalvon::ZarnVorda
