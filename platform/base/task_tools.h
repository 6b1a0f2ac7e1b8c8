#pragma once
// Patterns of waiting that requests have in common.

#include <functional>
#include <vector>

#include "platform/base/logger.h"
#include "platform/base/main_queue.h"

namespace base {

// Runs the action, again after each delay while its result is no success and retrying is still wanted;
// gives the last result.
template <class T>
Task<T> RetryWhile(std::function<Task<T>()> action, std::function<bool(const T&)> success, std::function<bool()> retry,
                   std::int64_t delayMs) {
  while (true) {
    T result = co_await action();
    if (success(result)) co_return result;
    co_await MainQueue::Delay(delayMs);
    if (!retry()) co_return result;
  }
}

// Tasks that run side by side. What waits for a place among them ends with it.
template <class T = void>
struct ParallelTasks : Lifetime, std::vector<Task<T>> {};

template <class Tasks>
std::ptrdiff_t CompletedCount(const Tasks& tasks) {
  return std::ranges::count_if(tasks, [](const auto& task) { return task.Done(); });
}

// Starts one more task as soon as fewer than maxParallel are running, and does not wait for it.
//
//   for (std::string id : ids) co_await AddParallel<Answer>(requests, [=] { return Ask(id); }, 25);
//   for (Task<Answer>& request : requests) Use(co_await request);
template <class T>
Task<> AddParallel(ParallelTasks<T>& tasks, std::function<Task<T>()> start, int maxParallel) {
  if (maxParallel < 1) {
    Logger::LogError("Max parallel tasks can't be less than 1");
    co_return;
  }
  while (std::ssize(tasks) - CompletedCount(tasks) >= maxParallel) co_await MainQueue::NextFrame();
  tasks.push_back(start());
}

// Runs the action on the main thread after a while, unless the task ends before.
inline Task<> WaitAndRun(std::function<void()> action, std::int64_t delayMs = 1000) {
  co_await MainQueue::Delay(delayMs);
  action();
}

}  // namespace base
