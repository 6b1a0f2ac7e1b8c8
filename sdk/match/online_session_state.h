#pragma once
// What the online session is doing. The current state gets every call-back of the room client.

#include <string>
#include <string_view>

#include "platform/base/lifetime.h"
#include "platform/services/rooms.h"

namespace Kalvon::SDK {

class Core;
class PhotonOnlineSession;

// A state may replace itself in any of its operations. Its tasks end at that moment; the object is deleted later.
class OnlineSessionState : public base::Lifetime, public services::IRoomListener {
 public:
  explicit OnlineSessionState(PhotonOnlineSession& session);
  virtual ~OnlineSessionState() = default;

  virtual std::string_view Name() const = 0;  // of its class
  virtual std::string UpdateDebugStatus() const = 0;
  virtual bool IsIdle() const { return false; }

  virtual void OnActivate() {}
  virtual void OnDeactivate() {}
  virtual void Tick(float /*timeDelta*/) {}

  virtual void OnMatchFinish() {}
  virtual void OnMatchResult() {}
  virtual void OnCancelMatchRequest() {}
  virtual void ApplicationPaused(bool /*paused*/) {}

  void OnDisconnected(services::DisconnectCause cause) override;  // connects again after a while

 protected:
  PhotonOnlineSession& m_session;
  Core& m_core;

 private:
  friend class PhotonOnlineSession;
};

// Connected, and in no room.
class OnlineSessionIdle : public OnlineSessionState {
 public:
  using OnlineSessionState::OnlineSessionState;

  std::string_view Name() const override { return "OnlineSessionIdle"; }
  std::string UpdateDebugStatus() const override { return "Idle"; }
  bool IsIdle() const override { return true; }

  void OnActivate() override;
  void Tick(float timeDelta) override;
};

}  // namespace Kalvon::SDK
