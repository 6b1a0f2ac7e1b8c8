// Runs with the ball, from the first step to the whistle. The runner attacks the goal line at Z 10; a yard is 0.2.

#include <gmock/gmock.h>

#include <set>

#include "platform/base/enum_names.h"
#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

using ::testing::ElementsAre;

ZarnUnit& AddRunner(MatchScene& scene, FPVector2 position) {
  ZarnUnit& runner = scene.AddUnit(0, "RunningBackAllPurpose", position);
  scene.RunWithBall(runner);
  return runner;
}

// What the unit does, one after the other, until the play stops.
std::string Follow(MatchScene& scene, const ZarnUnit& unit) {
  std::string story;
  const AssetClass* doing = nullptr;
  for (int ticks = 20 * 16; ticks > 0 && scene.Game().IsLive(); --ticks) {
    scene.Tick();
    if (unit.GetCurrentBehaviourType() == doing) continue;
    doing = unit.GetCurrentBehaviourType();
    story.append(doing->name.substr(0, doing->name.find("Behaviour"))) += ", ";
  }
  return story.append(base::NameOf(scene.Game().currentState.stopType));
}

TEST(BallRunner, FindsTheGap) {
  MatchScene scene;
  ZarnUnit& runner = AddRunner(scene, {0, -2});
  for (int x : {-5, -3, -1, 1}) {  // a wall that cannot move, open on the right
    scene.AddUnit(1, "LinebackerRunStopper", {x, 3}).Stun(scene.f, 20, 0, 0, runner, false);
  }
  while (runner.transform.position.z < 3 && scene.Game().IsLive()) scene.Tick();
  EXPECT_EQ(ToString(runner.GetXZPosition()), "(3.67424, 3.02178)");
  EXPECT_EQ(Follow(scene, runner), "BallRunner, Touchdown");
  EXPECT_EQ(scene.Game().currentState.touchdownUnit, runner.Ref());
  EXPECT_EQ(scene.LostStates(), 0);
}

// The same run at the same tackler; only the dice fall differently.
TEST(BallRunner, MeetsATackler) {
  std::set<std::string> stories;
  for (std::uint64_t seed = 1; seed <= 200; ++seed) {
    MatchScene scene;
    scene.f.RNG().state = seed;
    ZarnUnit& runner = AddRunner(scene, {0, -2});
    scene.AddUnit(1, "SafetyStrongSafety", {0, 2});
    stories.insert(Follow(scene, runner));
    ASSERT_EQ(scene.LostStates(), 0) << seed;
  }
  for (const char* story : {
           "BallRunner, Tackle", "BallRunner, Juke, BallRunner, Touchdown",
           "BallRunner, Stun, GoGetBall, ReceiveBall, BallRunner, Tackle",  // he loses the ball and gets it back
           "BallRunner, Stun, GoGetBall, TackleUnit, RunStruggling, Stun, TackleUnit, Touchdown",  // the tackler gets
                                                                                                   // it
       }) {
    EXPECT_EQ(stories.count(story), 1) << story;
  }
}

TEST(BallRunner, DivesForTheEndZoneWithAnOpponentAtHisHeels) {
  struct {
    FP yardsToGo;
    FP lead;
    bool dives;
  } runs[] = {{2.5_fp, 1, false}, {3.5_fp, 1, true}, {5.5_fp, 1, true}, {5.5_fp, 2, false}, {6.5_fp, 1, false}};
  for (const auto& run : runs) {
    MatchScene scene;
    const FP start = FP(10) - run.yardsToGo / 5;
    ZarnUnit& runner = AddRunner(scene, {0, start});
    scene.AddUnit(1, "SafetyStrongSafety", {0, start - run.lead}).perfectTackler = true;
    scene.Tick();
    EXPECT_EQ(runner.lockBehaviourState.type == AnticipatedTouchdownState::Type, run.dives) << ToString(run.yardsToGo);
    if (!run.dives) continue;

    EXPECT_EQ(Follow(scene, runner), "AnticipatedTouchdown, Touchdown");  // nobody stops him in the air
    EXPECT_EQ(ToString(runner.transform.position.z - start), "1.68479");
    EXPECT_EQ(scene.LostStates(), 0);
  }
}

// ---- Jukes

// The directions of all jukes that the runner may choose: 0 forward, 1 to the right, -1 to the left.
std::set<int> Jukes(FPVector2 position, FPVector2 tackler) {
  std::set<int> directions;
  MatchScene scene;
  ZarnUnit& runner = AddRunner(scene, position);
  ZarnUnit& evaded = scene.AddUnit(1, "SafetyStrongSafety", tackler);
  for (int i = 0; i < 40; ++i) {
    runner.ChangeBehaviour(scene.f, IdleBehaviour::Class);
    runner.PlayAnimation(scene.f, UnitAnimationTrigger::Idle);
    runner.ChangeBehaviour(scene.f, JukeBehaviour::Class,
                           [&](Frame&, Entity& state) { static_cast<JukeState&>(state).jukeTarget = evaded.Ref(); });
    directions.insert(Whole(runner.unitAnimator.animDirection));
    scene.f.Simulate({});
  }
  return directions;
}

TEST(Juke, LeadsPastTheTacklerAndStaysOnTheField) {
  EXPECT_THAT(Jukes({0, 0}, {0, 1}), ElementsAre(-1, 0, 1));
  EXPECT_THAT(Jukes({0, 0}, {1, 1}), ElementsAre(-1, 0));
  EXPECT_THAT(Jukes({0, 0}, {0, -1}), ElementsAre(0));
  EXPECT_THAT(Jukes({5.75_fp, 0}, {5.75_fp, 1}), ElementsAre(-1, 0));
}

TEST(Juke, WithoutAnAnimationDoesNotHoldTheRunner) {
  MatchScene scene;
  ZarnUnit& runner = AddRunner(scene, {0, 0});
  JukeState* juke = scene.f.Create<JukeState>();
  juke->juke = static_cast<JukeType>(7);
  runner.SetLockBehaviourState(scene.f, juke);
  EXPECT_EQ(Follow(scene, runner), "Juke, BallRunner, Touchdown");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
