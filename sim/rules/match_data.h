#pragma once
// Measures and times of a football match on this game's field. Rows and columns are cells of the play field, times are
// seconds. The values are the game's own; only what depends on the match type is set from outside.

#include <array>

#include "platform/simulation/assets.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class ZarnMatchData : public AssetOf<ZarnMatchData> {
 public:
  // The field
  int fieldBorderCellSize = 1;
  int endZoneRows = 2;
  int BorderAndEndZoneRows() const { return fieldBorderCellSize + endZoneRows; }
  int defaultKickoffRowIdx = 10;
  int safetyKickoffRowIdx = 7;
  int touchbackRows = 5;
  int fieldGoalZoneGridWidth = 2;
  FP scrimmageLineYPos = FP_0_05;

  // Kicks
  int kickOffRowsDistance = 12;
  int kickoffZoneColumns = 6;
  int kickoffZoneRows = 2;
  int kickMinRowsDistance = 11;
  int kickMaxRowsDistance = 13;
  int puntMinRowsDistance = 12;
  int puntMaxRowsDistance = 14;
  int kickerRowsDistance = 2;
  int punterRowsDistance = 2;

  // Downs, formations and card drops
  int downsToChangePossession = 5;
  std::array<ZarnPosition, 5> snapperPriority = {ZarnPosition::OLine, ZarnPosition::ORunningBack,
                                                 ZarnPosition::OWideReceiver, ZarnPosition::OTightEnd,
                                                 ZarnPosition::OQuarterback};
  std::array<ZarnPosition, 5> carrierPriority = {ZarnPosition::OQuarterback, ZarnPosition::OTightEnd,
                                                 ZarnPosition::OWideReceiver, ZarnPosition::ORunningBack,
                                                 ZarnPosition::OLine};
  FP deploymentAreaSizeFactor = FP_0_99;
  FP deploymentAreaExtraYards = 5;
  FP unitDeployFallTime = FP_0_25;

  // Taking the ball
  FP distanceToTakeTheBall = FP_0_50;
  FP catcherValidDistanceFromBall = 2;

  // How long the HUD and the phases take
  FP toggleStatusUITime = FP_0_25;
  FP scoreUITime = 4;
  FP playPhaseUITime = 2;
  FP halfTimeUITime = 3;
  FP sackTime = 5;
  FP kickPassUIDelay = 3;
  FP ballTargetUIExtraDuration = FP_0_50;
  FP changeBallPossessionTime = 2;
  FP matchWarmUpTime = 8;
  FP cinematicTime = 1;
  FP matchFinishedDelay = 2;
  FP enterOvertimeDelay = 1;
  FP struggleVfxCooldown = FP_0_25;

  // Turning, in degrees
  FP unitRotateMaxDegrees = 300;
  FP minAngleToLookTheBall = 40;

  // Set from the match's setup
  int fixedCardLevel = 0;
  int maxCardLevel = 0;
  bool isTutorialOffensiveMatch = false;
  bool isTutorialDefensiveMatch = false;
};

}  // namespace Kalvon::ZarnVorda
