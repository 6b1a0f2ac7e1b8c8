#pragma once
// The one connection to the room service, for the life of the app. It carries the player through an online match:
//
//   Idle --> Matchmaking --> CreateMatch --> EnterMatch --> Match --> Rematch --> Idle --> CreateMatch ...
//     '----> Rejoin ------------------------------------------^
//
// Whatever goes wrong ends in Idle, which the owner of the match hears through the change call-back.

#include <functional>
#include <memory>
#include <optional>

#include "platform/base/event.h"
#include "platform/base/profiler.h"
#include "platform/base/task.h"
#include "sdk/match/online_session_state.h"

namespace Kalvon::SDK {

struct EventDefinition;

// A rematch that both players have agreed on.
struct RematchData {
  std::string roomId;
  std::vector<std::string> userIds;
  const EventDefinition* event = nullptr;

  std::string ToString() const;
};

class PhotonOnlineSession : public base::Lifetime, private services::IRoomListener {
 public:
  enum class EConnectionState { NotConnected, Connecting, Connected };
  using ChangeCallback = std::function<void(OnlineSessionState&)>;

  explicit PhotonOnlineSession(Core& core);
  PhotonOnlineSession(const PhotonOnlineSession&) = delete;
  virtual ~PhotonOnlineSession();

  // ---- For Core

  void Init();
  void Tick(float timeDelta);  // all call-backs and room events are dispatched in here
  void ApplicationPaused(bool paused);
  void ExitCurrentMatch();
  void Cleanup();  // disconnects for good

  void SetOnChangeState(ChangeCallback callback) { m_onChangeState = std::move(callback); }  // one at a time
  OnlineSessionState& SessionState() const { return *m_sessionState; }
  std::string DebugStatus() const { return m_sessionState->UpdateDebugStatus(); }

  // ---- The connection

  bool IsConnectionReady() const;
  bool IsConnectionInErrorState() const { return m_lastOperationFailed; }
  bool WasReplaced() const { return m_wasReplaced; }  // in its last room, by another program of this player
  bool IsOutdated() const { return m_isOutdated; }    // the game was updated while this program was open
  std::int64_t RoundtripTime() const;                 // milliseconds
  std::string MatchmakingVersion() const;

  // Whoever sends while the simulation runs calls the client's Flush, never its Service.
  services::IRoomClient& Client() const { return *m_client; }
  services::IRoom* Room() const { return m_client->Room(); }
  bool InRoom() const { return m_client->InRoom(); }

  // Every room event, before the state gets it: code, content, sending actor.
  base::Event<std::uint8_t, std::span<const std::uint8_t>, std::int32_t> OnEventReceived;

  // ---- For the match controller

  void FindMatch(const EventDefinition& event, base::Value displayData);
  void CancelMatchRequest();
  void SetupRematch();
  bool ReJoinMatch(const std::string& matchId);
  void SignalSimulationStarted();  // the next player in the room waits for this before he starts his own
  void MatchStarted();
  void MatchFinish();
  void MatchResult();

  bool IsRematch() const { return m_rematchData.has_value(); }
  const std::optional<RematchData>& GetRematchData() const { return m_rematchData; }

  // ---- For the states

  Core& GetCore() const { return m_core; }
  void ChangeSessionState(std::unique_ptr<OnlineSessionState> state);
  void SetIdleState();
  void Reconnect();  // after the game data's delay
  void SetRematchData(std::vector<std::string> userIds, std::string roomId);
  void ResetRematchData() { m_rematchData.reset(); }
  void SetOutdated() { m_isOutdated = true; }
  void SendMatchmakingAnalytics(const std::optional<std::string>& matchId, base::Value opponentData);

 private:
  base::Task<> ConnectToPhoton(std::int64_t delayMs);
  base::Task<bool> ConnectToRegionServer();
  void ConnectToServerByAddress(const std::string& address);
  void ChangeConnectionState(EConnectionState state);

  void OnConnectedToMaster() override;
  void OnDisconnected(services::DisconnectCause cause) override;
  void OnCreatedRoom() override;
  void OnJoinedRoom() override;
  void OnJoinRoomFailed(std::int16_t returnCode, const std::string& message) override;
  void OnLeftRoom() override;
  void OnPlayerEnteredRoom(const services::RoomPlayer& player) override;
  void OnPlayerLeftRoom(const services::RoomPlayer& player) override;
  void OnPlayerPropertiesUpdate(const services::RoomPlayer& player, const base::Value& changed) override;
  void OnRoomPropertiesUpdate(const base::Value& changed) override;
  void OnMasterClientSwitched(const services::RoomPlayer& player) override;
  void OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t senderActor) override;

  Core& m_core;
  std::unique_ptr<services::IRoomClient> m_client;
  std::shared_ptr<OnlineSessionState> m_sessionState;
  ChangeCallback m_onChangeState;
  EConnectionState m_connectionState = EConnectionState::NotConnected;
  bool m_isAboutToConnect = false;
  bool m_lastOperationFailed = false;
  bool m_wasReplaced = false;
  bool m_isOutdated = false;
  std::shared_ptr<base::Profiler::Timer> m_matchmakingTimer;  // from a search until its analytics are sent
  std::optional<RematchData> m_rematchData;
};

}  // namespace Kalvon::SDK
