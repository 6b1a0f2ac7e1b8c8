/*
 * Keeps server time as a fixed lead over the steady clock, so a change to the device's date does
 * not move it. A successful sync sets the lead, and Time adds it to the current steady reading.
 */
#include "sdk/core/clock.h"

#include "platform/base/clock.h"
#include "platform/base/logger.h"
#include "platform/base/main_queue.h"
#include "platform/services/backend.h"
#include "platform/services/services.h"
#include "sdk/backend/service_errors.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"

namespace Kalvon::SDK {

// As long as there has been no answer at all, the device's clock counts.
static base::Task<> SyncronizeLater(Clock& clock) {
  constexpr std::int64_t PauseMs = 1000;
  co_await base::MainQueue::Delay(PauseMs);
  co_await clock.SyncronizeClockAsync();
}

Clock::Clock(Core& core) : m_core(core) {
  base::SetServerTime([this] { return Time(); });
}

Clock::~Clock() {
  // Running coroutines end first. The hook is then cleared because it captures this clock.
  EndLifetime();
  base::SetServerTime(nullptr);
}

base::DateTime Clock::Time() const {
  if (m_leadOverSteadyClock) return {base::SteadyNow() + *m_leadOverSteadyClock};
  if (!m_core.Config().offlineMode) base::Logger::LogError("Clock has never synced, returning device time");
  return base::DateTime::Now();
}

base::Task<> Clock::SyncronizeClockAsync() {
  if (m_core.Config().offlineMode) co_return;
  services::Outcome<std::int64_t> time = co_await m_core.Services().Players().GetTime();
  if (PlayFabErrorHandler::CheckPlayFabErrorAndLogDescription(time, "Sync clock")) {
    base::Logger::LogWarning("couldn't get server time");
    // Retries go on only until the first success; later failures keep the old lead.
    if (!m_leadOverSteadyClock) base::Detach(SyncronizeLater(*this));
    co_return;
  }
  // If the server says 10000 at steady time 4000, the lead is 6000, and at 4500 Time gives 10500.
  m_leadOverSteadyClock = time.Result() - base::SteadyNow();
  base::DateTime synced{time.Result()};
  base::Logger::Log("Synced to server time: {} ; {}", base::LongDateText(synced), base::LongTimeText(synced));
}

// The state is kept before the wait, so that a loss of focus meanwhile is not overwritten.
base::Task<> Clock::SyncronizeClockAsync(bool focusState) {
  bool hadFocus = std::exchange(m_focusState, focusState);
  if (focusState && !hadFocus) co_await SyncronizeClockAsync();
}

}  // namespace Kalvon::SDK
