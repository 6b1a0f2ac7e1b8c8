/*
 * Keeps the program alive for a limited time after its last frame, by polling a condition while
 * the main queue goes on running.
 */
#include "game/start/app_end.h"

#include <fmt/core.h>

#include <chrono>
#include <thread>

#include "platform/base/clock.h"
#include "platform/base/date_time.h"
#include "platform/base/main_queue.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::ZarnVorda {

// Only the pauses are counted, so time spent in the queue's work comes on top of longestMs. With
// 3000 and 10 there are at most 300 passes.
static void RunWhile(const std::function<bool()>& condition, int longestMs, int pauseMs) {
  for (int waited = 0; waited < longestMs && condition(); waited += pauseMs) {
    std::this_thread::sleep_for(std::chrono::milliseconds(pauseMs));
    base::MainQueue::Run(base::SteadyNow());
  }
}

void LeaveOnlineMatch(SDK::Core& core) {
  const SDK::MatchController* match = core.MatchController();
  if (!match || match->Mode() != SDK::MatchMode::Online) return;
  if (match->State() == SDK::MatchController::EState::Playing) core.ExitCurrentMatch();
}

void AwaitShutdown() {
  RunWhile([] { return SDK::Core::Instance() != nullptr; }, 3000, 10);
}

void ServeOthers(const std::function<bool()>& isPlayedOn) {
  constexpr int kPauseMs = 200, kHouseReportMs = 5000;
  // The condition always holds, so this is exactly one pause of 200 ms.
  RunWhile([] { return true; }, kPauseMs, kPauseMs);  // until the server has noticed that this player has gone
  // Up to 25 silent passes; the message below appears only if a match is still going on after
  // them.
  RunWhile(isPlayedOn, kHouseReportMs, kPauseMs);
  if (!isPlayedOn()) return;
  fmt::print("The game ends when the others on this machine have finished their match. Ctrl+C ends it at once.\n");
  std::fflush(stdout);
  RunWhile(isPlayedOn, 10 * base::MinuteMs, kPauseMs);
}

}  // namespace Kalvon::ZarnVorda
