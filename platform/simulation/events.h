#pragma once
// Events tell the rest of the program what happened in a tick. The rules raise them; after the tick they reach their
// subscribers, the newest first. Nothing flows back: no match depends on whether anybody listens.
//
//   struct EventOnHandoff : EventOf<EventOnHandoff, 71, true> {
//     EntityRefOf<ZarnUnit> quarterback, unit;
//     using Fields = FieldList<&EventOnHandoff::quarterback, &EventOnHandoff::unit>;
//   };
//   m_subscription = EventOnHandoff::OnRaised.Add([](const EventOnHandoff& event) { ... });
//
// An event is valid during the call only, because its instance is used again: handlers copy what they keep.

#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "platform/base/event.h"
#include "platform/simulation/entity.h"
#include "platform/simulation/fields.h"
#include "platform/simulation/log.h"

namespace simulation {

class FrameBase;
class Game;
using base::Event;

struct EventKey {
  std::int32_t tick, id, hash;
  friend constexpr bool operator==(const EventKey&, const EventKey&) = default;
};

// A failing handler is logged and does not keep the next one from being called.
template <class... A>
class GuardedEvent : public Event<A...> {
 public:
  base::HandlerId Add(const base::Lifetime& owner, std::function<void(A...)> handler) {
    return Event<A...>::Add(owner, Guard(std::move(handler)));
  }
  base::Subscription Add(std::function<void(A...)> handler) { return Event<A...>::Add(Guard(std::move(handler))); }

 private:
  static std::function<void(A...)> Guard(std::function<void(A...)> handler) {
    return [handler = std::move(handler)](A... arguments) {
      try {
        handler(arguments...);
      } catch (...) {
        LogException(SimulationLog(), "event handler");
      }
    };
  }
};

class EventBase {
 public:
  // For events of every type.
  static inline GuardedEvent<const EventBase&> OnRaised;
  static inline GuardedEvent<const EventBase&, Game&> OnRaisedFromGame;

  virtual ~EventBase() = default;
  virtual std::int32_t Id() const { return 0; }
  // Synced events are delivered from verified ticks only, and once. The others are shown at once, also from a
  // prediction that may turn out wrong.
  virtual bool Synced() const { return false; }
  virtual std::int32_t GetHashCode() const { return 0; }
  virtual void Raise(Game& game) = 0;
  virtual void Release() {}

  std::int32_t tick = 0;
  EventBase* tail = nullptr;  // the event raised before this one in the same frame
  bool pooled = false;        // lies in its pool; no frame holds it

 protected:
  // First the handlers of all events, then these of the event's own type.
  void RaiseTo(const Event<const EventBase&>& handlers, const Event<const EventBase&, Game&>& gameHandlers, Game& game);

  // Starts from a prime number of the type's own: the 12th for id 0, the 13th for id 1.
  static std::int32_t HashOf(std::int32_t id, const RecordLayout& payload, const void* event);
};

// The handlers of one event type. They lie in a list of the base type: a game has many event types, and each costs the
// compiler next to nothing.
template <class E, class... More>
class TypedEvent : public GuardedEvent<const EventBase&, More...> {
  using Base = GuardedEvent<const EventBase&, More...>;

 public:
  base::HandlerId Add(const base::Lifetime& owner, std::function<void(const E&, More...)> handler) {
    return Base::Add(owner, ForBase(std::move(handler)));
  }
  base::Subscription Add(std::function<void(const E&, More...)> handler) {
    return Base::Add(ForBase(std::move(handler)));
  }

 private:
  static std::function<void(const EventBase&, More...)> ForBase(std::function<void(const E&, More...)> handler) {
    return [handler = std::move(handler)](const EventBase& event, More... more) {
      handler(static_cast<const E&>(event), more...);
    };
  }
};

// Instances are made when none is left, and belong to the pool for good.
class EventPoolBase {
 public:
  explicit EventPoolBase(EventBase* (*make)());
  ~EventPoolBase();
  EventBase* Alloc();
  void Free(EventBase* event);

 private:
  EventBase* (*m_make)();
  std::mutex m_mutex;
  std::vector<std::unique_ptr<EventBase>> m_all;
  std::vector<EventBase*> m_stored;
};

// One per type, shared by all frames.
template <class E>
class EventPool {
 public:
  static E* Alloc() { return static_cast<E*>(Instance().Alloc()); }
  static void Free(E* event) { Instance().Free(event); }

 private:
  static EventPoolBase& Instance() {
    static EventPoolBase pool([]() -> EventBase* { return new E; });
    return pool;
  }
};

template <class Self, std::int32_t Number, bool IsSynced>
class EventOf : public EventBase {
 public:
  static constexpr std::int32_t TypeId = Number;
  static inline TypedEvent<Self> OnRaised;
  static inline TypedEvent<Self, Game&> OnRaisedFromGame;
  using Fields = FieldList<>;

  std::int32_t Id() const override { return Number; }
  bool Synced() const override { return IsSynced; }
  std::int32_t GetHashCode() const override { return HashOf(Number, LayoutOf<Self>(), static_cast<const Self*>(this)); }
  void Raise(Game& game) override { RaiseTo(OnRaised, OnRaisedFromGame, game); }
  void Release() override { EventPool<Self>::Free(static_cast<Self*>(this)); }
};

// Hands a frame's events to their subscribers. One per game.
class EventDelivery {
 public:
  void Deliver(FrameBase& frame, Game& game);

 private:
  // Unsynced events that a tick has shown; kept until the tick is verified.
  struct Shown {
    std::int32_t id, hash;
    bool confirmed;
  };
  struct Record {
    std::int32_t tick;
    std::vector<Shown> shown;
  };
  Record& RecordOf(std::int32_t tick);

  std::vector<Record> m_open, m_spare;
};

}  // namespace simulation
