/*
 * Checks how log events are gathered into batches, posted, kept after a failure and sent again.
 * The Collector plays the receiving side: its Post component stores each body and keeps the
 * callback, so a test decides by calling answer when a post ends and whether it succeeded. Until
 * then the client counts the post as under way and starts no other. The last test puts the same
 * component into a running core to see what its events carry.
 */
#include <gmock/gmock.h>

#include "platform/base/json_tools.h"
#include "sdk/core/splunk_client.h"
#include "sdk/gamedata/error_codes.h"
#include "sdk/user/user.h"
#include "support/json_text.h"
#include "support/started_game.h"

namespace Kalvon::SDK {
namespace {

using base::Logger;
using testing::ElementsAre;

struct Collector {
  // Refers to the collector without owning it, so the collector must outlive the client that owns
  // this component.
  struct Post : HttpCommsComponent {
    explicit Post(Collector& owner) : collector(owner) {}
    void HttpPostAction(std::string, HttpHeaders, std::string body, std::function<void(bool)> callback) override {
      collector.batches.push_back(Json(body));
      collector.answer = std::move(callback);
    }
    Collector& collector;
  };

  // Needs at least one batch. Gives one text per event in order, empty where the event has no such
  // value, so positions can be compared across keys.
  std::vector<std::string> InLastBatch(std::string_view key) const {
    std::vector<std::string> values;
    for (const Value& event : batches.back().Items()) values.push_back(base::TextOf(event["event"][key]));
    return values;
  }

  std::vector<Value> batches;
  std::function<void(bool)> answer;
};

// As a base class the Collector is built before the shipper and destroyed after it, as Post
// requires.
struct LogShipping : testing::Test, Collector {
  SplunkClient shipper{std::make_unique<Post>(*this), "Test", "token", "https://logs.example"};
};

TEST_F(LogShipping, SendsAFailedBatchAgainInFrontAndUnchanged) {
  shipper.SendLogs(true);
  EXPECT_TRUE(batches.empty());

  shipper.SetTempEventData("OpponentId", "rival");
  Logger::Log("one");
  // The field is attached when an event is logged, not when it is sent: "one" keeps "rival"
  // although the field is cleared before the first send.
  shipper.SetTempEventData("OpponentId", {});
  shipper.SendLogs(true);
  Logger::LogException(ErrorCodesCore::TestError, std::make_exception_ptr(std::runtime_error("why")), "two");
  shipper.SendLogs(true);
  EXPECT_EQ(batches.size(), 1u);  // one post at a time

  answer(false);
  // Changes only events that have not been posted yet. "one" was in the failed batch and goes out
  // as it was, also keeping its IsPeriodic of True, while the two later events get "Late" and
  // False.
  shipper.UpdateNotSentLogs("Late", 1);
  shipper.SendLogs(false);
  EXPECT_THAT(InLastBatch("message"), ElementsAre("one", "two", "Error while sending splunk logs: HttpPost failed"));
  EXPECT_THAT(InLastBatch("severity"), ElementsAre("info", "error", "error"));
  EXPECT_THAT(InLastBatch("ErrorCode"), ElementsAre("", "CORE_022", ""));
  EXPECT_THAT(InLastBatch("OpponentId"), ElementsAre("rival", "", ""));
  EXPECT_THAT(InLastBatch("Late"), ElementsAre("", "1", "1"));
  EXPECT_THAT(InLastBatch("IsPeriodic"), ElementsAre("True", "False", "False"));

  answer(true);
  // The successful batch is gone and nothing new was logged, so no third post follows.
  shipper.SendLogs(true);
  EXPECT_EQ(batches.size(), 2u);
}

TEST_F(LogShipping, KeepsTheNewestWhileTheCollectorIsDown) {
  for (int round = 0; round < 2; ++round) {
    // The 1500 events of the failed first round and the 1500 of the second exceed the limit, so
    // the oldest are dropped and "1-1499" stays last.
    for (int i = 0; i < 1500; ++i) Logger::Log("{}-{}", round, i);
    shipper.SendLogs(true);
    answer(false);
  }
  std::vector<std::string> messages = InLastBatch("message");
  EXPECT_EQ(messages.size(), SplunkClient::MostEventsKept);
  EXPECT_EQ(messages.back(), "1-1499");
}

TEST(CoreLogShipping, NamesThePlayerButNoSecretAndEndsWithTheCore) {
  Collector collector;
  StartedGame game(
      {.settings = Json(R"({"splunktoken": "log-token", "splunkurl": "https://monitor.invalid/"})"), .start = false});
  game.Launch();
  // Stops once the core has its log client, so that the component can be exchanged early in the
  // start.
  game.RunUntil([&] { return Core::Instance() && game->SplunkClient(); });
  game->SplunkClient()->SetHttpComponent(std::make_unique<Collector::Post>(collector));
  game.RunUntil([&] { return !collector.batches.empty(); });
  EXPECT_EQ(collector.InLastBatch("PlayFabId").back(), game.User().PlayFabId());
  for (const std::string& secret : {std::string("log-token"), game->Device().id}) {
    EXPECT_THAT(base::WriteJson(collector.batches[0]), testing::Not(testing::HasSubstr(secret)));
  }

  // Ends the open post; while it was pending, the shutdown messages could not be posted.
  collector.answer(true);
  game.Stop();
  EXPECT_THAT(collector.InLastBatch("message"), testing::Contains("[CORE STATUS] 100% Shutdown_End"));
}

}  // namespace
}  // namespace Kalvon::SDK
