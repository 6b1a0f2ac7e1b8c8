/*
 * Works out whom the offence can throw or hand the ball to. For passes, the current receivers are
 * filtered, given a kind of pass by distance and scored by the defenders who close it; further
 * functions narrow that list to the lowest scores or to the receiver nearest the goal. Hand-off
 * checks work on IUnit, so that cards can be judged beside units on the field, and they measure
 * from the coach's formation position. Results are built anew on each call.
 */
#include "sim/rules/receivers.h"

#include <fmt/format.h>

#include "sim/behaviours/behaviours.h"
#include "sim/positions/position.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/match_log.h"
#include "sim/schema/frame.h"
#include "sim/units/card_asset.h"
#include "sim/units/play_field.h"
#include "sim/units/unit_search.h"
#include "sim/units/unit_view.h"

namespace Kalvon::ZarnVorda {
namespace {

bool IsReceiver(ZarnPosition role) { return role == ZarnPosition::ORunningBack || role == ZarnPosition::OWideReceiver; }

// A defender who has other work only counts when his position could catch the ball.
bool ClosesPass(Frame& f, const ZarnUnit& defender, const ZarnUnit& receiver, FPVector2 point, FP radius) {
  const bool covers = defender.IsCoveringAUnit() || defender.IsCoveringAZone();
  const Position* position = defender.positionController.position.Get();
  // A defender without a coverage task is dropped here unless his position can intercept. Those
  // left count if they mark the receiver, have him as coverage target or stand near the target
  // point.
  if (!covers && !(position && position->CanInterceptAPass(f))) return false;
  return defender.unitMarkManager.ContainsMarkedUnit(receiver.Ref()) || defender.GetCoverageTarget(f) == &receiver ||
         IsWithin(defender.GetXZPosition(), point, radius);
}

}  // namespace

ListOfUnits GetCurrentReceivers(Frame& f, EntityRefOf<Team> team, bool unblocked, bool blockersExcluded) {
  return FindUnits(f, [&](const ZarnUnit& unit) {
    if (unit.team != team || !IsReceiver(unit.GetAttributes()->Role())) return false;
    // The two flags are independent: one drops immobilized units, the other those whose current
    // behaviour is blocking.
    if (unblocked && unit.IsImmobilized()) return false;
    return !blockersExcluded || unit.GetCurrentBehaviourType() != &BlockUnitBehaviour::Class;
  });
}

// Units on the centre line count with the right side.
int GetReceiversCountInCurrentSide(Frame& f, FPVector2 position, EntityRefOf<Team> team) {
  const ZarnGameData& data = f.GetGameData();
  const bool left = data.IsOnLeftSideOfField(f, position);
  int count = 0;
  for (EntityRefOf<ZarnUnit> receiver : GetCurrentReceivers(f, team, true, true)) {
    // Counts receivers on the same side as the position. With x at -3, 0 and 5, a position on the
    // left gives 1 and any other gives 2.
    count += (f.Get(receiver)->GetXZPosition().x < 0) == left;
  }
  return count;
}

WRFieldState GetReceiverFieldState(Frame& f, FPVector2 position, EntityRefOf<Team> team, const IUnit* card) {
  const FP center = f.Globals().playField->Center.x;
  // Within 2 field units of the centre the other receivers don't matter.
  if (Abs(position.x - center) <= 2) return WRFieldState::Center;

  const FP side = Sign(position.x - center);
  // A unit at exactly the given position is taken for the asker and not counted. With the centre
  // at 0 and the position at x = 5, a receiver at x = 9 gives Outside, and one at x = -9 leaves it
  // Lone.
  auto isOther = [&](FPVector2 other) { return other != position && Sign(other.x - center) == side; };
  for (EntityRefOf<ZarnUnit> receiver : GetCurrentReceivers(f, team, false, false)) {
    if (isOther(f.Get(receiver)->GetXZPosition())) return WRFieldState::Outside;
  }
  bool cardCounts = card && IsReceiver(card->GetRole(f)) && isOther(card->GetPosition(f));
  return cardCounts ? WRFieldState::Outside : WRFieldState::Lone;
}

// ---- Passes

OpenReceivers GetReceiversCoverageScore(Frame& f, ZarnUnit& quarterback) {
  ZarnGameData& data = f.GetGameData();
  const ConstantsData& constants = *f.Globals().constants;
  const FP ballSpeed = quarterback.GetMutableAttributeValue(UnitAttributeEnum::BallSpeedBullet);

  OpenReceivers results;
  for (EntityRefOf<ZarnUnit> reference : GetCurrentReceivers(f, quarterback.team, true, true)) {
    ZarnUnit& receiver = *f.Get(reference);
    const Position* position = receiver.positionController.position.Get();
    if (!position || &receiver == &quarterback || !receiver.IsPastLineOfScrimmage(f)) continue;
    const FPVector2 point = position->GetPassTargetPosition(f, receiver, ballSpeed);

    // The distance runs to the point where the pass is aimed, not to where the receiver stands
    // now. With limits of 15 and 30 yards, 12 is a bullet, 22 a lob and 40 a Hail Mary.
    const FP yards = f.FieldUnitsToYards(Distance(quarterback.GetXZPosition(), point));
    TransferType pass = TransferType::PassHailMary;
    if (yards <= quarterback.GetMutableAttributeValue(UnitAttributeEnum::BulletPassMaxYards)) {
      pass = TransferType::PassBullet;
    } else if (yards <= quarterback.GetMutableAttributeValue(UnitAttributeEnum::LobPassMaxYards)) {
      pass = TransferType::PassLob;
    }

    // A Hail Mary shares the radius of the lob.
    const FP radius = pass == TransferType::PassBullet ? constants.qbBulletCheckRadius : constants.qbLobCheckRadius;
    int score = 0;
    for (ZarnUnit& defender : f.All<ZarnUnit>()) {
      if (!defender.HasATeam() || defender.team == quarterback.team || !defender.deployed) continue;
      if (defender.IsImmobilized() || !ClosesPass(f, defender, receiver, point, radius)) continue;
      // Each defender who closes the pass adds the same amount, however near he is.
      score += constants.opennessDistanceScore;
    }
    FP toGoal = f.FieldUnitsToYards(data.GetDistanceToOpponentGoal(f, quarterback.team, point));
    if (toGoal <= constants.qbOpennessCloseEndzoneYards) {
      // Near the goal a receiver counts as more open, but never below 0: a score of 20 with a
      // bonus of 15 becomes 5, and a score of 10 becomes 0.
      score = std::max(0, score - constants.qbOpennessCloseEndzoneBonus);
    }
    results.Add({reference, pass, score});
    if (IsLoggingEnabled(f)) {
      std::string_view name = receiver.GetCard()->fullName;
      Helpers::LogError(f, fmt::format("[CheckForOpenReceiver] {} score: {}", name, score));
    }
  }
  return results;
}

// Ties all stay: scores of 10, 0 and 0 leave two receivers. An empty list stays empty.
OpenReceivers GetLowestScoreReceivers(const OpenReceivers& results) {
  std::int32_t lowest = std::numeric_limits<std::int32_t>::max();
  for (const OpenReceiverResult& result : results) lowest = std::min(lowest, result.score);
  OpenReceivers best = results;
  best.RemoveIf([&](const OpenReceiverResult& result) { return result.score != lowest; });
  return best;
}

OpenReceiverResult GetDeepestReceiver(Frame& f, const OpenReceivers& results) {
  OpenReceiverResult deepest{};
  FP shortest = FPMax;
  for (const OpenReceiverResult& result : results) {
    const ZarnUnit* receiver = f.Get(result.receiver);
    // A receiver who no longer exists gets FPMax and can't win the comparison below. If none is
    // left, the value-initialized result is returned.
    FP distance = receiver ? f.GetGameData().GetDistanceToOpponentGoal(f, *receiver) : FPMax;
    if (distance < shortest) deepest = result, shortest = distance;
  }
  return deepest;
}

// ---- Hand-offs

UnitViews::UnitViews(Frame& f, std::span<const IUnit* const> cards) {
  for (ZarnUnit& unit : f.All<ZarnUnit>()) m_units.Add(UnitView(unit.Ref()));
  // m_all points into m_units, so the views must all be in place first. This is also why the class
  // can't be copied.
  for (const UnitView& unit : m_units) m_all.Add(&unit);
  for (const IUnit* card : cards) m_all.Add(card);
}

bool IsInHandoffArea(Frame& f, const Coach& coach, FPVector2 position) {
  const ConstantsData& constants = *f.Globals().constants;
  FPVector2 offset = position - coach.GetBallCarrierFormationPosition(f);
  // Width and height are those of the whole area, so half of each lies on either side: a width of
  // 6 allows an x offset of up to 3, edge included.
  return Abs(offset.x) <= constants.handoffAreaWidth * FP_0_50 &&
         Abs(offset.y) <= constants.handoffAreaHeight * FP_0_50;
}

bool IsHandoffValidTarget(Frame& f, const IUnit& unit, const ZarnUnit* ballCarrier) {
  ZarnGameData& data = f.GetGameData();
  if (!ballCarrier) ballCarrier = data.GetBallCarrier(f);
  // Validity is tested before anything else is asked of the unit. The ball carrier can't hand off
  // to himself.
  if (!unit.IsValid(f) || (ballCarrier && unit.Ref() == ballCarrier->Ref()) || unit.IsImmobilized(f)) return false;
  const Coach* coach = data.GetCoach(f, unit.GetTeam(f));
  return coach && IsInHandoffArea(f, *coach, unit.GetPosition(f));
}

const IUnit* GetAValidHandoffTarget(Frame& f, std::span<const IUnit* const> units, const IUnit& quarterback,
                                    std::optional<FieldSide> side) {
  const ZarnGameData& data = f.GetGameData();
  // The quarterback counts as the carrier even if another unit has the ball. If he has no unit on
  // the field, the check falls back to the game's carrier.
  const ZarnUnit* carrier = f.Get(quarterback.Ref());
  FixedList<const IUnit*, 48> valid;
  for (const IUnit* unit : units) {
    if (unit->GetRole(f) != ZarnPosition::ORunningBack || unit->GetTeam(f) != quarterback.GetTeam(f)) continue;
    if (side == FieldSide::Left && !data.IsOnLeftSideOfField(f, unit->GetPosition(f))) continue;
    if (side == FieldSide::Right && !data.IsOnRightSideOfField(f, unit->GetPosition(f))) continue;
    if (IsHandoffValidTarget(f, *unit, carrier)) valid.Add(unit);
  }
  return GetLastPlayedUnit(f, valid.Items());
}

ZarnUnit* GetAValidHandoffTarget(Frame& f, const ZarnUnit& quarterback, std::optional<FieldSide> side) {
  UnitViews units(f);
  const IUnit* target = GetAValidHandoffTarget(f, units.Items(), UnitView(quarterback.Ref()), side);
  // The target may point into the local views, so it is turned into a unit before they go.
  return target ? f.Get(target->Ref()) : nullptr;
}

TacklerScores GetTacklerScoreForFieldSides(Frame& f, std::span<const IUnit* const> units, const IUnit& quarterback) {
  TacklerScores scores{};
  for (const IUnit* unit : units) {
    ZarnPosition role = unit->GetRole(f);
    if (!ZarnUnit::IsDefensePosition(role)) continue;
    FP weight = role == ZarnPosition::DSafety || role == ZarnPosition::DCornerback ? 1 : 2;
    FP x = unit->GetPosition(f).x;
    // A defender at x = 0 gives half his weight to each side. A cornerback at -4 and a defender of
    // weight 2 at 0 make 2 on the left and 1 on the right.
    if (x <= 0) scores.left += x == 0 ? weight * FP_0_50 : weight;
    if (x >= 0) scores.right += x == 0 ? weight * FP_0_50 : weight;
  }
  scores.validRunningBack = GetAValidHandoffTarget(f, units, quarterback);
  return scores;
}

bool IsAtLineOfScrimmage(Frame& f, const IUnit& unit) {
  // The y of a flat position is the z of the world.
  return Abs(unit.GetPosition(f).y - f.GetGameData().GetLineOfScrimmage(f)->Z()) <= 1;
}

}  // namespace Kalvon::ZarnVorda
