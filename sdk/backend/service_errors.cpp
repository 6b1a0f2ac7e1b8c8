/*
 * Turns failed backend calls into text and log entries, and passes a ban on to the user. Describe
 * runs the ban check for errors that carry details, so logging such an error has that effect as
 * well.
 */
#include "sdk/backend/service_errors.h"

#include "platform/base/text.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK::PlayFabErrorHandler {

std::string Describe(const services::ServiceError& error) {
  std::string description = fmt::format("Code: {} ; {}", error.name, error.message);
  for (const auto& [name, texts] : error.details) {
    for (const std::string& text : texts) description += "\nErrorDetails: " + text;
  }
  if (!error.details.empty()) VerifyAccountBanned(error);
  return description;
}

void LogDescription(const services::ServiceError& error, std::string_view routineName) {
  Logger::LogError("{} {}", base::Trim(routineName), Describe(error));
}

void VerifyAccountBanned(const services::ServiceError& error) {
  // There may be no user yet, in which case a ban is not reported to anyone.
  User* user = User::GetInstance();
  if (user && error.code == services::ErrorCode::AccountBanned) user->VerifyAccountBanned(error);
}

bool CheckCloudScriptResultForErrors(const services::Outcome<services::Execution>& outcome, std::string& description) {
  description.clear();
  // This check has to come first: past it the outcome is known to be good, and Result() may be
  // read.
  if (CheckPlayFabErrorAndGetDescription(outcome, description)) return true;
  const std::optional<services::ScriptError>& thrown = outcome.Result().error;
  if (thrown) {
    Logger::LogError("Error: {0}\nError: {0}\nMessage: {1}\nStackTrace: {2}", base::Trim(thrown->error),
                     base::Trim(thrown->message), base::Trim(thrown->stackTrace));
  }
  return thrown.has_value();
}

}  // namespace Kalvon::SDK::PlayFabErrorHandler
