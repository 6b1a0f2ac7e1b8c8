// What a unit does in each phase and condition, whatever position it plays.

#include "positions_scene.h"
#include "sim/rules/match_type.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(Decisions, FollowThePhase) {
  // One phase can ask different things of the two sides: while a kick is in the air the lineman
  // blocks and the defender goes for the ball, but in a punt the defender tackles.
  const struct {
    GamePhase phase;
    std::string_view archetype, behaviour;
  } cases[] = {
      {GamePhase::Setup, "OffensiveLinePassProtector", "IdleBehaviour"},
      {GamePhase::PreSnap, "DefensiveLineRunStopper", "IdleBehaviour"},
      {GamePhase::Snap, "WideReceiverDeepReceiver", "IdleBehaviour"},
      {GamePhase::PickAPlay, "OffensiveLinePassProtector", "BlockUnitBehaviour"},
      {GamePhase::PickAPlay, "DefensiveLineRunStopper", "TackleUnitBehaviour"},
      {GamePhase::BallFlying, "OffensiveLinePassProtector", "BlockUnitBehaviour"},
      {GamePhase::BallFlyingKick, "OffensiveLinePassProtector", "BlockUnitBehaviour"},
      {GamePhase::BallFlyingKick, "DefensiveLineRunStopper", "GoGetBallBehaviour"},
      {GamePhase::Punt, "OffensiveLinePassProtector", "BlockUnitBehaviour"},
      {GamePhase::Punt, "DefensiveLineRunStopper", "TackleUnitBehaviour"},
      {GamePhase::FieldGoalAttempt, "DefensiveLineRunStopper", "TackleUnitBehaviour"},
      {GamePhase::Fumble, "OffensiveLinePassProtector", "GoGetBallBehaviour"},
      {GamePhase::PlayResolution, "WideReceiverDeepReceiver", "BlockUnitBehaviour"},
      {GamePhase::DeadBall, "DefensiveLineRunStopper", "IdleBehaviour"},
  };
  for (const auto& [phase, archetype, behaviour] : cases) {
    // Each row gets a scene of its own, so no lock or delay is carried over from the row before.
    MatchScene scene;
    // Archetypes that begin with "Def" join team 1, which defends here; the others join team 0.
    ZarnUnit& unit = scene.AddUnit(archetype.starts_with("Def") ? 1 : 0, archetype, {1, 1});
    scene.SetPhase(phase);
    EXPECT_EQ(Decision(scene, unit), behaviour) << base::NameOf(phase) << " " << archetype;
  }
}

TEST(Decisions, AfterTheMatchTheScoreDecides) {
  MatchScene scene;
  ZarnUnit& unit = scene.AddUnit(0, "OffensiveLinePassProtector", {0, 0});
  ZarnUnit& opponent = scene.AddUnit(1, "DefensiveLineRunStopper", {0, 1});
  scene.f.GetMatchState()->matchState = MatchState::Finish;
  // The pause stays on to the end of the test, so the celebration below also shows that the result
  // of a finished match goes before a pause.
  scene.f.GetMatchState()->paused = true;
  // With the score level there is neither a winner nor a loser, so the unit just stands.
  EXPECT_EQ(Decision(scene, unit), "IdleBehaviour");

  scene.f.GetTeam(0).score = 7;
  EXPECT_EQ(Decision(scene, unit), "CelebrateBehaviour");
  EXPECT_EQ(Decision(scene, opponent), "DefeatBehaviour");
}

TEST(Decisions, AnExhaustedUnitLeavesBetweenPlaysOnly) {
  MatchScene scene;
  ZarnUnit& unit = scene.AddUnit(0, "OffensiveLinePassProtector", {0, 0});
  // At 0 the unit is exhausted, yet while the play is being resolved it has to go on blocking.
  unit.GetMutableAttribute(UnitAttributeEnum::CurrentStamina) = 0;
  scene.SetPhase(GamePhase::PlayResolution);
  EXPECT_EQ(Decision(scene, unit), "BlockUnitBehaviour");

  scene.SetPhase(GamePhase::PreSnap);
  // Exhaustion goes before the pause, which would otherwise give IdleBehaviour.
  scene.f.GetMatchState()->paused = true;
  EXPECT_EQ(Decision(scene, unit), "DeadBehaviour");

  // It fades out for two seconds, which a short pause between the plays does not last.
  scene.f.GetMatchState()->paused = false;
  scene.SetPhase(GamePhase::Snap);
  EXPECT_EQ(Decision(scene, unit), "DeadBehaviour");
}

TEST(Decisions, APauseHoldsEverythingElse) {
  MatchScene scene;
  ZarnUnit& unit = scene.AddUnit(0, "OffensiveLinePassProtector", {0, 0});
  scene.f.GetMatchState()->paused = true;
  EXPECT_EQ(Decision(scene, unit), "IdleBehaviour");
}

TEST(Decisions, WhoLiesOnTheGroundStaysThere) {
  MatchScene scene;
  ZarnUnit& unit = scene.AddUnit(1, "DefensiveLineRunStopper", {0, 1});
  unit.fallenType = FallenType::Stun;  // has a lock of its own
  EXPECT_EQ(Decision(scene, unit), "TackleUnitBehaviour");
  // Unlike the stun above, this kind of fall decides the behaviour without any lock.
  unit.fallenType = FallenType::Tackler;
  EXPECT_EQ(Decision(scene, unit), "TackledBehaviour");
}

TEST(Locks, HoldTheUnitOnTheLocksOwnState) {
  MatchScene scene;
  ZarnUnit& unit = scene.AddUnit(0, "OffensiveLinePassProtector", {0, 0});
  BlockStrugglingState* lock = scene.f.Create<BlockStrugglingState>();
  unit.SetLockBehaviourState(scene.f, lock);

  scene.SetPhase(GamePhase::PreSnap);
  // Before the snap the lock is passed over but not removed, so it can take hold once the play
  // runs.
  EXPECT_EQ(Decision(scene, unit), "IdleBehaviour");
  EXPECT_EQ(unit.lockBehaviourState, EntityRef(lock->Ref()));

  scene.SetPhase(GamePhase::PickAPlay);
  EXPECT_EQ(Decision(scene, unit), "BlockStrugglingBehaviour");
  // The controller has to run on the very state that was locked and not on a new one of the same
  // type, or what the lock's owner stored in it would be lost.
  EXPECT_EQ(unit.behaviourController.behaviourState, EntityRef(lock->Ref()));
}

TEST(Locks, OfAnUnknownKindAreDropped) {
  MatchScene scene;
  ZarnUnit& unit = scene.AddUnit(0, "OffensiveLinePassProtector", {0, 0});
  // Keeps the reference and not the pointer, because the state is destroyed below and only a
  // reference can still be looked up then.
  const EntityRef lock = scene.f.Create<CelebrateState>()->Ref();
  // Written straight into the field, past SetLockBehaviourState, to put in a state that no lock
  // uses.
  unit.lockBehaviourState = lock;
  EXPECT_EQ(Decision(scene, unit), "BlockUnitBehaviour");
  // The decision falls back to the normal behaviour, clears the reference and also destroys the
  // state, so nothing is left behind in the frame.
  EXPECT_TRUE(unit.lockBehaviourState.IsNone());
  EXPECT_EQ(scene.f.Get(lock), nullptr);
}

// A defender who has not reacted yet does not freeze: he goes on as if the ball were still in the quarterback's hand.
TEST(ReactionDelays, LetADefenderPlayOn) {
  MatchScene scene;
  ZarnUnit& quarterback = scene.AddUnit(0, "QuarterbackPocketPasser", {0, -2});
  ZarnUnit& receiver = scene.AddUnit(0, "WideReceiverDeepReceiver", {3, 3});
  ZarnUnit& defender = scene.AddUnit(1, "CornerbackVersatile", {3, 4});
  GameState& state = scene.Game().currentState;
  state.ballCarrier = quarterback.Ref();
  state.lastUnitBeforePass = 100;
  scene.Game().GetOffenseCoach(scene.f)->playType = PlayType::Pass;

  scene.SetPhase(GamePhase::PickAPlay);
  // Shows what the defender does before the throw, which is the behaviour he has to keep up during
  // the delay.
  EXPECT_EQ(Decision(scene, defender), "CoverZoneBehaviour");

  scene.SetPhase(GamePhase::BallFlying);
  state.ballRunnerCandidate = receiver.Ref();
  EXPECT_EQ(Decision(scene, defender), "CoverZoneBehaviour");
  // The first decision after the throw marks the pass as noticed and starts the delay, though the
  // behaviour has not changed yet.
  EXPECT_TRUE(defender.reactedToPass);
  ASSERT_GT(defender.reactionDelayTime, FP(0));
  // Each decision takes some time off the delay. The limit of 100 makes a delay that does not run
  // down fail the test instead of hanging it.
  for (int tick = 0; defender.reactionDelayTime > 0; ++tick) {
    ASSERT_LT(tick, 100);
    EXPECT_EQ(Decision(scene, defender), "CoverZoneBehaviour");
  }
  EXPECT_EQ(Decision(scene, defender), "GoGetBallBehaviour");

  // The dead ball has to clear the rest, or it would hold the defender back in the next play.
  defender.reactionDelayTime = 1;  // left over when the play ends
  scene.SetPhase(GamePhase::DeadBall);
  EXPECT_EQ(Decision(scene, defender), "IdleBehaviour");
  EXPECT_EQ(defender.reactionDelayTime, FP(0));
}

TEST(ReactionDelays, HoldNobodyBackWhereTheMatchTypeHasNone) {
  MatchScene scene;
  ZarnUnit& quarterback = scene.AddUnit(0, "QuarterbackPocketPasser", {0, -2});
  ZarnUnit& defender = scene.AddUnit(1, "CornerbackVersatile", {3, 4});
  scene.Game().currentState.ballCarrier = quarterback.Ref();
  scene.Game().currentState.lastUnitBeforePass = 100;
  // With the reaction switched off, the very first decision after the throw already goes for the
  // ball; compare the test above, where the delay has to run out first.
  scene.f.Globals().matchTypeData->enablePassReaction = false;
  scene.SetPhase(GamePhase::BallFlying);
  EXPECT_EQ(Decision(scene, defender), "GoGetBallBehaviour");
}

TEST(ReactionDelays, GiveTheInitialOneOncePerPlay) {
  MatchScene scene;
  ZarnUnit& linebacker = scene.AddUnit(1, "LinebackerPassRusher", {0, 2});
  scene.SetPhase(GamePhase::PickAPlay);
  EXPECT_EQ(Decision(scene, linebacker), "TackleUnitBehaviour");
  EXPECT_TRUE(linebacker.initialDelay);
  // A new delay would draw a random number. The state of the generator is the same after ten more
  // decisions, so no second delay was given. It is shared by the whole frame, and a needless draw
  // would change what follows for the others.
  const std::uint64_t random = scene.f.RNG().state;
  for (int tick = 0; tick < 10; ++tick) Decide(scene, linebacker);
  EXPECT_EQ(scene.f.RNG().state, random);
}

TEST(Kickers, GetALockAndKickWithTheNextDecision) {
  MatchScene scene;
  std::vector<ZarnUnit*> kickers;
  for (int i = 0; i < 3; ++i) {
    kickers.push_back(&scene.AddUnit(1, "DefensiveLineFreeUnit", {FP(i), 0}));
    // The three units get the same card, so each of them would qualify as the kicker.
    kickers.back()->cardData = AssetDatabase::Find<CardData>("c900001_1");
  }
  scene.Game().currentState.mainPhase = GamePhase::Kickoff;
  scene.SetPhase(GamePhase::PreSnap);
  // The first decision only hands out the lock and still answers with idling; the lock takes
  // effect from the next one on.
  for (ZarnUnit* kicker : kickers) EXPECT_EQ(Decision(scene, *kicker), "IdleBehaviour");
  EXPECT_EQ(kickers[0]->lockBehaviourState.type, KickerState::Type);
  // The third unit goes without and simply stays idle.
  EXPECT_TRUE(kickers[2]->lockBehaviourState.IsNone());  // there are two states of this kind
  EXPECT_EQ(Decision(scene, *kickers[0]), "KickerBehaviour");
}

TEST(BallCarriers, WithoutAQuarterbackRun) {
  MatchScene scene;
  ZarnUnit& back = scene.AddUnit(0, "RunningBackPowerRunner", {0, -2});
  scene.Game().GiveBallToUnit(scene.f, back.Ref(), true);
  scene.Game().SetBallCarrier(scene.f, &back);
  Coach& coach = *back.GetCoach(scene.f);
  // The coach calls a pass, but the carrier is a running back and no quarterback is on the field,
  // so the decision must not start a transfer.
  coach.playType = PlayType::Pass;
  scene.SetPhase(GamePhase::PickAPlay);
  Decide(scene, back);
  EXPECT_EQ(scene.Game().GetBall(scene.f)->transferType, TransferType::None);

  coach.playType = PlayType::Run;
  // The runner is his own target: he hands the ball to himself, which shows as a transfer of type
  // Run with himself as receiver.
  coach.playTargetUnit = back.Ref();
  Decide(scene, back);
  EXPECT_EQ(scene.Game().GetBall(scene.f)->transferType, TransferType::Run);
  EXPECT_EQ(scene.Game().GetBall(scene.f)->passReceiver, back.Ref());
  // The target is used up by the transfer, so the next decision does not start another one.
  EXPECT_TRUE(coach.playTargetUnit.IsNone());
}

TEST(DeadBall, MovesTheUnitsByHowThePlayEnded) {
  // The runner's team celebrates a touchdown, and also a switch of teams during the play unless it
  // came from running out of downs. The defender celebrates only a sack and shows defeat only
  // after a touchdown.
  const struct {
    StopPlayType stop;
    bool switched, turnOverOnDowns, sacked;
    std::string_view offense, defense;  // as they are when the play ends
  } cases[] = {
      {StopPlayType::Tackle, false, false, false, "IdleBehaviour", "IdleBehaviour"},
      {StopPlayType::Tackle, true, false, false, "CelebrateBehaviour", "IdleBehaviour"},
      {StopPlayType::Tackle, true, true, false, "IdleBehaviour", "IdleBehaviour"},
      {StopPlayType::Tackle, false, false, true, "IdleBehaviour", "CelebrateBehaviour"},
      {StopPlayType::PassIncomplete, false, false, false, "IdleBehaviour", "IdleBehaviour"},
      {StopPlayType::Touchdown, false, false, false, "CelebrateBehaviour", "DefeatBehaviour"},
  };
  for (const auto& [stop, switched, turnOverOnDowns, sacked, offense, defense] : cases) {
    MatchScene scene;
    ZarnUnit& runner = scene.AddUnit(0, "RunningBackPowerRunner", {0, 5});
    ZarnUnit& defender = scene.AddUnit(1, "DefensiveLineRunStopper", {0, 1});
    GameState& state = scene.Game().currentState;
    state.stopType = stop;
    state.switchTeamsDuringPlay = switched;
    state.onTurnOverOnDowns = turnOverOnDowns;
    // The ball carrier and the sacker are set in each row, so the outcome depends only on the
    // columns of the table; a sacker alone, without sackedQB, must not lead to a celebration.
    state.unitHasBall = runner.Ref();
    scene.Game().sackedQB = sacked;
    scene.Game().sacker = defender.Ref();
    scene.SetPhase(GamePhase::DeadBall);
    EXPECT_EQ(Decision(scene, runner), offense) << base::NameOf(stop);
    EXPECT_EQ(Decision(scene, defender), defense) << base::NameOf(stop);
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
