#include "platform/base/event.h"

namespace base {

struct HandlerList::Entry {
  HandlerId id;
  std::weak_ptr<const void> life;
  std::shared_ptr<Handler> handler;
};

HandlerList::~HandlerList() = default;

void HandlerList::Remove(HandlerId id) {
  std::lock_guard lock(m_mutex);
  std::erase_if(Writable(), [&](const Entry& entry) { return entry.id == id; });
}

void HandlerList::Clear() {
  std::lock_guard lock(m_mutex);
  m_entries = nullptr;
}

bool HandlerList::Empty() const {
  std::lock_guard lock(m_mutex);
  return !m_entries || std::ranges::all_of(*m_entries, [](const Entry& entry) { return entry.life.expired(); });
}

HandlerList::Walk::Walk(const HandlerList& list) {
  std::lock_guard lock(list.m_mutex);
  m_entries = list.m_entries;
}

HandlerList::Walk::~Walk() = default;

HandlerList::Handler* HandlerList::Walk::Next() {
  while (m_entries && m_next < m_entries->size()) {
    const Entry& entry = (*m_entries)[m_next++];
    if (!entry.life.expired()) return entry.handler.get();
  }
  return nullptr;
}

HandlerId HandlerList::Adopt(const Lifetime& owner, Handler* handler) {
  return Append(owner.Token(), std::shared_ptr<Handler>(handler));
}

Subscription HandlerList::Adopt(Handler* handler) {
  std::shared_ptr<Handler> owned(handler);
  auto life = std::make_shared<char>();
  Append(life, std::move(owned));
  return Subscription(std::move(life));
}

HandlerId HandlerList::Append(std::weak_ptr<const void> life, std::shared_ptr<Handler> handler) {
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
HandlerList::Entries& HandlerList::Writable() {
  if (!m_entries) {
    m_entries = std::make_shared<Entries>();
  } else if (m_entries.use_count() > 1) {
    m_entries = std::make_shared<Entries>(*m_entries);
  }
  return *m_entries;
}

}  // namespace base
