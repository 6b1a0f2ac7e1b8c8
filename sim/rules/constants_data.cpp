/*
 * Fills the match's tuning numbers once, in the constructor, from the "constants" map of the game
 * data. Fractional values are stored there as whole numbers and divided by 100, 10 or 1 on
 * reading, so the divisor chosen for a field is part of its meaning. Most keys are derived from
 * the names of the members, and the others are spelled out. Whole numbers, points and texts go
 * through small local readers, because their targets are not fixed-point fields.
 */
#include "sim/rules/constants_data.h"

#include "sim/schema/json_utils.h"

namespace Kalvon::ZarnVorda {
namespace {

// The sheet holds whole numbers, most of them hundredths.
constexpr int Hundredths = 100, Tenths = 10, Ones = 1;

// The key is the member's own name unless one is passed, so renaming a member also changes the key
// it is read from. `otherwise` is in the sheet's units, before the division.
template <auto Member>
void Read(ConstantsData& constants, const base::Value& sheet, int divisor, int otherwise = 0,
          std::string_view key = MemberName<Member>()) {
  constants.*Member = JsonUtils::GetFloatValue(sheet, key, divisor, otherwise);
}

// Expands to one Read per member, in list order. There is no room for a key or a default here, so
// a field that needs either must be read singly.
template <auto... Members>
void ReadAll(ConstantsData& constants, const base::Value& sheet, int divisor, FieldList<Members...>) {
  (Read<Members>(constants, sheet, divisor), ...);
}

}  // namespace

ConstantsData::ConstantsData(const base::Value& titleData) {
  using C = ConstantsData;
  // Without a proper map an empty one stands in, so each lookup below simply finds nothing and the
  // constructor still runs through.
  const base::Value sheet = titleData["constants"].IsMap() ? titleData["constants"] : base::Value::Map();

  ReadAll(
      *this, sheet, Hundredths,
      FieldList<
          &C::passQBCost, &C::passReceiverCost, &C::coverPowerFactor, &C::blockPowerFactor, &C::waypointPowerFactor,
          &C::tackleAvoidSCF, &C::tackleStruggleSCF, &C::multipleSkillsFactor, &C::skillContestMaster,
          &C::pocketAreaDepth, &C::pocketIntegrityDistance, &C::timeBeforePocketIntegrityCheck,
          &C::blockerPocketDistance, &C::noTargetBlockerMaxUpYards, &C::qBMaxBackwardsYards, &C::maxInitialDelay,
          &C::fooledTime, &C::predictionDistanceMultiplier, &C::coverUnitYards, &C::wooblyMinScatter,
          &C::wooblyMaxScatter, &C::maxTimeToCompletePass, &C::passCheckDistance, &C::knockDownRadiusYards,
          &C::tackleRadius, &C::struggleRadius, &C::deceptionRadius, &C::deceptionAngle, &C::tackleStunDuration,
          &C::tackleStunPushDuration, &C::tackleStunPushDistance, &C::stunMinPushMultiplier, &C::stunAngleForMaxPush,
          &C::interceptionStunDuration, &C::interceptionStunPushDuration, &C::interceptionStunPushDistance,
          &C::jogSpeedReduction, &C::walkSpeedReduction, &C::struggleInstantWinDuration, &C::blockBreakAngle,
          &C::struggleEndSpeedDebuff, &C::struggleEndDebuffTime, &C::qbOpennessCloseEndzoneYards,
          &C::qbTimeWithoutReceiverBeforeTuckAndRun, &C::qbLongestWait, &C::rollOutTimeBeforeTuckAndRunCheck,
          &C::qbTuckAndRunRadius, &C::qbTuckAndRunInPocketRadius, &C::qbHandoffSpeedDebuff, &C::qbHandoffDebuffTime>{});
  Read<&C::routeDeceptionYardsDistance>(*this, sheet, Ones);
  // Defaults are written as the sheet would hold them: 700 hundredths give a speed of 7.
  Read<&C::ballSpeedKickOff>(*this, sheet, Hundredths, 700);
  Read<&C::handoffAreaWidth>(*this, sheet, Hundredths, 600);
  Read<&C::handoffAreaHeight>(*this, sheet, Hundredths, 800);
  Read<&C::pocketAreaWidth>(*this, sheet, Hundredths, 500);
  Read<&C::qbBulletCheckRadius>(*this, sheet, Hundredths, 100);
  Read<&C::qbLobCheckRadius>(*this, sheet, Hundredths, 150);
  // 6000 hundredths are 60 seconds.
  Read<&C::overtimeTime>(*this, sheet, Hundredths, 6000);

  Read<&C::waypointCheckRadius>(*this, sheet, Tenths);
  Read<&C::ballHawkZoneWaitTime>(*this, sheet, Tenths);
  // From here some keys are given by hand, because the sheet's spelling differs from the member's
  // name, if only in a capital letter.
  Read<&C::runBlockerProtectTime>(*this, sheet, Tenths, 0, "RunBlockerProtectTime");
  Read<&C::runBlockerProtectDistance>(*this, sheet, Tenths, 0, "RunBlockerProtectDistance");
  Read<&C::safetyZoneDefenderCheckRadius>(*this, sheet, Tenths, 0, "SZoneDefenderCheckRadius");
  Read<&C::safetyPassRusherFrontOffset>(*this, sheet, Tenths, 0, "SPassRusherFrontOffset");
  Read<&C::markDistance>(*this, sheet, Tenths, 20, "MarkDistance");
  // In tenths, so the defaults make a zone of 12 by 5.
  Read<&C::preventZoneSizeX>(*this, sheet, Tenths, 120, "PreventZoneSizeX");
  Read<&C::preventZoneSizeY>(*this, sheet, Tenths, 50, "PreventZoneSizeY");
  Read<&C::preventRunTackleDistance>(*this, sheet, Tenths, 10, "PreventRunTackleDistance");

  Read<&C::ballHawkTargetPositionYardsOffset>(*this, sheet, Ones);
  // Not scaled: the default stays -100.
  Read<&C::preventStatsDebuff>(*this, sheet, Ones, -100, "PreventStatsDebuff");
  Read<&C::preventStatsDebuffYards>(*this, sheet, Ones, 20, "PreventStatsDebuffYards");

  // Reads integers directly, without a divisor; a missing key is logged.
  auto readWhole = [&](int& value, std::string_view key) {
    base::TryGetInt(sheet, key, value, base::EOnNotFound::LogError);
  };
  readWhole(minUnitsInstantTackle, "minUnitsInstantTackle");
  readWhole(runStruggleType, "runStruggleType");
  readWhole(passStruggleType, "passStruggleType");
  readWhole(opennessWideOpenScore, "opennessWideOpenScore");
  readWhole(opennessOpenScore, "opennessOpenScore");
  readWhole(opennessDistanceScore, "opennessDistanceScore");
  readWhole(qbOpennessCloseEndzoneBonus, "qbOpennessCloseEndzoneBonus");

  auto readPoints = [&](int& points, std::string_view key, int otherwise) {
    // The default is given in points and multiplied up first, so that the division cancels out: 7
    // becomes 700 and comes back as 7. A sheet value must be in hundredths as well, 300 for three
    // points.
    points = Whole(JsonUtils::GetFloatValue(sheet, key, Hundredths, otherwise * Hundredths));
  };
  readPoints(touchdownPoints, "touchdownPoints", 7);
  readPoints(fieldGoalPoints, "fieldGoalPoints", 3);
  readPoints(safetyPoints, "safetyPoints", 2);

  auto readText = [&](std::string& text, std::string_view key) {
    base::TryGetString(sheet, key, text, base::EOnNotFound::LogError);
  };
  // These four are identifiers by which other data are found, so they are kept as text.
  readText(defaultRunnerArchetype, "defaultRunnerArchetype");
  readText(preSnapOffenseId, "preSnapOffenseId");
  readText(preSnapDefenseId, "preSnapDefenseId");
  readText(coverageZonesId, "coverageZonesId");
}

}  // namespace Kalvon::ZarnVorda
