/*
 * Keeps the scene's counterpart of the match's asset list and answers lookups by number and by
 * guid. OnSyncQuantumDB builds a list numbered like the host's, in which an asset that is
 * unsupported or can't be resolved leaves an empty place. Init then lets listeners change that
 * list, copies it into the working one and builds the guid index from it. RemapDatabase reorders
 * the working list through that index, so it needs Init first. The functions share one static
 * Mirror, which Dispose returns to its initial state.
 */
#include "client/match/stage/unity_db.h"

#include "client/app/core/app_core.h"
#include "client/match/stage/view_updater.h"
#include "platform/simulation/simulation_config.h"

namespace Kalvon::ZarnVorda {
namespace {

// Lookups by number read byIndex, so a sync, which fills synced, is not visible to them until Init
// copies it over. The transparent less lets byGuid be searched with a string_view without building
// a string.
struct Mirror {
  UnityDB::Assets synced, byIndex;
  std::map<std::string, std::shared_ptr<AssetBase>, std::less<>> byGuid;
  bool isOpen = false;
};

Mirror& TheMirror() {
  static Mirror mirror;
  return mirror;
}

// Returns nullptr so that callers with different pointer types can log and give up in one
// statement.
std::nullptr_t ReportMissing(const std::string& text) {
  engine::Log(engine::LogKind::Error, text);
  return nullptr;
}

// A hit in the first collection without an EntityPrefabRoot does not end the search; it goes on
// among the units. A template returned from here has that component on its root, and view creation
// relies on it without a check.
engine::Asset<engine::Template> FindViewTemplate(const std::string& guid) {
  const UnityCore* app = UnityCore::Instance();
  const auto* others = app ? app->QuantumNonCardsPrefabs() : nullptr;
  engine::Asset<engine::Template> view = others ? others->GetAsset(guid) : nullptr;
  if (view && view->root->Get<EntityPrefabRoot>()) return view;

  const auto* units = app ? app->UnitAssetsCollection() : nullptr;
  const engine::Asset<UnitAssets> unit = units ? units->GetAsset(guid) : nullptr;
  if (!unit) {
    return ReportMissing("Could not find assets for card " + guid + ", not in CardDB or in QuantumNonCardPrefabs");
  }
  if (!unit->entityPrefab) return ReportMissing("Could not find EntityPrefab for card " + guid);
  if (!unit->entityPrefab->root->Get<EntityPrefabRoot>()) {
    return ReportMissing("Could not find EntityPrefabRoot component in card " + guid);
  }
  return unit->entityPrefab;
}

std::shared_ptr<AssetBase> AddEntityPrefab(std::shared_ptr<EntityPrototype> prototype) {
  auto asset = std::make_shared<EntityPrefabAsset>();
  // The guid is read before the next line moves the prototype away and leaves the pointer empty.
  asset->prefab = FindViewTemplate(prototype->guid);
  asset->settings = std::move(prototype);
  return asset->prefab ? asset : nullptr;
}

// Puts the authored graph in the host's place, which is why the parameter is a reference into the
// host's list. The graph takes over the host's number first, because FindAsset uses an asset's id
// as its index.
std::shared_ptr<AssetBase> AddAnimatorGraph(std::shared_ptr<simulation::Asset>& graph) {
  const UnityCore* app = UnityCore::Instance();
  const auto* authored = app ? app->QuantumAssets() : nullptr;
  auto asset = authored ? std::dynamic_pointer_cast<AnimatorGraphAsset>(authored->GetAsset(graph->guid)) : nullptr;
  if (!asset) return ReportMissing("Could not find animator graph asset " + graph->guid + " in QuantumNonCardAssets");
  asset->settings->id = graph->id;
  graph = asset->settings;
  return asset;
}

// Tries the kinds from left to right and wraps the object for the first that fits; null if none
// does.
template <class Kind, class... Others>
std::shared_ptr<AssetBase> WrapOneOf(const std::shared_ptr<simulation::Asset>& object) {
  if (object->Is(Kind::Class)) {
    auto asset = std::make_shared<WrappingAsset<Kind>>();
    asset->settings = std::static_pointer_cast<Kind>(object);
    return asset;
  }
  if constexpr (sizeof...(Others) > 0) return WrapOneOf<Others...>(object);
  return nullptr;
}

std::shared_ptr<AssetBase> MirrorOf(std::shared_ptr<simulation::Asset>& object) {
  if (!object) return nullptr;
  if (object->Is(EntityPrototype::Class)) return AddEntityPrefab(std::static_pointer_cast<EntityPrototype>(object));
  if (object->Is(AnimatorGraph::Class)) return AddAnimatorGraph(object);
  return WrapOneOf<PhysicsMaterial, NavMeshAgentConfig, Map, SimulationConfig, TerrainCollider, PolygonCollider,
                   NavMesh>(object);
}

}  // namespace

DEFINE_FIELDS(AnimatorGraphAsset, AssetBase, controller);

void AnimatorGraphAsset::OnLoaded() {
  settings = std::make_shared<AnimatorGraph>();
  settings->guid = name;
}

void UnityDB::OnSyncQuantumDB(SimulationAssets& objects) {
  Assets& synced = TheMirror().synced;
  // Number 0 stays empty and the loop starts at 1, so the object at 3 has its mirror at 3.
  synced = {nullptr};
  for (std::size_t i = 1; i < objects.size(); ++i) synced.push_back(MirrorOf(objects[i]));
}

void UnityDB::Init(bool force) {
  Mirror& mirror = TheMirror();
  // A repeated call without force does nothing until Dispose has cleared the flag.
  if (std::exchange(mirror.isOpen, true) && !force) return;
  OnAssetLoad.Raise(mirror.synced);
  mirror.byIndex = mirror.synced;
  mirror.byGuid.clear();
  for (const auto& asset : mirror.byIndex) {
    if (asset && !mirror.byGuid.try_emplace(asset->AssetObject()->guid, asset).second) {
      throw std::runtime_error("Two assets have the guid " + asset->AssetObject()->guid);
    }
  }
  for (AssetBase* asset : AllOf<AssetBase>()) {
    // An asset that throws while loading is logged and does not keep the rest from loading.
    try {
      asset->Loaded();
    } catch (...) {
      LogException(SimulationLog(), "asset");
    }
  }
}

void UnityDB::RemapDatabase(const SimulationAssets& assetObjects) {
  Assets remapped;
  // An unknown guid makes at throw here, before byIndex is replaced, so the old order then stays
  // in force.
  for (const auto& object : assetObjects) remapped.push_back(object ? TheMirror().byGuid.at(object->guid) : nullptr);
  for (std::size_t i = 1; i < remapped.size(); ++i) {
    if (!remapped[i]) ReportMissing(fmt::format("UnityDB.RemapDatabase - failed to resolve asset with index {}", i));
  }
  TheMirror().byIndex = std::move(remapped);
}

// The match's own database is the host's to end: the next match may have filled it already.
void UnityDB::Dispose() {
  // This has to come before the reset, since AllOf reads the list that is emptied there.
  for (AssetBase* asset : AllOf<AssetBase>()) asset->Disposed();
  TheMirror() = {};
  engine::Log(engine::LogKind::Log, "Quantum Asset Database Disposed");
}

const UnityDB::Assets& UnityDB::All() { return TheMirror().byIndex; }

AssetBase* UnityDB::ByGuid(std::string_view guid) {
  auto found = TheMirror().byGuid.find(guid);
  return found == TheMirror().byGuid.end() ? nullptr : found->second.get();
}

DEFINE_FIELDS(EntityPrefabsListAsset, DataAsset, prefabs);

engine::Asset<EntityPrefabsListAsset> EntityPrefabsListAsset::Instance() {
  return engine::Resource<EntityPrefabsListAsset>("EntityPrefabsList");
}

EntityPrefabRoot* EntityPrefabsListAsset::FindPrefab(const std::string& guid) const {
  auto found = prefabs.find(guid);
  return found == prefabs.end() || !found->second ? nullptr : found->second->root->Get<EntityPrefabRoot>();
}

}  // namespace Kalvon::ZarnVorda
