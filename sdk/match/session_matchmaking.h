#pragma once
// The search for an opponent: a ticket in the backend's queue, looked at from time to time, and a new one when it has
// run out. The first refuses bots; once the match type's time for that has passed, the next ones accept them.

#include <deque>
#include <functional>
#include <optional>

#include "sdk/match/matchmaking_service.h"
#include "sdk/match/online_session_state.h"

namespace Kalvon::SDK {

struct EventDefinition;
struct MatchmakingParameters;
struct MatchSetup;

class OnlineSessionMatchmaking : public OnlineSessionState {
 public:
  // An event without matchmaking parameters is an exception.
  OnlineSessionMatchmaking(PhotonOnlineSession& session, const EventDefinition& event, base::Value displayData);

  std::optional<float> GetEstimatedTimeToFindOpponent();  // seconds from now
  float MatchmakingTime() const;                          // seconds so far
  bool AllowBots() const;

  std::string_view Name() const override { return "OnlineSessionMatchmaking"; }
  std::string UpdateDebugStatus() const override;

  void OnActivate() override;
  void OnDeactivate() override;
  void Tick(float timeDelta) override;
  void OnCancelMatchRequest() override;  // too late once the ticket has been matched
  void ApplicationPaused(bool paused) override;

 private:
  base::Task<> MatchmakingAsync();
  base::Task<bool> SearchOpponentAsync();
  base::Task<std::string> CreateTicketAsync();  // this and the next two: empty when there is none
  base::Task<std::string> FindLostTicketAsync();
  base::Task<std::string> GetMatchmakingTicketStatusAsync(std::string ticketId);
  base::Task<std::optional<std::vector<services::MatchMember>>> GetMatchAsync();
  base::Task<> UpdateQueueStatusAsync();
  base::Task<> WaitAndCheckCancelAsync(std::int64_t waitMs);

  void SetTicketParameters(bool allowBots);
  std::int32_t BotMatchTime() const;
  std::int32_t GetTicketWaitTimeMs(std::size_t statusCheckCount) const;
  void ComputeEstimatedTime(bool forceEstimation);

  void CancelSearch();
  void CancelTicket();
  void EnqueueOnNextTick(std::function<void()> action);

  PlayfabMatchmakingService& m_service;
  const MatchSetup& m_matchSetup;  // its id names the queue
  const MatchmakingParameters& m_parameters;
  services::EntityKey m_entityKey;
  std::int32_t m_currentSkillScore;
  base::Value m_displayData;
  base::Value m_ticketParameters;  // of the latest ticket
  std::int64_t m_startTimeMs;

  std::string m_matchId;
  bool m_userRequestedCancel = false;
  bool m_cancelingSearch = false;
  std::deque<std::function<void()>> m_nextTickActions;

  std::optional<services::QueueStatistics> m_statistics;
  std::optional<float> m_estimatedTime;  // seconds after the start
};

}  // namespace Kalvon::SDK
