// Routes: directions, coverage, turns, and the point to which a pass is thrown.

#include "positions_scene.h"
#include "sim/positions/position_moves.h"
#include "sim/positions/waypoints.h"

namespace Kalvon::ZarnVorda {
namespace {

using enum FieldDirection;

// Ahead is growing Z for team 0 and falling Z for team 1, while Center points to x = 0 for both. A
// unit at x = -1 therefore has Center {1, 0} in either team. At x = 0 it counts as standing on the
// right, so Center is {-1, 0} and outside is +1. Diagonals keep full steps on both axes and are
// not normalised. A value past the eight directions gives the zero vector.
TEST(FieldDirections, AreThoseOfTheUnitsTeam) {
  const struct {
    int team, x;
    FieldDirection direction;
    FPVector2 vector;
  } cases[] = {
      {0, -1, StraightAhead, {0, 1}}, {0, -1, Center, {1, 0}},       {0, -1, BackOutside, {-1, -1}},
      {0, 0, Center, {-1, 0}},        {0, 0, AheadOutside, {1, 1}},  {1, -1, StraightAhead, {0, -1}},
      {1, -1, Center, {1, 0}},        {1, -1, BackOutside, {-1, 1}}, {1, -1, AheadOutside, {-1, -1}},
      {0, 0, FieldDirection{8}, {}},
  };
  MatchScene scene;
  for (const auto& [team, x, direction, vector] : cases) {
    ZarnUnit& unit = scene.AddUnit(team, "WideReceiverDeepReceiver", {x, 0});
    EXPECT_EQ(GetDirection(scene.f, direction, unit), vector) << team << " " << x << " " << base::NameOf(direction);
  }
}

TEST(WaypointCoverage, CountsOpponentsWhoCouldIntercept) {
  MatchScene scene;
  const FP radius = scene.f.Globals().constants->waypointCheckRadius;
  ZarnUnit& receiver = scene.AddUnit(0, "WideReceiverDeepReceiver", {0, 0});
  // The count is taken afresh at each call, so every change to the corner below shows up by
  // itself.
  auto coverage = [&] { return GetWaypointCoverage(scene.f, receiver, {0, 4}); };
  scene.AddUnit(0, "WideReceiverAllPurpose", {0, 4});
  scene.AddUnit(1, "DefensiveLineRunStopper", {0, 4});
  EXPECT_EQ(coverage(), 0);

  // The radius is inclusive: a corner exactly on it counts, and one 0.01 further out does not.
  ZarnUnit& corner = scene.AddUnit(1, "CornerbackVersatile", {radius, 4});
  EXPECT_EQ(coverage(), 1);
  corner.fallenType = FallenType::Tackler;
  EXPECT_EQ(coverage(), 0);
  corner.fallenType = FallenType::None;
  corner.transform.position.x += FP_0_01;
  EXPECT_EQ(coverage(), 0);

  // A point far beyond the end line gets this mark instead of a count, even though nobody stands
  // near it.
  EXPECT_EQ(GetWaypointCoverage(scene.f, receiver, {0, 40}), WaypointCoverage::Unusable);
}

// The number of draws is part of the match: all devices must make the same.
TEST(WaypointCoverage, DrawsOnlyToBreakATie) {
  MatchScene scene;
  ZarnUnit& receiver = scene.AddUnit(0, "WideReceiverAllPurpose", {-3, 0});
  // The corner is put on the exact point where the straight leg would end, so StraightAhead has
  // one opponent and the other directions tried here have none.
  const FPVector2 ahead = GetWaypointForDirection(scene.f, receiver, false, StraightAhead);
  scene.AddUnit(1, "CornerbackVersatile", ahead);
  RandomGenerator& random = scene.f.RNG();
  const std::uint64_t before = random.state;

  EXPECT_EQ(GetWaypointWithLowestCoverage(scene.f, receiver, {StraightAhead, Center})->direction, Center);
  EXPECT_EQ(CheckCoverageInDirections(scene.f, receiver, Center, {})->direction, Center);
  EXPECT_FALSE(CheckCoverageInDirections(scene.f, receiver, StraightAhead, {}));
  EXPECT_EQ(random.state, before);

  // Center and Back now tie with no opponent each, so this call has to draw. The generator rebuilt
  // from the saved state shows that it draws exactly once.
  EXPECT_NE(GetWaypointWithLowestCoverage(scene.f, receiver, {StraightAhead, Center, Back})->direction, StraightAhead);
  RandomGenerator once{before};
  once.Draw();
  EXPECT_EQ(random.state, once.state);
}

TEST(Routes, LeadUpfieldToTheLineAndThenFromWaypointToWaypoint) {
  MatchScene scene;
  ZarnUnit& receiver = scene.AddUnit(0, "WideReceiverDeepReceiver", {-3, 0});
  const FP line = scene.Game().GetLineOfScrimmage(scene.f)->Z();
  // Before the line he has no waypoint and simply heads for the opponent's end zone. Half a unit
  // past it the route begins.
  receiver.transform.position.z = line - FP_0_50;
  scene.SetPhase(GamePhase::PickAPlay);
  auto waypoint = [&] { return receiver.positionController.position->GetCurrentWaypoint(scene.f, receiver); };
  EXPECT_EQ(Decision(scene, receiver), "MoveToPositionBehaviour");
  EXPECT_EQ(TargetPoint(scene, receiver), receiver.GetPointToOpponentEndzone(scene.f));
  EXPECT_FALSE(waypoint());

  receiver.transform.position.z = line + FP_0_50;
  // The entity of the walk is remembered, because a restarted walk could have the same target and
  // would look alike from outside.
  const EntityRef walk = receiver.behaviourController.behaviourState;
  Decide(scene, receiver);
  const FPVector2 first = TargetPoint(scene, receiver);
  EXPECT_EQ(first, GetWaypointForDirection(scene.f, receiver, true, StraightAhead));
  EXPECT_EQ(waypoint(), first);
  EXPECT_EQ(receiver.behaviourController.behaviourState, walk) << "a new point does not start the walk again";
  EXPECT_EQ(scene.Events<EventShowWaypoint>().size(), 1u);

  // FPVector2 keeps the field's Z in its y. The two distances enclose the reach of a waypoint:
  // just above a third of a unit he keeps the old point, at 0.33 he gets the next one.
  receiver.transform.position.z = first.y - FP::FromRaw(21846);  // a little more than a third of a unit away
  Decide(scene, receiver);
  EXPECT_EQ(TargetPoint(scene, receiver), first);
  receiver.transform.position.z = first.y - FP_0_33;
  Decide(scene, receiver);
  EXPECT_NE(TargetPoint(scene, receiver), first);
}

TEST(Routes, StayInTheEndZone) {
  for (std::string_view archetype : {"WideReceiverDeepReceiver", "WideReceiverPossessionReceiver"}) {
    for (bool hasRun : {false, true}) {
      MatchScene scene;
      ZarnUnit& receiver = scene.AddUnit(0, archetype, {-5, 12 - FP_0_25});
      WaypointState& route = StateOf<WRState>(scene, receiver).waypointState;
      route.hasWaypoint = hasRun;
      // A waypoint on his own spot counts as reached, so with hasRun he must choose a following
      // leg, and without it his first one. He starts 0.25 before the end line, where there is
      // little room ahead.
      route.currentWaypoint = receiver.GetXZPosition();
      scene.SetPhase(GamePhase::PickAPlay);
      Decide(scene, receiver);
      const FPVector2 next = TargetPoint(scene, receiver);
      EXPECT_GE(next.y, 10) << archetype << ToString(next);
    }
  }
}

TEST(Routes, APrescribedLegIsRunEvenBeyondTheEndLine) {
  MatchScene scene({}, "tutorialFinal");
  ZarnUnit& receiver = scene.AddUnit(0, "WideReceiverAllPurpose", {-5, 12 + FP_0_25});
  WaypointState& route = StateOf<WRState>(scene, receiver).waypointState;
  // The route is moved on by hand to the leg that this match type prescribes as Center, so no
  // earlier leg has to be run.
  route.currentPositionWaypoint = 1;
  scene.SetPhase(GamePhase::PickAPlay);
  Decide(scene, receiver);
  EXPECT_EQ(route.currentDirection, FieldDirection::Center);
}

TEST(Routes, ATurnCostsStrengthAndLoosensOrTightensTheCover) {
  MatchScene scene;
  ZarnUnit& receiver = scene.AddUnit(0, "WideReceiverDeepReceiver", {-3, 0});
  receiver.transform.position.z = scene.Game().GetLineOfScrimmage(scene.f)->Z() + FP_0_50;
  ZarnUnit& marker = scene.AddUnit(1, "CornerbackNextToMenExpert", {-3, 2});
  marker.ChangeBehaviour(scene.f, CoverManBehaviour::Class);
  marker.unitMarkManager.MarkUnit(scene.f, marker, receiver);
  // The reference points into the marker's behaviour state and holds only while that behaviour
  // lasts. Below only the receiver decides, so the marker keeps it.
  CoverState& cover = scene.f.Get<CoverManState>(marker.behaviourController.behaviourState)->coverState;
  scene.SetPhase(GamePhase::PickAPlay);

  Decide(scene, receiver);  // the first leg goes straight ahead, like the last one of the play before
  // Strength is read after the first leg, so the comparison at the end covers only the turns.
  const FP fresh = UnitStamina::GetCurrentStamina(receiver);
  EXPECT_EQ(cover.looseness, Looseness::None);

  int loosened = 0, tightened = 0;
  for (int turn = 0; turn < 40; ++turn) {
    WaypointState& route = StateOf<WRState>(scene, receiver).waypointState;
    // Medium lies between the two results, so a step either way can be seen. Dropping the waypoint
    // and setting the last direction to Back makes the next leg a turn. Each of the 40 turns must
    // end in High or Low, but how often each comes up is left to chance.
    cover.looseness = Looseness::Medium;
    route.hasWaypoint = false;
    route.currentDirection = Back;
    Decide(scene, receiver);
    loosened += cover.looseness == Looseness::High;
    tightened += cover.looseness == Looseness::Low;
  }
  EXPECT_EQ(loosened + tightened, 40);
  EXPECT_GT(loosened, 0);
  EXPECT_GT(tightened, 0);
  EXPECT_LT(UnitStamina::GetCurrentStamina(receiver), fresh);
}

TEST(PassLead, AimsAtWhereTheReceiverWillBe) {
  MatchScene scene;
  ZarnUnit& quarterback = scene.AddUnit(0, "QuarterbackPocketPasser", {0, 0});
  ZarnUnit& receiver = scene.AddUnit(0, "WideReceiverDeepReceiver", {0, 10});
  scene.Game().currentState.ballCarrier = quarterback.Ref();
  receiver.GetMutableAttribute(UnitAttributeEnum::Speed) = 5;
  receiver.intendedDirection = {1, 0};
  const Position& position = *receiver.positionController.position;

  // He runs straight across the field, so only x is led, from 0 to about 2.7, while z stays at 10.
  const FPVector2 target = position.GetPassTargetPosition(scene.f, receiver, 20);
  EXPECT_LT(Distance(target, {2.706_fp, 10}), FP_0_01);
  EXPECT_EQ(position.GetPassTargetPosition(scene.f, receiver, 0), receiver.GetXZPosition());
  // On the side line and still running outwards, he would be led past x = 6, so the target has to
  // be held back there.
  receiver.transform.position.x = 6;
  EXPECT_EQ(position.GetPassTargetPosition(scene.f, receiver, 20).x, FP(6)) << "never over the side line";
}

// ---- The game data's routes

TEST(ReceiverData, ReadsTenthsAndRefusesWhatNobodyCouldMean) {
  // A copy of a real row has all fields filled in, so what is refused below is refused for the one
  // thing changed.
  base::Value row = MatchAssets::GameData().Clone()["receiverRoutes"].Items().front();
  auto sheet = [](std::vector<base::Value> rows) {
    return base::Value::Map({{"receiverRoutes", base::Value::List(std::move(rows))}});
  };
  row.Set("archetype", "Runner");
  row.Set("minTimeChangeReceiver", 25);
  row.Set("waypointYards", 8);
  const ReceiverData data(sheet({row}));
  EXPECT_EQ(data["Runner"].minTimeChangeReceiver, 2.5_fp);
  EXPECT_EQ(data["Runner"].waypointYards, FP(8));
  // An unknown archetype gives an entry of zeros and does not throw.
  EXPECT_EQ(data["Nobody"].waypointYards, FP(0));

  EXPECT_ANY_THROW(ReceiverData(sheet({row, row})));
  row.Erase("useFadeRouteWhenNoDefense");
  EXPECT_ANY_THROW(ReceiverData(sheet({row})));
}

TEST(ReceiverData, DrawsADirectionByItsWeight) {
  MatchScene scene;
  // The weights follow the order of the directions listed below, so half gives 50 each to
  // StraightAhead and Outside. With Outside alone in the list, Outside must not come up; with all
  // eight in it, both do.
  const RouteOdds half{50, 0, 0, 0, 0, 0, 50, 0}, ahead{100};
  const FieldDirection outside[] = {Outside}, straight[] = {StraightAhead};
  const FieldDirection all[] = {StraightAhead, AheadCenter, Center,  BackCenter,
                                Back,          BackOutside, Outside, AheadOutside};
  int outsides = 0;
  for (int i = 0; i < 100; ++i) {
    EXPECT_EQ(ReceiverData::GetReceiverDirection(scene.f, half, outside), StraightAhead);
    EXPECT_EQ(ReceiverData::GetReceiverDirection(scene.f, ahead, straight), StraightAhead);  // nothing is left to draw
    outsides += ReceiverData::GetReceiverDirection(scene.f, half, all) == Outside;
  }
  // At even odds 100 draws give 50 with a standard deviation of 5, so these bounds lie five
  // deviations away on either side.
  EXPECT_GT(outsides, 25);
  EXPECT_LT(outsides, 75);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
