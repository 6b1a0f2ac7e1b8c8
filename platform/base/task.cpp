/*
 * Carries the end of a task to those who wait for it. The promise and its awaiters share one
 * state; the first Finish, from whichever thread, marks it done, posts the waiting coroutines to
 * the main queue and runs the failure handlers. When an owner ends, its coroutine is destroyed at
 * its wait, and the promise's destructor finishes the state with OwnerGone, which then ends the
 * awaiting coroutines in the same way, without a log entry.
 */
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
    // What the handler throws is logged without a handler, so this goes only one level deep.
    Report(std::current_exception(), nullptr);
  }
}

TaskStateBase::~TaskStateBase() {
  // The last holder is gone: a failure that was neither rethrown nor given a handler is logged
  // here, or it would be lost.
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
    // Taken out under the lock and used after it, so that a handler may call this state again
    // without a deadlock.
    waiters.swap(m_waiters);
    reports.swap(m_reports);
  }
  for (Waiter& waiter : waiters) {
    MainQueue::Post([waiter = std::move(waiter)] {
      // Empty when the awaiter was destroyed between the post and this call.
      if (*waiter) waiter->resume();
    });
  }
  // Handlers run on the thread that finishes the task, not through the queue.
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
    // Only a failure that is really handed out counts as observed.
    m_observed = true;
  }
  std::rethrow_exception(m_failure);
}

SharedState Share(TaskStateBase* state) { return SharedState(state); }

AwaiterBase::AwaiterBase(PromiseBase& promise, const SharedState& state) : m_promise(promise), m_state(state) {}

AwaiterBase::~AwaiterBase() {
  if (m_waiter) *m_waiter = nullptr;
}

// After the owner's end even a finished task goes to await_suspend, which is where the coroutine
// is ended.
bool AwaiterBase::await_ready() const { return m_state->Done() && !m_promise.m_ownerEnded; }

bool AwaiterBase::await_suspend(std::coroutine_handle<> handle) {
  if (m_promise.m_ownerEnded) {
    // This destroys the awaiter too, so no member may be touched after it.
    handle.destroy();
    return true;
  }
  m_promise.m_waiting = true;
  m_waiter = std::make_shared<std::coroutine_handle<>>(handle);
  // Once the waiter is known, another thread's result may resume the coroutine: nothing here may be used after that.
  TaskStateBase::Waiter waiter = m_waiter;
  PromiseBase& promise = m_promise;
  if (m_state->AddWaiter(waiter)) return true;
  // The result came after await_ready had looked: false lets the coroutine go on at once.
  promise.m_waiting = false;
  return false;
}

const SharedState& AwaiterBase::Resumed() {
  m_promise.m_waiting = false;
  return m_state;
}

PromiseBase::~PromiseBase() {
  state->coroutine = nullptr;
  // Destroyed before its end, so the awaiters must still get an answer.
  if (!m_finished) state->Finish(std::make_exception_ptr(OwnerGone{}));
}

const SharedState& PromiseBase::Begin(std::coroutine_handle<> handle) {
  m_handle = handle;
  state->coroutine = this;
  return state;
}

void PromiseBase::EndWith(const Lifetime& owner) {
  // The first owner stays.
  if (!IsLinked()) Link(owner);
}

void PromiseBase::unhandled_exception() { m_failure = std::current_exception(); }

std::suspend_never PromiseBase::final_suspend() noexcept {
  m_finished = true;
  state->Finish(m_failure);
  return {};
}

void PromiseBase::OwnerEnded() {
  m_ownerEnded = true;
  if (m_waiting) m_handle.destroy();  // else it runs right now and ends at its next wait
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
