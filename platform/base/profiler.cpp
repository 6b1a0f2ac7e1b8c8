/*
 * Measures milliseconds from a start that Init can reset, and keeps a list of named timers shared
 * with their callers. BeginTimer adds to the list, EndTimer fills in the end, and DumpTimers
 * writes the whole list as one entry. Timers marked for tracking also raise an event at both
 * moments.
 */
#include "platform/base/profiler.h"

#include <fmt/core.h>

#include <atomic>

#include "platform/base/clock.h"
#include "platform/base/logger.h"
#include "platform/base/random_id.h"

namespace base {
namespace {

// Atomic because any thread that logs reads the time. Its initial value gives a usable clock
// before Init.
std::atomic<std::int64_t> g_start = SteadyNow();

std::vector<std::shared_ptr<Profiler::Timer>>& Timers() {
  static std::vector<std::shared_ptr<Profiler::Timer>> timers;
  return timers;
}

}  // namespace

void Profiler::Init() {
  g_start = SteadyNow();
  ClearTimers();
}

std::int64_t Profiler::TimeMs() { return SteadyNow() - g_start; }

const std::string& Profiler::ClientSessionId() {
  // Never destroyed, so the reference stays valid while the program ends.
  static const std::string& id = *new std::string(NewRandomId());
  return id;
}

std::shared_ptr<Profiler::Timer> Profiler::BeginTimer(std::string timerName, bool sendTrackingCall) {
  auto timer = std::make_shared<Timer>(Timer{std::move(timerName), TimeMs(), 0, sendTrackingCall});
  if (sendTrackingCall) OnStartTimerTrackingCall().Raise(timer->name);
  Timers().push_back(timer);
  return timer;
}

void Profiler::EndTimer(const std::shared_ptr<Timer>& timer) {
  // The timer stays in the list; ending it again overwrites the time.
  timer->endTimeMs = TimeMs();
  if (timer->sendTrackingCall) OnEndTimerTrackingCall().Raise(timer->name);
}

// A caller may still end a timer it holds, but the dump no longer shows it.
void Profiler::ClearTimers() { Timers().clear(); }

void Profiler::DumpTimers() {
  std::string text = "Profile results:";
  for (const auto& timer : Timers()) {
    auto seconds = [](std::int64_t milliseconds) { return static_cast<double>(milliseconds) / 1000; };
    text += fmt::format("\n{} {:.7g}", timer->name, seconds(timer->startTimeMs));
    if (timer->endTimeMs != 0) {  // some only mark a beginning
      // A start of 1500 and an end of 1750 give "1.5 -> 1.75 (250 ms)".
      text += fmt::format(" -> {:.7g} ({} ms)", seconds(timer->endTimeMs), timer->ElapsedTimeMs());
    }
  }
  Logger::Log("{}", text);
}

Event<const std::string&>& Profiler::OnStartTimerTrackingCall() {
  static Event<const std::string&> event;
  return event;
}

Event<const std::string&>& Profiler::OnEndTimerTrackingCall() {
  static Event<const std::string&> event;
  return event;
}

}  // namespace base
