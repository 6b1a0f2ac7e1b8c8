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
  FP sideFilterTolerance = FP_0_05;  // so near the middle a unit is on both sides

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

  // ---- No rule reads what follows: changing it changes no match

  // Lining up
  int freeLinemenCount = 2;
  FP oLinemenSeparation = 4;
  FP oLinemenSeparationPunt = FP::Parse("7.5");
  FP dLinemenMinSeparation = 3;
  FP dLinemenMaxSeparation = 6;
  FP dLinemenMaxSeparationPunt = FP::Parse("7.5");
  FP dLinemenMinUnitsSeparation = 3;
  int oLinemenRowDisplacementOnKickOff = 3;
  int dLinemenRowDisplacementOnKickOff = 0;
  int dLinemenRowDisplacementOnPunt = 2;
  int oKickPositionRowDisplacement = 3;
  int kickOffKickerPositionRowDisplacement = -2;
  int puntFreeRBRowDisplacement = -2;
  int catcherRowsDistance = 10;

  // Kicking, catching and running
  FP fieldGoalDirectionFactor = 2;
  FP puntDistanceToCatch = FP_0_20;
  FP kickoffDistanceToCatch = 2;
  FP snapDistanceToCatch = 1;
  FP minDistanceToReceptionAnimation = 4;
  FP angleToMakeHorizontalJuke = 45;
  FP exhaustedSpeedReduction = -FP_0_20;
  FP exhaustedSkillReduction = -50;

  // Passing
  FP wooblyPassPenalty = FP_0_50;
  FP qbTimeBeforeInitialMostOpenCheck = FP::Parse("0.75");
  FP qbMinPassLeadCoefficient = FP::Parse("1.75");
  FP qbMaxPassLeadCoefficient = 4;

  // Pauses
  FP preStartPhaseTimer = 3 - FP_0_01;
  FP postCinematicTime = FP_0_50;
  FP deadBallTime = FP::Parse("1.25");
  FP coinTossDuration = 5;

  // The rules take the first two from the passer's attributes, the others from ConstantsData.
  FP ballSpeedLob = 6;
  FP bulletPassMaxYards = 10;
  FP ballSpeedKickOff = 7;
  FP qbTuckAndRunRadius = FP::Parse("2.5");
  FP qbTuckAndRunInPocketRadius = FP::Parse("3.5");
  FP qbTimeWithoutReceiverBeforeTuckAndRun = FP::Parse("3.25");
  FP ballHawkTargetPositionYardsOffset = 5;
  FP waypointCheckRadius = 2;
};

}  // namespace Kalvon::ZarnVorda
