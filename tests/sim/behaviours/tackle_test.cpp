// A runner or a quarterback meets tacklers.

#include <gtest/gtest.h>

#include "sim/behaviours/runner_tacklers_system.h"
#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

// Gives every test a live run with team 0's runner at Z -3 and leaves the tacklers to the test.
// When the test is over the destructor checks that no state was lost.
struct Tackle : ::testing::Test, MatchScene {
  Tackle() { RunWithBall(runner); }
  ~Tackle() override { EXPECT_EQ(LostStates(), 0); }

  ZarnUnit& runner = AddUnit(0, "RunningBackAllPurpose", {0, -3});

  // He has seen already that it is a run.
  ZarnUnit& AddTackler(FPVector2 position) {
    ZarnUnit& tackler = AddUnit(1, "LinebackerRunStopper", position);
    tackler.initialDelay = tackler.reactedToPass = true;
    return tackler;
  }
  // Looks the controller up anew at each call and takes the first one, so one has to exist.
  TacklerController& Play() { return *f.All<TacklerController>().begin(); }
};

TEST_F(Tackle, EndsThePlayAndKeepsBothOnTheGround) {
  ZarnUnit& tackler = AddTackler({0, 1});
  const auto tackle = PlayUntil<EventOnTackle>();
  EXPECT_EQ(tackle.tackler, tackler.Ref());
  EXPECT_EQ(tackle.tackled, runner.Ref());
  EXPECT_EQ(Game().currentState.gamePhase, GamePhase::DeadBall);
  EXPECT_EQ(Game().currentState.stopType, StopPlayType::Tackle);
  EXPECT_EQ(Game().currentState.runnerTackler, tackler.Ref());

  // The event comes in the Tick that ends the play. The behaviours that follow from it are looked
  // at one Tick later.
  Tick();
  EXPECT_EQ(runner.GetCurrentBehaviourType(), &TackledBehaviour::Class);
  EXPECT_EQ(tackler.GetCurrentBehaviourType(), &TackledBehaviour::Class);
  EXPECT_EQ(runner.unitAnimator.animTrigger, UnitAnimationTrigger::Tackled);
}

TEST_F(Tackle, AnEvadedTacklerDivesPastTheRunnerAndComesBack) {
  ZarnUnit& tackler = AddTackler({0, 1});
  // A tackle can fail in several ways. The condition accepts only a failure that leaves the runner
  // himself in a locked behaviour, as a juke does.
  PlayUntil<EventOnTackleFailed>([&](const auto&) { return !runner.lockBehaviourState.IsNone(); });
  EXPECT_EQ(Play().tackleAttemptsThisPlay, 1);

  Tick();
  EXPECT_EQ(runner.GetCurrentBehaviourType(), &JukeBehaviour::Class);
  EXPECT_EQ(tackler.GetCurrentBehaviourType(), &TackleFailedBehaviour::Class);
  // The limit of 100 makes a tackler who never gets up fail the test instead of hanging it.
  int ticks = 0;
  while (tackler.IsInTackleFailed() && ++ticks < 100) Tick();
  EXPECT_LT(ticks, 60);
  EXPECT_NE(PlayToTheWhistle(), StopPlayType::None);
  // The attempts belong to one play, so the count must be back at 0 when it is over.
  EXPECT_EQ(Play().tackleAttemptsThisPlay, 0);
}

// A juke without a time of its own once left the tackler standing where he was.
TEST_F(Tackle, AnEvadedTacklerDivesEvenWhenTheRunnerDoesNotJuke) {
  ZarnUnit& tackler = AddTackler({0, 5});
  Tick();
  // The failed tackle is built by hand, because the test needs one with a runner who is not
  // juking. Any lock the tackler holds is removed before the new one is set.
  auto* failed = f.Create<TackleFailedState>();
  failed->target = runner.Ref();
  runner.jukeTime = 0;
  tackler.RemoveLockBehaviourState(f);
  tackler.SetLockBehaviourState(f, failed);
  for (int ticks = 0; ticks < 3 * 16; ++ticks) Tick();
  EXPECT_FALSE(tackler.IsInTackleFailed());
}

TEST_F(Tackle, AStruggleEndsWithATakeDownOrARunnerWhoBreaksFree) {
  ZarnUnit& tackler = AddTackler({0, 1});
  // The event alone is not enough: the condition waits for a struggle that this tackler is locked
  // in.
  PlayUntil<EventOnTackleStruggleBegan>(
      [&](const auto&) { return tackler.lockBehaviourState.type == RunStruggleState::Type; });
  Tick();
  EXPECT_EQ(tackler.GetCurrentBehaviourType(), &RunStrugglingBehaviour::Class);
  EXPECT_EQ(runner.GetBallRunnerState(f)->tackleInteraction, TackleInteractionType::High);

  // Both endings are played from this one moment, so they differ in how the struggle goes and not
  // in how it began.
  Frame struggle;
  struggle.CopyFrom(f);
  PlayUntil<EventOnTackle>();
  EXPECT_EQ(runner.fallenType, FallenType::Tackled);

  // Takes the match back into the middle of the struggle. The references runner and tackler are
  // used again afterwards, which works because the same frame is refilled.
  f.CopyFrom(struggle);
  PlayUntil<EventOnTackleFailed>();
  Tick();
  EXPECT_EQ(tackler.GetCurrentBehaviourType(), &StunBehaviour::Class);
  EXPECT_EQ(runner.GetBallRunnerState(f)->tackleInteraction, TackleInteractionType::None);
  EXPECT_NE(PlayToTheWhistle(), StopPlayType::None);
}

TEST_F(Tackle, NobodyBreaksFreeFromThree) {
  // The runner stands at Z -3, so all three are 0.3 in front of him and at most 0.3 to the side,
  // near enough to take part together from the start.
  for (FP x : {-0.3_fp, FP(0), 0.3_fp}) AddTackler({x, -2.7_fp});
  runner.GetMutableAttribute(UnitAttributeEnum::StrengthSkill) = 5000;  // one or two would lose the struggle
  Frame start;
  start.CopyFrom(f);
  for (std::uint64_t seed = 1; seed < 20; ++seed) {
    f.CopyFrom(start);
    f.RNG().state = seed;
    for (int ticks = 20 * 16; ticks > 0 && Game().IsLive(); --ticks) {
      Tick();
      // The runner may still slip away by a juke. What must not happen with three on him is a
      // tackle that fails for another reason.
      for (const auto* failed : Events<EventOnTackleFailed>()) {
        EXPECT_EQ(failed->failType, TackleFailType::Juke) << seed;
      }
    }
    // The loop also ends when its 320 Ticks are used up, so this check makes sure that it was the
    // play that ended.
    EXPECT_FALSE(Game().IsLive()) << seed;
  }
}

TEST_F(Tackle, AFumbleStunsBothAndFreesTheBallOncePerPlay) {
  ZarnUnit& tackler = AddTackler({0, 1});
  const auto fumble = PlayUntil<EventOnFumble>();
  EXPECT_EQ(fumble.fumbled, runner.Ref());
  EXPECT_EQ(fumble.tackler, tackler.Ref());
  EXPECT_EQ(Game().currentState.gamePhase, GamePhase::Fumble);
  EXPECT_TRUE(Game().currentState.unitHasBall.IsNone());
  Tick();
  EXPECT_EQ(runner.GetCurrentBehaviourType(), &StunBehaviour::Class);
  EXPECT_EQ(tackler.GetCurrentBehaviourType(), &StunBehaviour::Class);

  // Counting starts after the first fumble and its following Tick, so any further one in the same
  // play shows up here.
  int fumbles = 0;
  for (int ticks = 0; ticks < 20 * 16 && Game().IsLive(); ++ticks) {
    Tick();
    fumbles += static_cast<int>(Events<EventOnFumble>().size());
  }
  EXPECT_EQ(fumbles, 0);
  EXPECT_FALSE(Game().IsLive());
}

TEST_F(Tackle, APerfectTacklerNeedsNoLuckAndNoHelp) {
  AddTackler({0, -2.5_fp});
  // The ordinary tackler is 0.5 away from the runner and the perfect one 0.6. The perfect one must
  // get the tackle although he is not the nearer.
  ZarnUnit& perfect = AddTackler({0, -2.4_fp});
  perfect.perfectTackler = true;
  Frame start;
  start.CopyFrom(f);
  for (std::uint64_t seed = 1; seed < 20; ++seed) {
    // Nineteen different seeds from the same frame: if luck had a say, some of them would come out
    // differently.
    f.CopyFrom(start);
    f.RNG().state = seed;
    int tackles = 0;
    for (int ticks = 0; ticks < 30 && Game().IsLive(); ++ticks) {
      Tick();
      tackles += static_cast<int>(Events<EventTackle>().size());
    }
    EXPECT_EQ(tackles, 1) << seed;
    EXPECT_EQ(Game().currentState.runnerTackler, perfect.Ref()) << seed;
  }
}

TEST_F(Tackle, InTheOwnEndZoneItIsASafety) {
  // The field's goal lines are at 10 and -10 and team 0 plays towards growing Z, so here the
  // runner is half a unit inside his own end zone.
  runner.transform.position.z = -10.5_fp;
  AddTackler({0, -10}).perfectTackler = true;
  // Read before the play, because the points go to the tacklers' team in the course of it.
  const int score = f.GetTeam(1).score;
  PlayUntil<EventOnSafety>();
  EXPECT_EQ(Game().currentState.stopType, StopPlayType::Safety);
  EXPECT_EQ(f.GetTeam(1).score, score + f.Globals().constants->safetyPoints);
}

// After a turnover a rusher may not have noticed yet that the runner is his own man.
TEST_F(Tackle, NobodyTacklesHisTeamMate) {
  ZarnUnit& teamMate = AddUnit(0, "DefensiveLinePassRusher", {0, -2.5_fp});
  // Made a perfect tackler and placed 0.5 away, so that if he were allowed to tackle at all, he
  // would succeed at once.
  teamMate.perfectTackler = true;
  teamMate.reactionDelayTime = 1;
  for (int ticks = 0; ticks < 8; ++ticks) {
    Tick();
    // He has to stay in the tackling behaviour throughout. Otherwise the run might go on merely
    // because he had turned to something else.
    EXPECT_EQ(teamMate.GetCurrentBehaviourType(), &TackleUnitBehaviour::Class);
  }
  EXPECT_TRUE(Game().IsLive());
}

// ---- The quarterback still has the ball

struct Sack : ::testing::Test, MatchScene {
  Sack() {
    Game().GiveBallToUnit(f, quarterback.Ref(), true);
    Game().SetBallCarrier(f, &quarterback);
    Game().GetOffenseCoach(f)->playType = PlayType::Pass;
    SetPhase(GamePhase::PickAPlay);
  }
  ~Sack() override { EXPECT_EQ(LostStates(), 0); }

  ZarnUnit& quarterback = AddUnit(0, "QuarterbackPocketPasser", {0, -3});
  ZarnUnit& rusher = AddUnit(1, "DefensiveLinePassRusher", {0, -2});
};

TEST_F(Sack, EndsThePlayForALongerTime) {
  const auto sack = PlayUntil<EventOnSack>();
  EXPECT_EQ(sack.tackler, rusher.Ref());
  EXPECT_EQ(Game().currentState.stopType, StopPlayType::Tackle);
  EXPECT_TRUE(Game().sackedQB);
  EXPECT_EQ(quarterback.unitAnimator.animTrigger, UnitAnimationTrigger::SackOffense);
  // Four times sixteen Ticks later he must still be on the ground.
  for (int ticks = 0; ticks < 4 * 16; ++ticks) Tick();
  EXPECT_EQ(quarterback.GetCurrentBehaviourType(), &TackledBehaviour::Class);
}

// Once he keeps the ball and runs, who stops him behind the line has tackled a runner.
TEST_F(Sack, IsNoneWhenHeRunsHimself) {
  // Handing the ball to himself turns him from a passer into a runner without anybody else
  // touching it.
  quarterback.TransferBall(f, TransferType::HandOff, quarterback);
  // Only a tackle behind the line counts here, because that is where it could be taken for a sack.
  const auto tackle = PlayUntil<EventOnTackle>([&](const auto&) { return !quarterback.CrossedLoS(f); });
  EXPECT_EQ(tackle.tackled, quarterback.Ref());
  EXPECT_TRUE(Events<EventOnSack>().empty());
  EXPECT_FALSE(Game().sackedQB);
}

TEST_F(Sack, AnEvadedRusherIsStunned) {
  PlayUntil<EventOnTackleFailed>();
  Tick();
  EXPECT_EQ(rusher.GetCurrentBehaviourType(), &StunBehaviour::Class);
  EXPECT_TRUE(Game().IsLive());
}

// In his throwing motion he once lost stamina in every tick to rushers who could not bring him down.
TEST_F(Sack, WhoCannotBeTackledDoesNotPayForIt) {
  rusher.transform.position.z = -2.7_fp;
  quarterback.unitTackle.canBeTackled = false;
  rusher.ChangeBehaviour(f, TackleUnitBehaviour::Class);
  const FP stamina = UnitStamina::GetCurrentStamina(quarterback);
  int misses = 0;
  // Only the tackling system is updated, so nothing else in the match can use up stamina. It is
  // compared before each Update, which leaves out the one that reports the failure. misses
  // includes that last one, so more than 1 means that at least one Update passed without a result.
  for (f.RNG().state = 1; Events<EventOnTackleFailed>().empty(); ++misses) {
    EXPECT_EQ(UnitStamina::GetCurrentStamina(quarterback), stamina);
    RunnerTacklersSystem().Update(f);
  }
  EXPECT_GT(misses, 1);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
