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

static void Report(const std::exception_ptr& failure, const FailureHandler& handler) {
  if (!failure || IsOwnerGone(failure)) return;
  Logger::LogException(failure, "Task execution failed");
  try {
    if (handler) handler(failure);
  } catch (...) {
    Report(std::current_exception(), nullptr);
  }
}

TaskStateBase::~TaskStateBase() {
  if (!m_observed) Report(m_failure, nullptr);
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
  std::vector<FailureHandler> reports;
  {
    std::lock_guard lock(m_mutex);
    if (m_done) return;
    m_done = true;
    m_failure = failure;
    waiters.swap(m_waiters);
    reports.swap(m_reports);
  }
  for (Waiter& waiter : waiters) {
    MainQueue::Post([waiter = std::move(waiter)] {
      if (*waiter) waiter->resume();
    });
  }
  for (const FailureHandler& handler : reports) Report(failure, handler);
}

void TaskStateBase::ReportFailure(FailureHandler handler) {
  {
    std::lock_guard lock(m_mutex);
    m_observed = true;
    if (!m_done) return m_reports.push_back(std::move(handler));
  }
  Report(m_failure, handler);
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
