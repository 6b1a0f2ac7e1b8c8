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
  virtual void Raise(Game& game);
  virtual void Release() {}

  std::int32_t tick = 0;
  EventBase* tail = nullptr;  // the event raised before this one in the same frame
  bool pooled = false;        // lies in its pool; no frame holds it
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
  void Free(EventBase* event);

 protected:
  EventBase* Take();  // none when nothing is stored
  EventBase* Own(std::unique_ptr<EventBase> event);

 private:
  std::mutex m_mutex;
  std::vector<std::unique_ptr<EventBase>> m_all;
  std::vector<EventBase*> m_stored;
};

// One per type, shared by all frames.
template <class E>
class EventPool : public EventPoolBase {
 public:
  static E* Alloc() {
    EventPool& pool = Instance();
    EventBase* event = pool.Take();
    return static_cast<E*>(event ? event : pool.Own(std::make_unique<E>()));
  }
  static void Free(E* event) { Instance().EventPoolBase::Free(event); }

 private:
  static EventPool& Instance() {
    static EventPool pool;
    return pool;
  }
};

std::int32_t PrimeNumber(std::int32_t place);  // 1 gives 2, 2 gives 3, 12 gives 37

template <class Self, std::int32_t Number, bool IsSynced>
class EventOf : public EventBase {
 public:
  static constexpr std::int32_t TypeId = Number;
  static inline TypedEvent<Self> OnRaised;
  static inline TypedEvent<Self, Game&> OnRaisedFromGame;
  using Fields = FieldList<>;

  std::int32_t Id() const override { return Number; }
  bool Synced() const override { return IsSynced; }
  std::int32_t GetHashCode() const override {
    static const std::int32_t seed = PrimeNumber(Number + 12);
    return HashFields(seed, static_cast<const Self&>(*this));
  }
  void Raise(Game& game) override {
    EventBase::Raise(game);
    OnRaised.Raise(*this);
    OnRaisedFromGame.Raise(*this, game);
  }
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
