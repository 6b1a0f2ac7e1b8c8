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

template <class... A>
class Event {
 public:
  using Handler = std::function<void(A...)>;

  // The handler ends with its owner.
  HandlerId Add(const Lifetime& owner, Handler handler) { return Append(owner.Token(), std::move(handler)); }

  // The handler ends with the returned value.
  Subscription Add(Handler handler) {
    auto life = std::make_shared<char>();
    Append(life, std::move(handler));
    return Subscription(std::move(life));
  }

  void Remove(HandlerId id) {
    std::lock_guard lock(m_mutex);
    std::erase_if(Writable(), [&](const Entry& entry) { return entry.id == id; });
  }

  void Clear() {
    std::lock_guard lock(m_mutex);
    m_entries = nullptr;
  }

  bool Empty() const {
    std::lock_guard lock(m_mutex);
    return !m_entries || std::ranges::all_of(*m_entries, [](const Entry& entry) { return entry.life.expired(); });
  }

  // Calls the list as it stood when raising began, and skips only those whose owner has ended meanwhile.
  // An exception of a handler goes to the caller.
  void Raise(A... arguments) const {
    std::shared_ptr<const Entries> entries;
    {
      std::lock_guard lock(m_mutex);
      entries = m_entries;
    }
    if (!entries) return;
    for (const Entry& entry : *entries) {
      if (!entry.life.expired()) entry.handler(arguments...);
    }
  }

 private:
  struct Entry {
    HandlerId id;
    std::weak_ptr<const void> life;
    Handler handler;
  };
  using Entries = std::vector<Entry>;

  HandlerId Append(std::weak_ptr<const void> life, Handler handler) {
    std::lock_guard lock(m_mutex);
    Entries& entries = Writable();
    // Handlers of ended owners leave before the list would grow for them, which keeps adding cheap.
    if (entries.size() == entries.capacity()) {
      std::erase_if(entries, [](const Entry& entry) { return entry.life.expired(); });
    }
    entries.push_back({++m_lastId, std::move(life), std::move(handler)});
    return m_lastId;
  }

  // The list, copied first when a raise is reading it.
  Entries& Writable() {
    if (!m_entries) {
      m_entries = std::make_shared<Entries>();
    } else if (m_entries.use_count() > 1) {
      m_entries = std::make_shared<Entries>(*m_entries);
    }
    return *m_entries;
  }

  mutable std::mutex m_mutex;
  std::shared_ptr<Entries> m_entries;
  HandlerId m_lastId = 0;
};

}  // namespace base
