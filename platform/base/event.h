#pragma once
// An ordered list of handlers. It may be changed from any thread and in the middle of a raise.

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "platform/base/lifetime.h"

namespace base {

using HandlerId = std::uint64_t;

// Ends its handler when it goes.
class [[nodiscard]] Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::shared_ptr<const void> life) : m_life(std::move(life)) {}
  void End() { m_life.reset(); }

 private:
  std::shared_ptr<const void> m_life;
};

// All of an event that does not depend on its arguments. There are hundreds of kinds, and this is compiled once.
class HandlerList {
 public:
  ~HandlerList();

  void Remove(HandlerId id);
  void Clear();
  bool Empty() const;

 private:
  struct Entry;
  using Entries = std::vector<Entry>;

 protected:
  struct Handler {
    virtual ~Handler() = default;
  };

  // Goes through the list as it stood at the beginning, and skips only those whose owner has ended meanwhile.
  class Walk {
   public:
    explicit Walk(const HandlerList& list);
    ~Walk();
    Handler* Next();  // null at the end

   private:
    std::shared_ptr<const Entries> m_entries;
    std::size_t m_next = 0;
  };

  // Both take the handler over.
  HandlerId Adopt(const Lifetime& owner, Handler* handler);
  Subscription Adopt(Handler* handler);

 private:
  HandlerId Append(std::weak_ptr<const void> life, std::shared_ptr<Handler> handler);
  Entries& Writable();

  mutable std::mutex m_mutex;
  std::shared_ptr<Entries> m_entries;
  HandlerId m_lastId = 0;
};

template <class... A>
class Event : public HandlerList {
 public:
  // The handler ends with its owner.
  template <class F>
  HandlerId Add(const Lifetime& owner, F handler) {
    return Adopt(owner, new HandlerOf<F>(std::move(handler)));
  }

  // The handler ends with the returned value.
  template <class F>
  Subscription Add(F handler) {
    return Adopt(new HandlerOf<F>(std::move(handler)));
  }

  // An exception of a handler goes to the caller.
  void Raise(A... arguments) const {
    Walk walk(*this);
    while (Handler* handler = walk.Next()) static_cast<Callable*>(handler)->Call(arguments...);
  }

 private:
  struct Callable : Handler {
    virtual void Call(A... arguments) = 0;
  };
  template <class F>
  struct HandlerOf final : Callable {
    explicit HandlerOf(F&& function) : function(std::move(function)) {}
    void Call(A... arguments) override { (void)function(std::forward<A>(arguments)...); }
    F function;
  };
};

}  // namespace base
