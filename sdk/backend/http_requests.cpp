/*
 * Sends JSON requests and repeats those that fail, up to a limit. The get, post, put and delete
 * methods pass through HttpJsonAsync, which calls Attempt for each try; Attempt turns the outcome
 * into an HttpResult and keeps m_status up to date. Between tries the request stays the same
 * except for a time-out that may grow, and the wait is shortened by the time the try took.
 * BackendClientHttpPost puts a callback on a single try.
 */
#include "sdk/backend/http_requests.h"

#include "platform/base/clock.h"
#include "platform/base/main_queue.h"
#include "platform/base/text.h"
#include "platform/services/http.h"
#include "sdk/backend/backend_client.h"
#include "sdk/backend/request_log.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/general_game_data.h"

namespace Kalvon::SDK {
namespace {

// Says why the request is sent again. After an answer or a time-out the next attempt gets the long time-out.
void PrepareNextAttempt(services::HttpRequest& request, const HttpResult& failed) {
  if (!failed.HasHTTPStatus()) {
    Logger::Log("Unknown error for {}", request.address);
    return;
  }
  std::string method = MethodName(request.method);
  // A time-out that is already as long or longer is kept, so a caller's own generous limit is not
  // cut down.
  bool raise = request.timeoutMs < BackendClient::GetLongTimeut();
  if (raise) request.timeoutMs = BackendClient::GetLongTimeut();
  if (failed.statusCode == 408) {
    Logger::LogWarning("{} request to {} had a timeout{}", method, request.address,
                       raise ? ", retrying with a higher timeout" : "");
  } else if (raise) {
    Logger::Log("{} {} failed, increasing timeout with a higher timeout\n{}", method, request.address, failed.response);
  } else {
    Logger::Log("{} request to {} failed\n{}", method, request.address, failed.response);
  }
}

}  // namespace

std::string MethodName(services::HttpMethod method) { return base::ToUpper(base::NameOf(method)); }

Task<HttpResult> HttpRequests::HttpJsonAsync(std::string url, HttpHeaders headers, Content content,
                                             services::HttpMethod method, Limit tries, Limit timeoutMs) {
  // With a limit of 0 or less the loop is skipped and the "Error" result comes back without a
  // request.
  const std::int32_t maxTries = tries.value_or(BackendClient::Parameters().maxRetries);
  // The url is copied and not moved, as the log lines in the loop still need it.
  services::HttpRequest request{method, url, std::move(headers), std::move(content),
                                timeoutMs.value_or(BackendClient::GetDefaultTimeout())};
  for (std::int32_t n = 1; n <= maxTries; ++n) {
    std::int64_t start = base::SteadyNow();
    HttpResult result = co_await Attempt(request);
    if (result.success || result.statusCode == 422) co_return result;
    if (result.statusCode == 401 || result.statusCode == 404) {
      Logger::LogError("{} {} failed with status: {}", MethodName(method), url,
                       services::HttpStatusName(result.statusCode));
      co_return result;
    }
    PrepareNextAttempt(request, result);
    if (n == maxTries) break;

    std::int64_t elapsed = base::SteadyNow() - start;
    std::int64_t required = BackendClient::CalculateRetryDelayMs(n);
    // The delay counts from the start of the attempt: with 2000 required, an attempt that took 500
    // leaves 1500 to wait, and one that took 3000 leaves none.
    std::int64_t pending = std::max<std::int64_t>(0, required - elapsed);
    Logger::Log("Retrying n:{} [{}] timeSinceRequest {}ms required delay: {} pending delay: {}ms", n, url, elapsed,
                required, pending);
    if (pending > 0) co_await base::MainQueue::Delay(pending);
  }
  // The status and text of the last failure are not passed on; statusCode is 0 here.
  co_return HttpResult{.response = "Error"};
}

Task<HttpResult> HttpRequests::Attempt(services::HttpRequest request) {
  services::HttpAnswer answer = co_await m_client.Send(request);
  // Set before the checks, so each early return leaves Error and just a 2xx answer changes it to
  // Connected. When requests overlap, the one answered last decides.
  m_status = EStatus::Error;
  if (answer.outcome == services::HttpOutcome::TimedOut) co_return HttpResult{false, answer.message, 408};
  if (answer.outcome == services::HttpOutcome::Failed) {
    Logger::LogWarning("Exception while executing http request...\n{}", answer.message);
    co_return HttpResult{};
  }
  // Requests can be made before there is a core, so the pointer is tested before its config is
  // read.
  if (Core* core = Core::Instance(); core && core->Config().logBackendClientToFile) LogToFile(*core, request, answer);
  if (answer.status < 200 || answer.status > 299) {
    co_return HttpResult{false, fmt::format("{}\n{}\n{}", answer.statusName, answer.reasonPhrase, answer.BodyText()),
                         answer.status};
  }
  m_status = EStatus::Connected;
  co_return HttpResult{true, std::string(answer.BodyText()), answer.status};
}

Task<HttpResult> HttpRequests::HttpGetAsync(std::string url, Limit tries, Limit timeoutMs) {
  return HttpJsonAsync(std::move(url), {}, {}, services::HttpMethod::Get, tries, timeoutMs);
}

Task<HttpResult> HttpRequests::HttpPostJsonAsync(std::string url, Content content, Limit tries, Limit timeoutMs) {
  return HttpJsonAsync(std::move(url), {}, std::move(content), services::HttpMethod::Post, tries, timeoutMs);
}

Task<HttpResult> HttpRequests::HttpPutJsonAsync(std::string url, Content content, Limit tries, Limit timeoutMs) {
  return HttpJsonAsync(std::move(url), {}, std::move(content), services::HttpMethod::Put, tries, timeoutMs);
}

Task<HttpResult> HttpRequests::HttpDeleteJsonAsync(std::string url, Content content, Limit tries) {
  return HttpJsonAsync(std::move(url), {}, std::move(content), services::HttpMethod::Delete, tries);
}

void BackendClientHttpPost::HttpPostAction(std::string url, HttpHeaders header, std::string body,
                                           std::function<void(bool)> resultCallback) {
  Task<HttpResult> post =
      m_requests.HttpJsonAsync(std::move(url), std::move(header), std::move(body), services::HttpMethod::Post, 1, 3000);
  // Report takes the task and the callback by value, since both are needed after this call has
  // returned.
  base::Detach(Report(post, std::move(resultCallback)));
}

Task<> BackendClientHttpPost::Report(Task<HttpResult> post, std::function<void(bool)> resultCallback) {
  HttpResult result = co_await post;
  resultCallback(result.success);
}

}  // namespace Kalvon::SDK
