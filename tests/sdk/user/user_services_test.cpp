/*
 * Drives the player's side of the SDK in a started game: custom data, segments, other players,
 * friends and past matches. A test calls a service on the game's User, lets Await or Run carry
 * requests and time forward, then reads the user, the raised events or the collected errors.
 * Taking events or errors also clears them, so the next count covers only what came since. Lose
 * makes requests of the given name fail, which is how the retry and fall-back paths are reached.
 */
#include "player_tools.h"
#include "sdk/backend/backend_dispatcher.h"
#include "sdk/match/match_stats.h"
#include "sdk/match/match_tracker.h"
#include "sdk/user/player_summaries.h"
#include "sdk/user/public_user.h"

namespace {

TEST(CustomData, IsMergedAtOnceAndKept) {
  StartedGame game(Established);
  Task<CloudScriptResult> write = game.User().SetCustomData(Json(R"({"favTeam": "team02", "seen": [1]})"));
  // Read before Await, so the value has to come from the local profile and not from the backend's
  // answer.
  EXPECT_EQ(game.User().GetCustomData("favTeam").As<std::string>(), "team02");
  game.Await(write);
  game.Restart();
  EXPECT_EQ(game.User().GetCustomData("favTeam").As<std::string>(), "team02");
  EXPECT_EQ(game.User().GetCustomData("favteamNum").As<int>(), 12);
  EXPECT_TRUE(game.User().GetCustomData("sdkBuild").IsNone());
}

TEST(CustomData, AnOlderProfileDoesNotUndoAWriteThatIsUnderWay) {
  StartedGame game(Established);
  User& user = game.User();
  // Fetched before the write, so UpdateData can bring in a profile that does not know the new
  // favTeam while the first write is under way. The second write must not carry that old state
  // back to the backend.
  Value older = FetchDocument(game);
  Task<CloudScriptResult> first = user.SetCustomDataByKey("favTeam", "team02");
  user.UpdateData(UserProfileState(older));
  game.Await(user.SetCustomDataByKey("seen", true));
  EXPECT_EQ(FetchDocument(game)["customData"]["favTeam"].As<std::string>(), "team02");

  const std::string avatar = user.Avatar();
  Lose(game, "ExecuteScript", 1);  // what the backend has not taken goes again
  EXPECT_FALSE(game.Await(user.SetCustomDataByKey("favTeam", "team03")).Succeeded());
  // Each failed write gets some game time to be undone before both local values are compared
  // below.
  game.Run(1'000);
  Lose(game, "ExecuteScript", 1);
  EXPECT_FALSE(game.Await(user.SetAvatar("avatar3")).Succeeded());
  game.Run(1'000);
  EXPECT_EQ(user.GetCustomData("favTeam").As<std::string>(), "team02");
  EXPECT_EQ(user.Avatar(), avatar);
  game.TakeErrors();
}

TEST(CustomData, TwoReviewPromptsInARowAreBothRemembered) {
  StartedGame game;
  User& user = game.User();
  game.Await(user.SetCustomDataByKey("RateNowHistory", Json(R"([2.5, "soon", 3.5])")));
  // Not awaited, so the second prompt has to build on a history whose first addition is still
  // under way.
  Task<CloudScriptResult> first = user.CustomDataAddRateNowTimestamp();
  UnixMs now = user.PlayerClock().ServerTime();
  game.Await(user.CustomDataAddRateNowTimestamp());
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("unknown entry type")));
  // Halves go to the even neighbour, 2.5 to 2 and 3.5 to 4, and "soon" is dropped with the one
  // error taken above.
  EXPECT_THAT(user.CustomDataGetRateNowHistory(), ElementsAre(2, 4, now, now));
}

TEST(Segments, ListenersHearOnlyOfChanges) {
  StartedGame game;
  User& user = game.User();
  Raised changes(user.UserSegmentUpdateEvent);
  game.Await(user.RefreshSegments());
  // The refresh brings the segments the user already holds, so nothing is raised.
  EXPECT_EQ(changes.Take(), 0);
  EXPECT_TRUE(user.HasSegment(" all "));
  user.UpdatedSegments({});
  EXPECT_EQ(changes.Take(), 1);
  EXPECT_FALSE(user.HasSegment("all") || user.HasAnySegment());
  // A blank name holds even for a user without segments, while " all " above is trimmed and really
  // looked up.
  EXPECT_TRUE(user.HasSegment(" "));
}

TEST(Segments, AreFetchedOnceForAllAndUntilTheyComeExceptAtTheStart) {
  StartedGame game({.start = false});
  Lose(game, "GetSegments", 4);
  game.Start();
  // The start goes through without segments; losses that remain then hit the calls below and force
  // a retry.
  EXPECT_FALSE(game.User().Segments());
  EXPECT_EQ(game.TakeErrors().size(), 2u) << "beside the player, and once more behind him";

  auto first = game.User().GetSegmentsAsync(), second = game.User().GetSegmentsAsync();
  // Only the second call is awaited. That the first is done with it shows both hanging on one
  // fetch.
  EXPECT_THAT(game.Await(second), ElementsAre("all"));
  EXPECT_TRUE(first.Done());
  EXPECT_THAT(game.TakeLog(), HasSubstr("GetSegmentsAsync failed retrying... (retries: 1)"));
  game.TakeErrors();
}

TEST(OtherPlayers, AProfileIsLoadedWithoutTouchingOnesOwn) {
  StartedGame game(Established);
  OtherPlayer& sam = game.Other("sam");
  sam.Request("SetAlias", Json(R"({"DisplayName": "Sam", "Language": "en"})"));
  sam.Request("SetCurrentDeck", Json(R"({"currentDeck": 2})"));
  game.User().UpdateData(UserProfileState(DocumentWith(game, R"({"statistics": {"touchdown": 2}})")));

  PublicUser other(game.GetCore(), sam.Id());
  Raised loads(other.LoadData);
  EXPECT_TRUE(game.Await(other.TryGetUserDataFromPlayFab(false)));
  EXPECT_EQ(loads.Take(), 1);
  EXPECT_EQ(other.PlayFabId(), sam.Id());
  EXPECT_EQ(other.Alias(), "Sam");
  EXPECT_EQ(other.CurrentDeck().CardNames().front(), "c910023");
  EXPECT_NE(game.User().Alias(), "Sam");

  std::vector<BasicUserProfile::StatComparison> stats = game.User().CompareStats(other);
  // Each entry is the name, the own value and the other's: touchdown is the 2 fed in above against
  // Sam's 18.
  EXPECT_EQ(stats.size(), 7u);
  EXPECT_THAT(stats[0], testing::FieldsAre("matches.won", "0", "7"));
  EXPECT_THAT(stats[2], testing::FieldsAre("touchdown", "2", "18"));

  // A blank id and a well-formed id that nobody has both end in false with one error.
  for (const char* nobody : {" ", "0000000000000000"}) {
    PublicUser unknown(game.GetCore(), nobody);
    EXPECT_FALSE(game.Await(unknown.TryGetUserDataFromPlayFab(false)));
    EXPECT_EQ(game.TakeErrors().size(), 1u);
  }
}

TEST(OtherPlayers, BecomeFriendsAndCountAsOnlineForTwentySeconds) {
  StartedGame game;
  User& user = game.User();
  std::string sam = game.Other("sam").Id();
  EXPECT_TRUE(game.Await(user.AddFriendByFriendPlayFabId(sam)));
  EXPECT_FALSE(game.Await(user.AddFriendByFriendPlayFabId(sam)));
  EXPECT_EQ(game.Await(user.GetFriendList()).at(0).accountId, sam);
  EXPECT_EQ(game.Await(ProfileData::GetProfile(game.GetCore(), sam)).value().playerId, sam);
  EXPECT_FALSE(game.Await(ProfileData::GetProfile(game.GetCore(), std::string("nobody"))));
  EXPECT_TRUE(game.Await(user.GetUserStatusOnline()).value().at(0).online);

  auto onlineAfter = [&](std::int64_t span) {
    std::string seen = base::ToIsoText({user.PlayerClock().ServerTime() - span});
    return UserStatusOnline(Value::Map({{"lastConnection", seen}})).online;
  };
  // The border is exclusive: exactly 20'000 ms after the last sign a player counts as offline, as
  // does one with no lastConnection.
  EXPECT_TRUE(onlineAfter(19'999));
  EXPECT_FALSE(onlineAfter(20'000));
  EXPECT_FALSE(UserStatusOnline(Value::Map()).online);
}

TEST(PastMatches, TheProfileIsAskedForWithPatienceUntilItShowsTheLastMatch) {
  StartedGame game;
  User& user = game.User();
  MatchStats match;
  match.matchId = "m1";
  match.matchType = match.event = "localTraining";
  match.playerId = user.PlayFabId();
  match.startedAt = match.finishedAt = base::DateTime::Now();
  match.teams = {{{{user.PlayFabId(), "me", {}}}}, {{{"bot", "bot", {}}}}};
  game.Await(game->Dispatcher()->MatchStart(match, Transaction()));
  MatchPlayed played;
  played.matchId = "m1";
  // The tracker now holds a last match that the backend has only seen start, so the profile keeps
  // being asked for.
  game->MatchTracker()->RegisterNewMatch(played);

  Raised updates(user.UserDataReceivedEvent);
  game.Run(10'000);
  EXPECT_EQ(updates.Take(), 5);
  EXPECT_FALSE(user.IsProfileUpdatedWithMatchInfo(false));

  match.teamResults = {7, 0};
  match.teamStatChestPoints = {1, 0};
  game.Await(game->Dispatcher()->MatchEnd(match, Transaction()));
  game.RunUntil([&] { return user.IsProfileUpdatedWithMatchInfo(false); });
  // Clears the updates raised while waiting, so the zero below proves that the asking has stopped.
  updates.Take();
  game.Run(10'000);
  EXPECT_EQ(updates.Take(), 0);

  game.Await(user.RequestMatchesReplay(std::nullopt));
  EXPECT_EQ(user.Matches()->at(0).matchId, "m1");

  Raised failures(user.UpdatedMatchReplayErrorEvent);
  EXPECT_FALSE(game.Await(user.RequestMatchReplay("m1")));  // nobody has sent its recording
  EXPECT_FALSE(game.Await(user.RequestMatchReplay("  ")));
  EXPECT_EQ(failures.Take(), 2);
  game->Dispatcher()->UploadMatchReplay("bytes", "m1", Transaction());
  // The upload is not awaited; this gives it time to arrive before the recording is requested.
  game.Run(500);
  EXPECT_TRUE(game.Await(user.RequestMatchReplay(" m1 ")));
  EXPECT_EQ(user.MatchReplay(), "bytes");
}

}  // namespace
