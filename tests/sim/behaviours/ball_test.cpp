// What becomes of a pass.

#include "sim/behaviours/ball.h"

#include <gtest/gtest.h>

#include <set>

#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

// A lob over a lineman to a receiver whom a cornerback covers.
class PassTest : public ::testing::Test {
 protected:
  // The member initialisers run before this body, so the four units already stand on the field
  // when the quarterback gets the ball. The snapshot comes last and therefore holds the finished
  // scene, one step before a throw.
  PassTest() {
    scene.SetPhase(GamePhase::PickAPlay);
    scene.Game().GiveBallToUnit(f, quarterback.Ref(), true);
    scene.Game().SetBallCarrier(f, &quarterback);
    m_start.CopyFrom(f);
  }

  // Throws the same pass with other luck.
  void Throw(std::uint64_t luck) {
    // The references of this fixture are bound once, so a throw restores the frame in place and
    // they go on naming the same ball and units. Whatever a test changes in the frame before
    // calling this is lost.
    f.CopyFrom(m_start);
    // The seed follows the copy, which would otherwise bring back the old state, and precedes the
    // transfer, so that dice rolled during the throw already depend on it.
    f.RNG().state = luck;
    quarterback.TransferBall(f, TransferType::PassLob, receiver);
  }

  // Needs a pass in the air. The loop has no tick limit and ends only with a resolution.
  void PlayUntilDecided() {
    while (ball.passResolution == PassResolutionType::None) scene.Tick();
  }
  void PlayUntilLanded() {
    while (play.gamePhase == GamePhase::BallFlying) scene.Tick();
  }

  // The order of these members matters: the references below bind to this scene, and the units are
  // added to it one by one.
  MatchScene scene;
  Frame& f = scene.f;
  Ball& ball = *scene.Game().GetBall(f);
  GameState& play = scene.Game().currentState;
  ZarnUnit& quarterback = scene.AddUnit(0, "QuarterbackPocketPasser", {0, -3});
  ZarnUnit& receiver = scene.AddUnit(0, "WideReceiverDeepReceiver", {3, 2});
  // The straight line from passer to receiver crosses x 1 at z -3 + 5/3 = -1.33, so the lineman at
  // z -1 stands almost under the pass.
  ZarnUnit& lineman = scene.AddUnit(1, "DefensiveLineRunStopper", {1, -1});
  ZarnUnit& cornerback = scene.AddUnit(1, "CornerbackVersatile", {4, 4});

 private:
  Frame m_start;
};

// Sixty seeds must produce four different resolutions, no more and no fewer. The trace adds the
// seed to a failure, so that a single throw can be repeated.
TEST_F(PassTest, EndsInOneOfFourWays) {
  std::set<PassResolutionType> seen;
  for (std::uint64_t luck = 1; luck <= 60; ++luck) {
    SCOPED_TRACE(luck);
    Throw(luck);
    PlayUntilDecided();
    // Copied at the moment of decision, to be compared with what is reported at the landing.
    const PassResolutionType resolution = ball.passResolution;
    seen.insert(resolution);
    const ZarnUnit* tipper = f.Get(play.knockDownPassDefender);
    // The zero vector is a mere filler: the position is used only in the knockdown case, after the
    // check that there is a tipper.
    const FPVector2 tippedAt = tipper ? tipper->GetXZPosition() : FPVector2{};
    PlayUntilLanded();

    // Read right after the landing, before another tick. One pass gives one report, however it
    // ends.
    const auto reports = scene.Events<EventOnPassResolution>();
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0]->resolutionType, resolution);
    EXPECT_EQ(reports[0]->quarterback, quarterback.Ref());
    const ZarnUnit* holder = f.Get(play.unitHasBall);
    // Holds for an incomplete pass too, where both references name nobody.
    EXPECT_EQ(play.ballRunner, play.unitHasBall);
    EXPECT_EQ(play.switchTeamsDuringPlay, resolution == PassResolutionType::Interception);

    switch (resolution) {
      case PassResolutionType::Complete:
        EXPECT_EQ(holder, &receiver);
        EXPECT_EQ(play.ballCarrier, quarterback.Ref()) << "the passer keeps the credit";
        break;
      case PassResolutionType::Interception:
        ASSERT_TRUE(holder);
        EXPECT_EQ(holder->team, f.GetTeam(1).Ref());
        EXPECT_EQ(receiver.fallenType, FallenType::Stun);
        break;
      case PassResolutionType::Knockdown:
        EXPECT_EQ(play.stopType, StopPlayType::KnockDown);
        ASSERT_TRUE(tipper);
        EXPECT_LT(Distance(tipper->GetXZPosition(), tippedAt), FP_0_50) << "he tips the ball where he stands";
        break;
      default:
        EXPECT_EQ(play.stopType, StopPlayType::PassIncomplete);
        EXPECT_EQ(holder, nullptr);
    }

    EXPECT_NE(scene.PlayToTheWhistle(), StopPlayType::None);
    scene.Tick();
    EXPECT_EQ(scene.LostStates(), 0);
  }
  EXPECT_EQ(seen.size(), 4u);
}

// The second loop runs backwards, so a seed gets another predecessor: 3 follows 2 at first and 4
// later. State that survives the restoring copy would show up as a different checksum.
TEST_F(PassTest, TheSameLuckGivesTheSamePlayWhateverWasPlayedBefore) {
  auto outcome = [&](std::uint64_t luck) {
    Throw(luck);
    scene.PlayToTheWhistle();
    return f.Checksum();
  };
  std::vector<std::uint64_t> outcomes;
  for (std::uint64_t luck = 1; luck <= 10; ++luck) outcomes.push_back(outcome(luck));
  // Seed 10 is compared with entry 9. The unsigned counter stops at 0 and never wraps.
  for (std::uint64_t luck = 10; luck > 0; --luck) EXPECT_EQ(outcome(luck), outcomes[luck - 1]);
}

TEST_F(PassTest, AReceiverWhoIsStruckWhileHeCatchesLosesTheBall) {
  Throw(1);
  PlayUntilDecided();
  // The test depends on seed 1 giving a completed pass, so this is checked before the blow is
  // struck.
  ASSERT_EQ(ball.passResolution, PassResolutionType::Complete);
  scene.Tick();
  ASSERT_EQ(receiver.GetCurrentBehaviourType(), &ReceiveBallBehaviour::Class);

  receiver.Stun(f, 5, FP_0_50, FP_0_50, cornerback, false);
  // The limit of 48 ticks lets a ball that stays undecided fail the check below instead of hanging
  // the test.
  for (int ticks = 0; ticks < 3 * 16 && play.gamePhase == GamePhase::BallFlying; ++ticks) scene.Tick();
  EXPECT_NE(play.gamePhase, GamePhase::BallFlying) << "the ball lies there and nobody decides what becomes of it";
  EXPECT_NE(play.unitHasBall, receiver.Ref());
}

TEST_F(PassTest, NobodyKnocksItDownWhileHeIsStunned) {
  for (std::uint64_t luck = 1; luck <= 60; ++luck) {
    Throw(luck);
    // The stun has to follow the throw, because the throw restores the frame and would wipe it
    // out.
    lineman.Stun(f, 5, 0, 0, quarterback, false);
    PlayUntilDecided();
    ASSERT_NE(play.knockDownPassDefender, lineman.Ref()) << luck;
  }
}

TEST_F(PassTest, WithoutAnybodyNearTheBallIsDead) {
  Throw(1);
  for (ZarnUnit* unit : {&receiver, &cornerback, &lineman}) unit->transform.position = {-6, 0, -9};
  // Distance alone would not do, since they could run back to the ball.
  for (ZarnUnit* unit : {&receiver, &cornerback, &lineman}) unit->GetMutableAttribute(UnitAttributeEnum::Speed) = 0;
  EXPECT_EQ(scene.PlayToTheWhistle(), StopPlayType::PassIncomplete);
}

TEST_F(PassTest, AHandOffMakesARunnerAndACarrier) {
  // Serves to restore and seed the frame; the ball is then taken back from the air for the
  // hand-off.
  Throw(1);
  receiver.transform.position = {1, 0, -4};
  scene.Game().GiveBallToUnit(f, quarterback.Ref(), true);
  quarterback.TransferBall(f, TransferType::HandOff, receiver);
  PlayUntilLanded();
  EXPECT_EQ(play.ballRunner, receiver.Ref());
  // Unlike after a completed pass, the carrier changes together with the runner.
  EXPECT_EQ(play.ballCarrier, receiver.Ref());
}

TEST_F(PassTest, ABallThrownAwayIsDeadWhereItLands) {
  Throw(1);
  scene.Game().GiveBallToUnit(f, quarterback.Ref(), true);
  quarterback.ThrowBallAway(f, {6, -2}, nullptr);
  EXPECT_EQ(scene.PlayToTheWhistle(), StopPlayType::PassIncomplete);
}

TEST_F(PassTest, AFumbleGoesToWhoeverGetsThereFirst) {
  scene.RunWithBall(receiver);
  f.Signal(&MatchSystem::OnFumble);
  ASSERT_EQ(play.gamePhase, GamePhase::Fumble);
  EXPECT_TRUE(f.Get(play.unitHasBall) == nullptr);
  ASSERT_EQ(scene.Events<EventFumble>().size(), 1u) << "the ball's view follows events only";
  EXPECT_EQ(scene.Events<EventFumble>()[0]->endPoint, play.ballTargetPosition);
  // Flat positions keep the depth of the field in y, while the transform keeps it in z.
  cornerback.transform.position = {play.ballTargetPosition.x, 0, play.ballTargetPosition.y};

  bool turnOver = false;
  while (play.gamePhase == GamePhase::Fumble) {
    scene.Tick();
    // The events are looked at after every tick. Since the flag starts as false, a recovery
    // without an event fails as well.
    for (const auto* event : scene.Events<EventOnFumbleRecovered>()) turnOver = event->turnOver;
  }
  EXPECT_TRUE(turnOver);
  EXPECT_EQ(play.ballRunner, cornerback.Ref());
  EXPECT_EQ(play.ballCarrier, cornerback.Ref());
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
