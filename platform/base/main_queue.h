#pragma once
// The one place where tasks go on: the main thread, once per frame.

#include <cstdint>
#include <functional>

#include "platform/base/task.h"

namespace base {

class MainQueue {
 public:
  static void Post(std::function<void()> action);  // any thread

  // Runs what is ready until nothing is. The time is the caller's clock and may not go back.
  static void Run(std::int64_t realMilliseconds);

  static Task<> NextFrame();                       // goes on in the next Run that begins
  static Task<> Delay(std::int64_t milliseconds);  // time of the clock that Run is given

  // Runs the job on a worker thread; its task ends on the main thread.
  template <class F>
  static auto Worker(F job) -> Task<decltype(job())> {
    using T = decltype(job());
    TaskSource<T> source;
    StartJob([source, job = std::make_shared<F>(std::move(job))]() mutable -> std::function<void()> {
      std::exception_ptr failure;
      try {
        if constexpr (std::is_void_v<T>) {
          (*job)();
          job.reset();
          return [source]() mutable { source.Set(); };
        } else {
          auto result = std::make_shared<T>((*job)());
          job.reset();
          return [source, result]() mutable { source.Set(std::move(*result)); };
        }
      } catch (...) {
        failure = std::current_exception();
      }
      return [source, failure]() mutable { source.Fail(failure); };
    });
    return source.GetTask();
  }

  // Blocks until no job is running; what they have ended then waits for the next Run.
  // For tests and for the program's end.
  static void WaitForWorkers();

 private:
  static void StartJob(std::function<std::function<void()>()> job);
};

}  // namespace base
