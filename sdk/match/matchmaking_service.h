#pragma once
// The way to the backend's matchmaking queues. It sends no more requests than the backend allows, and keeps the making
// and the cancelling of tickets apart.

#include <deque>
#include <optional>
#include <string>

#include "platform/base/task.h"
#include "platform/services/backend.h"

namespace Kalvon::SDK {

class Core;

enum class PlayfabMatchmakingErrorType {
  None,
  TooManyRequests,
  TooManyTickets,
  AlreadyDoingIt,
  IsCancellingTickets,
  IsCreatingTicket,
  HasNoTickets,
  IsAlreadyInMatch,
};

// A refusal that the caller can wait out is an error type. Any other error of the backend fails the task.
template <class T>
struct PlayfabMatchmakingResponse {
  PlayfabMatchmakingErrorType errorType = PlayfabMatchmakingErrorType::None;
  std::optional<T> result = {};  // there exactly when the type is None
};

// Whom a developer wants to meet.
enum class DebugBotSetting { Default, ForceBots, ForceNoBots, ForceMatchAny };

// So many requests in any minute.
class RequestLimiter {
 public:
  static constexpr std::int64_t LimitedTimeMs = 60'000;

  RequestLimiter(std::int32_t requestsPerLimitedTime, std::string_view refusal)
      : m_limit(requestsPerLimitedTime), m_refusal(refusal) {}

  bool IsRequestingTooManyTimes();  // false counts as a request that is sent
  std::int64_t RecommendedWaitTimeMs() const { return LimitedTimeMs / m_limit; }

 private:
  std::int32_t m_limit;
  std::string_view m_refusal;  // for the log; empty: silent
  std::deque<std::int64_t> m_times;
};

class PlayfabMatchmakingService : public base::Lifetime {
 public:
  template <class T>
  using Response = base::Task<PlayfabMatchmakingResponse<T>>;

  explicit PlayfabMatchmakingService(Core& core);
  explicit PlayfabMatchmakingService(services::IMatchmaking& backend) : m_backend(backend) {}
  ~PlayfabMatchmakingService();

  // A queue is named by its match type; the time is in seconds.
  Response<std::string> CreateMatchmakingTicketAsync(services::EntityKey entityKey, base::Value ticketParameters,
                                                     std::int32_t giveUpTime, std::string queueName);
  Response<services::Ticket> GetMatchmakingTicketAsync(std::string ticketId, std::string queueName);
  Response<std::vector<services::MatchMember>> GetMatchAsync(std::string queueName, std::string matchId,
                                                             bool returnMemberAttributes, bool escapeObject);
  Response<std::vector<std::string>> ListMatchmakingTicketsForPlayerAsync(services::EntityKey entityKey,
                                                                          std::string queueName);
  Response<services::QueueStatistics> GetQueueStatisticsAsync(std::string queueName);
  Response<services::Nothing> CancelAllMatchmakingTicketsForPlayerAsync(services::EntityKey entityKey,
                                                                        std::string queueName,
                                                                        bool forceWithoutTickets);

  std::int64_t RecommendedGetMatchWaitTimeMs() const { return m_getMatch.RecommendedWaitTimeMs(); }
  std::int64_t RecommendedGetTicketWaitTimeMs() const { return m_getTicket.RecommendedWaitTimeMs(); }
  std::int64_t RecommendedCreateTicketWaitTimeMs() const { return m_createTicket.RecommendedWaitTimeMs(); }
  std::int64_t RecommendedListAllTicketsWaitTimeMs() const { return m_listTickets.RecommendedWaitTimeMs(); }
  std::int64_t RecommendedQueueStatisticsWaitTimeMs() const { return m_queueStatistics.RecommendedWaitTimeMs(); }

  DebugBotSetting GetDebugBotSetting() const { return m_debugBotSetting; }
  void SetDebugBotSetting(DebugBotSetting setting) { m_debugBotSetting = setting; }

 private:
  services::IMatchmaking& m_backend;
  DebugBotSetting m_debugBotSetting = DebugBotSetting::Default;
  bool m_playerHasATicket = false;  // as far as this run knows
  bool m_isCreatingTicket = false;
  bool m_isCancellingTicket = false;
  RequestLimiter m_getMatch{3, "Get match aborted"};
  RequestLimiter m_getTicket{10, "Get matchmaking ticket aborted"};
  RequestLimiter m_createTicket{5, "Creating matchmaking ticket aborted"};
  RequestLimiter m_listTickets{3, "List matchmaking tickets aborted"};
  RequestLimiter m_queueStatistics{1, ""};
};

}  // namespace Kalvon::SDK
