#pragma once
// Plain JSON requests to the game's own web addresses, tried again with growing waits. They never throw, and it is the
// caller who minds offline mode. The core's are BackendClient::Http(); who asks before there is a core makes his own.

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/base/task.h"

namespace services {
class IHttpClient;
enum class HttpMethod;
struct HttpRequest;
}  // namespace services

namespace Kalvon::SDK {

using base::Task;

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

std::string MethodName(services::HttpMethod method);  // "GET"

struct HttpResult {
  bool success = false;
  std::string response = {};  // the body; of a refusal with the status before it; "Error" when the tries ran out
  std::int32_t statusCode = 0;

  bool HasHTTPStatus() const { return statusCode != 0; }
};

class HttpRequests : public base::Lifetime {
 public:
  enum class EStatus { Unknown, Connected, Error };
  using Content = std::optional<std::string>;  // JSON text
  using Limit = std::optional<std::int32_t>;   // none: what the game data says

  explicit HttpRequests(services::IHttpClient& client) : m_client(client) {}
  ~HttpRequests() { EndLifetime(); }

  // The first attempt counts among the tries. 401, 404 and 422 are final.
  Task<HttpResult> HttpJsonAsync(std::string url, HttpHeaders headers, Content content, services::HttpMethod method,
                                 Limit tries = {}, Limit timeoutMs = {});
  Task<HttpResult> HttpGetAsync(std::string url, Limit tries = {}, Limit timeoutMs = {});
  Task<HttpResult> HttpPostJsonAsync(std::string url, Content content = {}, Limit tries = {}, Limit timeoutMs = {});
  Task<HttpResult> HttpPutJsonAsync(std::string url, Content content, Limit tries = {}, Limit timeoutMs = {});
  Task<HttpResult> HttpDeleteJsonAsync(std::string url, Content content = {}, Limit tries = {});

  EStatus Status() const { return m_status; }  // how the last attempt went

 private:
  Task<HttpResult> Attempt(services::HttpRequest request);

  services::IHttpClient& m_client;
  EStatus m_status = EStatus::Unknown;
};

// All that the log shipper needs of HTTP.
class HttpCommsComponent {
 public:
  virtual ~HttpCommsComponent() = default;
  virtual void HttpPostAction(std::string url, HttpHeaders header, std::string body,
                              std::function<void(bool success)> resultCallback) = 0;
};

// One try of three seconds. No callback comes after its end.
class BackendClientHttpPost final : public HttpCommsComponent, public base::Lifetime {
 public:
  explicit BackendClientHttpPost(HttpRequests& requests) : m_requests(requests) {}
  ~BackendClientHttpPost() override { EndLifetime(); }

  void HttpPostAction(std::string url, HttpHeaders header, std::string body,
                      std::function<void(bool success)> resultCallback) override;

 private:
  Task<> Report(Task<HttpResult> post, std::function<void(bool success)> resultCallback);

  HttpRequests& m_requests;
};

}  // namespace Kalvon::SDK
