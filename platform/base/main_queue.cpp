/*
 * Brings work from any thread to the one that calls Run. Post fills the ready queue, NextFrame and
 * Delay leave task sources behind, and a worker's job returns a closing action that is posted like
 * any other. Run sets the sources that are due and then empties the ready queue, with the lock
 * released while sources are set and actions run.
 */
#include "platform/base/main_queue.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <queue>
#include <thread>

#include "platform/base/chance.h"
#include "platform/base/logger.h"

namespace base {
namespace {

struct Timer {
  std::int64_t due;
  std::uint64_t order;  // of two due at the same time the older one comes first
  TaskSource<> source;
  // The comparison is reversed because a priority_queue keeps its greatest element on top: a timer
  // due at 100 ranks above one due at 200.
  bool operator<(const Timer& other) const { return std::pair(other.due, other.order) < std::pair(due, order); }
};

struct Queue {
  std::mutex mutex;
  std::deque<std::function<void()>> ready;
  std::vector<TaskSource<>> nextFrame;
  std::priority_queue<Timer> timers;
  std::uint64_t timerCount = 0;
  std::int64_t now = 0;
};

// Never destroyed: objects that end after main() may still post.
Queue& TheQueue() {
  static Queue& queue = *new Queue;
  return queue;
}

class Workers {
 public:
  using Job = std::function<std::function<void()>()>;

  ~Workers() {
    {
      std::lock_guard lock(m_mutex);
      m_stopping = true;
    }
    m_changed.notify_all();
    for (std::thread& thread : m_threads) thread.join();
  }

  void Start(Job job) {
    std::lock_guard lock(m_mutex);
    m_jobs.push_back(std::move(job));
    ++m_open;
    // hardware_concurrency may give 0, so at least two threads are allowed. One is added only when
    // open jobs, running or waiting, outnumber the threads.
    std::size_t most = std::max(2u, std::thread::hardware_concurrency());
    if (m_open > m_threads.size() && m_threads.size() < most) m_threads.emplace_back([this] { Work(); });
    m_changed.notify_one();
  }

  void Wait() {
    std::unique_lock lock(m_mutex);
    m_idle.wait(lock, [&] { return m_open == 0; });
  }

 private:
  void Work() {
    std::unique_lock lock(m_mutex);
    while (true) {
      m_changed.wait(lock, [&] { return m_stopping || !m_jobs.empty(); });
      // Jobs still waiting are not run any more; whoever needs them calls WaitForWorkers first.
      if (m_stopping) return;
      Job job = std::move(m_jobs.front());
      m_jobs.pop_front();
      lock.unlock();
      // The job runs here, what it returns runs in MainQueue::Run. Posting comes before m_open
      // falls, so that after Wait every ending is already in the queue.
      MainQueue::Post(job());
      // Frees what the job captured while the lock is open and before the job counts as done.
      job = nullptr;
      lock.lock();
      if (--m_open == 0) m_idle.notify_all();
    }
  }

  std::mutex m_mutex;
  std::condition_variable m_changed, m_idle;
  std::deque<Job> m_jobs;
  std::vector<std::thread> m_threads;
  std::size_t m_open = 0;
  bool m_stopping = false;
};

Workers& TheWorkers() {
  static Workers workers;
  return workers;
}

}  // namespace

void MainQueue::Post(std::function<void()> action) {
  Queue& queue = TheQueue();
  std::lock_guard lock(queue.mutex);
  queue.ready.push_back(std::move(action));
}

void MainQueue::Run(std::int64_t realMilliseconds) {
  Queue& queue = TheQueue();
  std::vector<TaskSource<>> due;
  {
    std::lock_guard lock(queue.mutex);
    queue.now = std::max(queue.now, realMilliseconds);
    // Taken out before any source is set, so a task that asks for NextFrame again waits for the
    // following Run.
    due.swap(queue.nextFrame);
    while (!queue.timers.empty() && queue.timers.top().due <= queue.now) {
      due.push_back(queue.timers.top().source);
      queue.timers.pop();
    }
  }
  for (TaskSource<>& source : due) source.Set();

  while (true) {
    std::function<void()> action;
    {
      std::lock_guard lock(queue.mutex);
      if (queue.ready.empty()) return;
      // Actions are taken one by one, so those posted by an action still run in this call.
      action = std::move(queue.ready.front());
      queue.ready.pop_front();
    }
    try {
      action();
    } catch (...) {
      Logger::LogException(std::current_exception(), "A queued action failed");
    }
  }
}

Task<> MainQueue::NextFrame() {
  Queue& queue = TheQueue();
  std::lock_guard lock(queue.mutex);
  return queue.nextFrame.emplace_back().GetTask();
}

Task<> MainQueue::Delay(std::int64_t milliseconds) {
  Queue& queue = TheQueue();
  std::lock_guard lock(queue.mutex);
  TaskSource<> source;
  // With the clock at 1000, a delay of 50 ends in the first Run given 1050 or more. Negative
  // delays count as 0.
  queue.timers.push({queue.now + std::max<std::int64_t>(milliseconds, 0), queue.timerCount++, source});
  return source.GetTask();
}

void MainQueue::StartJob(std::function<std::function<void()>()> job) {
  // While a RepeatableRun exists the job runs at once on the calling thread, and only its ending
  // goes through the queue.
  RepeatableRun::Exists() ? Post(job()) : TheWorkers().Start(std::move(job));
}

void MainQueue::WaitForWorkers() { TheWorkers().Wait(); }

}  // namespace base
