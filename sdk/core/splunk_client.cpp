/*
 * Turns log entries into events and posts them in batches. EnqueueLog builds an event and puts it
 * in m_eventsToAdd under the mutex; SendLogs, paced by the routine or by Tick, has FillBatch move
 * that queue into m_logsBeingSent and posts the whole of it as one JSON list. BatchAnswered
 * empties the batch on success and otherwise leaves it for the next send. m_sendingLogs keeps a
 * second post from starting before the first is answered.
 */
#include "sdk/core/splunk_client.h"

#include "platform/base/clock.h"
#include "platform/base/date_time.h"
#include "platform/base/failure.h"
#include "platform/base/file.h"
#include "platform/base/json.h"
#include "platform/base/main_queue.h"
#include "platform/base/profiler.h"
#include "platform/base/text.h"

namespace Kalvon::SDK {
namespace {

using base::Logger;
using base::Value;

constexpr std::int32_t DefaultSendCycleMs = 3000;

void SetShippedField(Value& map, std::string key, Value value) {
  bool empty = value.IsNone() || value.As<std::string_view>() == "";
  empty ? map.Erase(key) : map.Set(std::move(key), std::move(value));
}

// Follows the chain of nested exceptions: A thrown around B gives a record of A whose
// InnerException is the record of B. Rethrowing is how the type is tested. A nested_exception may
// hold a null pointer, which must not be rethrown, so it is checked before the recursion.
Value ExceptionRecord(const std::exception_ptr& failure) {
  Value inner;
  try {
    std::rethrow_exception(failure);
  } catch (const std::nested_exception& outer) {
    if (outer.nested_ptr()) inner = ExceptionRecord(outer.nested_ptr());
  } catch (...) {
  }
  return Value::Map({{"Message", base::TextOf(failure)}, {"InnerException", inner}, {"Stacktrace", {}}});
}

}  // namespace

SplunkData::SplunkData(const Logger::LogDescriptor& entry, const std::string& source) {
  SetBodyData("time", base::ToEpochTimeSecMsFormat(base::DateTime::Now()));
  SetBodyData("source", source);
  // Put in while still empty and not put in again, yet Body() gives out only m_body. This relies
  // on the body and m_eventData sharing one map, so that fields set later, even in FillBatch, show
  // through.
  SetBodyData("event", m_eventData);
  SetEventData("message", entry.message);
  SetEventData("severity", base::ToLower(base::NameOf(std::max(entry.level, Logger::LogLevel::Error))));
  SetEventData("clientSessionId", base::Profiler::ClientSessionId());
  SetEventData("timeMs", entry.timeMs);
  SetEventData("payload", entry.payload.Clone());
  SetEventData("context", entry.context.name);
  SetEventData("requestId", entry.requestId);
  if (!entry.errorCode.family.empty()) SetEventData("ErrorCode", Logger::GetErrorCode(entry.errorCode));
  if (entry.exception) SetEventData("Exception", ExceptionRecord(entry.exception));
}

void SplunkData::SetEventData(std::string key, Value value) {
  SetShippedField(m_eventData, std::move(key), std::move(value));
}

void SplunkData::SetBodyData(std::string key, Value value) {
  SetShippedField(m_body, std::move(key), std::move(value));
}

SplunkClient::SplunkClient(std::unique_ptr<HttpCommsComponent> sender, std::string source, const std::string& token,
                           std::string url, FillData fillData)
    : m_httpComponent(std::move(sender)),
      m_source(source.empty() ? "NotSet" : std::move(source)),
      m_header{{"Authorization", "Splunk " + token}},
      m_url(std::move(url)),
      m_fillData(std::move(fillData)),
      m_sendCycle(DefaultSendCycleMs),
      m_listener([this](const Logger::LogDescriptor& entry) { EnqueueLog(entry); }) {}

SplunkClient::~SplunkClient() { EndLifetime(); }

void SplunkClient::Log(Logger::LogLevel severity, std::string message, base::LogDetails details) {
  EnqueueLog({std::move(details), base::Profiler::TimeMs(), severity, std::move(message)});
}

void SplunkClient::EnqueueLog(const Logger::LogDescriptor& entry) {
  SplunkData event(entry, m_source);
  std::lock_guard lock(m_mutex);
  for (const auto& [key, value] : m_tempEventData.Entries()) event.SetEventData(key, value);
  // Runs after the temporary data, so its fields win over those. The mutex is held and one thread
  // cannot lock it twice, so the function must not call Log or SetTempEventData on this client.
  if (m_fillData) m_fillData(event);
  m_eventsToAdd.push_back(std::move(event));
  if (m_eventsToAdd.size() > MostEventsKept) m_eventsToAdd.pop_front();
}

void SplunkClient::SetTempEventData(std::string key, Value value) {
  std::lock_guard lock(m_mutex);
  SetShippedField(m_tempEventData, std::move(key), std::move(value));
}

void SplunkClient::UpdateNotSentLogs(std::string key, Value value) {
  m_updateLogReplacements.Set(std::move(key), std::move(value));
}

void SplunkClient::UpdateNotSentLogs(std::function<void(SplunkData&)> edit) {
  m_updateLogActions.push_back(std::move(edit));
}

void SplunkClient::SetCycleTime(std::int32_t cycleTime) {
  m_sendCycle = cycleTime < 1 ? DefaultSendCycleMs : cycleTime;
}

void SplunkClient::SetHttpComponent(std::unique_ptr<HttpCommsComponent> component) {
  m_httpComponent = std::move(component);
  m_sendingLogs = false;  // the old one has ended and will not answer
}

void SplunkClient::StartSendLogsRoutine() {
  m_sendLogsRoutine = true;
  // After a stop the old loop may still be waiting in its delay; a restart then only raises the
  // flag again and that loop goes on, so two never run side by side.
  if (!m_routineTask || m_routineTask->Done()) m_routineTask = SendLogsRoutine();
}

void SplunkClient::StopLogsRoutine() {
  m_sendLogsRoutine = false;
  SendLogs(false);
}

Task<> SplunkClient::SendLogsRoutine() {
  while (m_sendLogsRoutine) {
    co_await base::MainQueue::Delay(m_sendCycle);
    SendLogs(true);
  }
}

void SplunkClient::Tick() {
  std::int64_t now = base::SteadyNow();
  // The first call sends at once, as no time is noted yet. With a cycle of 3000 and a send at
  // 10000, a call at 12999 returns and one at 13000 sends.
  if (m_lastBatchSent && now - *m_lastBatchSent < m_sendCycle) return;
  m_lastBatchSent = now;
  SendLogs(true);
}

void SplunkClient::SendLogs(bool isPeriodic) {
  if (m_sendingLogs || !m_httpComponent) return;
  try {
    FillBatch(isPeriodic);
    if (m_logsBeingSent.empty()) return;
    Value batch = Value::List();
    for (const SplunkData& event : m_logsBeingSent) batch.Add(event.Body());
    // Set before the post, since the component may answer before HttpPostAction returns; set
    // afterwards, the flag would stay up and block later sends.
    m_sendingLogs = true;
    m_httpComponent->HttpPostAction(m_url, m_header, base::WriteJson(batch),
                                    [this](bool success) { BatchAnswered(success); });
  } catch (const std::exception& failure) {
    m_sendingLogs = false;
    Logger::LogException(std::current_exception(), "Error while sending splunk logs: {}", failure.what());
  }
}

void SplunkClient::FillBatch(bool isPeriodic) {
  std::deque<SplunkData> queued;
  {
    std::lock_guard lock(m_mutex);
    queued.swap(m_eventsToAdd);
  }
  if (queued.empty() && m_logsBeingSent.empty()) return;

  // First into the batch, where an edit that fails cannot lose them.
  std::size_t first = m_logsBeingSent.size();
  std::ranges::move(queued, std::back_inserter(m_logsBeingSent));
  // Taken out before use, so an edit that throws is gone by the next send instead of failing it
  // again.
  Value replacements = std::exchange(m_updateLogReplacements, {});
  auto edits = std::exchange(m_updateLogActions, {});
  // Starts behind what an earlier send left: with 5 old events and 3 new ones, only indexes 5 to 7
  // are changed.
  for (std::size_t i = first; i < m_logsBeingSent.size(); ++i) {
    SplunkData& event = m_logsBeingSent[i];
    for (const auto& [key, value] : replacements.Entries()) event.SetEventData(key, value);
    for (const auto& edit : edits) edit(event);
    event.SetEventData("IsPeriodic", isPeriodic);
  }
  while (m_logsBeingSent.size() > MostEventsKept) m_logsBeingSent.pop_front();
}

void SplunkClient::BatchAnswered(bool success) {
  m_sendingLogs = false;
  if (success) return m_logsBeingSent.clear();
  Logger::LogError("Error while sending splunk logs: HttpPost failed");
}

void FakeSplunkHttpPost::HttpPostAction(std::string, HttpHeaders, std::string body,
                                        std::function<void(bool)> resultCallback) {
  // The detached coroutine can outlive this call, so it owns the body and the callback. A failed
  // append answers false, which makes the client keep its batch as after a failed post.
  base::Detach(Write(std::move(body), std::move(resultCallback)));
}

Task<> FakeSplunkHttpPost::Write(std::string body, std::function<void(bool)> resultCallback) {
  co_await base::MainQueue::Delay(1000);
  resultCallback(base::AppendToFile(m_file, body + "\n\n"));
}

}  // namespace Kalvon::SDK
