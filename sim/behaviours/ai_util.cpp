/*
 * Answers questions about directions, distances and targets from the current frame, and turns a
 * target into movement. Lengthwise positions are the z of a transform and the y of a ground
 * vector, and a direction of -1 or 1 lets the same comparison serve both ways of play.
 */
#include "sim/behaviours/ai_util.h"

#include "sim/behaviours/ball.h"
#include "sim/rules/constants_data.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda::AIUtil {

FP GetEndzoneDirection(Frame& f, const TeamGameData& team) { return Sign(team.GetDirectionToEndZone(f, {}).y); }
FP GetEndzoneDirection(Frame& f, const ZarnUnit& unit) { return GetEndzoneDirection(f, unit.GetTeamGameData(f)); }
FP GetEndzoneDirection(Frame& f, bool offense) {
  ZarnGameData& game = f.GetGameData();
  return GetEndzoneDirection(f, offense ? game.GetOffenseTeamGameData() : game.GetDefenseTeamGameData());
}

FPVector2 GetBallTarget(Frame& f) {
  ZarnGameData& game = f.GetGameData();
  const Ball& ball = *game.GetBall(f);
  // Without a receiver, or when he is no longer in the frame, the ball itself is the target.
  const ZarnUnit* receiver = game.currentState.gamePhase == GamePhase::BallFlying ? f.Get(ball.passReceiver) : nullptr;
  return receiver ? receiver->GetXZPosition() : ball.Position();
}

FP GetSrimmageOffsetY(Frame& f, const ZarnUnit& unit, FP offset) {
  ZarnGameData& game = f.GetGameData();
  // With the line at 30, an offset of 5 gives 35 for direction 1 and 25 for direction -1.
  return game.GetLineOfScrimmage(f)->transform.position.z + offset * Sign(game.GetDirectionToEndZone(f, unit).y);
}

FP GetScrimmageToEndzoneDistance(Frame& f) {
  ZarnGameData& game = f.GetGameData();
  return game.GetDistanceToGoal(f, game.GetDefenseTeamGameData().team,
                                Ground(game.GetLineOfScrimmage(f)->transform.position));
}

EntityRefOf<ZarnUnit> GetMostDangerousOffensiveUnit(Frame& f) {
  ZarnGameData& game = f.GetGameData();
  const GameState& state = game.currentState;
  if (state.gamePhase == GamePhase::BallFlying) return game.GetBall(f)->passReceiver;
  if (state.gamePhase == GamePhase::PlayResolution) {  // after a pass the ball carrier still is the passer
    return state.ballRunner.IsNone() ? state.ballCarrier : state.ballRunner;
  }

  // The defenders' end zone is where the offence wants to go. With direction -1, a unit at 4 is
  // ahead of one at 10, since (4 - 10) * -1 = 6 is above 0.
  FP direction = GetEndzoneDirection(f, false);
  const ZarnUnit* foremost = nullptr;
  for (EntityRefOf<ZarnUnit> ref : game.GetOffenseTeamGameData().GetAllUnits()) {
    const ZarnUnit* unit = f.Get(ref);
    if (!unit) continue;
    if (!foremost || (unit->transform.position.z - foremost->transform.position.z) * direction > 0) foremost = unit;
  }
  return foremost ? foremost->Ref() : state.ballCarrier;
}

void MoveOrStop(Frame& f, ZarnUnit& unit, FPVector2 target) {
  FPVector2 way = target - unit.GetXZPosition();
  // The limit applies to the squared distance, so a unit stops within about 0.32 of its target.
  // This also keeps a zero vector out of Normalize.
  if (SqrLength(way) < FP_0_10) return unit.StopMovement();
  unit.intendedDirection = Normalize(way);
  unit.AttemptToMove(f, unit.intendedDirection, false);
}

// The unit must have a current behaviour, which is read without a check. A lag of 25 yards gives
// the walking factor, 15 the jogging factor and 5 full speed.
FP GetPursuitSpeedFactor(Frame& f, const ZarnUnit& unit, const ZarnUnit& target) {
  ZarnGameData& game = f.GetGameData();
  const FPVector2 from = unit.GetXZPosition(), to = target.GetXZPosition();
  if (game.GetDistanceToOpponentGoal(f, target.team, to) >= game.GetDistanceToOpponentGoal(f, target.team, from) ||
      unit.IsUnitTheClosestTackerToTarget(f, target, *unit.GetCurrentBehaviourType())) {
    return 1;
  }
  const FP lag = Abs(to.y - from.y);
  const FP farAway = f.YardsToFieldUnits(20);
  const ConstantsData& constants = *f.Globals().constants;
  if (lag > farAway) return constants.walkSpeedReduction;
  return lag > f.YardsToFieldUnits(10) && lag < farAway ? constants.jogSpeedReduction : FP(1);
}

FP GetAnimDirection(const ZarnUnit& unit, FPVector2 position, bool dynamicDirection) {
  FPVector2 right = Normalize(TurnAlong({1, 0}, unit.targetLooker.heading));
  FP side = Dot(Normalize(position - unit.GetXZPosition()), right);
  if (dynamicDirection) return side;
  // A side of 0.1 becomes 0, and -0.5 becomes -1.
  return Abs(side) < FP_0_20 ? FP(0) : Sign(side);
}

}  // namespace Kalvon::ZarnVorda::AIUtil
