/*
 * Turns the answer text of a backend call, or the error of a failed one, into a CloudScriptResult.
 * The text is parsed first; then the code and the whole answer go to the profile and payload
 * readers that the request carries. Both run through ReadGuarded, so when one throws a standard
 * exception its own field stays unset and the rest of the result is still filled.
 */
#include "sdk/backend/envelope.h"

#include "platform/base/dictionary_tools.h"
#include "platform/base/json_tools.h"
#include "platform/services/common.h"

namespace Kalvon::SDK {

CloudScriptResult BuildCloudScriptFromPlayFabResult(std::string returnText, const CloudScriptRequest& request) {
  CloudScriptResult result;
  result.response = base::DeserializeDictionary(returnText);
  // Moved only after the parse has used it, and set before the readers run, because ReadGuarded
  // logs rawResponse.
  result.rawResponse = std::move(returnText);
  result.message = result.response["message"].As<std::string>().value_or("");

  ResponseCode code = CodeAsSent(result.response);
  auto readProfile = [&] { result.userProfile = request.profileObtainer(code, result.response); };
  auto readPayload = [&] { result.payload = request.resultToObject(code, result.response); };
  if (request.profileObtainer) ReadGuarded(request, result, readProfile, "Exception getting profile");
  if (request.resultToObject) ReadGuarded(request, result, readPayload);
  result.code = CloudScriptResult::GetCodeFromInt(static_cast<std::int32_t>(code));
  return result;
}

CloudScriptResult GenerateErrorResult(const CloudScriptRequest& request, const services::ServiceError* error) {
  // Without an error this is false as well, so the code is then SERVICE_ERROR.
  bool noConnection = error && error->code == services::ErrorCode::ConnectionError;
  return {.code = noConnection ? ResponseCode::REQUEST_TIMEOUT : ResponseCode::SERVICE_ERROR,
          .message = error ? fmt::format("httpStatus: {} PlayFabMessage: {}", error->httpStatusText, error->message)
                           : "NoPlayFab error information",
          .payload = request.errorResult};
}

ResponseCode CodeAsSent(const Value& envelope) {
  std::int32_t code = 0;
  // The conversion keeps a number that has no name in ResponseCode, so the readers see the code
  // just as it was sent.
  return base::TryGetInt(envelope, "code", code, base::EOnNotFound::Nothing) ? ResponseCode{code}
                                                                             : ResponseCode::SUCCESS;
}

void ReadGuarded(const CloudScriptRequest& request, const CloudScriptResult& result, const std::function<void()>& read,
                 std::string_view failureText) {
  try {
    read();
  } catch (const std::exception&) {
    base::Logger::LogException(std::current_exception(), "{}\nfunctionName: {}\nfunctionParams: {}\nresponse: {}",
                               failureText, request.functionName, base::WriteJson(request.LoggedParameter()),
                               LoggedAnswer(result.rawResponse));
  }
}

std::string LoggedAnswer(std::string_view returnText) {
  std::optional<Value> answer = base::ParseJson(returnText, base::JsonRules::Lenient);
  return answer ? base::WriteJson(base::MaskValues(*answer, {"secret", "token"})) : std::string(returnText);
}

}  // namespace Kalvon::SDK
