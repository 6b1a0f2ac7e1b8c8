#pragma once
// Rates the connection that matters at the moment: the room's during an online match, else the backend's.

#include <optional>
#include <string>

#include "platform/base/event.h"

namespace Kalvon::SDK {

class Core;

class ConnectionMonitor {
 public:
  enum class EState { Unknown, Healthy, Lagged, DisconnectedOrError, Offline };
  enum class ConnectionMode { Offline, Kalvon, Photon };  // none, the backend, the room

  explicit ConnectionMonitor(Core& core);
  void Tick();

  EState Status() const { return m_status; }
  ConnectionMode ConnectionMonitorMode() const { return m_mode; }
  std::int64_t RoundtripTime() const { return m_roundtripTime; }  // milliseconds; -1 when there is none
  std::int64_t BackendRTT() const { return m_backendRtt; }
  std::int64_t OnlineSessionRTT() const { return m_onlineSessionRtt; }
  std::string ToString() const;

  base::Event<EState> OnStatusChanged;

 private:
  void ComputeStatus();
  void SetStatus(EState status);
  void SetStatusRoundTripTime(std::int64_t rtt);

  Core& m_core;
  std::int64_t m_checkInterval, m_healthyThreshold;
  std::optional<std::int64_t> m_lastCheck;
  EState m_status = EState::Unknown;
  ConnectionMode m_mode = ConnectionMode::Offline;
  std::int64_t m_roundtripTime = 0;
  std::int64_t m_backendRtt = -1;
  std::int64_t m_onlineSessionRtt = -1;
};

}  // namespace Kalvon::SDK
