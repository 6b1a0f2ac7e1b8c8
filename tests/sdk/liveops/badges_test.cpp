/*
 * Tests how the notification tracker builds, keeps and drops badges. A test feeds the tracker
 * either with a backend list through ListBadges or by running and jumping the simulated clock, and
 * then looks a badge up by the id the tracker gave it. Restarts in between show what outlives the
 * process, such as the stored looks at shop, events and news. Errors and sent requests pile up in
 * the game object, so tests take or clear them before the step they want to measure.
 */
#include "live_game.h"
#include "sdk/core/clock.h"
#include "sdk/liveops/notifications/unseen_badges.h"
#include "sdk/liveops/progression/daily_challenges.h"

namespace {

// The backend knows this badge as b1, the tracker as ADD_CARDc1, made of type and card. Lookups
// need the second id, RemoveBadges the first.
constexpr const char* CardBadge = R"([{"_id": "b1", "type": "ADD_CARD", "payload": {"card": "c1"}}])";

TEST(Badges, OfTheBackendGetTheirIdsAndABrokenOneCostsOnlyItself) {
  LiveGame game;
  game.ListBadges(R"([
    {"_id": "1", "payload": {}}, {"_id": "2", "type": "NEW_KIND"}, {"_id": "3", "type": "ADD_CARD", "payload": 5},
    {"_id": "4", "type": "STEPS_UNLOCK", "payload": {"event": "weekCup", "stepsCompleted": ["x"]}},
    {"_id": "5", "type": "ADD_FRIEND", "payload": {"id": "F", "alias": "Robin"}},
    {"_id": "6", "type": "CREATE_PLAYER", "payload": {"createdAt": 1700000000000}},
    {"_id": "7", "type": "STADIUM_UNLOCK", "payload": {"current": 2, "previous": 1}},
    {"_id": "8", "type": "DIVISION_UPDATE", "payload": {"newDivision": 1, "previousDivision": 0, "rank": 3}},
    {"_id": "9", "type": "FB_REQUEST_ACCEPTED", "payload": {"AcceptorPlayerId": "A", "AcceptorAlias": "Kim"}}])");

  // One error for each of the first four entries, in list order. ElementsAre would also fail if
  // one of the five good entries logged something.
  EXPECT_THAT(game.TakeErrors(), ElementsAre("Couldn't find notification type", HasSubstr("No builder set"),
                                             HasSubstr("bad format"), HasSubstr("while building notification")));
  // The ids are built from the payload, each type in its own way: DIVISION_UPDATE-3-0-1 is rank 3,
  // previous division 0, new division 1.
  for (auto id : {"ADD_FRIENDF", "CREATE_PLAYER1700000000000", "STADIUM_UNLOCK-2-1", "DIVISION_UPDATE-3-0-1",
                  "FB_REQUEST_ACCEPTED_A"}) {
    EXPECT_TRUE(game.Badge(id)) << id;
  }

  // An element that is no object spoils the whole list, unlike a bad member within an entry: the
  // good badge behind the 5 does not arrive either.
  game.ListBadges(R"([5, {"_id": "b1", "type": "ADD_CARD", "payload": {"card": "c1"}}])");
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("Failed to update notifications")));
  EXPECT_FALSE(game.Badge("ADD_CARDc1"));
}

TEST(Badges, ArePolledEveryFiveSecondsAndAPromotionIsMeasuredOnce) {
  LiveGame game;
  game.ListBadges(
      R"([{"_id": "8", "type": "DIVISION_UPDATE", "payload": {"newDivision": 1, "previousDivision": 0, "rank": 1}}])");
  const NotificationPtr first = game.Badge("DIVISION_UPDATE-1-0-1");
  // Drops the requests of the start, so that 20,000 ms at one poll in five seconds give exactly
  // four.
  game.sent.clear();
  game.Run(20'000);
  EXPECT_EQ(game.sent["GetBadges"].size(), 4u);
  // Compares pointers: a poll that lists a known badge again keeps the object instead of building
  // a new one.
  EXPECT_EQ(game.Badge("DIVISION_UPDATE-1-0-1"), first);
  EXPECT_EQ(game.measured[Analytics::EventTag::Division_promoted], 1);
}

TEST(Badges, StayAwayWhileTheirClearIsUnderWayAndReturnWhenItHasFailed) {
  LiveGame game;
  NotificationTracker& tracker = *game->NotificationTracker();
  game.ListBadges(CardBadge);

  const base::Task<> poll = tracker.UpdateNotifications();  // its answer still lists the badge
  // The badge has to vanish at once, before the backend has answered, and the older poll that ends
  // afterwards must not bring it back.
  const base::Task<> clear = game.Badge("ADD_CARDc1")->ClearAsync();
  EXPECT_FALSE(game.Badge("ADD_CARDc1"));
  game.Await(poll);
  game.Await(clear);
  EXPECT_FALSE(game.Badge("ADD_CARDc1"));
  EXPECT_EQ(base::WriteJson(game.sent["RemoveBadges"].at(0)["badges"]), R"([{"id":"b1"}])");

  // Once the clear is over its id is no longer held back, so a new listing shows the badge again.
  game.ListBadges(CardBadge);
  // The clear now gets an unreadable answer and fails. The backend still has the badge, so the
  // next list must be able to show it.
  game.answers["RemoveBadges"] = "not an envelope";
  game.Await(game.Badge("ADD_CARDc1")->ClearAsync());
  EXPECT_THAT(game.TakeErrors(), Contains(HasSubstr("handler failed")));
  game.ListBadges(CardBadge);
  EXPECT_TRUE(game.Badge("ADD_CARDc1"));
}

TEST(Badges, OfStoresAndEventsGoWithALookAndReturnOnlyForSomethingNew) {
  LiveGame game;
  game.Run(2000);
  ASSERT_TRUE(game.Badge("shopId"));
  ASSERT_TRUE(game.Badge("eventScreenDate"));
  // The two looks take different ways: the shop's through its provider, the events' through the
  // command that clears a notification by its id.
  game->NotificationTracker()->ShopProvider().SetVisitedToCurrent();
  game.Do("cn eventScreenDate");

  game.Restart();
  game.Run(6000);
  EXPECT_FALSE(game.Badge("shopId"));
  EXPECT_FALSE(game.Badge("eventScreenDate"));

  game.JumpDays(1);
  EXPECT_TRUE(game.Badge("shopId")) << "of the new day's deals, though nobody has asked for them yet";
  // With the day above this makes seven days since the look at the events.
  game.JumpDays(6);
  game.Restart();
  game.Run(2000);
  EXPECT_TRUE(game.Badge("eventScreenDate"));
}

TEST(Badges, OfNewsShowForArticlesAfterTheLastLook) {
  LiveGame game;
  // Replaces the feed by a single article of the given date and loads it, so each call decides
  // alone whether there is news.
  auto publish = [&](base::DateTime date) {
    game.Publish("news/en/titlenews.json", R"([{"id": "n", "Date": ")" + base::ToIsoText(date) + R"("}])");
    game.Do("news en");
  };
  publish(game->Clock()->Time());
  EXPECT_FALSE(game.Badge("newsDate")) << "he has never looked";

  const base::DateTime look = game->Clock()->Time();
  game->NotificationTracker()->NewsProvider().SetLastTimeSeen(look);
  // An article as old as the look counts as seen; one millisecond later, as below, it is new.
  publish(look);
  EXPECT_FALSE(game.Badge("newsDate"));
  publish(look + 1);
  EXPECT_TRUE(game.Badge("newsDate"));

  game.Restart();
  ASSERT_TRUE(game.Badge("newsDate"));
  game->NotificationTracker()->NewsProvider().SetDateToCurrent();
  EXPECT_FALSE(game.Badge("newsDate"));
}

TEST(Badges, StartAlsoWhenTheStoredLooksCannotBeRead) {
  LiveGame game;
  // Three looks of the wrong kind: text that is no date, a number and an object. They must count
  // as no look at all and not stop the start.
  game.Await(game.User().SetCustomData(Json(R"({"eventScreenDate": "soon", "newsDate": 5, "shopId": {}})")));
  game.Restart();
  game.Run(2000);
  EXPECT_TRUE(game.Badge("eventScreenDate"));
  EXPECT_TRUE(game.Badge("shopId"));
  EXPECT_TRUE(game.Badge("week0"));
}

TEST(Badges, OfARewardGoWhenTheProfileShowsItAsClaimed) {
  LiveGame game;
  // One win reaches the target of firstWin, which is 1.
  game.ReportMatch("ladderOnline", true);
  ASSERT_TRUE(game.Badge("firstWin"));
  game.Await(game->BackendClient()->ClaimAchievement("firstWin", {}));  // as another program of his would
  EXPECT_FALSE(game.Badge("firstWin"));
}

TEST(Badges, TellOfNewChallengesOnceADayUntilTheNoticeIsOpened) {
  LiveGame game;
  auto notices = [&] { return game.BadgeIds("NEW_DAILY_CHALLENGES").size(); };
  game.Restart();
  EXPECT_EQ(notices(), 1u);

  int opened = 0;
  // The first call opens the notice and runs the callback; the second finds it opened, returns
  // false and leaves the counter at 1.
  EXPECT_TRUE(game.Await(game->DailyChallenges()->ShowNotification([&] { ++opened; })));
  EXPECT_FALSE(game.Await(game->DailyChallenges()->ShowNotification([&] { ++opened; })));
  EXPECT_EQ(opened, 1);
  game.Run(1000);
  game.Restart();
  EXPECT_EQ(notices(), 0u);

  game.JumpDays(1);
  game.RefreshProfile();
  EXPECT_EQ(notices(), 1u);
}

}  // namespace
