/*
 * Plays matches on its own, as a configured bot. Start checks the configuration, picks the bot's
 * data and launches Run, which plays one match after another until a stop is requested.
 * PlayOneMatch selects an event, requests a match, waits for an opponent, waits for the end and
 * leaves. The progress of a match is found by polling the state of the core's match controller,
 * which may vanish between two looks. The same polls offer a status report, which goes out only
 * when its time has come, and whose reply can shut the program down.
 */
#include "sdk/match/online_bot.h"

#include <fmt/ranges.h>

#include <random>

#include "platform/base/chance.h"
#include "platform/base/main_queue.h"
#include "platform/base/text.h"
#include "platform/services/http.h"
#include "sdk/backend/backend_client.h"
#include "sdk/backend/http_requests.h"
#include "sdk/core/connection_monitor.h"
#include "sdk/core/core.h"
#include "sdk/core/core_builders.h"
#include "sdk/core/core_config.h"
#include "sdk/core/core_state.h"
#include "sdk/core/version_handler.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/events/events.h"
#include "sdk/match/match_bot.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

constexpr std::int64_t BotPollMs = 1000;
constexpr std::int64_t SelectEventMs = 5000;

// The range must not be empty, since the distribution would get an upper bound of -1; both callers
// check that first. The result refers into the range: with three elements the places are 0 to 2.
template <class Range>
const auto& AnyOf(const Range& range) {
  base::Chance random;
  std::uniform_int_distribution<std::ptrdiff_t> place(0, std::ranges::distance(range) - 1);
  return *std::ranges::next(range.begin(), place(random));
}

// Without a match controller this is false for any states, which is what ends the polling loops
// when the match disappears.
bool IsMatchIn(const Core& core, std::initializer_list<MatchController::EState> states) {
  return core.MatchController() && std::ranges::count(states, core.MatchController()->State()) > 0;
}

bool HasLastedLongerThan(std::int64_t startMs, std::int32_t seconds) {
  // Widened before multiplying, as a large number of seconds would overflow 32 bits in
  // milliseconds. The limit itself is still allowed: 120 seconds are exceeded from 120001 ms on.
  return base::Profiler::TimeMs() - startMs > std::int64_t{seconds} * 1000;
}

}  // namespace

OnlineBotController::~OnlineBotController() { EndLifetime(); }

bool OnlineBotController::Start(const std::string& configFile, const std::string& configId, std::int32_t botIdx,
                                std::string reportUrl) {
  auto refuse = [](std::string_view reason, std::string_view subject) {
    Logger::LogError("{}{}", reason, subject);
    return false;
  };
  if (IsEnabled()) return refuse("Online bot is already active! ", BotDataId());
  Logger::Log("Requesting OnlineBot START configId:{}", configId);
  std::optional<OnlineBotGroupConfig> group = OnlineBotGroupConfig::LoadFromFile(m_core.DataFolder() / configFile);
  if (!group) return refuse("Failed to load bots group configuration file: ", configFile);
  const OnlineBotConfig* config = group->GetConfig(configId);
  if (!config) return refuse("Invalid bot config id: ", configId);

  const auto& bots = m_core.GameData()->bots.data;
  // A configuration without a bot id takes a random bot. If there are no bots, AnyOf can't be
  // used, and the lookup decides instead.
  bool isAnyBot = config->botDataId.empty() && std::ranges::distance(bots) > 0;
  m_botData = isAnyBot ? &AnyOf(bots) : bots.Find(config->botDataId);
  if (!m_botData) return refuse("BotId not found: ", config->botDataId);

  // A copy, because config points into the group, which ends with this function. The loop reads
  // these fields, so they are filled before it is launched.
  m_config = *config;
  m_botIdx = botIdx;
  m_reportUrl = std::move(reportUrl);
  base::Detach(Run());
  return true;
}

void OnlineBotController::Stop() {
  Logger::Log("Requesting OnlineBot STOP");
  // Only a flag, which the loop looks at between matches, while selecting an event and while
  // waiting for an opponent. A match that is being played goes on to its end or its time limit.
  m_stopRequested = true;
}

std::string OnlineBotController::BotDataId() const { return m_botData ? m_botData->id : std::string(); }

std::unique_ptr<BaseMatchUserController> OnlineBotController::GetMatchUserController() const {
  // Needs the bot data, so Start must have succeeded before.
  return m_core.Builders().CreateMatchBot(m_core, *m_botData);
}

// ---- The loop

// The bot outlives the core's services. Its waits are the core's, so that the loop ends when the shutdown begins.
Task<> OnlineBotController::Wait(std::int64_t milliseconds) const {
  return base::Bound(m_core, base::MainQueue::Delay(milliseconds));
}

Task<> OnlineBotController::Run() {
  BotLog(m_config.ToString());
  CheckSendReport("Init");
  if (!m_config.alias.empty()) {
    // A copy that lives in the coroutine, so it holds across the wait below.
    const std::string alias = AnyOf(m_config.alias);
    BotLog("Set alias " + alias);
    co_await base::Bound(m_core, m_core.User()->SetAlias(alias, "en"));
    CheckSendReport("SetAlias");
  }
  while (!m_stopRequested) {
    try {
      co_await PlayOneMatch();
    } catch (const std::exception&) {
      // One failed match must not end the bot. The wait after the handler keeps a lasting error
      // from repeating without a pause.
      BotLogException("Error in Online bot loop!");
      CheckSendReport("Error");
    }
    co_await Wait(BotPollMs);
  }
}

// A match that is there already, such as one that is being rejoined, is played first.
Task<> OnlineBotController::PlayOneMatch() {
  // Cleared so that the selection below runs, and so that reports during a match that was there
  // already don't name the previous event.
  m_selectedEvent = nullptr;
  if (!m_core.MatchController()) {
    // The selection leaves the event null when nothing fits, and is tried again after five
    // seconds. The wait also follows a successful choice, and a stop requested meanwhile prevents
    // the match request.
    while (!m_selectedEvent) {
      co_await SelectEventToPlayAsync();
      CheckSendReport("SelectEvent");
      co_await Wait(SelectEventMs);
      if (m_stopRequested) co_return;
    }
    BotLog("Request new match " + m_selectedEvent->id);
    m_core.RequestNewMatch(m_selectedEvent->id);
  }
  bool hasOpponent = co_await WaitForOpponentAsync();
  if (!hasOpponent) co_return;
  co_await WaitFinishMatchAsync();
  // The wait also ends when the controller has gone, and then there is nothing to leave.
  if (!m_core.MatchController()) co_return;
  BotLog("Exit match");
  m_core.ExitCurrentMatch();
}

bool OnlineBotController::MayPlay(const EventDefinition& event) const {
  auto isListed = [&](std::string_view word) { return std::ranges::count(m_config.eventTypes, word) > 0; };
  // Logs and returns true, so that it can end a condition as well as a return statement.
  auto because = [&](std::string_view reason) {
    BotLog(fmt::format("Can play ({} in config): {}", reason, event.id));
    return true;
  };
  bool isOnline = event.matchSetup->mode == MatchMode::Online;
  if (isListed(event.id)) {
    if (isOnline) return because("explicitly");
    // An offline event that is listed by name is a mistake in the configuration. It is thrown, to
    // show up in the log, where an unlisted offline event is merely passed over.
    throw std::runtime_error("Online bot should not be configured to play offline match type: " + event.matchSetup->id);
  }
  if (isOnline && isListed(OnlineBotConfig::AnyOnlineEvent)) return because(OnlineBotConfig::AnyOnlineEvent);
  // The log entry comes last in the chain, so it is written only if everything before it holds.
  return isOnline && event.hasSteps && isListed(OnlineBotConfig::AnyOnlineEventWithSteps) &&
         because(OnlineBotConfig::AnyOnlineEventWithSteps);
}

Task<> OnlineBotController::SelectEventToPlayAsync() {
  Events& events = *m_core.Events();
  std::vector<const EventDefinition*> candidates = events.GetAvailableEvents();
  std::erase_if(candidates, [this](const EventDefinition* event) { return !MayPlay(*event); });
  if (candidates.empty()) {
    co_return BotLog(fmt::format("Available events don't match bot configured event names: {}",
                                 fmt::join(m_config.eventTypes, ",")));
  }
  // Spreads the bots over the events: with 3 candidates, indexes 4 and 5 take places 1 and 2. The
  // cast keeps a negative index from giving a negative remainder.
  m_selectedEvent = candidates[static_cast<std::uint32_t>(m_botIdx) % candidates.size()];
  const std::string& id = m_selectedEvent->id;
  BotLog(fmt::format("Bot Index {} -> selected event to play: {}", m_botIdx, id));
  if (!m_selectedEvent->hasSteps) co_return;

  const EventProgress* progress = events.GetEventProgress(id);
  // This leaves PlayOneMatch by exception, so no match is requested. The loop logs it and selects
  // afresh next time.
  if (progress && progress->completed) throw std::runtime_error("Cannot play event, it has been completed! " + id);
  // Progress that is there means the bot has entered the event already; starting it is only for
  // the first time.
  if (progress) co_return;
  BotLog("Register in event " + id);
  co_await base::Bound(m_core, events.StartEvent(id));
}

Task<bool> OnlineBotController::WaitForOpponentAsync() {
  using enum MatchController::EState;
  BotLog("Wait for opponent");
  const std::int64_t start = base::Profiler::TimeMs();
  while (IsMatchIn(m_core, {Matchmaking, ReJoining, ReJoinRequest})) {
    CheckSendReport(base::NameOf(m_core.MatchController()->State()));
    // Looked at once per poll, so a stop or the time limit takes effect up to about a second late.
    if (m_stopRequested || HasLastedLongerThan(start, m_config.maxMatchmakingDuration)) {
      BotLog("Cancel match");
      m_core.CancelMatchRequest();
      co_return false;
    }
    co_await Wait(BotPollMs);
  }
  // True means no more than that the match was not cancelled. A controller that has vanished gives
  // true as well, which the caller's later check catches.
  if (!IsMatchIn(m_core, {MatchmakingCancelling, MatchmakingCancelled})) co_return true;
  BotLog("Waiting for opponent canceled because match is cancelled");
  co_return false;
}

Task<> OnlineBotController::WaitFinishMatchAsync() {
  using enum MatchController::EState;
  // Counted at the start, so reports sent during the match include it.
  ++m_matchesCount;
  BotLog("Wait for match to finish");
  const std::int64_t start = base::Profiler::TimeMs();
  while (IsMatchIn(m_core, {WarmUp, Playing, Finished})) {
    CheckSendReport(base::NameOf(m_core.MatchController()->State()));
    co_await Wait(BotPollMs);
    if (HasLastedLongerThan(start, m_config.maxMatchDuration)) {
      // Too long a match is logged as an error but returns normally, so that PlayOneMatch still
      // goes on to leave it.
      co_return BotLogError("Exiting match because it exceeded max duration");
    }
  }
}

// ---- Reports

void OnlineBotController::CheckSendReport(std::string_view botState) {
  if (m_nextReportTimeMs > base::Profiler::TimeMs()) return;
  // Moved on before sending, so that the next polls don't launch a second report while this one is
  // under way.
  PostponeReport();
  // The text is copied because the detached task may outlive the view.
  base::Detach(SendReport(std::string(botState)));
}

void OnlineBotController::PostponeReport() {
  m_nextReportTimeMs = base::Profiler::TimeMs() + std::int64_t{m_config.reportTime} * 1000;
}

Task<> OnlineBotController::SendReport(std::string botState) {
  // Nobody awaits this task, so errors have to be caught and logged here.
  try {
    std::string report = base::WriteJson(MakeReport(std::move(botState)).GetSerializedObj());
    HttpResult reply =
        co_await base::Bound(m_core, m_core.BackendClient()->Http().HttpPostJsonAsync(m_reportUrl, report, 1));
    if (!reply.success) {
      co_return BotLogError(fmt::format("Failed to send report to bots monitor. Response: {} Status Code: {}",
                                        reply.response, services::HttpStatusName(reply.statusCode)));
    }
    // Counts the interval anew from the reply. With a report time of 30 seconds, a report sent at
    // 0 and answered at 2 is followed by one from 32 on; a failed one is followed from 30 on.
    PostponeReport();
    CheckMonitorNotificationMessages(reply.response);
  } catch (const std::exception&) {
    BotLogException("Failed to send report to bots monitor");
  }
}

OnlineBotReport OnlineBotController::MakeReport(std::string botState) const {
  using Level = Logger::LogLevel;
  const PhotonOnlineSession* session = m_core.OnlineMatchSession();
  const ConnectionMonitor& monitor = *m_core.ConnectionMonitor();
  // A negative round trip time is reported as 0.
  auto known = [](std::int64_t rtt) { return static_cast<std::int32_t>(std::max<std::int64_t>(rtt, 0)); };
  std::vector<std::string> logsTail;
  for (const Logger::LogDescriptor& entry : Logger::GetLogsTail()) logsTail.push_back(entry.message);
  return {.id = m_config.id,
          .eventId = m_selectedEvent ? m_selectedEvent->id : "",
          .userId = m_core.User()->UserID(),
          .alias = m_core.User()->Alias(),
          .skillRating = m_botData->skillRating,
          .experienceLevel = m_botData->experienceLevel,
          .avgCardsLevel = m_botData->botDeck ? m_botData->botDeck->GetAverageCardsLevel() : 0,
          .exceptionsCount = Logger::GetLogCount(Level::Exception),
          .errorsCount = Logger::GetLogCount(Level::Error),
          .warningsCount = Logger::GetLogCount(Level::Warning),
          .matchesCount = m_matchesCount,
          .matchState = std::move(botState),
          .photonState = session ? FullNameOf(typeid(session->SessionState())) : "",
          .photonRTT = known(monitor.OnlineSessionRTT()),
          .backendRTT = known(monitor.BackendRTT()),
          .connectionMonitorState = std::string(base::NameOf(monitor.Status())),
          .matchmakingAppVersion = m_core.Version()->MatchmakingVersion(),
          .buildNumber = m_core.Version()->buildNumber,
          .envName = m_core.Config().envName,
          .logsTail = std::move(logsTail)};
}

void OnlineBotController::CheckMonitorNotificationMessages(const std::string& response) {
  // A reply that can't be parsed becomes an empty value, so it doesn't ask for a shutdown. The
  // comparison is made on text, and "True" counts like "true".
  Value reply = base::ParseJson(response, base::JsonRules::Lenient).value_or(Value());
  if (base::EqualsIgnoringCase(base::TextOf(reply["Shutdown"]), "true")) m_core.RequestShutdown();
}

void OnlineBotController::BotLog(std::string_view message) const {
  Logger::Log("[OnlineBot {}] {}", m_config.id, message);
}

void OnlineBotController::BotLogError(std::string_view message) const {
  Logger::LogError("[OnlineBot {}] {}", m_config.id, message);
}

void OnlineBotController::BotLogException(std::string_view message) const {
  // Has to be called from inside a catch block, as there is no current exception elsewhere.
  Logger::LogException(std::current_exception(), "[OnlineBot {}] {}", m_config.id, message);
}

}  // namespace Kalvon::SDK
