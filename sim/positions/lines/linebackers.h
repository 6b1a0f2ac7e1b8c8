#pragma once
// Linebackers tackle; two of the three read the play first.

#include "sim/positions/defender.h"

namespace Kalvon::ZarnVorda {

class Linebacker : public AssetOf<Linebacker, Defender> {};

class LinebackerPassRusher : public PositionOf<LinebackerPassRusher, Linebacker, LBPassRusherState> {};

// Shadows a running back from its own depth, and attacks when he crosses the line of scrimmage.
class LinebackerRunStopper : public PositionOf<LinebackerRunStopper, Linebacker, LBRunStopperState> {
 protected:
  void OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const override;
};

// Drops into its zone against a pass.
class LinebackerZoneDefender : public PositionOf<LinebackerZoneDefender, Linebacker, LBZoneDefenderState> {
 public:
  bool CanDeceiveAsBallRunner(Frame&) const override { return true; }
  bool CanInterceptAPass(Frame&) const override { return true; }

 protected:
  void OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const override { ReadPlay(f, unit); }
};

}  // namespace Kalvon::ZarnVorda
