/*
 * Checks how places on the field are judged for a team that attacks towards growing Z and for its
 * opponent, and where a dropped card comes to rest. The fixture brings team 0 to the snap with the
 * line at 0, so the expected rows can be read straight from that line. The tests then ask the game
 * data directly, after moving a unit or setting fields by hand.
 */
#include "sim/rules/receivers.h"
#include "sim/rules/scripted_match.h"

namespace Kalvon::ZarnVorda {
namespace {

struct FieldRules : testing::Test {
  FieldRules() { match.KickOffAndReturnTo(0), match.RunTo(GamePhase::Snap); }
  // Has to be the first member: those below are initialised from it.
  ScriptedMatch match;
  Frame& f = match.f;
  ZarnGameData& data = match.Data();
  EntityRefOf<Team> up = f.GetTeam(0).Ref(), down = f.GetTeam(1).Ref();  // by the direction in which they attack
};

TEST_F(FieldRules, AreSeenFromEachTeamsSide) {
  EXPECT_EQ(data.GetTeamGameData(up).GetEndZoneClosestZ(f), -10);
  EXPECT_EQ(data.GetTeamGameData(up).GetEndZoneZPosition(f), -12);
  EXPECT_EQ(data.GetTeamGameData(down).GetEndZoneClosestZ(f), 10);
  // From row 4 it is 10 - 4 = 6 rows one way and 4 + 10 = 14 the other.
  EXPECT_EQ(data.GetDistanceToOpponentGoal(f, up, {0, 4}), 6);
  EXPECT_EQ(data.GetDistanceToOpponentGoal(f, down, {0, 4}), 14);
  // Five yards make one row.
  EXPECT_EQ(f.YardsToFieldUnits(10), 2);

  EXPECT_TRUE(data.IsPastLineOfScrimmage(f, {0, 1}, up));
  EXPECT_FALSE(data.IsPastLineOfScrimmage(f, {0, 0}, up));
  EXPECT_FALSE(data.IsPastLineOfScrimmage(f, {0, 2}, up, 10));  // exactly ten yards
  EXPECT_TRUE(data.IsPastLineOfScrimmage(f, {0, -1}, down));
  EXPECT_TRUE(data.IsBehindPosition({0, -1}, {0, 1}, up));
  EXPECT_TRUE(data.IsBehindPosition({0, 1}, {0, -1}, down));
  EXPECT_TRUE(data.IsInBackfield(f, ZarnPosition::ORunningBack, {0, -2}, up));
  EXPECT_FALSE(data.IsInBackfield(f, ZarnPosition::DLine, {0, -2}, up));

  ZarnUnit& runner = match.Receiver();
  // Exactly on the goal line already counts as over the end zone.
  match.Move(runner, 10);
  EXPECT_TRUE(data.IsPlayerOverOpponentEndZone(f, runner));
  EXPECT_FALSE(data.IsPlayerOverEndZone(f, runner));
  match.Move(runner, -11);
  EXPECT_TRUE(data.IsPlayerOverEndZone(f, runner));
  EXPECT_TRUE(data.IsPointOverOpponentEndZone(f, runner, {0, 12}));
  EXPECT_FALSE(data.IsPointOverOpponentEndZone(f, runner, {0, 12 + FP_0_01}));
}

TEST_F(FieldRules, CountFieldGoalsBehindTheLineBetweenThePosts) {
  EXPECT_TRUE(data.IsFieldGoal(f, {1, 13}));
  EXPECT_TRUE(data.IsFieldGoal(f, {-1, -13}));
  EXPECT_FALSE(data.IsFieldGoal(f, {1 + FP_0_01, 13}));
  // Row 12 still belongs to the end zone; a goal has to come down beyond it.
  EXPECT_FALSE(data.IsFieldGoal(f, {0, 12}));
}

// ---- Where cards may land

TEST_F(FieldRules, KeepDropsOnTheTeamsSide) {
  auto drop = [&](int player, FPVector2 wanted) {
    return f.Get(f.GetUser(player).deploymentArea)->GetClosestDeployPosition(f, wanted);
  };
  match.Tick();
  // A drop snaps to the middle of its cell: row -3 becomes -2.5.
  auto half = [](int x, int y) { return FPVector2{x + FP_0_50, y + FP_0_50}; };
  EXPECT_EQ(drop(0, {2, -3}), half(2, -3));
  EXPECT_EQ(drop(0, {2, 8}), half(2, 0));  // the play runs: five yards beyond the line
  EXPECT_EQ(drop(1, {2, -8}), half(2, -1));
  EXPECT_EQ(drop(1, {-20, 30}), half(-6, 11));

  data.overridePlayCardsZone = true;
  data.overridePlayCardsOrigin = {0, 5};
  data.overridePlayCardsSize = {2, 2};
  // No tick follows the override, so the areas are brought up to date by this call.
  data.UpdateDeploymentAreas(f);
  EXPECT_EQ(drop(0, {4, -3}), half(1, 4));
  EXPECT_EQ(drop(1, {2, -8}), half(2, -1));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
