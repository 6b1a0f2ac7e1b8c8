#pragma once
// Tells the core when the critical requests to one endpoint have been failing for too long.

#include <deque>
#include <map>
#include <optional>
#include <string>

#include "platform/base/date_time.h"
#include "platform/base/lifetime.h"

namespace Kalvon::SDK {

class BackendClient;
class Core;

struct EndpointCommResult {
  bool successful = false;
  base::DateTime timeStamp;
};

class EndpointStatus {
 public:
  static constexpr std::size_t EndpointHistorySize = 10;

  bool Push(bool succeeded);   // CurrentlyDown afterwards
  bool CurrentlyDown() const;  // the unbroken run of failures spans more than the threshold
  const std::deque<EndpointCommResult>& History() const { return m_history; }

 private:
  std::deque<EndpointCommResult> m_history;
  std::optional<std::int64_t> m_firstFailureTime;  // on the steady clock
  std::int64_t m_confirmedDownTime = 0;
};

class BackendServicesMonitor : public base::Lifetime {
 public:
  BackendServicesMonitor(Core& core, BackendClient& client);

  // Counts only what is critical, and only once start-up has ended.
  void PushCommunicationResult(const std::string& service, const std::string& endpoint, bool succeeded,
                               bool isCritical);
  EndpointStatus& GetStatus(std::string_view service, std::string_view endpoint);

 private:
  Core& m_core;
  std::map<std::string, EndpointStatus> m_endpointRegister;
};

}  // namespace Kalvon::SDK
