/*
 * Works out at compile time where each part of a frame lies and which entity types have given
 * components. LayoutOfSchema puts globals, collection headers and one pool per type one after
 * another and sums them up in Frame. Carriers filters the type list by field types, and
 * ComponentOf then picks the matching member of a record.
 */
#pragma once
// Where a schema's entities lie in the frame, and which of them carry which components.

#include <array>
#include <type_traits>

#include "platform/simulation/collections.h"
#include "platform/simulation/entity_frame.h"

namespace simulation {

template <class Schema, class Entities = typename Schema::Entities>
struct LayoutOfSchema;

template <class Schema, class... T>
struct LayoutOfSchema<Schema, TypeList<T...>> {
  // Rounds up to a multiple of 64: 65 becomes 128, 64 stays.
  static constexpr std::uint32_t Align(std::size_t size) { return static_cast<std::uint32_t>((size + 63) / 64 * 64); }

  // The globals, the pool headers, the pools; last the size of all.
  static constexpr std::uint32_t Headers = Align(sizeof(typename Schema::Globals));
  // The type numbered n starts at entry n - 1. With a start of 128, pools of 100 and 64 bytes give
  // 128, 256 and 320.
  static constexpr std::array<std::uint32_t, sizeof...(T) + 1> Offsets = [] {
    std::array<std::uint32_t, sizeof...(T) + 1> offsets{Headers + Align(sizeof(EntityCollectionHeader) * sizeof...(T))};
    std::size_t place = 0;
    ((offsets[place + 1] = offsets[place] + Align(sizeof(T) * T::MaxCount), ++place), ...);
    return offsets;
  }();

  template <class E>
  static constexpr PoolLayout Pool() {
    static_assert(std::is_trivially_copyable_v<E>, "an entity is a plain record");
    return {TypeName<E>(), E::MaxCount, sizeof(E), Offsets[E::Type - 1], &LayoutOf<E>};
  }
  static constexpr std::array<PoolLayout, sizeof...(T)> Pools = [] {
    std::int32_t place = 0;
    // Offsets are looked up by Type - 1, so number and place must agree. A throw reached in a
    // constant expression stops compilation.
    if (((T::Type != ++place) || ...)) throw "the type at place n of the schema's list must have the number n";
    return std::array<PoolLayout, sizeof...(T)>{Pool<T>()...};
  }();

  static constexpr std::array<std::string_view, sizeof...(T)> Names{TypeName<T>()...};

  static constexpr FrameLayout Frame{&LayoutOf<typename Schema::Globals>, Headers, Offsets.back(), Pools,
                                     Schema::MaxPlayers};
};

namespace detail {

template <class Component, auto... Member>
constexpr bool Lists(FieldList<Member...>) {
  return (std::is_same_v<MemberType<Member>, Component> || ...);
}

template <class Entity, class... Component>
constexpr bool Carries = (Lists<Component>(typename Entity::Fields{}) && ...);

template <class... A, class... B>
TypeList<A..., B...> operator+(TypeList<A...>, TypeList<B...>);

// Only the return type is used. Each type adds a list of one or none, and the leading TypeList<>
// covers an empty schema.
template <class... Component, class... T>
auto CarriersIn(TypeList<T...>)
    -> decltype((TypeList<>{} + ... + std::conditional_t<Carries<T, Component...>, TypeList<T>, TypeList<>>{}));

// The first member of exactly this type wins. Without a match the list runs empty and the call
// does not compile.
template <class Component, class Record, auto Member, auto... Rest>
Component& Pick(Record& record, FieldList<Member, Rest...>) {
  if constexpr (std::is_same_v<MemberType<Member>, Component>) {
    return record.*Member;
  } else {
    return Pick<Component>(record, FieldList<Rest...>{});
  }
}

}  // namespace detail

// The entity types that have all of these components among their fields, in order.
template <class Entities, class... Component>
using Carriers = decltype(detail::CarriersIn<Component...>(Entities{}));

template <class Component, class Record>
Component& ComponentOf(Record& record) {
  return detail::Pick<Component>(record, typename Record::Fields{});
}

}  // namespace simulation
