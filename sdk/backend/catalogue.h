#pragma once
// What the operations of BackendClient are written with. A request says where in the envelope its data lies, Fetch
// makes a record of that, and the rest gives the result its shape:
//
//   return WarnOnFailure("GetClanMembers failed ",
//                        Fetch(*this, Function, {.transaction = transaction,
//                                                .functionName = "GetClanMembers",
//                                                .functionparameter = Value::Map({{"id", clanId}}),
//                                                .resultToObject = ListInPayload("members")}));
//
// Such an operation is no coroutine itself, so it may build its request in place.

#include "platform/base/json_tools.h"
#include "platform/base/logger.h"
#include "sdk/backend/backend_client.h"
#include "sdk/backend/envelope.h"

namespace Kalvon::SDK {

using Route = Task<CloudScriptResult> (BackendClient::*)(CloudScriptRequest);
inline constexpr Route CloudScript = &BackendClient::ExecuteCloudScript;
inline constexpr Route CloudFunction = &BackendClient::ExecuteFunction;

// Readers of an answer whose code is exactly SUCCESS. What is missing is logged and gives nothing.
Value PayloadAsMap(ResponseCode code, const Value& envelope);
Value PayloadAsList(ResponseCode code, const Value& envelope);
EnvelopeReader MapInPayload(std::string key);
EnvelopeReader ListInPayload(std::string key, base::EOnNotFound policy = base::EOnNotFound::LogError);
EnvelopeReader TextInPayload(std::string key);

Value ListOfTexts(const std::vector<std::string>& texts);

template <class T>
T MakeOne(const Value& source) {
  return T(source);
}

template <class T>
std::vector<T> MakeEach(const Value& list) {
  return std::vector<T>(list.Items().begin(), list.Items().end());
}

// The data is made of the result's payload, if there is one. When that fails, the result has none.
template <class T = Value>
Task<RequestResult<T>> Fetch(BackendClient& client, Route route, CloudScriptRequest request,
                             std::function<T(const Value&)> make = MakeOne<T>) {
  CloudScriptResult result = co_await (client.*route)(request);
  RequestResult<T> read{.success = result.Succeeded(), .message = result.message, .responseCode = result.code};
  if (!result.payload.IsNone()) ReadGuarded(request, result, [&] { read.data.emplace(make(result.payload)); });
  read.response = std::move(result.rawResponse);
  co_return read;
}

template <class T>
Task<T> Ready(T value) {
  base::TaskSource<T> source;
  source.Set(std::move(value));
  return source.GetTask();
}

Task<bool> HasSucceeded(Task<CloudScriptResult> request);

template <class T>
Task<std::optional<T>> DataOf(Task<RequestResult<T>> request) {
  RequestResult<T> result = co_await request;
  co_return std::move(result.data);
}

template <class T>
Task<RequestResult<T>> WarnOnFailure(std::string text, Task<RequestResult<T>> request) {
  RequestResult<T> result = co_await request;
  if (!result.success) base::Logger::LogWarning("{}{}", text, result.message);
  co_return result;
}

// For callers that show the response when something has gone wrong.
template <class T>
Task<RequestResult<T>> WithMessageInResponse(Task<RequestResult<T>> request) {
  RequestResult<T> result = co_await request;
  result.response.insert(0, result.message);
  co_return result;
}

}  // namespace Kalvon::SDK
