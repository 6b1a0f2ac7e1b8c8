/*
 * Runs the leaderboard client and the player's division in the game that ClanScene sets up. The
 * paging tests choose a statistic with SetupRequest, await a request and compare the page that the
 * client then holds; the next request may start from that page, so their order matters. The
 * division tests check season dates, rank rewards and waiting reward notifications.
 */
#include "clan_scene.h"
#include "sdk/social/division.h"
#include "sdk/social/leaderboard_client.h"

namespace Kalvon::SDK {

struct Leaderboards : ClanScene {
  using Span = std::pair<int, int>;  // first position, entries

  // Reads the page from the client, not from the request. It is dereferenced unchecked, so one
  // must be held; an empty page becomes (-1, 0).
  Span After(base::Task<> request) {
    game.Await(request);
    const LeaderboardPage& page = *client.GetLeaderboard();
    return {page.empty() ? -1 : page.front().position, page.size()};
  }

  LeaderboardClient& client = *game->LeaderboardClient();
};

TEST_F(Leaderboards, PagesOverlap) {
  client.SetupRequest("SKILLRATING", 40);
  EXPECT_EQ(After(client.RequestFirst()), Span(0, 40));
  EXPECT_EQ(After(client.RequestPrevious()), Span(0, 40));
  // The next page reaches back over five entries of the held one and grows by them: 40 - 5 = 35,
  // with 40 + 5 entries.
  EXPECT_EQ(After(client.RequestNext()), Span(35, 45));
  // A given last position replaces the end of the held page: 99 + 1 - 5 = 95. Going back from
  // there starts at 95 - 40 = 55.
  EXPECT_EQ(After(client.RequestNext(99)), Span(95, 45));
  EXPECT_EQ(After(client.RequestPrevious()), Span(55, 45));
  EXPECT_EQ(After(client.UpdateList(70, 80)), Span(55, 45));
  // The page from 55 to 99 did for 70 to 80, but 60 to 70 brings the one before it, from 55 - 40 =
  // 15. The step after that would start at -25 and is cut to 0.
  EXPECT_EQ(After(client.UpdateList(60, 70)), Span(15, 45));
  EXPECT_EQ(After(client.RequestPrevious()), Span(0, 45));

  client.SetupRequest("skillRating", 5);
  game.Await(client.RequestFirst());
  EXPECT_EQ(After(client.RequestNext(-1, 5)), Span(5, 5)) << "a tenth of 5 is rounded to 0";
  // A tenth of 15 is 1.5 and rounds to 2: after 5 to 9 the page starts at 10 - 2 = 8 and has 5 + 2
  // entries.
  EXPECT_EQ(After(client.RequestNext(-1, 15)), Span(8, 7));
  client.SetupRequest("skillRating", 98);
  // The page from 8 to 14 is still held after this setup, so 15 - 5 = 10. The 98 + 5 entries are
  // cut to 100.
  EXPECT_EQ(After(client.RequestNext()), Span(10, 100));
}

TEST_F(Leaderboards, ThereIsNoPagingFromNothingAndNoPageOfAnEarlierChoice) {
  game.Await(client.RequestNext());
  client.SetupRequest("skillRating", 10);
  base::Task<> earlier = client.RequestFirst();
  // The choice changes while the first answer is outstanding; that answer must not pass for a page
  // of the new statistic.
  client.SetupRequest("experienceLevel", 10);
  game.Await(earlier);
  EXPECT_FALSE(client.GetLeaderboard());

  EXPECT_EQ(After(client.RequestLeaderboardAsync(100'000)), Span(-1, 0));
  EXPECT_EQ(After(client.RequestNext()), Span(-1, 0));
  EXPECT_EQ(After(client.UpdateList(0, 10)), Span(-1, 0));
}

TEST_F(Leaderboards, EveryEntryHasItsPlayersLevelAndClan) {
  client.SetupRequest("experienceLevel", 100);
  game.Await(client.RequestLeaderboardAsync(70));
  std::set<std::string> clans;
  for (const LeaderboardData& entry : *client.GetLeaderboard()) {
    EXPECT_EQ(entry.experienceLevel, entry.statValue);
    if (entry.clan->Id().empty()) continue;
    EXPECT_TRUE(entry.clan->GetMember(entry.playFabId));
    clans.insert(entry.clan->Id());
  }
  EXPECT_GT(clans.size(), 20u) << "more than one query's worth";

  AnswerInsteadOfServer("GetProfile", R"({"code": 404, "message": "Not now"})");
  EXPECT_EQ(After(client.RequestFirst()), Span(0, 100)) << "with blank clans";
  game.TakeErrors();
}

using Divisions = ClanScene;

TEST_F(Divisions, ThePlayerStartsInARankedGroup) {
  Division& division = game.User().Division();
  ASSERT_TRUE(division.Initialized());
  EXPECT_TRUE(division.IsLoadedDivisionSeasonActive());
  EXPECT_EQ(base::TextOf(division.DivisionActiveDataToDictionary(false)["season_id"]), "2026-03-09");

  int requests = 0;
  auto listening = division.LeaderBoardUpdateStart.Add([&] { ++requests; });
  // The second update joins the one under way, so the event is raised once.
  auto first = division.UpdateLeaderBoard();
  Division::Ranking ranking = game.Await(division.UpdateLeaderBoard());
  EXPECT_EQ(requests, 1);
  EXPECT_FALSE(division.IsUpdatingLeaderBoard());

  ASSERT_EQ(ranking.size(), 10u);
  EXPECT_EQ(division.GetRankReward(ranking[0].playerId).reward, "divisionTop");
  EXPECT_EQ(division.GetRankReward(ranking[4].playerId).reward, "divisionHigh");
  EXPECT_EQ(division.GetRankReward(ranking[5].playerId).asset, "silver");
  EXPECT_EQ(division.GetRankReward("a stranger").reward, "");

  division.CopyFrom({99, "group", {}});  // a division that the game data does not know
  EXPECT_EQ(division.GetRankReward(ranking[0].playerId).reward, "");
  EXPECT_TRUE(division.DivisionActiveDataToDictionary(false)["name"].IsNone());
}

TEST_F(Divisions, ASeasonIsAnnouncedFromItsShowDateUntilItsEnd) {
  Division& division = game.User().Division();
  const UnixMs start = division.GetDivisionStartTime().value(), end = division.GetDivisionEndTime().value();
  auto announced = [&](UnixMs date, bool ignoreShowSince = false) {
    const DivisionAnnouncement* season = division.GetDivisionAnnouncement(date, ignoreShowSince);
    return season ? season->name : "";
  };
  EXPECT_EQ(announced(start - 1), "");
  EXPECT_EQ(announced(start - 1, true), "This Week");
  EXPECT_EQ(announced(start), "This Week");
  // The end is exclusive: that very millisecond belongs to the next season, which lasts just as
  // long.
  EXPECT_EQ(announced(end), "Next Week");
  EXPECT_EQ(announced(end + (end - start)), "");
}

TEST_F(Divisions, OnlyRewardsThatAreNotDeprecatedWait) {
  for (bool deprecated : {true, false}) {
    Value entry =
        Json(R"({"_id": "1", "payload": {"division": 0, "group": "g1", "reward": "divisionTop", "rank": 1}})");
    entry.Find("payload")->Set("deprecated", deprecated);
    auto notification = std::make_shared<DivisionRewardsNotification>(entry);
    game->NotificationTracker()->AddNotification(notification,
                                                 [](NotificationPtr) -> base::Task<bool> { co_return true; });
    notification->AfterCreated();
  }
  EXPECT_EQ(game->NotificationTracker()->GetNotifications<DivisionRewardsNotification>().size(), 1u);
  EXPECT_EQ(DivisionRewardsNotification::FindPending().at(0)->ID(), "DIVISION_REWARDS-1-divisionTop");

  // Case counts in group ids, so G1 is invalid, while g1 gets as far as a response code.
  EXPECT_THAT(game.Do("claimdivisionreward G1"), HasSubstr("Invalid group id!"));
  EXPECT_THAT(game.Do("claimdivisionreward g1"), HasSubstr("Response Code: NOT_FOUND"));
  game.TakeErrors();
}

}  // namespace Kalvon::SDK
