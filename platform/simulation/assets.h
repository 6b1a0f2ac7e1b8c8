#pragma once
// Assets: the match's unchanging data and stateless logic. A frame refers to them by number.

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/simulation/field_list.h"
#include "platform/simulation/fixed_point.h"

namespace simulation {

// A class is known by the address of its one AssetClass: &IdleBehaviour::Class.
struct AssetClass {
  std::string_view name;
  const AssetClass* base;
};

// Stateless during a match.
class Asset {
 public:
  static constexpr AssetClass Class{"Asset", nullptr};

  virtual ~Asset() = default;
  virtual const AssetClass& GetClass() const = 0;

  // The asset's own class or a base of it.
  bool Is(const AssetClass& assetClass) const {
    const AssetClass* own = &GetClass();
    while (own && own != &assetClass) own = own->base;
    return own != nullptr;
  }

  std::string guid;
  std::int32_t id = 0;
};

// class IdleBehaviour : public AssetOf<IdleBehaviour, Behaviour> { ... };
template <class Self, class Base = Asset>
class AssetOf : public Base {
 public:
  using Base::Base;
  static constexpr AssetClass Class{TypeName<Self>(), &Base::Class};
  const AssetClass& GetClass() const override { return Class; }
};

// All assets of the process, by number and by guid. Look-ups by guid are for the start of a match.
class AssetDatabase {
 public:
  static void Init(std::vector<std::shared_ptr<Asset>> numbered);  // element 0 is empty; replaces the old content
  static void Dispose();                                           // later look-ups give none

  static Asset* Find(std::int32_t id) {  // none for 0 and unknown numbers
    return static_cast<std::size_t>(id) < s_count ? s_assets[id].get() : nullptr;
  }
  static Asset* Find(std::string_view guid);

  template <class T>
  static T* Find(std::int32_t id) {  // none when the asset is no T
    return Cast<T>(Find(id));
  }
  template <class T>
  static T* Find(std::string_view guid) {
    return Cast<T>(Find(guid));
  }

  static std::int32_t Generation() { return s_generation; }  // grows with every Init and Dispose

 private:
  template <class T>
  static T* Cast(Asset* asset) {
    return asset && asset->Is(T::Class) ? static_cast<T*>(asset) : nullptr;
  }

  static inline const std::shared_ptr<Asset>* s_assets = nullptr;
  static inline std::size_t s_count = 0;
  static inline std::int32_t s_generation = 1;
};

namespace detail {
[[noreturn]] void ThrowNoAsset(std::string_view className);
}

// How a frame refers to an asset: its number, 0 for none. T may be incomplete where the reference is a member.
template <class T>
struct AssetRef {
  std::int32_t id;
  using Fields = FieldList<&AssetRef::id>;

  T* Get() const { return AssetDatabase::Find<T>(id); }
  T* operator->() const {  // none throws SimulationError
    T* asset = Get();
    if (!asset) detail::ThrowNoAsset(TypeName<T>());
    return asset;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return Get() != nullptr; }
  AssetRef& operator=(const T* asset) {
    id = asset ? asset->id : 0;
    return *this;
  }
  friend constexpr bool operator==(const AssetRef&, const AssetRef&) = default;
};

template <class T>
AssetRef<T> RefToAsset(const T* asset) {
  return {asset ? asset->id : 0};
}

// How an asset refers to another one: the guid. What it names is looked up once per content of the database.
template <class T>
struct AssetLink {
  std::string guid;

  T* Instance() const {
    if (generation != AssetDatabase::Generation()) {
      instance = AssetDatabase::Find<T>(guid);
      generation = AssetDatabase::Generation();
    }
    return instance;
  }

  mutable T* instance = nullptr;
  mutable std::int32_t generation = 0;
};

// One asset of each class.
class AssetTypesDictionary : public AssetOf<AssetTypesDictionary> {
 public:
  void AddType(Asset* asset);                                 // the first of a class stays
  Asset* GetAssetObject(const AssetClass& assetClass) const;  // of exactly this class, or none

 private:
  std::vector<Asset*> m_assets;
};

// Kinds without logic, mirrored by the presentation.
class EntityPrototype : public AssetOf<EntityPrototype> {};  // how an entity is shown
class PhysicsMaterial : public AssetOf<PhysicsMaterial> {};
class NavMeshAgentConfig : public AssetOf<NavMeshAgentConfig> {};
class AnimatorGraph : public AssetOf<AnimatorGraph> {};
class TerrainCollider : public AssetOf<TerrainCollider> {};
class PolygonCollider : public AssetOf<PolygonCollider> {};
class NavMesh : public AssetOf<NavMesh> {};

class Map : public AssetOf<Map> {
 public:
  std::int32_t gridSize = 0;
  FP gridNodeSize;
  std::string scene;
};

struct Prefab {
  AssetRef<EntityPrototype> current;
  using Fields = FieldList<&Prefab::current>;
};

struct Animator {
  AssetRef<AnimatorGraph> graph;
  using Fields = FieldList<&Animator::graph>;
};

}  // namespace simulation
