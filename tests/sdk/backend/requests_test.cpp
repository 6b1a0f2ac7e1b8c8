/*
 * Checks what the methods of BackendClient send and what they make of the answers. A table of
 * named requests drives three of the tests: one compares route and arguments, one feeds every
 * request malformed payloads, and one runs them all offline. The other tests take up requests with
 * rules of their own, such as deck edits, match ends, recordings and banners. The server is the
 * game's own unless ScriptedAnswers has been given an envelope for a name, which holds until Pass
 * is called.
 */
#include <gtest/gtest.h>

#include "platform/base/text.h"
#include "sdk/backend/backend_client.h"
#include "sdk/gamedata/rarities.h"
#include "sdk/match/match_stats.h"
#include "sdk/social/clan.h"
#include "sdk/social/division.h"
#include "sdk/social/donation_records.h"
#include "sdk/user/account_link_reward.h"
#include "sdk/user/chest_unlock_result.h"
#include "sdk/user/player_summaries.h"
#include "sdk/user/user.h"
#include "support/json_text.h"
#include "support/scripted_answers.h"
#include "support/started_game.h"

namespace Kalvon::SDK {
namespace {

// Every named request: how it is asked for, and what then travels. "ME" is the player's id.
struct NamedRequest {
  // The name under which the server records the call and under which an answer can be scripted. It
  // is no unique key: GetProfile, ClaimItem and GetClan have several rows.
  const char* name;
  // Drops the result so that requests with different result types fit in one table. What went
  // wrong has to be read from the log, the recorded calls or an exception.
  std::function<Task<>(BackendClient&)> send;
  const char* argument;  // null: whatever it is
};

// The lambda needs no capture because the t used in the rows is static. Commas between the
// arguments of a call are shielded by its own parentheses, so the macro still receives a single
// argument.
#define SEND(call) [](BackendClient& client) { return base::WithoutResult(client.call); }

const std::vector<NamedRequest>& NamedRequests() {
  static const Transaction t;
  // Some rows pin down a conversion. Chest slot 0 travels as chestSlotId 1, an empty inbox message
  // id as null, and the badge " b " without its blanks. Three profiles, two in clan c and one in
  // none, ask for c once. ClaimDailyChallenges sends its date 42 as text,
  // DailyChallengesMarkAsCompleted as a number. ProcessDeprecatedCards is written out because its
  // task has no result to drop.
  static const std::vector<NamedRequest> all = {
      {"InitPlayer", SEND(InitPlayer(t)), nullptr},
      {"GetTitleData", SEND(GetGameData(t)), R"({"dataVersion":1})"},
      {"GetPlayer", SEND(RequestPlayerProfile(t)), "{}"},
      {"GetProfile", SEND(GetProfile({"a"}, {"alias"}, t)), R"({"playerIds":["a"],"keys":["alias"]})"},
      {"GetProfile", SEND(GetUserStatusOnline({"a"}, {"playerId"}, t)), nullptr},
      {"sendRegisterValidationCode", SEND(SendRegisterValidationCode("a@b", t)), R"({"email":"a@b"})"},
      {"sendRecoverValidationCode", SEND(SendRecoverValidationCode("a@b", t)), R"({"email":"a@b"})"},
      {"verifyValidationCode", SEND(VerifyValidationCode(12, t)), R"({"code":12})"},
      {"SetAlias", SEND(SetAlias("Robin", "en", t)), R"({"DisplayName":"Robin","Language":"en"})"},
      {"PayChangeAndSetAlias", SEND(PaySetAlias("Kim", "en", t)), nullptr},
      {"UpdateAvatar", SEND(SetAvatar("avatar2", t)), R"({"imageUrl":"avatar2"})"},
      {"SetPlayerCustomData", SEND(SetCustomData({}, t)), "{}"},
      {"UpdatePlayerRegionalSettings", SEND(SendDeviceProfileInfo("en", "+02:00", t)), nullptr},
      {"ExperimentVariants", SEND(GetExperimentVariants(t)), "{}"},
      {"ValueToDate", SEND(GetTotalValueToDateInUSD(t)), "{}"},
      {"ProcessDeprecatedCards", [](BackendClient& client) { return client.ProcessDeprecatedCardsAsync(t); }, nullptr},
      {"SaveTutorialSteps", SEND(SendTutorialProgress(Value::Map(), t)), R"({"steps":{}})"},
      {"ResolveAccountLinkReward", SEND(ResolveAccountLinkReward(t)), R"({"PlayFabId":"ME"})"},
      {"AnalyzeProfileStatistics", SEND(AnalyzeProfileStatistics(t)), R"({"playfabId":"ME"})"},
      {"UpgradeCard", SEND(UpgradeCard("c910009", t)), R"({"name":"c910009"})"},
      {"ClaimItem", SEND(ClaimItemId("e", "i", t)), R"({"itemId":"i","claimEvent":"e"})"},
      {"ClaimItem", SEND(ClaimItemInbox("e", "m", "r", false, t)),
       R"({"inboxMessageId":"m","rewardId":"r","deleteMessage":false,"claimEvent":"e"})"},
      {"ClaimItem", SEND(ClaimItemWatchToEarn("p", t)), R"({"claimEvent":"watchToEarnClaim","watchToEarnId":"p"})"},
      {"RedeemPurchase", SEND(RedeemPurchase(Json(R"({"PurchaseResult":{"OrderId":"o"}})"), t)), nullptr},
      {"UnlockFreeChest", SEND(UnlockFreeChest(t)), "{}"},
      {"UnlockStatChest", SEND(UnlockStatChest(t)), "{}"},
      {"UnlockChest", SEND(UnlockTimedChest(0, {}, t)), R"({"chestSlotId":1,"unlockPay":null})"},
      {"GetMatches", SEND(GetMatches(PaginateRequest{2, 10}, t)), R"({"page":2,"limit":10})"},
      {"FinishLastMatchInfo", SEND(FinishLastMatchInfo(t)), "{}"},
      {"GetReplay", SEND(DownloadMatchReplay("m", t)), R"({"matchId":"m"})"},
      {"AddFriend", SEND(AcceptFriendRequest("f", t)), R"({"FriendPlayFabId":"f"})"},
      {"RemoveFriend", SEND(RemoveFriend("f", t)), R"({"FriendPlayFabId":"f"})"},
      {"CheckAppRequests", SEND(CheckAppRequests("token", t)), R"({"accessToken":"token"})"},
      {"RedeemFacebookFriendReward", SEND(RedeemFacebookFriendReward("f", t)), nullptr},
      {"GetClan", SEND(GetClan("c", "p", t)), R"({"playerId":"p"})"},
      {"GetClan", SEND(ClanExistsById("c", t)), R"({"id":"c"})"},
      {"GetClan", SEND(GetClan("Owls", t)), R"({"name":"Owls"})"},
      {"GetClan",
       SEND(GetClan(
           {ProfileData(Json(R"({"clanId":"c"})")), ProfileData(Json("{}")), ProfileData(Json(R"({"clanId":"c"})"))},
           t)),
       R"({"id":["c"]})"},
      {"JoinClan", SEND(JoinClan("c", t)), R"({"id":"c"})"},
      {"LeaveClan", SEND(LeaveClan("c", t)), R"({"id":"c"})"},
      {"GetClanMembers", SEND(GetClanMembers("c", t)), R"({"id":"c"})"},
      {"KickOutMemberClan", SEND(KickOutMemberclan("c", "p", t)), R"({"id":"c","playerId":"p"})"},
      {"CreateClanInboxMessages", SEND(SendClanAdminMessage("c", "m", "p", t)),
       R"({"playfabId":"p","message":"m","clanId":"c"})"},
      {"GetChatAccessToken", SEND(GetChatAccessToken(t)), "{}"},
      {"GetClanDonationRequests", SEND(GetClanDonationRequests("c")), R"({"ClanId":"c"})"},
      {"RequestClanDonation", SEND(PostClanDonationRequest("card")), nullptr},
      {"DonateCardToClan", SEND(DonateCardToClan("d", 2)), R"({"DonationId":"d","Amount":2})"},
      {"CollectAchievement", SEND(ClaimAchievement("a", t)), R"({"id":"a"})"},
      {"ConnectAccountAchievement", SEND(ConnectAccountAchievement("google", "g", t)), nullptr},
      {"DailyChallengesClaimReward", SEND(ClaimDailyChallenges("c", 42, t)),
       R"({"challengeId":"c","challengeDate":"42"})"},
      {"DailyChallengesMarkAsCompleted", SEND(DailyChallengesMarkAsCompleted("c", 42, t)),
       R"({"challengeId":"c","challengeDate":42})"},
      {"EnterEvent", SEND(StartEvent("e", t)), R"({"eventId":"e"})"},
      {"UnlockEvent", SEND(UnlockEvent("e", t)), R"({"eventId":"e"})"},
      {"ClaimRewardByEventAndStepId", SEND(ClaimEventStep("e", 1, t)), R"({"eventId":"e","stepIndex":1})"},
      {"GetInboxMessages", SEND(GetInboxMessages(t)), R"({"playfabId":"ME"})"},
      {"GetDivisionGroupLeaderboard", SEND(GetDivisionGroupLeaderboard("p", 1, "g", t)), nullptr},
      {"CheckActiveDivisionSeason", SEND(IsDivisionSeasonActive(t)), R"({"playfabId":"ME"})"},
      {"DivisionClaimReward", SEND(ClaimDivisionRewards("g", "", t)), R"({"groupId":"g","inboxMessageId":null})"},
      {"GetBadges", SEND(GetBadges(t)), "{}"},
      {"RemoveBadges", SEND(RemoveBadges(" b ", t)), R"({"badges":[{"id":"b"}]})"},
      {"DeleteCurrentPlayer", SEND(ResetUserData(t)), "{}"},
  };
  return all;
}

#undef SEND

struct Requests : testing::Test {
  BackendClient& Client() { return *game->BackendClient(); }
  // Many answers here are refusals or nonsense, and the errors they log are expected.
  void TearDown() override { game.TakeErrors(); }

  StartedGame game;
  ScriptedAnswers server{game};
};

TEST_F(Requests, TheServerKnowsEachByItsRouteAndUnderstandsItsArguments) {
  for (const NamedRequest& request : NamedRequests()) {
    SCOPED_TRACE(request.name);
    // Names repeat in the table, so without this the first recorded call could belong to an
    // earlier row.
    server.ForgetCalls();
    game.Await(request.send(Client()));
    // Taken in every round, so that a misfit is reported under the request that caused it.
    std::string log = game.TakeLog();
    // The result has been dropped, so these texts are the sign that the server didn't know the
    // route or an argument, or that the client couldn't read the answer.
    for (const char* misfit : {"UnknownRequest", "Invalid argument", "InternalError", "Exception in resultToObject"}) {
      EXPECT_EQ(log.find(misfit), log.npos) << log;
    }
    // Has to stop the test, since front() on an empty list is undefined.
    ASSERT_FALSE(server.Calls(request.name).empty());
    Value argument = server.Calls(request.name).front().argument;
    // These are added on sending and aren't among the arguments that a row lists.
    for (const char* added : {"sdkBuild", "requestId"}) argument.Erase(added);
    // A row without an expected argument has still had its route and its log checked.
    if (!request.argument) continue;
    EXPECT_EQ(base::Replace(base::WriteJson(argument), game.User().PlayFabId(), "ME"), request.argument);
  }
}

TEST_F(Requests, NoneFailsOrHarmsTheProfileWhateverItsAnswerHolds) {
  // Puts the same value under each key that an answer may hold, so whichever key a request reads,
  // it finds the wrong shape there. For 7 the text begins {"profile": 7,"profiles": 7.
  auto everyKey = [](const std::string& value) {
    std::string payload;
    for (const char* key :
         {"profile",   "profiles", "titleData",     "rewards",       "status",        "chest",  "unlockResult",
          "docs",      "url",      "upgradeResult", "claimResult",   "redeemedItems", "clan",   "members",
          "donations", "donation", "badges",        "inboxMessages", "token",         "success"}) {
      payload += fmt::format("{}\"{}\": {}", payload.empty() ? "" : ",", key, value);
    }
    return "{" + payload + "}";
  };
  // The first four replace the payload as a whole; the other four keep it a map and spoil what is
  // inside.
  for (const std::string& payload :
       {std::string("null"), std::string("7"), std::string("{}"), std::string("[null, 1, {}]"), everyKey("null"),
        everyKey("\"x\""), everyKey("{}"), everyKey("[7, null, {}]")}) {
    for (const NamedRequest& request : NamedRequests()) {
      // The code is a success, so that the payload is read and not passed over as part of a
      // refusal.
      server.Envelope(request.name, R"({"code": 200, "payload": )" + payload + "}");
      EXPECT_NO_THROW(game.Await(request.send(Client()))) << request.name << " " << payload;
      // Gives the name back to the server, so that just one request at a time has a spoiled
      // answer.
      server.Pass(request.name);
    }
    // Checked once per payload, after all requests: nonsense may neither be credited to the player
    // nor replace the deck. A failure therefore names the payload but not the request.
    EXPECT_EQ(game.User().Currency().GetCurrencyValue("CM"), 550) << payload;
    EXPECT_EQ(game.User().CurrentDeck().CardsCount(), 16) << payload;
  }
}

TEST_F(Requests, DeckEditsCountFromOneAndNobodyWaitsForThem) {
  // The client counts decks and slots from zero and the server from one: deck 0, slot 0 travels as
  // deckId 1, slotId 1, and current deck 2 as 3.
  Client().SetCardDeck("c910022", 0, 0);
  Client().SetCurrentDeck(2);
  // Nothing is awaited above, so the game has to run for both requests to go out.
  game.Run(200);
  Value argument = server.Calls("SetDeckSlotCard").at(0).argument;
  // The sdkBuild stays in, so the text compared below depends on the build number.
  argument.Erase("requestId");
  EXPECT_EQ(base::WriteJson(argument), R"({"deckId":1,"slotId":1,"cardId":"c910022","sdkBuild":2804})");
  EXPECT_EQ(server.Calls("SetCurrentDeck").at(0).argument["currentDeck"].As<int>(), 3);
}

TEST_F(Requests, AMatchEndGivesWhatItsAnswerHoldsEvenInARefusal) {
  auto end = [&](const char* envelope) {
    server.Envelope("MatchEnd", envelope);
    return game.Await(Client().MatchEnd(MatchStats(), {}));
  };
  // The 403 makes success false, yet the rewards and the rating in its payload are read all the
  // same. A caller must look at success and not judge by the rewards.
  MatchEndStatResult refused =
      end(R"({"code": 403, "payload": {"rewards": [{"type": "chest", "id": "gold", "amount": 1}],
                                       "status": {"skillRating": 1234}}})");
  EXPECT_FALSE(refused.success);
  EXPECT_EQ(refused.rewards.Count(), 1u);
  EXPECT_EQ(refused.skillRating, 1234);
  EXPECT_TRUE(end(R"({"code": 200})").success);
  // A reward without type or id throws out of the await. MatchEnd isn't in the table above, whose
  // requests must not throw on a malformed payload.
  EXPECT_THROW(end(R"({"payload": {"rewards": [{}]}})"), std::runtime_error);
}

TEST_F(Requests, ARecordingComesBackByteForByte) {
  MatchStats stats;
  stats.matchId = "11111111-2222-3333-4444-555555555555";
  stats.event = stats.matchType = "ladderOnline";
  stats.playerId = game.User().PlayFabId();
  stats.teams = {{{{stats.playerId, "Robin", {}}}}, {{{"other", "Kim", {}}}}};
  // Makes the match known to the server with this player in it; the requests for its recording
  // below build on that.
  ASSERT_TRUE(game.Await(Client().MatchStart(stats, {})).success);
  RequestResult<std::string> before = game.Await(Client().DownloadMatchReplay(stats.matchId, Transaction()));
  // A match that has no recording yet is a success without data, not a failure.
  EXPECT_TRUE(before.success && !before.data);

  // The length is given because the leading zero byte would otherwise end the string: three
  // special bytes and nine letters make 12.
  const std::string recording("\0\xff\x01recording", 12);
  Client().UploadMatchReplay(recording, stats.matchId, {});
  EXPECT_EQ(game.Await(Client().DownloadMatchReplay(stats.matchId, Transaction())).data, recording);

  // The request itself succeeds, but its address leads nowhere, so the failure tested here is that
  // of the download which follows.
  server.Envelope("GetReplay", R"({"payload": {"url": "https://replays.invalid/lost"}})");
  RequestResult<std::string> lost = game.Await(Client().DownloadMatchReplay(stats.matchId, Transaction()));
  EXPECT_FALSE(lost.success);
  EXPECT_EQ(lost.response, "Not found");
}

TEST_F(Requests, ABannersIdCannotLeadToAnotherFile) {
  // Shows that the banner exists; otherwise the NOT_FOUND below would prove nothing.
  EXPECT_TRUE(game.Await(Client().GetHomeBanner("welcomebanner", "en")).data);
  // In a raw address, ? and # would cut off whatever is appended to the id, and ../en/ would climb
  // out of the folder and back, so each of these could lead to a real file. They must be taken as
  // plain, unknown ids.
  for (const char* id : {"welcomebanner.json?", "welcomebanner.json#", "../en/welcomebanner"}) {
    EXPECT_EQ(game.Await(Client().GetHomeBanner(id, "en")).responseCode, ResponseCode::NOT_FOUND) << id;
  }
}

TEST(OfflineRequests, AllEndWithoutTheServer) {
  StartedGame game({.offline = true});
  ScriptedAnswers server(game);
  std::vector<Task<>> requests;
  // All tasks are made before the first is awaited, so no request can count on an earlier one
  // having ended.
  for (const NamedRequest& request : NamedRequests()) requests.push_back(request.send(*game->BackendClient()));
  for (const Task<>& request : requests) EXPECT_NO_THROW(game.Await(request));
  for (const NamedRequest& request : NamedRequests()) EXPECT_TRUE(server.Calls(request.name).empty()) << request.name;

  BackendClient& client = *game->BackendClient();
  // Game data and the card upgrade succeed without a server. The free chest, the clan donation and
  // the avatar fail, each in the manner of its own result type.
  EXPECT_TRUE(game.Await(client.GetGameData({})).data.value()["cards"].IsList());
  EXPECT_TRUE(game.Await(client.UpgradeCard("c910009", {})).success);
  EXPECT_FALSE(game.Await(client.UnlockFreeChest({})));
  EXPECT_FALSE(game.Await(client.PostClanDonationRequest("c910009")).success);
  EXPECT_EQ(game.Await(client.SetAvatar("avatar2", {})).code, ResponseCode::SERVICE_ERROR);
  // There is no fixture here to take the errors at the end.
  game.TakeErrors();
}

}  // namespace
}  // namespace Kalvon::SDK
