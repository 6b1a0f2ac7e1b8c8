// How safe the quarterback is in his pocket, and which way he leaves it.

#include "sim/behaviours/archetypes_data.h"
#include "sim/positions/quarterback/quarterback.h"
#include "sim/positions/quarterback/quarterback_log.h"
#include "sim/rules/constants_data.h"
#include "sim/units/card_asset.h"
#include "sim/units/play_field.h"
#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {

namespace {

// Also the score reported while the first check is still delayed, as if no rusher were there.
constexpr FP IntactPocket = 100;
// Reached by a rusher on the very spot of the quarterback, so two of them bring the score to 0.
constexpr FP MaxLossPerRusher = 50;

const QBArchetypeData& ArchetypeDataOf(Frame& f, const ZarnUnit& unit) {
  return f.Globals().archetypesData->QuaterbackData()[unit.GetAttributes()->Archetype()];
}

// Falls below 0 with more than two rushers close by. The pressure on a pass counts a rusher twice who is made for it.
FP GetPocketIntegrityScore(Frame& f, const ZarnUnit& unit, QBState& state, FP& passPressureScore) {
  // UpdateSafetyLevel passes the field of the state itself, so this clears the last update's
  // pressure. During the delay below it stays 0 and a pass does not wobble.
  passPressureScore = 0;
  if (state.timeRemainingBeforePocketIntegrityCheck > 0) {
    state.timeRemainingBeforePocketIntegrityCheck -= f.DeltaTime();
    QuarterbackLogging(f, "[Pocket Integrity] : Delay Pocket Integrity Check for: {}",
                       state.timeRemainingBeforePocketIntegrityCheck);
    return IntactPocket;
  }

  FP score = IntactPocket, nearest = FPMax;
  // Forgotten before each new count, so that a rusher who has left the radius no longer decides
  // the roll-out side.
  state.closestBlitzer = {};
  const FP radius = f.Globals().constants->pocketIntegrityDistance;
  const ListOfUnits rushers = Quarterback::GetTacklersNearPocket(f, unit);
  for (int i = 0; i < rushers.Count(); ++i) {
    const ZarnUnit& rusher = *rushers.GetUnit(f, i);
    const FP distance = unit.DistanceFromUnit(rusher);
    const FP ratio = Max((radius - distance) / radius, 0);
    // The curve makes the first steps into the radius cost most. At half the radius the ratio is
    // 0.5 and the loss 0.5 * 1.5 * 50 = 37.5, not 25, which leaves a score of 62.5 with one
    // rusher.
    const FP amount = ratio * (2 - ratio) * MaxLossPerRusher;
    QuarterbackLogging(f, "\t\t[Pocket Integrity] : Defender {}: ({}) {} -- decrement ratio: {} -- amount: {}", i,
                       rusher.GetCard()->guid, distance, ratio, amount);
    // On equal distances the rusher found first stays the closest.
    if (distance < nearest) {
      state.closestBlitzer = rusher.Ref();
      nearest = distance;
    }
    score -= amount;
    passPressureScore += rusher.GetArchetypeData(f).canPressurePass ? amount + amount : amount;
  }
  QuarterbackLogging(f, "[Pocket Integrity] : Number of blitzers: {} -- FINAL INTEGRITY SCORE: {}", rushers.Count(),
                     score);
  return score;
}

SafeLevel CalculateSafeLevel(Frame& f, const ZarnUnit& unit, const QBState& state) {
  const QBArchetypeData& archetype = ArchetypeDataOf(f, unit);
  // Panic is asked first, and a score equal to a limit still gets the better level. With limits of
  // 30 and 70, a score of 62.5 is Threatened, 30 is Threatened too, and 70 is Safe.
  if (state.pocketIntegrityScore < archetype.panicIntegrityScore) return SafeLevel::Panic;
  return state.pocketIntegrityScore < archetype.threatenedIntegrityScore ? SafeLevel::Threatened : SafeLevel::Safe;
}

// Away from the closest rusher, or from all tacklers when nobody is close.
void CalculateRollOutSide(Frame& f, const ZarnUnit& unit, QBState& state) {
  ListOfUnits opponents;
  // Empty when nobody was within the radius at the last count, or when he left the pocket before
  // the first count was made.
  if (!state.closestBlitzer.IsNone()) {
    opponents.Add(state.closestBlitzer);
  } else {
    opponents = FindOpponents(f, unit, [](const ZarnUnit& opponent) {
      return opponent.GetCurrentBehaviourType() == &TackleUnitBehaviour::Class && !opponent.IsImmobilized();
    });
  }

  const FPVector2 position = unit.GetXZPosition();
  const FPVector2 away = ZarnGameData::GetOpponentsAwayDirection(f, position, opponents);
  QuarterbackLogging(f, "[QB AI] : CalculateRollOutSide: QB Position: {}", position);
  QuarterbackLogging(f, "\t[QB AI] : CalculateRollOutSide: Opponent Count: {} -- Direction: {}", opponents.Count(),
                     away);
  for (int i = 0; i < opponents.Count(); ++i) {
    if (const ZarnUnit* opponent = opponents.GetUnit(f, i)) {
      QuarterbackLogging(f, "\t\t[QB AI] : CalculateRollOutSide: Defender {} ({}) :: {}", i, opponent->GetCard()->guid,
                         opponent->GetXZPosition());
    }
  }

  const PlayField& field = *f.Globals().playField;
  // The closest edge decides when the away direction has no sideways part; otherwise its x is
  // replaced by that of the side away from the opponents.
  FPVector2 target = field.GetClosestEdgeWithoutBorder(f, position);
  if (away.x < 0) target.x = field.GetMin(f).x;
  if (away.x > 0) target.x = field.GetMax(f).x;
  // Only the sideways part is kept, so he neither gains nor loses depth. From (4, 10) with
  // opponents to his right and the field starting at x = -25, the target (-25, 10) gives (-1, 0).
  state.pickedSideDirection = {Normalize(target - position).x, 0};
}

}  // namespace

// A radius of 0 has room for nobody, not even for a rusher on the very spot.
ListOfUnits Quarterback::GetTacklersNearPocket(Frame& f, const ZarnUnit& unit) {
  // The integrity score and the pressure buffs both take their rushers from here. Both divide by
  // this radius, and the early return on 0 or less gives them an empty list to loop over.
  const FP radius = f.Globals().constants->pocketIntegrityDistance;
  const Coach* coach = unit.GetCoach(f);
  if (!coach || radius <= 0) return {};
  ListOfUnits rushers = coach->GetBallCarrierThreats(f, coach->GetOffenseUnitTargetType(f), &unit, nullptr, true, true);
  rushers.RemoveIf([&](EntityRefOf<ZarnUnit> rusher) {
    return !IsWithin(f.Get(rusher)->GetXZPosition(), unit.GetXZPosition(), radius);
  });
  return rushers;
}

void Quarterback::UpdateSafetyLevel(Frame& f, const ZarnUnit& unit, QBState& state) {
  // The score has to be stored first, because the level is worked out from it.
  state.pocketIntegrityScore = GetPocketIntegrityScore(f, unit, state, state.passPressureScore);
  state.safeLevel = CalculateSafeLevel(f, unit, state);
}

bool Quarterback::CheckForCollapedPocket(Frame& f, const ZarnUnit& unit, const QBState& state) {
  QuarterbackLogging(f, "[QB AI] : CheckForCollapedPocket Pocket Integrity Score : {} -- SafeLevel: {}",
                     state.pocketIntegrityScore, state.safeLevel);
  // With the switch off he stays in the pocket state at any level, even when he stands outside the
  // pocket.
  if (!f.GetDebugConfig()->fields.allowQBCheckForCollapsedPocket) return false;
  return unit.IsOutsidePocket(f) || state.safeLevel != SafeLevel::Safe;
}

void Quarterback::SetInPocketBehaviour(Frame& f, ZarnUnit& unit) {
  unit.ChangeBehaviour(f, QuarterbackInPocketBehaviour::Class);
}

// ---- Roll-out

void Quarterback::SetRollOutState(Frame& f, ZarnUnit& unit, QBState& state) const {
  f.Raise<EventOnQuarterback>(unit.Ref(), QBEventType::Rollout, static_cast<std::int16_t>(state.safeLevel));
  f.GetGameData().currentState.lastQBEvent = QBEventType::Rollout;
  // The side has to be picked before the state changes: SetNewPassingPlayState runs the roll-out
  // update at once, and that hands the picked direction to the behaviour.
  CalculateRollOutSide(f, unit, state);
  SetNewPassingPlayState(f, unit, state, QuarterbackPassingPlayState::RollOut);
}

// A roll-out that runs already goes on in its direction, even when he has reached the edge meanwhile.
void Quarterback::SetRollOutBehaviour(Frame& f, ZarnUnit& unit, const QBState& state, bool stopOnSafe) {
  if (stopOnSafe && state.safeLevel == SafeLevel::Safe) return unit.ChangeBehaviour(f, IdleBehaviour::Class);
  // The callback fills the new behaviour state from the quarterback's own, so the direction chosen
  // at the start of the roll-out holds.
  unit.ChangeBehaviour(f, QuarterbackRollOutBehaviour::Class, [&](Frame&, Entity& entity) {
    auto& rollOut = static_cast<QuarterbackRollOutState&>(entity);
    rollOut.pickedSideDirection = state.pickedSideDirection;
    rollOut.reachedEdgeOfField = state.playState == QuarterbackPassingPlayState::ReachedEdge;
  });
}

void Quarterback::StopRollOutBehaviourRunning(Frame& f, ZarnUnit& unit) {
  // The cast below relies on this check, as the behaviour state is of that type only during a
  // roll-out.
  if (unit.GetCurrentBehaviourType() != &QuarterbackRollOutBehaviour::Class) return;
  QuarterbackLogging(f, "[QB AI] : Stop the rollout running!");
  f.Get<QuarterbackRollOutState>(unit.behaviourController.behaviourState)->reachedEdgeOfField = true;
}

// Looks just at the sideline he is heading for, by his intended direction. Heading right at x = 22
// with the sideline at 25 and a decision distance of 4, he is 3 away and has reached it; heading
// left from there he has not.
bool Quarterback::CheckForReachedFieldEdge(Frame& f, const ZarnUnit& unit) {
  const auto [left, right] = f.Globals().playField->GetSidelinesX(f);
  const FP x = unit.GetXZPosition().x, heading = unit.intendedDirection.x;
  if (heading == 0) return false;
  if (Abs((heading < 0 ? left : right) - x) >= ArchetypeDataOf(f, unit).sidelineDecisionDistance) return false;
  QuarterbackLogging(f, "[QB AI] : Reached the edge of the field during RollOut");
  return true;
}

}  // namespace Kalvon::ZarnVorda
