/*
 * Counts each call, drops what is more verbose than the level, and turns the rest into shared,
 * unchanging entries for the histories and the listeners. Write calls the listeners itself through
 * ProcessLog or, once Init has started the thread, leaves the entry in a queue for Deliver. Two
 * locks divide the state: the mutex guards histories, queue and flags and is free again before
 * listeners run, while the delivery lock guards the list of listeners and lets one entry through
 * at a time.
 */
#include "platform/base/logger.h"

#include <fmt/core.h>

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "platform/base/failure.h"
#include "platform/base/json.h"
#include "platform/base/profiler.h"
#include "platform/base/text.h"

namespace base {
namespace {

constexpr std::size_t LogsTailCount = 50, LastErrorsCount = 10;

using Level = Logger::LogLevel;
using Entry = std::shared_ptr<const Logger::LogDescriptor>;

struct State {
  std::atomic<Level> level = Level::All;
  // Indexed by level, from Off = 0 to All = 5.
  std::array<std::atomic<int>, 6> counts{};

  std::mutex mutex;  // of what follows
  std::deque<Entry> tail, lastErrors;
  std::deque<Entry> queue;
  std::condition_variable queued, delivered;
  bool asynchronous = false, delivering = false, stopping = false;
  std::thread thread;

  // Held while listeners run. A listener may log, and may end itself or others.
  std::recursive_mutex delivery;
  // The handlers are shared, so that one which removes its own listener stays alive until its call
  // returns.
  std::vector<std::pair<const LogListener*, std::shared_ptr<const LogListener::Handler>>> listeners;
};

// Never destroyed: objects that end after main() may still log.
State& The() {
  static State& state = *new State;
  return state;
}

// With a count of 50, the 51st entry pushes out the oldest.
void Keep(std::deque<Entry>& history, const Entry& entry, std::size_t count) {
  history.push_back(entry);
  if (history.size() > count) history.pop_front();
}

// The caller passes a reference without holding the lock; the contents are read only under it.
std::vector<Logger::LogDescriptor> Copied(const std::deque<Entry>& history) {
  std::lock_guard lock(The().mutex);
  std::vector<Logger::LogDescriptor> entries;
  for (const Entry& entry : history) entries.push_back(*entry);
  return entries;
}

void ProcessLog(const Logger::LogDescriptor& entry) {
  State& state = The();
  std::lock_guard lock(state.delivery);
  if (state.listeners.empty() && entry.level <= Level::Error) fmt::print(stderr, "{}\n", entry.ToString());
  // A handler may add or end listeners, which would upset a walk over the original list. One added
  // now gets its first entry with the next delivery.
  auto listeners = state.listeners;
  for (const auto& listener : listeners) {
    // The pair includes the handler's pointer, so a new listener at the address of an ended one
    // isn't taken for it.
    if (std::ranges::find(state.listeners, listener) == state.listeners.end()) continue;  // an earlier one ended it
    try {
      (*listener.second)(entry);
    } catch (...) {
      // Nobody is left to tell: an entry about it would come back to the same listener.
    }
  }
}

// True only on the thread that runs Deliver. Write then calls listeners directly, and Flush
// doesn't wait.
thread_local bool t_isLogThread = false;

void Deliver() {
  t_isLogThread = true;
  State& state = The();
  std::unique_lock lock(state.mutex);
  while (true) {
    state.queued.wait(lock, [&] { return state.stopping || !state.queue.empty(); });
    // Stopping alone doesn't end the loop: what is still queued is delivered first.
    if (state.queue.empty()) break;
    Entry entry = std::move(state.queue.front());
    state.queue.pop_front();
    // The entry has left the queue but hasn't reached the listeners yet; without this flag Flush
    // would take the empty queue for the end of the work.
    state.delivering = true;
    lock.unlock();
    ProcessLog(*entry);
    lock.lock();
    state.delivering = false;
    if (state.queue.empty()) state.delivered.notify_all();
  }
  // Under the same lock as the last look at the queue, so that no entry stays behind in it.
  state.asynchronous = false;
  state.delivered.notify_all();
}

}  // namespace

std::string Logger::LogDescriptor::ToString() const {
  // A time of 5042 ms is written as [5.042].
  std::string line = fmt::format("[{}.{:03}][{}] ", timeMs / 1000, timeMs % 1000, NameOf(level));
  if (!errorCode.family.empty()) line += "[" + GetErrorCode(errorCode) + "]";
  line += message;
  if (exception) line += "\nException:" + TextOf(exception) + "\nStack Trace:";  // readers of the log expect both lines
  if (!context.name.empty()) line += "\nContext:" + context.name;
  if (!payload.IsNone()) line += "\nPayload: " + WriteJson(payload);
  if (!requestId.empty()) line += "\nRequestId:" + requestId;
  return line;
}

void Logger::Write(LogLevel level, LogDetails details, std::string message) {
  State& state = The();
  ++state.counts[static_cast<std::size_t>(level)];
  ++state.counts[static_cast<std::size_t>(Level::All)];
  // Higher numbers are more verbose: with the level at Warning (3), Info (4) stops here while
  // Error (2) goes on.
  if (state.level.load() < level) return;

  auto entry = std::make_shared<Logger::LogDescriptor>();
  static_cast<LogDetails&>(*entry) = std::move(details);
  entry->payload = entry->payload.Clone();  // its owner may change it while another thread delivers the entry
  entry->timeMs = Profiler::TimeMs();
  entry->level = level;
  entry->message = std::move(message);
  {
    std::lock_guard lock(state.mutex);
    Keep(state.tail, entry, LogsTailCount);
    if (level <= Level::Error) Keep(state.lastErrors, entry, LastErrorsCount);
    // What a listener logs reaches it within its own call, as without a thread: so it can tell its echo.
    if (state.asynchronous && !t_isLogThread) {
      state.queue.push_back(entry);
      state.queued.notify_one();
      return;
    }
  }
  // The mutex is released by now, since a handler that logs comes back through Write and would
  // lock it a second time.
  ProcessLog(*entry);
}

void Logger::Assert(bool expectedTrue, std::string message, LogDetails details) {
  if (expectedTrue) return;
  // Made without a throw, so that a failed assertion is only logged and the caller goes on.
  details.exception = std::make_exception_ptr(std::runtime_error("Assert Failed!"));
  Write(LogLevel::Exception, std::move(details), std::move(message));
}

void Logger::SetLogLevel(LogLevel level) { The().level = level; }

bool Logger::SetLogLevel(std::string_view name) {
  std::optional<LogLevel> level = EnumOf<LogLevel>(name, true);
  if (level) {
    SetLogLevel(*level);
  } else {
    // The level stays as it was.
    LogError("Unknown loglevel: {}", name);
  }
  return level.has_value();
}

int Logger::GetLogCount(LogLevel level) { return The().counts[static_cast<std::size_t>(level)]; }

std::vector<Logger::LogDescriptor> Logger::GetLogsTail() { return Copied(The().tail); }
std::vector<Logger::LogDescriptor> Logger::GetLastErrors() { return Copied(The().lastErrors); }

std::string Logger::GetErrorCode(const ErrorCode& code) {
  // The family ErrorCodesCore with number 5 becomes CORE_005.
  return fmt::format("{}_{:03}", ToUpper(Replace(code.family, "ErrorCodes", "")), code.number);
}

void Logger::Init(bool asyncLogs) {
  State& state = The();
  {
    std::lock_guard lock(state.mutex);
    // A repeated call keeps the running thread, as assigning over a joinable std::thread would end
    // the program. After Shutdown a new one may start.
    if (asyncLogs && !state.thread.joinable()) {
      state.stopping = false;
      // Deliver needs the mutex held here before it can look at the queue, so the flag is set
      // before its loop begins.
      state.asynchronous = true;
      state.thread = std::thread(Deliver);
    }
  }
  Log("Client session ID: {}", Profiler::ClientSessionId());
}

void Logger::Flush() {
  Log("Exceptions: {}  Errors: {}  Warnings: {}", GetLogCount(LogLevel::Exception), GetLogCount(LogLevel::Error),
      GetLogCount(LogLevel::Warning));
  if (t_isLogThread) return;  // a listener would wait for itself
  State& state = The();
  std::unique_lock lock(state.mutex);
  // Both conditions count: the queue may be empty while the last entry is still with the
  // listeners. Entries that other threads add meanwhile prolong the wait.
  state.delivered.wait(lock, [&] { return !state.asynchronous || (state.queue.empty() && !state.delivering); });
}

void Logger::Shutdown() {
  State& state = The();
  std::thread thread;
  {
    std::lock_guard lock(state.mutex);
    state.stopping = true;
    // Taken out under the lock, so that of two simultaneous calls only one joins. The join itself
    // comes after unlocking, because Deliver needs the mutex to finish.
    thread.swap(state.thread);
  }
  state.queued.notify_all();
  if (thread.joinable()) thread.join();
}

LogListener::LogListener(Handler handler) {
  std::lock_guard lock(The().delivery);
  The().listeners.emplace_back(this, std::make_shared<const Handler>(std::move(handler)));
}

LogListener::~LogListener() {
  // Waits while a handler runs on another thread. Inside a handler the same thread already holds
  // this recursive lock and passes.
  std::lock_guard lock(The().delivery);
  std::erase_if(The().listeners, [this](const auto& listener) { return listener.first == this; });
}

}  // namespace base
