#pragma once
// Ships every entry of the log to a collector, as batches of JSON events. A batch that has failed goes again, in front
// of the next. Entries may come on any thread; everything else belongs to the main one.

#include <deque>
#include <filesystem>
#include <mutex>

#include "platform/base/logger.h"
#include "sdk/backend/http_requests.h"

namespace Kalvon::SDK {

class Core;

// One event. Setting nothing, or the empty text, removes a key.
class SplunkData {
 public:
  SplunkData(const base::Logger::LogDescriptor& entry, const std::string& source);

  void SetEventData(std::string key, base::Value value);
  void SetBodyData(std::string key, base::Value value);
  const base::Value& Body() const { return m_body; }

 private:
  base::Value m_body = base::Value::Map();
  base::Value m_eventData = base::Value::Map();
};

class SplunkClient : public base::Lifetime {
 public:
  static constexpr std::size_t MostEventsKept = 2000;  // while the collector cannot be reached: the newest

  // Adds the facts of the moment to an event, on the thread that delivers the log.
  using FillData = std::function<void(SplunkData&)>;

  SplunkClient(std::unique_ptr<HttpCommsComponent> sender, std::string source, const std::string& token,
               std::string url, FillData fillData = {});
  ~SplunkClient();

  void StartSendLogsRoutine();  // sends once a cycle
  void StopLogsRoutine();       // and a last time now
  void Tick();                  // instead of the routine
  void SendLogs(bool isPeriodic);
  void SetCycleTime(std::int32_t cycleTime);  // milliseconds
  void SetHttpComponent(std::unique_ptr<HttpCommsComponent> component);

  void Log(base::Logger::LogLevel severity, std::string message, base::LogDetails details = {});  // past the logger
  void SetTempEventData(std::string key, base::Value value);  // for all events from now on, until it is set to nothing

  // For the events that the next send takes from the queue.
  void UpdateNotSentLogs(std::string key, base::Value value);
  void UpdateNotSentLogs(std::function<void(SplunkData&)> edit);

 private:
  void EnqueueLog(const base::Logger::LogDescriptor& entry);
  Task<> SendLogsRoutine();
  void FillBatch(bool isPeriodic);
  void BatchAnswered(bool success);

  std::unique_ptr<HttpCommsComponent> m_httpComponent;
  std::string m_source;
  HttpHeaders m_header;
  std::string m_url;
  FillData m_fillData;

  std::int32_t m_sendCycle;
  bool m_sendLogsRoutine = false;
  std::optional<Task<>> m_routineTask;
  std::optional<std::int64_t> m_lastBatchSent;
  bool m_sendingLogs = false;
  std::deque<SplunkData> m_logsBeingSent;
  base::Value m_updateLogReplacements;
  std::vector<std::function<void(SplunkData&)>> m_updateLogActions;

  std::mutex m_mutex;  // for the next two
  std::deque<SplunkData> m_eventsToAdd;
  base::Value m_tempEventData;

  base::LogListener m_listener;  // last, so that it ends first
};

// The shipper whose events tell of device, build, connection, match and tutorial.
std::unique_ptr<SplunkClient> CreateCoreSplunkClient(Core& core);

// For development: appends the batches to a file, a second late, instead of posting them.
class FakeSplunkHttpPost final : public HttpCommsComponent, public base::Lifetime {
 public:
  explicit FakeSplunkHttpPost(const std::filesystem::path& folder) : m_file(folder / "splunkLogs.txt") {}
  void HttpPostAction(std::string url, HttpHeaders header, std::string body,
                      std::function<void(bool success)> resultCallback) override;

 private:
  Task<> Write(std::string body, std::function<void(bool success)> resultCallback);

  std::filesystem::path m_file;
};

}  // namespace Kalvon::SDK
