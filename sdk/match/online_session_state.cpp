#include "sdk/match/online_session_state.h"

#include "sdk/match/online_session.h"

namespace Kalvon::SDK {

OnlineSessionState::OnlineSessionState(PhotonOnlineSession& session) : m_session(session), m_core(session.GetCore()) {}

void OnlineSessionState::OnDisconnected(services::DisconnectCause) { m_session.Reconnect(); }

void OnlineSessionIdle::OnActivate() { Tick(0); }

// A join that was under way may still succeed.
void OnlineSessionIdle::Tick(float) {
  if (m_session.InRoom()) m_session.Client().LeaveRoom();
}

}  // namespace Kalvon::SDK
