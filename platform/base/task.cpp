#include "platform/base/task.h"

#include "platform/base/logger.h"
#include "platform/base/main_queue.h"

namespace base {
namespace detail {

static bool IsOwnerGone(const std::exception_ptr& failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const OwnerGone&) {
    return true;
  } catch (...) {
    return false;
  }
}

TaskStateBase::~TaskStateBase() {
  if (m_failure && !m_observed && !IsOwnerGone(m_failure)) Logger::LogException(m_failure, "Task execution failed");
}

bool TaskStateBase::Done() const {
  std::lock_guard lock(m_mutex);
  return m_done;
}

bool TaskStateBase::AddWaiter(const Waiter& waiter) {
  std::lock_guard lock(m_mutex);
  if (m_done) return false;
  m_waiters.push_back(waiter);
  return true;
}

void TaskStateBase::Finish(std::exception_ptr failure) {
  std::vector<Waiter> waiters;
  {
    std::lock_guard lock(m_mutex);
    if (m_done) return;
    m_done = true;
    m_failure = std::move(failure);
    waiters.swap(m_waiters);
  }
  for (Waiter& waiter : waiters) {
    MainQueue::Post([waiter = std::move(waiter)] {
      if (*waiter) waiter->resume();
    });
  }
}

void TaskStateBase::RethrowFailure() {
  {
    std::lock_guard lock(m_mutex);
    if (!m_failure) return;
    m_observed = true;
  }
  std::rethrow_exception(m_failure);
}

}  // namespace detail

OnExit::~OnExit() {
  try {
    m_action();
  } catch (...) {
    Logger::LogException(std::current_exception(), "A scope guard failed");
  }
}

}  // namespace base
