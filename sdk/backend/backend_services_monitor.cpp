/*
 * Keeps track of the current run of failures for each pair of service and endpoint. The
 * constructor subscribes to the client's communication results, and a result that passes the
 * filter goes to the status of its pair, which is created on first use. While a run stays over the
 * threshold, each further failure calls InvokeEndpointFailed again, not just the first.
 */
#include "sdk/backend/backend_services_monitor.h"

#include "platform/base/clock.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/general_game_data.h"

namespace Kalvon::SDK {

bool EndpointStatus::Push(bool succeeded) {
  m_history.push_back({succeeded, base::DateTime::Now()});
  if (m_history.size() > EndpointHistorySize) m_history.pop_front();

  std::int64_t now = base::SteadyNow();
  m_firstFailureTime = succeeded ? std::nullopt : std::optional(m_firstFailureTime.value_or(now));
  // Moves only when a result is pushed, so silence adds nothing. A first failure gives 0, another
  // one 5000 later gives 5000, and a success gives 0 again.
  m_confirmedDownTime = now - m_firstFailureTime.value_or(now);
  return CurrentlyDown();
}

bool EndpointStatus::CurrentlyDown() const {
  return m_confirmedDownTime > std::int64_t{BackendClient::Parameters().endpointFailThresholdSeconds} * 1000;
}

BackendServicesMonitor::BackendServicesMonitor(Core& core, BackendClient& client) : m_core(core) {
  client.CommunicationResult.Add(*this, std::bind_front(&BackendServicesMonitor::PushCommunicationResult, this));
}

void BackendServicesMonitor::PushCommunicationResult(const std::string& service, const std::string& endpoint,
                                                     bool succeeded, bool isCritical) {
  if (!isCritical || !m_core.CoreInitFinished()) return;
  if (GetStatus(service, endpoint).Push(succeeded)) m_core.InvokeEndpointFailed(service, endpoint);
}

EndpointStatus& BackendServicesMonitor::GetStatus(std::string_view service, std::string_view endpoint) {
  return m_endpointRegister[BackendClient::GenerateKey(service, endpoint)];
}

}  // namespace Kalvon::SDK
