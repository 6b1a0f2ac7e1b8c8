/*
 * Checks the analytics records that a started game sends, from the calls or server answers that
 * cause them to the finished fields. The Measured fixture listens on the dispatcher's two hooks
 * and files a copy of each record under its name, in the order of sending. Tests then read these
 * copies, and can refuse records through the accept flag to see what the sender does next. The
 * last test looks past the hooks, at the telemetry requests and the dump on disk.
 */
#include <gtest/gtest.h>

#include "platform/base/file.h"
#include "sdk/analytics/analytics_bodies.h"
#include "sdk/analytics/analytics_data.h"
#include "sdk/analytics/analytics_dispatcher.h"
#include "sdk/gamedata/items.h"
#include "sdk/liveops/notifications/typed_notifications.h"
#include "sdk/match/match_controller.h"
#include "sdk/store/watch_to_earn_core_controller.h"
#include "sdk/user/user.h"
#include "support/json_text.h"
#include "support/scripted_answers.h"
#include "support/started_game.h"

namespace Kalvon::SDK {
namespace {

using base::WriteJson;

// The hooks are added in the constructor's body, when the game and the map they write to already
// exist. Records from OnSendEvent are whole, with header and data, while OnRecordEvent delivers
// bare parameters and does not heed the accept flag.
struct Measured : testing::Test, base::Lifetime {
  Measured() {
    Hooks().OnSendEvent.Add(*this, [this](Analytics::EventTag, const std::string& name, const Value& record) {
      sent[name].push_back(record.Clone());
      return accept;
    });
    Hooks().OnRecordEvent.Add(*this, [this](const std::string& name, const Value& parameters) {
      sent[name].push_back(parameters.Clone());
      return true;
    });
  }
  AnalyticsDispatcher& Hooks() { return game->AnalyticsDispatcher(); }
  // The number counts from 0 in sending order. A record that was not sent makes at() throw, which
  // fails the test.
  Value Data(const std::string& name, std::size_t number = 0) { return sent[name].at(number)["kalvon_data"]; }
  // Puts a space after each key, the last one too, so the expected texts end with a space.
  // Comparing them checks the order of the fields as well as their presence.
  static std::string Keys(const Value& map) {
    std::string keys;
    for (const auto& entry : map.Entries()) keys += entry.first + " ";
    return keys;
  }

  StartedGame game;
  std::map<std::string, std::vector<Value>> sent;
  bool accept = true;
};

TEST_F(Measured, ARecordSaysWhoSentItAndWhereHeCameFrom) {
  Hooks().OnGetAdjustId.Add(*this, [] { return "local"; });
  // The refused record still moves the scene on: the first goes from "init" to "store", and the
  // second then starts from "store".
  accept = false;
  EXPECT_FALSE(Analytics::SendMenuNavEvent("tap", "store"));
  Analytics::SendMenuNavEvent("swipe", "decks");

  Value header = sent["general_menu_nav"].at(0)["kalvon_header"];
  EXPECT_EQ(Keys(header),
            "schemaVersion master_account_id title_account_id platform session_id player_level build_number "
            "build_version advertising_id table_name event_name adid account_type ");
  EXPECT_EQ(header["master_account_id"].As<std::string>(), game.User().PlayFabId());
  EXPECT_EQ(header["adid"].As<std::string>(), "local");
  // The key is in the list above, so an unknown value is sent as empty and not left out.
  EXPECT_TRUE(header["advertising_id"].IsNone());
  EXPECT_EQ(Data("general_menu_nav")["scene_from"].As<std::string>(), "init");
  EXPECT_EQ(WriteJson(Data("general_menu_nav", 1)),
            R"({"table_header":null,"access_type":"swipe","scene_from":"store","scene_to":"decks"})");
}

TEST_F(Measured, NoFailureReachesTheCaller) {
  // The answer is an argument, so the send has already happened when the errors are taken. Each
  // failure must return false and log exactly one message.
  auto fails = [&](bool answer, const char* error) {
    EXPECT_FALSE(answer) << error;
    EXPECT_EQ(game.TakeErrors(), std::vector<std::string>{error});
  };
  fails(Analytics::SendOptInEvent("unknown"), "Exception while trying to send SentOptInEvent analytics");
  fails(Analytics::SendGeneralEvent(Analytics::EventTag::Error, Json(R"({"table_header": 1})")),
        "Failed in OnSendEvent call Error ");
  fails(Analytics::SendEventContinuePlaying("unknown"),
        "Exception while trying to record 'eventContinuePlaying' Rozi event!");
  // The order of the last two cases matters: first the dispatcher has ended while the game runs,
  // then the game itself has stopped, and each state has its own message.
  Hooks().Terminate();
  fails(Analytics::SendStadiumUnlock(1), "Analytics service has not been initialized yet!");
  game.Stop();
  fails(Analytics::SendStadiumUnlock(1), "Failed to send player analytics event.");
}

TEST_F(Measured, APurchaseAndAnAdTellWhatWasSpentAndGot) {
  // The two currency entries add up to 5 + 7 = 12, and the card is not counted among the
  // currencies.
  const std::vector<Item> items = {{"currency", "CM", 5}, {"card", "c910001", 2}, {"currency", "CM", 7}};
  Analytics::SendStorePurchase("LG", 30, "pack", items, "offerStore");
  Value purchase = Data("economy_currency_spent");
  EXPECT_EQ(WriteJson(purchase["table_header"]), R"({"schemaVersion":1,"wallet":{"CM":550,"LG":100},"ltv":null})");
  // Each reward carries its place, counted from 1, in its key names, so the item at index 1 has
  // keys ending in _2.
  EXPECT_EQ(WriteJson(purchase["obtained_currency"]), R"({"CM":12})");
  EXPECT_EQ(WriteJson(purchase["rewards"].Items().at(1)),
            R"({"reward_type_2":"card","reward_name_2":"c910001","reward_amt_2":2})");
  // The details must read back as the same items, with both currency entries still separate.
  EXPECT_EQ(ItemCollection(purchase["details"]).Items(), items);

  WatchToEarnCoreController ads(game.GetCore());
  game.Await(ads.HandleAdFinished("rewardedVideo"));
  // The balance is the one from before the reward: 550, not 600. A currency that gained nothing is
  // listed with 0.
  EXPECT_EQ(WriteJson(sent["adFinished"].at(0)),
            R"({"id":"rewardedVideo","chest":{"id":"clipCoins","remaining_time":0,"origin_stadium_id":0},)"
            R"("currency_before":{"CM":550,"LG":100},"obtained_currency":{"CM":50,"LG":0}})");
}

TEST_F(Measured, CompletedStepsAreReportedOnceAndTheirBadgeGoes) {
  ScriptedAnswers server(game);
  // The badge names its steps from 0 while the records count tiers from 1, so step 1 becomes tier
  // 2.
  server.Envelope("GetBadges", R"({"payload": {"badges": [
      {"_id": "b", "type": "STEPS_UNLOCK", "payload": {"event": "weekCup", "stepsCompleted": [0, 1]}}]}})");
  // The request to remove the badge marks the end of the work, so the count of records is checked
  // after it.
  game.RunUntil([&] { return !server.Calls("RemoveBadges").empty(); });
  ASSERT_EQ(sent["gameplay_event_tier_completed"].size(), 2u);
  Value second = Data("gameplay_event_tier_completed", 1);
  EXPECT_EQ(second["event_tier"].As<int>(), 2);

  // A reward without items is refused and leaves no record, so the record read below is the one
  // from the next call.
  EXPECT_FALSE(Analytics::SendGameReward("weekCup", 2, {}));
  Analytics::SendGameReward("weekCup", 2, {{"currency", "CM", 5}});
  // The reward and the completed tier carry the same id, which lets the two records be matched.
  EXPECT_EQ(WriteJson(Data("economy_game_reward")["bundle_id"]), WriteJson(second["chest"]["id"]));
}

TEST_F(Measured, APromotionFollowsOnlyAWinThatWasTaken) {
  DivisionUpdateNotification promoted(Json(R"({"_id": "b", "type": "DIVISION_UPDATE", "payload": {"newDivision": 1,
      "previousDivision": 0, "rank": 2, "previousReward": "r", "previousSeasonId": "old", "newSeasonId": "new"}})"));
  // Sending the division result makes a second record for the promotion. When the result is
  // refused, the promotion must not be sent either.
  accept = false;
  EXPECT_FALSE(Analytics::SendDivisionsResult(promoted));
  EXPECT_TRUE(sent["rozi_division_promoted"].empty());
  accept = true;
  EXPECT_TRUE(Analytics::SendDivisionsResult(promoted));
  EXPECT_EQ(Keys(Data("rozi_division_promoted")), "table_header name group_id season_id rank chest ");
  EXPECT_EQ(Data("rozi_division_promoted")["name"].As<std::string>(), "Silver");
}

TEST_F(Measured, AMatchIsReportedWithItsDecksAndItsOpponent) {
  game.Do("playmatch localTraining");
  // The match needs some time to start, and its controller is used only after the start was
  // recorded.
  ASSERT_TRUE(game.RunUntil([&] { return !sent["matchStarted"].empty(); }));
  const MatchController& match = *game->MatchController();
  std::string opponent = match.Teams().at(1)->Members().at(0)->UserId();
  EXPECT_EQ(sent["matchStarted"].at(0)["opponent_player_id"].As<std::string>(), opponent);

  ASSERT_TRUE(Analytics::SendMatchFinish(match, 100, 127, 21, 14));
  Value finish = Data("gameplay_match_finish");
  EXPECT_EQ(
      Keys(finish),
      "table_header match_type match_id opponent_id stadium decks is_bot_opponent start_trophies score_end "
      "match_result trophies_earned endTrophies event_tier event_id match_time overtime_time stats stats_sum items "
      "opponent_stadium opponent_level opponent_rank opponent_stats opponent_stats_sum ");
  EXPECT_EQ(finish["match_result"].As<std::string>(), "win");
  // The start and finish records name the same opponent, the first member of the second team.
  EXPECT_EQ(finish["opponent_id"].As<std::string>(), opponent);
  EXPECT_EQ(finish["decks"]["deck_2"]["deck_type"].As<std::string>(), "offense");
  EXPECT_EQ(finish["decks"]["deck_2"]["card_4"].As<std::string>(), "c910009");
  EXPECT_EQ(finish["decks"]["deck_2"]["shards_4"].As<int>(), 3);
}

TEST_F(Measured, TelemetryOutlivesAnEndedSessionAndItsDumpHoldsNoTicket) {
  ScriptedAnswers server(game);
  // Made before the tickets change, so its header holds the session id that the dump is searched
  // for below.
  AnalyticsData record =
      Analytics::CreateAnalyticsData(Analytics::TableName::Player, Analytics::EventTag::First_win, {});
  Hooks().StartDumpAnalytics();
  game.User().ChangeSessionTickets();
  game.Await(Hooks().SendPlayfabEvent("win", record));
  // The first request fails with the old ticket, and the event is sent again, which makes two
  // calls.
  EXPECT_EQ(server.Calls("WriteTelemetry").size(), 2u);

  std::string dump;
  for (const auto& file : std::filesystem::recursive_directory_iterator(game->ProfileFolder())) {
    if (file.path().filename().string().starts_with("[1.0][")) dump = base::ReadFile(file).value();
  }
  // Shows that the dump was found and holds the record; otherwise the search for the session id
  // would pass on an empty text.
  EXPECT_NE(dump.find("first_win"), dump.npos);
  EXPECT_EQ(dump.find(record.kalvonHeader->sessionId), dump.npos);
}

}  // namespace
}  // namespace Kalvon::SDK
