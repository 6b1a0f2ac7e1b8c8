#pragma once
// Web requests: those to the internal hosts are answered from this machine's files, all others go to curl.

#include "platform/services/http.h"
#include "platform/services/service_options.h"

namespace services {

class CurlHttp;

class HttpClient final : public IHttpClient {
 public:
  explicit HttpClient(const ServiceOptions& options);
  ~HttpClient() override;

  Task<HttpAnswer> Send(HttpRequest request) override;
  void Close();  // open requests fail, and all later ones

 private:
  std::filesystem::path m_dataFolder;
  std::filesystem::path m_stateFolder;
  std::unique_ptr<CurlHttp> m_web;  // made for the first request that leaves the machine
  bool m_closed = false;
};

}  // namespace services
