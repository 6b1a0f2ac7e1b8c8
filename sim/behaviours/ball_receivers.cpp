// Who gets the ball at the end of its way.

#include <fmt/format.h>

#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/ball.h"
#include "sim/behaviours/behaviours.h"
#include "sim/rules/attributes_sum.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/match_data.h"
#include "sim/rules/match_log.h"
#include "sim/rules/match_type.h"
#include "sim/units/unit_attributes.h"
#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {
namespace {

bool Chases(const ZarnUnit& unit) { return unit.GetCurrentBehaviourType() == &GoGetBallBehaviour::Class; }

FPVector2 TargetOf(Frame& f) { return f.GetGameData().currentState.ballTargetPosition; }

// Outcomes of an interceptor's try, in the order of the odds.
constexpr int HitsBall = 0, TakesBall = 1;

// With interceptions certain, every chasing defender may have the ball, wherever he is.
ListOfUnits FindInterceptors(Frame& f, FP rating) {
  const EntityRefOf<Team> defense = f.GetGameData().GetDefenseTeamGameData().team;
  const FP radius = f.Globals().matchTypeData->throwReceiverInterceptorsRadius;
  const ListOfUnits interceptors = FindUnits(f, [&](const ZarnUnit& unit) {
    const bool inReach = !unit.IsImmobilized() && IsWithin(unit.GetXZPosition(), TargetOf(f), radius);
    // Below a rating of 100 a defender must be free to move and within the radius; at 100 both
    // demands drop out, while team and chase still count.
    return unit.team == defense && Chases(unit) && (rating >= 100 || inReach);
  });
  if (IsLoggingEnabled(f)) Helpers::Log(f, fmt::format("[PASS] Interceptors found: {}", interceptors.Count()));
  return interceptors;
}

// Distance is measured to the point where the pass is aimed, not to the ball in flight. With an
// empty list no unit qualifies.
ZarnUnit* FindClosestInterceptor(Frame& f, const ListOfUnits& interceptors) {
  return FindClosestUnit(f, TargetOf(f), [&](const ZarnUnit& unit) { return interceptors.Contains(unit.Ref()); });
}

// A defender tries once per pass.
bool KnocksDown(Frame& f, const Ball& ball, const ZarnUnit& thrower, ZarnUnit& defender) {
  const RatingsList ratings =
      f.Globals().archetypesData->InteractionsData().GetInteractionOdds(f, Interaction::Knockdown, &defender);
  const FP radius = f.YardsToFieldUnits(f.Globals().constants->knockDownRadiusYards);
  const bool canReachUp =
      defender.lockBehaviourState.IsNone() && !defender.HasFallen() && !defender.IsBlockStruggling();
  // Entry 0 of the odds belongs to the outcome Failed, so at 100 there is nothing to roll for. A
  // defender turned away here, for instance because the ball is still too far off, keeps his try
  // for a later call.
  if (defender.knockDownPassChecked || ratings[0].rating >= 100 || !canReachUp ||
      !IsWithin(defender.GetXZPosition(), ball.Position(), radius)) {
    return false;
  }
  // Marked before the roll, so that a failed try is used up too; otherwise each further call would
  // roll again.
  defender.knockDownPassChecked = true;
  constexpr int Failed = 0;
  return RandomnessData::RollInteractionSuccess(
             f, ratings, thrower.GetMutableAttributeValue(UnitAttributeEnum::PassSkill),
             defender.GetMutableAttributeValue(UnitAttributeEnum::InterceptSkill)) != Failed;
}

}  // namespace

// While the ball moves, the unit is measured against the ball's target point, otherwise against
// the ball itself. A null unit gives false, so callers may pass on a search that found nobody.
bool Ball::CanUnitTakeBall(Frame& f, const ZarnUnit* unit, FP distanceToTake) const {
  return unit && IsWithin(unit->GetXZPosition(), movement.IsMoving() ? TargetOf(f) : Position(), distanceToTake);
}

ZarnUnit* Ball::GetHandOffReceiver(Frame& f) const {
  const ZarnGameData& game = f.GetGameData();
  ZarnUnit* candidate = game.GetBallRunnerCandidate(f);
  return CanUnitTakeBall(f, candidate, game.matchData->distanceToTakeTheBall) ? candidate : nullptr;
}

// Works like the hand-off, but asks about the unit already entered as ball carrier; out of reach
// means nobody, not the next nearest.
ZarnUnit* Ball::GetSnapReceiver(Frame& f) const {
  const ZarnGameData& game = f.GetGameData();
  ZarnUnit* carrier = game.GetBallCarrier(f);
  return CanUnitTakeBall(f, carrier, game.matchData->distanceToTakeTheBall) ? carrier : nullptr;
}

// Open to both teams. It measures to the ball's present place even while the ball moves, unlike
// CanUnitTakeBall.
ZarnUnit* Ball::GetFumbleReceiver(Frame& f) const {
  const FP reach = f.GetGameData().matchData->distanceToTakeTheBall;
  return FindClosestUnit(f, Position(), [&](const ZarnUnit& unit) {
    return Chases(unit) && !unit.IsImmobilized() && IsWithin(unit.GetXZPosition(), Position(), reach);
  });
}

ZarnUnit* Ball::GetFieldGoalKicker(Frame& f) const {
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (unit.IsFieldGoalKicker()) return &unit;
  }
  return nullptr;
}

// Of each team the card that was played last, among the units that wait where the kick comes down; without one the
// nearest unit. Of the two the nearer one, or the receiving team's.
ZarnUnit* Ball::GetKickReceiver(Frame& f) const {
  const ZarnGameData& game = f.GetGameData();
  const FPVector2 target = TargetOf(f);
  const FP reach = game.matchData->catcherValidDistanceFromBall;

  auto candidateOf = [&](EntityRefOf<Team> team) {
    ZarnUnit* latest = nullptr;
    for (ZarnUnit& unit : f.All<ZarnUnit>()) {
      bool waitsThere =
          unit.team == team && unit.deployed && !unit.IsImmobilized() && IsWithin(unit.GetXZPosition(), target, reach);
      if (waitsThere && (!latest || unit.orderPlayed > latest->orderPlayed)) latest = &unit;
    }
    if (latest) return latest;
    // The fallback drops the tests for distance and deployed, so a team with nobody in place still
    // has a candidate if one of its units can move.
    return FindClosestUnit(f, target, [&](const ZarnUnit& unit) { return unit.team == team && !unit.IsImmobilized(); });
  };
  ZarnUnit* offense = candidateOf(game.teamsData[0].team);
  ZarnUnit* defense = candidateOf(game.teamsData[1].team);
  if (!offense || !defense) return offense ? offense : defense;
  // Strictly nearer: at equal distance the unit of teamsData[0] is chosen.
  return defense->DistanceFromPassTargetPosition(f) < offense->DistanceFromPassTargetPosition(f) ? defense : offense;
}

// ---- Throws

Ball::Throw Ball::GetThrowReceiver(Frame& f) const {
  // The result pairs the intended receiver with the unit that ends up with the ball. They differ
  // after an interception, and a target without a catcher is a pass that was broken up.
  const RatingsList ratings = f.Globals().matchTypeData->InteractionsOdds().GetInteractionOdds(f, Interaction::Pass);
  const FP interceptionRating = ratings[TakesBall].rating;
  const bool alwaysCaught = interceptionRating == 0 && ratings[HitsBall].rating == 0;

  ZarnUnit* target = FindClosestUnit(f, TargetOf(f), [&](const ZarnUnit& unit) {
    return f.GetGameData().IsOffenseTeam(&unit) && Chases(unit) && !unit.IsImmobilized();
  });
  // With both ratings at 0 the distance check is waived, and the nearest chasing attacker stays
  // the target however far away he is.
  if (!alwaysCaught && !CanUnitTakeBall(f, target, f.Globals().constants->passCheckDistance)) target = nullptr;

  const ListOfUnits interceptors = FindInterceptors(f, interceptionRating);
  // Only a contested pass is rolled for, and its stamina costs are charged in there. Without a
  // target the nearest interceptor gets the ball below with no roll, provided the rating is above
  // 0.
  if (target && !interceptors.IsEmpty()) {
    return {target, GetInterceptionReceiver(f, *target, interceptors, interceptionRating)};
  }
  ZarnUnit* catcher = target;
  if (!catcher && interceptionRating > 0) catcher = FindClosestInterceptor(f, interceptors);
  if (catcher) {
    UnitStamina::ReceiveCatchDamageNoOpponents(f, *catcher);
  } else {
    Helpers::LogError(f, "Pass Error: SKIPPED STAMINA DAMAGE");
  }
  return {target, catcher};
}

// One interceptor after the other tries to take the ball, or at least to keep the receiver from catching it.
ZarnUnit* Ball::GetInterceptionReceiver(Frame& f, ZarnUnit& target, const ListOfUnits& interceptors, FP rating) const {
  if (f.GetDebugConfig()->fields.forcePassInterception) return FindClosestInterceptor(f, interceptors);

  const UnitAttributeSet offense[] = {{target.Ref(), UnitAttributeEnum::CatchSkill},
                                      {thrower, UnitAttributeEnum::PassSkill}};
  // Summed once, before the loop, because thrower and receiver are the same for each interceptor;
  // the defender's odds and skill are read anew.
  const FP offenseSkill = GetAttributesSum(f, offense, false);
  bool isHit = false;
  for (EntityRefOf<ZarnUnit> reference : interceptors) {
    ZarnUnit& interceptor = *f.Get(reference);
    const UnitAttributeSet defense[] = {{reference, UnitAttributeEnum::InterceptSkill}};
    const RatingsList odds =
        f.Globals().archetypesData->InteractionsData().GetInteractionOdds(f, Interaction::Pass, &interceptor);
    FP roll;
    const int outcome =
        RandomnessData::RollInteractionSuccess(f, odds, offenseSkill, GetAttributesSum(f, defense, true), &roll);

    // The match type overrules the roll: a rating of 100 takes the ball whatever the outcome, and
    // 0 refuses a take that the defender's own odds allowed.
    bool intercepts = rating >= 100 || outcome == TakesBall;
    if (outcome == TakesBall && rating <= 0) {
      SimulationLog().Warning("Interception success when interceptions are disabled for this match type.");
      intercepts = false;
    }
    f.Raise<EventShowDiceRoll>(interceptor.transform.position, TeamNumber(interceptor.team), roll * 100);
    // The first taker ends the loop, so those after him neither roll nor cost stamina. One with
    // noIntercept goes on to pay stamina like a defender who failed.
    if (intercepts && !interceptor.noIntercept) return &interceptor;

    UnitStamina::ReceiveCatchAttemptDamage(f, interceptor, target);
    UnitStamina::ReceiveCatchAttemptDamage(f, target, interceptor);
    // A hit is remembered, not returned at once, because a later interceptor may still take the
    // ball: HitsBall followed by TakesBall gives it to the second man, HitsBall alone to nobody.
    // With perfectCoverage the try counts as a hit whatever the roll.
    isHit |= outcome == HitsBall || interceptor.perfectCoverage;
  }
  return isHit ? nullptr : &target;
}

// ---- Knock-downs

void Ball::CheckKnockDownPass(Frame& f) const {
  ZarnGameData& game = f.GetGameData();
  GameState& play = game.currentState;
  const ZarnUnit* carrier = game.GetBallCarrier(f);
  if (play.gamePhase != GamePhase::BallFlying || f.Get(play.knockDownPassDefender) || !carrier) return;

  const EntityRefOf<Team> opponents = game.GetOpponentTeam(carrier->team);
  for (ZarnUnit& defender : f.All<ZarnUnit>()) {
    // The team test must come first, since KnocksDown rolls and uses up the unit's try.
    if (defender.team != opponents || !KnocksDown(f, *this, *carrier, defender)) continue;
    play.knockDownPassDefender = defender.Ref();
    // Leaving at the first success keeps a pass to one knockDownPassDefender, and the defenders
    // not yet asked keep their tries.
    return defender.ChangeBehaviour(f, GoGetBallBehaviour::Class);
  }
}

}  // namespace Kalvon::ZarnVorda
