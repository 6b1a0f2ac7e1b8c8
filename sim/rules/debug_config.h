/*
 * Defines the set of match switches once and wraps it twice, for the data a player brings along
 * and for the entity that lives in the simulation. Each member carries its own default, so a set
 * that nobody touched is already complete. Coaches read the entity's copy when they settle on a
 * play.
 */
#pragma once
// The match configuration: switches and times that a developer may change for one match. Player 0's record counts.

#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Each member appears a second time in `Fields`, in the order of declaration. Whoever adds,
// removes or moves one has to change both places, since the list does not follow by itself.
struct DebugConfigFields {
  // Comes to 1.15, summed from fixed-point constants.
  FP unitSize = 1 + FP_0_05 + FP_0_10;
  bool pauseManaBar = true;
  bool pauseClock = true;
  bool playCallOnLastDownOnly = false;
  bool lockPlacingCards = true;
  bool hideDecisionUI = true;
  FP playCallDuration = 5;
  bool useRandomnessBlock = true;
  bool useRandomnessTackle = true;
  bool useRandomnessPass = true;
  bool showDiceRolls = false;
  bool forcePassInterception = false;
  // 240 seconds are four minutes.
  FP matchTimeOverride = 240;  // length of the match in seconds
  bool activateHalfTime = true;
  FP manaSpeedUpFactor = 2;
  bool stopTimerOnDeadBall = false;
  PossessionStart possessionStart = PossessionStart::Random;
  // Coach::GetPlayType then turns a pass into a run without a target unit.
  bool disablePass = false;
  // When off, a run is still called but loses its target unit, so nobody is named to take the
  // ball.
  bool enableHandoff = true;
  FP presnapDuration = 4;
  bool allowQueueCards = false;
  bool allowQBPasses = true;
  bool qbCheckForDeepestWR = true;
  bool tacklesAlwaysSucceed = false;
  bool allowQBThrowBallAway = true;
  bool allowQBCheckForCollapsedPocket = true;
  bool enableLogging = false;
  bool showArchetypeLabels = false;
  bool hideOnFieldLabels = false;
  bool hideOnFieldGameplayEffects = true;
  // One byte wide, so it cannot go above 255.
  std::uint8_t maxUnitsPerTeam = 10;
  bool spawnFreeQB = true;
  bool spawnFreeLB = false;
  bool spawnFreeS = true;
  FP preSnapTimeTurnOver = 2;
  bool displayPlaytypeOnField = true;
  bool showEnemyTeamUnderlays = false;
  bool showAfus = true;
  std::int32_t debugMatchIndex = 0;
  bool staminaDrain = true;
  bool useCustomStadiumForTraining = false;
  FP stadiumForTraining = 0;
  FP dropOffset = 0;
  bool debugNotificationActive = false;
  bool relocateUnits = true;
  bool showUnderlaysAllPresnap = false;

  using F = DebugConfigFields;
  using Fields =
      FieldList<&F::unitSize, &F::pauseManaBar, &F::pauseClock, &F::playCallOnLastDownOnly, &F::lockPlacingCards,
                &F::hideDecisionUI, &F::playCallDuration, &F::useRandomnessBlock, &F::useRandomnessTackle,
                &F::useRandomnessPass, &F::showDiceRolls, &F::forcePassInterception, &F::matchTimeOverride,
                &F::activateHalfTime, &F::manaSpeedUpFactor, &F::stopTimerOnDeadBall, &F::possessionStart,
                &F::disablePass, &F::enableHandoff, &F::presnapDuration, &F::allowQueueCards, &F::allowQBPasses,
                &F::qbCheckForDeepestWR, &F::tacklesAlwaysSucceed, &F::allowQBThrowBallAway,
                &F::allowQBCheckForCollapsedPocket, &F::enableLogging, &F::showArchetypeLabels, &F::hideOnFieldLabels,
                &F::hideOnFieldGameplayEffects, &F::maxUnitsPerTeam, &F::spawnFreeQB, &F::spawnFreeLB, &F::spawnFreeS,
                &F::preSnapTimeTurnOver, &F::displayPlaytypeOnField, &F::showEnemyTeamUnderlays, &F::showAfus,
                &F::debugMatchIndex, &F::staminaDrain, &F::useCustomStadiumForTraining, &F::stadiumForTraining,
                &F::dropOffset, &F::debugNotificationActive, &F::relocateUnits, &F::showUnderlaysAllPresnap>;
};

// What a player's match data carry of it.
struct DebugAttributes {
  // Held as one nested member, so new switches need no change here.
  DebugConfigFields fields;
  using Fields = FieldList<&DebugAttributes::fields>;
};

// Has the same field type as DebugAttributes, so a single assignment can carry the whole set over.
struct DebugConfig : EntityOf<DebugConfig, 52, 1> {
  DebugConfigFields fields;
  using Fields = FieldList<&DebugConfig::fields>;
};

}  // namespace Kalvon::ZarnVorda
