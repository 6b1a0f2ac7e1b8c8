/*
 * Runs HttpGetAsync against a scripted web server and a clock moved by hand, so the waits between
 * tries take no real time. Each row lists the statuses to answer with, and the loop checks the
 * result, the timeout sent with each try and the total wait.
 */
#include "sdk/backend/http_requests.h"

#include <gtest/gtest.h>

#include "platform/base/clock.h"
#include "platform/base/logger.h"
#include "platform/base/main_queue.h"
#include "platform/services/http.h"

namespace Kalvon::SDK {
namespace {

constexpr int TimedOut = -1, Unreachable = 0;

// Answers with these statuses, the last one again and again.
struct WebServer : services::IHttpClient {
  explicit WebServer(std::vector<int> answers) : statuses(std::move(answers)) {}

  Task<services::HttpAnswer> Send(services::HttpRequest request) override {
    // The size of timeouts is the number of earlier calls, so it must be read before the push
    // below. With {503, 422} the calls get 503, 422, 422 and so on. An empty list would make
    // size() - 1 wrap around.
    int status = statuses[std::min(timeouts.size(), statuses.size() - 1)];
    timeouts.push_back(request.timeoutMs);
    services::HttpAnswer answer;
    if (status == TimedOut) answer.outcome = services::HttpOutcome::TimedOut;
    if (status > 0) answer = {services::HttpOutcome::Answered, status, "Name", "Phrase", {std::byte{'b'}}, ""};
    co_return answer;
  }

  std::vector<int> statuses;
  std::vector<int> timeouts;
};

TEST(HttpRequests, TriesAgainWithGrowingWaitsUnlessTheAnswerIsFinal) {
  struct Case {
    std::vector<int> statuses;
    std::string response;
    int statusCode;
    std::vector<int> timeouts;
    std::int64_t waited;
  };
  // Waits double from 500: the row with two failures waits 500 + 1000 = 1500, and 302 uses up five
  // tries with 500 + 1000 + 2000 + 4000 = 7500. An unreachable server leaves the next timeout at
  // 2000, while a time-out or an answer raises it to 5000.
  const Case cases[] = {
      {{204}, "b", 204, {2000}, 0},
      {{404}, "Name\nPhrase\nb", 404, {2000}, 0},
      {{401}, "Name\nPhrase\nb", 401, {2000}, 0},
      {{503, 422}, "Name\nPhrase\nb", 422, {2000, 5000}, 500},
      {{Unreachable, TimedOut, 200}, "b", 200, {2000, 2000, 5000}, 1500},
      {{302}, "Error", 0, {2000, 5000, 5000, 5000, 5000}, 7500},
  };
  base::ManualClock clock;
  base::LogListener quiet([](auto&) {});
  for (const Case& c : cases) {
    SCOPED_TRACE(c.statuses.front());
    WebServer server(c.statuses);
    HttpRequests http(server);
    std::int64_t start = base::SteadyNow();
    base::MainQueue::Run(start);
    Task<HttpResult> request = http.HttpGetAsync("https://host.invalid/");
    while (!request.Done()) {
      // The expected waits are multiples of 100, so these steps hit them exactly.
      clock.Advance(100);
      base::MainQueue::Run(base::SteadyNow());
    }
    HttpResult result = request.Result();
    EXPECT_EQ(result.success, c.response == "b");
    EXPECT_EQ(result.response, c.response);
    EXPECT_EQ(result.statusCode, c.statusCode);
    EXPECT_EQ(server.timeouts, c.timeouts);
    EXPECT_EQ(base::SteadyNow() - start, c.waited);
    EXPECT_EQ(http.Status(), result.success ? HttpRequests::EStatus::Connected : HttpRequests::EStatus::Error);
  }
}

}  // namespace
}  // namespace Kalvon::SDK
