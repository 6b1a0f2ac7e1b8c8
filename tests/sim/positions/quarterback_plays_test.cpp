// What becomes of the quarterbacks' decisions: passes, hand-offs and runs, tick by tick.

#include "platform/base/json.h"
#include "quarterback_scene.h"
#include "sim/behaviours/animation_data.h"
#include "sim/rules/constants_data.h"
#include "sim/units/stat_modifiers.h"

namespace Kalvon::ZarnVorda {
namespace {

// A pass play with blockers, rushers and coverage, from the snap to the whistle.
struct Play : MatchScene {
  Play(std::string_view archetype, bool hasReceivers) {
    quarterback = &AddUnit(0, archetype, {0, -1 - FP_0_50});
    ZarnUnit& snapper = AddUnit(0, "OffensiveLinePassProtector", {0, -FP_0_50});
    for (FP x : {-1, 1}) AddUnit(1, "DefensiveLinePassRusher", {x, 1});
    for (FP x : {-4, 4}) {
      if (hasReceivers) AddUnit(0, "WideReceiverAllPurpose", {x, -FP_0_50});
      AddUnit(1, "CornerbackNextToMenExpert", {x, 1});
    }
    AddUnit(1, "SafetyFreeSafety", {0, 6});

    // Ball, snapper, carrier and call are all in place before the phase turns to Snap, from which
    // the play runs on by ticks alone.
    Game().GiveBallToUnit(f, snapper.Ref(), true);
    Game().SetBallSnapper(f, &snapper);
    Game().SetBallCarrier(f, quarterback);
    Game().OnDeployReceiver(f, *quarterback);
    quarterback->GetCoach(f)->playType = PlayType::Pass;
    SetPhase(GamePhase::Snap);
  }

  // What he did in which tick, why the play stopped, and the match's checksum.
  std::string Run() {
    std::string story;
    int tick = 0;
    auto note = [&](auto what) { story += fmt::format("{} {}, ", tick, base::NameOf(what)); };
    // A play that does not end by itself stops at 320 ticks, and the check on IsLive after the
    // loop then fails with the story so far.
    for (; tick < 320 && Game().IsLive(); ++tick) {
      Tick();
      // Events are read after each tick and noted with its number, so a decision that comes one
      // tick later already makes a different story.
      for (const auto* event : Events<EventOnQuarterback>()) note(event->eventType);
      for (const auto* event : Events<EventOnPassThrown>()) note(event->playState);
    }
    note(Game().currentState.stopType);
    EXPECT_FALSE(Game().IsLive()) << story;
    EXPECT_EQ(LostStates(), 0) << story;
    return story + std::to_string(f.Checksum());
  }
  ZarnUnit* quarterback;
};

TEST(QuarterbackPlays, EndTheSameWayOnEveryRun) {
  for (std::string_view archetype :
       {"QuarterbackPocketPasser", "QuarterbackEscapeArtist", "QuarterbackRunner", "QuarterbackFreeUnit"}) {
    for (bool hasReceivers : {true, false}) {
      const std::string first = Play(archetype, hasReceivers).Run();
      EXPECT_EQ(Play(archetype, hasReceivers).Run(), first) << archetype;
    }
  }
}

// ---- Giving the ball away

TEST(QuarterbackTransfer, TakesItsTimeAndCostsSpeed) {
  for (bool isPass : {true, false}) {
    QuarterbackScene scene;
    Frame& f = scene.f;
    ZarnUnit& quarterback = scene.Snap("QuarterbackPocketPasser");
    ZarnUnit& target = isPass ? scene.AddUnit(0, "WideReceiverAllPurpose", {4, 5})
                              : scene.AddUnit(0, "RunningBackPowerRunner", {0, -3});
    scene.DecidesWithin(quarterback, 2);
    // While he gives the ball away, the transfer state sits in lockBehaviourState; it holds the
    // target and the time until the ball leaves his hand.
    const auto* transfer = f.Get<QuarterbackTransferBallState>(quarterback.lockBehaviourState);
    ASSERT_TRUE(transfer);
    EXPECT_EQ(f.Get(transfer->target), &target);

    // Checked before each tick: until passTime is used up the phase stays PickAPlay and he cannot
    // be tackled. After the tick that uses it up there must be exactly one transfer event.
    for (FP time = transfer->passTime; time > 0; time -= f.DeltaTime()) {
      EXPECT_EQ(scene.Game().currentState.gamePhase, GamePhase::PickAPlay);
      EXPECT_FALSE(quarterback.unitTackle.canBeTackled);
      scene.Tick();
    }
    EXPECT_EQ(scene.Events<EventTransferBallToUnit>().size(), 1);
    EXPECT_NE(scene.Game().currentState.gamePhase, GamePhase::PickAPlay);

    while (scene.Game().currentState.gamePhase == GamePhase::BallFlying) {
      EXPECT_FALSE(quarterback.lockBehaviourState.IsNone());
      scene.Tick();
    }
    // He may become open to tackles only some ticks after the ball has gone; the loop allows up to
    // 16, and the check after it fails if that was not enough.
    for (int ticks = 0; ticks < 16 && !quarterback.unitTackle.canBeTackled; ++ticks) scene.Tick();
    EXPECT_TRUE(quarterback.unitTackle.canBeTackled);
    EXPECT_EQ(quarterback.GetSpeedModifiers(f)->GetMultiplyAmount(), f.Globals().constants->qbHandoffSpeedDebuff);
  }
}

TEST(QuarterbackTransfer, IsGivenUpWhenTheReceiverIsGone) {
  QuarterbackScene scene;
  ZarnUnit& quarterback = scene.Snap("QuarterbackPocketPasser");
  ZarnUnit& receiver = scene.AddUnit(0, "WideReceiverAllPurpose", {4, 5});
  EXPECT_EQ(scene.DecidesWithin(quarterback, 2), "passes");
  // The receiver leaves play before he is destroyed, in the middle of the transfer, whose target
  // then refers to nothing. The quarterback has to drop the pass, keep the ball and be open to
  // tackles again.
  receiver.SetInactive(scene.f);
  receiver.OnDestroy(scene.f);
  scene.f.Destroy(&receiver);
  for (int ticks = 0; ticks < 32; ++ticks) scene.Tick();
  EXPECT_TRUE(quarterback.HasTheBall(scene.f));
  EXPECT_TRUE(quarterback.unitTackle.canBeTackled);
  EXPECT_EQ(Runs(quarterback), "QuarterbackInPocketBehaviour");
}

TEST(QuarterbackTransfer, DoesNotStopAnEscapeArtist) {
  for (std::string_view archetype : {"QuarterbackEscapeArtist", "QuarterbackFreeUnit"}) {
    QuarterbackScene scene;
    ZarnUnit& quarterback = scene.Snap(archetype, {-3, -1});  // outside the pocket
    for (int ticks = 0; ticks < 8; ++ticks) scene.Tick();
    scene.AddUnit(0, "WideReceiverPossessionReceiver", {-4, 5});
    while (quarterback.lockBehaviourState.IsNone() && scene.Game().IsLive()) scene.Tick();
    // x is taken when the transfer starts. He is out on the left, so running on means a smaller x:
    // more than 0.25 less after six ticks, which only the escape artist may show.
    const FP x = quarterback.GetXZPosition().x;
    for (int ticks = 0; ticks < 6; ++ticks) scene.Tick();
    const bool runsOn = quarterback.GetXZPosition().x < x - FP_0_25;
    EXPECT_EQ(runsOn, archetype == "QuarterbackEscapeArtist");
  }
}

TEST(QuarterbackTransfer, NeedsAnAnimationInWhichTheBallLeavesTheHand) {
  MatchScene scene;
  ZarnAnimationData animations;
  animations.Init(*base::ParseJson(R"([{"Type": "Pass", "Pass": "Default", "Trigger": "Pass", "VariantIndex": 0,
                                        "Weight": 65536, "Duration": 65536, "ActionTime": 0}])"));
  // The data give an action time of 0, but what comes back must be above 0.
  EXPECT_GT(animations.GetPassAnimation(scene.f, PassType::Default).actionTime, 0);
}

// ---- In the pocket

TEST(QuarterbackInPocket, StepsBackOnlyALittle) {
  const struct {
    std::string_view name;
    FP startZ, stepsBack;
    bool goesOn;
  } cases[] = {
      {"at first", -1, 0, true},
      {"three yards", -1, FP_0_50 + FP_0_25, false},
      {"before his own goal line", -9 - FP_0_50 - FP_0_25, 0, false},
  };
  for (const auto& [name, startZ, stepsBack, goesOn] : cases) {
    QuarterbackScene scene;
    ZarnUnit& quarterback = scene.Snap("QuarterbackPocketPasser", {0, startZ});
    // This first decision comes before he is moved, so the step back counts from startZ.
    scene.Decides(quarterback);
    quarterback.transform.position.z -= stepsBack;
    // The rusher stands ahead and to the right, so getting away means left and back. He goes left
    // in every row, but back only in the first: 0.75 units are already 3.75 yards, and -9.75 lies
    // just before his own goal line.
    scene.AddUnit(1, "DefensiveLinePassRusher", quarterback.GetXZPosition() + FPVector2{1, 1});
    quarterback.UpdateDecisionPhase(scene.f);
    EXPECT_LT(quarterback.intendedDirection.x, 0) << name;
    EXPECT_EQ(quarterback.intendedDirection.y < 0, goesOn) << name;
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
