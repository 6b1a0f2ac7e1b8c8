/*
 * Turns finished requests into readable text and writes it below the player's profile folder. The
 * two LogToFile functions gather a request and its outcome into Values, and
 * LogBackendRequestToFile names and writes the file. WriteHTTPGetLog goes its own way: it writes
 * to the profile folder itself, stamps local time instead of UTC and returns the name. Stamps are
 * exact to the second.
 */
#include "sdk/backend/request_log.h"

#include <ctime>

#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/json.h"
#include "platform/base/logger.h"
#include "platform/base/property_logger.h"
#include "platform/base/text.h"
#include "platform/services/backend.h"
#include "platform/services/http.h"
#include "sdk/backend/envelope.h"
#include "sdk/backend/http_requests.h"
#include "sdk/core/core.h"

namespace Kalvon::SDK {
namespace {

// Slashes become underscores, since they would otherwise count as folders: "GET_/news/en" gives
// "LOG_HTTP_GET__news_en20240131_235959.txt".
void LogBackendRequestToFile(Core& core, std::string_view functionName, std::string_view logContent) {
  std::string name =
      fmt::format("LOG_HTTP_{}{}.txt", base::Replace(functionName, "/", "_"), FileNameStamp(StampZone::Utc));
  if (!base::WriteFile(core.ProfileFolder() / "logBackend" / name, logContent)) {
    base::Logger::LogWarning("Error logging backend request to file: {}", functionName);
  }
}

// "/news/en" of "https://host/news/en?page=2"
std::string_view PathOfAddress(std::string_view address) {
  // The query goes first, so its parameters stay out of the file name and a slash in it is not
  // taken for the path.
  address = address.substr(0, address.find_first_of("?#"));
  std::size_t scheme = address.find("://");
  std::size_t path = address.find('/', scheme == address.npos ? 0 : scheme + 3);
  return path == address.npos ? "/" : address.substr(path);
}

}  // namespace

void LogToFile(Core& core, const CloudScriptRequest& request, const services::Outcome<services::Execution>& outcome) {
  Value handler = request.GetParameters();
  handler.Set("service", request.service);
  handler.Set("transactionId", request.transaction.id);
  handler.Set("transactionName", request.transaction.transactionName);
  // An outcome holds either a result or an error, so Ok() must be asked before reading one.
  std::string result = outcome.Ok() ? LoggedAnswer(outcome.Result().returnText) : "";
  Value error = outcome.Ok() ? Value() : Value(outcome.Error().Report());
  LogBackendRequestToFile(
      core, request.service + "_" + request.functionName,
      fmt::format("handler: {}\nresult: {}\nerror: {}", base::WriteJson(handler), result, base::WriteJson(error)));
}

void LogToFile(Core& core, const services::HttpRequest& request, const services::HttpAnswer& answer) {
  Value headers = Value::Map();
  for (const auto& [name, value] : request.headers) headers.Set(name, value);
  std::string method = MethodName(request.method);
  Value sent = Value::Map({{"Method", method}, {"RequestUri", request.address}, {"Headers", headers}});
  Value received = Value::Map({{"StatusCode", answer.statusName}, {"ReasonPhrase", answer.reasonPhrase}});
  LogBackendRequestToFile(core, fmt::format("{}_{}", method, PathOfAddress(request.address)),
                          fmt::format("[Request Content] = \n{}\n\n[Response Data] = \n {}",
                                      base::GetObjectProperties(sent), base::GetObjectProperties(received)));
}

std::string WriteHTTPGetLog(Core& core, std::string_view title, std::string_view content) {
  std::string name = fmt::format("LOG_HTTP_GET_{}{}", base::Replace(title, "/", "_"), FileNameStamp(StampZone::Local));
  if (!base::WriteFile(core.ProfileFolder() / name, content)) {
    base::Logger::LogWarning("Error logging backend request to file: {}", title);
  }
  // The name is returned even after a failed write.
  return name;
}

std::string FileNameStamp(StampZone zone) {
  // The clock counts milliseconds and time_t seconds: 1706745599000 becomes "20240131_235959" in
  // UTC.
  std::time_t now = base::UtcNow() / 1000;
  std::tm parts{};
  (zone == StampZone::Utc ? gmtime_r : localtime_r)(&now, &parts);
  char text[32];
  return {text, std::strftime(text, sizeof text, "%Y%m%d_%H%M%S", &parts)};
}

}  // namespace Kalvon::SDK
