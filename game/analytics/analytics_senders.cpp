/*
 * Connects the SDK's analytics dispatcher to an analytics client and an attribution client. A
 * tagged event passes through two handlers: SendAdjustEvent tracks the token that the game data
 * holds for the tag, and SendDiveEvent refreshes the headers, records the service events and then
 * the event itself. An event known only by a string name goes to the analytics client alone. The
 * constructor starts the clients early, while the token check waits for the game data and the
 * launch report for the end of the core's initialisation, because they read data that is ready
 * only then.
 */
#include "game/analytics/analytics_senders.h"

#include "game/analytics/player_reports.h"
#include "game/analytics/service_events.h"
#include "platform/base/profiler.h"
#include "platform/base/text.h"
#include "platform/services/services.h"
#include "sdk/analytics/analytics_dispatcher.h"
#include "sdk/analytics/analytics_sources.h"
#include "sdk/core/connection_monitor.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/error_codes.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

using base::Logger;
using base::Value;
using SDK::Analytics::EventTag;

AnalyticsSenders::AnalyticsSenders(SDK::Core& core, const std::string& buildVersion, AppFacts facts)
    : m_core(core),
      m_analytics(core.Services().Analytics()),
      m_attribution(core.Services().Attribution()),
      m_facts(std::move(facts)) {
  // Offline the dispatcher hooks are left out too, so events sent through it reach neither
  // service, although the attribution client below is started in both cases.
  if (!core.Config().offlineMode) {
    Init();
    DiveSetGameVersionAndInit(buildVersion);
  }
  InitAdjustSDK();
  core.OnGameDataLoaded.Add(*this, [this] { RegisterAdjustEvents(); });
  core.CoreInitializationFinished.Add(*this, [this] { DiveLaunchEvent(); });
}

// ---- Start

void AnalyticsSenders::Init() {
  // Not waited for: until the answer arrives m_advertisingId is empty, and the hook below returns
  // it so. The hooks read the members when they are called, so a value that comes later is still
  // seen.
  base::Detach(FetchAdvertisingId());
  SDK::AnalyticsDispatcher& hooks = m_core.AnalyticsDispatcher();
  hooks.OnGetAdvertisingId.Add(*this, [this] { return m_advertisingId; });
  hooks.OnGetAdjustId.Add(*this, [this] { return m_adjustId; });
  // The custom tag is dropped here because tokens are found by the tag's own name.
  hooks.OnSendEvent.Add(
      *this, [this](EventTag tag, const std::string&, const Value& record) { return SendAdjustEvent(tag, record); });
  hooks.OnSendEvent.Add(*this, [this](EventTag tag, const std::string& customTag, const Value& record) {
    return SendDiveEvent(tag, customTag, record);
  });
  hooks.OnStartCheckpoint.Add(*this, [this](const std::string& name) { m_analytics.StartCheckpoint(name, false); });
  hooks.OnEndCheckpoint.Add(*this, [this](const std::string& name) { m_analytics.EndCheckpoint(name); });
  hooks.OnRecordEvent.Add(
      *this, [this](const std::string& name, const Value& parameters) { return SendDiveEvent(name, parameters); });
}

base::Task<> AnalyticsSenders::FetchAdvertisingId() {
  const services::AdvertisingId answer = co_await services::RequestAdvertisingId(m_core.Services());
  m_advertisingId = answer.id;
}

void AnalyticsSenders::DiveSetGameVersionAndInit(const std::string& buildVersion) {
  if (disableDiveSDK) return;
  const SDK::CoreConfig& config = m_core.Config();
  const std::string environment = base::ToLower(config.envName);
  // The name is in lower case by now, so anything that contains "production" is reported as
  // "prod": "Production-EU" becomes "prod", while "Staging" is sent as "staging".
  m_analytics.Start({.appToken = config.diveAppToken,
                     .hashKey = config.diveHashKey,
                     .serverAddress = config.diveServerUrl,
                     .environment = environment.find("production") == environment.npos ? environment : "prod",
                     .identityConsent = true});
  m_analytics.SetGameVersion(buildVersion);  // a client that has not started keeps nothing
  if (!m_analytics.Exists()) Logger::LogError("Failed to initialize Rozi SDK! Please check logs!");
}

void AnalyticsSenders::InitAdjustSDK() {
  using enum services::AttributionEnvironment;
  const SDK::CoreConfig& config = m_core.Config();
  // A failed start is logged and goes no further. Were it to leave the constructor, the object
  // would not come into being and the two subscriptions after this call would not be made.
  try {
    // Only the exact text "production" selects the production environment; any other value, an
    // empty one included, means the sandbox.
    m_attribution.Start({.appToken = config.adjustAppToken,
                         .environment = config.adjustEnvironment == "production" ? Production : Sandbox,
                         .errorsOnly = true,
                         .sendInBackground = true,
                         .bufferEvents = true,
                         .launchDeferredLink = true});
  } catch (const std::exception&) {
    Logger::LogException(SDK::ErrorCodesCore::BootFailedToInitAdjust, std::current_exception(),
                         "Failed to initialize Adjust!");
  }
}

// Tokens are looked up for each event by the tag's exact name, so one under another spelling would never be sent.
void AnalyticsSenders::RegisterAdjustEvents() const {
  // Registers nothing, it only checks the names and logs. GameData() is used without a null test
  // because this runs from OnGameDataLoaded.
  for (const SDK::AnalyticDefinitionData& definition : m_core.GameData()->analyticsData) {
    // The lookup with true is the looser one. A name that fails even this belongs to no tag and is
    // passed over in silence; one that passes here but fails the exact lookup below is logged.
    if (definition.adjustToken.empty() || !base::EnumOf<EventTag>(definition.name, true)) continue;
    if (!base::EnumOf<EventTag>(definition.name)) Logger::LogError("Bad parsing");
  }
}

// The ids and headers are set before Launch so that the launch report goes out with them.
// SetDiveHeaders needs a running core, a signed-in user and loaded game data, hence the call from
// CoreInitializationFinished.
void AnalyticsSenders::DiveLaunchEvent() {
  const SDK::User& user = SDK::SignedInUser();
  m_analytics.SetPlayerId(user.PlayFabId());
  m_analytics.SetServerSessionId(user.SessionId());
  SetDiveHeaders(m_analytics);
  m_analytics.Launch(LaunchParameters(m_facts, m_attribution.Current()));
}

// ---- Attribution

void AnalyticsSenders::SetAdjustID() {
  const std::optional<services::Attribution> attribution = m_attribution.Current();
  // Without an attribution an id found earlier is cleared as well. The OnGetAdjustId hook answers
  // from this member, so it has nothing to give until this method has succeeded.
  m_adjustId = attribution ? std::optional(attribution->deviceId) : std::nullopt;
  if (m_adjustId) return Logger::Log("adid value recovered: {}", *m_adjustId);
  Logger::LogError(SDK::ErrorCodesCore::BootFailedRetrieveAttributionAdjustID,
                   "Can't recover attribution information from Adjust");
}

// Asks the client on each call and does not use m_adjustId, so it does not depend on SetAdjustID
// having run.
std::optional<std::string> AnalyticsSenders::GetAdjustCampaign() const {
  const std::optional<services::Attribution> attribution = m_attribution.Current();
  if (!attribution) {
    Logger::LogError("Can't recover campaign attribution information from Adjust");
    return std::nullopt;
  }
  Logger::Log("Adjust campaign: {}", attribution->campaign);
  return attribution->campaign;
}

// The result says only whether there was a record. It is true even when the tag has no token and
// nothing was tracked.
bool AnalyticsSenders::SendAdjustEvent(EventTag tag, const Value& record) {
  if (record.IsNone()) return false;
  const SDK::GameData* data = m_core.GameData();
  // Events can come before the game data is loaded, so a null pointer counts as having no
  // definition.
  const SDK::AnalyticDefinitionData* definition = data ? data->analyticsData.Find(base::NameOf(tag)) : nullptr;
  if (definition && !definition->adjustToken.empty()) m_attribution.Track(definition->adjustToken);
  return true;
}

// ---- Analytics. What happens without a link is not kept for later.

bool AnalyticsSenders::IsDisconnected() const {
  const SDK::ConnectionMonitor* monitor = m_core.ConnectionMonitor();
  // Without a monitor the link counts as up, so events are not held back before one exists.
  return monitor && monitor->Status() == SDK::ConnectionMonitor::EState::DisconnectedOrError;
}

// The custom tag changes only the name under which the event is recorded; the service events still
// go by the tag. A lost link drops the event without a log line, unlike a disabled or missing
// client.
bool AnalyticsSenders::SendDiveEvent(EventTag tag, const std::string& customTag, const Value& record) {
  if (disableDiveSDK || !m_analytics.Exists()) {
    Logger::LogWarning("Failed to send Rozi event, Rozi SDK disabled or not initialized.");
    return false;
  }
  if (IsDisconnected()) return false;
  // Level, ping times and division change between events, so the headers are set again before each
  // one.
  SetDiveHeaders(m_analytics);
  RecordServiceEvents(m_analytics, tag, record["kalvon_data"], m_facts);
  m_analytics.RecordEvent(customTag.empty() ? std::string(base::NameOf(tag)) : customTag, record);
  return true;
}

// There is no tag here, so no service events are derived and no token is tracked.
bool AnalyticsSenders::SendDiveEvent(const std::string& eventName, const Value& parameters) {
  if (disableDiveSDK || !m_analytics.Exists()) {
    Logger::LogWarning("Failed to record Rozi Event! Rozi SDK {}",
                       disableDiveSDK ? "disabled!" : "instance doesn't exist!");
    return false;
  }
  if (IsDisconnected()) return false;
  SetDiveHeaders(m_analytics);
  m_analytics.RecordEvent(eventName, parameters);
  return true;
}

}  // namespace Kalvon::ZarnVorda
