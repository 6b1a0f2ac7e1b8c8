#pragma once
// How the backend's answer, or its absence, becomes a result.

#include "sdk/backend/request_types.h"

namespace services {
struct ServiceError;
}

namespace Kalvon::SDK {

// A text that is no JSON object is an exception.
CloudScriptResult BuildCloudScriptFromPlayFabResult(std::string returnText, const CloudScriptRequest& request);

// For a call that has failed. Without an error it was the script that failed.
CloudScriptResult GenerateErrorResult(const CloudScriptRequest& request, const services::ServiceError* error);

ResponseCode CodeAsSent(const Value& envelope);  // SUCCESS when there is none

// Runs something that reads a result. Its failure is logged with the request and the answer, and ends nothing.
void ReadGuarded(const CloudScriptRequest& request, const CloudScriptResult& result, const std::function<void()>& read,
                 std::string_view failureText = "Exception in resultToObject");

std::string LoggedAnswer(std::string_view returnText);  // without secrets

}  // namespace Kalvon::SDK
