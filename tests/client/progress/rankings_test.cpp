/*
 * Checks the division group and the world ranking behind the Trophies button. The group is fed
 * with prepared answers and read back as one short string, so that its zones can be compared at a
 * glance. The world ranking is opened around the player and then scrolled past both ends, where it
 * has to load more rows without gaps. Failed pages are covered too.
 */
#include "client/progress/progress_scene.h"
#include "client/screens/progress/rankings_screen.h"
#include "client/screens/store/division_chest_tooltip.h"
#include "platform/engine/input/input.h"
#include "sdk/social/division.h"
#include "sdk/social/leaderboard_data.h"

namespace Kalvon::ZarnVorda {
namespace {

// Names and zone lines of the group, from the top.
std::string GroupOnScreen(ProgressScene& game) {
  std::string shown;
  const Object& rows = *game.Find("Group").FindBelow("Content");
  for (int i = 0; i < rows.ChildCount(); ++i) {
    const Object* name = rows.Child(i)->FindBelow("Name");
    // A row without a Name is a zone line: three players, a line and two players read "abc|de".
    shown += name ? name->Get<Text>()->text : "|";
  }
  return shown;
}

TEST(Division, TheGroupStandsInItsZones) {
  struct Case {
    int division;
    std::vector<int> points;
    const char* shown;
  };
  // Divisions 0 and 3 have one line, division 1 has two. With four players in division 1 the
  // middle zone is empty, so its lines meet in "abc||d".
  for (const Case& each : {Case{0, {9, 8, 7, 6, 0}, "abc|de"}, Case{1, {9, 8, 7, 6, 5, 0, 0, 0}, "abc|de|fgh"},
                           Case{1, {9, 8, 7, 6}, "abc||d"}, Case{3, {9, 8, 7}, "a|bc"}}) {
    ProgressScene game;
    game.SetProfile("division", base::Value::Map({{"divisionId", each.division}, {"groupId", ""}}));
    base::Value ranking = base::Value::List();  // without the player himself
    for (int i = 0; i < std::ssize(each.points); ++i) {
      // One letter for each place, so the string on the screen also proves the order.
      const std::string name(1, static_cast<char>('a' + i));
      ranking.Add(
          base::Value::Map({{"playerId", name}, {"alias", name}, {"rank", i + 1}, {"skillRating", each.points[i]}}));
    }
    game.requests.Envelope("GetDivisionGroupLeaderboard",
                           base::WriteJson(base::Value::Map({{"code", 200}, {"payload", ranking}})));
    game.Start();
    game.Play("tap Trophies\n until Group/Name");
    EXPECT_EQ(GroupOnScreen(game), each.shown);
  }
}

TEST(Division, AnOpenGroupRestsAndShowsHowThePlayerHasMoved) {
  ProgressScene game;
  // The rank last seen differs from the present one, which is what makes the arrow appear.
  game.SetProfile("customData", base::Value::Map({{"favTeam", "team01"}, {"divisionLastSeenRank", 30}}));
  game.Start();
  game.Play("tap Trophies\n until m_divisionPlayerUIViewHighlight/m_arrow\n wait 1");
  // Counts from here, so the requests made while opening are left out and at most one may follow
  // in the 3 seconds of rest.
  game.requests.ForgetCalls();
  // The limit of 0 asks for the arrow to be there at that moment, not to come back later.
  game.Play("wait 3\n until m_divisionPlayerUIViewHighlight/m_arrow 0");
  EXPECT_LE(game.requests.Count("GetDivisionGroupLeaderboard"), 1);
}

TEST(Division, TheWordOnAChestStaysOnTheScreen) {
  ProgressScene game;
  game.Start();
  game.Play("tap Trophies\n until Group/Name\n tap DivisionsButton\n tap m_divisionRewardSlotPrefab#1\n wait 1");
  const auto corners = game.Find("Division").GetBelow<ZarnChestPopupDivision>()->GetRect()->WorldCorners();
  // Corner 0 gives the left edge and corner 2 the upper one, with y growing upwards.
  EXPECT_GE(corners[0].x, 0);
  EXPECT_LE(corners[2].y, engine::Screen::Height());
}

TEST(Division, TheCountdownNamesItsLargestUnits) {
  StartedClient game;
  const std::pair<std::optional<std::int64_t>, const char*> cases[] = {
      {97'500'000, "01d 03h 05m"}, {7'200'000, "02h 00m"}, {59'000, "00m 59s"}, {0, "starts soon"}, {{}, "--"}};
  for (const auto& [remaining, text] : cases) {
    EXPECT_THAT(ZarnDivisionController::GetCountdown(remaining), testing::EndsWith(text));
  }
}

TEST(WorldRanking, OpensAtThePlayerAndGrowsAtBothEnds) {
  ProgressScene game;
  game.SetProfile("skillRating", 400);
  game.Start();
  game.Play("tap Trophies\n tap m_leaderboardsTab\n wait 1");
  EXPECT_TRUE(game.Sees("Current Player"));
  const auto& rows = ZarnLeaderboardUI::Instance()->Rows();
  ASSERT_EQ(rows.size(), 40u);
  ScrollView& list = *game.Find("m_leaderboardContent").Get<ScrollView>();

  // Held by a Ref, so the row can still be looked at when others have been put before it.
  const Ref<BaseLeaderboardItem> first = rows.front();
  // Positions begin at 0, so there must be something above this row to load.
  ASSERT_GT(first->LeaderBoardData().position, 0);
  // 1 is the top of the list and 0 the bottom.
  list.SetVerticalPosition(1);
  game.Wait(1);
  EXPECT_NE(rows.front(), first);
  // The new rows go in above, and the view must stay with the row the player was looking at.
  EXPECT_TRUE(first->IsVisible());

  const int last = rows.back()->LeaderBoardData().position;
  list.SetVerticalPosition(0);
  const Vec2 middle = game.PixelsOf(list.GetObject());
  // Pulls 500 pixels upwards at the lower end, which makes the list fetch the next page.
  game.Drag(middle - Vec2(0, 250), middle + Vec2(0, 250));
  game.Wait(1);
  EXPECT_GT(rows.back()->LeaderBoardData().position, last);
  // `rows` is a reference and has grown meanwhile. Positions must rise by exactly 1, which rules
  // out gaps and duplicates where pages meet, and the objects must stand in the same order.
  for (std::size_t i = 1; i < rows.size(); ++i) {
    ASSERT_EQ(rows[i]->LeaderBoardData().position, rows[i - 1]->LeaderBoardData().position + 1);
    ASSERT_GT(rows[i]->GetObject().SiblingIndex(), rows[i - 1]->GetObject().SiblingIndex());
  }
}

TEST(WorldRanking, ALostPageEndsTheWaitAndTheTabAsksAgain) {
  ProgressScene game;
  game.Start();
  game.requests.Fail("GetLeaderboardAround");
  game.Play(R"(tap Trophies
               tap m_leaderboardsTab
               until "The ranking cannot be shown" 60)");
  game.TakeErrors();
  game.requests.Pass("GetLeaderboardAround");
  // The tab is already open; tapping it once more has to repeat the request and remove the
  // message.
  game.Play("tap m_leaderboardsTab\n wait 1");
  EXPECT_TRUE(game.Sees("Current Player"));
  EXPECT_FALSE(game.Shows("The ranking cannot be shown"));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
