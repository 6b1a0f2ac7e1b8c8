/*
 * Rates the current connection at intervals and tells listeners when the rating changes. Tick
 * limits how often ComputeStatus runs, which picks the mode and its round trip time. The two
 * setters keep status and time in step.
 */
#include "sdk/core/connection_monitor.h"

#include "platform/base/clock.h"
#include "sdk/backend/backend_client.h"
#include "sdk/backend/http_requests.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"
#include "sdk/tutorial/tutorial_manager.h"

namespace Kalvon::SDK {
namespace {

bool IsUnderWay(const MatchController* match) {
  using enum MatchController::EState;
  constexpr MatchController::EState UnderWay[] = {Matchmaking, ReJoining, WarmUp, Playing};
  return match && std::ranges::count(UnderWay, match->State());
}

}  // namespace

ConnectionMonitor::ConnectionMonitor(Core& core)
    : m_core(core),
      m_checkInterval(core.GameData()->general.connectionMonitorParams.checkInterval),
      m_healthyThreshold(core.GameData()->general.connectionMonitorParams.healthyConnectionThreshold) {}

void ConnectionMonitor::Tick() {
  std::int64_t now = base::SteadyNow();
  // The first call has no earlier check and goes straight through.
  if (m_lastCheck && now - *m_lastCheck < m_checkInterval) return;
  m_lastCheck = now;

  EState before = m_status;
  ComputeStatus();
  // Only the status is compared, so a change of mode or time alone raises no event.
  if (m_status == before) return;
  Logger::Log("[CONNECTION MONITOR] New State! {}", ToString());
  OnStatusChanged.Raise(m_status);
}

void ConnectionMonitor::ComputeStatus() {
  const PhotonOnlineSession* session = m_core.OnlineMatchSession();
  // Leaves the mode and both measured times as they were.
  if (!session) return SetStatus(EState::Unknown);
  m_onlineSessionRtt = session->RoundtripTime();
  m_backendRtt = m_core.NotificationTracker()->RoundtripTime();

  const MatchController* match = m_core.MatchController();
  bool inMatch = IsUnderWay(match);
  // This comes before the error checks, so neither a room nor a backend error shows while playing
  // offline.
  if (m_core.TutorialManager()->OfflineFTUEMode() || (inMatch && match->Mode() != MatchMode::Online)) {
    m_mode = ConnectionMode::Offline;
    return SetStatus(EState::Offline);
  }
  if (inMatch) {
    m_mode = ConnectionMode::Photon;
    if (session->IsConnectionInErrorState()) return SetStatus(EState::DisconnectedOrError);
    return SetStatusRoundTripTime(m_onlineSessionRtt);
  }
  m_mode = ConnectionMode::Kalvon;
  bool failed = m_core.BackendClient()->Http().Status() == HttpRequests::EStatus::Error;
  if (failed) return SetStatus(EState::DisconnectedOrError);
  // A negative time means there is no measurement yet; without this line it would rate as Healthy.
  if (m_backendRtt < 0) return SetStatus(EState::Unknown);
  SetStatusRoundTripTime(m_backendRtt);
}

void ConnectionMonitor::SetStatus(EState status) {
  m_status = status;
  m_roundtripTime = -1;
}

void ConnectionMonitor::SetStatusRoundTripTime(std::int64_t rtt) {
  // The threshold itself is still Healthy: with 200, a time of 200 passes and 201 is Lagged.
  m_status = rtt > m_healthyThreshold ? EState::Lagged : EState::Healthy;
  m_roundtripTime = rtt;
}

std::string ConnectionMonitor::ToString() const {
  return fmt::format("Status:{} RTT:{} BackendRTT:{} OnlineSessionRTT:{}", base::NameOf(m_status), m_roundtripTime,
                     m_backendRtt, m_onlineSessionRtt);
}

}  // namespace Kalvon::SDK
