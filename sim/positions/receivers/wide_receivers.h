#pragma once
// Wide receivers run their route until the play is decided, then they block. The archetypes differ in the directions
// in which they look for a gap.

#include "sim/positions/route_runner.h"

namespace Kalvon::ZarnVorda {

class WideReceiver : public RouteRunnerOf<WideReceiver, WRState> {
 protected:
  void OnPreSnapPhase(Frame& f, ZarnUnit& unit) const override;
  void OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const override;
  void OnBallFlyingPhase(Frame& f, ZarnUnit& unit) const override;
  void OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const override;
};

class WideReceiverAllPurpose : public ArchetypeOf<WideReceiverAllPurpose, WideReceiver, WRAllPurposeState> {
 protected:
  std::optional<WaypointCoverage> GetWaypointLowestCoverage(Frame& f, ZarnUnit& unit, int receiversInSideCount,
                                                            FieldDirection currentDirection) const override;
};

class WideReceiverDeepReceiver : public ArchetypeOf<WideReceiverDeepReceiver, WideReceiver, WRDeepReceiverState> {
 protected:
  std::optional<WaypointCoverage> GetWaypointLowestCoverage(Frame& f, ZarnUnit& unit, int receiversInSideCount,
                                                            FieldDirection currentDirection) const override;
};

class WideReceiverPossessionReceiver
    : public ArchetypeOf<WideReceiverPossessionReceiver, WideReceiver, WRPossessionReceiverState> {
 protected:
  // Marked, it never keeps its direction, and comes back when the sideline leaves no other way.
  std::optional<WaypointCoverage> GetWaypointLowestCoverage(Frame& f, ZarnUnit& unit, int receiversInSideCount,
                                                            FieldDirection currentDirection) const override;
};

}  // namespace Kalvon::ZarnVorda
