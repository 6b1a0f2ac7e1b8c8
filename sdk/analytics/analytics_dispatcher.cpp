/*
 * Hands analytics records to the game's hooks or to the backend's telemetry. Init opens the way
 * for SendEvent and forwards profiler timers as checkpoints; Terminate undoes both. SendEvent
 * reaches the running core's dispatcher and answers at once, while SendPlayfabEvent is a coroutine
 * that does not depend on Init and can renew the login and try again. StartDumpAnalytics makes the
 * latter also write its records to files.
 */
#include "sdk/analytics/analytics_dispatcher.h"

#include "platform/base/dictionary_tools.h"
#include "platform/base/file.h"
#include "platform/base/json.h"
#include "platform/base/profiler.h"
#include "platform/services/backend.h"
#include "platform/services/services.h"
#include "sdk/analytics/analytics_data.h"
#include "sdk/analytics/analytics_sources.h"
#include "sdk/backend/backend_transports.h"
#include "sdk/backend/request_log.h"
#include "sdk/backend/service_errors.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"

namespace Kalvon::SDK {

using base::Logger;

AnalyticsDispatcher* AnalyticsDispatcher::GetInstance() {
  return Core::Instance() ? &Core::Instance()->AnalyticsDispatcher() : nullptr;
}

bool AnalyticsDispatcher::Init() {
  // Without handlers the answer is true. A refusal leaves m_init false and no timer subscribed.
  if (!OnInit.Ask(true)) return false;
  using base::Profiler;
  m_timerStarts = Profiler::OnStartTimerTrackingCall().Add([this](auto& name) { OnStartCheckpoint.Raise(name); });
  m_timerEnds = Profiler::OnEndTimerTrackingCall().Add([this](auto& name) { OnEndCheckpoint.Raise(name); });
  m_init = true;
  return true;
}

void AnalyticsDispatcher::Terminate() {
  m_timerStarts.End();
  m_timerEnds.End();
  // Raised while m_init is still true, so a handler's last SendEvent passes the check for
  // initialization.
  OnTerminate.Raise();
  m_init = false;
}

bool AnalyticsDispatcher::SendEvent(Analytics::EventTag tag, const AnalyticsData& record, std::string_view customTag) {
  const AnalyticsDispatcher* dispatcher = GetInstance();
  if (!dispatcher || !dispatcher->m_init) {
    Logger::LogError("Analytics service has not been initialized yet!");
    return false;
  }
  // Checked before the record is converted, so nothing is built when nobody would receive it.
  if (dispatcher->m_core.Config().offlineMode || dispatcher->OnSendEvent.Empty()) return true;
  // The conversion runs inside the lambda too, so a duplicate key is caught just like an exception
  // from a handler.
  return Analytics::Attempt(
      Logger::LogLevel::Exception, fmt::format("Failed in OnSendEvent call {} {}", base::NameOf(tag), customTag),
      [&] { return dispatcher->OnSendEvent.Ask(true, tag, record.GetTableEventName(), record.ToDictionary()); });
}

std::string AnalyticsDispatcher::ExchangeMenuScene(std::string nextScene) {
  return std::exchange(m_menuNavLastScene, std::move(nextScene));
}

// Both parameters are taken by value because the coroutine outlives the caller's arguments once it
// suspends.
Task<> AnalyticsDispatcher::SendPlayfabEvent(std::string eventName, AnalyticsData record) {
  if (!record.AnalyticsDataIsOk()) co_return;
  std::vector<services::TelemetryEvent> events{{"custom", record.GetTableEventName(), record.ToDictionary()}};
  if (!m_dumpFolder.empty()) DumpPlayfabEventsToFile(events);

  auto written = co_await m_core.Services().Players().WriteTelemetry(events);
  if (written.Ok()) co_return;
  bool renewed = co_await BackendPlayFabClient::CheckAuth(written.Error(), eventName + " analytic");
  if (renewed) {
    // Sends the same events once more after the login is renewed; there is no further round.
    co_await m_core.Services().Players().WriteTelemetry(events);
  } else {
    PlayFabErrorHandler::LogDescription(written.Error(), "WriteTelemetryEvents");
  }
}

void AnalyticsDispatcher::StartDumpAnalytics() {
  m_dumpFolder = m_core.ProfileFolder() / ("AnalyticsDump_" + FileNameStamp(StampZone::Local));
  base::MakeFolders(m_dumpFolder);
  Logger::Log("Start Dump analytics to folder: {}", m_dumpFolder.string());
}

void AnalyticsDispatcher::DumpPlayfabEventsToFile(const std::vector<services::TelemetryEvent>& events) {
  ++m_eventsBatchCount;
  for (std::size_t i = 0; i < events.size(); ++i) {
    // Batch and index keep names apart: the first event of the second batch starts with "[2.0]".
    // The count runs on when a new dump folder is started.
    std::string name =
        fmt::format("[{}.{}][{}] {}.json", m_eventsBatchCount, i, base::Profiler::TimeMs(), events[i].name);
    // Masks a copy for the file; the events to be sent keep their session id.
    std::string json = base::WriteJson(base::MaskValues(events[i].payload, {"session_id"}));
    if (!base::WriteFile(m_dumpFolder / name, base::FormatJson(json))) Logger::LogWarning("Couldn't write {}", name);
  }
}

}  // namespace Kalvon::SDK
