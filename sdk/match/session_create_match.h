#pragma once
// From a match id to a running match: into the room, waiting for the other player, then starting one after the other.
//
// Five watches decide that he will not come:
//
//   Watch                       From             Gives up                                               Cancels
//   Tick                        the match id     15 s (CreateMatchTimeout) after it, or after a new     the request
//                                                connection; 1.3 s after the own link is lost
//   WatchForTheGone             the match id     at the second look in a row that finds him without a   the request
//                                                link, 0.8 s apart, or the first at a match called off
//   MatchController's           the room         after 30 s; 1.3 s after his link is lost; at once      the match
//     WaitSynchronizationAsync                   if both had met
//   OnPlayerLeftRoom            both are ready   at once                                                the request
//   OnlineSessionEnterMatch     the own start    at once, or after 15 s alone (EnterMatchTimeout)       the match
//
// The first stands still during the third.

#include "platform/base/task.h"
#include "sdk/match/match_team.h"
#include "sdk/match/online_session_state.h"

namespace Kalvon::SDK {

struct MatchSetup;

class OnlineSessionCreateMatch : public OnlineSessionState {
 public:
  enum class EState { Start, JoiningRoom, WaitingToStart, FailedJoinRoom, WaitingToSync };

  OnlineSessionCreateMatch(PhotonOnlineSession& session, std::string matchId, const MatchSetup& matchSetup,
                           std::vector<std::string> userIds, std::string ticketId = "");  // none for a rematch

  std::string_view Name() const override { return "OnlineSessionCreateMatch"; }
  std::string UpdateDebugStatus() const override;

  void OnActivate() override;
  void Tick(float timeDelta) override;

  void OnConnectedToMaster() override;
  void OnDisconnected(services::DisconnectCause cause) override;
  void OnJoinedRoom() override;
  void OnJoinRoomFailed(std::int16_t returnCode, const std::string& message) override;
  void OnPlayerLeftRoom(const services::RoomPlayer& player) override;

 private:
  void ChangeState(EState state);
  void JoinRoom();
  void CheckForGameStart();
  base::Task<> WatchForTheGone();
  base::Task<bool> IsCalledOff();
  void ResetTimeout();
  void GiveUp();
  MatchTeams GetMatchTeams() const;

  std::string m_matchId;  // the name of the room
  const MatchSetup& m_matchSetup;
  std::vector<std::string> m_userIds;
  std::string m_ticketId;
  EState m_state = EState::Start;
  std::int64_t m_failedJoinTimeoutMs = 0;  // on the profiler's clock: when to try again
  float m_timeout = 0;                     // seconds left; they stand still while the controller waits for the players
};

// This player's simulation is starting. The match counts once it is played; until then whoever drops out ends it.
class OnlineSessionEnterMatch : public OnlineSessionState {
 public:
  using OnlineSessionState::OnlineSessionState;

  std::string_view Name() const override { return "OnlineSessionEnterMatch"; }
  std::string UpdateDebugStatus() const override { return "Enter Match"; }

  void OnActivate() override { ResetTimeout(); }
  void Tick(float timeDelta) override;

  void OnDisconnected(services::DisconnectCause cause) override;
  void OnPlayerLeftRoom(const services::RoomPlayer& player) override;

 private:
  void ResetTimeout();

  float m_timeout = 0;  // seconds that he stays alone in the room
};

}  // namespace Kalvon::SDK
