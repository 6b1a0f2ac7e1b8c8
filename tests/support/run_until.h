#pragma once
// Frames of the main queue for tests without a core or an engine. With a ManualClock no time passes in them.

#include <chrono>
#include <functional>
#include <stdexcept>
#include <thread>

#include "platform/base/clock.h"
#include "platform/base/main_queue.h"

inline void RunFrames(int count = 1) {
  while (count-- > 0) base::MainQueue::Run(base::SteadyNow());
}

// Other threads and processes get their time; a condition that never comes is an exception. What may come must never be
// late: on a busy machine a program of a checked build can take a minute to start.
inline void RunUntil(
    const std::function<bool()>& condition, void (*frame)() = [] { RunFrames(); }) {
  auto end = std::chrono::steady_clock::now() + std::chrono::minutes(5);
  while (!condition()) {
    if (std::chrono::steady_clock::now() > end) throw std::runtime_error("Waited in vain");
    frame();
    std::this_thread::yield();
  }
}

template <class T>
T Await(base::Task<T> task) {
  RunUntil([&] { return task.Done(); });
  return task.Result();
}
