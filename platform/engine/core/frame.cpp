/*
 * Drives the World frame by frame, either in Run's own loop or by steps that the caller times, and
 * carries messages to the log. A message goes to the handler, or to stderr when none is set, and
 * then to the listeners of Logged. Exceptions and missing names are first checked against records
 * in the World, so that a lasting fault does not flood the log.
 */
#include "platform/engine/core/frame.h"

#include <fmt/core.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <mutex>
#include <thread>

#include "platform/base/clock.h"
#include "platform/base/failure.h"
#include "platform/engine/core/world.h"

namespace engine {
namespace {

// A frame after a pause is no longer than this, so that nothing jumps.
constexpr double kLongestStep = 1.0 / 3;

std::atomic<LogHandler*> g_logHandler = nullptr;

}  // namespace

Clock& Time() { return World::Get().clock; }

Engine::Engine(Options options) : m_world(std::make_unique<World>(std::move(options))) {
  m_world->clock.utcMilliseconds = base::UtcNow();
}

Engine::~Engine() = default;

// The step is its own limit here, so unlike in Run a long one is not cut.
void Engine::Step(double realSeconds) { m_world->Step(realSeconds, realSeconds); }

int Engine::Run() {
  using Watch = std::chrono::steady_clock;
  auto last = Watch::now();
  m_world->Begin();
  // Tests whether a code is set, not its value, so Quit(0) ends the loop too, once the current
  // frame is over.
  while (!m_world->quit) {
    auto now = Watch::now();
    double passed = std::chrono::duration<double>(now - last).count();
    last = now;
    m_world->clock.utcMilliseconds = base::UtcNow() - static_cast<std::int64_t>(passed * 1000);  // the step adds it
    // The lower bound keeps the step above zero even if the clock has not moved.
    m_world->Step(std::max(passed, 1e-6), kLongestStep);
    // Counted from the start of the frame, so work is part of it: at 60 frames a second, 10 ms of
    // work leaves about 6.7 ms of sleep.
    std::this_thread::sleep_until(now + std::chrono::duration<double>(1.0 / std::max(1, m_world->targetFrameRate)));
  }
  return *m_world->quit;
}

void SetTargetFrameRate(int framesPerSecond) { World::Get().targetFrameRate = framesPerSecond; }
int TargetFrameRate() { return World::Get().targetFrameRate; }
void Quit(int code) { World::Get().quit = code; }

Event<>& LowMemory() {
  static Event<> event;
  return event;
}

Event<const std::string&, const std::string&, LogKind>& Logged() {
  static Event<const std::string&, const std::string&, LogKind> event;
  return event;
}

// Returns the previous handler, so that the caller can put it back.
LogHandler* SetLogHandler(LogHandler* handler) { return g_logHandler.exchange(handler); }

void Log(LogKind kind, std::string_view text, const Object* context) {
  std::string line(text);
  if (LogHandler* handler = g_logHandler) {
    kind == LogKind::Exception ? handler->LogException(line, context) : handler->LogFormat(kind, context, line);
  } else {
    fmt::print(stderr, "{}{}{}\n", line, context ? " — " : "", context ? context->name : "");
  }
  Logged().Raise(line, {}, kind);
}

// Call it only while an exception is being handled: the bare throw ends the program otherwise.
static void LogCurrentExceptionAt(const std::string& place, const Object* context) {
  try {
    throw;
  } catch (const base::OwnerGone&) {  // the wait's owner ended; nothing went wrong
  } catch (...) {
    const std::string text = base::TextOf(std::current_exception()) + place;
    if (World* world = World::Find()) {
      const std::uint64_t frame = world->clock.frame;
      auto [last, isNew] = world->exceptionFrames.try_emplace(text, frame);
      // Skips a text that was also thrown in the previous frame. Thrown in frames 5, 6, 7 and 9,
      // it is logged in 5 and 9. The exchange records skipped frames too, which keeps the run
      // unbroken.
      if (std::exchange(last->second, frame) + 1 == frame && !isNew) return;
    }
    Log(LogKind::Exception, text, context);
  }
}

void LogCurrentException(const Object* context) {
  LogCurrentExceptionAt(context ? fmt::format(" (on {})", context->Path()) : "", context);
}

void LogCurrentException(const Component& context) {
  const Object& object = context.GetObject();
  LogCurrentExceptionAt(fmt::format(" (in {} on {})", ReadableName(typeid(context)), object.Path()), &object);
}

void WarnOfMissing(std::string_view kind, std::string_view name) {
  const std::string text = fmt::format("There is no {} \"{}\"", kind, name);
  if (World::Get().missing.insert(text).second) Log(LogKind::Warning, text);
}

}  // namespace engine
