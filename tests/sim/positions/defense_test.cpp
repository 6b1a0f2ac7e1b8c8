// How the defence's archetypes answer the offence's call. The line of scrimmage lies at 0, the defence stands above it.

#include "positions_scene.h"
#include "sim/positions/safeties/safeties.h"

namespace Kalvon::ZarnVorda {
namespace {

class Defense : public testing::Test {
 protected:
  // The ball carrier and the coach both come from the quarterback, so he is added first. Unless a
  // test says otherwise, it runs against a called pass in PickAPlay.
  Defense() {
    quarterback = &scene.AddUnit(0, "QuarterbackPocketPasser", {0, -2});
    scene.Game().currentState.ballCarrier = quarterback->Ref();
    offense = quarterback->GetCoach(scene.f);
    offense->playType = PlayType::Pass;
    scene.SetPhase(GamePhase::PickAPlay);
  }

  // Lines a defender up for the next play.
  ZarnUnit& LineUp(std::string_view archetype, FPVector2 position) {
    ZarnUnit& unit = scene.AddUnit(1, archetype, position);
    StartPlay(unit);
    return unit;
  }
  // Calls the position's pre-snap hook directly and leaves the game phase alone, so a test can
  // start play after play for one unit.
  void StartPlay(ZarnUnit& unit) { unit.positionController.position->OnPreSnapStart(scene.f, unit); }

  MatchScene scene;
  ZarnUnit* quarterback;
  Coach* offense;
};

TEST_F(Defense, ReadsTheCall) {
  const struct {
    std::string_view archetype, pass, run, none;
  } cases[] = {
      {"DefensiveLinePassRusher", "TackleUnitBehaviour", "TackleUnitBehaviour", "TackleUnitBehaviour"},
      {"LinebackerPassRusher", "TackleUnitBehaviour", "TackleUnitBehaviour", "TackleUnitBehaviour"},
      {"LinebackerZoneDefender", "CoverZoneBehaviour", "TackleUnitBehaviour", "IdleBehaviour"},
      {"CornerbackVersatile", "CoverZoneBehaviour", "TackleUnitBehaviour", "IdleBehaviour"},
      {"CornerbackNextToMenExpert", "CoverZoneBehaviour", "TackleUnitBehaviour", "IdleBehaviour"},
      {"CornerbackBallHawk", "CoverZoneBehaviour", "TackleUnitBehaviour", "IdleBehaviour"},
  };
  for (const auto& [archetype, pass, run, none] : cases) {
    for (const auto& [call, behaviour] :
         {std::pair{PlayType::Pass, pass}, {PlayType::Run, run}, {PlayType::None, none}}) {
      // The call changes only after the defender has lined up, so the expected answers need
      // playType to be read at the decision, not when the play starts. A new defender each time
      // keeps earlier decisions out of it.
      ZarnUnit& defender = LineUp(archetype, {3, 2});
      offense->playType = call;
      EXPECT_EQ(Decision(scene, defender), behaviour) << archetype << " " << base::NameOf(call);
    }
  }
}

TEST_F(Defense, OnlyWhoMayInterceptGoesForAFlyingBall) {
  scene.SetPhase(GamePhase::BallFlying);
  for (const auto& [archetype, behaviour] : std::initializer_list<std::pair<std::string_view, std::string_view>>{
           {"CornerbackBallHawk", "GoGetBallBehaviour"},
           {"SafetyStrongSafety", "GoGetBallBehaviour"},
           {"LinebackerZoneDefender", "GoGetBallBehaviour"},
           {"LinebackerRunStopper", "TackleUnitBehaviour"},
           {"DefensiveLinePassRusher", "TackleUnitBehaviour"}}) {
    ZarnUnit& defender = LineUp(archetype, {0, 2});
    // No tick runs that could raise these flags, so they are set by hand; the archetype alone then
    // makes the difference.
    defender.reactedToPass = defender.initialDelay = true;
    EXPECT_EQ(Decision(scene, defender), behaviour) << archetype;
  }
}

TEST_F(Defense, ACoveredManKeepsHisMarkerUntilAnotherIsAssigned) {
  ZarnUnit& first = scene.AddUnit(0, "WideReceiverDeepReceiver", {3, 1});
  ZarnUnit& second = scene.AddUnit(0, "WideReceiverDeepReceiver", {4, 1});
  ZarnUnit& corner = LineUp("CornerbackBallHawk", {3, 2});
  CBBallHawkState& state = StateOf<CBBallHawkState>(scene, corner);
  state.targetUnit = first.Ref();
  EXPECT_EQ(Decision(scene, corner), "CoverManBehaviour");
  // Compared again below: the same reference after the change of man shows that the cover state
  // went on instead of starting anew.
  const EntityRef cover = corner.behaviourController.behaviourState;
  EXPECT_EQ(scene.f.Get<CoverManState>(cover)->targetPositionOffset,
            scene.f.YardsToFieldUnits(scene.f.Globals().constants->ballHawkTargetPositionYardsOffset));

  corner.unitMarkManager.MarkUnit(scene.f, corner, first);
  Decide(scene, corner);
  EXPECT_TRUE(first.IsMarked());
  // The next decision has to take the marker off the first man and write the second into the
  // running cover state.
  state.targetUnit = second.Ref();
  Decide(scene, corner);
  EXPECT_FALSE(first.IsMarked());
  EXPECT_EQ(corner.behaviourController.behaviourState, cover);
  EXPECT_EQ(scene.f.Get<CoverManState>(cover)->coverState.target, second.Ref());
}

TEST_F(Defense, ABallHawkWithoutAManLosesPatience) {
  ZarnUnit& corner = LineUp("CornerbackBallHawk", {3, 2});
  const FP patience = scene.f.Globals().constants->ballHawkZoneWaitTime;
  // One round is one decision; no tick is run. With a patience of 1 and a DeltaTime of 0.25, time
  // would go 1, 0.75, 0.5, 0.25: four decisions in the zone, and the fifth turns to the tackle.
  for (FP time = patience; time > 0; time -= scene.f.DeltaTime()) {
    EXPECT_EQ(Decision(scene, corner), "CoverZoneBehaviour");
  }
  EXPECT_EQ(Decision(scene, corner), "TackleUnitBehaviour");
  StateOf<CBBallHawkState>(scene, corner).targetUnit = scene.AddUnit(0, "WideReceiverDeepReceiver", {3, 1}).Ref();
  EXPECT_EQ(Decision(scene, corner), "TackleUnitBehaviour") << "for the rest of the play";
  StartPlay(corner);
  EXPECT_EQ(Decision(scene, corner), "CoverManBehaviour");
}

TEST_F(Defense, ARunStopperShadowsHisBackToTheLine) {
  ZarnUnit& back = scene.AddUnit(0, "RunningBackPowerRunner", {2, -3});
  ZarnUnit& stopper = LineUp("LinebackerRunStopper", {0, 2});
  stopper.initialDelay = true;
  EXPECT_EQ(Decision(scene, stopper), "MoveToPositionBehaviour");
  // He has no target yet, so x is that of the quarterback, 0, and the depth is the 2 he lined up
  // at. With the back as target, x becomes 2 and the depth stays.
  EXPECT_EQ(TargetPoint(scene, stopper), (FPVector2{0, 2})) << "in front of the ball carrier";

  StateOf<LBRunStopperState>(scene, stopper).target = back.Ref();
  Decide(scene, stopper);
  EXPECT_EQ(TargetPoint(scene, stopper), (FPVector2{2, 2}));
  // 1 is past the line of scrimmage, so he stops shadowing from his own depth and covers the back.
  // Once the back carries the ball, the tackle comes first.
  back.transform.position.z = 1;
  EXPECT_EQ(Decision(scene, stopper), "CoverManBehaviour");
  scene.Game().currentState.ballCarrier = back.Ref();
  EXPECT_EQ(Decision(scene, stopper), "TackleUnitBehaviour");

  scene.Game().currentState.ballCarrier = {};
  StateOf<LBRunStopperState>(scene, stopper).target = {};
  EXPECT_EQ(Decision(scene, stopper), "TackleUnitBehaviour") << "nobody to shadow: he goes on";
}

// The central linebacker's place lies 2 units behind the line.
TEST_F(Defense, SafetiesPlayByWhereTheyLineUp) {
  // front is a start at depth 1, short of the linebacker's 2, and backfield one at 6, beyond it.
  // The WithBack columns repeat both with a running back who is already across the line.
  const struct {
    std::string_view archetype, front, backfield, frontWithBack, backfieldWithBack;
  } cases[] = {
      {"SafetyFreeSafety", "CoverZoneBehaviour", "CoverZoneBehaviour", "CoverManBehaviour", "CoverZoneBehaviour"},
      {"SafetyPassRusher", "TackleUnitBehaviour", "CoverZoneBehaviour", "TackleUnitBehaviour", "CoverManBehaviour"},
      {"SafetyStrongSafety", "TackleUnitBehaviour", "CoverZoneBehaviour", "CoverManBehaviour", "CoverManBehaviour"},
      {"SafetyPrevent", "CoverZoneBehaviour", "CoverZoneBehaviour", "CoverZoneBehaviour", "CoverZoneBehaviour"},
  };
  for (const auto& [archetype, front, backfield, frontWithBack, backfieldWithBack] : cases) {
    EXPECT_EQ(Decision(scene, LineUp(archetype, {0, 1})), front) << archetype;
    EXPECT_EQ(Decision(scene, LineUp(archetype, {0, 6})), backfield) << archetype;
    // The back comes in only after the first two checks and is destroyed at the end of the round,
    // so the next archetype starts without one.
    ZarnUnit& back = scene.AddUnit(0, "RunningBackPowerRunner", {1, 1});
    EXPECT_EQ(Decision(scene, LineUp(archetype, {0, 1})), frontWithBack) << archetype;
    EXPECT_EQ(Decision(scene, LineUp(archetype, {0, 6})), backfieldWithBack) << archetype;
    scene.f.Destroy(&back);
  }
}

TEST_F(Defense, AStrongSafetyStepsForwardFromWhereHeLastStood) {
  const FP step = scene.f.Globals().constants->safetyPassRusherFrontOffset;
  ZarnUnit& safety = scene.AddUnit(1, "SafetyStrongSafety", {0, 6});
  StartPlay(safety);
  EXPECT_EQ(safety.GetXZPosition().y, FP(6));

  // He is moved by hand, but the start that follows goes by the 6 he held at the one before and
  // leaves him at 1. The next start goes by that 1, in front, and moves him to 1 - step.
  safety.transform.position.z = 1;
  StartPlay(safety);
  EXPECT_EQ(safety.GetXZPosition().y, FP(1)) << "he stood in the backfield";
  StartPlay(safety);
  EXPECT_EQ(safety.GetXZPosition().y, 1 - step);

  scene.Game().currentState.mainPhase = GamePhase::Kickoff;
  StartPlay(safety);
  EXPECT_EQ(safety.GetXZPosition().y, 1 - step);
}

TEST_F(Defense, TheLastManStaysDeepWhileThereIsRoom) {
  ZarnUnit& safety = LineUp("SafetyFreeUnit", {0, 6});
  safety.reactedToPass = true;
  EXPECT_TRUE(safety.perfectTackler && safety.noIntercept);
  EXPECT_EQ(Decision(scene, safety), "PreventBehaviour");
  scene.SetPhase(GamePhase::PlayResolution);
  // In this phase the ball's depth decides: at 0 he still hangs back, at 2 he comes up for the
  // tackle.
  scene.Game().GetBall(scene.f)->transform.position.z = 0;
  EXPECT_EQ(Decision(scene, safety), "PreventBehaviour");
  scene.Game().GetBall(scene.f)->transform.position.z = 2;
  EXPECT_EQ(Decision(scene, safety), "TackleUnitBehaviour");

  // The goal line lies at 10 and a unit is 5 yards, so (10 - 5) * 5 gives the 25. That is too
  // little room to stay deep, and he covers a zone.
  scene.Game().GetLineOfScrimmage(scene.f)->transform.position.z = 5;  // 25 yards from the goal line
  scene.SetPhase(GamePhase::PickAPlay);
  EXPECT_EQ(Decision(scene, safety), "CoverZoneBehaviour");
}

TEST_F(Defense, APreventSafetyKeepsHisDepthAgainstARun) {
  ZarnUnit& safety = LineUp("SafetyPrevent", {0, 6});
  safety.reactedToPass = true;
  scene.Game().currentState.ballRunner = quarterback->Ref();
  quarterback->transform.position = {2, 0, 1};
  scene.SetPhase(GamePhase::PlayResolution);
  EXPECT_EQ(Decision(scene, safety), "TackleUnitBehaviour");
  // Against a run he takes the runner's x of 2 and keeps his own 6. When the runner gets to 5, one
  // unit before him, he tackles after all.
  offense->playType = PlayType::Run;
  EXPECT_EQ(Decision(scene, safety), "MoveToPositionBehaviour");
  EXPECT_EQ(TargetPoint(scene, safety), (FPVector2{2, 6}));
  quarterback->transform.position.z = 5;
  EXPECT_EQ(Decision(scene, safety), "TackleUnitBehaviour");
}

TEST_F(Defense, TheDefaultSafetyIsWeakNearHisGoal) {
  FP& line = scene.Game().GetLineOfScrimmage(scene.f)->transform.position.z;
  line = 5;
  EXPECT_EQ(SafetyPrevent::ApplyStatsDebuff(scene.f, 130), FP(130));
  line = 6;  // 20 yards
  // At 20 yards 100 is taken off: 130 becomes 30, and 60 stops at 0 instead of falling to -40.
  EXPECT_EQ(SafetyPrevent::ApplyStatsDebuff(scene.f, 130), FP(30));
  EXPECT_EQ(SafetyPrevent::ApplyStatsDebuff(scene.f, 60), FP(0));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
