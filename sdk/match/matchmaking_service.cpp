/*
 * Sends matchmaking requests to the backend and turns its answers into either a result or an error
 * type the caller can react to. Each method first checks whether it may send at all and otherwise
 * answers with a Refusal, without reaching the backend. What does go out passes through ResponseOf
 * on its way back. Creating and cancelling also share flags that shut each other out while a
 * request is under way, and a note of whether the player has a ticket.
 */
#include "sdk/match/matchmaking_service.h"

#include <fmt/format.h>

#include "platform/base/json.h"
#include "platform/base/logger.h"
#include "platform/base/profiler.h"
#include "platform/services/services.h"
#include "sdk/core/core.h"

namespace Kalvon::SDK {
namespace {

using base::Logger;
using TicketError = PlayfabMatchmakingErrorType;

constexpr int MatchmakingRateLimitExceeded = 2054;

// Two backend errors become error types with an empty result. Any other is thrown, and so reaches
// whoever awaits the task.
template <class T>
PlayfabMatchmakingResponse<T> ResponseOf(services::Outcome<T> answer) {
  if (answer.Ok()) return {.result = std::move(answer.Result())};
  const services::ServiceError& error = answer.Error();
  if (error.code == services::ErrorCode::MatchmakingTicketMembershipLimitExceeded) {
    Logger::Log("Matchmaking ticket membership limit exceeded after playfab call.");
    return {TicketError::TooManyTickets};
  }
  if (error.code == MatchmakingRateLimitExceeded) {
    Logger::Log("Matchmaking rate limit exceeded after playfab call.");
    return {TicketError::TooManyRequests};
  }
  throw std::runtime_error(
      fmt::format("{}\nError code:{}-{}\nHttp code:{}", error.message, error.name, error.code, error.httpStatus));
}

// An answer without a request, of whatever kind.
struct Refusal {
  explicit Refusal(TicketError reason, std::string_view message = {}) : type(reason) {
    if (!message.empty()) Logger::Log("{}", message);
  }
  // The conversion is a template so that the same co_return Refusal fits every response type. The
  // result stays empty.
  template <class T>
  operator PlayfabMatchmakingResponse<T>() const {
    return {type};
  }

  TicketError type;
};

}  // namespace

bool RequestLimiter::IsRequestingTooManyTimes() {
  std::int64_t now = base::Profiler::TimeMs();
  // An entry is removed before one is added, so the queue never holds more than the limit and its
  // front is the request that many sends ago.
  if (std::ssize(m_times) == m_limit) {
    // With a limit of 3 and requests at 0, 10000 and 20000 ms, one at 60000 is still refused, as 0
    // >= 0. At 60001 the front has expired and the request goes through. A refused request is not
    // recorded, so asking again doesn't prolong the wait.
    if (m_times.front() >= now - LimitedTimeMs) {
      if (!m_refusal.empty()) {
        Logger::Log("{}. More than {} request detected in the latest {} seconds.", m_refusal, m_limit,
                    LimitedTimeMs / 1000);
      }
      return true;
    }
    m_times.pop_front();
  }
  m_times.push_back(now);
  return false;
}

PlayfabMatchmakingService::PlayfabMatchmakingService(Core& core) : m_backend(core.Services().Matchmaking()) {}
// Called in this body because the flags and limiters still exist here; by the time the base
// destructor runs they are gone.
PlayfabMatchmakingService::~PlayfabMatchmakingService() { EndLifetime(); }

// ---- Making and cancelling tickets

auto PlayfabMatchmakingService::CreateMatchmakingTicketAsync(services::EntityKey entityKey,
                                                             base::Value ticketParameters, std::int32_t giveUpTime,
                                                             std::string queueName) -> Response<std::string> {
  if (m_isCreatingTicket) {
    co_return Refusal(TicketError::AlreadyDoingIt,
                      "Creating matchmaking ticket aborted: There is already a thread doing it.");
  }
  if (m_isCancellingTicket) {
    co_return Refusal(TicketError::IsCancellingTickets,
                      "Creating matchmaking ticket aborted: All tickets are in the process of being cancelled.");
  }
  // Asked last, because a yes already uses up one of the places. Attempts that the flags turn away
  // cost nothing. The limiter writes its own log line, so the Refusal carries no message.
  if (m_createTicket.IsRequestingTooManyTimes()) co_return Refusal(TicketError::TooManyRequests);

  // Set before the first co_await, so that a call arriving during the wait sees it. The guard
  // clears it on every way out, also when ResponseOf throws.
  m_isCreatingTicket = true;
  base::OnExit done([this] { m_isCreatingTicket = false; });
  Logger::Log("Create matchmaking ticket queue={} params={}", queueName, base::WriteJson(ticketParameters));
  auto response = ResponseOf(co_await m_backend.CreateTicket(entityKey, ticketParameters, giveUpTime, queueName));
  // Too many: one is left from an earlier run, and has to be cancelled like a new one.
  if (response.result || response.errorType == TicketError::TooManyTickets) m_playerHasATicket = true;
  co_return response;
}

auto PlayfabMatchmakingService::CancelAllMatchmakingTicketsForPlayerAsync(services::EntityKey entityKey,
                                                                          std::string queueName,
                                                                          bool forceWithoutTickets)
    -> Response<services::Nothing> {
  if (m_isCreatingTicket) {
    co_return Refusal(TicketError::IsCreatingTicket,
                      "Cancelling matchmaking ticket aborted: There is a ticket in the process of being created.");
  }
  if (m_isCancellingTicket) {
    co_return Refusal(TicketError::AlreadyDoingIt,
                      "Cancelling matchmaking ticket aborted: There is already a thread doing it.");
  }
  // The flag knows nothing of tickets from an earlier run until the backend complains about them.
  // A caller who wants those gone as well has to force the request.
  if (!m_playerHasATicket && !forceWithoutTickets) {
    co_return Refusal(TicketError::HasNoTickets,
                      "Cancelling matchmaking ticket aborted: The player has not created any tickets yet.");
  }

  m_isCancellingTicket = true;
  base::OnExit done([this] { m_isCancellingTicket = false; });
  Logger::Log("Starting matchmaking cancel all ticket");
  auto response = ResponseOf(co_await m_backend.CancelAllTickets(entityKey, queueName));
  // After a failure the flag stays set, so that cancelling can be tried again without force.
  if (response.result) {
    Logger::Log("Cancelling matchmaking ticket done");
    m_playerHasATicket = false;
  }
  co_return response;
}

// ---- Questions

auto PlayfabMatchmakingService::GetMatchmakingTicketAsync(std::string ticketId, std::string queueName)
    -> Response<services::Ticket> {
  // The questions don't look at the creating and cancelling flags. Each has its own limiter, so
  // frequent polling of a ticket takes nothing from the others.
  if (m_getTicket.IsRequestingTooManyTimes()) co_return Refusal(TicketError::TooManyRequests);
  co_return ResponseOf(co_await m_backend.GetTicket(ticketId, queueName));
}

auto PlayfabMatchmakingService::GetMatchAsync(std::string queueName, std::string matchId, bool returnMemberAttributes,
                                              bool escapeObject) -> Response<std::vector<services::MatchMember>> {
  if (m_getMatch.IsRequestingTooManyTimes()) co_return Refusal(TicketError::TooManyRequests);
  co_return ResponseOf(co_await m_backend.GetMatch(queueName, matchId, returnMemberAttributes, escapeObject));
}

auto PlayfabMatchmakingService::ListMatchmakingTicketsForPlayerAsync(services::EntityKey entityKey,
                                                                     std::string queueName)
    -> Response<std::vector<std::string>> {
  if (m_listTickets.IsRequestingTooManyTimes()) co_return Refusal(TicketError::TooManyRequests);
  co_return ResponseOf(co_await m_backend.ListTickets(entityKey, queueName));
}

auto PlayfabMatchmakingService::GetQueueStatisticsAsync(std::string queueName) -> Response<services::QueueStatistics> {
  // The limit is one, so a second question within the same 60 seconds is refused.
  if (m_queueStatistics.IsRequestingTooManyTimes()) co_return Refusal(TicketError::TooManyRequests);
  co_return ResponseOf(co_await m_backend.GetQueueStatistics(queueName));
}

}  // namespace Kalvon::SDK
