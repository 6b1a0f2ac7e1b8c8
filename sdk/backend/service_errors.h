#pragma once
// What everybody does with the outcome of a call to the backend service.
//
//   services::Outcome<std::int64_t> time = co_await players.GetTime();
//   if (PlayFabErrorHandler::CheckPlayFabErrorAndLogDescription(time, "GetTime")) co_return;

#include <string>
#include <string_view>

namespace services {
struct Execution;
struct ServiceError;
template <class T>
class Outcome;
}  // namespace services

namespace Kalvon::SDK::PlayFabErrorHandler {

// Describing an error also tells the player of a ban that it reports.
std::string Describe(const services::ServiceError& error);
void LogDescription(const services::ServiceError& error, std::string_view routineName);
void VerifyAccountBanned(const services::ServiceError& error);

// These three are true for an error. The first appends to the description.
template <class T>
bool CheckPlayFabErrorAndGetDescription(const services::Outcome<T>& outcome, std::string& description) {
  if (!outcome.Ok()) description += Describe(outcome.Error());
  return !outcome.Ok();
}

template <class T>
bool CheckPlayFabErrorAndLogDescription(const services::Outcome<T>& outcome, std::string_view routineName) {
  if (!outcome.Ok()) LogDescription(outcome.Error(), routineName);
  return !outcome.Ok();
}

// A script that ran and threw is an error too; it goes to the log, not into the description.
bool CheckCloudScriptResultForErrors(const services::Outcome<services::Execution>& outcome, std::string& description);

}  // namespace Kalvon::SDK::PlayFabErrorHandler
