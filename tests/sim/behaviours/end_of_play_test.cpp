// What the units do when a play is over.

#include <gtest/gtest.h>

#include <set>

#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

// The fixture is the scene itself, so tests call its helpers directly. The base and the member
// scorer are built before the constructor's body runs, which is why RunWithBall can use him there.
// The destructor checks after each test that no state was lost.
struct EndOfPlay : ::testing::Test, MatchScene {
  EndOfPlay() { RunWithBall(scorer); }
  ~EndOfPlay() override { EXPECT_EQ(LostStates(), 0); }

  ZarnUnit& scorer = AddUnit(0, "RunningBackAllPurpose", {0, 10.5_fp});

  void Ticks(int count) {
    while (count-- > 0) Tick();
  }
};

TEST_F(EndOfPlay, TeamMatesRunToTheScorerAndTheOthersSuffer) {
  ZarnUnit& teamMate = AddUnit(0, "WideReceiverDeepReceiver", {0, 6});
  ZarnUnit& opponent = AddUnit(1, "CornerbackVersatile", {4, 6});
  ASSERT_EQ(PlayToTheWhistle(), StopPlayType::Touchdown);
  // Measured at the whistle, so the later comparison covers only the ground he makes up after the
  // play.
  const FP distance = teamMate.DistanceFromUnit(scorer);
  Ticks(16);
  EXPECT_EQ(scorer.GetCurrentBehaviourType(), &CelebrateBehaviour::Class);
  EXPECT_EQ(teamMate.GetCurrentBehaviourType(), &CelebrateBehaviour::Class);
  EXPECT_EQ(opponent.unitAnimator.animTrigger, UnitAnimationTrigger::Defeat);
  EXPECT_LT(teamMate.DistanceFromUnit(scorer), distance - 1);
  Ticks(2 * 16);
  EXPECT_GT(teamMate.DistanceFromUnit(scorer), 1);
}

TEST_F(EndOfPlay, TheScorerDancesOneOfTwoDances) {
  Frame start;
  start.CopyFrom(f);
  std::set<UnitAnimationTrigger> dances;
  for (std::uint64_t seed = 1; seed <= 16; ++seed) {
    f.CopyFrom(start);
    // The seed is set after the copy, so the copy cannot replace it. Each round then differs from
    // the others in its luck alone.
    f.RNG().state = seed;
    ASSERT_EQ(PlayToTheWhistle(), StopPlayType::Touchdown);
    Ticks(2 * 16);
    dances.insert(scorer.unitAnimator.animTrigger);
  }
  EXPECT_EQ(dances, (std::set{UnitAnimationTrigger::Touchdown1, UnitAnimationTrigger::Touchdown3End}));
}

TEST_F(EndOfPlay, ATiredUnitFadesOutOnceAndIsGone) {
  ZarnUnit& tired = AddUnit(0, "WideReceiverDeepReceiver", {0, 0});
  // Once the unit is gone the reference tired must not be used. The ref can still be asked, and
  // its null answer ends the loop.
  const EntityRefOf<ZarnUnit> ref = tired.Ref();
  UnitStamina::SetCurrentStamina(tired, 0);
  SetPhase(GamePhase::PreSnap);
  Game().phaseTimer.time = 10;

  int fades = 0, ticks = 0;
  for (; f.Get(ref) && ticks < 100; ++ticks) {
    Tick();
    for (const auto* event : Events<EventFadeOutZranUnit>()) {
      EXPECT_EQ(event->unit, ref);
      // ticks counts the finished rounds before this one, so 15 means the sixteenth Tick. After
      // the loop 32 means that he was gone after the thirty-second.
      EXPECT_EQ(ticks, 15);
      ++fades;
    }
  }
  EXPECT_EQ(fades, 1);
  EXPECT_EQ(ticks, 32);
  for (EntityRefOf<ZarnUnit> unit : Game().GetOffenseTeamGameData().GetAllUnits()) EXPECT_NE(unit, ref);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
