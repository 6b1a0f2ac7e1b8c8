#pragma once
// Operations that wait. A task is a coroutine that starts at once, goes on on the main thread and ends with a value or
// an exception; any number of others may await it.
//
//   Task<> Shop::Buy(Item item) {
//     OnExit unblock([&] { m_button.SetEnabled(true); });
//     Receipt receipt = co_await m_backend.Buy(item.id);
//     ...
//   }
//
// When the first argument of the coroutine (its object, for a member function) is a Lifetime, the coroutine ends with
// it, at its wait and while the object still exists; whoever awaits the task gets OwnerGone.

#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/base/lifetime.h"

namespace base {

// What the awaiters of a task get whose owner ended first. It ends them without a log entry.
struct OwnerGone {};

template <class T = void>
class Task;
template <class T = void>
class TaskSource;

using FailureHandler = std::function<void(std::exception_ptr)>;

namespace detail {

class PromiseBase;

// What a task and its awaiters share. Only the state is touched by other threads than the main one.
class TaskStateBase {
 public:
  using Waiter = std::shared_ptr<std::coroutine_handle<>>;  // emptied when the waiting coroutine goes first

  TaskStateBase() = default;
  TaskStateBase(const TaskStateBase&) = delete;
  virtual ~TaskStateBase();

  bool Done() const;
  bool AddWaiter(const Waiter& waiter);  // false: done already, nobody will resume it
  void Finish(std::exception_ptr failure);
  void RethrowFailure();  // the failure is known from now on
  void ReportFailure(FailureHandler handler);

  PromiseBase* coroutine = nullptr;  // while there is one

 private:
  mutable std::mutex m_mutex;
  bool m_done = false;
  bool m_observed = false;
  std::exception_ptr m_failure;
  std::vector<Waiter> m_waiters;
  std::vector<FailureHandler> m_reports;
};

template <class T>
class TaskState : public TaskStateBase {
 public:
  std::optional<T> value;
};
template <>
class TaskState<void> : public TaskStateBase {};

// Tasks of every type hold their state by its base, so that the holding is compiled once.
using SharedState = std::shared_ptr<TaskStateBase>;
SharedState Share(TaskStateBase* state);  // takes it over

template <class T>
std::optional<T>& ValueOf(const SharedState& state) {
  return static_cast<TaskState<T>&>(*state).value;
}

// The value, or the failure thrown again: a copy, unless it cannot be copied or the caller is the last who asks.
template <class T>
T ResultOf(const SharedState& state, bool isLast) {
  state->RethrowFailure();
  if constexpr (!std::is_void_v<T>) {
    if constexpr (std::copy_constructible<T>) {
      if (!isLast) return *ValueOf<T>(state);
    }
    return std::move(*ValueOf<T>(state));
  }
}

class AwaiterBase {
 public:
  AwaiterBase(PromiseBase& promise, const SharedState& state);
  AwaiterBase(const AwaiterBase&) = delete;
  ~AwaiterBase();

  bool await_ready() const;
  bool await_suspend(std::coroutine_handle<> handle);

 protected:
  const SharedState& Resumed();

 private:
  PromiseBase& m_promise;
  SharedState m_state;
  TaskStateBase::Waiter m_waiter;
};

template <class T>
class Awaiter : public AwaiterBase {
 public:
  using AwaiterBase::AwaiterBase;
  T await_resume() {
    const SharedState& state = Resumed();
    return ResultOf<T>(state, state.use_count() == 1);
  }
};

class PromiseBase : public BoundTask {
 public:
  template <class... A>
  explicit PromiseBase(TaskStateBase* newState, A&... arguments) : state(Share(newState)) {
    BindToFirst(arguments...);
  }
  ~PromiseBase();

  void EndWith(const Lifetime& owner);

  std::suspend_never initial_suspend() noexcept { return {}; }
  void unhandled_exception();
  // The task ends after the locals of the coroutine, scope guards included, have gone.
  std::suspend_never final_suspend() noexcept;

  template <class U>
  Awaiter<U> await_transform(const Task<U>& task) {
    return Awaiter<U>(*this, task.m_state);
  }

 protected:
  const SharedState& Begin(std::coroutine_handle<> handle);

  SharedState state;

 private:
  friend class AwaiterBase;

  void BindToFirst() {}
  template <class First, class... Rest>
  void BindToFirst(First& first, Rest&...) {
    if constexpr (std::derived_from<std::remove_cvref_t<First>, Lifetime>) Link(first);
  }
  void OwnerEnded() override;

  std::coroutine_handle<> m_handle;
  std::exception_ptr m_failure;
  bool m_waiting = false, m_ownerEnded = false, m_finished = false;
};

}  // namespace detail

template <class T>
class [[nodiscard]] Task {
 public:
  class promise_type;

  bool Done() const { return m_state->Done(); }
  T Result() const { return detail::ResultOf<T>(m_state, false); }  // only of a task that is done

  // Gives an owner to a coroutine that has none, such as a lambda's.
  void EndWith(const Lifetime& owner) const {
    if (m_state->coroutine) m_state->coroutine->EndWith(owner);
  }

 private:
  friend class TaskSource<T>;
  friend class detail::PromiseBase;
  template <class U>
  friend void Detach(const Task<U>&, FailureHandler);

  explicit Task(const detail::SharedState& state) : m_state(state) {}
  detail::SharedState m_state;
};

template <class T>
class Task<T>::promise_type : public detail::PromiseBase {
 public:
  template <class... A>
  explicit promise_type(A&&... arguments) : PromiseBase(new detail::TaskState<T>, arguments...) {}

  Task get_return_object() { return Task(Begin(std::coroutine_handle<promise_type>::from_promise(*this))); }
  template <class U = T>
  void return_value(U&& value) {
    detail::ValueOf<T>(state).emplace(std::forward<U>(value));
  }
};

template <>
class Task<void>::promise_type : public detail::PromiseBase {
 public:
  template <class... A>
  explicit promise_type(A&&... arguments) : PromiseBase(new detail::TaskState<void>, arguments...) {}

  Task get_return_object() { return Task(Begin(std::coroutine_handle<promise_type>::from_promise(*this))); }
  void return_void() {}
};

// A task that somebody ends by hand: the answer of a service, a choice of the player. Only the first end counts.
template <class T>
class TaskSource {
 public:
  Task<T> GetTask() const { return Task<T>(m_state); }
  template <class U = T>
  requires(!std::is_void_v<U>) void Set(U value) {
    if (m_state->Done()) return;
    detail::ValueOf<T>(m_state).emplace(std::move(value));
    m_state->Finish(nullptr);
  }
  void Set() requires std::is_void_v<T> { m_state->Finish(nullptr); }
  void Fail(std::exception_ptr failure) { m_state->Finish(failure); }

 private:
  detail::SharedState m_state = detail::Share(new detail::TaskState<T>);
};

// Nobody waits for the task: a failure is logged as soon as it happens, goes to the handler, and ends nothing else.
// The end of the task's owner is no failure.
template <class T>
void Detach(const Task<T>& task, FailureHandler onException) {
  task.m_state->ReportFailure(std::move(onException));
}
template <class T>
void Detach(const Task<T>& task) {
  Detach(task, nullptr);
}

// The same wait, ended with owner.
template <class T>
Task<T> Bound(const Lifetime& /*owner*/, Task<T> task) {
  co_return co_await task;
}

// The same wait, for whoever has no use for its value.
template <class T>
Task<> WithoutResult(Task<T> task) {
  co_await task;
}

// Runs an action on every road out of a block.
class [[nodiscard]] OnExit {
 public:
  explicit OnExit(std::function<void()> action) : m_action(std::move(action)) {}
  OnExit(const OnExit&) = delete;
  ~OnExit();

 private:
  std::function<void()> m_action;
};

}  // namespace base
