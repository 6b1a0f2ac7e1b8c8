#pragma once
// Web requests that leave the machine, all side by side on one thread.

#include <mutex>
#include <thread>

#include "platform/services/http.h"

namespace services {

HttpAnswer AnsweredWith(int status, std::string_view body);
HttpAnswer Unanswered(HttpOutcome outcome, std::string message);

class CurlHttp final : public IHttpClient {
 public:
  CurlHttp();
  ~CurlHttp() override;  // open requests fail

  Task<HttpAnswer> Send(HttpRequest request) override;

 private:
  class Transfer;
  void Work(std::stop_token stop);

  void* m_multi;  // curl's
  std::mutex m_mutex;
  std::vector<std::unique_ptr<Transfer>> m_new;
  std::jthread m_thread;
};

}  // namespace services
