#pragma once
// Something that runs over frames and ends with the view that started it:
//
//   Routine CounterUI::CountDown(int from) {
//     for (int i = from; i > 0; --i) {
//       m_label->text = std::to_string(i);
//       co_await Seconds{1};
//     }
//   }
//
// Whatever should outlive its view's deactivation is a Task.

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <variant>

#include "platform/engine/core/object.h"

namespace engine {

struct NextFrame {};
struct EndOfFrame {};
struct Seconds {
  float scaled;
};
struct RealSeconds {
  float real;
};
struct Until {
  std::function<bool()> check;  // asked once per frame, first in the next frame
};

// What a routine can wait for besides tasks and other routines: anything that says when it is over.
inline bool IsOver(const RoutineHandle& handle) { return !handle.Running(); }

class Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;
  using Wait = std::variant<std::monostate, NextFrame, EndOfFrame, Seconds, RealSeconds, Until>;

  Routine(Routine&& other) noexcept : m_handle(std::exchange(other.m_handle, nullptr)) {}
  Routine& operator=(Routine other) noexcept {
    std::swap(m_handle, other.m_handle);
    return *this;
  }
  ~Routine() {
    if (m_handle) m_handle.destroy();
  }

 private:
  friend class Routines;
  explicit Routine(Handle handle) : m_handle(handle) {}
  Handle m_handle;
};

struct Routine::promise_type {
  Wait* wait = nullptr;         // of the routine that nobody awaits: what all of them together wait for
  Handle* innermost = nullptr;  // of the same one: who goes on next
  Handle outer = nullptr;       // the routine that awaits this one
  std::exception_ptr failure;

  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { failure = std::current_exception(); }

  struct BackToOuter {
    bool await_ready() const noexcept { return false; }
    std::coroutine_handle<> await_suspend(Handle ended) noexcept {
      promise_type& promise = ended.promise();
      *promise.innermost = promise.outer;
      return promise.outer ? std::coroutine_handle<>(promise.outer) : std::noop_coroutine();
    }
    void await_resume() const noexcept {}
  };
  BackToOuter final_suspend() noexcept { return {}; }

  struct Pause {
    bool await_ready() const noexcept { return false; }
    void await_suspend(Handle) const noexcept {}
    void await_resume() const noexcept {}
  };
  template <class W>
  requires std::convertible_to<W, Wait> Pause await_transform(W condition) {
    *wait = std::move(condition);
    return {};
  }

  struct Inner {
    Routine routine;
    bool await_ready() const noexcept { return false; }
    std::coroutine_handle<> await_suspend(Handle outer) noexcept {
      promise_type& inner = routine.m_handle.promise();
      inner.wait = outer.promise().wait;
      inner.innermost = outer.promise().innermost;
      inner.outer = outer;
      *inner.innermost = routine.m_handle;
      return routine.m_handle;
    }
    void await_resume() {
      if (routine.m_handle.promise().failure) std::rethrow_exception(routine.m_handle.promise().failure);
    }
  };
  Inner await_transform(Routine routine) { return {std::move(routine)}; }

  template <class T>
  struct Result {
    Task<T> task;
    bool await_ready() const { return task.Done(); }
    void await_suspend(Handle) const noexcept {}
    T await_resume() { return task.Result(); }
  };
  template <class T>
  Result<T> await_transform(Task<T> task) {
    *wait = Until{[task] { return task.Done(); }};
    return {std::move(task)};
  }

  template <class W>
  requires requires(const W& other) {
    { IsOver(other) } -> std::convertible_to<bool>;
  }
  Pause await_transform(W other) {
    *wait = Until{[other] { return IsOver(other); }};
    return {};
  }
};

// For what has no owner: lives until it ends or the engine stops.
struct RunsOnNobody {
  static RoutineHandle Run(Routine routine);
};

}  // namespace engine
