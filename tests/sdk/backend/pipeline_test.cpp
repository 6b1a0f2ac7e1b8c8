/*
 * Sends requests through the BackendClient of a started game while ScriptedAnswers decides how the
 * server replies. The tests set an answer by function name where they need one, await the request
 * on the game, and then look at the response code, the recorded calls, the events or the log. The
 * game's clock carries the waits between tries, so a test that doesn't await has to run the game
 * itself.
 */
#include <gtest/gtest.h>

#include "platform/base/file.h"
#include "platform/services/http.h"
#include "sdk/backend/backend_client.h"
#include "sdk/backend/http_requests.h"
#include "sdk/core/core_config.h"
#include "sdk/user/user.h"
#include "support/json_text.h"
#include "support/scripted_answers.h"
#include "support/started_game.h"

namespace Kalvon::SDK {
namespace {

struct Pipeline : testing::Test {
  // With critical set, a lost link is tried beyond the six times after which an ordinary request
  // gives up.
  Task<CloudScriptResult> Send(bool critical = false) {
    return game->BackendClient()->GetExperimentVariants(Transaction("test", critical));
  }
  std::size_t Tries() { return server.Calls(Name).size(); }
  // Takes the errors that the provoked failures have logged. A test that cares about them takes
  // them itself before this.
  void TearDown() override { game.TakeErrors(); }

  static constexpr const char* Name = "ExperimentVariants";
  StartedGame game;
  // Must stay below game: it is built from it and has to be destroyed first.
  ScriptedAnswers server{game};
};

TEST_F(Pipeline, ALostLinkIsTriedSixTimesWithDoublingWaitsAndThenReported) {
  std::vector<std::string> reported;
  auto watch = game->OnEndpointTimeout.Add([&](auto& service, auto& name) { reported.push_back(service + name); });
  server.Fail(Name, services::ErrorCode::ConnectionError);

  EXPECT_EQ(game.Await(Send()).code, ResponseCode::REQUEST_TIMEOUT);
  const auto& calls = server.Calls(Name);
  ASSERT_EQ(calls.size(), 6u);
  // The shift gives 500, 1000, 2000 and 4000 ms. Six calls have a fifth gap, which isn't checked;
  // by the times listed in the critical test it stays at 4000.
  for (int i = 0; i < 4; ++i) EXPECT_NEAR(calls[i + 1].time - calls[i].time, 500 << i, 150);
  // One report for the whole request, not one for each try.
  EXPECT_EQ(reported, std::vector<std::string>{"AzureExperimentVariants"});
}

TEST_F(Pipeline, OnlyTimeOutsAreTriedAgain) {
  std::optional<bool> healthy;
  auto watch = game->BackendClient()->CommunicationResult.Add([&](auto&, auto& name, bool result, bool) {
    if (name == Name) healthy = result;
  });
  auto expect = [&](ResponseCode code, bool isHealthy) {
    // Sent as critical, the kind that is tried longest, so a single call shows that the code
    // itself ended the request.
    EXPECT_EQ(game.Await(Send(true)).code, code);
    EXPECT_EQ(Tries(), 1u);
    EXPECT_EQ(healthy, isHealthy) << NameOf(code);
    server.ForgetCalls();
  };
  // A 409 counts as healthy because the server did answer, if with a refusal. A 500, a failed call
  // and a script error all count as unhealthy.
  server.Envelope(Name, R"({"code": 409})");
  expect(ResponseCode::CONFLICT, true);
  server.Envelope(Name, R"({"code": 500})");
  expect(ResponseCode::INTERNAL_ERROR, false);
  server.Fail(Name, services::ErrorCode::InternalError);
  expect(ResponseCode::SERVICE_ERROR, false);
  server.Answer(Name, services::Execution{"", services::ScriptError{"InternalError", "", ""}});
  expect(ResponseCode::SERVICE_ERROR, false);

  // An envelope that is a list has no code to give, and the error comes out of the await.
  server.Envelope(Name, "[]");
  EXPECT_THROW(game.Await(Send()), std::runtime_error);
}

TEST_F(Pipeline, ACriticalRequestGoesOnAndItsEndpointCountsAsDownAfterTenSeconds) {
  int failures = 0;
  auto watch = game->OnEndpointFailedEvent.Add([&](auto&, auto&) { ++failures; });
  // The second run shows that the success also reset the ten seconds: if they were still counted
  // from the first run, failures would turn up before its first check.
  for (int run = 0; run < 2; ++run) {  // a success ends the run
    failures = 0;
    server.Fail(Name, services::ErrorCode::ConnectionError);
    Task<CloudScriptResult> request = Send(true);
    game.Run(10'000);  // tries at 0, 0.5, 1.5, 3.5, 7.5, 11.5 and 15.5 seconds
    EXPECT_EQ(failures, 0);
    game.Run(7'000);
    // The two tries after the ten seconds, at 11.5 and 15.5, each report a failure.
    EXPECT_EQ(failures, 2);
    server.Pass(Name);
    EXPECT_TRUE(game.Await(request).Succeeded());
  }
}

TEST_F(Pipeline, ADisabledClientWithholdsEvenAnAnswerThatWasUnderWay) {
  // Not awaited yet, so the client is disabled while the answer is still on its way. The one try
  // counted at the end is this request's; the critical one never gets to the server.
  Task<CloudScriptResult> underWay = Send();
  game->BackendClient()->Disable(true);
  EXPECT_EQ(game.Await(underWay).code, ResponseCode::CLIENT_DISABLED);
  EXPECT_EQ(game.Await(Send(true)).code, ResponseCode::CLIENT_DISABLED);
  EXPECT_EQ(Tries(), 1u);
}

TEST_F(Pipeline, AnEndedSessionRenewsItselfOnBothRoutesButOnlyOncePerTry) {
  game.User().ChangeSessionTickets();
  EXPECT_TRUE(game.Await(Send()).Succeeded());
  // The tickets are changed again because the first request has already renewed them.
  game.User().ChangeSessionTickets();
  EXPECT_TRUE(game.Await(game->BackendClient()->GetInboxMessages({})).success);
  EXPECT_EQ(game.TakeErrors(), std::vector<std::string>());

  server.ForgetCalls();
  // Here the ticket is refused even after the renewal: the first call and one more make two, and
  // then the request gives up.
  server.Fail(Name, services::ErrorCode::InvalidSessionTicket);
  EXPECT_EQ(game.Await(Send()).code, ResponseCode::SERVICE_ERROR);
  EXPECT_EQ(Tries(), 2u);
}

TEST_F(Pipeline, ABanInAnAnswerReachesThePlayer) {
  server.Fail(Name, services::ErrorCode::AccountBanned, {{"Cheating", {"Indefinite"}}});
  EXPECT_EQ(game.Await(Send()).code, ResponseCode::SERVICE_ERROR);
  EXPECT_TRUE(game.User().AccountIsBanned());
}

TEST_F(Pipeline, TheFailRateKeepsRequestsFromTheServer) {
  game->Config().remoteFunctionFailRate = 100;
  CloudScriptResult result = game.Await(Send());
  EXPECT_EQ(result.message, "httpStatus:  PlayFabMessage: SDK Test error");
  EXPECT_EQ(Tries(), 0u);
}

TEST_F(Pipeline, ARequestEndsWithItsProfileAppliedAndItsParameterUntouched) {
  Value customData = Json(R"({"favTeam": "owls"})");
  EXPECT_TRUE(game.Await(game->BackendClient()->SetCustomData(customData, {})).Succeeded());
  EXPECT_EQ(game.User().GetCustomData("favTeam").As<std::string>(), "owls");
  // The client adds fields such as requestId to what it sends. They must not show up in the
  // caller's value.
  EXPECT_EQ(base::WriteJson(customData), R"({"favTeam":"owls"})");
}

TEST_F(Pipeline, SecretsAndRecordingsReachNeitherTheLogNorItsFiles) {
  game->Config().logBackendClientToFile = true;
  BackendClient& client = *game->BackendClient();
  server.Envelope("verifyValidationCode", R"({"payload": {"secret": "SECRET"}})");
  game.Await(client.VerifyValidationCode(987654, {}));
  game.Await(client.CheckAppRequests("SECRET", {}));
  game.Await(client.Http().HttpJsonAsync("https://monitor.invalid/a/b?c", {{"Authorization", "SECRET"}}, "{}",
                                         services::HttpMethod::Post));
  std::string chatToken = game.Await(client.GetChatAccessToken({})).data.value();
  // In base64, 300 zero bytes become 400 times the letter A, so the run of A's searched for below
  // would betray the recording.
  client.UploadMatchReplay(std::string(300, '\0'), "match", {});
  // The upload isn't awaited, so the game needs time to finish it and write its file.
  game.Run(200);

  std::string written = game.TakeLog(), names;
  for (const auto& file : std::filesystem::directory_iterator(game->ProfileFolder() / "logBackend")) {
    written += base::ReadFile(file).value();
    names += file.path().filename().string();
  }
  // In the last name the slashes of /a/b have become underscores, and digits follow the b at once,
  // so the query is left out.
  for (const char* name :
       {"LOG_HTTP_Azure_CheckAppRequests2026", "LOG_HTTP_CloudScript_SaveReplay", "LOG_HTTP_POST__a_b2"}) {
    EXPECT_NE(names.find(name), names.npos) << name;
  }
  for (const char* secret : {"SECRET", "987654", "AAAAAAAA", chatToken.c_str()}) {
    EXPECT_EQ(written.find(secret), written.npos) << secret;
  }
}

TEST_F(Pipeline, ARequestThatIsWaitingEndsWithTheCore) {
  server.Fail(Name, services::ErrorCode::ConnectionError);
  Task<CloudScriptResult> request = Send(true);
  game.Run(100);
  // The request is in the 500 ms wait after its first try. It must be done as soon as Stop
  // returns, without another run of the game.
  game.Stop();
  EXPECT_TRUE(request.Done());
}

}  // namespace
}  // namespace Kalvon::SDK
