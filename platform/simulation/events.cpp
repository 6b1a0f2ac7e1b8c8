/*
 * Brings what happened in a tick to its handlers. Event instances come from mutex-guarded pools
 * and are used again; Deliver walks a frame's linked list of them. An unsynced event is remembered
 * by id and hash under its tick, so that simulating the tick again does not show it twice. Once a
 * frame of that tick is verified, each remembered event is reported as confirmed or canceled.
 */
#include "platform/simulation/events.h"

#include <fmt/core.h>

#include <algorithm>
#include <array>
#include <utility>

#include "platform/simulation/frame_base.h"
#include "platform/simulation/game.h"

namespace simulation {
namespace {

constexpr auto Primes = [] {
  std::array<std::int32_t, 256> primes{};
  std::int32_t number = 2;
  for (std::int32_t& prime : primes) {
    auto isPrime = [&] {
      for (std::int32_t divisor = 2; divisor * divisor <= number; ++divisor) {
        if (number % divisor == 0) return false;
      }
      return true;
    };
    while (!isPrime()) ++number;
    prime = number++;
  }
  return primes;
}();

}  // namespace

std::int32_t EventBase::HashOf(std::int32_t id, const RecordLayout& payload, const void* event) {
  // Id 0 takes the prime at index 11, which is 37. The table ends at id 244; from 245 on, at()
  // throws.
  return HashFields(Primes.at(static_cast<std::size_t>(id) + 11), payload, event);
}

void EventBase::RaiseTo(const Event<const EventBase&>& handlers, const Event<const EventBase&, Game&>& gameHandlers,
                        Game& game) {
  OnRaised.Raise(*this);
  OnRaisedFromGame.Raise(*this, game);
  handlers.Raise(*this);
  gameHandlers.Raise(*this, game);
}

EventPoolBase::EventPoolBase(EventBase* (*make)()) : m_make(make) {}
EventPoolBase::~EventPoolBase() = default;

EventBase* EventPoolBase::Alloc() {
  while (true) {
    EventBase* event;
    {
      std::lock_guard lock(m_mutex);
      if (m_stored.empty()) return m_all.emplace_back(m_make()).get();
      event = m_stored.back();
      m_stored.pop_back();
      // An instance found without the mark has already left the list, though m_all still owns it,
      // and the loop tries the next one.
      if (std::exchange(event->pooled, false)) return event;
    }
    SimulationLog().Error(fmt::format("event {} from pool was not marked as being in pool", event->Id()));
  }
}

void EventPoolBase::Free(EventBase* event) {
  if (!event) return;
  {
    std::lock_guard lock(m_mutex);
    // Test and mark happen under one lock, or two calls for the same event could both store it and
    // two later Alloc calls would share one instance.
    if (!std::exchange(event->pooled, true)) return m_stored.push_back(event);
  }
  SimulationLog().Error(fmt::format("event {} is already in pool, ignoring free call", event->Id()));
}

EventDelivery::Record& EventDelivery::RecordOf(std::int32_t tick) {
  auto found = std::ranges::find(m_open, tick, &Record::tick);
  if (found != m_open.end()) return *found;
  if (m_spare.empty()) return m_open.emplace_back(Record{tick, {}});
  m_open.push_back(std::move(m_spare.back()));
  m_spare.pop_back();
  m_open.back().tick = tick;
  return m_open.back();
}

void EventDelivery::Deliver(FrameBase& frame, Game& game) {
  std::int32_t tick = frame.Number();
  bool isVerified = frame.IsVerified();
  // An index, because a handler may cause a delivery for another tick, and a push into m_open can
  // move the records.
  std::size_t place = static_cast<std::size_t>(&RecordOf(tick) - m_open.data());

  for (EventBase* event = frame.NewestEvent(); event; event = event->tail) {
    event->tick = tick;
    if (event->Synced()) {
      if (isVerified) event->Raise(game);
      continue;
    }
    std::vector<Shown>& shown = m_open[place].shown;
    std::int32_t id = event->Id(), hash = event->GetHashCode();
    auto found = std::ranges::find_if(shown, [&](const Shown& s) { return s.id == id && s.hash == hash; });
    if (found != shown.end()) {
      found->confirmed |= isVerified;
    } else {
      shown.push_back({id, hash, isVerified});
      event->Raise(game);
    }
  }
  if (!isVerified) return;

  // The record leaves the list first, so that a call-back that simulates again finds nothing half done.
  Record record = std::move(m_open[place]);
  m_open.erase(m_open.begin() + static_cast<std::ptrdiff_t>(place));
  SortStable(record.shown, [](const Shown& a, const Shown& b) { return a.id < b.id; });
  GameCallbacks& callbacks = game.Callbacks();
  for (const Shown& shown : record.shown) {
    // If a prediction showed ids 7 and 9 and the verified tick raises only 9, then 7 is canceled
    // and 9 confirmed.
    auto& list = shown.confirmed ? callbacks.OnEventConfirmed : callbacks.OnEventCanceled;
    callbacks.Invoke(list, game, EventKey{tick, shown.id, shown.hash});
  }
  record.shown.clear();
  m_spare.push_back(std::move(record));
}

}  // namespace simulation
