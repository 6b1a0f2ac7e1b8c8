#pragma once
// Running backs wait for the hand-off of a called run. Otherwise they play by where they stand: in front of the ball
// carrier they run a route or block, behind him each archetype does what it does best.

#include "sim/positions/route_runner.h"

namespace Kalvon::ZarnVorda {

class RunningBack : public RouteRunnerOf<RunningBack, RBState> {
 protected:
  void OnInit(Frame& f, ZarnUnit& unit) const override;
  void OnPreSnapPhase(Frame& f, ZarnUnit& unit) const override;
  void OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const override;
  void OnBallFlyingPhase(Frame& f, ZarnUnit& unit) const override;
  void OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const override;

  virtual void InitUnit(Frame& f, ZarnUnit& unit, RBState& state) const;  // in every tick before the snap
  virtual void OnBackfield(Frame& f, ZarnUnit& unit, RBState& state) const = 0;
  virtual void OnFront(Frame& f, ZarnUnit& unit, RBState& state) const;  // runs a route

  // A wide receiver's place, shifted sideways by chance: one draw.
  static FPVector2 GetWaypointsRoot(Frame& f, const ZarnUnit& unit);

  static void StayNearQB(Frame& f, ZarnUnit& unit, const RBState& state);
  void ActAsWR(Frame& f, ZarnUnit& unit, RBWaypointsRootState& root,
               RBState& state) const;  // to the root, then a route
};

// Stays near the ball carrier; blocks when an opponent comes close, and runs a route when nobody has for a while.
class RunningBackAllPurpose : public ArchetypeOf<RunningBackAllPurpose, RunningBack, RBAllPurposeState> {
 protected:
  void InitUnit(Frame& f, ZarnUnit& unit, RBState& state) const override;
  void OnBackfield(Frame& f, ZarnUnit& unit, RBState& state) const override;
  std::optional<WaypointCoverage> GetWaypointLowestCoverage(Frame& f, ZarnUnit& unit, int receiversInSideCount,
                                                            FieldDirection currentDirection) const override;
};

// Never runs a route.
class RunningBackPowerRunner : public ArchetypeOf<RunningBackPowerRunner, RunningBack, RBPowerRunnerState> {
 protected:
  void OnBackfield(Frame& f, ZarnUnit& unit, RBState& state) const override;
  void OnFront(Frame& f, ZarnUnit& unit, RBState& state) const override;
};

// Goes out as one more receiver.
class RunningBackSatelliteBack : public ArchetypeOf<RunningBackSatelliteBack, RunningBack, RBSatelliteBackState> {
 protected:
  void InitUnit(Frame& f, ZarnUnit& unit, RBState& state) const override;
  void OnBackfield(Frame& f, ZarnUnit& unit, RBState& state) const override;
  std::optional<WaypointCoverage> GetWaypointLowestCoverage(Frame& f, ZarnUnit& unit, int receiversInSideCount,
                                                            FieldDirection currentDirection) const override;
};

}  // namespace Kalvon::ZarnVorda
