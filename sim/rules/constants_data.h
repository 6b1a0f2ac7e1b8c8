#pragma once
// The match's tuning numbers, from the game data's "constants". Lengths are field units, times seconds, unless the name
// says yards or the comment says otherwise.

#include <string>

#include "platform/simulation/assets.h"
#include "sim/schema/forward.h"

namespace base {
class Value;
}

namespace Kalvon::ZarnVorda {

class ConstantsData : public AssetOf<ConstantsData> {
 public:
  explicit ConstantsData(const base::Value& titleData);  // a missing key is logged and gets its default

  // Stamina that an action costs
  FP passQBCost, passReceiverCost;
  FP coverPowerFactor, blockPowerFactor, waypointPowerFactor;
  FP tackleAvoidSCF, tackleStruggleSCF;

  // Contests of skills
  FP multipleSkillsFactor, skillContestMaster;

  // The pocket
  FP pocketAreaDepth, pocketAreaWidth;
  FP pocketIntegrityDistance, timeBeforePocketIntegrityCheck;
  FP blockerPocketDistance, noTargetBlockerMaxUpYards, qBMaxBackwardsYards;

  // Reactions and predictions
  FP maxInitialDelay, fooledTime, predictionDistanceMultiplier, coverUnitYards;

  // The ball in the air
  FP wooblyMinScatter, wooblyMaxScatter;
  FP maxTimeToCompletePass, passCheckDistance, knockDownRadiusYards, ballSpeedKickOff;

  // Tackles; the radii and the angle (degrees) within which a tackler acts
  FP tackleRadius, struggleRadius, deceptionRadius, deceptionAngle;
  FP tackleStunDuration, tackleStunPushDuration, tackleStunPushDistance;
  FP stunMinPushMultiplier, stunAngleForMaxPush;
  FP interceptionStunDuration, interceptionStunPushDuration, interceptionStunPushDistance;
  int minUnitsInstantTackle;

  // Movement: factors of the speed
  FP jogSpeedReduction, walkSpeedReduction;

  // Blocks
  FP struggleInstantWinDuration, blockBreakAngle;
  FP struggleEndSpeedDebuff, struggleEndDebuffTime;
  int runStruggleType, passStruggleType;

  // How open a receiver is: the lower the score, the better
  int opennessWideOpenScore, opennessOpenScore, opennessDistanceScore, qbOpennessCloseEndzoneBonus;
  FP qbOpennessCloseEndzoneYards, qbBulletCheckRadius, qbLobCheckRadius;

  // When the quarterback runs himself, and what a hand-off costs him
  FP qbTimeWithoutReceiverBeforeTuckAndRun;
  FP qbLongestWait;  // seconds after which he gets rid of the ball, whatever he sees; 0 for no limit
  FP rollOutTimeBeforeTuckAndRunCheck, qbTuckAndRunRadius, qbTuckAndRunInPocketRadius;
  FP routeDeceptionYardsDistance;
  FP qbHandoffSpeedDebuff, qbHandoffDebuffTime;
  FP handoffAreaWidth, handoffAreaHeight;

  // Single positions
  FP waypointCheckRadius;
  FP runBlockerProtectTime, runBlockerProtectDistance;
  FP safetyZoneDefenderCheckRadius, safetyPassRusherFrontOffset;
  FP ballHawkTargetPositionYardsOffset, ballHawkZoneWaitTime;
  FP markDistance;
  FP preventZoneSizeX, preventZoneSizeY, preventRunTackleDistance;
  FP preventStatsDebuff, preventStatsDebuffYards;

  // The game
  FP overtimeTime;
  int touchdownPoints, fieldGoalPoints, safetyPoints;

  // Names of other data
  std::string defaultRunnerArchetype;
  std::string preSnapOffenseId, preSnapDefenseId, coverageZonesId;  // area groups
};

}  // namespace Kalvon::ZarnVorda
