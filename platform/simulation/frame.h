#pragma once
// The frame of a game. Its schema says which entities, globals, inputs, commands and systems there are:
//
//   struct MatchSchema {
//     using Entities = TypeList<Team, Ball, ...>;  // the type at place n has the number n
//     using Globals = ...;                         // a record with deltaTime (FP), systems (32 bits), rng
//     using Input = ...;                           // a record
//     using Command = CommandList<...>;
//     using System = ...;                          // derives from SystemOf<Frame>
//     static constexpr std::int32_t MaxPlayers = 2;
//     static std::vector<std::unique_ptr<System>> CreateSystems();
//   };
//   class Frame : public FrameOf<Frame, MatchSchema> { ... };
//   extern template class FrameOf<Frame, MatchSchema>;  // instantiated in one source file

#include <array>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "platform/simulation/collections.h"
#include "platform/simulation/entity_frame.h"
#include "platform/simulation/events.h"
#include "platform/simulation/frame_layout.h"
#include "platform/simulation/input.h"
#include "platform/simulation/random.h"
#include "platform/simulation/systems.h"

namespace simulation {

// The living entities of a type, from the newest to the oldest. Entities may be created and destroyed on the way; new
// ones are not visited.
template <class T>
class EntityRange {
 public:
  struct End {};
  class Iterator {
   public:
    Iterator(T* slots, std::int32_t first) : m_slots(slots), m_next(first) { ++*this; }
    T& operator*() const { return *m_current; }
    T* operator->() const { return m_current; }
    Iterator& operator++() {
      do {
        m_current = m_next < 0 ? nullptr : m_slots + m_next;
        if (!m_current) break;
        m_next = m_current->header.next;
      } while (m_current->header.flags != Active);
      return *this;
    }
    bool operator!=(End) const { return m_current != nullptr; }

   private:
    T* m_slots;
    std::int32_t m_next;
    T* m_current;
  };

  EntityRange(T* slots, std::int32_t first) : m_slots(slots), m_first(first) {}
  Iterator begin() const { return {m_slots, m_first}; }
  End end() const { return {}; }

 private:
  T* m_slots;
  std::int32_t m_first;
};

template <class Frame, class Schema>
class FrameOf : public EntityFrame {
 public:
  using System = typename Schema::System;
  using Input = typename Schema::Input;
  using Command = typename Schema::Command;
  static constexpr std::int32_t MaxPlayers = Schema::MaxPlayers;

  FrameOf();

  typename Schema::Globals& Globals() { return *reinterpret_cast<typename Schema::Globals*>(Block()); }
  const typename Schema::Globals& Globals() const { return const_cast<FrameOf&>(*this).Globals(); }
  FP DeltaTime() const { return Globals().deltaTime; }
  RandomGenerator& RNG() { return Globals().rng; }

  // ---- Entities: none is a null pointer. Pointers are good until the end of the tick; what must last is a reference.

  template <class T>
  T* Create() {  // none when the pool is full
    Entity* entity = Add(T::Type);
    if (entity) Signal(&System::OnEntityCreated, *entity);
    return static_cast<T*>(entity);
  }

  using EntityFrame::Get;
  template <class T>
  T* Get(EntityRefOf<T> reference) {
    if (static_cast<std::uint32_t>(reference.index) >= static_cast<std::uint32_t>(T::MaxCount)) {
      detail::ThrowIndexOutOfRange();
    }
    T& slot = Slots<T>()[reference.index];
    return slot.header.flags == Active && slot.header.self.version == reference.version ? &slot : nullptr;
  }
  template <class T>
  T* Get(EntityRef reference) {  // a reference to another type throws
    return Get(EntityRefOf<T>::From(reference));
  }

  template <class T>
  EntityRange<T> All() {
    return {Slots<T>(), NewestOf(T::Type)};
  }

  // Visits every living entity that carries all of these components, type by type and each type from the newest on:
  //   f.Each<Movement, Transform3D>([&](Entity& entity, Movement& movement, Transform3D& transform) { ... });
  template <class... Component, class Visit>
  void Each(Visit&& visit) {
    if constexpr (sizeof...(Component) == 0) {
      EachEntity(visit);
    } else {
      EachOf<Component...>(visit, Carriers<typename Schema::Entities, Component...>{});
    }
  }

  template <class Component>
  Component* Find(Entity* entity) {  // none when its type does not carry the component
    return entity ? FindIn<Component>(*entity, Carriers<typename Schema::Entities, Component>{}) : nullptr;
  }

  // ---- Systems

  // Calls every enabled system at once, in order: f.Signal(&MatchSystem::OnStopPlay, StopPlayType::Tackle);
  template <class S, class... P>
  void Signal(void (S::*handler)(Frame&, P...), std::type_identity_t<P>... arguments) {
    for (std::size_t i = 0; i < m_systems.size(); ++i) {
      if (IsEnabled(i)) (m_systems[i].get()->*handler)(Self(), arguments...);
    }
  }

  template <class S>
  void SystemEnable(bool enabled = true) {
    for (std::size_t i = 0; i < m_systems.size(); ++i) {
      if (typeid(*m_systems[i]) == typeid(S)) Enable(i, enabled);
    }
  }

  // ---- Events: one argument per field, in the order of the event's fields

  template <class E, class... Payload>
  void Raise(const Payload&... payload) {
    E& event = *EventPool<E>::Alloc();
    Fill(event, typename E::Fields{}, payload...);
    AddEvent(event);
  }

  // ---- Players

  const Input& PlayerInput(std::int32_t player) const { return m_turns[PlayerIndex(player)].input; }
  const Command* PlayerCommand(std::int32_t player) const {  // none in most ticks
    const Command& command = m_turns[PlayerIndex(player)].command;
    return command.index() ? &command : nullptr;
  }

  void Start(std::int32_t seed, std::int32_t updateFPS, std::int32_t playerCount) override;
  void Simulate(const InputSet& inputs) override;
  void CopyFrom(const FrameBase& other) override;

  // How often a system has failed on this device. Never in a sound match; in every tick of one that was damaged.
  std::int32_t SystemFailures() const { return m_systemFailures; }

 protected:
  void BeforeDestruction(Entity& entity) override;
  bool TakeInput(std::int32_t player, std::span<const std::uint8_t> record) override;
  bool TakeCommand(std::int32_t player, std::span<const std::uint8_t> command) override;

 private:
  struct PlayerTurn {
    Input input{};
    Command command;
  };

  // Before main, so that the names are there for data that is read before the first match.
  static inline const bool s_named = detail::NameEntityTypes(LayoutOfSchema<Schema>::Names);

  Frame& Self() { return static_cast<Frame&>(*this); }

  template <class T>
  T* Slots() {
    return reinterpret_cast<T*>(Block() + LayoutOfSchema<Schema>::Offsets[T::Type - 1]);
  }

  template <class... Component, class Visit, class... T>
  void EachOf(Visit& visit, TypeList<T...>) {
    (EachOfType<T, Component...>(visit), ...);
  }
  template <class T, class... Component, class Visit>
  void EachOfType(Visit& visit) {
    for (T& entity : All<T>()) visit(static_cast<Entity&>(entity), ComponentOf<Component>(entity)...);
  }

  template <class Component, class... T>
  static Component* FindIn(Entity& entity, TypeList<T...>) {
    Component* found = nullptr;
    ((entity.header.self.type == T::Type && (found = &ComponentOf<Component>(static_cast<T&>(entity)))) || ...);
    return found;
  }

  template <class E, auto... Member, class... Payload>
  static void Fill(E& event, FieldList<Member...>, const Payload&... payload) {
    static_assert(sizeof...(Member) == sizeof...(Payload), "an event takes one argument for each of its fields");
    ((event.*Member = payload), ...);
  }

  bool IsEnabled(std::size_t system) const { return Globals().systems >> system & 1; }
  void Enable(std::size_t system, bool enabled) {
    std::uint32_t bit = std::uint32_t{1} << system;
    Globals().systems = enabled ? Globals().systems | bit : Globals().systems & ~bit;
  }

  // A failing system ends its own turn only. All devices fail alike, so the match stays in step.
  template <class Call>
  void EachSystem(Call call) {
    for (std::size_t i = 0; i < m_systems.size(); ++i) {
      if (!IsEnabled(i)) continue;
      try {
        call(*m_systems[i]);
      } catch (...) {
        ++m_systemFailures;
        LogSystemFailure(typeid(*m_systems[i]));
      }
    }
  }

  std::int32_t m_systemFailures = 0;
  std::vector<std::unique_ptr<System>> m_systems = Schema::CreateSystems();
  std::array<PlayerTurn, Schema::MaxPlayers> m_turns;
};

template <class Frame, class Schema>
FrameOf<Frame, Schema>::FrameOf() : EntityFrame(LayoutOfSchema<Schema>::Frame) {
  static_assert(std::is_trivially_copyable_v<typename Schema::Globals>);
  static_cast<void>(s_named);
  if (m_systems.size() > 32) throw SimulationError("more systems than bits for them");
}

template <class Frame, class Schema>
void FrameOf<Frame, Schema>::Start(std::int32_t seed, std::int32_t updateFPS, std::int32_t playerCount) {
  Clear(playerCount);
  Mark(0, true);
  m_turns = {};
  Globals().deltaTime = FP(1) / FP(updateFPS);
  Globals().rng.state = static_cast<std::uint32_t>(seed);
  for (std::size_t i = 0; i < m_systems.size(); ++i) Enable(i, m_systems[i]->StartsEnabled());
  for (auto& system : m_systems) system->OnInit(Self());
  CarryOutDestructions();
  Reset();
}

template <class Frame, class Schema>
void FrameOf<Frame, Schema>::Simulate(const InputSet& inputs) {
  Reset();
  std::uint32_t arrived = TakeInputs(inputs);
  for (std::int32_t player = 0; arrived >> player; ++player) {
    if (arrived >> player & 1) EachSystem([&](System& system) { system.OnPlayerData(Self(), player); });
  }
  EachSystem([&](System& system) { system.Update(Self()); });
  CarryOutDestructions();
}

template <class Frame, class Schema>
void FrameOf<Frame, Schema>::CopyFrom(const FrameBase& other) {
  EntityFrame::CopyFrom(other);
  m_turns = static_cast<const FrameOf&>(other).m_turns;
}

template <class Frame, class Schema>
void FrameOf<Frame, Schema>::BeforeDestruction(Entity& entity) {
  EachSystem([&](System& system) { system.OnEntityDestroy(Self(), entity); });
}

template <class Frame, class Schema>
bool FrameOf<Frame, Schema>::TakeInput(std::int32_t player, std::span<const std::uint8_t> record) {
  Input& input = m_turns[static_cast<std::size_t>(player)].input;
  input = {};
  return record.empty() || DecodeRecord(record, input);
}

template <class Frame, class Schema>
bool FrameOf<Frame, Schema>::TakeCommand(std::int32_t player, std::span<const std::uint8_t> bytes) {
  Command& command = m_turns[static_cast<std::size_t>(player)].command;
  command = {};
  return bytes.empty() || DecodeCommand(bytes, command);
}

}  // namespace simulation
