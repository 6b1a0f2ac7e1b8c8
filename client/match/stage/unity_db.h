#pragma once
// The scene's side of the match's assets, under the same numbers: above all, how each entity looks.
//
//   the host syncs its assets --> OnSyncQuantumDB     the scene has loaded --> Init     the match is left --> Dispose

#include "client/engine.h"
#include "platform/simulation/assets.h"

namespace Kalvon::ZarnVorda {

class EntityPrefabRoot;

class AssetBase : public engine::DataAsset {
 public:
  virtual const simulation::Asset* AssetObject() const = 0;
  virtual void Loaded() {}
  virtual void Disposed() {}
  virtual void Reset() {}
};

template <class T>
class WrappingAsset : public AssetBase {
 public:
  const simulation::Asset* AssetObject() const override { return settings.get(); }
  std::shared_ptr<T> settings;
};

class EntityPrefabAsset : public WrappingAsset<simulation::EntityPrototype> {
 public:
  engine::Asset<engine::Template> prefab;  // its root has an EntityPrefabRoot
};

// Authored: the match takes its graph from here.
class AnimatorGraphAsset : public WrappingAsset<simulation::AnimatorGraph> {
  DECLARE_FIELDS();

 public:
  void OnLoaded() override;
  engine::Asset<engine::AnimatorGraph> controller;
};

class UnityDB {
 public:
  using SimulationAssets = std::vector<std::shared_ptr<simulation::Asset>>;
  using Assets = std::vector<std::shared_ptr<AssetBase>>;  // by number; many places are empty

  static void OnSyncQuantumDB(SimulationAssets& objects);
  static void Init(bool force);  // two assets of one guid are an exception
  static void RemapDatabase(const SimulationAssets& assetObjects);
  static void Dispose();

  static inline Event<Assets&> OnAssetLoad;  // in Init, while the list may still be changed

  static const Assets& All();
  template <class T>
  static std::vector<T*> AllOf() {
    std::vector<T*> found;
    for (const auto& asset : All()) {
      if (auto* fitting = dynamic_cast<T*>(asset.get())) found.push_back(fitting);
    }
    return found;
  }

  // Null for what is unknown or no T.
  template <class T = AssetBase>
  static T* FindAsset(int index) {
    return index >= 0 && index < std::ssize(All()) ? dynamic_cast<T*>(All()[index].get()) : nullptr;
  }
  template <class T = AssetBase>
  static T* FindAsset(std::string_view guid) {
    return dynamic_cast<T*>(ByGuid(guid));
  }
  template <class T = AssetBase>
  static T* FindAsset(const simulation::Asset* asset) {
    return asset ? FindAsset<T>(asset->id) : nullptr;
  }

 private:
  static AssetBase* ByGuid(std::string_view guid);
};

// Views by path, among the packed resources.
class EntityPrefabsListAsset : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  static engine::Asset<EntityPrefabsListAsset> Instance();
  EntityPrefabRoot* FindPrefab(const std::string& guid) const;

  std::map<std::string, engine::Asset<engine::Template>> prefabs;
};

}  // namespace Kalvon::ZarnVorda
