// Kick-offs, punts, field goals and snaps, from the whistle before them to the whistle after.

#include <gtest/gtest.h>

#include <set>

#include "sim/behaviours/ball.h"
#include "sim/rules/phase_system.h"
#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

// Keeps a copy of the untouched frame, so that one test can play many set pieces from the same
// beginning. f and play refer into scene, which therefore has to be declared before them. Begin
// overwrites that frame in place, and the tests go on using both references afterwards.
class SetPieceTest : public ::testing::Test {
 protected:
  SetPieceTest() { m_start.CopyFrom(f); }

  // Team 0 is the offence: it receives kick-offs and punts.
  void Begin(GamePhase kind, FP line, std::uint64_t luck = 1) {
    // The copy comes first, because it would undo the luck and the line if they were set before
    // it. The phase is set last, when the line it starts from is known.
    f.CopyFrom(m_start);
    f.RNG().state = luck;
    play.nextLoSZPosition = line;
    GamePhaseSystem::SetMainPhase(f, kind, f.GetTeam(0).Ref());
    while (!scene.Game().IsLive()) scene.Tick();
  }

  StopPlayType Play(GamePhase kind, FP line, std::uint64_t luck) {
    // Adds the luck to the message of a failed check, so the one bad round out of many can be
    // played again.
    SCOPED_TRACE(luck);
    Begin(kind, line, luck);
    StopPlayType stop = scene.PlayToTheWhistle();
    EXPECT_NE(stop, StopPlayType::None);
    EXPECT_EQ(scene.LostStates(), 0);
    return stop;
  }

  MatchScene scene;
  Frame& f = scene.f;
  GameState& play = scene.Game().currentState;

 private:
  Frame m_start;
};

TEST_F(SetPieceTest, AKickOffIsReturnedUnlessItComesDownInTheEndZone) {
  std::set<StopPlayType> stops;
  for (std::uint64_t luck = 1; luck <= 20; ++luck) {
    stops.insert(Play(GamePhase::Kickoff, 0, luck));
    const TeamGameData& receivers = scene.Game().GetTeamGameData(f.GetTeam(0).Ref());
    // Team 0 plays towards growing Z, so its own end zone lies at the low end and a target inside
    // it has the smaller Z.
    bool inEndZone = play.ballTargetPosition.y < receivers.GetEndZoneClosestZ(f);
    EXPECT_EQ(play.stopType == StopPlayType::Touchback, inEndZone);
  }
  // Without these two a run of luck that brought only one kind of ending would pass the loop above
  // unnoticed.
  EXPECT_TRUE(stops.contains(StopPlayType::Touchback));
  EXPECT_TRUE(stops.contains(StopPlayType::Tackle));
}

TEST_F(SetPieceTest, APuntIsSnappedKickedAndReturned) {
  Begin(GamePhase::Punt, 5);
  std::set<GamePhase> phases;
  EntityRefOf<ZarnUnit> kicker{};
  // The phase is noted before each Tick and only while the play is live, so the phase that follows
  // the whistle never enters the set. The comparison below is exact: a phase too many fails as
  // well as one too few.
  for (; scene.Game().IsLive(); scene.Tick()) {
    phases.insert(play.gamePhase);
    for (const auto* event : scene.Events<EventOnPunt>()) kicker = event->unit;
  }
  EXPECT_EQ(phases, (std::set{GamePhase::Punt, GamePhase::BallFlyingKick, GamePhase::PlayResolution}));
  EXPECT_TRUE(f.Get(kicker)->IsKickOffKicker());
  for (std::uint64_t luck = 2; luck <= 20; ++luck) Play(GamePhase::Punt, 5, luck);
}

TEST_F(SetPieceTest, AFieldGoalCountsFromNearAndFallsShortFromFar) {
  struct Case {
    FP line;
    StopPlayType stop;
    int score;
  };
  for (const Case& c : {Case{5, StopPlayType::FieldGoal, 3}, Case{-5, StopPlayType::MissedFieldGoal, 0}}) {
    Begin(GamePhase::SnapFieldGoal, c.line);
    bool successful = false;
    int reports = 0, catches = 0;
    for (; scene.Game().IsLive(); scene.Tick()) {
      // Events are read before the next Tick, so this loop does not see those of the Tick that
      // ends the play.
      for (const auto* event : scene.Events<EventOnFieldGoal>()) successful = event->successful, ++reports;
      catches += static_cast<int>(scene.Events<EventUnitWillCatchBall>().size());
    }
    // Reads the events of that last Tick. Without it a report that comes together with the whistle
    // would be missed, and reports would stay at 0.
    for (const auto* event : scene.Events<EventOnFieldGoal>()) successful = event->successful, ++reports;
    EXPECT_EQ(play.stopType, c.stop);
    EXPECT_EQ(f.GetTeam(0).score, c.score);
    EXPECT_EQ(successful, c.score > 0);
    EXPECT_EQ(reports, 1);
    // Goes on past the whistle until the next line-up, since nobody may set out to catch the ball
    // after the kick either. The first round still sees the events of the Tick that ended the
    // play.
    for (; play.gamePhase != GamePhase::PreSnap; scene.Tick()) {
      catches += static_cast<int>(scene.Events<EventUnitWillCatchBall>().size());
    }
    EXPECT_EQ(catches, 0);
    EXPECT_EQ(scene.LostStates(), 0);
  }
}

// Team 0 plays towards growing Z, so a kick against it comes from its far side.
TEST_F(SetPieceTest, TheBallLiesWhereTheKindOfKickWantsIt) {
  Ball& ball = *scene.Game().GetBall(f);
  scene.Game().GetLineOfScrimmage(f)->transform.position.z = 2;
  // Sets only the two fields given here and calls the placing method directly. No Tick runs in
  // between, so the position returned is the work of that method alone.
  auto placed = [&](void (Ball::*place)(Frame&), GamePhase kind, StopPlayType lastStop = StopPlayType::None) {
    play.mainPhase = kind;
    play.stopType = lastStop;
    (ball.*place)(f);
    return ball.Position();
  };
  EXPECT_EQ(placed(&Ball::PlaceInKickoffPosition, GamePhase::Kickoff), (FPVector2{0, 3}));
  EXPECT_EQ(placed(&Ball::PlaceInKickoffPosition, GamePhase::Kickoff, StopPlayType::Safety), (FPVector2{0, 6}));
  // With the line at 2, team 0's own field goal is kicked from 2 behind it, 2 - 2 = 0. The punt
  // below comes from the other side, 2 + 2 = 4.
  EXPECT_EQ(placed(&Ball::PlaceInKickPosition, GamePhase::SnapFieldGoal), (FPVector2{0, 0}));
  EXPECT_EQ(placed(&Ball::PlaceInKickPosition, GamePhase::Punt), (FPVector2{0, 4}));
  EXPECT_EQ(placed(&Ball::PlaceInLineOfScrimmage, GamePhase::Snap), (FPVector2{0, 2}));
  EXPECT_EQ(ball.GetRow(f), scene.Game().GetLineOfScrimmage(f)->GetRow(f));
}

// ---- Who takes the snap

class SnapTest : public SetPieceTest {
 protected:
  // Plays until somebody has the ball from the snapper.
  ZarnUnit& CatchSnap() {
    // Has to be called while the snapper still holds the ball, as he is recognised by that. The
    // loop then waits through both his holding it and its flight, when nobody has it.
    const EntityRefOf<ZarnUnit> snapper = play.unitHasBall;
    while (play.unitHasBall == snapper || play.unitHasBall.IsNone()) scene.Tick();
    return *f.Get(play.unitHasBall);
  }
};

TEST_F(SnapTest, AQuarterbackStepsBackFromTheLine) {
  Begin(GamePhase::Snap, 0);
  ZarnUnit& quarterback = CatchSnap();
  ASSERT_TRUE(quarterback.IsDefaultQB());
  scene.Game().GetOffenseCoach(f)->playType = PlayType::Pass;
  // This is the quarterback's own Z at the catch, not the line of scrimmage. The distance he steps
  // back is measured from here.
  const FP line = quarterback.GetXZPosition().y;
  while (quarterback.GetCurrentBehaviourType() != &CatchSnapEndBehaviour::Class) scene.Tick();
  while (!quarterback.lockBehaviourState.IsNone()) scene.Tick();
  const auto& data = f.Globals().archetypesData->QuaterbackData()[quarterback.GetAttributes()->Archetype()];
  EXPECT_LT(Abs(line - quarterback.GetXZPosition().y - data.catchSnapEndDistance), FP_0_05);
}

TEST_F(SnapTest, APunterAndAHolderTakeTheirs) {
  Begin(GamePhase::Punt, 5);
  EXPECT_TRUE(CatchSnap().IsKickOffKicker());
  // Begin restores the first frame, so nothing of the punt is left over for the field goal.
  Begin(GamePhase::SnapFieldGoal, 5);
  EXPECT_TRUE(CatchSnap().IsHolder());
}

TEST_F(SnapTest, ABackRunsAtOnce) {
  ZarnUnit& snapper = scene.AddUnit(0, "OffensiveLineFreeUnit", {0, 0});
  ZarnUnit& back = scene.AddUnit(0, "RunningBackPowerRunner", {0, -1});
  // This scene is put together by hand instead of by Begin, so snapper, carrier and kind of play
  // must all be known before the snap phase starts.
  scene.Game().SetBallSnapper(f, &snapper);
  scene.Game().SetBallCarrier(f, &back);
  scene.Game().GetOffenseCoach(f)->playType = PlayType::Run;
  scene.SetPhase(GamePhase::Snap);

  EXPECT_EQ(&CatchSnap(), &back);
  while (play.gamePhase != GamePhase::PlayResolution) scene.Tick();
  EXPECT_EQ(play.ballRunner, back.Ref());
}

TEST_F(SnapTest, ACatcherWhoIsOutOfReachGetsTheBallWhenHeIsThere) {
  Begin(GamePhase::Snap, 0);
  ZarnUnit& quarterback = *f.Get(play.ballCarrier);
  while (!play.unitHasBall.IsNone()) scene.Tick();
  // Moved aside only when the ball has left the snapper. The eight Ticks show that it is not
  // handed over at a distance, and the single Tick after his return that the catch is still
  // waiting for him.
  quarterback.transform.position.x = 2;
  for (int i = 0; i < 8; ++i) scene.Tick();
  ASSERT_TRUE(play.unitHasBall.IsNone());
  quarterback.transform.position.x = 0;
  scene.Tick();
  EXPECT_EQ(play.unitHasBall, quarterback.Ref());
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
