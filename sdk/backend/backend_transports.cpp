/*
 * Takes a named request from the first check to a finished result. ExecuteRequest is the path that
 * both transports share: it answers offline, or checks the account, makes the call and looks for
 * errors, then lets TakeAnswer read the envelope and hand a new profile to the client. The
 * subclasses supply only Call, which sends the request, and LogText, which words the log entries.
 * An error that ends the session leads to one new sign-in and a second try; other errors are
 * logged and returned as a result.
 */
#include "sdk/backend/backend_transports.h"

#include "platform/base/chance.h"
#include "platform/base/dictionary_tools.h"
#include "platform/base/main_queue.h"
#include "platform/base/text.h"
#include "platform/services/services.h"
#include "sdk/backend/backend_client.h"
#include "sdk/backend/envelope.h"
#include "sdk/backend/request_log.h"
#include "sdk/backend/service_errors.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/version_handler.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// The service's codes for a session, ticket or token that is unknown, expired or revoked.
constexpr int SignInErrors[] = {1043, 1074, 1100, 1153, 1243, 1328, 1335, 1336, 1337};

// A copy: the parameter may be a map that its owner goes on using, like the player's custom data. By the id the server
// knows a request that is repeated because its answer was lost.
Value SentArgument(const CloudScriptRequest& request) {
  Value argument = base::MergeDictionary({}, request.functionparameter);
  argument.Set("requestId", request.transaction.id);
  return argument;
}

}  // namespace

BackendTransport::BackendTransport(Core& core) : m_core(core), m_randomizer(base::Chance{}()) {}

Task<CloudScriptResult> BackendTransport::ExecuteRequest(CloudScriptRequest request) {
  // Comes before the account check, so an offline answer does not depend on who is signed in.
  if (m_core.Config().offlineMode) co_return AnswerOffline(request);

  // One renewal only: an error that outlives a new sign-in would otherwise be sent for ever.
  for (bool mayRenew = true;; mayRenew = false) {
    // Checked on each turn and not once before the loop: the sign-in between two tries is awaited,
    // and another account may be signed in when it ends. The second try would then act for the
    // wrong player.
    if (!m_core.User()->ActsFor(request.transaction.account)) {
      co_return CloudScriptResult{.code = ResponseCode::NOT_ALLOWED,
                                  .message = "Unable to do this while another account is signed in"};
    }
    CallOutcome outcome = co_await CallOrFail(request);
    if (m_core.Config().logBackendClientToFile) LogToFile(m_core, request, outcome);

    std::string description;
    if (!PlayFabErrorHandler::CheckCloudScriptResultForErrors(outcome, description)) {
      co_return co_await TakeAnswer(std::move(request), std::move(outcome.Result().returnText));
    }
    // A call can go through and its result still count as an error. There is no service error
    // then, so nothing is renewed and GenerateErrorResult gets null. Otherwise the pointer leads
    // into outcome, which has to live until the end of this turn.
    const services::ServiceError* error = outcome.Ok() ? nullptr : &outcome.Error();
    if (error && mayRenew) {
      bool renewed = co_await BackendPlayFabClient::CheckAuth(*error);
      if (renewed && !m_core.User()->AccountIsBanned()) {
        if (std::string text = LogText(Moment::Renewed, request); !text.empty()) Logger::Log("{}", text);
        // Goes through the loop's step, which clears mayRenew. With code 1100 on both tries, the
        // first leads to a sign-in and the second falls through to the error result, so a request
        // is called twice at most.
        continue;
      }
    }
    CloudScriptResult result = GenerateErrorResult(request, error);
    Logger::LogError({.context = &request.transaction, .requestId = request.transaction.id}, "{} \n{}\n{}",
                     LogText(Moment::Failed, request), result.ToBasicLog(), description);
    co_return result;
  }
}

CloudScriptResult BackendTransport::AnswerOffline(const CloudScriptRequest& request) const {
  if (!request.offlineModeResult) {
    services::ServiceError error = services::MakeError(
        services::ErrorCode::WrongState,  // no time-out: a critical request would repeat that for ever
        "Missing handler for offline response in ExecuteCloudscriptResult functionName: " + request.functionName);
    Logger::LogError("{}", error.message);
    return GenerateErrorResult(request, &error);
  }
  // The request brings its own answer. TakeAnswer is not run, so no profile is updated here, even
  // if updatePlayerProfile is set.
  CloudScriptResult result{.payload = *request.offlineModeResult};
  if (std::string text = LogText(Moment::Offline, request); !text.empty()) {
    Logger::Log("{} result: {}", text, result.ToBasicLog());
  }
  return result;
}

// Takes the request by value: Call gets it by reference, and the copy in this frame lives for as
// long as the call is awaited.
Task<BackendTransport::CallOutcome> BackendTransport::CallOrFail(CloudScriptRequest request) {
  base::LogDetails details{.payload = request.GetParameters(), .requestId = request.transaction.id};
  Logger::Log(details, "{}", LogText(Moment::Sending, request));
  // The draw runs from 0 to 99, both included. A rate of 0 therefore never fails a request, 100
  // fails each one, and 25 fails the draws 0 to 24, a quarter of them.
  bool fail = std::uniform_int_distribution(0, 99)(m_randomizer) < m_core.Config().remoteFunctionFailRate;
  if (!fail) co_return co_await Call(request);

  Logger::Log(details, "Debug failrate triggered abort for cloudscript");
  co_await base::MainQueue::Delay(1000);
  co_return services::MakeError(services::ErrorCode::ConnectionError, "SDK Test error");
}

Task<CloudScriptResult> BackendTransport::TakeAnswer(CloudScriptRequest request, std::string returnText) {
  CloudScriptResult result = BuildCloudScriptFromPlayFabResult(std::move(returnText), request);
  base::LogDetails details{.requestId = request.transaction.id};
  if (request.updatePlayerProfile && !result.userProfile.IsNone()) {
    // Awaited before the result is returned, so a caller that resumes finds the update of the user
    // data finished. The profile is taken even from an answer that did not succeed; only the
    // complaint about a missing one is limited to successes.
    co_await m_core.BackendClient()->UpdateUserData(result.userProfile);
  } else if (request.updatePlayerProfile && result.Succeeded()) {
    Logger::LogError(details, "Couldn't get profile status from response of functionname: {}",
                     LogText(Moment::ProfileMissing, request));
  }
  if (!result.Succeeded()) {
    Logger::LogError(details, "{} result: {}", LogText(Moment::Refused, request), result.ToBasicLog());
  }
  co_return result;
}

Task<BackendTransport::CallOutcome> BackendPlayFabClient::Call(const CloudScriptRequest& request) {
  Value argument = SentArgument(request);
  argument.Set("sdkBuild", VersionHandler::SdkBuildNumber);
  return m_core.Services().Functions().ExecuteScript(std::string(base::Trim(request.functionName)), argument,
                                                     m_core.Config().sendCloudscriptEvents);
}

std::string BackendPlayFabClient::LogText(Moment moment, const CloudScriptRequest& request) const {
  switch (moment) {
    case Moment::Sending:
      return fmt::format("Executing cloud script [{}]", request.ToString());
    case Moment::Renewed:
      return " CheckAuth :  functionName " + request.functionName;
    case Moment::ProfileMissing:
      return request.ToString();
    case Moment::Refused:
      return "Cloudscript request failed: " + request.ToString();
    case Moment::Failed:
      return "Error while executing cloudscript " + request.ToString();
    case Moment::Offline:
      // Gives the empty text, so AnswerOffline writes no entry for a cloud script that has its
      // offline result.
      break;
  }
  return {};
}

Task<std::optional<std::vector<services::Segment>>> BackendPlayFabClient::GetSegmentsAsync() {
  Logger::Log("GetPlayerSegmentsAsync");
  auto segments = co_await m_core.Services().Players().GetSegments();
  std::string description = "GetSegmentsAsync: ";
  // The check answers true when there is an error. An empty list is thus a real answer, and only
  // none means that the request failed.
  if (!PlayFabErrorHandler::CheckPlayFabErrorAndGetDescription(segments, description)) co_return segments.Result();
  Logger::LogError("{}", description);
  co_return std::nullopt;
}

Task<bool> BackendPlayFabClient::CheckAuth(services::ServiceError error, std::string source) {
  if (std::ranges::count(SignInErrors, error.code) == 0) co_return false;
  // A shutdown has ended the session on purpose.
  if (!BackendClient::GetInstance() || BackendClient::GetInstance()->Disabled()) co_return false;
  Logger::LogWarning("Playfab authentication error: [{}]{}", error.name,
                     source.empty() ? "" : fmt::format(" source [{}]", source));
  // What comes of the sign-in is not looked at here. If it failed, the caller's second try shows
  // that by failing too.
  co_await Core::Instance()->Authenticate();
  co_return true;
}

Task<BackendTransport::CallOutcome> BackendPlayFabFunction::Call(const CloudScriptRequest& request) {
  // The entity key is read at each call, so a try after a new sign-in uses the key that the user
  // has by then.
  return m_core.Services().Functions().ExecuteFunction(m_core.User()->EntityKey(), request.functionName,
                                                       SentArgument(request), m_core.Config().sendCloudscriptEvents);
}

std::string BackendPlayFabFunction::LogText(Moment moment, const CloudScriptRequest& request) const {
  const std::string& name = request.functionName;
  const std::string& transaction = request.transaction.transactionName;
  // The log gets LoggedParameter, which is not the argument that Call sends.
  std::string parameters = base::WriteJson(request.LoggedParameter());
  std::string whole = fmt::format("transactionName: {}  parameters {}", transaction, parameters);
  switch (moment) {
    case Moment::Offline:
      return fmt::format("Azure function request offline mode: functionName: {} {}", name, whole);
    case Moment::Sending:
      return fmt::format("Executing azure function[{}] transactionName: {}  functionParameter: \n {}", name,
                         transaction, base::WriteJson(parameters));
    case Moment::ProfileMissing:
      return name;
    case Moment::Refused:
      return fmt::format("Azure function request failed: functionName: {} {}", name, whole);
    case Moment::Failed:
      return fmt::format("Error while executing azure function [{}] {}", name, whole);
    case Moment::Renewed:
      break;
  }
  return {};
}

}  // namespace Kalvon::SDK
