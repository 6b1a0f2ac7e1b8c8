// Every request with its arguments twisted. MUTATIONS=100000 makes it a long run.

#include <gmock/gmock.h>

#include <cmath>
#include <random>

#include "served.h"
#include "support/log_lines.h"

namespace server {
namespace {

// One request with arguments that succeed or at least make sense as they stand. The service picks
// the route: with one, the packed arguments go out through Send and an error code comes back;
// without one, Ask sends them and the answer is an envelope.
struct Sample {
  std::string name;
  Value arguments;
  std::optional<services::Service> service = {};  // none: a named request
};

// A good case of each request, for a player who leads a clan and has something waiting everywhere.
std::vector<Sample> SamplesFor(Served& world, const Client& ann) {
  Client bob = world.NewPlayer();
  // The name contains Ann's id because all rounds share one server and each founds a new clan.
  // Doubled braces come out of fmt::format as single ones.
  Value terms =
      Json(fmt::format(R"({{"name": "Clan {}", "description": "", "public": true, "metadata": {{"avatar": "clan1"}},
      "trophyJoinRequirement": 0, "language": "en"}})",
                       ann.Id()));
  std::string clan = Text(ann.Payload("CreateClan", terms)["clan"]["_id"]);
  // With the id added, the same terms serve for joining here and for CreateClan and UpdateClan
  // among the samples.
  terms.Set("id", clan);
  bob.Ask("JoinClan", terms);
  Value card = Value::Map({{"ClanId", clan}, {"Card", "c910009"}});
  std::string chatToken = Text(ann.Payload("GetChatAccessToken")["token"]);
  // The chat samples need a connected player who is in the clan's channel, so this has to happen
  // before they are sent.
  ann.Chat(op::chat::Connect, ann.Id(), chatToken);
  ann.Chat(op::chat::EnterChannel, clan);
  ann.Ask("EnterEvent", R"({"eventId": "weekCup"})");
  const char* counts = R"({"touchdown": 3, "sack": 1})";
  Value played = ann.Report("weekCup", 21, 7, counts);
  // This match is finished for real, so its id can be used for the replay samples, while the
  // reports made further down are sent only as samples.
  ann.Ask("MatchEnd", played);
  // Paid for but not redeemed, so RedeemPurchase, CancelPurchase and PayForPurchase below all have
  // an order to work on.
  Value order = ann.Order("coinStore", "coinsPouch", "LG");
  std::string orderId = Text(order["PurchaseResult"]["OrderId"]);

  std::vector<Sample> samples;
  // Gives several requests the same arguments. One name may occur more than once, as ClaimItem
  // does, to cover different forms of its arguments.
  auto named = [&](std::initializer_list<const char*> names, const Value& arguments) {
    for (const char* name : names) samples.push_back({name, arguments});
  };
  named({"GetTitleData", "UpdatePlayerRegionalSettings", "ExperimentVariants", "ValueToDate", "ProcessDeprecatedCards",
         "ResolveAccountLinkReward", "AnalyzeProfileStatistics", "DeleteCurrentPlayer", "UnlockFreeChest", "GetBadges",
         "FinishLastMatchInfo", "CheckAppRequests", "RedeemFacebookFriendReward", "GetChatAccessToken",
         "GetInboxMessages", "CheckActiveDivisionSeason", "SetPlayerCustomData"},
        Json(R"({"favTeam": "team01"})"));
  named({"InitPlayer"}, Json(R"({"alias": "Ann"})"));
  named({"GetPlayer"}, Value::Map({{"PlayFabId", bob.Id()}}));
  named({"GetProfile"}, Value::Map({{"playerIds", Value::List({bob.Id()})}, {"keys", Value::List({"alias"})}}));
  named({"SetAlias", "PayChangeAndSetAlias"}, Json(R"({"DisplayName": "Annie", "Language": "en"})"));
  named({"UpdateAvatar"}, Json(R"({"imageUrl": "avatar2"})"));
  named({"SaveTutorialSteps"}, Json(R"({"steps": {"tutorials": {}}})"));
  named({"sendRegisterValidationCode", "sendRecoverValidationCode"}, Json(R"({"email": "a@b"})"));
  named({"verifyValidationCode"}, Json(R"({"code": 123456})"));
  named({"ConnectAccountAchievement"}, Json(R"({"account": "google"})"));
  named({"UpgradeCard"}, Json(R"({"name": "c910009"})"));
  named({"SetDeckSlotCard"}, Json(R"({"deckId": 1, "slotId": 2, "cardId": "c910021"})"));
  named({"SetCurrentDeck"}, Json(R"({"currentDeck": 2})"));
  named({"ClaimItem"}, Json(R"({"claimEvent": "watchToEarnClaim", "watchToEarnId": "rewardedVideo"})"));
  // Needs a message that already lies in Ann's inbox: at(0) throws if there is none, which would
  // end the test here.
  named({"ClaimItem"}, Value::Map({{"claimEvent", "welcomeGift"},
                                   {"deleteMessage", true},
                                   {"inboxMessageId", ann.Mails("KALVON_ADMIN_MESSAGE").at(0)["_id"]}}));
  named({"UnlockChest"}, Json(R"({"chestSlotId": 1, "unlockPay": {"amount": 1}})"));
  named({"UnlockStatChest"}, Json(R"({"instanceId": null})"));
  named({"RedeemPurchase"}, order);
  named({"CancelPurchase"}, order["PurchaseResult"]);
  for (const char* type : {"ladderOnline", "weekCup"}) {
    named({"MatchStart", "MatchEnd"}, ann.Report(type, 21, 7, counts, bob.Id()));
  }
  named({"GetMatches"}, Json(R"({"page": 1, "limit": 5})"));
  named({"SaveReplay", "GetReplay"}, Value::Map({{"matchId", played["matchId"]}, {"file", "AAAA"}}));
  named({"AddFriend", "RemoveFriend"}, Value::Map({{"FriendPlayFabId", bob.Id()}}));
  named({"CreateClan", "UpdateClan"}, terms);
  named({"GetClan"}, Json(R"({"name": "a"})"));
  named({"GetClan", "JoinClan", "LeaveClan", "GetClanMembers"}, Value::Map({{"id", clan}}));
  named({"KickOutMemberClan"}, Value::Map({{"id", clan}, {"playerId", bob.Id()}}));
  named({"CreateClanInboxMessages"}, Value::Map({{"clanId", clan}, {"message", "Hello"}}));
  named({"GetClanDonationRequests", "RequestClanDonation"}, card);
  // Bob, who joined the clan above, asks for the card at this point, so that Ann has a donation
  // request to answer.
  named({"DonateCardToClan"},
        Value::Map({{"DonationId", bob.Payload("RequestClanDonation", card)["_id"]}, {"Amount", 1}}));
  named({"CollectAchievement"}, Json(R"({"id": "firstWin"})"));
  // The date goes out once as a number and once, for the claim below, as text.
  named({"DailyChallengesMarkAsCompleted"}, Value::Map({{"challengeId", "score3"}, {"challengeDate", Wednesday}}));
  named({"DailyChallengesClaimReward"},
        Value::Map({{"challengeId", "score3"}, {"challengeDate", std::to_string(Wednesday)}}));
  named({"EnterEvent", "UnlockEvent", "ClaimRewardByEventAndStepId"},
        Json(R"({"eventId": "weekCup", "stepIndex": 1})"));
  named({"DivisionClaimReward", "GetDivisionGroupLeaderboard"}, Json(R"({"groupId": "1", "inboxMessageId": null})"));
  named({"RemoveBadges"}, Json(R"({"badges": [{"id": "1"}]})"));

  // Pack turns the typed arguments into the Value that travels, so the mutator can twist it like
  // that of a named request.
  auto backend = [&](const auto& operation, auto... arguments) {
    samples.push_back({std::string(operation.name), operation.Pack(arguments...), services::Service::Backend});
  };
  auto chat = [&](const auto& operation, auto... arguments) {
    samples.push_back({std::string(operation.name), operation.Pack(arguments...), services::Service::Chat});
  };
  backend(op::SignInWithCustomId, "device", true);
  backend(op::SignInWithEmail, "a@b", "secret");
  // Ann's id keeps name and address unique from round to round; a fixed pair would be taken after
  // the first success. The identity in the next line follows the same rule.
  backend(op::RegisterUser, ann.Id(), ann.Id() + "@b", "secret");
  backend(op::LinkIdentity, services::IdentityProvider::Google, "local-" + ann.Id());
  backend(op::LinkCustomId, "device", false);
  backend(op::ExecuteFunction, ann.session.entity, "GetMatches", Value::Map(), false);
  backend(op::StartPurchase, "coinStore", "coinsPouch", 1u);
  backend(op::PayForPurchase, orderId, "LG", "Wallet");
  backend(op::GetLeaderboard, "SkillRating", 0, 3);
  backend(op::GetLeaderboardAround, "SkillRating", "", 3);
  backend(op::CreateTicket, ann.session.entity, Json(R"({"Version": "1", "Skill": 5, "Bot": 0})"), 1, "ladderOnline");
  backend(op::GetMatch, "ladderOnline", "match", true, true);
  chat(op::chat::Connect, ann.Id(), chatToken);
  chat(op::chat::SendUserMessage, clan, "Hello", "", "Simple");
  chat(op::chat::LoadPreviousMessages, clan, 5, true);
  chat(op::chat::BlockUser, bob.Id());
  return samples;
}

// Makes bad arguments out of good ones by walking down to one place and putting a strange value
// there or erasing its key. The seed is fixed, so each run draws the same numbers and a failure
// can be repeated with the same count.
class Mutator {
 public:
  Mutator() {
    Value deep = 1;
    // Sixty maps, one inside the other, to try code that walks down a value by recursion.
    for (int level = 0; level < 60; ++level) deep = Value::Map({{"a", deep}});
    // The values aim at different mistakes: limits of the integer types, NaN, numbers written as
    // text, paths, SQL, format strings, bytes that are no UTF-8, and sizes far beyond the usual.
    // The text with a zero byte needs its length given, since a plain literal would end at the
    // zero.
    m_strange = {Value(),
                 true,
                 0,
                 -1,
                 1,
                 std::int16_t{17},
                 INT32_MAX,
                 std::int64_t{INT64_MAX},
                 std::int64_t{INT64_MIN},
                 UINT32_MAX,
                 0.5,
                 1e300,
                 std::nan(""),
                 "",
                 " ",
                 "-1",
                 "9223372036854775807",
                 "../../x",
                 "' OR 1=1 --",
                 "%{}s",
                 "\xff\xfe",
                 std::string("a\0b", 3),
                 std::string(200, 'x'),
                 std::string(300'000, 'x'),
                 Value::Map(),
                 Value::List(),
                 Value::List({1, "a", Value()}),
                 Value::List(std::vector<Value>(2000, "a")),
                 deep};
  }

  // Gives 0 to limit - 1. The limit must not be 0, which is why Mutated looks for empty maps and
  // lists first.
  std::size_t Below(std::size_t limit) { return m_dice() % limit; }

  // One place, at any depth, is replaced or taken away.
  Value Mutated(const Value& value, bool keepKind = false) {
    // Five times in six the walk goes on inside. With keepKind a map that has entries is always
    // entered, so a packed operation keeps its outer map; the flag is not handed on, so everything
    // below may still be replaced whole.
    if (!value.Entries().empty() && (keepKind || Below(6) > 0)) {
      Value map = Value::Map(value.Entries());
      const auto& [key, inner] = value.Entries()[Below(value.Entries().size())];
      // One key in ten vanishes; otherwise the entry is set to its own mutation. With slotId
      // chosen from deckId, slotId and cardId, the 2 has no inside and becomes, say, NaN, while
      // the other two stay as they were.
      Below(10) == 0 ? map.Erase(key) : map.Set(key, Mutated(inner));
      return map;
    }
    // Works on a vector of its own. List items are replaced but not removed, so the length stays
    // the same.
    if (std::vector<Value> items = value.Items(); !items.empty() && Below(6) > 0) {
      Value& item = items[Below(items.size())];
      item = Mutated(item);
      return Value::List(items);
    }
    return m_strange[Below(m_strange.size())];
  }

 private:
  std::mt19937 m_dice{7};
  std::vector<Value> m_strange;
};

TEST(BadInput, EveryRequestAnswersAndARefusalChangesNothing) {
  Served world;
  LogLines log;
  // A connection of its own is needed: SQLite's data_version shows commits made by other
  // connections and does not move for those made through the same one.
  Database onlooker(world.StateFolder() / "state.sqlite");
  auto version = [&] { return Number(onlooker.Cell("PRAGMA data_version")); };  // moves with the server's every change
  Mutator mutator;
  Client ann;
  std::vector<Sample> samples;
  std::size_t left = 0;
  for (int count = 0; count < CountFromEnvironment("MUTATIONS", 900); ++count) {
    if (left == 0) {  // each round has a new player and another order, since one request may spoil the case of another
      samples = SamplesFor(world, ann = world.NewPlayer());
      // The round's starting count is the seed, so the order differs between rounds and is the
      // same when the test runs again.
      std::ranges::shuffle(samples, std::mt19937(static_cast<unsigned>(count)));
      left = samples.size();
    }
    // Taken from the back. The vector itself stays whole, which the check for missing samples at
    // the end relies on.
    const Sample& sample = samples[--left];
    Value arguments = mutator.Mutated(sample.arguments, sample.service.has_value());
    // Cut to 300 characters, since a strange value can be a thousand times as long.
    SCOPED_TRACE(fmt::format("{} {:.300}", sample.name, Written(arguments)));

    std::int64_t before = version();
    bool refused = false;
    if (sample.service) {
      int error = ErrorOf(ann.Send(*sample.service, sample.name, arguments));
      ASSERT_NE(error, ErrorCode::InternalError);
      refused = error != 0;
    } else {
      Value envelope = ann.Ask(sample.name, arguments);
      // Whatever the arguments, the answer must be one of these codes; a server failure has none
      // of them.
      ASSERT_THAT(Number(envelope["code"]), testing::AnyOf(200, 201, 202, 400, 402, 403, 404, 406, 409, 410, 422));
      refused = Number(envelope["code"]) >= 400 && !envelope["payload"].Find("profile");  // which gets a new stamp
    }
    // A refused request must leave the version as it was; one that succeeded may change it or not.
    ASSERT_TRUE(!refused || version() == before);
  }
  EXPECT_EQ(ann.Code("GetPlayer"), 200);
  EXPECT_THAT(log.Take(), testing::Not(testing::Contains(testing::StartsWith("E"))));
  // Looks through the last round's samples, so a named request added to the server fails here
  // until SamplesFor has a case for it.
  for (const NamedRequest& request : AllNamedRequests()) {
    EXPECT_GT(std::ranges::count(samples, request.name, &Sample::name), 0) << request.name << " has no sample";
  }
}

}  // namespace
}  // namespace server
