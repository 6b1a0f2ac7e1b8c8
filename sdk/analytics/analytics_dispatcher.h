#pragma once
// Where analytics records leave the SDK, which knows no measuring service: the game installs its senders in the hooks.
// The core has one from its creation on.

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/task.h"
#include "platform/base/value.h"
#include "sdk/analytics/event_tags.h"

namespace services {
struct TelemetryEvent;
}

namespace Kalvon::SDK {

using base::Task;
using base::Value;

class Core;
struct AnalyticsData;

// An event whose handlers answer. All are called, and the last one's answer counts.
template <class Answer, class... A>
class Hook {
 public:
  base::HandlerId Add(const base::Lifetime& owner, std::function<Answer(A...)> handler) {
    return m_event.Add(owner, [handler](Answer& answer, A... arguments) { answer = handler(arguments...); });
  }
  void Remove(base::HandlerId id) { m_event.Remove(id); }

  Answer Ask(Answer withoutHandlers, A... arguments) const {
    m_event.Raise(withoutHandlers, arguments...);
    return withoutHandlers;
  }
  bool Empty() const { return m_event.Empty(); }

 private:
  base::Event<Answer&, A...> m_event;
};

class AnalyticsDispatcher : public base::Lifetime {
 public:
  explicit AnalyticsDispatcher(Core& core) : m_core(core) {}
  ~AnalyticsDispatcher() { EndLifetime(); }
  static AnalyticsDispatcher* GetInstance();  // the running core's

  Hook<bool> OnInit;  // false refuses
  base::Event<> OnTerminate;
  Hook<bool, Analytics::EventTag, const std::string&, const Value&> OnSendEvent;  // tag, table event name, record
  Hook<bool, const std::string&, const Value&> OnRecordEvent;  // events without a record: name, parameters
  base::Event<const std::string&> OnStartCheckpoint;           // a tracked profiler timer
  base::Event<const std::string&> OnEndCheckpoint;
  Hook<std::optional<std::string>> OnGetAdvertisingId;
  Hook<std::optional<std::string>> OnGetAdjustId;

  bool Init();
  void Terminate();
  bool IsInitialized() const { return m_init; }

  // Through the running core's. True also in offline mode and without senders, where nothing is handed on.
  static bool SendEvent(Analytics::EventTag tag, const AnalyticsData& record, std::string_view customTag = {});

  std::string ExchangeMenuScene(std::string nextScene);  // gives the scene that the player comes from

  // The other way out: the backend's own telemetry, with a copy of each record in a folder once the dump is started.
  Task<> SendPlayfabEvent(std::string eventName, AnalyticsData record);
  void StartDumpAnalytics();

 private:
  void DumpPlayfabEventsToFile(const std::vector<services::TelemetryEvent>& events);

  Core& m_core;
  bool m_init = false;
  base::Subscription m_timerStarts;
  base::Subscription m_timerEnds;
  std::string m_menuNavLastScene = "init";
  std::filesystem::path m_dumpFolder;  // empty: no dump
  std::int32_t m_eventsBatchCount = 0;
};

}  // namespace Kalvon::SDK
