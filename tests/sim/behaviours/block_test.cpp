// A blocker meets a defender who is after the ball runner.

#include <gtest/gtest.h>

#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

// The scene is a base class, so it is complete before the units below are added to it, and the
// tests can call it directly.
struct Block : ::testing::Test, MatchScene {
  Block() {
    RunWithBall(runner);
    blocker.movement.Stop(true);
  }
  // Runs while the scene base still exists, so each test ends with a count of the lost states.
  ~Block() override { EXPECT_EQ(LostStates(), 0); }

  // The three stand in one line along z: the runner at -6, the blocker at 0 and the defender at 2.
  // The defender's straight way to the ball leads through the blocker.
  ZarnUnit& runner = AddUnit(0, "RunningBackAllPurpose", {0, -6});
  ZarnUnit& blocker = AddUnit(0, "OffensiveLineRunBlocker", {0, 0});
  ZarnUnit& defender = AddUnit(1, "DefensiveLineRunStopper", {0, 2});

  // Returns nothing because the ASSERT macros need a void function. Within 32 ticks both must be
  // struggling, and each must name the other as his opponent.
  void PlayUntilEngaged() {
    for (int ticks = 0; ticks < 32 && !(blocker.IsBlockStruggling() && defender.IsBlockStruggling()); ++ticks) Tick();
    ASSERT_EQ(blocker.unitBlockManager.blockTarget, defender.Ref());
    ASSERT_EQ(defender.unitBlockManager.blocker, blocker.Ref());
  }
  // The predicate passes over events with another resolution. The event is returned by value, so
  // it can still be read after further ticks.
  EventOnBlockStruggleResolution PlayUntilResolved(BlockResolutionType resolution) {
    return PlayUntil<EventOnBlockStruggleResolution>(
        [&](const auto& event) { return event.resolutionType == resolution; });
  }
};

TEST_F(Block, TheOutcomeDecidesWhoIsStunnedAndWhoGoesOn) {
  struct {
    BlockResolutionType resolution;
    const AssetClass &blocker, &defender;
    FP stun;  // share of the usual one
  } cases[] = {
      {BlockResolutionType::BlockerOverpowers, PancakeBlockBehaviour::Class, StunBehaviour::Class, 1},
      {BlockResolutionType::TargetDisengages, BlockUnitBehaviour::Class, TackleUnitBehaviour::Class, 0},
      {BlockResolutionType::TargetOverpowers, StunBehaviour::Class, BlockBreakBehaviour::Class, 1},
      {BlockResolutionType::TargetEvades, StunBehaviour::Class, BlockBreakBehaviour::Class, 0.75_fp},
  };
  Frame start;
  start.CopyFrom(f);
  for (const auto& expected : cases) {
    SCOPED_TRACE(base::NameOf(expected.resolution));
    // Every case starts from the same frame, so stuns and positions of the case before have no
    // influence.
    f.CopyFrom(start);
    const auto event = PlayUntilResolved(expected.resolution);
    EXPECT_EQ(event.tackler, defender.Ref());
    EXPECT_EQ(event.tackled, blocker.Ref());
    EXPECT_FALSE(blocker.IsBlocking() || defender.IsBlocked());

    // The block is already released when the event is seen; the behaviours that follow from it are
    // checked one tick later.
    Tick();
    EXPECT_EQ(blocker.GetCurrentBehaviourType(), &expected.blocker);
    EXPECT_EQ(defender.GetCurrentBehaviourType(), &expected.defender);
    for (const ZarnUnit* unit : {&blocker, &defender}) {
      if (unit->GetCurrentBehaviourType() != &StunBehaviour::Class) continue;
      // An evaded blocker, for example, lies for 0.75 of the constant, an overpowered one for all
      // of it.
      EXPECT_EQ(unit->stunParameters.stunDuration, f.Globals().constants->tackleStunDuration * expected.stun);
    }
    for (int ticks = 0; ticks < 2 * 16 && Game().IsLive(); ++ticks) Tick();
    // Counted within the loop, since the next case replaces the frame.
    EXPECT_EQ(LostStates(), 0);
  }
}

TEST_F(Block, TheBlockerIsNoBroaderInTheNextPlay) {
  const FP slim = blocker.entityPhysics.radius;
  PlayUntilEngaged();
  // The blocker's radius has grown by the tick after both are engaged. Setup has to undo this, or
  // he would start the next play too broad.
  Tick();
  ASSERT_GT(blocker.entityPhysics.radius, slim);
  blocker.OnSetup();
  EXPECT_LT(blocker.entityPhysics.radius, FP_0_25);
}

TEST_F(Block, ThePairMovesAndTiresTogetherUntilTheRoundIsOver) {
  PlayUntilEngaged();
  const FP stamina = UnitStamina::GetCurrentStamina(defender), gap = blocker.DistanceFromUnit(defender);
  const FPVector2 from = defender.GetXZPosition();
  for (int ticks = 0; ticks < 10; ++ticks) Tick();
  EXPECT_LT(UnitStamina::GetCurrentStamina(defender), stamina);
  EXPECT_GT(defender.GetXZPosition().y, from.y);  // away from the runner
  EXPECT_LT(Abs(blocker.DistanceFromUnit(defender) - gap), FP_0_20);
}

TEST_F(Block, AnotherRoundKeepsThePairLocked) {
  PlayUntilEngaged();
  UnitBlockManager& block = blocker.unitBlockManager;
  const FP began = block.initialStruggleTime;
  // The outcome is fixed while the round still runs. A changed start time then tells that the next
  // round has begun.
  block.resolution = BlockResolutionType::BlockerReengages;
  while (block.initialStruggleTime == began && Game().IsLive()) Tick();
  EXPECT_TRUE(blocker.IsBlockStruggling() && defender.IsBlockStruggling());
  EXPECT_EQ(block.resolution, defender.unitBlockManager.resolution);
  // A round that merely leads to another is not reported as resolved.
  EXPECT_TRUE(Events<EventOnBlockStruggleResolution>().empty());
}

TEST_F(Block, APairThatDriftsApartDoesNotGoOn) {
  PlayUntilEngaged();
  blocker.unitBlockManager.resolution = BlockResolutionType::BlockerReengages;
  // At a distance of 1.5 the planned new round gives way to a disengagement, which leaves both on
  // their feet.
  defender.transform.position = blocker.transform.position + FPVector3{0, 0, 1.5_fp};
  Tick();
  ASSERT_EQ(Events<EventOnBlockStruggleResolution>().size(), 1);
  EXPECT_EQ(Events<EventOnBlockStruggleResolution>()[0]->resolutionType, BlockResolutionType::TargetDisengages);
  EXPECT_FALSE(blocker.HasFallen() || defender.HasFallen());
}

// Each of these rounds once cost two states of the pool, until nobody could block any more.
TEST_F(Block, ARoundThatIsWonAtOnceLeavesNothingBehind) {
  f.Globals().constants->struggleInstantWinDuration = 100;
  int blocks = 0;
  for (int ticks = 0; ticks < 100 * 16 && blocks < 15; ++ticks) {
    // Put back before every tick, so that the runner does not carry the ball away while the blocks
    // are counted.
    runner.transform.position = {0, 0, -6};
    Tick();
    blocks += static_cast<int>(Events<EventOnBlockStruggleResolution>().size());
    ASSERT_EQ(LostStates(), 0);
  }
  EXPECT_EQ(blocks, 15);
}

TEST_F(Block, ADefenderIsFreeWhenSomethingTearsHisBlockerAway) {
  PlayUntilEngaged();
  blocker.Stun(f, 5, 0, 0, runner, false);
  // The defender gets 64 ticks to come free, as the stun strikes only his blocker.
  for (int ticks = 0; ticks < 4 * 16 && defender.IsBlocked(); ++ticks) Tick();
  EXPECT_FALSE(defender.IsBlocked() || blocker.IsBlocking());
  EXPECT_TRUE(blocker.HasFallen());
}

TEST_F(Block, AStruggleThatIsEndedEarlyHasNoLoser) {
  for (int ticks = 0; ticks < 4 * 16 && !blocker.IsBlockStruggling(); ++ticks) Tick();
  ASSERT_TRUE(blocker.IsBlocking());
  blocker.unitBlockManager.EndStruggleEarly();
  // The blocker's action phase alone has to release both sides; the defender does not act here.
  blocker.UpdateActionPhase(f);
  EXPECT_FALSE(blocker.IsBlocking() || defender.IsBlocked());
  EXPECT_FALSE(blocker.HasFallen() || defender.HasFallen());
}

TEST_F(Block, NoneBeginsAfterTheWhistle) {
  for (int ticks = 0; ticks < 4 * 16; ++ticks) {
    // The phases are run by hand to place the whistle between decision and action. The blocker
    // decides while the play is live and must not act on it afterwards.
    SetPhase(GamePhase::PlayResolution);
    blocker.positionController.Update(f, blocker);
    blocker.UpdateDecisionPhase(f);
    defender.intendedDirection = Normalize(blocker.GetXZPosition() - defender.GetXZPosition());
    SetPhase(GamePhase::DeadBall);  // somebody who acts before him has scored
    blocker.UpdateActionPhase(f);
    ASSERT_FALSE(blocker.IsBlocking());
    // From the second round on he stands 0.5 in front of the defender, so distance is no reason
    // for the missing block.
    blocker.transform.position = defender.transform.position - FPVector3{0, 0, FP_0_50};
  }
}

TEST_F(Block, OneBlockerAtATimeAndOnlyFromTheFront) {
  ZarnUnit& second = AddUnit(0, "OffensiveLineRunBlocker", {0.5_fp, 0});
  ZarnUnit& behind = AddUnit(0, "OffensiveLineRunBlocker", {0, 3});
  for (int ticks = 0; ticks < 4 * 16 && !defender.IsBlocked(); ++ticks) {
    Tick();
    // The two flags are added as numbers: 0 or 1 is allowed, 2 means both hold the same defender.
    EXPECT_LE(blocker.IsBlocking() + second.IsBlocking(), 1);
    EXPECT_FALSE(behind.IsBlocking());
  }
  // Without this the loop could pass with nobody blocking at all.
  EXPECT_TRUE(defender.IsBlocked());
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
