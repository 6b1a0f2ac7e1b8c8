/*
 * Turns the game's measuring calls into lines of the log files, through three clients that share
 * one LogFiles. The clients hold it by reference, so it must outlive them. Analytics and
 * attribution write nothing before their Start, while crash lines are written from the beginning.
 * Analytics also keeps state between calls, namely headers that go out with each event and the
 * start times of open checkpoints.
 */
#include "platform/services/local_measure.h"

#include <atomic>
#include <map>

#include "platform/base/clock.h"
#include "platform/services/log_files.h"
#include "platform/services/services.h"

namespace services {
namespace {

// The setters end in SetHeaderParameter and the recording calls in RecordEvent, and both of these
// take m_mutex. A method that already holds the mutex must therefore not call either of them.
class LocalAnalytics final : public IAnalyticsClient {
 public:
  explicit LocalAnalytics(LogFiles& logs) : m_logs(logs) {}

  void Start(AnalyticsSettings) override { m_started = true; }
  bool Exists() const override { return m_started; }

  void SetGameVersion(std::string version) override { SetHeaderParameter("game_version", version); }
  void SetPlayerId(std::string id) override { SetHeaderParameter("player_id", id); }
  // The id is no header: it goes to the list of texts that LogFiles blanks out, and that works
  // before Start as well.
  void SetServerSessionId(std::string id) override { m_logs.AddSecret(id); }
  void SetPlayerLevel(std::int32_t level) override { SetHeaderParameter("player_level", level); }
  void SetPlayerExperience(std::int64_t experience) override { SetHeaderParameter("player_experience", experience); }
  void SetHeaderParameter(std::string name, Value value) override {
    std::lock_guard lock(m_mutex);
    // The clone keeps the stored header apart from the Value that the caller holds.
    if (m_started) m_headers.Set(std::move(name), value.Clone());
  }

  void RecordEvent(std::string name, Value parameters) override {
    std::lock_guard lock(m_mutex);
    if (!m_started) return;
    // The line is written under the lock, so the headers cannot change while it is being put
    // together.
    m_logs.Write(LogFile::Analytics, Value::Map({{"name", name}, {"headers", m_headers}, {"parameters", parameters}}));
  }
  void RecordScreenView(std::string screen) override { RecordEvent("screen_view", Value::Map({{"screen", screen}})); }
  void RecordError(std::string code, std::string message) override {
    RecordEvent("error", Value::Map({{"code", code}, {"message", message}}));
  }
  void Launch(Value parameters) override { RecordEvent("launch", parameters); }

  // A program on this machine goes on in the background, and so does its checkpoint.
  void StartCheckpoint(std::string name, bool /*pauseInBackground*/) override {
    std::lock_guard lock(m_mutex);
    // Starting a name again replaces its start time, and the duration then counts from the latest
    // start.
    if (m_started) m_checkpoints[name] = base::SteadyNow();
  }
  void EndCheckpoint(std::string name) override {
    std::unique_lock lock(m_mutex);
    // Taking the entry out makes a checkpoint end once: a second end, or one without a start,
    // finds an empty node and records nothing.
    auto start = m_checkpoints.extract(name);
    // RecordEvent locks the same mutex, which is not recursive, so keeping it here would deadlock.
    lock.unlock();
    if (start) {
      RecordEvent("checkpoint", Value::Map({{"checkpoint", name}, {"duration", base::SteadyNow() - start.mapped()}}));
    }
  }

 private:
  LogFiles& m_logs;
  std::atomic<bool> m_started = false;
  std::mutex m_mutex;
  Value m_headers = Value::Map();
  std::map<std::string, std::int64_t> m_checkpoints;
};

class LocalAttribution final : public IAttributionClient {
 public:
  explicit LocalAttribution(LogFiles& logs) : m_logs(logs) {}

  void Start(AttributionSettings) override {
    constexpr std::int64_t kDelayMs = 1000;
    // Only the first Start sets the moment. Started at 5000, Current has no answer at 5999 and has
    // one from 6000 on.
    if (m_knownFrom == kNotStarted) m_knownFrom = base::SteadyNow() + kDelayMs;
  }
  void Track(std::string eventToken) override {
    if (m_knownFrom != kNotStarted) m_logs.Write(LogFile::Attribution, Value::Map({{"name", eventToken}}));
  }
  std::optional<Attribution> Current() const override {
    if (base::SteadyNow() < m_knownFrom) return std::nullopt;
    return Attribution{"local", "none"};
  }

 private:
  // The largest number doubles as a time that is not reached, so Current needs no separate test
  // for a missing Start.
  static constexpr std::int64_t kNotStarted = std::numeric_limits<std::int64_t>::max();
  LogFiles& m_logs;
  std::atomic<std::int64_t> m_knownFrom = kNotStarted;
};

class LocalCrashReporter final : public ICrashReporter {
 public:
  explicit LocalCrashReporter(LogFiles& logs) : m_logs(logs) {}

  Task<bool> CheckDependencies() override { co_return true; }
  void Log(std::string line) override { m_logs.WriteCrashLine(line); }
  void RecordError(std::string text) override { m_logs.WriteCrashLine("Error: " + text); }
  void SetUserId(std::string id) override { m_logs.WriteCrashLine("User: " + id); }
  void SetKey(std::string key, std::string value) override {
    constexpr std::size_t kShownOfDeviceId = 8;
    if (key == "deviceId" && value.size() > kShownOfDeviceId) {
      // The whole id is registered before it is cut. After the cut, the eight characters meant to
      // be shown would themselves be the secret, and the line would read "***".
      m_logs.AddSecret(value);
      value.resize(kShownOfDeviceId);
    }
    m_logs.WriteCrashLine("Key: " + key + " = " + value);
  }

 private:
  LogFiles& m_logs;
};

}  // namespace

std::unique_ptr<IAnalyticsClient> MakeAnalyticsClient(LogFiles& logs) { return std::make_unique<LocalAnalytics>(logs); }
std::unique_ptr<IAttributionClient> MakeAttributionClient(LogFiles& logs) {
  return std::make_unique<LocalAttribution>(logs);
}
std::unique_ptr<ICrashReporter> MakeCrashReporter(LogFiles& logs) { return std::make_unique<LocalCrashReporter>(logs); }

// The default record has an empty id and tracking not allowed.
Task<AdvertisingId> RequestAdvertisingId(Services&) { co_return AdvertisingId(); }

}  // namespace services
