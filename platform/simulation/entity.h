#pragma once
// Entities: what every object of a match begins with, and how others refer to it.

#include <cstdint>
#include <span>
#include <string_view>

#include "platform/simulation/field_list.h"
#include "platform/simulation/vectors.h"

namespace simulation {

// Names an entity of any type; all zero is the empty reference. A reference outlives its entity safely: look-ups of a
// destroyed one give none, also after its slot has been used again.
struct EntityRef {
  std::int32_t index, version, type;
  using Fields = FieldList<&EntityRef::index, &EntityRef::version, &EntityRef::type>;

  constexpr bool IsNone() const { return version == 0; }
  friend constexpr bool operator==(const EntityRef&, const EntityRef&) = default;
};

namespace detail {
[[noreturn]] void ThrowWrongEntityType(std::string_view target, std::int32_t type);
bool NameEntityTypes(std::span<const std::string_view> names);  // done by every game's frame
}  // namespace detail

// Names an entity of type T, which may be incomplete where the reference is a member.
template <class T>
struct EntityRefOf {
  std::int32_t index, version;
  using Fields = FieldList<&EntityRefOf::index, &EntityRefOf::version>;

  constexpr bool IsNone() const { return version == 0; }
  friend constexpr bool operator==(const EntityRefOf&, const EntityRefOf&) = default;

  constexpr operator EntityRef() const { return version == 0 ? EntityRef{} : EntityRef{index, version, T::Type}; }

  // Another type's reference throws SimulationError; the empty one stays empty.
  static constexpr EntityRefOf From(EntityRef reference) {
    if (reference.type == 0) return {};
    if (reference.type != T::Type) detail::ThrowWrongEntityType(TypeName<T>(), reference.type);
    return {reference.index, reference.version};
  }
};

enum EntityFlags : std::uint32_t { Active = 1, DestroyPending = 2 };

struct EntityHeader {
  std::uint32_t flags;
  EntityRef self;
  std::int32_t previous, next;  // in the pool's list of used or free slots; -1 ends it
};

struct Entity {
  EntityHeader header;

  constexpr EntityRef Ref() const { return header.self; }
  constexpr std::int32_t Index() const { return header.self.index; }
};

// An entity type: struct Ball : EntityOf<Ball, 48, 1> { ...; using Fields = FieldList<...>; };
template <class Self, std::int32_t Number, int Capacity>
struct EntityOf : Entity {
  static constexpr std::int32_t Type = Number;
  static constexpr int MaxCount = Capacity;
  using Fields = FieldList<>;

  constexpr EntityRefOf<Self> Ref() const { return {header.self.index, header.self.version}; }
};

// The empty reference for none.
template <class T>
constexpr EntityRefOf<T> RefTo(const T* entity) {
  return entity ? EntityRefOf<T>{entity->header.self.index, entity->header.self.version} : EntityRefOf<T>{};
}

std::string_view EntityTypeName(std::int32_t type);    // empty for 0 and unknown numbers
std::int32_t EntityTypeNumber(std::string_view name);  // 0 for an unknown name

struct Transform3D {
  FPVector3 position;
  FPQuaternion rotation;
  using Fields = FieldList<&Transform3D::position, &Transform3D::rotation>;
};

struct Transform2D {
  FPVector2 position;
  FP rotation;
  using Fields = FieldList<&Transform2D::position, &Transform2D::rotation>;
};

}  // namespace simulation
