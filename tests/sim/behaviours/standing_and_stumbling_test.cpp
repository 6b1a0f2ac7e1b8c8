// What units do when they do nothing, and what keeps them from doing anything.

#include <gtest/gtest.h>

#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

using enum UnitAnimationTrigger;

// Drives the behaviour of single units by hand. The tests set the phase and tick only the unit
// they look at, so the rest of the match cannot interfere.
class StandingTest : public ::testing::Test {
 protected:
  void SetPhase(GamePhase mainPhase, GamePhase phase) {
    // Writes the fields directly, so none of the work that goes with a real change of phase is
    // done.
    play.mainPhase = mainPhase;
    play.gamePhase = phase;
  }
  // Ticks of one behaviour alone: the unit's position does not get a say.
  void Run(ZarnUnit& unit, int ticks = 1) {
    for (; ticks > 0; --ticks) {
      // The order matters: the decision is made first, the action carries it out, and the movement
      // then turns the result into a new position.
      unit.UpdateDecisionPhase(f);
      unit.UpdateActionPhase(f);
      unit.movement.Update(f, unit, f.DeltaTime(), unit.transform);
    }
  }
  template <class State>
  void Force(ZarnUnit& unit, const AssetClass& behaviour, FP State::*member = nullptr, FP value = 0) {
    // Lock and behaviour get the same state, so the test can read from the lock whether the
    // behaviour has ended. Without a member the state stays as it was created and value is
    // ignored.
    State* state = f.Create<State>();
    if (member) state->*member = value;
    unit.SetLockBehaviourState(f, state);
    unit.ChangeBehaviour(f, behaviour, state->Ref());
  }

  MatchScene scene;
  Frame& f = scene.f;
  GameState& play = scene.Game().currentState;
};

TEST_F(StandingTest, TheStanceFitsTheMoment) {
  struct Case {
    GamePhase mainPhase, phase;
    int team;
    std::string_view archetype;
    bool tired;
    UnitAnimationTrigger stance;
  };
  constexpr std::string_view Receiver = "WideReceiverDeepReceiver", Lineman = "OffensiveLineRunBlocker";
  // Some rows differ in one thing only, to show what decides. The first and the third differ in
  // tiredness, the two punts before the snap in the archetype.
  for (const Case& c : {
           Case{GamePhase::Snap, GamePhase::PreSnap, 0, Receiver, false, SnapIdleOffense},
           Case{GamePhase::Snap, GamePhase::Snap, 1, Receiver, false, SnapIdle},
           Case{GamePhase::Snap, GamePhase::PreSnap, 0, Receiver, true, SnapIdleTired},
           Case{GamePhase::Snap, GamePhase::DeadBall, 0, Receiver, false, Idle},
           Case{GamePhase::Kickoff, GamePhase::PreSnap, 0, Receiver, false, Idle},
           Case{GamePhase::Punt, GamePhase::PreSnap, 0, Receiver, false, SnapIdleOffense},
           Case{GamePhase::Punt, GamePhase::PreSnap, 0, Lineman, false, SnapIdle},
           Case{GamePhase::Punt, GamePhase::Punt, 1, Lineman, false, SnapIdleOffense},
           Case{GamePhase::Punt, GamePhase::DeadBall, 1, Lineman, false, Idle},
       }) {
    SetPhase(c.mainPhase, c.phase);
    ZarnUnit& unit = scene.AddUnit(c.team, c.archetype, {0, 0});
    if (c.tired) UnitStamina::SetCurrentStamina(unit, 1);
    // The phase and the stamina are in place before this line because the stance is checked
    // straight after the change, without a tick.
    unit.ChangeBehaviour(f, IdleBehaviour::Class, true);
    EXPECT_EQ(unit.unitAnimator.animTrigger, c.stance) << c.archetype << " " << static_cast<int>(c.stance);
  }
}

TEST_F(StandingTest, ASnapperKeepsTheBallUntilTheSnapAndNotAfterThePlay) {
  ZarnUnit& snapper = scene.AddUnit(0, "OffensiveLineFreeUnit", {0, 0});
  ZarnUnit& other = scene.AddUnit(0, "WideReceiverDeepReceiver", {3, 0});
  scene.Game().SetBallSnapper(f, &snapper);
  for (GamePhase phase : {GamePhase::PreSnap, GamePhase::DeadBall}) {
    SetPhase(GamePhase::Snap, phase);
    // The other unit gets the ball in both rounds. If the snapper has it afterwards, he can only
    // have taken it by starting to idle.
    scene.Game().GiveBallToUnit(f, other.Ref(), true);
    snapper.ChangeBehaviour(f, IdleBehaviour::Class, true);
    EXPECT_EQ(snapper.HasTheBall(f), phase == GamePhase::PreSnap);
  }
}

TEST_F(StandingTest, AStunPushesAwayAndEndsWithItsTimeOrWithATouchdown) {
  ZarnUnit& hitter = scene.AddUnit(0, "WideReceiverDeepReceiver", {0, 0});
  ZarnUnit& unit = scene.AddUnit(1, "CornerbackVersatile", {0, 1});
  // Stun leaves its state in the unit's lock, and the behaviour is then started with that very
  // state. The two calls belong together in this order.
  auto stun = [&] {
    unit.Stun(f, 1, FP_0_50, 2, hitter, false);
    unit.ChangeBehaviour(f, StunBehaviour::Class, unit.lockBehaviourState);
  };

  stun();
  // A stun of 1 lasts sixteen ticks, so after fifteen the lock must still be there and the next
  // tick must remove it.
  Run(unit, 15);
  EXPECT_FALSE(unit.lockBehaviourState.IsNone());
  // The hitter stands at Z 0 and the unit at 1, so a push of 2 away from him leads to 1 + 2 = 3.
  EXPECT_LT(Distance(unit.GetXZPosition(), {0, 3}), FP_0_05);
  Run(unit);
  EXPECT_TRUE(unit.lockBehaviourState.IsNone());
  EXPECT_EQ(unit.fallenType, FallenType::None);

  // Leaves the first stun before the second begins, so that it starts afresh.
  unit.ChangeBehaviour(f, IdleBehaviour::Class);
  stun();
  SetPhase(GamePhase::Snap, GamePhase::DeadBall);
  play.stopType = StopPlayType::Touchdown;
  // One tick is enough here, where the time alone needed sixteen.
  Run(unit);
  EXPECT_TRUE(unit.lockBehaviourState.IsNone());
}

TEST_F(StandingTest, ADeceivedDefenderRunsTheWrongWayForAWhile) {
  ZarnUnit& runner = scene.AddUnit(0, "RunningBackPowerRunner", {0, 0});
  ZarnUnit& fooled = scene.AddUnit(1, "CornerbackVersatile", {0, 2});
  // The first attempt has no ball runner, so there is nobody to be deceived by and the lock goes
  // in the first tick.
  Force<DeceivedState>(fooled, DeceivedBehaviour::Class);
  Run(fooled);
  EXPECT_TRUE(fooled.lockBehaviourState.IsNone()) << "nobody runs with the ball";

  fooled.ChangeBehaviour(f, IdleBehaviour::Class);
  scene.RunWithBall(runner);
  // The runner means to go towards growing X. The wrong way is therefore falling X, which is what
  // the check below looks for.
  runner.intendedDirection = {1, 0};
  Force<DeceivedState>(fooled, DeceivedBehaviour::Class);
  Run(fooled, 4);
  EXPECT_LT(fooled.GetXZPosition().x, 0);
  EXPECT_FALSE(fooled.lockBehaviourState.IsNone());
  SetPhase(GamePhase::Snap, GamePhase::Fumble);
  // No tick follows, so taking the runner away must itself release the defender.
  scene.Game().SetBallRunner(f, nullptr);
  EXPECT_TRUE(fooled.lockBehaviourState.IsNone());
}

TEST_F(StandingTest, ALateUnitGoesOnForItsDelay) {
  ZarnUnit& unit = scene.AddUnit(1, "CornerbackVersatile", {0, 2});
  unit.intendedDirection = {0, 1};
  // He is already under way when the delay begins, so the check at the end can show that he kept
  // going instead of stopping.
  unit.movement.velocity = unit.intendedDirection;
  Force(unit, ReactionDelayBehaviour::Class, &ReactionDelayState::delay, FP_0_25);
  // A delay of 0.25 is four ticks. It is still in force after the fourth and ends with the fifth.
  Run(unit, 4);
  EXPECT_FALSE(unit.lockBehaviourState.IsNone());
  Run(unit);
  EXPECT_TRUE(unit.lockBehaviourState.IsNone());
  EXPECT_GT(unit.GetXZPosition().y, 2);
}

TEST_F(StandingTest, TheDeepSafetyShadesTowardsWhoeverComesAndLetsNobodyPast) {
  ZarnUnit* units[] = {&scene.AddUnit(0, "SafetyFreeUnit", {0, 0}), &scene.AddUnit(1, "SafetyFreeUnit", {0, 0})};
  SetPhase(GamePhase::Snap, GamePhase::PickAPlay);
  for (int attacker : {0, 1}) {
    // The teams attack in opposite directions, so one sign turns the same three cases round for
    // the second.
    const FP ahead = attacker == 0 ? 1 : -1;
    auto post = [&](FP threatAt) {
      ZarnUnit &threat = *units[attacker], &safety = *units[1 - attacker];
      threat.transform.position = {4, 0, ahead * threatAt};
      safety.ChangeBehaviour(f, PreventBehaviour::Class, true);
      // Only the decision is run. The safety does not move, and each case is judged from the same
      // place.
      safety.UpdateDecisionPhase(f);
      return f.Get<PreventState>(safety.behaviourController.behaviourState)->targetPosition;
    };
    EXPECT_EQ(post(0), (FPVector2{0, ahead * 7}));
    // The threat is always 4 to the side. At a depth of 0 the safety stays in the middle, at 3.5,
    // half of his 7, he shades by half of it, 2, and at 8 he is fully level with him. Beyond 7 his
    // depth grows along with the threat.
    EXPECT_EQ(post(3 + FP_0_50), (FPVector2{2, ahead * 7}));
    EXPECT_EQ(post(8), (FPVector2{4, ahead * 8}));
    // The second round needs team 1 on offence, and the two units change their parts with it.
    scene.Game().SwitchTeams(f);
  }
}

TEST_F(StandingTest, AWalkLooksWhereItLeadsOrAtSomebody) {
  ZarnUnit& unit = scene.AddUnit(0, "WideReceiverDeepReceiver", {0, 0});
  ZarnUnit& other = scene.AddUnit(1, "CornerbackVersatile", {3, 3});
  // Fills in the new state while the behaviour is being started, since the facing is checked right
  // after. The cast holds because MoveToPositionBehaviour works on a MoveToPositionState.
  auto init = [](Frame&, Entity& entity) {
    auto& state = static_cast<MoveToPositionState&>(entity);
    state.targetPosition = {0, 2};
    state.invertLookDirection = true;
  };
  unit.ChangeBehaviour(f, MoveToPositionBehaviour::Class, init, true);
  EXPECT_EQ(unit.targetLooker.bodyFacing, FacingState::Movement);
  EXPECT_TRUE(unit.targetLooker.inverseDirection);

  auto& state = *f.Get<MoveToPositionState>(unit.behaviourController.behaviourState);
  // The state is changed in the middle of the walk, so the new target has to be picked up by the
  // ticks that follow.
  state.lookTarget = other.Ref();
  state.updateDirection = true;
  Run(unit, 64);
  EXPECT_EQ(unit.targetLooker.bodyFacingTarget, other.Ref());
  EXPECT_LT(Distance(unit.GetXZPosition(), {0, 2}), FP_0_50);

  unit.ChangeBehaviour(f, IdleBehaviour::Class);
  // The reversed look must end with the walk, or the next behaviour would inherit it.
  EXPECT_FALSE(unit.targetLooker.inverseDirection);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
