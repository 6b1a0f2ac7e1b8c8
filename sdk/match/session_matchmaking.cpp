/*
 * Finds an opponent by matchmaking tickets: it makes a ticket, asks after it until it names a
 * match, reads the members and passes the match id on to OnlineSessionCreateMatch. The search is a
 * detached coroutine; its notices and the change of session wait in m_nextTickActions until Tick
 * runs them in order. A ticket step that fails gives back an empty string, and the search begins
 * again with a new ticket. m_userRequestedCancel ends it at the next check, while
 * m_cancelingSearch makes the next wait throw SearchCancelled.
 */
#include "sdk/match/session_matchmaking.h"

#include <fmt/ranges.h>

#include "platform/base/main_queue.h"
#include "sdk/core/core.h"
#include "sdk/core/version_handler.h"
#include "sdk/gamedata/bots.h"
#include "sdk/gamedata/events.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_bot.h"
#include "sdk/match/online_session.h"
#include "sdk/match/session_create_match.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

using base::Task;
using TicketError = PlayfabMatchmakingErrorType;

constexpr std::int64_t DefaultWaitTimeMs = 3000;
constexpr std::int64_t CancelCheckMs = 1000;
constexpr std::int64_t MatchRetryMs = 1000;

// Ends the search from inside any of its waits. It is no std::exception, which the steps would log and survive.
struct SearchCancelled {};

// The constructor calls this while it sets up its members, so a setup without parameters throws
// before there is a session.
const MatchmakingParameters& ParametersOf(const MatchSetup& setup) {
  if (!setup.matchmakingParameters) throw std::runtime_error(setup.id + " has no matchmaking parameters");
  return *setup.matchmakingParameters;
}

// None: the ticket meets bots and people alike.
std::optional<std::int32_t> AllowBotAttribute(DebugBotSetting setting, bool isBot, bool allowBots) {
  // With the default setting a person's ticket says 0 until bots are allowed and then carries no
  // value, while a bot's ticket says 1. Any setting other than the default and ForceMatchAny gives
  // 0 unless it is ForceBots.
  if (setting == DebugBotSetting::ForceMatchAny) return std::nullopt;
  if (setting != DebugBotSetting::Default) return setting == DebugBotSetting::ForceBots ? 1 : 0;
  if (isBot) return 1;
  return allowBots ? std::nullopt : std::optional(0);
}

// It belongs to the service, since it outlives the search: a ticket that is being made just now must be cancelled too.
Task<> CancelTickets(PlayfabMatchmakingService& service, services::EntityKey player, std::string queue) {
  // Player and queue are taken by value because the caller does not wait for this coroutine. It
  // asks again once a frame while a ticket is being created; any other answer ends it, an error
  // included.
  while (true) {
    auto response = co_await service.CancelAllMatchmakingTicketsForPlayerAsync(player, queue, false);
    if (response.errorType != TicketError::IsCreatingTicket) co_return;
    co_await base::MainQueue::NextFrame();
  }
}

// ---- The members of a match, by the attributes of their tickets

// None when one of them cannot be read.
std::optional<std::vector<Value>> ReadAttributes(const std::vector<services::MatchMember>& members) {
  std::vector<Value> attributes;
  for (const services::MatchMember& member : members) {
    // Text that is no JSON becomes an empty value, which has no "Id" either, so both failures end
    // in the check below.
    attributes.push_back(base::ParseJson(member.attributes).value_or(Value()));
    if (!attributes.back()["Id"].As<std::string_view>()) {
      Logger::LogError("Failed to get ID from matchmaking player");
      return std::nullopt;
    }
  }
  return attributes;
}

// Each column is one string with a cell for each opponent, in the same order everywhere. A person
// of level 12 and a bot of level 5 give "12," as levels and "0,1" as bots: the hidden cell stays
// empty but keeps its place.
Value GetOpponentData(const std::vector<Value>& opponents) {
  auto number = [](const Value& attribute) {
    std::optional<std::int32_t> value = attribute.As<std::int32_t>();
    return value ? std::to_string(*value) : "";
  };
  auto column = [&](std::string_view key, bool ofBotsToo) {
    std::vector<std::string> cells;
    for (const Value& opponent : opponents) {
      bool isHidden = !ofBotsToo && number(opponent["Bot"]) == "1";
      cells.push_back(key == "Id" ? base::TextOf(opponent[key]) : isHidden ? "" : number(opponent[key]));
    }
    return fmt::to_string(fmt::join(cells, ","));
  };
  return Value::Map({{"opponent_player_id", column("Id", true)},
                     {"opponent_level", column("Level", false)},
                     {"opponent_xp", column("Skill", false)},
                     {"opponent_stadium", column("Stadium", false)},
                     {"is_bot_opponent", column("Bot", true)},
                     {"opponent_trophies", column("Skill", false)}});
}

}  // namespace

// The skill score and the start time are taken once, here. A new ticket within the same search
// repeats the score, and the waiting time runs on across tickets.
OnlineSessionMatchmaking::OnlineSessionMatchmaking(PhotonOnlineSession& session, const EventDefinition& event,
                                                   Value displayData)
    : OnlineSessionState(session),
      m_service(*m_core.MatchmakingService()),
      m_matchSetup(*event.matchSetup),
      m_parameters(ParametersOf(m_matchSetup)),
      m_entityKey(m_core.User()->EntityKey()),
      m_currentSkillScore(m_core.OnlineBotController().IsEnabled()
                              ? m_core.OnlineBotController().GetBotData()->skillRating
                              : m_core.User()->CalculateStreakSkillRating(m_matchSetup)),
      m_displayData(std::move(displayData)),
      m_startTimeMs(base::Profiler::TimeMs()) {}

void OnlineSessionMatchmaking::OnActivate() { base::Detach(MatchmakingAsync()); }
// After a successful search m_matchId is set, and this cancels nothing.
void OnlineSessionMatchmaking::OnDeactivate() { CancelTicket(); }

// What the search does to the match and the session happens here, so never while the app is paused.
void OnlineSessionMatchmaking::Tick(float) {
  // The conditions are tested again before each action, because an action may change the session,
  // and what is queued behind it must then not run. Without a match controller the actions stay in
  // the queue.
  while (!m_nextTickActions.empty() && &m_session.SessionState() == this && m_core.MatchController()) {
    // Taken out of the queue before it runs, so an action may queue another one, which then runs
    // in the same tick.
    std::function<void()> action = std::move(m_nextTickActions.front());
    m_nextTickActions.pop_front();
    Logger::Log("Run on next tick!");
    action();
  }
}

void OnlineSessionMatchmaking::EnqueueOnNextTick(std::function<void()> action) {
  Logger::Log("EnqueueOnNextTick");
  m_nextTickActions.push_back(std::move(action));
}

// ---- The search

Task<> OnlineSessionMatchmaking::MatchmakingAsync() {
  Logger::Log("Start async matchmaking process");
  EnqueueOnNextTick([this] { m_core.InvokeOnMatchmaking(); });
  try {
    while (true) {
      bool isFound = co_await SearchOpponentAsync();
      if (isFound) break;
      // Without one of these flags a failed search only means another try in the next frame. After
      // an outdated version CancelSearch has already run, and the second call does nothing.
      if (m_userRequestedCancel || m_cancelingSearch) {
        Logger::Log("Canceling matchmaking from user request");
        co_return CancelSearch();
      }
      co_await base::MainQueue::NextFrame();
    }
    Logger::Log("SearchOpponentAsync successful");
  } catch (const SearchCancelled&) {
    // Nothing is left to do here: CancelSearch, which set the flag behind this, has also queued
    // the way back to the idle state.
    Logger::Log("Task canceled");
  }
}

Task<bool> OnlineSessionMatchmaking::SearchOpponentAsync() {
  Logger::Log("Start search opponent async");
  std::string ticketId = co_await CreateTicketAsync();
  if (ticketId.empty()) co_return false;
  // From here on CancelTicket leaves the ticket alone, as it has become a match.
  m_matchId = co_await GetMatchmakingTicketStatusAsync(ticketId);
  if (m_matchId.empty()) co_return false;
  EnqueueOnNextTick([this] { m_core.InvokeOnMatchFound(); });

  std::optional<std::vector<services::MatchMember>> members = co_await GetMatchAsync();
  std::optional<std::vector<Value>> attributes = members ? ReadAttributes(*members) : std::nullopt;
  if (!attributes) {
    // This makes MatchmakingAsync end the search. A bare false would start a new ticket while
    // m_matchId still names this match, and CancelTicket would then skip that ticket.
    m_userRequestedCancel = true;
    co_return false;
  }
  std::vector<std::string> userIds;
  std::vector<Value> opponents;
  for (const Value& member : *attributes) {
    // The list of ids includes this player, the list of opponents does not.
    userIds.push_back(base::TextOf(member["Id"]));
    if (userIds.back() != m_core.User()->UserID()) opponents.push_back(member);
  }
  EnqueueOnNextTick([this, opponents] {
    m_core.MatchController()->SetOpponentAttributes(opponents.empty() ? Value() : opponents[0]);
  });
  // Queued last, since Tick runs nothing more of this session once it has been replaced. The lists
  // are captured by value because the coroutine has ended by the time this runs.
  EnqueueOnNextTick([this, opponents, userIds, ticketId] {
    m_session.SendMatchmakingAnalytics(m_matchId, GetOpponentData(opponents));
    m_session.ChangeSessionState(
        std::make_unique<OnlineSessionCreateMatch>(m_session, m_matchId, m_matchSetup, userIds, ticketId));
  });
  co_return true;
}

Task<std::string> OnlineSessionMatchmaking::CreateTicketAsync() {
  try {
    while (true) {
      // A ticket that refuses bots runs out about when they are allowed.
      bool allowBots = AllowBots();
      // Built anew for each try, since bots may have become allowed in the meantime.
      SetTicketParameters(allowBots);
      // If bots are allowed after 20 s, a first ticket made at once runs out at about 20 s. One
      // made at 5 s, after a retry, still gets the full 20 s and lasts until about 25 s.
      auto response = co_await m_service.CreateMatchmakingTicketAsync(
          m_entityKey, m_ticketParameters, allowBots ? m_parameters.ticketDurationSeconds : BotMatchTime(),
          m_matchSetup.id);
      Logger::Log("Create ticket playfab error result: {}", base::NameOf(response.errorType));

      std::optional<std::string> ticketId = response.result;
      if (response.errorType == TicketError::TooManyTickets) {
        // An empty string counts as an answer here: it leaves this loop, and the whole search
        // starts over. Only a missing value goes round again.
        ticketId = co_await FindLostTicketAsync();
      } else if (response.errorType == TicketError::TooManyRequests) {
        co_await WaitAndCheckCancelAsync(m_service.RecommendedCreateTicketWaitTimeMs());
      } else if (!ticketId) {
        co_await WaitAndCheckCancelAsync(DefaultWaitTimeMs);  // the search before this one is still at work
      }
      // Asked even when a ticket has come. It is not followed up then; CancelTickets, which
      // repeats while a ticket is being created, sees to it.
      if (m_userRequestedCancel) {
        Logger::Log("Create ticket aborted: User requested cancel.");
        co_return "";
      }
      if (ticketId) co_return *ticketId;
    }
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to create matchmaking ticket!");
    co_return "";
  }
}

// The backend still holds a ticket of the player's, of an earlier run perhaps.
Task<std::string> OnlineSessionMatchmaking::FindLostTicketAsync() {
  while (true) {
    auto response = co_await m_service.ListMatchmakingTicketsForPlayerAsync(m_entityKey, m_matchSetup.id);
    Logger::Log("List all tickets playfab error result: {}", base::NameOf(response.errorType));

    std::optional<std::string> ticketId;
    if (response.errorType == TicketError::TooManyRequests) {
      co_await WaitAndCheckCancelAsync(m_service.RecommendedListAllTicketsWaitTimeMs());
    } else if (response.result && !response.result->empty()) {
      Logger::Log("Lost ticket found.");
      // The first ticket is taken up as if it had just been made.
      ticketId = response.result->front();
    } else {
      if (response.result) Logger::Log("Lost ticket unsuccessful: User seems to have no tickets.");
      co_await WaitAndCheckCancelAsync(DefaultWaitTimeMs);
      // An empty list and any error but too many requests end here: after the wait the caller gets
      // no ticket and begins a new search.
      ticketId = "";
    }
    if (m_userRequestedCancel) {
      Logger::Log("Find lost ticket aborted: User requested cancel.");
      co_return "";
    }
    if (ticketId) co_return *ticketId;
  }
}

Task<std::string> OnlineSessionMatchmaking::GetMatchmakingTicketStatusAsync(std::string ticketId) {
  try {
    // At the end of a round a missing match id means to ask again, an empty one to give this
    // ticket up, and any other is the match found.
    for (std::size_t checkCount = 0;; ++checkCount) {
      // Detached, so that a slow answer about the queue does not hold up the questions about the
      // ticket.
      base::Detach(UpdateQueueStatusAsync());
      // The wait comes before the question, the first one included, and its length depends on how
      // many have been asked.
      co_await WaitAndCheckCancelAsync(GetTicketWaitTimeMs(checkCount));
      auto response = co_await m_service.GetMatchmakingTicketAsync(ticketId, m_matchSetup.id);

      std::optional<std::string> matchId;
      if (const std::optional<services::Ticket>& ticket = response.result) {
        Logger::Log("Ticket status:{}", ticket->status);
        if (ticket->status == "Matched") {
          matchId = ticket->matchId;
        } else if (ticket->status == "Canceled") {
          Logger::Log("Ticket has been canceled, exit to try again with a new ticket or exit the process. Reason: {}",
                      ticket->cancellationReason);
          if (ticket->cancellationReason == "Outdated") {
            m_session.SetOutdated();
            // The user has not cancelled here, so it is m_cancelingSearch that keeps
            // MatchmakingAsync from making another ticket.
            CancelSearch();
            co_return "";
          }
          co_await WaitAndCheckCancelAsync(DefaultWaitTimeMs);
          matchId = "";
        }
      } else if (response.errorType == TicketError::TooManyRequests) {
        co_await WaitAndCheckCancelAsync(m_service.RecommendedGetTicketWaitTimeMs());
      } else {
        // Caught just below, so an unexpected error costs this ticket but not the search.
        throw std::runtime_error(
            fmt::format("Get ticket playfab response error not accounted for: {}", base::NameOf(response.errorType)));
      }
      if (m_userRequestedCancel) {
        Logger::Log("Get ticket aborted: User requested cancel.");
        co_return "";
      }
      if (matchId) co_return *matchId;
    }
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to get matchmaking ticket!");
    co_return "";
  }
}

Task<std::optional<std::vector<services::MatchMember>>> OnlineSessionMatchmaking::GetMatchAsync() {
  try {
    auto response = co_await m_service.GetMatchAsync(m_matchSetup.id, m_matchId, true, true);
    // The opponent waits in the room meanwhile.
    while (response.errorType == TicketError::TooManyRequests && !m_userRequestedCancel) {
      // A cancel by the user cuts this wait short, and the loop ends after one more question. A
      // cancelled search throws out of it.
      co_await WaitAndCheckCancelAsync(MatchRetryMs);
      response = co_await m_service.GetMatchAsync(m_matchSetup.id, m_matchId, true, true);
    }
    // The empty result is passed on, and SearchOpponentAsync then ends the search.
    if (!response.result) Logger::LogError("Failed to get match details: {}", base::NameOf(response.errorType));
    co_return response.result;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to get match details");
    co_return std::nullopt;
  }
}

// ---- What a ticket says

bool OnlineSessionMatchmaking::AllowBots() const {
  // A score below the threshold allows bots from the first ticket. Otherwise time decides: with a
  // bot time of 20 s the answer is no at 19.9 s and yes at 20 s, counted from the start of the
  // search and not of the ticket.
  return m_core.OnlineBotController().IsBotToOnlyMatchHumans() ||
         m_currentSkillScore < m_parameters.alwaysBotsTrophiesThreshold ||
         MatchmakingTime() >= static_cast<float>(BotMatchTime());
}

std::int32_t OnlineSessionMatchmaking::BotMatchTime() const {
  return m_parameters.MatchBotSeconds(m_core.User()->ExperienceLevel());
}

void OnlineSessionMatchmaking::SetTicketParameters(bool allowBots) {
  const User& user = *m_core.User();
  // Null unless this client plays as a bot that is to meet people only. The bot then lends its
  // level, its deck if it has one, and the mark "Bot", while the id stays the user's.
  const BotData* bot =
      m_core.OnlineBotController().IsBotToOnlyMatchHumans() ? m_core.OnlineBotController().GetBotData() : nullptr;
  m_ticketParameters = Value::Map({
      {"Version", m_session.MatchmakingVersion() + "_data_" + m_core.Version()->GameDataVersion()},
      {"Id", user.UserID()},
      {"Skill", m_currentSkillScore},
      {"Level", m_parameters.FakeLevelParameter(bot ? bot->experienceLevel : user.ExperienceLevel())},
      {"Streak", user.Streak().win - user.Streak().lose},
      {"AvgCardsLevel",
       bot && bot->botDeck ? bot->botDeck->GetAverageCardsLevel() : user.CurrentDeck().GetAverageCardsLevel()},
      {"Bot", bot ? 1 : 0},
      {"Display", m_displayData},
      {"StreakSkillRating", m_currentSkillScore},
      {"Stadium", bot ? Value() : Value(user.CurrentStadiumIndex())},
  });
  // With no value the key is left out altogether. The map is new for each ticket, so none can
  // remain from the one before.
  if (std::optional<std::int32_t> allowBot = AllowBotAttribute(m_service.GetDebugBotSetting(), bot, allowBots)) {
    m_ticketParameters.Set("AllowBot", *allowBot);
  }
}

// ---- Cancelling

void OnlineSessionMatchmaking::OnCancelMatchRequest() {
  // This only raises the flag and withdraws the ticket. The search notices the flag at its next
  // check and then calls CancelSearch, which changes the session.
  m_userRequestedCancel = true;
  CancelTicket();
}

void OnlineSessionMatchmaking::ApplicationPaused(bool paused) {
  // Coming back does not resume the search. The pause has ended it, and the next Tick carries out
  // what CancelSearch queued.
  if (!paused) return;
  Logger::Log("Application paused, cancelling matchmaking ticket");
  CancelSearch();
}

void OnlineSessionMatchmaking::CancelSearch() {
  // Pause, outdated version and user request can all lead here. The exchange lets the first
  // through, so the controller is told of the cancellation once.
  if (std::exchange(m_cancelingSearch, true)) return;
  CancelTicket();
  EnqueueOnNextTick([this] {
    m_session.SendMatchmakingAnalytics(std::nullopt, {});
    m_core.MatchController()->MatchRequestCancelled();
    // Last, as the session is left with this.
    m_session.SetIdleState();
  });
}

void OnlineSessionMatchmaking::CancelTicket() {
  if (!m_matchId.empty()) return Logger::Log("Skipping Cancelling matchmaking ticket. A match has already been found.");
  Logger::Log("Cancelling matchmaking ticket");
  base::Detach(CancelTickets(m_service, m_entityKey, m_matchSetup.id));
}

// Waits in pieces of at most a second, so that a cancel is noticed soon: 2500 ms become 1000, 1000
// and 500. A user's cancel returns early and leaves the check of the flag to the caller; a
// cancelled search throws, even if there was nothing to wait for.
Task<> OnlineSessionMatchmaking::WaitAndCheckCancelAsync(std::int64_t waitMs) {
  for (; waitMs > 0 && !m_cancelingSearch; waitMs -= CancelCheckMs) {
    co_await base::MainQueue::Delay(std::min(waitMs, CancelCheckMs));
    if (m_userRequestedCancel) {
      Logger::Log("Aborting wait faster because of pending user cancellation!");
      break;
    }
  }
  if (m_cancelingSearch) throw SearchCancelled{};
}

// ---- How long it will take

float OnlineSessionMatchmaking::MatchmakingTime() const {
  return static_cast<float>(base::Profiler::TimeMs() - m_startTimeMs) / 1000;
}

std::int32_t OnlineSessionMatchmaking::GetTicketWaitTimeMs(std::size_t statusCheckCount) const {
  return m_parameters.GetTicketQueryTime(statusCheckCount, m_core.OnlineBotController().IsBotToOnlyMatchHumans());
}

// The service answers one of these a minute.
Task<> OnlineSessionMatchmaking::UpdateQueueStatusAsync() {
  auto response = co_await m_service.GetQueueStatisticsAsync(m_matchSetup.id);
  // On a failure the earlier figures and the estimate made from them stay.
  if (!response.result) co_return;
  m_statistics = response.result;
  Logger::Log("{}", UpdateDebugStatus());
  ComputeEstimatedTime(true);
}

// The first of the queue's times that has not passed yet, else the second look at a ticket that accepts bots.
void OnlineSessionMatchmaking::ComputeEstimatedTime(bool forceEstimation) {
  // Each early return below leaves no estimate, which callers take as unknown.
  m_estimatedTime.reset();
  const float now = MatchmakingTime();
  auto waitSeconds = [this](std::size_t check) { return static_cast<float>(GetTicketWaitTimeMs(check)) / 1000; };
  // Before the first look at the ticket there is no estimate, unless new figures from the queue
  // force one.
  if (now < waitSeconds(0) && !forceEstimation) return;

  // Counted from the start of the search, like all times here. With waits of 6 s each and bots
  // after 20 s this gives 32 s, or 12 s once bots are allowed.
  float estimate = waitSeconds(0) + waitSeconds(1) + static_cast<float>(AllowBots() ? 0 : BotMatchTime());
  const services::QueueStatistics queue = m_statistics.value_or(services::QueueStatistics());
  for (double seconds : {queue.averageSeconds, queue.percentile50, queue.percentile90, queue.percentile99}) {
    // At 20 s, with an average of 15 s and percentiles of 12, 40 and 90 s, the first two are
    // passed over and 40 s is taken.
    if (seconds <= now) continue;
    estimate = static_cast<float>(seconds);
    break;
  }
  // The fallback may have passed as well: 32 s is of no use at 35 s.
  if (estimate < now) return;
  Logger::Log("Estimated time to wait: {}", estimate);
  m_estimatedTime = estimate;
}

std::optional<float> OnlineSessionMatchmaking::GetEstimatedTimeToFindOpponent() {
  const float now = MatchmakingTime();
  // An estimate that has passed is replaced or dropped here, so the time left is never negative:
  // 40 s estimated, asked at 25 s, leaves 15 s.
  if (!m_estimatedTime || *m_estimatedTime < now) ComputeEstimatedTime(false);
  return m_estimatedTime ? std::optional(*m_estimatedTime - now) : std::nullopt;
}

std::string OnlineSessionMatchmaking::UpdateDebugStatus() const {
  const std::string& queue = m_matchSetup.id;
  std::string text = fmt::format(
      "Version: {}\nQueue: {}\nTicket params: {}\nRequest cancel: {}\nCurrent matches:{}\nPlayers in matches: {}\n"
      "Players in queue {}: {}\n",
      m_session.MatchmakingVersion(), queue, base::TextOf(m_ticketParameters), base::TextOf(m_userRequestedCancel),
      m_session.Client().RoomCount(), m_session.Client().PlayersInRooms(), queue,
      m_statistics ? m_statistics->playersMatching : 0);
  // Until the queue's first answer the text shows 0 players in it and leaves out the waiting
  // times.
  if (!m_statistics) return text;
  return text + fmt::format(
                    "Average wait time in queue {}: {:.2f}s \n"
                    "% time in queue (50% / 90% / 99%): {:.2f}s / {:.2f}s / {:.2f}s",
                    queue, m_statistics->averageSeconds, m_statistics->percentile50, m_statistics->percentile90,
                    m_statistics->percentile99);
}

}  // namespace Kalvon::SDK
