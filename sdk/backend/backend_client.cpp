/*
 * Sends named requests through one of two transports and repeats them after time-outs until an
 * answer, the limit of tries or a disabled client ends the loop. The two public entry points only
 * set the service label and choose the transport; Execute then wraps the retry loop and refreshes
 * the profile where a change may have been missed. The m_disabled flag is read again after the
 * waits, so disabling also stops requests under way. The static settings fall back to built-in
 * values when no core is running.
 */
#include "sdk/backend/backend_client.h"

#include "platform/base/main_queue.h"
#include "platform/services/services.h"
#include "sdk/backend/backend_transports.h"
#include "sdk/backend/http_requests.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// A refusal of this kind shows that the endpoint works.
bool IsValidRejectionCode(ResponseCode code) {
  using enum ResponseCode;
  // The range is compared by number, so any code placed between its two ends counts as a working
  // endpoint. CLIENT_DISABLED counts too, because it says nothing against the service.
  return IsSuccess(code) || (code >= INSUFFICIENT_FUNDS && code <= NOT_ACCEPTABLE) || code == CONFLICT ||
         code == GONE || code == UNPROCESSABLE_ENTITY || code == CLIENT_DISABLED;
}

// Null while there is no core or no game data; the time-outs below then use their fixed numbers.
const GeneralGameData* LoadedGeneralData() {
  const GameData* data = Core::Instance() ? Core::Instance()->GameData() : nullptr;
  return data ? &data->general : nullptr;
}

}  // namespace

BackendClient::BackendClient(Core& core)
    : m_core(core),
      m_parameters(std::make_unique<BackendParameters>()),
      m_scripts(std::make_unique<BackendPlayFabClient>(core)),
      m_functions(std::make_unique<BackendPlayFabFunction>(core)),
      m_http(std::make_unique<HttpRequests>(core.Services().Http())) {}

// Runs before the members are destroyed, so the transports still exist while the lifetime ends.
BackendClient::~BackendClient() { EndLifetime(); }

BackendClient* BackendClient::GetInstance() { return Core::Instance() ? Core::Instance()->BackendClient() : nullptr; }

// The labels look swapped, but logs and the endpoint events are known by them.
Task<CloudScriptResult> BackendClient::ExecuteCloudScript(CloudScriptRequest request) {
  request.service = "Azure";
  return Execute(*m_scripts, std::move(request));
}

Task<CloudScriptResult> BackendClient::ExecuteFunction(CloudScriptRequest request) {
  request.service = "CloudScript";
  return Execute(*m_functions, std::move(request));
}

// What the player has done already, as he sees it, waits for the link, however long that takes.
Task<CloudScriptResult> BackendClient::ExecuteWithPatience(CloudScriptRequest request) {
  // Each round is a full retry loop whose count starts at 1 again, so the delays also start short
  // again. The request is copied each time because the next round needs it whole.
  while (true) {
    CloudScriptResult answer = co_await ExecuteCloudScript(request);
    if (answer.code != ResponseCode::REQUEST_TIMEOUT || m_disabled) co_return answer;
  }
}

// Another program of the player may be why he is refused, and a request that was given up may have arrived: only the
// profile tells.
Task<CloudScriptResult> BackendClient::Execute(BackendTransport& transport, CloudScriptRequest request) {
  CloudScriptResult result = co_await ExecuteUntilAnswered(transport, request);
  const bool mayHaveMissedChange = request.updatePlayerProfile && result.userProfile.IsNone();
  // The core is checked through Instance because it may have gone during the wait, and m_core is a
  // plain reference. The refresh is awaited, so the caller gets the result only after it.
  if (mayHaveMissedChange && !m_disabled && Core::Instance()) co_await m_core.User()->RefreshProfileAsync();
  co_return result;
}

Task<CloudScriptResult> BackendClient::ExecuteUntilAnswered(BackendTransport& transport, CloudScriptRequest request) {
  const bool isCritical = request.transaction.isCritical;
  for (std::int32_t tries = 1; !m_disabled; ++tries) {
    CloudScriptResult result;
    try {
      result = co_await transport.ExecuteRequest(request);
    } catch (const std::exception&) {
      // An error that arrives after the core has gone becomes an ordinary answer; with a running
      // core it goes on to the caller.
      if (Core::Instance()) throw;
      co_return CloudScriptResult{.code = ResponseCode::UNKNOWN, .message = "No core instance"};
    }
    CommunicationResult.Raise(request.service, request.functionName, IsValidRejectionCode(result.code), isCritical);
    // Disabling wins over an answer that has just arrived: the caller gets CLIENT_DISABLED even if
    // the try succeeded.
    if (m_disabled) break;
    if (result.code != ResponseCode::REQUEST_TIMEOUT) co_return result;
    // Only time-outs get here. The first try counts, so with maxRetries 3 the third time-out is
    // final. A critical request has no such limit, but triesOnce ends even that one after its
    // first try.
    if (request.transaction.triesOnce || (tries >= m_parameters->maxRetries && !isCritical)) {
      m_core.InvokeEndpointTimeout(request.service, request.functionName);
      co_return result;
    }
    co_await base::MainQueue::Delay(CalculateRetryDelayMs(tries));
    Logger::Log("Retrying  + {} ; {}", request.service, request.functionName);
  }
  co_return CloudScriptResult{.code = ResponseCode::CLIENT_DISABLED, .message = "Backend client disabled"};
}

void BackendClient::SetParameters(const BackendParameters& parameters) { *m_parameters = parameters; }

const BackendParameters& BackendClient::Parameters() {
  static constexpr BackendParameters DefaultParameters;
  return GetInstance() ? *GetInstance()->m_parameters : DefaultParameters;
}

std::int32_t BackendClient::CalculateRetryDelayMs(std::int32_t tries) {
  const BackendParameters& parameters = Parameters();
  // With a base of 500 and a maximum of 3000 the waits are 500, 1000, 2000 and then 3000. The
  // clamp keeps the shift between 0 and 30, within an int, however many tries a critical request
  // makes.
  auto delay = parameters.requestRetryDelay * (1 << (std::clamp(tries, 1, 31) - 1));
  return static_cast<std::int32_t>(std::max<std::int64_t>(0, std::min(delay, parameters.maxRetryDelay).count()));
}

std::int32_t BackendClient::GetDefaultTimeout() {
  return LoadedGeneralData() ? LoadedGeneralData()->defaultTimeout : 2000;
}

std::int32_t BackendClient::GetLongTimeut() { return LoadedGeneralData() ? LoadedGeneralData()->longTimeout : 5000; }

std::string BackendClient::GenerateKey(std::string_view service, std::string_view endpoint) {
  return fmt::format("{}_{}", service, endpoint);
}

bool BackendClient::OfflineMode() const { return m_core.Config().offlineMode; }

}  // namespace Kalvon::SDK
