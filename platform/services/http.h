#pragma once
// Web requests: http and https only, certificates verified, no redirects. Hosts that end in ".invalid" exist nowhere
// and are answered from this machine's files:
//
//   GET  https://content.invalid/PATH   content/PATH of the data folder
//   GET  https://replays.invalid/FILE   replays/FILE of the state folder
//   POST https://settings.invalid/      {"settings": backend/settings.json of the data folder}
//   POST https://monitor.invalid/       {}

#include <cstddef>
#include <optional>
#include <string_view>

#include "platform/services/common.h"

namespace services {

enum class HttpMethod { Get, Post, Put, Delete };

struct HttpRequest {
  HttpMethod method = HttpMethod::Get;
  std::string address;
  std::vector<std::pair<std::string, std::string>> headers;
  std::optional<std::string> body;  // JSON, unless the headers name another type
  std::int32_t timeoutMs = 3000;    // for the whole exchange
};

enum class HttpOutcome { Answered, TimedOut, Failed };

struct HttpAnswer {
  HttpOutcome outcome = HttpOutcome::Failed;
  std::int32_t status = 0;
  std::string statusName;    // "NotFound"
  std::string reasonPhrase;  // "Not Found"
  std::vector<std::byte> body;
  std::string message;  // why there is no answer

  std::string_view BodyText() const { return {reinterpret_cast<const char*>(body.data()), body.size()}; }
};

class IHttpClient {
 public:
  virtual ~IHttpClient() = default;

  virtual Task<HttpAnswer> Send(HttpRequest request) = 0;
};

std::string HttpStatusName(int status);    // the number itself for a status without a name
std::string HttpReasonPhrase(int status);  // empty for such a one

}  // namespace services
