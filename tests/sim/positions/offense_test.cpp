// How the offence's archetypes play once the ball is snapped. The line of scrimmage lies at 0.

#include "positions_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

class Offense : public testing::Test {
 protected:
  Offense() {
    quarterback = &scene.AddUnit(0, "QuarterbackPocketPasser", {0, -2});
    scene.Game().currentState.ballCarrier = quarterback->Ref();
    coach = quarterback->GetCoach(scene.f);
    coach->playType = PlayType::Pass;
  }

  // Lines a unit up, and snaps the ball.
  ZarnUnit& Snap(std::string_view archetype, FPVector2 position) {
    ZarnUnit& unit = scene.AddUnit(0, archetype, position);
    scene.SetPhase(GamePhase::PreSnap);
    // The position has to decide once in PreSnap, before the phase moves on, since its choices for
    // the play start from there. Setting PreSnap again also ends whatever phase an earlier case
    // left.
    Decide(scene, unit);
    scene.SetPhase(GamePhase::PickAPlay);
    return unit;
  }

  MatchScene scene;
  ZarnUnit* quarterback;
  Coach* coach;
};

using RunningBacks = Offense;

TEST_F(RunningBacks, PlayByWhereTheyStand) {
  // The quarterback stands at {0, -2}: the first three rows are beside him, the others half a unit
  // or three units behind. pickAPlay is the answer right after the snap, ballFlying the one once a
  // pass is in the air.
  const struct {
    std::string_view archetype;
    FPVector2 position;
    std::string_view pickAPlay, ballFlying;
  } cases[] = {
      {"RunningBackPowerRunner", {1, -2}, "BlockUnitBehaviour", "BlockUnitBehaviour"},
      {"RunningBackAllPurpose", {1, -2}, "MoveToPositionBehaviour", "MoveToPositionBehaviour"},
      {"RunningBackSatelliteBack", {1, -2}, "MoveToPositionBehaviour", "MoveToPositionBehaviour"},
      {"RunningBackPowerRunner", {0, -2 - FP_0_50}, "IdleBehaviour", "BlockUnitBehaviour"},
      {"RunningBackPowerRunner", {0, -5}, "MoveToPositionBehaviour", "BlockUnitBehaviour"},
      {"RunningBackAllPurpose", {0, -2 - FP_0_50}, "IdleBehaviour", "BlockUnitBehaviour"},
      {"RunningBackSatelliteBack", {0, -5}, "MoveToPositionBehaviour", "BlockUnitBehaviour"},
  };
  for (const auto& [archetype, position, pickAPlay, ballFlying] : cases) {
    ZarnUnit& back = Snap(archetype, position);
    EXPECT_EQ(Decision(scene, back), pickAPlay) << archetype << ToString(position);
    scene.SetPhase(GamePhase::BallFlying);
    EXPECT_EQ(Decision(scene, back), ballFlying) << archetype << ToString(position);
  }
}

TEST_F(RunningBacks, WaitForTheHandOffOfACalledRun) {
  ZarnUnit& back = Snap("RunningBackSatelliteBack", {0, -4});
  coach->playType = PlayType::Run;
  coach->playTargetUnit = back.Ref();
  EXPECT_EQ(Decision(scene, back), "IdleBehaviour");
  // The call alone does not hold him: with playTargetUnit cleared the run is still called, but he
  // is no longer its target and starts moving.
  coach->playTargetUnit = {};
  EXPECT_EQ(Decision(scene, back), "MoveToPositionBehaviour");
}

TEST_F(RunningBacks, AnAllPurposeBackProtectsOrGoesOut) {
  ZarnUnit& receiver = Snap("RunningBackAllPurpose", {0, -2 - FP_0_50});
  ZarnUnit& blocker = Snap("RunningBackAllPurpose", {0, -2 - FP_0_50});
  const FP patience = receiver.GetReceiverArchetypeData(scene.f).minTimeChangeReceiver;
  // Only the receiver decides in this loop, so his waiting time runs out while the blocker's is
  // untouched, although both stand on the same spot.
  for (FP time = patience; time > 0; time -= scene.f.DeltaTime()) EXPECT_EQ(Decision(scene, receiver), "IdleBehaviour");
  EXPECT_EQ(Decision(scene, receiver), "MoveToPositionBehaviour");

  ZarnUnit& rusher = scene.AddUnit(1, "DefensiveLinePassRusher", {0, -1});
  // The rusher at -1 is past the line, and the blocker, still waiting, takes him on. The other is
  // already on his route and does not turn back for him.
  EXPECT_EQ(Decision(scene, blocker), "BlockUnitBehaviour");
  EXPECT_EQ(Decision(scene, receiver), "MoveToPositionBehaviour");
  rusher.transform.position.z = 8;
  EXPECT_EQ(Decision(scene, blocker), "BlockUnitBehaviour") << "until the next snap";
}

TEST_F(RunningBacks, ASatelliteBackStartsItsRouteBesideAReceiver) {
  ZarnUnit& back = Snap("RunningBackSatelliteBack", {-1, -4});
  Decide(scene, back);
  const FPVector2 root = TargetPoint(scene, back);
  const FP offset = back.GetReceiverArchetypeData(scene.f).wrWaypointXOffset;
  // The root is checked against the first point of the receiver area found for x -1, where the
  // back lined up. Its depth must match exactly, its x only within the offset.
  const FPVector2 place = coach->LineRelativeToFieldPosition(
      scene.f, coach->GetFormation(scene.f)
                   .GetClosestAreaToPosition(scene.f, back.team, ZarnPosition::OWideReceiver, -1)
                   ->points[0]);
  EXPECT_EQ(root.y, place.y);
  EXPECT_LE(Abs(root.x - place.x), offset);

  // He is put on the root by hand. The decision that finds him there still aims at it; only the
  // one after turns him toward the end zone.
  back.transform.position = {root.x, 0, root.y};
  Decide(scene, back);
  EXPECT_EQ(TargetPoint(scene, back), root);
  Decide(scene, back);
  EXPECT_EQ(TargetPoint(scene, back), back.GetPointToOpponentEndzone(scene.f));
}

using WideReceivers = Offense;

// Each starts its second leg from the same place, beside a defender.
TEST_F(WideReceivers, TurnWhereTheirKindFindsAGap) {
  using enum FieldDirection;
  const struct {
    std::string_view archetype;
    FP x;
    FieldDirection before;
    bool marked;
    std::set<FieldDirection> after;
  } cases[] = {
      {"WideReceiverAllPurpose", -1, StraightAhead, false, {StraightAhead}},
      {"WideReceiverDeepReceiver", -1, Back, false, {StraightAhead}},
      {"WideReceiverPossessionReceiver", -1, StraightAhead, true, {AheadCenter, AheadOutside}},
      {"WideReceiverPossessionReceiver", -5, Outside, true, {StraightAhead, Back, BackCenter, BackOutside}},
  };
  for (const auto& [archetype, x, before, marked, after] : cases) {
    ZarnUnit& receiver = Snap(archetype, {x, 1});
    ZarnUnit& defender = scene.AddUnit(1, "DefensiveLineRunStopper", {x, 2});
    if (marked) defender.unitMarkManager.MarkUnit(scene.f, defender, receiver);
    WaypointState& route = StateOf<WRState>(scene, receiver).waypointState;
    // The leg is made to end where the receiver stands, so the very next decision has to choose a
    // new direction.
    route = {before, receiver.GetXZPosition(), true, 0};
    Decide(scene, receiver);
    EXPECT_TRUE(after.contains(route.currentDirection)) << archetype << " " << base::NameOf(route.currentDirection);
    // The next row may use the same place, so he is taken out of play first; his defender stays.
    receiver.SetInactive(scene.f);
  }
}

using OffensiveLine = Offense;

TEST_F(OffensiveLine, ARunBlockerWithoutWorkShieldsAReceiver) {
  ZarnUnit& blocker = Snap("OffensiveLineRunBlocker", {0, 0});
  ZarnUnit& back = scene.AddUnit(0, "RunningBackPowerRunner", {0, -4});
  ZarnUnit& receiver = scene.AddUnit(0, "WideReceiverDeepReceiver", {4, 6});
  const ConstantsData& constants = *scene.f.Globals().constants;
  EXPECT_EQ(Decision(scene, blocker), "BlockUnitBehaviour");

  int ticks = 0;
  while (Decision(scene, blocker) == "BlockUnitBehaviour" && ticks < 1000) ++ticks;
  // With a protect time of 1 and a DeltaTime of 0.25 the quotient would be 4. The first of the
  // four blocking decisions was made above, so the loop counts three, and the fifth decision sends
  // him off.
  EXPECT_EQ(ticks, Whole(constants.runBlockerProtectTime / scene.f.DeltaTime()) - 1);
  const FPVector2 place = TargetPoint(scene, blocker);
  EXPECT_LT(Abs(Distance(place, receiver.GetXZPosition()) - constants.runBlockerProtectDistance), FP_0_01);
  EXPECT_LT(Distance(place, blocker.GetXZPosition()), receiver.DistanceFromUnit(blocker));

  // Without the receiver he blocks again for a while and then goes to the back at {0, -4}. ticks
  // is not reset, so both loops share the limit of 1000.
  scene.f.Destroy(&receiver);
  EXPECT_EQ(Decision(scene, blocker), "BlockUnitBehaviour");
  while (Decision(scene, blocker) == "BlockUnitBehaviour" && ticks < 1000) ++ticks;
  EXPECT_LT(Distance(TargetPoint(scene, blocker), back.GetXZPosition()), FP(1));
}

TEST_F(OffensiveLine, OnlyRunBlockersLeaveThePocket) {
  for (std::string_view archetype :
       {"OffensiveLinePassProtector", "OffensiveLineFreeUnit", "OffensiveLineRunBlocker"}) {
    ZarnUnit& lineman = Snap(archetype, {0, 0});
    EXPECT_EQ(lineman.positionController.position->KeepPocketAsBlocker(scene.f, lineman),
              archetype != "OffensiveLineRunBlocker");
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
