// Going for a ball that is not there yet.

#include <gtest/gtest.h>

#include "sim/behaviours/grid_search.h"
#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

// The detour (0.83204, 0.5547) is the vector (3, 2) divided by its length of about 3.606: three
// parts sideways for two parts forward. In the last case the other unit stands in the way too, but
// with the target only 0.5 away the path stays straight.
TEST(UnitPath, LeadsAroundTheOthers) {
  struct {
    const char* what;
    FPVector2 target, other;
    const char* direction;
  } ways[] = {
      {"nobody in the way", {0, 5}, {-4, 0}, "(0, 1)"},
      {"somebody in the way", {0, 5}, {0, 1}, "(0.83204, 0.5547)"},
      {"no detour on the last step", {0, FP_0_50}, {0, FP_0_25}, "(0, 1)"},
  };
  for (const auto& way : ways) {
    MatchScene scene;
    ZarnUnit& unit = scene.AddUnit(0, "WideReceiverAllPurpose", {0, 0});
    scene.AddUnit(1, "CornerbackVersatile", way.other);
    UnitPath path{};
    path.Reset();
    path.CalculatePathToTarget(scene.f, Astar::Shared(), unit, way.target, false);
    EXPECT_EQ(ToString(path.movementDirection), way.direction) << way.what;
  }
}

// The cornerback stands one unit ahead of the receiver. A target at z 6 lies behind him, so the
// receiver swerves to the left; one at z -3 lies the other way, and he runs straight back.
TEST(GoGetBall, RunsToAPassAroundWhoStandsInTheWayAndStraightBack) {
  for (const auto& [target, direction] : {std::pair(FPVector2{2, 6}, "(-0.83204, 0.5547)"), {{2, -3}, "(0, -1)"}}) {
    MatchScene scene;
    ZarnUnit& quarterback = scene.AddUnit(0, "QuarterbackPocketPasser", {0, -3});
    ZarnUnit& receiver = scene.AddUnit(0, "WideReceiverDeepReceiver", {2, 0});
    scene.AddUnit(1, "CornerbackVersatile", {2, 1});
    scene.SetPhase(GamePhase::PickAPlay);
    scene.Game().GiveBallToUnit(scene.f, quarterback.Ref(), true);
    scene.Game().SetBallCarrier(scene.f, &quarterback);
    quarterback.TransferBall(scene.f, TransferType::PassLob, receiver);
    // Set after the throw, so that the throw cannot replace it, and before the tick in which the
    // receiver chooses his direction.
    scene.Game().currentState.ballTargetPosition = target;
    scene.Tick();
    EXPECT_EQ(ToString(receiver.intendedDirection), direction);
  }
}

TEST(GoGetBall, PreparesTheCatchInTheLastSecondOfTheFlight) {
  MatchScene scene;
  ZarnUnit& quarterback = scene.AddUnit(0, "QuarterbackPocketPasser", {0, -3});
  ZarnUnit& receiver = scene.AddUnit(0, "WideReceiverDeepReceiver", {2, 3});
  scene.SetPhase(GamePhase::PickAPlay);
  scene.Game().GiveBallToUnit(scene.f, quarterback.Ref(), true);
  scene.Game().SetBallCarrier(scene.f, &quarterback);
  quarterback.TransferBall(scene.f, TransferType::PassLob, receiver);

  const Ball& ball = *scene.Game().GetBall(scene.f);
  while (!receiver.receptionParameters.active && ball.transferTime > 0) scene.Tick();
  EXPECT_EQ(ToString(ball.transferTime), "0.87846");
  EXPECT_EQ(receiver.receptionParameters.trigger, UnitAnimationTrigger::ReceptionMove);  // he will not be there early

  while (ball.transferTime > 0) scene.Tick();
  EXPECT_EQ(scene.Game().GetBallRunner(scene.f), &receiver);

  // The animation is checked before every tick, so a change of trigger halfway through the catch
  // is noticed too.
  while (receiver.GetCurrentBehaviourType() == &ReceiveBallBehaviour::Class) {
    EXPECT_EQ(receiver.unitAnimator.animTrigger, UnitAnimationTrigger::ReceptionMove) << "he runs on as he catches";
    scene.Tick();
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
